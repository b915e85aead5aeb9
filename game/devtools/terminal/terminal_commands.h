#pragma once
#include "devtools/terminal/terminal.h"
#include "engine/objects/behaviour.h"

// Gives the terminal a button, as long as it lives.
class TerminalButton : public Behaviour {
public:
    void OnDestroy() override { Terminal::Instance().Commands.Remove(_command); }

protected:
    void Offer(std::string label, std::function<void()> method);

private:
    std::shared_ptr<TerminalCommand> _command;
};

class ClearCommand : public TerminalButton {
public:
    void Awake() override { Offer("Clear", Terminal::Clear); }

    BOOST_DESCRIBE_CLASS(ClearCommand, (Behaviour), (), (), ())
};

// Fills the terminal with lines, to try it.
class SpamCommand : public TerminalButton {
public:
    void Awake() override;

private:
    Routine Spam();

    BOOST_DESCRIBE_CLASS(SpamCommand, (Behaviour), (), (), ())
};
