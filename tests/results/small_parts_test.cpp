/*
 * Checks two pieces of the duel's screens by themselves, without a server or a duel: the player
 * card with its rolling face and its trophies, and the message that closes by itself. Time is
 * counted in frames, which the tests advance by hand.
 */
#include <set>
#include "engine/scenes/resources.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "screens/duel/versus/ui_gameplay_avatar_panel.h"
#include "spare/screens/legacy_results/ui_window_game_result.h"
#include "tests/engine/engine_test.h"

namespace {
using PlayerCard = EngineTest;

TEST_F(PlayerCard, RollsUntilHeIsKnownAndNeverCountsBelowNought) {
    Resources::FindAsset<BaseItemSet>("BaseItemSet")->FillWithoutLogin();
    Object* card = Resources::Template("Duel/PlayerCard")->Copy();
    auto* panel = card->Get<UIGameplayAvatarPanel>();
    auto face = [card] { return card->FindChild("Well/Portrait/Face/Seen")->Get<Image>()->sprite; };
    panel->Initialize("", {}, "?", false);
    panel->StartAnimating();
    std::set<const Sprite*> faces;
    // Looks 20 times, 12 frames apart. A set keeps each face once, so a card that stood still
    // would end with a size of 1.
    for (int look = 0; look < 20; ++look) Frames(12), faces.insert(face());
    EXPECT_GT(faces.size(), 3u);

    panel->Initialize("wolvane", 3, "Ada", false);
    Frames(70);
    EXPECT_EQ(face(), Sprite::Find("avatar/wolvane"));
    // From 3 trophies a loss of 10 is announced as it is, but the count stops at 0 and never
    // reaches -7.
    panel->AnimateTrophies(-10);
    EXPECT_EQ(card->FindChild("Change")->Get<Text>()->GetText(), "-10");
    Frames(130);
    EXPECT_EQ(face(), Sprite::Find("avatar/wolvane"));
    EXPECT_EQ(card->FindChild("Trophies/Label")->Get<Text>()->GetText(), "0");
}

using ResultMessage = EngineTest;

TEST_F(ResultMessage, IsDeafAtFirstAndClosesByItself) {
    auto* window = Object::Create("Message")->Add<UIWindowGameResultMessage>();
    struct Case {
        int frames;
        bool isTapped, staysOpen;
    } cases[] = {{25, true, true}, {35, true, false}, {175, false, true}, {185, false, false}};
    // One window serves all rows, so Open has to start its time afresh. A tap is ignored at 25
    // frames and heard at 35; untouched, the window is open at 175 and closed at 185.
    for (auto [frames, isTapped, staysOpen] : cases) {
        window->Open();
        Frames(frames);
        if (isTapped) window->OnCloseButtonClick();
        EXPECT_EQ(window->object->IsActive(), staysOpen) << frames;
    }
}
}  // namespace
