/*
 * Writes templates, assets, texts and scenes as files, loads them and compares the objects built
 * with what the files say. The classes at the top give the loader many kinds of members to fill:
 * enums, texts, lists, nested structs, colours and references to objects, behaviours, interfaces
 * and assets. Their descriptions list the members that a file can set, and REGISTER lets a class
 * be found by its name. The tests go from a whole scene over templates that extend others to wrong
 * input, where the errors must name the place while the rest still loads.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/objects/layers.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "tests/engine/content_test.h"

using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {
enum class Side { Bottom, Top };
// With this description a file can give the value as a word, and an error can list the words
// allowed.
BOOST_DESCRIBE_ENUM(Side, Bottom, Top)

struct Stage {
    float time = 0;
    Color color;
    BOOST_DESCRIBE_CLASS(Stage, (), (time, color), (), ())
};

// This is no Behaviour, yet Launcher.shape refers to it. The loader has to find a behaviour that
// also derives from it and convert the pointer, since IShape is the second base of Square.
struct IShape {
    virtual ~IShape() = default;
};

class Shape : public Behaviour {
public:
    int order = 0;

protected:
    // A file writes tint for this member, without the underscore, while errors name it _tint.
    // Being protected does not keep the loader out.
    Color _tint;
    BOOST_DESCRIBE_CLASS(Shape, (Behaviour), (order), (_tint), ())
};

struct Square : Shape, IShape {
    Vector2 size{1, 1};
    Color Tint() const { return _tint; }
    BOOST_DESCRIBE_CLASS(Square, (Shape, IShape), (size), (), ())
};

struct Theme : Asset {
    std::vector<Stage> stages;
    Ref<Theme> next;
    // Counts the calls of OnEnable, so a test can tell one shared asset from one loaded twice.
    int timesEnabled = 0;
    void OnEnable() override { ++timesEnabled; }
    BOOST_DESCRIBE_CLASS(Theme, (Asset), (stages, next), (), ())
};

struct Launcher : Behaviour {
    Side side = Side::Bottom;
    std::string title;
    std::vector<Stage> stages;
    Ref<Object> target, ball;
    Ref<Square> square;
    Ref<IShape> shape;
    std::vector<Ref<Shape>> shapes;
    Ref<Theme> theme;
    const Sprite* picture = nullptr;
    // As the description below leaves this out, Copy doesn't carry it over and the copy starts
    // with 0.
    int notDescribed = 0;
    // Stays 0 until Awake runs, then becomes 2 if target was already filled in, or 1 if not.
    int awoken = 0;
    void Awake() override { awoken = target ? 2 : 1; }

    BOOST_DESCRIBE_CLASS(Launcher, (Behaviour),
                         (side, title, stages, target, ball, square, shape, shapes, theme, picture), (), ())
};

class SceneFiles : public ContentTest {};
}  // namespace
namespace far_away {
// FindType gives this class for both Star and far_away::Star.
struct Star : Behaviour {
    BOOST_DESCRIBE_CLASS(Star, (Behaviour), (), (), ())
};
}  // namespace far_away
REGISTER(far_away::Star);
REGISTER(Shape);
REGISTER(Square);
REGISTER(Theme);
REGISTER(Launcher);

TEST_F(SceneFiles, BuildObjectsWithTheirMembers) {
    // Night names itself as next. A loader that followed the reference before it knew Night would
    // never end.
    Write("assets/Themes/Night.json",
          R"({"Theme": {"stages": [{"time": 1, "color": "#ff000080"}], "next": "Themes/Night"}})");
    // With one part given, x becomes 0.4 and y keeps the default 1.
    Write("templates/Balls/Normal.json", R"({"name": "Ball", "Square": {"size": [0.4]}})");
    // The scene has a comment and a comma after its last object, which strict JSON forbids but the
    // loader takes. References have several forms: A/Inner is looked up from Board, /Other from
    // the roots of the scene, #Square picks the behaviour, and template: leads to the template
    // itself, not to a copy.
    Write("scenes/First.json", R"([ // the board
        {"name": "Board", "tag": "Top", "layer": "Ball", "at": [1, 2], "angle": 90, "scale": 2,
         "Launcher": {"side": "Top", "title": "Ślij", "stages": [{"time": 0.5}, {}], "target": "A/Inner",
                      "ball": "template:Balls/Normal", "square": "template:Balls/Normal", "shape": "",
                      "shapes": ["A", "/Other#Square"], "theme": "Themes/Night"},
         "Square": {"enabled": false, "tint": "#00ff00", "order": 3},
         "children": [{"name": "A", "at": [1, 0, 5], "Square": [{}, {"order": 1}],
                       "children": [{"name": "Inner", "active": false}]}]},
        {"name": "Other", "Square": {}},
    ])");
    ASSERT_TRUE(Scenes::Load("First"));
    Object* board = Scenes::FindObject("Board");
    auto* launcher = board->Get<Launcher>();
    EXPECT_EQ(launcher->awoken, 2) << "references are in place before the first hook";
    EXPECT_EQ(launcher->side, Side::Top);
    EXPECT_EQ(launcher->title, "Ślij");
    EXPECT_EQ(launcher->stages.at(0).time, 0.5f);
    EXPECT_EQ(launcher->target->Path(), "Board/A/Inner");
    EXPECT_EQ(launcher->ball, Resources::Template("Balls/Normal"));
    EXPECT_EQ(launcher->square->size, (Vector2{0.4f, 1}));
    EXPECT_EQ(launcher->shape, board->Get<IShape>());
    // The list asks for Shape and gets Squares: a derived class fits, with or without #Square in
    // the path.
    EXPECT_THAT(launcher->shapes,
                ElementsAre(board->FindChild("A")->Get<Shape>(), Scenes::FindObject("Other")->Get<Shape>()));
    // The last two digits are the alpha: 80 in hexadecimal is 128. The tint further down has only
    // six digits and gets alpha 1.
    EXPECT_EQ(launcher->theme->stages.at(0).color, (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(launcher->theme->next, launcher->theme) << "there is one of each";
    // Board and the theme itself both refer to Night, but it is enabled once.
    EXPECT_EQ(launcher->theme->timesEnabled, 1);

    auto* square = board->Get<Square>();
    EXPECT_FALSE(square->IsActiveAndEnabled());
    EXPECT_EQ(square->Tint(), (Color{0, 1, 0, 1}));
    EXPECT_EQ(square->order, 3);
    Object* a = board->FindChild("A");
    // A list below a behaviour's name adds one behaviour for each entry, here two Squares in the
    // order of the file.
    EXPECT_EQ(a->GetAll<Square>().at(1)->order, 1);
    EXPECT_TRUE(a->Get<Square>()->IsActiveAndEnabled());
    // A is 1 to the right of Board, which is scaled by 2 and turned by 90 degrees. The offset (1,
    // 0) becomes (0, 2), so A stands at (1, 2) + (0, 2) = (1, 4).
    EXPECT_NEAR(a->Position().y, 4, 1e-5);
    EXPECT_EQ(a->LocalPosition().z, 5);
    EXPECT_FALSE(a->FindChild("Inner")->IsActive());
    EXPECT_EQ(board->layer, LayerByName("Ball"));
    EXPECT_EQ(board->tag, "Top");
}

TEST_F(SceneFiles, ChangeAndExtendTheirTemplates) {
    // Two children share the name Part. An entry Part in a derived template changes the first of
    // them, as the tags show below. The path .. leads from Part to its parent.
    Write("templates/Base.json", R"({"name": "Base", "Square": {"order": 1, "size": [2, 3]}, "children": [
        {"name": "Part", "tag": "old", "Launcher": {"square": "..", "title": "kept"}},
        {"name": "Part", "tag": "second"}]})");
    // Derived sets the order of Square and leaves its size as in Base, changes the first Part and
    // adds More as a third child. Part already comes from Base, so a template entry inside it is
    // refused with an error, while its tag and Launcher still apply.
    Write("templates/Derived.json",
          R"({"template": "Base", "name": "Derived", "Square": {"order": 2}, "children": [
        {"name": "Part", "tag": "new", "Launcher": {"side": "Top"}, "template": "Base"},
        {"name": "More", "Square": {}}]})");
    // This scene is an object with a list called objects, a form accepted besides the bare list.
    // The null for Shape gives the second error, and the object is built without it.
    Write("scenes/Main.json",
          R"({"objects": [{"template": "Derived", "at": [5, 0], "Shape": null}, {"template": "Base"}]})");
    ASSERT_TRUE(Scenes::Load("Main"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("templates/Derived.json: Derived/Part: it comes with the template"),
                            HasSubstr("scenes/Main.json: Derived: Shape must have")));
    Object* derived = Scenes::FindObject("Derived");
    EXPECT_EQ(derived->Get<Square>()->order, 2);
    EXPECT_EQ(derived->Get<Square>()->size, (Vector2{2, 3}));
    ASSERT_EQ(derived->Children().size(), 3u);
    Object* part = derived->Children()[0];
    EXPECT_EQ(part->tag, "new");
    EXPECT_EQ(derived->Children()[1]->tag, "second");
    EXPECT_EQ(part->Get<Launcher>()->title, "kept");
    EXPECT_EQ(part->Get<Launcher>()->side, Side::Top);
    EXPECT_EQ(part->Get<Launcher>()->square, derived->Get<Square>()) << "references lead into the copy";
    EXPECT_EQ(Scenes::FindObject("Base/Part")->tag, "old") << "the template itself did not change";
}

TEST_F(SceneFiles, TellWhereTheyAreWrongAndLoadTheRest) {
    Write("templates/Cut.json", R"({"name": "Cut", "Square": {)");
    // Ring holds Loop and Loop holds Ring, so building either would never end. The error has to
    // show the chain up to the name that closes it.
    Write("templates/Ring.json", R"({"name": "Ring", "children": [{"template": "Loop"}]})");
    Write("templates/Loop.json", R"({"name": "Loop", "children": [{"template": "Ring"}]})");
    // A case has JSON to put into the object Bad and, in order, a part of each error that must
    // follow. One of the paths, ../../.., climbs from Bad past the root Board and finds nothing.
    struct Case {
        const char* node;
        std::vector<std::string> errors;
    } cases[] = {
        {R"("Sqare": {})", {"there is no behaviour Sqare"}},
        {R"("Shape": {"ordr": 1, "order": 5})", {"Shape has no member ordr"}},
        {R"("Square": {"order": "many"})", {R"(Square.order: must be a whole number in range, not "many")"}},
        {R"("Launcher": {"stages": [{}, {"tim": 1}]})", {"Launcher.stages[1]: Stage has no member tim"}},
        {R"("Launcher": {"side": "Left"})", {R"(Launcher.side: must be one of Bottom, Top, not "Left")"}},
        {R"("Launcher": {"target": "Nowhere"})", {"Launcher.target: there is no object Nowhere"}},
        {R"("Launcher": {"target": "../../.."})", {"Launcher.target: there is no object ../../.."}},
        {R"("Launcher": {"theme": "None"})", {"Launcher.theme: there is no asset None"}},
        {R"("Launcher": {"theme": "../x"})", {"is no path below content/assets"}},
        {R"("Launcher": {"square": ""})", {"Launcher.square: Board/Bad has no Square"}},
        {R"("Square": {"size": [1, 2, 3]})", {"Square.size: must be a list of its parts"}},
        {R"("Square": {"tint": "red"})", {"Square._tint: must be a colour"}},
        {R"("Launcher": {"picture": "brick/normol"})", {"Launcher.picture: there is no Sprite brick/normol"}},
        {R"("at": "here")", {"at must be a list of up to three numbers"}},
        {R"("position": [1, 2])", {"an object has no entry position"}},
        {R"("template": "Missing")", {"there is no template Missing"}},
        {R"("template": "Cut")", {"templates/Cut.json: line 1: incomplete"}},
        {R"("template": "Ring")", {"templates/Ring.json: the template contains itself: Ring > Loop > Ring"}},
    };
    int number = 0;
    for (const auto& [node, expected] : cases) {
        std::string name = "Broken" + std::to_string(number++);
        Write("scenes/" + name + ".json", std::string(R"([{"name": "Board", "children": [{"name": "Bad", )") +
                                              node + R"(}, {"name": "Good", "Square": {"order": 7}}]}])");
        Scene* scene = Scenes::Load(name);
        ASSERT_TRUE(scene) << node;
        // Searched from the root of this scene, because the earlier cases have a Board and a Good
        // of their own and nothing unloads them.
        EXPECT_EQ(scene->Roots().at(0)->FindChild("Good")->Get<Square>()->order, 7) << node;
        std::vector<std::string> errors = TakeErrors();
        // The count has to agree before the loop uses one index for both lists. Every case expects
        // an error, so errors[0] exists below.
        ASSERT_EQ(errors.size(), expected.size()) << node << testing::PrintToString(errors);
        for (size_t i = 0; i < errors.size(); ++i) EXPECT_THAT(errors[i], HasSubstr(expected[i]));
        std::string place = "scenes/" + name + ".json: Board/Bad: ";
        // A fault inside Cut or Ring is told with the template's file, the others with the scene's
        // file and the path of the object.
        EXPECT_THAT(errors[0], AnyOf(StartsWith(place), StartsWith("templates/"))) << node;
    }

    // A missing file or one that breaks off gives no scene at all, unlike a wrong entry in a file
    // that can be parsed.
    EXPECT_FALSE(Scenes::Load("Absent"));
    Write("scenes/Cut.json", "[\n{\"name\": \"A\"},\n{\"name\": ");
    EXPECT_FALSE(Scenes::Load("Cut"));
    EXPECT_THAT(TakeErrors(), ElementsAre("scenes/Absent.json: the file is missing",
                                          HasSubstr("scenes/Cut.json: line 3: incomplete JSON")));
}

TEST_F(SceneFiles, GiveTemplatesThatCanBeCopied) {
    Write("templates/Ball.json",
          R"({"name": "Ball", "Launcher": {"target": "Inner", "shapes": ["Inner"], "title": "t"},
                                    "children": [{"name": "Inner", "Square": {"order": 4}}]})");
    Object* ball = Resources::Template("Ball");
    ASSERT_TRUE(ball);
    EXPECT_EQ(ball->Get<Launcher>()->awoken, 0) << "templates sleep";
    // Asking again gives the same object, so a change made to it would reach the next one who
    // asks.
    EXPECT_EQ(Resources::Template("Ball"), ball);
    EXPECT_EQ(Resources::Template("Other"), nullptr);
    Object* parent = Object::Create("Parent");
    parent->SetPosition({10, 0});
    // The place is meant in the world: the parent stands at x 10 and the copy still lands at x 1,
    // 9 units to its left.
    Object* copy = ball->Copy({1, 2}, 30, parent);
    EXPECT_EQ(copy->name, "Ball(Clone)");
    EXPECT_NEAR(copy->Position().x, 1, 1e-5);
    EXPECT_EQ(copy->LocalAngle(), 30);
    auto* launcher = copy->Get<Launcher>();
    EXPECT_EQ(launcher->awoken, 2);
    EXPECT_EQ(launcher->title, "t");
    EXPECT_EQ(launcher->target, copy->FindChild("Inner"));
    EXPECT_THAT(launcher->shapes, ElementsAre(copy->FindChild("Inner")->Get<Shape>()));

    // Three changes after loading: a member outside the description, a reference to an object
    // outside the copy, and the enabled switch. The first is lost in the next copy, the other two
    // are kept.
    launcher->notDescribed = 5;
    launcher->ball = parent;
    launcher->SetEnabled(false);
    // The new copy goes below the very object it is made from. Its one child must be Inner; if it
    // were attached before the children are read, it would find itself among them.
    auto* second = copy->Copy(copy)->Get<Launcher>();
    EXPECT_EQ(second->object->Children().size(), 1u);
    EXPECT_EQ(second->notDescribed, 0);
    EXPECT_EQ(second->ball, parent) << "references to other objects stay";
    EXPECT_EQ(second->target, second->object->FindChild("Inner"));
    EXPECT_FALSE(second->IsEnabled());
}

TEST_F(SceneFiles, KnowClassesByName) {
    const Type* star = FindType("Star");
    EXPECT_EQ(star, FindType("far_away::Star"));
    ASSERT_TRUE(star);
    Behaviour* added = Object::Create("Sky")->Add<far_away::Star>();
    // The pointer is a Behaviour, so the type has to come from the object itself.
    EXPECT_EQ(TypeOfObject(*added), star);
    EXPECT_TRUE(DerivesFrom(TypeOf<Square>(), TypeOf<Shape>()));
    EXPECT_FALSE(DerivesFrom(TypeOf<Shape>(), TypeOf<Square>()));
    EXPECT_TRUE(CreateNew<Asset>(TypeOf<Theme>()));
    // Star is no Theme, so nothing is created, where a blind cast would give a wrong pointer.
    EXPECT_FALSE(CreateNew<Theme>(*star));
    EXPECT_EQ(FindType("Moon"), nullptr);
}

TEST_F(SceneFiles, ReadTextsOfAFolderByName) {
    // Written in reverse, so that a1b below proves the order by name. The names come without their
    // endings, and both kinds of file are read.
    Write("texts/Polish/b.txt", "2");
    Write("texts/Polish/a.json", "1");
    auto files = Resources::ReadTexts("Polish");
    ASSERT_EQ(files.size(), 2u);
    EXPECT_EQ(files[0].name + files[0].text + files[1].name, "a1b");
    std::string text;
    EXPECT_TRUE(Resources::ReadText("Polish/b", text));
    EXPECT_EQ(text, "2");
    // Three reads fail: a missing file, an absolute path and a path that climbs out of the texts.
    // Two errors are logged for them, so one failure is quiet.
    EXPECT_FALSE(Resources::ReadText("Polish/c", text));
    EXPECT_FALSE(Resources::ReadText("/etc/passwd", text));
    EXPECT_FALSE(Resources::ReadText("../scenes/First", text));
    EXPECT_EQ(TakeErrors().size(), 2u);
}
