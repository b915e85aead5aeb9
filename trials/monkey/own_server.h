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
    void Calm() override;
    void Step() override;

private:
    TestServer& _server;
    std::optional<double> _troubleEnd;
    double _nextComparison = 0;
    std::optional<Chatter> _neighbour;
    Ledger _ledger;
    bool _isAuditDue = false;

    void MendLine();
    void AuditBooks();
    bool IsLineGood() const { return !_troubleEnd; }
    TestPlayer Neighbour(int number);
};
