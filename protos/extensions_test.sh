#!/bin/sh
# Usage: extensions_test.sh LIBRARY
# An extension that the linker left out would be read as unknown bytes, without an error: the finished library must hold
# every one that the schemas declare.
symbols=$(nm --demangle "$1") || exit 1
cd "$(dirname "$0")" || exit 1
extensions=$(find . -name '*.proto' -exec sed -n '/^extend /,/^}/s/^  optional .* \(.*\) = .*/\1/p' {} +)
[ -n "$extensions" ] || exit 1
for extension in $extensions; do
  echo "$symbols" | grep -q "::$extension\$" || { echo "$1 lacks $extension"; missing=yes; }
done
[ -z "$missing" ]
