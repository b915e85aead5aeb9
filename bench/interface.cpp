/*
 * Measures the user interface from a changed value to the vertices of a frame. The base fixture
 * makes a camera and a canvas; the derived one fills the canvas with a grid of rows and remembers
 * the texts and icons to change. The benchmarks then compare a still screen, direct changes, the
 * same kind of changes through bound models, and a long list that scrolls. Changes are made before
 * Draw, whose first step is an app frame, so that layout and bindings can react before the
 * renderers are collected.
 */
#include <benchmark/benchmark.h>
#include <chrono>
#include "base/register.h"
#include "bench/headless.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/objects/object.h"
#include "engine/scenes/resources.h"

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "spare/ui/binding/image_binders.h"
#include "ui/binding/observable_object.h"
#include "ui/binding/text_binder.h"
#include "ui/elements/interactable_element.h"
#include "ui/elements/pro_button.h"
#include "ui/elements/row_list.h"

namespace {
constexpr int rows = 100;  // of 5 elements: a panel, a button with its words, an icon and a number
constexpr double frame = 1.0 / 60;

class Screen : public benchmark::Fixture {
public:
    Camera* camera;
    Object* canvas;
    Batch batch;

    void SetUp(benchmark::State&) override {
        StartApp();
        Object* eye = Object::Create("Camera");
        eye->tag = "MainCamera";
        camera = eye->Add<Camera>();
        canvas = Object::Create("Canvas");
        canvas->Add<Canvas>();
    }
    void TearDown(benchmark::State&) override { App::Stop(); }

    // The order matters: the frame moves the app on, the draw order follows, and only then is the
    // batch filled from the camera's view.
    void Draw() {
        App::Frame(frame);
        DrawOrder::Update();
        batch.Begin(camera->GetView());
        DrawOrder::Draw(batch);
        benchmark::DoNotOptimize(batch.Vertices().data());
    }
};

class Screen500 : public Screen {
public:
    std::vector<Text*> numbers;
    std::vector<Image*> icons;

    void SetUp(benchmark::State& state) override {
        Screen::SetUp(state);
        Object* list = Object::Create("List", canvas);
        list->Add<RectTransform>()->Stretch();
        auto* grid = list->Add<GridLayout>();
        // A hundred cells in 4 columns make 25 lines, so the grid is 1000 wide and 1750 high.
        grid->columns = 4;
        grid->cellSize = {250, 70};
        for (int i = 0; i < rows; ++i) AddRow(list, i);
        // The first layout and the first drawing of the texts happen here, outside the measured
        // loop.
        for (int i = 0; i < 10; ++i) Draw();
    }
    void TearDown(benchmark::State& state) override {
        // These point into the app's world and would dangle once the base fixture has stopped it.
        numbers.clear();
        icons.clear();
        Screen::TearDown(state);
    }

    // Creates a child with its rectangle in place before the visible component is added. The
    // component is returned, and callers reach the new object through it to hang further parts
    // below.
    template <class T>
    static T* AddPart(const char* name, Object* parent, Vector2 at, Vector2 size) {
        Object* object = Object::Create(name, parent);
        auto* rect = object->Add<RectTransform>();
        rect->SetSizeDelta(size);
        rect->SetAnchoredPosition(at);
        return object->Add<T>();
    }

    void AddRow(Object* list, int i) {
        auto* panel = AddPart<Image>("Row", list, {}, {250, 70});
        panel->sprite = Sprite::Find("kit/panel");
        auto* button = AddPart<Image>("Button", panel->object, {-70, 0}, {90, 60});
        button->sprite = Sprite::Find("kit/button_blue");
        button->object->Add<InteractableElement>();
        button->object->Add<ProButton>();
        AddPart<Text>("Label", button->object, {}, {90, 60})->SetText("Play");
        // Every row adds exactly one icon and one number, so index i means the same row in both
        // vectors.
        icons.push_back(AddPart<Image>("Icon", panel->object, {10, 0}, {50, 50}));
        icons.back()->sprite = Sprite::Find("icon/coin");
        numbers.push_back(AddPart<Text>("Number", panel->object, {80, 0}, {90, 60}));
        numbers.back()->SetText(std::to_string(1000 + i));
    }
};
}  // namespace

BENCHMARK_F(Screen500, NothingChanges)(benchmark::State& state) {
    long before = allocations;
    for (auto _ : state) Draw();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    // Four vertices make a quad, so this is the number of rectangles in the last picture.
    state.counters["quads"] = double(batch.Vertices().size() / 4);
}

// 25 numbers count up, and 25 icons move and fade.
BENCHMARK_F(Screen500, FiftyChange)(benchmark::State& state) {
    int step = 0;
    long before = allocations;
    for (auto _ : state) {
        ++step;
        // Numbers change in rows 0, 4, up to 96, and icons in rows 1, 5, up to 97, so fifty
        // different rows are touched. The numbers stay between 1000 and 1999, always four digits.
        for (int i = 0; i < 25; ++i) {
            numbers[size_t(i * 4)]->SetText(std::to_string(1000 + (step + i) % 1000));
            Image* icon = icons[size_t(i * 4 + 1)];
            icon->object->Rect()->SetAnchoredPosition({10, float(step % 20)});
            // The alpha runs from 0.5 to 0.99 and starts again after 50 steps.
            icon->SetAlpha(0.5f + float(step % 50) / 100);
        }
        Draw();
    }
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}

