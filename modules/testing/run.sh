#!/usr/bin/env bash
# Compiles the app's Kotlin against Android's own signatures and runs its tests, without Android's SDK.
set -euo pipefail
cd "$(dirname "$0")/../.."

kit=modules/testing
made=node_modules/.cache/kotlin
compiler=node_modules/kotlin-compiler
library=$compiler/lib
types=node_modules/@nativescript/types-android/lib/android
mkdir -p "$made"

# True if the file is missing, or older than something in the folders.
is_old() {
  local file=$1
  shift
  [ ! -f "$file" ] || [ -n "$(find "$@" -type f -newer "$file" -print -quit)" ]
}

if is_old "$made/run.jar" $kit; then
  node $kit/signatures.mjs "$made/android.api" $types/android-platform-37.d.ts $types/androidx-32.d.ts
  javac -cp "$library/kotlin-compiler.jar" -d "$made/tool" $kit/Stubs.java $kit/Phone.java
  java -XX:TieredStopAtLevel=1 -cp "$library/kotlin-compiler.jar:$made/tool" Stubs "$made" \
    node_modules/react-native/ReactAndroid/api/ReactAndroid.api "$made/android.api" $kit/extra.api
fi

sources=modules/phone/android/src
if is_old "$made/phone.jar" $sources "$made/run.jar"; then
  rm -f "$made/phone.jar"
  # For so little code, the compiler itself isn't worth optimising.
  JAVA_OPTS='-XX:TieredStopAtLevel=1' bash $compiler/bin/kotlinc $sources -jvm-target 17 -Werror \
    -cp "$made/stubs.jar:$made/tool:$library/kotlin-test.jar" -d "$made/phone.jar"
fi

java -cp "$made/phone.jar:$made/run.jar:$made/tool:$library/kotlin-stdlib.jar:$library/kotlin-test.jar" \
  app.orvanta.phone.testing.AllTestsKt
