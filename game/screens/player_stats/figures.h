#pragma once
#include "screens/player_stats/statistics_popup.h"
#include "screens/player_stats/stats_row.h"

class UIStatisticsCharacterStatsPanel;
struct Sprite;

// A line that tells something of the player: "FavoriteBall" or "PlayerID".
struct UICharacterInfoPanelDM : UIStatsRowDM {
    std::string StatisticName;

    UICharacterInfoPanelDM(std::string statisticName, int index);  // throws without a name

    BOOST_DESCRIBE_CLASS(UICharacterInfoPanelDM, (UIStatsRowDM), (), (), ())
};

// A line with one of his statistics; a change of that makes it dirty.
struct UIStatisticPanelDM : UICharacterInfoPanelDM {
    UIStatisticPanelDM(std::string statisticName, int index);

    BOOST_DESCRIBE_CLASS(UIStatisticPanelDM, (UICharacterInfoPanelDM), (), (), ())
};

// A picture, a name and a value.
class UIFigureRow : public UIStatsRow {
protected:
    Ref<UIStatisticsCharacterStatsPanel> _controller;

    void Show(const std::string& id, const std::string& name, const std::string& value);

private:
    Ref<Image> _icon;
    Ref<Text> nameTMP, statisticTMP;
    Ref<Object> _noValue;

    void OnInit() override;
    void OnDeInit() override;

    BOOST_DESCRIBE_CLASS(UIFigureRow, (UIStatsRow), (), (), (_icon, nameTMP, statisticTMP, _noValue))
};

class UIStatisticPanel : public ViewOf<UIStatisticPanelDM, UIFigureRow> {
    void Draw() override;

    BOOST_DESCRIBE_CLASS(UIStatisticPanel, (UIFigureRow), (), (), ())
};

class UICharacterInfoPanel : public ViewOf<UICharacterInfoPanelDM, UIFigureRow> {
    void Draw() override;

    BOOST_DESCRIBE_CLASS(UICharacterInfoPanel, (UIFigureRow), (), (), ())
};

// The profile's tab of figures.
class UIStatisticsCharacterStatsPanel : public UICharacterStatisticsPanel {
public:
    // Both are empty for a statistic that the profile doesn't have.
    std::string GetStatisticName(const std::string& statisticUid) const;
    std::string GetStatisticValue(const std::string& statisticUid) const;
    std::string GetMostUsedBall() const;  // its id in capitals; empty before the first duel
    const std::string& PlayerId() const;
    const Sprite* IconOf(const std::string& id) const;

    void AddPanel(UIFigureRow* row) { _rows.push_back(row); }
    void RemovePanel(UIFigureRow* row) { std::erase(_rows, row); }

private:
    std::vector<std::string> statisticsToView, infoToView;
    std::map<std::string, const Sprite*> _icons;  // by the ids of both lists
    Ref<UIStatisticPanel> _statisticTemplate;
    Ref<UICharacterInfoPanel> _infoTemplate;
    Ref<GUIVerticalContent> content;
    Ref<UserProfile> _userProfile;
    std::vector<Ref<UIFigureRow>> _rows;

    void OnInit() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIStatisticsCharacterStatsPanel, (UICharacterStatisticsPanel), (), (),
                         (statisticsToView, infoToView, _icons, _statisticTemplate, _infoTemplate, content,
                          _userProfile))
};
