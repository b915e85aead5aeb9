#pragma once
#include <string>
#include "base/event.h"
#include "engine/ui/selectable.h"

class Text;

// A line of text that the player writes. A click starts it; Return, Escape or a press elsewhere ends it.
// Ctrl with A, C, X and V marks, copies, cuts and pastes, as desktops do.
//
// Where a dialog has started it, Escape is the dialog's until the player has touched the line.
class InputField : public Selectable, public IPointerClickHandler {
public:
    Ref<Text> label;         // shows the text
    Ref<Text> placeholder;   // is seen while there is none
    int characterLimit = 0;  // 0 for none
    bool marksText = false;  // when typing begins, so that the first key replaces it; a second tap keeps it
    Ref<Object> button;      // Return presses it. Neither that nor a tap on it ends the typing
    Event<const std::string&> onValueChanged;
    Event<const std::string&> onEndEdit;

    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    bool IsEditing() const { return _isEditing; }
    void StartEditing();
    void EndEditing();
    static bool IsAnyEdited();
    static bool TakesEscape();  // in this frame the key ends somebody's typing, and means nothing else

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnPointerClick(PointerEventData* event) override;
    void OnDeselect(EventData* event) override;
    void OnMove(MoveEventData* event) override;

private:
    std::string _text;
    std::string _textBefore;  // what Escape brings back
    bool _isEditing = false, _isMarked = false, _isTapped = false;
    size_t _caret = 0;

    bool IsTouched() const { return _isTapped || _text != _textBefore; }
    void HandIn();
    std::string TakeTyped();
    void ReplaceMarked(const std::string& typed);
    void Show();

    BOOST_DESCRIBE_CLASS(InputField, (Selectable), (label, placeholder, characterLimit, marksText, button),
                         (), (_text))
};
