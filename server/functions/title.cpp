// What is the same for all players: the time, the news, the remote values and the configuration.
#include "protocol/functions/title.h"
#include <algorithm>
#include <boost/json/object.hpp>
#include <boost/json/serialize.hpp>
#include "protocol/functions/startup.h"
#include "protocol/player/record_keys.h"
#include "server/backend/calls.h"
#include "server/backend/sessions.h"
#include "server/config/configuration.h"
#include "server/config/section_versions.h"
#include "server/settings.h"

namespace {
using NewsFile = direct::GetTitleNews::Response;
using RemoteConfigFile = direct::GetRemoteConfig::Response;

direct::GetTime::Response GetTime(Account&, const direct::GetTime&, UnixTime now) { return {now}; }

direct::GetTitleNews::Response GetTitleNews(Account& account, const direct::GetTitleNews& call, UnixTime) {
    // A negative count would turn into a huge size_t below, and would ask for all the news.
    if (call.Count < 0) throw Refusal("The count is below 0");
    // A copy, because sorting and cutting must not touch the configuration that all players share.
    std::vector<TitleNewsItem> news = account.Config().File<NewsFile>().News;
    // Newest first. The stable sort keeps items of the same time in the order of the file.
    std::ranges::stable_sort(news, std::greater(), &TitleNewsItem::Timestamp);
    // The minimum keeps resize from adding empty items: of 5 news, a count of 3 leaves the 3
    // newest, and a count of 10 leaves all 5.
    news.resize(std::min(news.size(), size_t(call.Count)));
    return {news};
}

direct::GetRemoteConfig::Response GetRemoteConfig(ServerTransaction& transaction,
                                                  const direct::GetRemoteConfig&) {
    return transaction.config.File<RemoteConfigFile>();
}

cloud::CheckForInitDataElementVersions::Response CheckVersions(
    ServerTransaction& transaction, const cloud::CheckForInitDataElementVersions&) {
    Account account = Calls::Caller(transaction);
    std::map<std::string, int> stored = SectionVersions::Read(transaction.db);
    boost::json::object versions;
    // Only the names of the sections matter here, not their texts. at() throws for a section
    // without a stored version, so the game never gets a made-up number.
    for (const auto& [section, text] : transaction.config.SectionTexts())
        versions[section] = stored.at(section);
    // The group travels among the versions, as a text and not a number. It is empty until
    // PostLoginUserUpdate has stored one.
    versions["ABTestGroupName"] = account.RecordText(PlayerDataType::ABTestGroupName).value_or("");

    const AppVersion& oldest = transaction.settings.oldestVersion;
    // A version that can't be parsed counts as new enough. With 1.4.0 as the oldest, 1.3.9 gives
    // the status -1, while 1.4.0 gives 0.
    auto own = ParseAppVersion(Sessions::AppVersionOf(transaction.db, *transaction.session));
    return {.Status = own && *own < oldest ? -1 : 0,
            .JsonResponse = boost::json::serialize(versions),
            .AppVersion = Concat(oldest[0], ".", oldest[1], ".", oldest[2])};
}

// Goes through the sections and not through the requested keys, so an unknown key is left out
// without an error, and one that is named twice gives one entry.
cloud::GetInitData::Response GetInitData(Account& account, const cloud::GetInitData& call, UnixTime) {
    cloud::GetInitData::Response response;
    for (const auto& [section, text] : account.Config().SectionTexts())
        if (std::ranges::count(call.KeysToRequest, section)) response.Result.emplace(section, text);
    return response;
}
}  // namespace

// The files have the types of the answers themselves, so GetRemoteConfig can pass its file on as
// it is.
REGISTER_DATA_FILE(NewsFile, "News");
REGISTER_DATA_FILE(RemoteConfigFile, "RemoteConfig");

REGISTER_CALL(GetTime, Repeat::RunsAgain);
REGISTER_CALL(GetTitleNews, Repeat::RunsAgain);
REGISTER_CALL(GetRemoteConfig, Repeat::RunsAgain);
REGISTER_CALL(CheckVersions, Repeat::RunsAgain);
REGISTER_CALL(GetInitData, Repeat::RunsAgain);
