#!/usr/bin/env bash
# tools/compile_joined.sh COMPILER [OPTIONS] -o OBJECT -c SOURCE
# ./run has the compiler read neighbouring sources as one, where names that each keeps in its own `namespace {` meet. So what
# doesn't compile as one is compiled source by source, into the same object.
set -euo pipefail
object=${*: -3:1}
joined=${*: -1}
[[ $joined == */Unity/* ]] || exec "$@"
"$@" 2>/dev/null && exit

parts=()
while read -r source; do
    part=$object.${#parts[@]}
    "${@:1:$#-3}" "$part.o" -c "$source" # true errors show here
    mv "$object.d" "$part.d"
    parts+=("$part")
done < <(sed -n 's/^#include "\(.*\)"$/\1/p' "$joined")
ld -r -o "$object" "${parts[@]/%/.o}"
cat "${parts[@]/%/.d}" >"$object.d"
rm "${parts[@]/%/.o}" "${parts[@]/%/.d}"
