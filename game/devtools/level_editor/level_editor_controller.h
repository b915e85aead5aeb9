#pragma once
#include <memory>
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"
#include "match/level_data.h"

class CanvasGroup;
class InputField;
class LevelEditorCarousel;
class LevelEditorMap;
class LevelEditorParser;
class LevelEditorSetting;
class Text;
struct LevelEditorSprite;

// The level editor: holds the edited level, opens and saves its file, and lets a mission play it over the
// editor's scene. MatchMode::inTestMode is set as long as that mission is there.
class LevelEditorController : public Behaviour {
public:
    void Load();                              // the level whose name stands in the field
    void LoadLevel(const std::string& name);  // an empty one when there is no such file
    void Save();                              // under that name
    void SaveMap();                           // from the grid into the level, with its first rank
    void Parse();                             // the file to import, into the preview
    void SetFileName(const std::string& name);

    void TestLevel();
    void TestLevelWithAI();
    void UnloadTest(bool unloadUI);  // the editor is back in the next frame
    static void ReloadTest();
    void CloseReport();

    const LevelEditorSprite* TypeToSprite(ObjectType type) const;  // none when the palette lacks it
    void Tell(const std::string& news);
    void Complain(const std::string& fault);

    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    Ref<LevelEditorSetting> _ballsSetting;
    std::vector<Ref<LevelEditorSetting>> _rankSettings;
    Ref<LevelEditorCarousel> _carousel;
    Ref<LevelEditorMap> _levelMap;
    Ref<LevelEditorParser> _parser;
    Ref<CanvasGroup> _canvasGroup;
    Ref<InputField> _fileName;
    Ref<Text> _status, _reportText;
    Ref<Object> _camera, _report, _importButton;

    std::shared_ptr<LevelData> _levelData = std::make_shared<LevelData>();
    std::string _ownFile;   // the only one that saving may replace,
    std::string _ownText;   // as long as this is in it
    std::string _safeText;  // the level as it may be dropped: as opened, saved or warned about
    RoutineHandle _unloading;
    bool _playsAgain = false;

    void OnBallsChanged(int value) { _levelData->Balls = value; }
    void OnRankValueChanged(size_t index, int value) { _levelData->ScorePerRank[index] = value; }
    void ShowSettings();
    std::string LevelText();
    void Ask(const std::string& question);  // the same button says yes
    void SetInterfaceShown(bool isShown);
    void OnTestGameEnded(bool wantsAnother);
    Routine LoadMission();
    Routine UnloadMission(bool unloadUI);

    BOOST_DESCRIBE_CLASS(LevelEditorController, (Behaviour),
                         (Load, Save, Parse, TestLevel, TestLevelWithAI, CloseReport), (),
                         (_ballsSetting, _rankSettings, _carousel, _levelMap, _parser, _canvasGroup,
                          _fileName, _status, _reportText, _camera, _report, _importButton))
};
