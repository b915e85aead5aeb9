/*
 * Keeps the profile's list rows up to date without redrawing them needlessly. Events only set
 * IsDirty in a row's data model; the row's next OnUpdateView draws it again and clears the mark,
 * so several events before one update cost a single drawing.
 */
#include "screens/player_stats/stats_row.h"
#include "base/register.h"
#include "engine/ui/image.h"
#include "profile/user_profile_statistics.h"
#include "ui/localization/localization_service.h"
#include "ui/widgets/stacked_content.h"

// The index counts from 0: index 1, the second row, gives Even, and index 2 does not.
UIStatsRowDM::UIStatsRowDM(int index) : Even(index % 2 == 1) {
    LocalizationService::onLanguageChanged.Add(this, [this](LocalizationService*) { IsDirty = true; });
}

UIBattleHistoryPanelDM::UIBattleHistoryPanelDM(int index) : UIStatsRowDM(index) {
    UserProfileStatistics::OnStatisticChanged.Add(this, [this](Statistic*) { IsDirty = true; });
}

void UIStatsRow::AddCopy(UIView* owner, GUIVerticalContent* list,
                         std::shared_ptr<UIStatsRowDM> dataModel) const {
    auto* row = object->Copy(list->object)->Get<UIStatsRow>();
    row->Init(owner);
    row->Prepare(std::move(dataModel));
    list->AddObject(row->RTransform());
}

void UIStatsRow::OnPrepare() {
    if (backgroundImage) backgroundImage->SetColor(Row()->Even ? colorEven : colorOdd);
    Draw();
    Row()->IsDirty = false;
}

void UIStatsRow::OnUpdateView() {
    if (Row()->IsDirty) OnPrepare();
}

REGISTER(UIStatsRowDM);
REGISTER(UIStatsRow);
REGISTER(UIBattleHistoryPanelDM);
REGISTER(UIBattleHistoryPanel);
