#pragma once
#include <string>
#include "base/describe.h"
#include "base/ref.h"

// A shared piece of data in a file of its own, content/assets/<path>.json: {"ArenaSet": {members}}. It exists
// once, and all that name it in their scenes hold the same one. It keeps its state until the program ends.
class Asset : public Referable {
public:
    std::string name;
    virtual void OnEnable() {}  // once, after it was read

    BOOST_DESCRIBE_CLASS(Asset, (), (name), (), ())
};
