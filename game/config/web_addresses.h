#pragma once
#include <string>
#include "engine/scenes/asset.h"

// The pages that the game links to: settings of the build, in the asset "WebAddresses". Any may be empty. For
// the support and the privacy policy the game then has a page of its own.
class WebAddresses : public Asset {
public:
    std::string terms, privacy, support;
    std::string site;            // the game's own, without a "/" at the end
    std::string store;           // its base, without a "/" at the end
    std::string applicationId;   // under which the store knows the game
    std::string accountService;  // its base, with a "/" at the end

    static const WebAddresses& Get();
    static void Open(const std::string& address);       // in the browser; an empty one tells the player so
    static void OpenOwnPage(std::string_view section);  // "help" or "privacy", in the player's language

    BOOST_DESCRIBE_CLASS(WebAddresses, (Asset),
                         (terms, privacy, support, site, store, applicationId, accountService), (), ())
};
