/*
 * Opens and closes two windows under one manager and checks which are active and which counts the
 * manager reports. Opening a window closes the one before it, and a tweened window stays active
 * until somebody finishes hiding it. The listener here just takes notes, so tests finish that
 * themselves.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "spare/ui/windows/ui_window_manager.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
struct GiftWindow : UIWindow {};
struct ShopWindow : UIWindow {};

class Windows : public EngineTest {
protected:
    UIWindowManager* manager;
    GiftWindow* gift;
    ShopWindow* shop;
    std::vector<int> counts;
    Referable listener;

    void SetUp() override {
        EngineTest::SetUp();
        // The root sleeps until the windows and the manager are in place, so the manager wakes
        // with its windows already below it.
        Object* root = Object::CreateAsleep("Windows");
        gift = Object::Create("Gift", root)->Add<GiftWindow>();
        shop = Object::Create("Shop", root)->Add<ShopWindow>();
        manager = root->Add<UIWindowManager>();
        root->Wake();
        manager->onActiveWindowCountChanged.Add(&listener, [this](int count) { counts.push_back(count); });
        Frames(1);
    }
    std::string Seen() const {
        return std::string(gift->object->IsActive() ? "Gift" : "") + (shop->object->IsActive() ? "Shop" : "");
    }
};
}  // namespace

TEST_F(Windows, OneIsSeenAtATime) {
    EXPECT_EQ(Seen(), "");
    manager->OpenWindow<GiftWindow>();
    EXPECT_EQ(Seen(), "Gift");
    manager->GetWindow<ShopWindow>()->Open();
    EXPECT_EQ(Seen(), "Shop");
    // The 0 in the middle is the gift window closing before the shop opens.
    EXPECT_THAT(counts, ElementsAre(1, 0, 1));
    EXPECT_TRUE(manager->CloseTop(true));
    EXPECT_FALSE(manager->CloseTop(true));
    EXPECT_EQ(Seen(), "");
}

TEST_F(Windows, ATweenedOneWaitsForItsPerformer) {
    gift->SetIsTweened(true);
    std::string told;
    gift->onTweenedShowEvent.Add(&listener, [&](UIWindow*) { told += "show "; });
    gift->onTweenedHideEvent.Add(&listener, [&](UIWindow*) { told += "hide "; });
    gift->Open();
    shop->Open();
    EXPECT_EQ(Seen(), "GiftShop") << "it still hides";
    EXPECT_EQ(told, "show hide ");
    shop->Close();
    EXPECT_EQ(Seen(), "Gift") << "and is opened again";

    shop->Open();
    manager->CloseAll();
    EXPECT_EQ(Seen(), "Gift");
    gift->CloseInstantly();
    EXPECT_EQ(Seen(), "");

    gift->Open();
    // The instant form doesn't wait for the hide event to be performed, unlike CloseAll above,
    // which left the gift active.
    manager->CloseAllInstant();
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(counts.back(), 0);
}
