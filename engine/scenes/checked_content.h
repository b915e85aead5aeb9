#pragma once

// A behaviour that can tell what is wrong with its members as soon as its file was read, also while it is
// switched off. What it logs gets file and object in front.
class ICheckedContent {
public:
    virtual void CheckContent() = 0;

protected:
    ~ICheckedContent() = default;
};
