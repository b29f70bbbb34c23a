#!/usr/bin/env bash
# Names what clang-format would write differently.
cd "$(dirname "$0")/.."
find src tests tools bench -name '*.h' -o -name '*.cpp' | xargs -P "$(nproc)" -n 16 clang-format --dry-run -Werror
