#!/usr/bin/env bash
# Prints how much the app's heavy work costs, as ratios that hold on every machine.
# With names it runs only those: scripts/bench.sh messages
set -euo pipefail
cd "$(dirname "$0")/.."
export TSX_TSCONFIG_PATH=bench/tsconfig.json
# A phone interprets scripts, and so does this without its compilers.
exec node --no-opt --no-sparkplug --no-maglev --import tsx bench/run.ts "$@"
