/*
 * Follows views from the start of a scene to its end and plays their animations frame by frame.
 * Views note their callbacks, and animations their completions, in the journal inherited from
 * Screens; Journal() empties it, so each check sees just what came since the last one. Six frames
 * make 0.1 seconds, from which the expected values in the animation tests follow.
 */
#include "tests/ui/screens_test.h"
#include "ui/framework/ui_global.h"
#include "ui/framework/ui_view_animation.h"

namespace {
struct HealthDM : UIHUDDM {
    BOOST_DESCRIBE_CLASS(HealthDM, (UIHUDDM), (), (), ())
};
// Health is outside the fixture and can't reach its protected journal, so it writes through this
// pointer. Views::SetUp must set it before a Health is initialised.
std::vector<std::string>* journal;

class Health : public ViewOf<HealthDM, UIHUD> {
public:
    // Adds a generator for "buy" alone; a key without a generator, such as "sell", comes back
    // unchanged.
    void SetupInactiveButtonClickKeyGenerators() override {
        UIHUD::SetupInactiveButtonClickKeyGenerators();
        _keyGenerators["buy"] = [] { return "NOT_ENOUGH_COINS"; };
    }

private:
    void OnInit() override { journal->push_back("init"); }
    void OnPrepare() override { journal->push_back(DataModel() ? "prepare" : "prepare none"); }
    void OnUpdateView() override { journal->push_back("update"); }
    void OnDeInit() override { journal->push_back("deinit"); }
    BOOST_DESCRIBE_CLASS(Health, (UIHUD), (), (), ())
};
struct PartDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(PartDM, (UIPanelDM), (), (), ())
};
class Part : public ViewOf<PartDM, UIPanel> {
    BOOST_DESCRIBE_CLASS(Part, (UIPanel), (), (), ())
};
}  // namespace
REGISTER(HealthDM);
REGISTER(Health);
REGISTER(PartDM);
REGISTER(Part);

class Views : public Screens {
protected:
    // Inside the class, journal means the inherited member, so the pointer of the same name needs
    // the ::.
    void SetUp() override {
        Screens::SetUp();
        ::journal = &journal;
    }
    static UIViewAnimation::ScaleData& Scale(UIViewAnimation& animation) {
        return Member<UIViewAnimation::ScaleData>(&animation, "_scaleData");
    }
};

TEST_F(Views, LiveAsLongAsTheirScene) {
    auto* health = Add("Health", screens, {100, 100})->Add<Health>();
    // A second view of a type already present, and below it an object without a view. Each brings
    // one error when the scene begins, and the second Health gets no callbacks.
    Add("Excess", screens, {100, 100})->Add<Health>();
    Add("Stray", screens, {100, 100});
    health->UpdateView();
    EXPECT_EQ(TakeErrors().size(), 1u);  // it must be initialised first

    UISceneController* scene = Begin();
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Excess"), testing::HasSubstr("Stray")));
    EXPECT_THAT(Journal(), ElementsAre("init", "prepare none", "update"));
    // A second Init changes nothing: the parent stays, and no further "init" turns up in the
    // journal below.
    health->Init(nullptr);
    EXPECT_EQ(health->Parent(), scene);
    auto* keys = health->InactiveButtonClickKeyGenerators();
    EXPECT_EQ(health->GetInactiveButtonClickKey("buy", keys), "NOT_ENOUGH_COINS");
    EXPECT_EQ(health->GetInactiveButtonClickKey("sell", keys), "sell");

    canvas->DestroyNow();
    EXPECT_THAT(Journal(), ElementsAre("deinit"));
}

TEST_F(Views, FindTheirCanvasThroughTheViewsAroundThem) {
    UIGroup* group = AddGroup<UIGroup>("UI/PopupGroup");
    Begin();
    // Added after the scene has begun, so these views aren't initialised with it and have no
    // parent yet.
    auto* outer = Add("Outer", canvas, {100, 100})->Add<Part>();
    auto* inner = Add("Inner", canvas, {100, 100})->Add<Part>();
    EXPECT_FALSE(inner->GetCanvasController());
    EXPECT_EQ(TakeErrors().size(), 1u);
    // The outer view comes first: the inner one finds the canvas through it, and it through the
    // group.
    outer->Init(group);
    inner->Init(outer);
    EXPECT_EQ(inner->GetCanvasController(), canvas->Get<UICanvasController>());
}

