# Installs the JDK and the Debian packages that build and test the Android packages, if they are missing.
# With the argument "look", it installs nothing: the exit code says whether all of them are installed.
# With the argument "test", it never fails. Without a JDK it installs nothing, and the Android tests are skipped.
packages='aapt android-framework-res apksigner enjarify libandroid-json-java libxerial-sqlite-jdbc-java proguard-cli zip zipalign'
files='bin/aapt bin/aapt2 bin/apksigner bin/enjarify bin/proguard bin/zip bin/zipalign share/java/com.android.json.jar
  share/java/sqlite-jdbc.jar share/android-framework-res/framework-res.apk'

ready() {
  command -v javac > /dev/null || return 1
  for file in $files; do [ -e "/usr/$file" ] || return 1; done
}

ready && exit
[ "$1" = look ] && exit 1
if command -v javac > /dev/null || [ "$1" != test ]; then
  command -v javac > /dev/null || packages="default-jdk-headless $packages"
  echo 'Installing what the Android packages are built with ...'
  (apt-get update && apt-get install -y --no-install-recommends $packages) > /dev/null 2>&1
  ready && exit
fi
if [ "$1" = test ]; then
  echo 'Without a JDK and the tools that android/need_tools.sh names, the Android app is not tested.'
  exit
fi
echo "The Android packages need Debian's packages: $packages" >&2
exit 1
