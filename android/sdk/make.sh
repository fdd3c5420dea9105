#!/bin/sh
# Makes what the packages are built with and this Debian lacks. The results stand beside this file, so that a build
# needs none of this; run it again for a newer Android. README.md tells where everything comes from.
set -eu
cd "$(dirname "$0")"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
mkdir -p "$work/lists/partial" "$work/cache/archives/partial"

# Two neighbours of this Debian are asked through a configuration of their own; the system's stays as it is.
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

# Java 8's own types come from the record of them that every JDK has.
java=$(dirname "$(dirname "$(readlink -f "$(command -v javac)")")")
mkdir "$work/java"
unzip -q "$java/lib/ct.sym" '*8*/java.base/java/*' '*8*/java.base/javax/*' -d "$work/java"
node signatures.mjs "$work/current.txt" modules.txt "$work/java" "$work/classes"
rm -f android.jar
(cd "$work/classes" && zip -qr9X "$OLDPWD/android.jar" .)
ls -l dx.jar android.jar
