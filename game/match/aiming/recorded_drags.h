#pragma once
#include <vector>
#include "base/describe.h"

struct SimplerMove {
    float a = 0, d = 0;  // angle and distance
    BOOST_DESCRIBE_CLASS(SimplerMove, (), (a, d), (), ())
};

// A recorded drag of a person.
struct SimplerPackOfMoves {
    std::vector<SimplerMove> moves;
    float lastAngle = 0;  // at which it was let go
    BOOST_DESCRIBE_CLASS(SimplerPackOfMoves, (), (moves, lastAngle), (), ())
};

// The drags that the bot imitates, from the file "movesFull".
class RecordedDrags {
public:
    static void LoadTextFileMoves();                                          // once in a run
    static const SimplerPackOfMoves* GetBestNetworkMoveListFor(float angle);  // none without any

private:
    static inline std::vector<SimplerPackOfMoves> FakeMoves;
};
