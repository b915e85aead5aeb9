#pragma once
#include "devtools/terminal/terminal.h"
#include "engine/objects/behaviour.h"

class InputField;
class ScrollRect;
class Text;

class TerminalItemView : public Behaviour {
public:
    TerminalItem Model;
    Ref<Text> Label;

    BOOST_DESCRIBE_CLASS(TerminalItemView, (Behaviour), (Label), (), ())
};

class TerminalCommandView : public Behaviour {
public:
    std::shared_ptr<TerminalCommand> Model;
    Ref<Text> Label;
    std::function<void()> Handler;

    void OnClick() {
        if (Handler) Handler();
    }

    BOOST_DESCRIBE_CLASS(TerminalCommandView, (Behaviour), (Label, OnClick), (), ())
};

// Shows the terminal, and feeds it the game's log and what the developer types.
class TerminalView : public Behaviour {
public:
    bool DoDontDestoryOnLoad = true;
    Ref<Object> DisplayRoot;  // not this object itself: it must hear its key while hidden
    Ref<InputField> TextInput;
    Ref<TerminalCommandView> CommandPrototype;
    Ref<TerminalItemView> ItemPrototype;
    Ref<Object> CommandLayout, ItemLayout;
    Ref<ScrollRect> ItemScrollBar;  // may be none
    std::string VisiblityKey = "`";
    TerminalColors Colors{.input = {0, 1, 1, 1}, .important = {1, 1, 0, 1}};

    bool IsVisible() const;
    void SetIsVisible(bool isVisible);
    void DoSend();

    void Awake() override;
    void Update() override;
    // Spare from here on: no caller in the game yet.
    void DoClear() { Terminal::Clear(); }

private:
    std::vector<Ref<TerminalItemView>> _itemRows;
    std::vector<Ref<TerminalCommandView>> _commandRows;

    void AddItem(const TerminalItem& item);
    void AddCommand(const std::shared_ptr<TerminalCommand>& command);
    void OnLogLine(const LogLine& line);
    void OnEndEdit(const std::string& text);
    void TakeKeyboard();
    void ScrollToEnd();
    Routine ScrollAfterLayout();

    BOOST_DESCRIBE_CLASS(TerminalView, (Behaviour),
                         (DoDontDestoryOnLoad, DisplayRoot, TextInput, CommandPrototype, ItemPrototype,
                          CommandLayout, ItemLayout, ItemScrollBar, VisiblityKey, Colors, DoSend, DoClear),
                         (), ())
};
