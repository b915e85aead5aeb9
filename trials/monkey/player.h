#pragma once
#include "base/random.h"
#include "testing/game_driver.h"
#include "trials/monkey/diary.h"
#include "trials/monkey/sight.h"

class Surroundings;
class Witness;

// The hands. Both ways of playing throw std::runtime_error when the game is stuck.
class Monkey : GameDriver {
public:
    Monkey(const Plan& plan, Diary& diary, Witness& witness, Surroundings& surroundings, int seed);

    // In one mood. It ends early at some results, and when he quits the game.
    void PlayWildly(double seconds, bool mayQuit);
    void FindMainPage();  // patiently, with a good line; there he must see what is booked
    void StartAMatch();   // from there
    void StartADuel();
    void AbandonADuel();              // from the search on: the line dies once an opponent is there
    void ChallengeFriend();           // from the main page
    void AcceptLate(double seconds);  // when a friend has challenged him
    void PlayOn(double seconds);      // as well as he can, and no longer than to the match's end
    void SetOut(const std::vector<const char*>& way);  // along buttons with these parts in their names
    void Pass(double seconds);

private:
    struct Mood {
        double pause;              // seconds between two deeds, at most
        int windowOdds, lineOdds;  // one disturbance in so many deeds
        bool isKeen;               // he aims well, and stays in his matches
    };
    const Plan& _plan;
    Diary& _diary;
    Witness& _witness;
    Surroundings& _surroundings;
    Random _chance;

    bool Once(int in) { return _chance.Next(in) == 0; }
    Vector2 Anywhere();

    void DoSomething(const Mood& mood);
    void PlayMatch(const Mood& mood);
    void TapAButton(bool staysInMatch);
    void Note(const char* deed, const Sight::Button& button);
    void Press(const Sight::Button& button);
    bool TapThe(const char* part);  // the button with that in its name, if a finger can reach it
    void TapHastily(const Sight::Button& button);
    void Fumble();
    void Write();
    void Shoot(bool aims);
    void FindWayBack();
    void TakeAStepBack(std::map<std::string, int>& tried);
};
