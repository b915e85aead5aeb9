#pragma once
#include "platform/stand_ins/stand_in_dialogs.h"
#include "ui/framework/ui_popup.h"

class Image;
class InputField;
class Text;

// The dialogs of the game's own social network.

// Continues as the person of this data folder, or takes a name for a new one.
class UIPersonLoginPopup : public ViewOf<UIPersonLoginPopupDM, UIPopup> {
public:
    void OnContinueClick();
    void OnCreateClick();
    void OnCancelClick();

private:
    Ref<Object> _known, _fresh;
    Ref<Image> _picture;
    Ref<Text> _continueLabel, _hint, _problem;
    Ref<InputField> _name;
    std::weak_ptr<UIDataModel> _typedFor;

    void OnInit() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIPersonLoginPopup, (UIPopup), (OnContinueClick, OnCreateClick, OnCancelClick), (),
                         (_known, _fresh, _picture, _continueLabel, _hint, _problem, _name))
};

// Shows the player's own id, and takes a friend's.
class UIAppRequestPopup : public ViewOf<UIAppRequestPopupDM, UIPopup> {
public:
    void OnAddClick();

private:
    Ref<Image> _picture;
    Ref<Text> _title, _ownId, _problem;
    Ref<InputField> _friendId;

    void OnUpdateView() override;
    void OnCloseEnd() override;

    BOOST_DESCRIBE_CLASS(UIAppRequestPopup, (UIPopup), (OnAddClick), (),
                         (_picture, _title, _ownId, _problem, _friendId))
};

// Says that there is no feed.
class UISharePopup : public ViewOf<UISharePopupDM, UIPopup> {
    void OnCloseEnd() override;

    BOOST_DESCRIBE_CLASS(UISharePopup, (UIPopup), (), (), ())
};