namespace {
// A model with two observable values. The names passed to Set are the ones that the binders give
// as MemberName below, so both places must be changed together.
struct RankingModel : ObservableObject {
    int Score() const { return _score; }
    void SetScore(int score) { Set(_score, score, "Score"); }
    float Share() const { return _share; }
    void SetShare(float share) { Set(_share, share, "Share"); }

private:
    int _score = 0;
    float _share = 0;
    BOOST_DESCRIBE_CLASS(RankingModel, (ObservableObject), (Score, SetScore, Share, SetShare), (), ())
};
}  // namespace
REGISTER(RankingModel);

// The same screen, but every row is bound to a model: 25 scores and 25 bars change.
BENCHMARK_F(Screen500, FiftyModelsChange)(benchmark::State& state) {
    // Made at full size at once: the contexts receive addresses of its elements, which would
    // become invalid if the vector grew.
    std::vector<RankingModel> models(rows);
    for (size_t i = 0; i < rows; ++i) {
        Object* row = numbers[i]->object->Parent();
        // The row sleeps while its context, binders and model are put together, so it becomes
        // active only when all of them are in place.
        row->SetActive(false);
        row->Add<BindingContext>()->ContextMode = BindingContextMode::MockBinding;
        numbers[i]->object->Add<TextBinder>()->LabelBinding.MemberName = "Score";
        icons[i]->type = ImageType::Filled;
        icons[i]->object->Add<FillAmmountBinder>()->FillValueBinding.MemberName = "Share";
        row->Get<BindingContext>()->SetDataInstance(&models[i]);
        row->SetActive(true);
    }
    for (int i = 0; i < 10; ++i) Draw();
    int step = 0;
    long before = allocations;
    for (auto _ : state) {
        ++step;
        // Again different rows for the two kinds. Both values differ from those of the step
        // before, so no call sets what is already there; the shares run from 0 to 0.98.
        for (size_t i = 0; i < 25; ++i) {
            models[i * 4].SetScore(1000 + (step + int(i)) % 1000);
            models[i * 4 + 1].SetShare(float(step % 50) / 50);
        }
        Draw();
    }
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}

namespace {
// Looks up its two texts once, so that filling a row again needs no search by name.
struct RankingRow : ViewOf<ProListElementDM, ProListElement> {
    Ref<Text> name, score;
    void OnInit() override {
        name = object->FindChild("Text")->Get<Text>();
        score = object->FindChild("Number")->Get<Text>();
    }
    BOOST_DESCRIBE_CLASS(RankingRow, (ProListElement), (), (), ())
};
}  // namespace
REGISTER(RankingRow);

// A list of 1,000 rows that a finger throws from one end to the other: half a row in each frame.
BENCHMARK_F(Screen, ThousandRowsScroll)(benchmark::State& state) {
    Object* list = Resources::Template("UI/List")->Copy(canvas);
    list->Rect()->SetSize({900, 1600});
    Object* content = list->FindChild("View/Content");
    Object::Destroy(content->Get<VerticalLayout>());
    Object* row = Resources::Template("UI/Row")->CopyAsleep();
    // The cast in the callback below relies on this: every element copied from this template
    // carries a RankingRow.
    row->Add<RankingRow>();
    content->Add<ProListHelper>()->elementTemplate = row;
    auto* rows = content->Add<RowList>();
    // Fills an element for the entry it is to show. Entry 0 gets the score 100000 and entry 999
    // gets 93007.
    rows->Show(1000, [](ProListElement* element, int index) {
        auto* row = static_cast<RankingRow*>(element);
        row->name->SetText("Player " + std::to_string(index));
        row->score->SetText(std::to_string(100000 - index * 7));
    });
    for (int i = 0; i < 10; ++i) Draw();

    float way = 60;
    double slowest = 0;
    for (auto _ : state) {
        auto begin = std::chrono::steady_clock::now();
        float y = content->Rect()->AnchoredPosition().y + way;
        // The step past the end is still made, and the next one leads back: after 120060 comes
        // 120000, which no longer turns the direction.
        if (y < 0 || y > 120000) way = -way;
        content->Rect()->SetAnchoredPosition({0, y});
        Draw();
        std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
        // The average would hide a single long frame, so each one is timed by itself and the
        // longest is kept.
        slowest = std::max(slowest, time.count());
    }
    state.counters["slowest_ms"] = slowest;
    // Counts the row objects that exist at the end, to compare with the 1,000 entries of the list.
    state.counters["rows"] = double(content->Children().size());
    state.counters["quads"] = double(batch.Vertices().size() / 4);
}