TEST_F(Views, WarnOfACanvasThatNoCameraSees) {
    int warnings = 0;
    Referable listener;
    onLogLine.Add(&listener, [&](const LogLine& line) { warnings += line.level == LogLevel::Warning; });
    EXPECT_EQ(UIGlobal::DefaultCanvasCamera(), camera);
    EXPECT_EQ(warnings, 0);
    camera->object->DestroyNow();
    // The first call returns null, so || makes the second one too. Two warnings show that each
    // failed call warns.
    EXPECT_FALSE(UIGlobal::DefaultCanvasCamera() || UIGlobal::DefaultCanvasCamera());
    EXPECT_EQ(warnings, 2);
}

TEST_F(Views, MoveTurnAndGrow) {
    RectTransform* root = Add("Root", canvas, {100, 100})->Rect();
    // Switched off first, to show that PlayAnimation switches it on.
    root->object->SetActive(false);
    UIViewAnimation animation;
    auto& move = Member<UIViewAnimation::PositionData>(&animation, "_positionData");
    move.startPosition = {50, 0};
    // Unlike the start, which is taken in units, this 1 comes out as 1920 units.
    move.endPosition = {0, 1};
    move.animationTime = 0.2f;
    move.animationDelay = 0.1f;
    auto& turn = Member<UIViewAnimation::RotationData>(&animation, "_rotationData");
    turn.rotation = 90;
    turn.animationTime = 0.2f;
    Scale(animation).values = {{1, 1}, {1.2f, 1.2f}, {1, 1}};
    Scale(animation).animationTime = 0.3f;
    // The parts run side by side, so the longest counts and not the sum: the move needs 0.1 + 0.2,
    // the scale 0.3 and the turn 0.2.
    EXPECT_FLOAT_EQ(animation.GetAnimationTime(), 0.3f);
    animation.PlayAnimation(root, root, canvas->Get<UICanvasController>(), [] { journal.push_back("done"); });
    EXPECT_TRUE(root->object->IsActive());
    EXPECT_EQ(root->AnchoredPosition(), (Vector2{50, 0}));
    Frames(6);  // 0.1 seconds
    // Each of the three values has 0.3 / 3 seconds, so the second is reached after 0.1 and the
    // third after 0.2. The turn is halfway to 90.
    EXPECT_NEAR(root->object->LocalScale().x, 1.2f, 0.001f);
    EXPECT_NEAR(root->object->LocalAngle(), 45, 0.1f);
    Frames(6);
    EXPECT_NEAR(root->object->LocalScale().x, 1, 0.001f);
    // After 0.2 seconds the move has run for 0.1 because of its delay, half its time, and is at
    // half of 1920. So the completion must still wait.
    EXPECT_NEAR(root->AnchoredPosition().y, 960, 1);
    EXPECT_THAT(Journal(), ElementsAre());
    Frames(8);
    EXPECT_NEAR(root->AnchoredPosition().y, 1920, 0.1f);
    EXPECT_THAT(Journal(), ElementsAre("done"));
}

TEST_F(Views, PlayOneAnimationAtATime) {
    RectTransform* root = Add("Root", canvas, {100, 100})->Rect();
    UIViewAnimation grow;
    Member<bool>(&grow, "_animatePosition") = false;
    Scale(grow).values = {{0, 0}, {1, 1}};
    auto note = [](const char* what) { return [what] { journal.push_back(what); }; };
    grow.PlayAnimation(root, root, nullptr, note("shown"));
    Frames(3);
    // The last argument plays it as hiding, which ends with the object switched off. The animation
    // it interrupts is completed at once, hence "shown" before any further frame.
    grow.PlayAnimation(root, root, nullptr, note("hidden"), true);
    EXPECT_THAT(Journal(), ElementsAre("shown"));
    Frames(40);
    EXPECT_THAT(Journal(), ElementsAre("hidden"));
    EXPECT_FALSE(root->object->IsActive());

    // A completion may begin the next one on the same root.
    grow.PlayAnimation(root, root, nullptr, [&] { grow.PlayAnimation(root, root, nullptr, note("next")); });
    // Stopping calls the completion, which starts the next animation. The root must be released
    // before that call, or the new animation would be lost.
    UIViewAnimation::StopAnimation(root);
    EXPECT_TRUE(UIViewAnimation::IsAnimating(root));
    Frames(40);
    EXPECT_THAT(Journal(), ElementsAre("next"));
    EXPECT_FALSE(UIViewAnimation::IsAnimating(root));
}
