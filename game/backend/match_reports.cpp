/*
 * Keeps reports in the preferences until they are answered, and sends again those left over. Keep
 * stores one, and SendKept passes each that isn't a draft to SendLate, which finds its kind by the
 * call's name. Answers meet in Settle, where taking the report out of the list decides which one
 * is booked.
 */
#include "backend/match_reports.h"
#include <algorithm>
#include "backend/offline_manager.h"

// A static inside the function exists as soon as the first Kind constant registers, whatever the
// order in which files are initialised.
std::map<std::string, MatchReports::ReadArguments>& MatchReports::Kinds() {
    static std::map<std::string, ReadArguments> all;
    return all;
}

std::set<std::string>& MatchReports::Drafts() {
    static std::set<std::string> all;
    return all;
}

void MatchReports::Keep(Report report) {
    std::vector<Report> reports = list.Read();
    std::erase_if(reports, [&](const Report& old) { return old.MessageId == report.MessageId; });
    reports.push_back(std::move(report));
    list.Write(reports);
    Prefs::Save();  // before it is sent
}

// Whoever gets the report here is the only one to get it. The change isn't saved at once: if it is
// lost, the report is sent again and the server repeats its answer.
std::optional<MatchReports::Report> MatchReports::Take(const std::string& messageId) {
    std::vector<Report> reports = list.Read();
    auto at = std::ranges::find(reports, messageId, &Report::MessageId);
    if (at == reports.end()) return {};
    Report report = std::move(*at);
    reports.erase(at);
    list.Write(reports);
    return report;
}

bool MatchReports::Forget(const std::string& messageId) { return Take(messageId).has_value(); }

void MatchReports::SetTold(const std::string& messageId) {
    std::vector<Report> reports = list.Read();
    auto at = std::ranges::find(reports, messageId, &Report::MessageId);
    if (at == reports.end()) return;
    at->IsUntold = false;
    list.Write(reports);
}

// Takes the report before booking, so that of two answers to one id the second finds nothing and
// books nothing.
void MatchReports::Settle(const std::string& messageId, const std::function<Untold()>& book) {
    const std::optional<Report> report = Take(messageId);
    if (!report) return;
    Untold grant = book();
    grant.Id = messageId;
    if (report->IsUntold && !grant.Reason.empty()) Untold::Note(std::move(grant));
}

void MatchReports::SendKept(std::function<void(bool)> then) {
    if (OfflineManager::OfflineMode) return then(true);
    struct Outcome {
        size_t awaited;
        bool isSettled = true;
    };
    std::vector<Report> reports = list.Read();
    std::erase_if(reports, [](const Report& report) { return Drafts().contains(report.MessageId); });
    if (reports.empty()) return then(true);
    // The full count is set before the first send, because SendLate calls back at once for a
    // damaged report. With three reports, one damaged, it goes from 3 to 2 and waits for the other
    // two.
    auto outcome = std::make_shared<Outcome>(Outcome{reports.size()});
    for (const Report& report : reports)
        SendLate(report, [outcome, then](bool isSettled) {
            outcome->isSettled &= isSettled;
            if (--outcome->awaited == 0) then(outcome->isSettled);
        });
}

void MatchReports::SendLate(const Report& report, std::function<void(bool)> done) {
    auto kind = Kinds().find(report.Call);
    // Null for an unknown call as well as for arguments that can't be read.
    TakeAnswer take = kind == Kinds().end() ? nullptr : kind->second(report.Arguments);
    if (!take || report.MessageId.empty()) {
        LogError("A kept report is damaged: ", report.Call, " ", report.Arguments);
        Forget(report.MessageId);
        return done(true);
    }
    auto onResult = [report, take, done](const CallResult& result) {
        // After a script error the report stays in the list for a later try, yet it counts as
        // settled, since the server did answer.
        if (result.scriptError)
            LogWarning("The server failed at a late ", report.Call, ": ", result.scriptError->Message);
        else
            Settle(report.MessageId, [&] { return take(result.value.value_or("")); });
        done(true);
    };
    auto onError = [report, done](const BackendError& error) {
        LogWarning("A late ", report.Call, " has failed: ", error.Message);
        // The same arguments would be refused again, so this report is dropped. After other errors
        // it is kept, and only NoAnswer counts as unsettled.
        if (error.Code == ErrorCode::InvalidArguments) Forget(report.MessageId);
        done(error.Code != ErrorCode::NoAnswer);
    };
    BackendClient::Send(report.MessageId, report.Call, report.Arguments, onResult, onError);
}
