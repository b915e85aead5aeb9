#pragma once
#include "social/popup_data.h"
#include "ui/framework/ui_popup.h"

class AvatarFrame;
class Image;
class Text;

// One item's time on the screen. It outlasts a covering.
struct ArenaChallengePopUpDM : UIPopupDM, std::enable_shared_from_this<ArenaChallengePopUpDM> {
    enum class Answer { None, Accept, Cancel, BackKey, TimeOut };

    std::shared_ptr<Challenges::PopUpData> Data;
    float time = 0, timeLeft = 0;  // seconds
    bool isSettled = false;

    ArenaChallengePopUpDM() = default;
    explicit ArenaChallengePopUpDM(std::shared_ptr<Challenges::PopUpData> data, float time = 1)
        : Data(std::move(data)), time(time), timeLeft(time) {}

    bool IsOnTop() const { return UIPopupGroup::CurrentPopupDM().get() == this; }
    void Settle(Answer answer);  // only the first answer counts; a covered popup closes when it comes back

    BOOST_DESCRIBE_CLASS(ArenaChallengePopUpDM, (UIPopupDM), (), (), ())
};

// Shows a challenge or a notice from a friend, until the player answers or its time is up.
class UIArenaChallengePopUp : public ViewOf<ArenaChallengePopUpDM, UIPopup> {
public:
    // Hands it to the PopUpQueue. An important one goes before all others.
    static void ShowPopup(const std::shared_ptr<Challenges::PopUpData>& popUp, bool showNow, bool important);
    static void RemovePopups(Challenges::PopUpData::Type type);

    void Update() override;
    void OnAcceptButtonClick() { DataModel()->Settle(ArenaChallengePopUpDM::Answer::Accept); }
    void OnCancelButtonClick() { DataModel()->Settle(ArenaChallengePopUpDM::Answer::Cancel); }

private:
    Ref<Text> _title, _text, _seconds;
    Ref<AvatarFrame> _face;
    Ref<Image> _picture, _timeBar;
    Ref<Object> _accept, _cancel;

    void OnPrepare() override;
    void OnUpdateView() override;
    void ShowTimeLeft();

    BOOST_DESCRIBE_CLASS(UIArenaChallengePopUp, (UIPopup), (OnAcceptButtonClick, OnCancelButtonClick), (),
                         (_title, _text, _seconds, _face, _picture, _timeBar, _accept, _cancel))
};
