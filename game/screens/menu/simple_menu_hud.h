#pragma once
#include "ui/framework/ui_view.h"

// The main menu as long as it has no pages: one button, which starts a duel against the bot.
class SimpleMenuHUD : public ViewOf<UIHUDDM, UIHUD> {
public:
    void OnPlayClick();

    BOOST_DESCRIBE_CLASS(SimpleMenuHUD, (UIHUD), (OnPlayClick), (), ())
};
