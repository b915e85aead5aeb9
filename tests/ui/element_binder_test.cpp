#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "tests/engine/content_test.h"
#include "tests/engine/ui_test.h"
#include "ui/binding/observable_object.h"
#include "ui/elements/interactable_element_binder.h"

using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {
struct Stall : ObservableObject {
    std::string calls;
    bool canBuy = true;
    int Price = 30;

    void Buy() { calls += "Buy "; }
    void Touch() { calls += "Touch "; }
    void SelectTab(int index) { calls += "Tab" + std::to_string(index) + " "; }
    void BuyAt(int price, PointerEventData* event) {
        calls += "At" + std::to_string(price) + (event->id == 0 ? " " : "? ");
    }
    bool CanBuy() const { return canBuy; }

    BOOST_DESCRIBE_CLASS(Stall, (ObservableObject), (Price, Buy, Touch, SelectTab, BuyAt, CanBuy), (), ())
};

class ElementBinder : public UiTest {
protected:
    std::shared_ptr<Stall> shop = std::make_shared<Stall>();
    InteractableElementBinder* binder;

    void SetUp() override {
        UiTest::SetUp();
        canvas->Add<BindingContext>()->ContextMode = BindingContextMode::MockBinding;
        Object* button = Add("Button", canvas, {200, 100});
        button->Add<Image>();
        button->Add<InteractableElement>();
        binder = button->Add<InteractableElementBinder>();
        binder->InteractableBinding.MemberName = "CanBuy";
        canvas->Get<BindingContext>()->SetDataInstance(shop);
    }
    std::string CallsOfATap() {
        shop->calls.clear();
        Tap({0, 0});
        return shop->calls;
    }
};
}  // namespace
REGISTER(Stall);

TEST_F(ElementBinder, SendsTheEventsOfItsMaskWithTheirArguments) {
    binder->OnClick.MemberName = "Buy";
    binder->OnDown.MemberName = "Touch";
    EXPECT_EQ(CallsOfATap(), "Buy ");
    binder->displayedEventsMask |= 1 << int(InteractableElement::InputEvent::OnDown);
    EXPECT_EQ(CallsOfATap(), "Touch Buy ");

    binder->displayedEventsMask = 16;
    binder->OnClick.MemberName = "SelectTab";
    binder->parameters["OnClick"] = {{ParameterTypeEnum::Static, "2", {}}};
    EXPECT_EQ(CallsOfATap(), "Tab2 ");
    binder->OnClick.MemberName = "BuyAt";
    CommandParameter price{ParameterTypeEnum::Binding, "", {}}, event{ParameterTypeEnum::EventData, "", {}};
    price.parameterBinding.MemberName = "Price";
    binder->parameters["OnClick"] = {price, event};
    EXPECT_EQ(CallsOfATap(), "At30 ");
}

TEST_F(ElementBinder, AFlagOfTheModelSwitchesTheElement) {
    binder->OnClick.MemberName = "Buy";
    shop->canBuy = false;
    shop->NotifyProperty("CanBuy", false);
    EXPECT_EQ(CallsOfATap(), "");
    shop->NotifyProperty("CanBuy", true);
    EXPECT_EQ(CallsOfATap(), "Buy ");
}

TEST_F(ElementBinder, AToolGivesAnEventItsCommandOnlyOnce) {
    using enum InteractableElement::InputEvent;
    ASSERT_TRUE(binder->CreateInputEventBindingInfo(OnClick, "SelectTab"));
    EXPECT_FALSE(binder->CreateInputEventBindingInfo(OnClick, "Buy"));
    binder->CreateInputEventBindingCommandParametersList(OnClick)->push_back(
        {ParameterTypeEnum::Static, "4", {}});
    EXPECT_FALSE(binder->CreateInputEventBindingCommandParametersList(OnClick));
    EXPECT_EQ(CallsOfATap(), "Tab4 ");
    binder->RemoveInputEventBindingCommandParametersList(OnClick);
    binder->RemoveInputEventBindingInfo(OnClick);
    EXPECT_EQ(CallsOfATap(), "");
    EXPECT_TRUE(binder->CreateInputEventBindingInfo(OnClick, "Buy"));
    EXPECT_EQ(CallsOfATap(), "Buy ");
}

class ElementBindersInScenes : public ContentTest {};

TEST_F(ElementBindersInScenes, ReportParametersThatLeadNowhere) {
    Write("scenes/Shop.json", R"([
        {"name": "Buy", "InteractableElement": {},
         "BindingContext": {"ContextMode": "MockBinding", "ModelFullName": "Stall"},
         "InteractableElementBinder": {"OnClick": "Buy", "parameters": {
             "OnClick": [{"parameterType": "Binding", "parameterBinding": "Prise"}], "OnClik": []}}}])");
    Scenes::Load("Shop");
    EXPECT_THAT(TakeErrors(), UnorderedElementsAre(HasSubstr("to Prise, which Stall doesn't have"),
                                                   HasSubstr("OnClik, which is no event")));
}
