#!/usr/bin/env bash
# Tests link the server and the game into one program. Two classes of one name would share their members there, without
# a word from the linker: so names those that stand outside all namespaces both in server/ or testing/ and elsewhere.
set -euo pipefail
cd "$(dirname "$0")/.."
find server testing base protocol engine game samples tests trials bench -name '*.h' -o -name '*.cpp' | xargs awk '
    FNR == 1 { depth = 0; isServers = FILENAME ~ /^(server|testing)\// }
    /^namespace[^}]*$/ { ++depth }
    /^}( *\/\/ namespace.*)?$/ && depth > 0 && (/namespace/ || FNR - opened <= 2) { --depth }
    /^namespace/ { opened = FNR }
    depth == 0 && /^(class|struct) [A-Za-z0-9_]+( final)? [:{]/ {
        if (isServers) servers[$2] = FILENAME
        else others[$2] = FILENAME
    }
    END {
        for (name in servers) if (name in others) { print name ": in " servers[name] " and in " others[name]; failed = 1 }
        exit failed
    }'
