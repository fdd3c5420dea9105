# The Android app is built and tested with a JDK and Debian's tools. On Debian they are installed where that may be; where
# it may not, these tests are left out. With "look" it only tells whether they are there.
tools='javac aapt aapt2 apksigner zipalign proguard enjarify zip'
jars='com.android.json.jar sqlite-jdbc.jar'
missing() {
  for tool in $tools; do command -v "$tool" > /dev/null || return 0; done
  for jar in $jars; do [ -e "/usr/share/java/$jar" ] || return 0; done
  [ ! -e /usr/share/android-framework-res/framework-res.apk ]
}
missing || exit 0
[ "$1" = look ] && exit 1
