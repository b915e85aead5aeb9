/*
 * Opens the game's links and its own pages in the browser, and shows the player a notice on how
 * that went. The addresses come from a settings asset.
 */
#include "config/web_addresses.h"
#include "base/register.h"
#include "engine/app/window.h"
#include "engine/scenes/resources.h"
#include "ui/framework/notice.h"
#include "ui/localization/localization_service.h"

namespace {
// A browser may take its time, open behind this window, or be missing.
void Tell(bool isOpening) { ShowNotice(isOpening ? "FT_IN_BROWSER" : "FT_SOMETHINGWENTWRONG"); }
}  // namespace

// The result is dereferenced unchecked, so the asset has to be there.
const WebAddresses& WebAddresses::Get() { return *Ref(Resources::FindAsset<WebAddresses>("WebAddresses")); }

void WebAddresses::Open(const std::string& address) {
    if (address.empty())
        ShowNotice("FT_NO_ADDRESS");
    else
        Tell(Window::OpenAddress(address));
}

void WebAddresses::OpenOwnPage(std::string_view section) {
    const std::string& language = LocalizationService::Instance()->Language().Abbreviation;
    // The language is part of the file name: "help" in "en" becomes "help.en" with the ending
    // ".html".
    Tell(Window::OpenPage(Resources::PathOf("web", Concat(section, ".", language), ".html")));
}

REGISTER(WebAddresses);
