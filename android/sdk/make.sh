#!/bin/sh
# Creates `dx.jar` and `android.jar` in this folder. The Android packages are built with these files, but Debian
# bookworm doesn't contain them. They are in the repository, so run this script only to update them for a newer
# Android version. README.md says where their content comes from.
set -eu
cd "$(dirname "$0")"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
mkdir -p "$work/lists/partial" "$work/cache/archives/partial"

# Downloads packages of two other Debian versions. Uses its own apt configuration, so that the package lists of this
# system don't change.
mirror=$(sed -n 's/^URIs: //p' /etc/apt/sources.list.d/debian.sources | head -1)
key='[signed-by=/usr/share/keyrings/debian-archive-keyring.gpg]'
printf '%s\n' "deb $key $mirror bullseye main" "deb-src $key $mirror trixie main" > "$work/sources.list"
: > "$work/status"
cat > "$work/apt.conf" << END
Dir::State::Lists "$work/lists";
Dir::State::status "$work/status";
Dir::Cache "$work/cache";
Dir::Etc::SourceList "$work/sources.list";
Dir::Etc::SourceParts "/dev/null";
APT::Sandbox::User "root";
END
(
  cd "$work"
  export APT_CONFIG="$work/apt.conf"
  apt-get -qq update
  apt-get -qq download dalvik-exchange
  apt-get -qq source --download-only android-platform-frameworks-base
)

dpkg-deb --fsys-tarfile "$work"/dalvik-exchange_*.deb | tar xO ./usr/share/java/com.android.dx-10.0.0.jar > dx.jar
tar xJOf "$work"/android-platform-frameworks-base_*.orig.tar.xz ./core/api/current.txt > "$work/current.txt"

# Every JDK contains the file `ct.sym`, which has the signatures of the types of Java 8.
java=$(dirname "$(dirname "$(readlink -f "$(command -v javac)")")")
mkdir "$work/java"
unzip -q "$java/lib/ct.sym" '*8*/java.base/java/*' '*8*/java.base/javax/*' -d "$work/java"
node signatures.mjs "$work/current.txt" modules.txt "$work/java" "$work/classes"
rm -f android.jar
(cd "$work/classes" && zip -qr9X "$OLDPWD/android.jar" .)
ls -l dx.jar android.jar
