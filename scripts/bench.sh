#!/usr/bin/env bash
# Prints how much the app's heavy work costs, as ratios that hold on every machine.
# With names it runs only those: scripts/bench.sh messages
set -euo pipefail
cd "$(dirname "$0")/.."
export TSX_TSCONFIG_PATH=bench/tsconfig.json
# The phone has no compiler for scripts at run time, so this one does without its own.
exec node --jitless --no-expose-wasm --import tsx bench/run.ts "$@"
