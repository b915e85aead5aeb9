#pragma once
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"
#include "match/level_data.h"

class Image;
class LevelEditorIcon;
class Text;
struct LevelEditorSprite;

// What stands in a cell of the editor's grid.
class LevelEditorEditableObject : public Behaviour {
public:
    LevelObjectData Data;  // its x and y are the grid's

    void Initialize(const LevelObjectData& data, const LevelEditorSprite* sprite);
    void SetHealth(int health);
    void SetRotation(int rotation);

private:
    Ref<LevelEditorIcon> _icon;
    Ref<Text> _healthText;

    BOOST_DESCRIBE_CLASS(LevelEditorEditableObject, (Behaviour), (), (), (_icon, _healthText))
};

class LevelEditorGridCell : public Behaviour {
public:
    void Initialize(int x, int y, bool highlighted);
    int X() const { return _x; }
    int Y() const { return _y; }

    bool Taken() const { return bool(_placed); }
    LevelEditorEditableObject* Placed() const { return _placed; }
    LevelObjectData GetItemData() const { return _placed->Data; }
    void Take(LevelEditorEditableObject* placed);
    void Clear();  // destroys what stands here

private:
    Ref<Image> _image;
    Color _highlightColor;  // of the first wave's cells
    Ref<LevelEditorEditableObject> _placed;
    int _x = 0, _y = 0;

    BOOST_DESCRIBE_CLASS(LevelEditorGridCell, (Behaviour), (), (), (_image, _highlightColor))
};
