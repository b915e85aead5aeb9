/*
 * Checks that the text of a call stack begins with the function that asked for it.
 */
#include "base/call_stack.h"
#include <gmock/gmock.h>

// Neither inlining nor a tail call may remove this function's frame: the appended space leaves
// work to do after the call.
__attribute__((noinline)) std::string AskWhoAsked() { return CallStack() + " "; }

TEST(CallStack, NamesTheFunctionsThatLedToIt) {
    EXPECT_THAT(AskWhoAsked(), testing::StartsWith("  at AskWhoAsked"));
}
