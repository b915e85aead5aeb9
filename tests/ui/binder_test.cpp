/*
 * Runs binder components against small models and checks what ends up in texts, images, flags,
 * lists and scenes. A context placed on an object supplies the model, and a binder on or under
 * that object names a member, gets its value on waking and again whenever the model announces that
 * member. Tests therefore set names while an object is inactive, wake it, then change the model or
 * raise an announcement by hand. Announced values travel with the message, so a test can show a
 * value that the model's own field doesn't hold.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "spare/ui/binding/animation_binders.h"
#include "spare/ui/binding/image_binders.h"
#include "spare/ui/binding/list_binder.h"
#include "spare/ui/binding/transform_binder.h"
#include "tests/engine/content_test.h"
#include "tests/engine/ui_test.h"
#include "ui/binding/text_binder.h"
#include "ui/binding/visibility_binder.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
struct Ware : ObservableObject {
    std::string Title;
    int deleted = 0;
    std::function<void()> onDelete;

    explicit Ware(std::string title = "") : Title(std::move(title)) {}
    int Price() const { return _price; }
    void SetPrice(int price) { Set(_price, price, "Price"); }
    void Delete() {
        // The callback comes first, so it can drop the collection's pointer to this very object
        // while the method is still running.
        if (onDelete) onDelete();
        ++deleted;  // reads freed memory when the model didn't outlive the call
    }

private:
    int _price = 0;
    BOOST_DESCRIBE_CLASS(Ware, (ObservableObject), (Title, Price, SetPrice, Delete), (), ())
};

struct Market : ObservableObject {
    bool IsOpen = true, IsFull = false;
    float Share = 0.25f;
    std::vector<std::string> Tags{"new", "hot"};
    ObservableCollection<std::shared_ptr<Ware>> Wares, Others;
    const std::shared_ptr<Ware>& Best() const { return _best; }
    // Announces even when the offer is the one already held, unlike SetPrice, which goes through
    // Set. ASubObjectIsFollowed counts on that repeat.
    void SetBest(std::shared_ptr<Ware> offer) {
        _best = offer;
        NotifyProperty("Best", offer);
    }

private:
    std::shared_ptr<Ware> _best;
    BOOST_DESCRIBE_CLASS(Market, (ObservableObject),
                         (IsOpen, IsFull, Share, Tags, Wares, Others, Best, SetBest), (), ())
};

// Not observable.
struct Plain : Referable {
    std::string Title = "plain";
    BOOST_DESCRIBE_CLASS(Plain, (), (Title), (), ())
};

// Tells what reaches it.
class Probe : public BindingBase {
public:
    // The string is the name that reports use, as in "Probe binds First to Shaer".
    BindingInfo First{"First"}, Second{"Second"};
    std::vector<std::string> heard;

    // The actions have to be in place before the first value comes. Both write to one list, so a
    // test sees the order of arrival as well as the values.
    void Init() override {
        First.Action = [this](const Value& value) { heard.push_back("first " + value.ToText()); };
        Second.Action = [this](const Value& value) { heard.push_back("second " + value.ToText()); };
    }
    // Goes the other way, from binder to model. First is renamed at the call, so the same probe
    // can write a field such as Title or call a method such as Delete.
    void Send(const char* member, const Value& value = {}) {
        First.MemberName = member;
        SetValue(First, value);
    }
    BOOST_DESCRIBE_CLASS(Probe, (BindingBase), (First, Second), (), ())
};
}  // namespace
REGISTER(Ware);
REGISTER(Market);
REGISTER(Plain);
REGISTER(Probe);

class Binders : public UiTest {
protected:
    // gtest builds a new fixture for each test, so changes to the shop don't carry over.
    Market shop;

    static BindingContext* AddContext(Object* object, const Value& instance) {
        auto* context = object->Add<BindingContext>();
        context->ContextMode = BindingContextMode::MockBinding;
        context->SetDataInstance(instance);
        return context;
    }
    // Gives the object a context whose model is a property of the model further up. The object
    // sleeps until mode and property name are both set, so it never wakes with half of them.
    static BindingContext* AddPropertyContext(Object* object, const char* property) {
        object->SetActive(false);
        auto* context = object->Add<BindingContext>();
        context->ContextMode = BindingContextMode::PropBinding;
        context->SetPropertyName(property);
        object->SetActive(true);
        return context;
    }
    // With its members set before it wakes, as a scene does.
    template <class T, class Prepare>
    static T* AddBinder(Object* object, Prepare prepare) {
        // The last step wakes the object whatever its state was before, so a caller that needs it
        // inactive has to switch it off again.
        object->SetActive(false);
        T* binder = object->Add<T>();
        prepare(*binder);
        object->SetActive(true);
        return binder;
    }
    Probe* AddProbe(Object* parent, const char* first, const char* second = "") {
        return AddBinder<Probe>(Object::Create("Probe", parent), [&](Probe& probe) {
            probe.First.MemberName = first;
            probe.Second.MemberName = second;
        });
    }
    // Empties the list as it returns it, so the next check sees just what came since.
    static std::vector<std::string> TakeHeard(Probe* probe) { return std::exchange(probe->heard, {}); }
};

TEST_F(Binders, ABinderShowsItsMembersAndFollowsThem) {
    Ware offer("Ball");
    BindingContext* context = AddContext(canvas, &offer);
    Probe* probe = AddProbe(canvas, "Price", "Price");
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first 0", "second 0"));
    offer.SetPrice(5);
    // Neither binding names Title, so this announcement must add nothing to the two entries for
    // the price.
    offer.NotifyProperty("Title", offer.Title);
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first 5", "second 5"));

    context->SetDataInstance(&offer);
    EXPECT_THAT(probe->heard, ElementsAre()) << "the same object changes nothing";
    // A disabled binder drops its model and misses the 6. Enabling it binds again and reads the
    // current price, so the missed change still shows up.
    probe->SetEnabled(false);
    offer.SetPrice(6);
    EXPECT_THAT(probe->heard, ElementsAre());
    EXPECT_FALSE(probe->Model());
    probe->SetEnabled(true);
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first 6", "second 6"));
}

TEST_F(Binders, AModelThatComesLaterIsShownThen) {
    BindingContext* context = AddContext(canvas, {});
    Probe* probe = AddProbe(canvas, "Title");
    EXPECT_THAT(probe->heard, ElementsAre());
    Plain plain;
    context->SetDataInstance(&plain);
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first plain"));
    // Writing works on a model that can't announce anything, and the number is converted to the
    // member's type, here the text "7".
    probe->Send("Title", 7);
    EXPECT_EQ(plain.Title, "7");
}

TEST_F(Binders, ASubObjectIsFollowed) {
    auto ball = std::make_shared<Ware>("Ball"), skill = std::make_shared<Ware>("Skill");
    shop.SetBest(ball);
    BindingContext* outer = AddContext(canvas, &shop);
    Object* panel = Object::Create("Panel", canvas);
    BindingContext* inner = AddPropertyContext(panel, "Best");
    Probe* probe = AddProbe(panel, "Title");
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first Ball"));
    shop.SetBest(skill);
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first Skill", "first Skill")) << "bound, then refreshed";
    shop.SetBest(skill);
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first Skill")) << "announcing it again refreshes its binders";

    outer->SetDataInstance({});
    EXPECT_EQ(inner->DataInstance(), Value(skill)) << "the last one stays";
    Market other;
    // The best offer is set before the market reaches the context, so the probe hears "Ball" once,
    // from binding alone.
    other.SetBest(ball);
    outer->SetDataInstance(&other);
    EXPECT_THAT(TakeHeard(probe), ElementsAre("first Ball"));
    // The market is a local and ends with this function, before the fixture does, so the context
    // gives it up first.
    outer->SetDataInstance({});
}

TEST_F(Binders, DestroyedContextsAndBindersLetGoOfTheirModel) {
    Object* panel = Object::Create("Panel", canvas);
    AddContext(panel, &shop);
    Object* outside = Object::Create("Outside", canvas);
    Probe* probe = AddBinder<Probe>(outside, [&](Probe& p) {
        // The probe isn't below the panel. The proxy makes it use the panel's context, so
        // destroying the panel must also take the model away from a binder elsewhere.
        p.BindingProxy = panel;
        p.First.MemberName = "Share";
    });
    EXPECT_TRUE(shop.onBindingUpdate.HasHandlers());
    EXPECT_TRUE(probe->Model());
    panel->Destroy();
    Frames(1);
    EXPECT_FALSE(shop.onBindingUpdate.HasHandlers());
    EXPECT_FALSE(probe->Model());
    // Waking again makes the binder look for its context once more; the proxy's object is gone, so
    // it must find none.
    outside->SetActive(false);
    outside->SetActive(true);
    EXPECT_FALSE(probe->Context());
}

TEST_F(Binders, WrongMembersAndValuesAreReported) {
    AddContext(canvas, &shop);
    Object* label = Object::Create("Label", canvas);
    // A value between the extremes shows that the rejected list of tags left the image alone
    // instead of emptying or filling it.
    label->Add<Image>()->fillAmount = 0.5f;
    AddBinder<FillAmmountBinder>(label, [](auto& binder) { binder.FillValueBinding.MemberName = "Tags"; });
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Canvas/Label: FillValue from Tags: a value of type")));
    EXPECT_EQ(label->Get<Image>()->fillAmount, 0.5f);

    Probe* probe = AddProbe(canvas, "Shaer");
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Canvas/Probe: Probe binds First to Shaer, which Market")));
    EXPECT_THAT(probe->heard, ElementsAre());
}

// ---- Single binders

TEST_F(Binders, TextsAndImagesShowValues) {
    AddContext(canvas, &shop);
    Object* title = Object::Create("Title", canvas);
    auto* text = title->Add<Text>();
    auto* binder = AddBinder<TextBinder>(title, [](auto& b) { b.LabelBinding.MemberName = "IsOpen"; });
    EXPECT_EQ(text->GetText(), "True");
    // The new format is used from the next value on, so the following line announces one. That
    // value is empty although IsOpen is still true, and the format is filled with nothing.
    binder->FormatString = "open: {0}";
    shop.NotifyProperty("IsOpen", Value());
    EXPECT_EQ(text->GetText(), "open: ");

    Object* number = Object::Create("Number", canvas);
    text = number->Add<Text>();
    AddBinder<TextProBinder>(number, [](auto& b) { b.LabelBinding.MemberName = "Share"; });
    // Share itself stays 0.25, since each value is raised directly. The float 1.239 is rounded to
    // "1.24", 3.0 loses its fraction, the int 1239 gets no separators, and an empty value clears
    // the text.
    struct Case {
        Value value;
        const char* shown;
    } cases[] = {{2.5f, "2.5"}, {3.0f, "3"}, {1.239f, "1.24"}, {1239, "1239"}, {{}, ""}};
    for (auto& [value, shown] : cases) {
        shop.RaiseBindingUpdate("Share", value);
        EXPECT_EQ(text->GetText(), shown);
    }

    Object* picture = Object::Create("Picture", canvas);
    auto* image = picture->Add<Image>();
    // Set before the binder wakes, because this is the sprite it must return to when a value is no
    // sprite, like the 5 below.
    image->sprite = Sprite::Find("icon/coin");
    AddBinder<ImageBinder>(picture, [](auto& b) { b.SpriteBinding.MemberName = "Share"; });
    shop.RaiseBindingUpdate("Share", Sprite::Find("icon/buck"));
    EXPECT_EQ(image->sprite, Sprite::Find("icon/buck"));
    shop.RaiseBindingUpdate("Share", 5);
    EXPECT_EQ(image->sprite, Sprite::Find("icon/coin")) << "the first one comes back";
}

TEST_F(Binders, AColourOfAListWaitsForBoth) {
    AddContext(canvas, {});
    Object* picture = Object::Create("Picture", canvas);
    auto* image = picture->Add<Image>();
    auto* binder = AddBinder<ImageBinderMultiColor>(picture, [](auto&) {});
    // Index 1 comes while there are no colours, so the image keeps its own. Once the two colours
    // arrive, the remembered index picks the second, green. Index 2 then lies past the end and
    // changes nothing.
    binder->ColorIxBinding.Action(1);
    EXPECT_EQ(image->GetColor(), Color{});
    binder->ColorsBinding.Action(std::vector<Color>{{1, 0, 0, 1}, {0, 1, 0, 1}});
    EXPECT_EQ(image->GetColor(), (Color{0, 1, 0, 1}));
    binder->ColorIxBinding.Action(2);
    EXPECT_EQ(image->GetColor(), (Color{0, 1, 0, 1}));
}

TEST_F(Binders, FlagsShowObjectsAndGroups) {
    AddContext(canvas, &shop);
    Object *on = Object::Create("On", canvas), *off = Object::Create("Off", canvas);
    AddBinder<VisibilityBinder>(Object::Create("Switch", canvas), [&](auto& b) {
        b.ValueBinding.MemberName = "IsOpen";
        // The null entry checks that a gap in the list is skipped and doesn't stop the other
        // targets.
        b.Targets = {on, nullptr};
        b.InverseTargets = {off};
        b.WaitFrame = true;
    });
    Frames(1);
    EXPECT_TRUE(on->IsActive() && !off->IsActive());
    // With WaitFrame set the value is applied a frame later. Both announcements fall into the same
    // frame, so the true must not win over the later false.
    shop.NotifyProperty("IsOpen", true);
    shop.NotifyProperty("IsOpen", false);
    Frames(1);
    EXPECT_TRUE(!on->IsActive() && off->IsActive()) << "the last value counts";

    Object* group = Object::Create("Group", canvas);
    auto* canvasGroup = group->Add<CanvasGroup>();
    AddBinder<CanvasGroupBinderDoubleProperty>(group, [](auto& b) {
        b.ValueBinding.MemberName = "IsOpen";
        b.Value2Binding.MemberName = "IsFull";
        // Both values lie outside 0 to 1 and must be clamped: 1.7 shows as 1 and -0.2 as 0.
        b.alpha = 1.7f;
        b.inverseAlpha = -0.2f;
    });
    // Either flag is enough for the normal alpha; the inverse one needs both to be false.
    struct Case {
        bool isOpen, isFull;
        float alpha;
    } cases[] = {{false, false, 0}, {true, false, 1}, {false, true, 1}, {true, true, 1}};
    for (auto [isOpen, isFull, alpha] : cases) {
        shop.NotifyProperty("IsOpen", isOpen);
        shop.NotifyProperty("IsFull", isFull);
        EXPECT_EQ(canvasGroup->Alpha(), alpha) << isOpen << isFull;
    }
}

// ---- Lists

class Lists : public Binders {
protected:
    Object* list;

    void SetUp() override {
        Binders::SetUp();
        AddContext(canvas, &shop);
        list = Object::Create("List", canvas);
    }
    // Builds the given number of rows under the sleeping list, each with its own context and a
    // text bound to Title, then adds a binder of type T for Wares and wakes the list. A ListBinder
    // takes the first row as its template, so it needs at least one; other binders get the rows as
    // they are. The prepare function runs last and can override these settings.
    template <class T>
    T* AddList(int children, const std::function<void(T&)>& prepare = {}) {
        list->SetActive(false);
        for (int i = 0; i < children; ++i) {
            Object* row = Object::Create("Row", list);
            row->Add<BindingContext>()->ContextMode = BindingContextMode::MockBinding;
            row->Add<Text>();
            row->Add<TextBinder>()->LabelBinding.MemberName = "Title";
        }
        return AddBinder<T>(list, [&](T& binder) {
            binder.SourceBinding.MemberName = "Wares";
            if constexpr (std::is_same_v<T, ListBinder>) binder.Template = list->Children()[0];
            if (prepare) prepare(binder);
        });
    }
    // Joins the titles of the active rows in child order, each followed by a space, so the hidden
    // template and unused rows leave no trace.
    std::string Shown() const {
        std::string all;
        for (Object* row : list->Children())
            if (row->IsActive()) all += row->Get<Text>()->GetText() + " ";
        return all;
    }
    // Inside this fixture the method hides the struct of the same name, which is why the list
    // tests write ::Ware for the type.
    void Ware(const char* title) { shop.Wares.Add(std::make_shared<::Ware>(title)); }
};

TEST_F(Lists, RowsFollowTheirCollection) {
    Ware("b");
    Ware("a");
    auto* binder = AddList<ListBinder>(1);
    EXPECT_EQ(Shown(), "b a ");
    Ware("d");
    shop.Wares.Insert(0, std::make_shared<::Ware>("c"));
    EXPECT_EQ(Shown(), "b a d c ") << "an inserted row stands last";
    // Rows are numbered from 0 in the order they were made: b, a, d and then c, which gets 3.
    EXPECT_EQ(list->Children().back()->name, "_Item 3");
    shop.Wares.Sort([](const auto& a, const auto& b) { return a->Title < b->Title; });
    EXPECT_EQ(Shown(), "a b c d ");
    // The sort moved the rows on screen but not the binder's own list, where c is still first
    // because it was inserted at index 0.
    EXPECT_EQ(binder->Children()[0]->DataInstance().As<::Ware*>()->Title, "c") << "as they came";
    // The collection itself is sorted by now, so index 1 is b.
    shop.Wares.Remove(shop.Wares[1]);
    EXPECT_EQ(Shown(), "a c d ");
    shop.Wares.Clear();
    EXPECT_EQ(Shown(), "");
    EXPECT_FALSE(binder->IsLoaded());
}

TEST_F(Lists, AnotherSourceTakesTheirPlace) {
    Ware("a");
    shop.Others.Add(std::make_shared<::Ware>("x"));
    AddList<ListBinder>(1, [](auto& b) { b.SetAsFirstSibling = true; });
    // The announcement carries a different collection from the one in the member, and the binder
    // goes by what it is given.
    shop.NotifyProperty("Wares", &shop.Others);
    EXPECT_EQ(Shown(), "x ");
    Ware("b");
    EXPECT_EQ(Shown(), "x ") << "the first collection is no longer followed";
    shop.Others.Add(std::make_shared<::Ware>("y"));
    // Others is now x, z, y, and with the newest first the rows stand in reverse: y z x.
    shop.Others.Insert(1, std::make_shared<::Ware>("z"));
    EXPECT_EQ(Shown(), "y z x ") << "the newest comes first, an inserted one where it belongs";
    // A number is no list, so the rows of the former source must go.
    shop.NotifyProperty("Wares", 5);
    EXPECT_EQ(Shown(), "");
}

TEST_F(Lists, PlainListsAreShownOnce) {
    std::vector<std::shared_ptr<::Ware>> offers{std::make_shared<::Ware>("a")};
    AddList<ListBinder>(1, [](auto& b) { b.DelayLoad = true; });
    // A plain vector can't announce additions, so its rows are made from this one value. DelayLoad
    // puts that off, hence the empty result before the frame has passed.
    shop.NotifyProperty("Wares", offers);
    EXPECT_EQ(Shown(), "");
    Frames(1);
    EXPECT_EQ(Shown(), "a ");
}

TEST_F(Lists, ATemplateIsHiddenAlsoWhenItCantBeUsed) {
    // Unlike the rows of AddList this one has no components added, so the binder refuses it as a
    // template but must hide it all the same.
    Object* row = Object::Create("Row", list);
    list->SetActive(false);
    AddBinder<ListBinder>(list, [&](ListBinder& binder) { binder.Template = row; });
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("template item must have an Root.")));
    EXPECT_FALSE(row->IsActive());
}

TEST_F(Lists, ARowMayRemoveItself) {
    Ware("a");
    AddList<ListBinder>(1);
    ::Ware* offer = shop.Wares[0].get();
    // The offer is a plain pointer and shares no ownership, so Clear gives up the collection's
    // share in the middle of Delete. Something on the way of the call has to hold the ware until
    // Delete returns.
    offer->onDelete = [this] { shop.Wares.Clear(); };
    // The probe sits under the row and so gets the row's ware as its model, not the shop.
    AddProbe(list->Children()[0], "")->Send("Delete");
    EXPECT_EQ(Shown(), "");
}

TEST_F(Lists, PresentChildrenAreHandedOut) {
    Ware("a");
    // Two ready rows are all there is: the first ware takes one and the other stays hidden.
    // Nothing is copied, so a third ware finds no row and is reported.
    AddList<StaticListBinder>(2, [](auto& b) { b.OneTime = true; });
    EXPECT_EQ(Shown(), "a ");
    // OneTime makes the binder ignore this new source, but it goes on following the first, which
    // the next line shows.
    shop.NotifyProperty("Wares", &shop.Others);
    Ware("b");
    EXPECT_EQ(Shown(), "a b ") << "a loaded one takes no other source";
    Ware("c");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("'List' ChildPool is empty!")));
    // The shop outlives the list, so the list must remove its handlers from the collection as it
    // goes.
    list->Destroy();
    Frames(1);
    EXPECT_FALSE(shop.Wares.onObjectAdd.HasHandlers());
}

// ---- Scenes

class BindersInScenes : public ContentTest {};

TEST_F(BindersInScenes, MisspeltMembersAreFoundWhenTheSceneLoads) {
    // The row is inactive and has no model, so the check has to rely on the class named in
    // ModelFullName. The child's Price does exist in Ware, and the "null" colour binding isn't
    // reported, which leaves one error.
    Write("scenes/Shop.json", R"([
        {"name": "Row", "active": false, "Text": {},
         "BindingContext": {"ContextMode": "MockBinding", "ModelFullName": "Ware"},
         "TextBinder": {"LabelBinding": "Titel", "ColorBinding": "null"},
         "children": [{"name": "Price", "Text": {}, "TextBinder": {"LabelBinding": "Price"}}]}])");
    Scenes::Load("Shop");
    EXPECT_THAT(
        TakeErrors(),
        ElementsAre("scenes/Shop.json: Row: TextBinder binds Label to Titel, which Ware doesn't have"));
}

TEST_F(BindersInScenes, CoinsFlyToTheBankAndEndThere) {
    Write("scenes/Shop.json", R"([
        {"name": "Coin", "active": false}, {"name": "Bank", "at": [5, 0]},
        {"name": "Flight", "CurrencyAddBinder": {"coinTemplate": "/Coin", "toTransform": "/Bank"}}])");
    // Roots keep the order of the scene's text, so the third one is the flight.
    Object* flight = Scenes::Load("Shop")->Roots()[2];
    // The number of coins isn't the gain itself: a gain of 1 already sends ten, and 500 sends
    // fifty.
    struct Case {
        int gain;
        size_t coins;
    } cases[] = {{0, 0}, {1, 10}, {500, 50}};
    for (auto [gain, coins] : cases) {
        flight->Get<CurrencyAddBinder>()->CoinAddBindingInfo.Action(gain);
        // Coins come and go over time, so the highest count over 60 steps of 0.02 is compared. The
        // 60 longer steps after that let the last coins land, and the next case starts with none
        // in flight.
        size_t most = 0;
        for (int i = 0; i < 60; ++i) {
            Frames(1, 0.02);
            most = std::max(most, flight->Children().size());
        }
        EXPECT_EQ(most, coins);
        Frames(60, 0.05);
        EXPECT_EQ(flight->Children().size(), 0);
    }
}
