#pragma once
#include <map>
#include <optional>
#include "base/date_time.h"
#include "core/collections/runtime_set.h"
#include "core/singleton.h"

struct TitleNewsItem;

// An announcement to all players.
struct TitleNews {
    std::map<std::string, std::string> Title, Content;  // by the language's code
    std::optional<std::string> Version;                 // the lowest of the game that it is meant for
    DateTime TimeStamp;

    bool operator==(const TitleNews&) const = default;
    BOOST_DESCRIBE_CLASS(TitleNews, (), (Title, Content, Version, TimeStamp), (), ())
};

class TitleNewsSet : public RuntimeSet<TitleNews> {
    BOOST_DESCRIBE_CLASS(TitleNewsSet, (Asset), (), (), ())
};

// Fetches the latest news once the game has started, and keeps those that are meant for this version. It
// stands on the root's own object, so that a reload renews it.
class TitleNewsManager : public Singleton<TitleNewsManager> {
public:
    Event<> onTitleNewsInitialized;
    std::vector<TitleNews> TitleNewsList;  // newest first
    bool Initialized = false;              // a fetch has begun, and has not failed

    void OnGameInitialized();
    static DateTime LastTimeRead();  // when the player last had news to read
    static void SetLastTimeRead(DateTime time);

    void Start() override;

private:
    void OnNews(const std::vector<TitleNewsItem>& items);

    BOOST_DESCRIBE_CLASS(TitleNewsManager, (Singleton<TitleNewsManager>), (), (), ())
};
