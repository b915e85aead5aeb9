#!/usr/bin/env bash
# Holds every include against the order of the folders in ARCHITECTURE.md, and names those that point up.
set -euo pipefail
cd "$(dirname "$0")/.."
{ grep -rnos --include='*.h' --include='*.cpp' '^#include "[^"]*/' base protocol server engine game samples || true; } |
    awk -F'[|]' '
    function folderOf(path, parts) {
        split(path, parts, "/")
        if (parts[1] == "game") return "game/" parts[2]
        return (parts[1] in row) ? parts[1] : "game/" parts[1]
    }
    FILENAME != "-" {
        if (!/^\| `/) next
        count = split($2, folders, ",")
        for (i = 1; i <= count; ++i) {
            gsub(/[` ]/, "", folders[i])
            sub(/\/$/, "", folders[i])
            row[folders[i]] = FNR
        }
        next
    }
    /^game\/[^\/:]*:/ { next } # the program itself may use everything
    {
        from = folderOf($0)
        to = folderOf(substr($0, index($0, "\"") + 1))
        if (!(from in row) || !(to in row)) fault = "a folder that the table lacks"
        else if (row[to] > row[from] || (to == "server" && from != to)) fault = "points up"
        else next
        print $0 ": " fault
        failed = 1
    }
    END { exit failed }' ARCHITECTURE.md -
