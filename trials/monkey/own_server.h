#pragma once
#include "testing/chatter.h"
#include "trials/monkey/ledger.h"
#include "trials/monkey/surroundings.h"

// The surroundings of a game whose server runs in its process, with scripted neighbours.
class OwnServer : public Surroundings {
public:
    // The account is that of the last run, if there was one.
    OwnServer(TestServer& server, Witness& witness, int seed, const std::string& account);

    void DisturbLine() override;
    void StopServer();  // in order or not, for seconds or minutes
    void LetNeighbourSpeak() override;
    void PassANight() override;
    void BringFriend();  // a neighbour who says yes to a challenge whenever it pleases him, if it still holds
    void Calm() override;
    void Step() override;

private:
    TestServer& _server;
    std::optional<double> _troubleEnd;
    double _nextComparison = 0;
    std::optional<Chatter> _neighbour;
    std::string _neighbourId;
    std::optional<double> _nextYes;
    double _nextSign = 0;  // of life
    Ledger _ledger;
    bool _isAuditDue = false;

    void MendLine();
    void AuditBooks();
    bool IsLineGood() const { return !_troubleEnd; }
    TestPlayer Neighbour(int number);
    void HearNeighbour();
    void SayYes();
};
