#pragma once
#include <string>
#include <vector>
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"
#include "match/level_data.h"

class LevelEditorController;
class LevelEditorEditableObject;
class LevelEditorGridCell;
class LevelEditorObjectsEditor;
class RectTransform;
class ScrollRect;
class Slider;
class Toggle;

// The grid that a level is painted on. Row 0 is the lowest, the player's edge row. The rows below MapHeight
// are the first wave; every row above them is a later one.
class LevelEditorMap : public Behaviour {
public:
    void Initialize();
    void OnSlider(float value);  // 0 shows the whole grid, 1 its cells at full size

    void EditCell(Vector2 screenPoint);
    // None for a taken cell, one outside the grid, or a kind that the palette lacks.
    LevelEditorEditableObject* CreateEditableObject(ObjectType type, int x, int y, int life, int rotation);
    LevelEditorEditableObject* CreateEditableObject(const LevelObjectData& data);
    void Clear();

    std::vector<LevelObjectData> GetAllObjects() const;    // column by column, upward
    std::vector<LevelWaveData> GetWaves() const;           // up to the last one that has an object
    std::string FindMisfit(const LevelData& level) const;  // why the grid can't hold it; empty when it can
    void Load(const LevelData& level);

    void Update() override;
    // Spare from here on: no caller in the game yet.
    int MapHeight() const { return _height; }

private:
    int _width = 9, _height = 13, _rows = 100;
    Ref<Object> _cellTemplate, _objectTemplate, _waveLabelTemplate;
    Ref<ScrollRect> _scroll;
    Ref<RectTransform> _container, _viewport;
    Ref<RectTransform> _hoverFrame, _editedFrame;
    Ref<Slider> _zoomSlider;
    Ref<Toggle> _eraseToggle;
    Ref<LevelEditorObjectsEditor> _objectsEditor;
    Ref<LevelEditorController> _controller;
    std::vector<Ref<LevelEditorGridCell>> _cells;  // column by column

    void AddRow(int y);
    Vector2 PlaceOf(int x, int y) const;  // a cell's middle, from the container's lower right corner
    LevelEditorGridCell* CellAt(int x, int y) const;
    LevelEditorGridCell* CellSeenAt(Vector2 screenPoint) const;
    int RowOf(int wave, const LevelObjectData& data) const { return _height + wave - data.y - 1; }
    void ShowFrames();

    BOOST_DESCRIBE_CLASS(LevelEditorMap, (Behaviour), (), (),
                         (_width, _height, _rows, _cellTemplate, _objectTemplate, _waveLabelTemplate, _scroll,
                          _container, _viewport, _hoverFrame, _editedFrame, _zoomSlider, _eraseToggle,
                          _objectsEditor, _controller))
};
