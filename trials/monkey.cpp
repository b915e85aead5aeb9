// A monkey plays the whole game against its server, without a window. He taps, drags, shoots, types and
// presses back, while the window is hidden and resized, the line fails, the server comes back with other
// figures, and the program is ended or killed, also in the middle of a save. He also plays on another
// machine, and comes back. Now and then he calms down, finds the main page and starts something.
//
//     trial_monkey MINUTES [SEED [SEEDS]] [--one-run | --pair | --hasty] [--tell]
//
// MINUTES are the game's, for each seed; even ones begin with the tutorial. A seed fails on a crash, a logged
// error that monkey/witness.cpp doesn't list, a screen with no way on, a main page that shows other than what
// the server has booked, belongings that don't outlast the program, a duel that brings too much or too
// little, and a hasty second tap that costs something where the first one has brought up another button.
//
// With --one-run the program is never ended, and must hold no more memory after the last hour than after the
// first. With --pair two games have a monkey each, and duel each other, by the same rules. With --hasty he
// taps everything two or three times within a second, on a good line. The same arguments play the same game,
// down to the printed trace; --tell prints every deed and the log.
//
// In every test run: 4 1 2
#include <sys/wait.h>
#include <unistd.h>
#include <cstdio>
#include "base/date_time.h"
#include "base/file.h"
#include "base/json.h"
#include "base/text.h"
#include "testing/temporary_folder.h"
#include "trials/monkey/runs.h"

namespace {
constexpr double allowedGrowth = 1.15;  // what the last minutes have loaded makes it swing by a tenth
constexpr int year = 2060;  // after any build: a clock that is behind its own program is known to be wrong

Diary PlaySeed(Plan plan) {
    TemporaryFolder folder;
    plan.folder = folder.path;
    Diary diary{.clock = DateTime(year, 3, 1).AddHours(plan.seed % 5000 * 31 % 5000).Ticks()};
    while (diary.played < plan.seconds && !diary.isStuck) {
        pid_t run = fork();
        if (run == 0) {
            plan.isPair ? RunAPair(plan, diary) : RunAlone(plan, diary);
            std::exit(0);  // the sanitizer looks for leaks now
        }
        int status = -1;
        waitpid(run, &status, 0);
        if (status != 0) {
            diary.faults.push_back(Concat("The run that began at ", int(diary.played), " s has crashed"));
            break;
        }
        FromJson(ReadFile(plan.DiaryFile()), diary = {});
    }
    if (diary.kibibytes.size() > 1 && diary.kibibytes.back() > diary.kibibytes.front() * allowedGrowth)
        diary.faults.push_back("The memory grows");
    return diary;
}

void Report(const std::vector<Diary>& diaries) {
    auto list = [&](const char* title, Diary::Counts Diary::*counts) {
        Diary::Counts sum;
        for (const Diary& diary : diaries)
            for (const auto& [what, count] : diary.*counts) sum[what] += count;
        std::printf("\n%s:", title);
        for (const auto& [what, count] : sum) std::printf(" %s %d,", what.c_str(), count);
        return sum;
    };
    list("Deeds", &Diary::counts);
    list("Calls", &Diary::calls);
    Diary::Counts views = list("Taps on screens", &Diary::views);
    std::printf("\nNo tap on:");
    for (const char* kind : {"UIMenu", "UIPopup"})
        for (const Type* view : TypesDerivedFrom(*FindType(kind)))
            if (std::string name(NameOf(*view)); !views.contains(name)) std::printf(" %s", name.c_str());
    std::printf("\n");
}
}  // namespace

int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Plan plan;
    std::vector<int> numbers;
    for (std::string argument : std::vector(arguments + 1, arguments + count)) {
        if (argument == "--one-run")
            plan.isOneRun = true;
        else if (argument == "--pair")
            plan.isPair = true;
        else if (argument == "--hasty")
            plan.isHasty = true;
        else if (argument == "--tell")
            plan.tellsAll = true;
        else
            numbers.push_back(std::atoi(argument.c_str()));
    }
    auto number = [&](size_t at, int fallback) { return at < numbers.size() ? numbers[at] : fallback; };
    plan.seconds = 60.0 * number(0, 30);

    bool hasFailed = false;
    std::vector<Diary> diaries;
    for (plan.seed = number(1, 1); plan.seed < number(1, 1) + number(2, 1); ++plan.seed) {
        const Diary& diary = diaries.emplace_back(PlaySeed(plan));
        std::printf("seed %d: %.1f minutes in %d runs, trace %08x\n", plan.seed, diary.played / 60,
                    diary.runs, diary.trace);
        for (const std::string& fault : diary.faults) std::printf("  FAILED %s\n", fault.c_str());
        hasFailed |= !diary.faults.empty();
    }
    Report(diaries);
    return hasFailed;
}
