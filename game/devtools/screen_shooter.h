#pragma once
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"

// The S key takes a series of pictures, one for each label, into "screenshots" in the data folder.
class ScreenShooter : public Behaviour {
public:
    std::vector<std::string> labels;  // "9:16"; they name the files, and leave the window as it is
    int number = 1;                   // of the next series, unless that would overwrite a picture

    std::string PathOf(size_t label) const;
    void SetSize(int /*index*/) {}  // the window has one size only
    void Update() override;
    // Spare from here on: no caller in the game yet.
    void GetViewListSize() {}

private:
    RoutineHandle _series;

    bool IsNumberTaken() const;
    Routine TakeSeries(RoutineHandle before);

    BOOST_DESCRIBE_CLASS(ScreenShooter, (Behaviour), (labels, number), (), ())
};
