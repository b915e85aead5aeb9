#pragma once
#include "engine/objects/behaviour.h"
#include "ui/binding/observable_model.h"

// A component that interface parts can bind: a brick, a player, a panel.
class ObservableBehaviour : public Behaviour, public ObservableModel {
public:
    void Awake() override { _isAwake = true; }  // derived classes call it first

    void RaiseBindingUpdate(std::string_view member, const Value& value) override { Announce(member, value); }
    void Command(std::string_view member, const Value& argument = {}) override;  // ignored before Awake
    void OnQuit() override { _isApplicationQuit = true; }

protected:
    // Spare from here on: no caller in the game yet.
    bool IsApplicationQuit() const { return _isApplicationQuit; }

private:
    bool _isAwake = false, _isApplicationQuit = false;

    Referable* Self() final { return this; }

    BOOST_DESCRIBE_CLASS(ObservableBehaviour, (Behaviour), (), (), ())
};
