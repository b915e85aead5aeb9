/*
 * Parses the command line and runs the server. It exits with 2 for wrong arguments, 1 when the run
 * fails, and 0 after a regular end.
 */
#include <cstdio>
#include "base/log.h"
#include "server/program.h"

int main(int count, char** arguments) {
    ServerProgram program;
    try {
        program = ServerProgram::Parse({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), ServerProgram::Usage());
        return 2;
    }
    // fputs gives a negative number on failure, so help that can't be written exits with 1.
    if (program.wantsHelp) return std::fputs(ServerProgram::Usage(), stdout) < 0;
    try {
        program.Run();
    } catch (const std::exception& error) {
        LogError(error.what());
        return 1;
    }
    return 0;
}
