# Installs the JDK and the Debian packages that build and test the Android packages, if they are missing.
# With the argument "look", it installs nothing: the exit code says whether the tools for the packages are installed.
# With the argument "test", it also downloads the libraries that run the Android app on a JVM. It never fails then.
# Without a JDK it installs nothing, and the Android tests are skipped.
packages='aapt android-framework-res apksigner enjarify libandroid-json-java proguard-cli zip zipalign'
files='bin/aapt bin/aapt2 bin/apksigner bin/enjarify bin/proguard bin/zip bin/zipalign share/java/com.android.json.jar
  share/android-framework-res/framework-res.apk'
if [ "$1" = test ]; then
  packages="$packages maven"
  files="$files bin/mvn"
fi

ready() {
  command -v javac > /dev/null || return 1
  for file in $files; do [ -e "/usr/$file" ] || return 1; done
}

if ! ready; then
  [ "$1" = look ] && exit 1
  if command -v javac > /dev/null || [ "$1" != test ]; then
    command -v javac > /dev/null || packages="default-jdk-headless $packages"
    echo 'Installing what the Android packages are built with ...'
    (apt-get update && apt-get install -y --no-install-recommends $packages) > /dev/null 2>&1
  fi
fi
if ! ready; then
  if [ "$1" = test ]; then
    echo 'Without a JDK and the tools that android/need_tools.sh names, the Android app is not tested.'
    exit
  fi
  echo "The Android packages need Debian's packages: $packages" >&2
  exit 1
fi
[ "$1" = test ] || exit 0

# Maven keeps the libraries in its own folder. This file contains their paths.
list=node_modules/.phone_jars
complete() {
  [ "$list" -nt tests/java/pom.xml ] || return 1
  for jar in $(tr : ' ' < "$list"); do [ -e "$jar" ] || return 1; done
}

complete && exit
if [ "$(uname -m)" != x86_64 ]; then
  echo 'The libraries that run the Android app in tests need an x86-64 processor. These tests are skipped.'
  exit
fi
echo 'Downloading the libraries that run the Android app in tests, up to 335 MB ...'
rm -f "$list"
mvn -q -B -f tests/java/pom.xml dependency:build-classpath "-Dmdep.outputFile=$PWD/$list" > /dev/null 2>&1
[ -e "$list" ] || echo 'Without Maven Central, the tests do not run the Android app.'
exit 0
