#pragma once
#include <optional>
#include <string>
#include "trials/monkey/diary.h"
#include "trials/monkey/sight.h"

class Witness;

// Judges taps in one place within a second. Nobody can have read what one of them has brought there before
// the next one hits it: so that may lead him on, but must cost him nothing.
class HastyTaps {
public:
    explicit HastyTaps(const Witness& witness) : _witness(witness) {}
    void Note(Vector2 place);  // the next one is about to come there
    bool HaveHitSomethingNew() const { return _before.has_value(); }
    const std::string& Way() const { return _way; }  // from button to button
    std::string Cost() const;                        // what he has lost by it, or nothing

private:
    enum class Stage { Menu, Search, Match, Surrender, Results };
    struct Belongings {
        Diary::Counts counts;
        Stage stage = Stage::Menu;
    };

    const Witness& _witness;
    std::optional<Sight::Button> _button;  // under the last tap
    std::string _way;
    std::optional<Belongings> _before;  // the first tap on something new

    static Belongings Look();
};
