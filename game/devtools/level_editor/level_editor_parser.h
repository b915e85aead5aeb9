#pragma once
#include <array>
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"
#include "match/level_data.h"

class Image;
class InputField;
class InteractableElement;
class LevelEditorController;
class LevelEditorMap;
class RectTransform;
class ScrollRect;
class Text;

// What a code of an imported level stands for.
struct ParsedElement {
    ObjectType CorrespondingType = ObjectType::Empty;
    int Rotation = 0;          // quarter turns
    int HealthMultiplier = 0;  // how often its health is added once more

    BOOST_DESCRIBE_CLASS(ParsedElement, (), (CorrespondingType, Rotation, HealthMultiplier), (), ())
};

// Imports a level that is eleven columns wide: shows it, lets two columns be struck out, and puts the rest on
// the grid.
class LevelEditorParser : public Behaviour {
public:
    static constexpr int columns = 11;

    // Two lines of numbers between commas: every cell's code, then its health. Throws std::runtime_error.
    void Load(const std::string& text);
    static void ParseLayer(const std::string& layer, std::vector<int>& list);  // throws as well
    void GeneratePreview();
    void MarkColumn(int columnIndex);
    void Apply();
    void Cancel();

    void Start() override;
    void RefreshPreview();
    void Clear();

private:
    Ref<LevelEditorMap> _map;
    Ref<LevelEditorController> _controller;
    Ref<Object> _previewPanel, _markers, _cellTemplate;
    Ref<RectTransform> _previewContainer;
    Ref<ScrollRect> _scroll;
    Ref<InteractableElement> _applyButton;
    Ref<Text> _healthRange;
    Ref<InputField> _healthPercent;
    std::vector<ParsedElement> _elements;  // by code

    std::array<bool, columns> _struckOut{};
    std::vector<int> _types, _health;
    std::vector<LevelObjectData> _levelObjects;  // one for each child of the container

    LevelObjectData Convert(int index) const;
    bool CanApply() const;

    BOOST_DESCRIBE_CLASS(LevelEditorParser, (Behaviour), (Apply, Cancel), (),
                         (_map, _controller, _previewPanel, _markers, _cellTemplate, _previewContainer,
                          _scroll, _applyButton, _healthRange, _healthPercent, _elements))
};
