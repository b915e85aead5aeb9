/*
 * Mirrors the terminal's lists as rows on the screen: Awake subscribes to their changes, and from
 * then on a row is made or destroyed as its model comes or goes. Log lines take a detour through
 * App::Post into the terminal and come back as items. Typed text goes from the input field through
 * OnEndEdit and DoSend to Terminal::Submit.
 */
#include "devtools/terminal/terminal_view.h"
#include <boost/algorithm/string/erase.hpp>
#include "base/log_event.h"
#include "base/register.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/objects/object.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"

namespace {
// Rows go when their models leave the list.
template <class Model, class Row>
void FollowRemovals(Behaviour* view, ObservableList<Model>& list, std::vector<Ref<Row>>& rows) {
    // Lines are compared by their content, so of several equal ones the first row goes.
    list.onRemove.Add(view, [&rows](const Model& model) {
        auto row = std::ranges::find_if(rows, [&](const Ref<Row>& it) { return it->Model == model; });
        if (row == rows.end()) return;
        (*row)->object->Destroy();
        rows.erase(row);
    });
    list.onClear.Add(view, [&rows] {
        // Empties the member before the first row is destroyed, so it holds no dying rows
        // meanwhile.
        for (Row* row : std::exchange(rows, {})) row->object->Destroy();
    });
}
}  // namespace

void TerminalView::Awake() {
    Terminal& terminal = Terminal::Instance();
    terminal.Colors = Colors;
    // The prototypes only serve to be copied; each copy is switched on once it is filled.
    ItemPrototype->object->SetActive(false);
    CommandPrototype->object->SetActive(false);

    terminal.Items.onAdd.Add(this, &TerminalView::AddItem);
    terminal.Commands.onAdd.Add(this, &TerminalView::AddCommand);
    FollowRemovals(this, terminal.Items, _itemRows);
    FollowRemovals(this, terminal.Commands, _commandRows);
    // Catches up on what was added before this view awoke and so raised no event here.
    for (const TerminalItem& item : terminal.Items.ToArray()) AddItem(item);
    for (const auto& command : terminal.Commands.ToArray()) AddCommand(command);
    onLogLine.Add(this, &TerminalView::OnLogLine);
    TextInput->onEndEdit.Add(this, &TerminalView::OnEndEdit);

    Object* top = object;
    while (top->Parent()) top = top->Parent();
    if (DoDontDestoryOnLoad) top->SurviveSceneLoads();
    LogInfo("Console Ready");
}

// Lines are logged anywhere, also while objects are being drawn or destroyed: their rows come later.
void TerminalView::OnLogLine(const LogLine& line) {
    // The view may be gone by the time this runs, hence the check; the line is captured by value
    // for the same reason.
    App::Post([self = Ref(this), line] {
        if (!self) return;
        switch (line.level) {
            case LogLevel::Info: return Terminal::Log(line.text);
            case LogLevel::Warning: return Terminal::LogWarning(line.text);
            case LogLevel::Error: return Terminal::LogError(line.text);
        }
    });
}

void TerminalView::AddItem(const TerminalItem& item) {
    auto* row = ItemPrototype->object->Copy(ItemLayout)->Get<TerminalItemView>();
    row->Model = item;
    row->Label->SetText(item.Text);
    row->Label->SetColor(item.Color);
    row->object->SetActive(true);
    _itemRows.push_back(row);
    ScrollToEnd();
}

void TerminalView::AddCommand(const std::shared_ptr<TerminalCommand>& command) {
    auto* row = CommandPrototype->object->Copy(CommandLayout)->Get<TerminalCommandView>();
    row->Model = command;
    // The click took the focus from the input field, so it is given back after the command.
    row->Handler = [this, command] {
        command->Method();
        TakeKeyboard();
    };
    row->Label->SetText(command->Label);
    row->object->SetActive(true);
    _commandRows.push_back(row);
}

void TerminalView::ScrollToEnd() {
    if (ItemScrollBar && IsVisible()) StartRoutine(ScrollAfterLayout());
}

Routine TerminalView::ScrollAfterLayout() {
    // The new row has no place in the layout yet; a frame later position 0 is the real end.
    co_await NextFrame{};
    ItemScrollBar->SetVerticalNormalizedPosition(0);
}

bool TerminalView::IsVisible() const { return DisplayRoot->IsActiveSelf(); }

void TerminalView::SetIsVisible(bool isVisible) {
    // Comes first, because ScrollToEnd does nothing while the root is inactive. Showing it thus
    // also makes up for lines that came while it was hidden.
    DisplayRoot->SetActive(isVisible);
    ScrollToEnd();
    if (isVisible) TakeKeyboard();
}

// Else what is typed would be shortcuts.
void TerminalView::TakeKeyboard() {
    TextInput->Select();
    TextInput->StartEditing();
}

void TerminalView::Update() {
    if (!Input::IsKeyUp(VisiblityKey)) return;
    // Each occurrence goes, not just the last: "a`b`" becomes "ab".
    TextInput->SetText(boost::erase_all_copy(TextInput->GetText(), VisiblityKey));  // it has also written
    SetIsVisible(!IsVisible());
}

void TerminalView::OnEndEdit(const std::string&) {
    if (Input::IsKeyDown("Escape")) return SetIsVisible(false);
    // An edit can also end by losing the focus, which must not send the text.
    if (!Input::IsKeyDown("Return") && !Input::IsKeyDown("Keypad Enter")) return;
    DoSend();
    TakeKeyboard();
}

void TerminalView::DoSend() {
    std::string text = TextInput->GetText();
    std::erase_if(text, [](char letter) { return letter == '\n' || letter == '\r'; });
    if (text.empty()) return;
    Terminal::Submit(text);
    TextInput->SetText("");
}

REGISTER(TerminalItemView);
REGISTER(TerminalCommandView);
REGISTER(TerminalView);
