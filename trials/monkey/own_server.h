#pragma once
#include "testing/chatter.h"
#include "trials/monkey/figures.h"
#include "trials/monkey/ledger.h"
#include "trials/monkey/surroundings.h"

// The surroundings of a game whose server runs in its process, with scripted neighbours.
class OwnServer : public Surroundings {
public:
    // The account is that of the last run, if there was one.
    OwnServer(TestServer& server, Figures& figures, Witness& witness, int seed, const std::string& account);

    void DisturbLine() override;
    void StopServer();  // in order or not, for seconds or minutes; its host may change a figure
    void LetNeighbourSpeak() override;
    void PassANight() override;
    void PlayElsewhere() override;
    bool HasTakenPlayerBack() const { return _elsewhere && _elsewhere->IsClosed(); }
    void BringFriend();  // a neighbour who says yes to a challenge whenever it pleases him, if it still holds
    void Calm() override;
    void CompareBooks() override;
    void Step() override;

private:
    TestServer& _server;
    Figures& _figures;
    std::optional<double> _troubleEnd;
    double _nextComparison = 0;
    std::optional<Chatter> _neighbour, _elsewhere;
    std::string _neighbourId;
    std::optional<double> _nextYes;
    double _nextSign = 0;  // of life
    Ledger _ledger;
    bool _isAuditDue = false;

    void MendLine();
    bool HearMessages();  // that were sent since the last time; whether there were any
    void AuditBooks();
    bool IsLineGood() const { return !_troubleEnd; }
    TestPlayer Neighbour(int number);
    TestPlayer LogInElsewhere();
    void PlayDuel(TestPlayer& player, const std::string& opponentId);
    void HearNeighbour();
    void SayYes();
};
