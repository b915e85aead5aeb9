#pragma once
#include "base/date_time.h"
#include "ui/framework/ui_view.h"

class Slider;
class Text;

struct UITMPTimerPanelDM : UIPanelDM {
    ::TimeSpan TimeSpan;  // what is left when the panel is prepared
    std::function<void()> OnFinished;
    int TotalTimeInSeconds = 0;  // what the bar spans

    BOOST_DESCRIBE_CLASS(UITMPTimerPanelDM, (UIPanelDM), (), (), ())
};

// A countdown on the server's clock. It may also have a bar that fills, and the price of skipping the rest.
class UITMPTimerPanel : public ViewOf<UITMPTimerPanelDM, UIPanel> {
public:
    // Prepares it with a new data model. It must be initialised.
    void CountDown(TimeSpan left, TimeSpan total = {}, std::function<void()> onFinished = {});
    void Stop() { _isPrepared = false; }  // until it is prepared again
    void Restart() { _finished = false; }

    void Update() override;

private:
    Ref<Text> _timerTMP;
    Ref<Slider> _slider;
    Ref<Text> _hcValueTMP;
    DateTime _startTime, _endTime;
    int _lastTotalSeconds = -1;
    bool _isPrepared = false, _finished = false;

    void OnPrepare() override;
    void OnUpdateView() override;
    void OnFlushView() override;
    void OnDeInit() override { Stop(); }

    void ShowBarAndPrice(int secondsLeft);

    BOOST_DESCRIBE_CLASS(UITMPTimerPanel, (UIPanel), (), (), (_timerTMP, _slider, _hcValueTMP))
};
