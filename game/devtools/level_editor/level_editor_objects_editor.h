#pragma once
#include "devtools/level_editor/level_editor_setting.h"

class LevelEditorEditableObject;

// The health that new objects get, and the health and rotation of the one that was painted or picked last.
class LevelEditorObjectsEditor : public Behaviour {
public:
    static constexpr int mostHealth = 999;

    void Initialize();
    void Edit(LevelEditorEditableObject* edited);  // none shows nothing
    LevelEditorEditableObject* Edited() const;

    int GlobalHealth() const { return _globalHealthSetting->Value(); }
    int Health() const { return _healthSetting->Value(); }
    int Rotation() const { return _rotationSetting->Value(); }

private:
    Ref<LevelEditorSetting> _globalHealthSetting, _healthSetting, _rotationSetting;
    Ref<Object> _hint;  // in the place of the hidden pickers
    Ref<LevelEditorEditableObject> _edited;

    BOOST_DESCRIBE_CLASS(LevelEditorObjectsEditor, (Behaviour), (), (),
                         (_globalHealthSetting, _healthSetting, _rotationSetting, _hint))
};
