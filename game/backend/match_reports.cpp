#include "backend/match_reports.h"
#include <algorithm>
#include "backend/offline_manager.h"
#include "engine/app/prefs.h"

std::map<std::string, MatchReports::ReadArguments>& MatchReports::Kinds() {
    static std::map<std::string, ReadArguments> all;
    return all;
}

std::set<std::string>& MatchReports::Drafts() {
    static std::set<std::string> all;
    return all;
}

std::string MatchReports::Key() {
    return Concat("MatchReports_", BackendClient::ServerKey(), "_", BackendClient::AccountId());
}

std::vector<MatchReports::Report> MatchReports::Read() {
    const std::string text = Prefs::GetString(Key(), "[]");
    std::vector<Report> reports;
    if (FromJson(text, reports)) return reports;
    LogError("The reports of finished matches are damaged: ", text);
    Prefs::Delete(Key());
    return {};
}

void MatchReports::Write(const std::vector<Report>& reports) {
    if (reports.empty())
        Prefs::Delete(Key());
    else
        Prefs::SetString(Key(), ToJson(reports));
    Prefs::Save();
}

void MatchReports::Keep(Report report) {
    std::vector<Report> reports = Read();
    std::erase_if(reports, [&](const Report& old) { return old.MessageId == report.MessageId; });
    reports.push_back(std::move(report));
    Write(reports);
}

bool MatchReports::Forget(const std::string& messageId) {
    std::vector<Report> reports = Read();
    if (std::erase_if(reports, [&](const Report& report) { return report.MessageId == messageId; }) == 0)
        return false;
    Write(reports);
    return true;
}

void MatchReports::SendKept(std::function<void(bool)> then) {
    if (OfflineManager::OfflineMode) return then(true);
    struct Outcome {
        size_t awaited;
        bool isSettled = true;
    };
    std::vector<Report> reports = Read();
    std::erase_if(reports, [](const Report& report) { return Drafts().contains(report.MessageId); });
    if (reports.empty()) return then(true);
    auto outcome = std::make_shared<Outcome>(Outcome{reports.size()});
    for (const Report& report : reports)
        Send(report, [outcome, then](bool isSettled) {
            outcome->isSettled &= isSettled;
            if (--outcome->awaited == 0) then(outcome->isSettled);
        });
}

void MatchReports::Send(const Report& report, std::function<void(bool)> done) {
    auto kind = Kinds().find(report.Call);
    TakeAnswer take = kind == Kinds().end() ? nullptr : kind->second(report.Arguments);
    if (!take || report.MessageId.empty()) {
        LogError("A kept report is damaged: ", report.Call, " ", report.Arguments);
        Forget(report.MessageId);
        return done(true);
    }
    auto onResult = [report, take, done](const CallResult& result) {
        if (result.scriptError)
            LogWarning("The server failed at a late ", report.Call, ": ", result.scriptError->Message);
        else if (Forget(report.MessageId))
            take(result.value.value_or(""));
        done(true);
    };
    auto onError = [report, done](const BackendError& error) {
        LogWarning("A late ", report.Call, " has failed: ", error.Message);
        if (error.Code == ErrorCode::InvalidArguments) Forget(report.MessageId);
        done(error.Code != ErrorCode::NoAnswer);
    };
    BackendClient::Send(report.MessageId, report.Call, report.Arguments, onResult, onError);
}
