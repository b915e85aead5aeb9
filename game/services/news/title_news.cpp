/*
 * Fetches up to five news items once the game is initialized, keeps the readable ones that suit
 * this release, and announces them with onTitleNewsInitialized. The time of the last reading is
 * kept in Prefs, so it outlasts the program.
 */
#include "services/news/title_news.h"
#include "backend/backend_client.h"
#include "base/date_conversions.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "config/build_info.h"
#include "config/time_manager.h"
#include "core/global_manager.h"
#include "engine/app/prefs.h"
#include "protocol/functions/title.h"

namespace {
constexpr int mostNews = 5;
constexpr const char* lastReadKey = "LastTimeReadTitleNews";

// None for an item that is broken, or meant for later versions.
std::optional<TitleNews> Read(const TitleNewsItem& item) {
    TitleNews news;
    if (!FromJson(item.Body, news) || !news.Version) return {};
    // An equal version gives 0 and is kept. News for 1.5 is dropped by release 1.4, and so is news
    // whose version can't be compared.
    auto order = VersionManager::CompareVersion(Ref(BuildInfo::Instance())->ReleaseVersion, *news.Version);
    if (!order || *order < 0) return {};
    news.TimeStamp = item.Timestamp;
    return news;
}
}  // namespace

void TitleNewsManager::Start() {
    GlobalManager::GameInitialized.Add(this, &TitleNewsManager::OnGameInitialized);
}

void TitleNewsManager::OnGameInitialized() {
    // Marks the fetch as begun before the request leaves, so a second call sends nothing.
    if (std::exchange(Initialized, true)) return;
    auto onNews = [self = Ref(this)](const direct::GetTitleNews::Response& answer) {
        if (self) self->OnNews(answer.News);
    };
    BackendClient::Call(direct::GetTitleNews{mostNews}, onNews, [self = Ref(this)](const BackendError&) {
        if (!self) return;
        LogError("[TitleNewsManager] error retrieving title news.");
        // Must be cleared before the next call, which would otherwise return at once.
        self->Initialized = false;
        self->OnGameInitialized();
    });
}

void TitleNewsManager::OnNews(const std::vector<TitleNewsItem>& items) {
    LogInfo("[TitleNewsManager] title news initialized!");
    TitleNewsList.clear();
    for (const TitleNewsItem& item : items) {
        if (auto news = Read(item)) TitleNewsList.push_back(std::move(*news));
        // Logged for the dropped items too.
        LogInfo("News [", item.Timestamp, "] \"", item.Title, "\": ", item.Body);
    }
    LogInfo("Last Time Read Title News: ", LastTimeRead());
    // The first entry is the newest, so it alone tells whether there is anything unread.
    if (!TitleNewsList.empty() && TitleNewsList[0].TimeStamp > LastTimeRead())
        SetLastTimeRead(TimeManager::UtcNow());
    onTitleNewsInitialized();
}

DateTime TitleNewsManager::LastTimeRead() {
    // With nothing stored, or no number, this is the start of 1970, so a first player's news
    // counts as unread.
    return DataConverters::FromUnixTime(ParseNumber<int64_t>(Prefs::GetString(lastReadKey)).value_or(0));
}

void TitleNewsManager::SetLastTimeRead(DateTime time) {
    Prefs::SetString(lastReadKey, ToText(ToTimestamp(time)));
}

REGISTER(TitleNewsSet);
REGISTER(TitleNewsManager);
