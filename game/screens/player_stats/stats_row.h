#pragma once
#include "base/math/vector.h"
#include "ui/framework/ui_view.h"

class GUIVerticalContent;
class Image;

// A row of the profile's lists. Another language makes it dirty.
struct UIStatsRowDM : UIPanelDM {
    bool Even = false;  // the second, fourth, ...
    bool IsDirty = false;

    explicit UIStatsRowDM(int index = 0);

    BOOST_DESCRIBE_CLASS(UIStatsRowDM, (UIPanelDM), (), (), ())
};

// Draws itself when it is prepared, and at an update only when it is dirty.
class UIStatsRow : public UIPanel {
public:
    // A copy of this one, at the end of a list. It joins its owner when it is initialised.
    void AddCopy(UIView* owner, GUIVerticalContent* list, std::shared_ptr<UIStatsRowDM> dataModel) const;

protected:
    virtual void Draw() {}

private:
    Color colorOdd, colorEven;
    Ref<Image> backgroundImage;

    UIStatsRowDM* Row() const { return static_cast<UIStatsRowDM*>(DataModel().get()); }
    void OnPrepare() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIStatsRow, (UIPanel), (), (), (colorOdd, colorEven, backgroundImage))
};

// A row that shows nothing. Any change of a statistic makes it dirty.
struct UIBattleHistoryPanelDM : UIStatsRowDM {
    explicit UIBattleHistoryPanelDM(int index = 0);

    BOOST_DESCRIBE_CLASS(UIBattleHistoryPanelDM, (UIStatsRowDM), (), (), ())
};

class UIBattleHistoryPanel : public ViewOf<UIBattleHistoryPanelDM, UIStatsRow> {
    BOOST_DESCRIBE_CLASS(UIBattleHistoryPanel, (UIStatsRow), (), (), ())
};
