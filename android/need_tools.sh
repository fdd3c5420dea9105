# Installs the JDK and the Debian packages that build and test the Android packages, if they are missing. Then downloads
# the libraries of the app from Maven Central.
# With the argument "look", it installs nothing: the exit code says whether all of this is there.
# With the argument "test", it also downloads the libraries that run the Android app on a JVM. It never fails then.
# Without a JDK it installs nothing, and the Android tests are skipped.
packages='aapt android-framework-res apksigner enjarify libandroid-json-java maven proguard-cli zip zipalign'
files='bin/aapt bin/aapt2 bin/apksigner bin/enjarify bin/mvn bin/proguard bin/zip bin/zipalign
  share/java/com.android.json.jar share/android-framework-res/framework-res.apk'

ready() {
  command -v javac > /dev/null || return 1
  for file in $files; do [ -e "/usr/$file" ] || return 1; done
}

# Whether the libraries of a pom.xml are there. Maven keeps them in its own folder, and has written their paths to `list`.
complete() {
  pom=$1/pom.xml list=$2
  [ "$list" -nt "$pom" ] || return 1
  for library in $(tr : ' ' < "$list"); do [ -e "$library" ] || return 1; done
}

download() {
  complete "$1" "$2" && return
  rm -f "$2"
  mvn -q -B -f "$1/pom.xml" dependency:build-classpath "-Dmdep.outputFile=$PWD/$2" > /dev/null 2>&1
  [ -e "$2" ]
}

app='android node_modules/.app_libraries'
phone='tests/java node_modules/.phone_jars'

if [ "$1" = look ]; then
  ready && [ -e node_modules/.app_libraries ]
  exit
fi

if ! ready; then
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

if ! download $app; then
  if [ "$1" = test ]; then
    echo 'Without Maven Central, the Android app is not tested.'
    exit
  fi
  echo 'The Android packages need libraries from Maven Central, which could not be downloaded.' >&2
  exit 1
fi
[ "$1" = test ] || exit 0

complete $phone && exit
if [ "$(uname -m)" != x86_64 ]; then
  echo 'The libraries that run the Android app in tests need an x86-64 processor. These tests are skipped.'
  exit
fi
echo 'Downloading the libraries that run the Android app in tests, up to 335 MB ...'
download $phone || echo 'Without Maven Central, the tests do not run the Android app.'
exit 0
