/*
 * Parses a text resource with one JSON drag on each line into a list shared by the whole run, then
 * looks up the drag whose last angle is closest to a wanted one.
 */
#include "match/aiming/recorded_drags.h"
#include "base/json.h"
#include "base/log.h"
#include "core/extensions/utils.h"
#include "engine/scenes/resources.h"

void RecordedDrags::LoadTextFileMoves() {
    if (!FakeMoves.empty()) return;
    std::string text;
    if (!Resources::ReadText("movesFull", text)) return;
    int number = 0;
    for (size_t begin = 0, end; begin < text.size(); begin = end + 1) {
        // Without a newline at the end, find returns npos; the text's size takes its place, so the
        // last line is still read and the loop ends.
        end = std::min(text.find('\n', begin), text.size());
        ++number;
        std::string_view line = std::string_view(text).substr(begin, end - begin);
        if (line.find_first_not_of(" \t\r") == std::string_view::npos) continue;
        SimplerPackOfMoves drag;
        std::string error;
        if (FromJson(line, drag, &error) && !drag.moves.empty())
            FakeMoves.push_back(std::move(drag));
        else
            LogWarning("movesFull: line ", number, " is no recorded drag. ", error);
    }
}

const SimplerPackOfMoves* RecordedDrags::GetBestNetworkMoveListFor(float angle) {
    return Utils::ClosestTo(
        FakeMoves, [](const SimplerPackOfMoves& drag) { return drag.lastAngle; }, angle);
}
