/*
 * Fills the profile's tab of past duels and draws its rows. The tab walks the stored duels
 * backwards and turns each one it shows into a row model through MakeDataModel. The rows add
 * themselves to the tab in OnInit and leave it in OnDeInit, and the tab's UpdateView reaches them
 * through that list. Draw combines what the duel recorded with the current arena configuration,
 * and ShowResult sets the texts that depend on the outcome.
 */
#include "screens/player_stats/battle_history.h"
#include <algorithm>
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "config/arena.h"
#include "config/init_data.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"
#include "ui/widgets/stacked_content.h"

namespace {
constexpr Color red{1, 0.45f, 0.41f, 1}, yellow{1, 0.85f, 0.29f, 1}, green{0.53f, 0.9f, 0.3f, 1};
}  // namespace

void UIBattleInfoPanel::OnInit() {
    _controller = Parent()->Get<UIBattleHistoryCharacterStatsPanel>();
    if (!_controller) return LogError("Cannot find a UIBattleHistoryCharacterStatsPanel into parent.");
    _controller->AddPanel(this);
}

void UIBattleInfoPanel::OnDeInit() {
    if (_controller) _controller->RemovePanel(this);
}

void UIBattleInfoPanel::Draw() {
    const UIBattleInfoPanelDM& duel = *DataModel();
    // Names are chosen by players, so they are escaped to be shown as text and not read as markup.
    playerNameTMP->SetText(Text::Escape(duel.playerName));
    playerThrophyTMP->SetText(Format("{0} {1:n0}", TMPSpriteStrings::Trophy, duel.playerTrophy));
    opponentNameTMP->SetText(Text::Escape(duel.opponentName));
    opponentThrophyTMP->SetText(Format("{0:n0} {1}", duel.opponentTrophy, TMPSpriteStrings::Trophy));

    // The arena may have left the game since.
    const std::vector<ArenaData>& arenas = _initData->ArenaConfig.ArenaData;
    auto arena = std::ranges::find(arenas, duel.arenaName, &ArenaData::Id);
    // For an unknown arena the iterator is the end and must not be read; its name and the changes
    // drawn from it stay empty.
    bool isKnown = arena != arenas.end();
    arenaNameTMP->SetText(isKnown ? LocalizationService::Instance()->Get(Arena::GetLocKey(duel.arenaName))
                                  : "");
    std::string gain = isKnown ? Concat("+", arena->RatingWon) : "";
    // A recorded change comes first, with its own sign: -15 shows "-15" even if the arena takes
    // 20. Without one, the arena gives "-20".
    std::string loss = duel.opponentRankChange ? std::to_string(*duel.opponentRankChange)
                       : isKnown               ? Concat("-", arena->RatingLost)
                                               : "";

    // Take an arena with 30 won and 20 lost, and no recorded change for the opponent. A win shows
    // "+30" for the player and "-20" for the opponent. A loss with a rankChange of -18 shows "-18"
    // and "+30". A draw clears both texts, which may hold those of an earlier drawing.
    switch (duel.matchResult) {
        case MatchResult::Lose: return ShowResult("LOSE", red, std::to_string(duel.rankChange), gain);
        case MatchResult::Draw: return ShowResult("DRAW", yellow, "", "");
        case MatchResult::Win: return ShowResult("WIN", green, gain, loss);
    }
}

void UIBattleInfoPanel::ShowResult(const char* key, Color color, std::string playerChange,
                                   std::string opponentChange) {
    winStatusTMP->SetText(LocalizationService::Instance()->Get(key));
    winStatusTMP->SetColor(color);
    playerThrophyChangeTMP->SetText(std::move(playerChange));
    opponentThrophyChangeTMP->SetText(std::move(opponentChange));
}

std::shared_ptr<UIBattleInfoPanelDM> UIBattleHistoryCharacterStatsPanel::MakeDataModel(const GameLog& duel,
                                                                                       int index) {
    auto row = std::make_shared<UIBattleInfoPanelDM>(index);
    row->playerName = duel.PlayerInfo.DisplayName;
    row->opponentName = duel.OpponentInfo.DisplayName;
    row->playerTrophy = duel.PlayerInfo.Trophies;
    row->opponentTrophy = duel.OpponentInfo.Trophies;
    row->arenaName = duel.ArenaId;
    row->matchResult = duel.MatchResult;
    row->rankChange = duel.RankChange;
    row->opponentRankChange = duel.OpponentRankChange;
    return row;
}

void UIBattleHistoryCharacterStatsPanel::OnPrepare() {
    const std::vector<GameLog>& duels = _userProfile->Data->GameQueue;
    // Serves as both the count and the next row's index. Tutorial duels don't raise it, so they
    // take no place among the rows and leave no gap in the indexes.
    int shown = 0;
    for (auto duel = duels.rbegin(); duel != duels.rend() && shown < AmountOfBattlePanels; ++duel)
        if (duel->ArenaId != "arena_tutorial")
            _rowTemplate->AddCopy(this, content, MakeDataModel(*duel, shown++));
    // Also shown when the tutorial is all that was played.
    _noDuels->SetActive(shown == 0);
}

void UIBattleHistoryCharacterStatsPanel::OnUpdateView() {
    for (UIBattleInfoPanel* row : _infoPanels) row->UpdateView();
}

REGISTER(UIBattleInfoPanelDM);
REGISTER(UIBattleInfoPanel);
REGISTER(UIBattleHistoryCharacterStatsPanel);
