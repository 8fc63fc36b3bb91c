#!/usr/bin/env bash
# Our own tools: ./tool NAME [options]. They are built when needed; "./tool NAME --help" tells what each can do.
set -eu
top=$(cd "$(dirname "$0")" && pwd)
build=${BUILD:-$top/build}
name=${1:-}
[ "$name" != format ] || { shift; exec "$top/tools/reformat" "$@"; }
if [ "$name" = server ]; then
  shift
  "$top/tools/build" --no-content crestfall-server >&2
  exec "$build/server/crestfall-server" "$@"
fi
if [ -z "$name" ] || [ ! -d "$top/tools/$name" ] && [ "$name" != bench ]; then
  echo "usage: ./tool NAME [options]; names: bench format server $(cd "$top/tools" && ls -d */ | tr -d / | tr '\n' ' ')" >&2
  [ "$name" != --help ] || exit 0
  exit 2
fi
shift
"$top/tools/build" "tool_$name" >&2
export CRESTFALL_CONTENT=${CRESTFALL_CONTENT:-$build/content}
here=$(find "$build" -maxdepth 3 -type f -name "tool_$name" | head -n 1)
exec "$here" "$@"
