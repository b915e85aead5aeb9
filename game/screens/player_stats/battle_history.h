/*
 * Declares the tab of past duels, its row and the row's data model. The model is a copy of one
 * duel's facts, so a row draws without going back to the profile's queue. Row and tab know each
 * other: the row finds the tab through its parent, and the tab keeps the row in _infoPanels for
 * updates.
 */
#pragma once
#include "protocol/player/duels.h"
#include "screens/player_stats/statistics_popup.h"
#include "screens/player_stats/stats_row.h"

class InitData;
class UIBattleHistoryCharacterStatsPanel;

struct UIBattleInfoPanelDM : UIStatsRowDM {
    std::string playerName, opponentName;
    int playerTrophy = 0, opponentTrophy = 0;
    std::string arenaName;  // its id
    MatchResult matchResult = MatchResult::Draw;
    // Signed, and shown as it is when the player lost.
    int rankChange = 0;
    std::optional<int> opponentRankChange;  // else what the arena says

    using UIStatsRowDM::UIStatsRowDM;

    BOOST_DESCRIBE_CLASS(UIBattleInfoPanelDM, (UIStatsRowDM), (), (), ())
};

// One duel: who met where, and what each of them won or lost.
class UIBattleInfoPanel : public ViewOf<UIBattleInfoPanelDM, UIStatsRow> {
    Ref<InitData> _initData;
    Ref<Text> playerNameTMP, playerThrophyTMP, playerThrophyChangeTMP;
    Ref<Text> opponentNameTMP, opponentThrophyTMP, opponentThrophyChangeTMP;
    Ref<Text> arenaNameTMP, winStatusTMP;
    // Found in OnInit, and null if the parent has no such tab; OnDeInit checks for that.
    Ref<UIBattleHistoryCharacterStatsPanel> _controller;

    void OnInit() override;
    void OnDeInit() override;
    void Draw() override;
    // Takes the key of the outcome's text. An empty change leaves its label blank.
    void ShowResult(const char* key, Color color, std::string playerChange, std::string opponentChange);

    BOOST_DESCRIBE_CLASS(UIBattleInfoPanel, (UIStatsRow), (), (),
                         (_initData, playerNameTMP, playerThrophyTMP, playerThrophyChangeTMP, opponentNameTMP,
                          opponentThrophyTMP, opponentThrophyChangeTMP, arenaNameTMP, winStatusTMP))
};

// The profile's tab of the last duels, the newest first. Every preparation adds them all.
class UIBattleHistoryCharacterStatsPanel : public UICharacterStatisticsPanel {
public:
    // An upper limit: fewer rows appear when the profile holds fewer duels that count.
    static constexpr int AmountOfBattlePanels = 7;

    static std::shared_ptr<UIBattleInfoPanelDM> MakeDataModel(const GameLog& duel, int index);
    void AddPanel(UIBattleInfoPanel* row) { _infoPanels.push_back(row); }
    // Does nothing for a row that isn't in the list.
    void RemovePanel(UIBattleInfoPanel* row) { std::erase(_infoPanels, row); }

private:
    Ref<UserProfile> _userProfile;
    Ref<UIBattleInfoPanel> _rowTemplate;
    Ref<GUIVerticalContent> content;
    Ref<Object> _noDuels;
    std::vector<Ref<UIBattleInfoPanel>> _infoPanels;

    // Doesn't clear earlier rows, so a second call would show the same duels twice. The popup
    // calls it once, from its OnInit.
    void OnPrepare() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIBattleHistoryCharacterStatsPanel, (UICharacterStatisticsPanel), (), (),
                         (_userProfile, _rowTemplate, content, _noDuels))
};
