/*
 * Fills list rows, from a simple name and score up to a full leaderboard row. A row passes its
 * name and score through the data model of its base class and sets its other parts directly. A
 * null entry turns the row into a gap marker.
 */
#include "screens/leaderboards/leaderboard_row.h"
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "protocol/player/social.h"
#include "screens/leaderboards/leaderboard_entry.h"
#include "ui/kit/goods.h"

namespace {
// An avatar would reach out from behind a person's picture.
const Sprite* AvatarOf(const QVLeaderboardEntry& entry) {
    if (entry.Picture()) return nullptr;
    // The player's own avatar comes from the current profile, not from the entry, which holds
    // whatever the board answered.
    return SpritesManager::GetSprite(
        SpriteType::Avatar,
        entry.IsLocalPlayer() ? Ref(UserProfile::Current())->ToShortUserInfo().AvatarId : entry.AvatarId());
}
}  // namespace

void UIRankingPlayerPanel::OnUpdateView() {
    // Names can come from other players, so markup in them has to be escaped before the text reads
    // it.
    _name->SetText(Text::Escape(DataModel()->Name));
    _score->SetText(Format("{0:n0}", DataModel()->Score));
}

void UIRankingPlayerPanel::OnRecycle() {
    _name->SetText("");
    _score->SetText("");
}

void LeaderboardRow::Show(const QVLeaderboardEntry* entry) {
    _plate->object->SetActive(entry != nullptr);
    _gap->SetActive(!entry);
    // The texts keep their former content in a gap row, hidden along with the plate.
    if (!entry) return;

    auto player = std::make_shared<UIRankingPlayerPanelDM>();
    player->Name = entry->DisplayName();
    player->Score = entry->Coins();
    // Prepare has to come first, because UpdateView leads to OnUpdateView, which reads the name
    // and the score from the data model.
    Prepare(player);
    UpdateView();

    _plate->SetColor(entry->BackgroundColor());
    _place->SetText(Format("{0:n0}", entry->Position()));
    // On a new board the first places may have won nothing yet, and those get no medal.
    _medal->object->SetActive(entry->ShowDistintion() && entry->Coins() > 0);
    _medal->SetColor(entry->DistinctionColor());
    _face->Show(AvatarOf(*entry));
    _picture->sprite = entry->Picture();
    _picture->object->SetActive(_picture->sprite != nullptr);
}

REGISTER(UIRankingPlayerPanelDM);
REGISTER(UIRankingPlayerPanel);
REGISTER(LeaderboardRow);
