#!/usr/bin/python3
"""Makes the package that the game reads as res://, from assets/.

  package.py COMPILER OUT     COMPILER is the built program of this folder, OUT the package's folder

Nothing is done while no source has changed. Pictures are drawn anew only where their own shapes changed, and
only files that differ are written, so a running game can watch them."""
import concurrent.futures
import fcntl
import filecmp
import hashlib
import json
import os
import pathlib
import shutil
import subprocess
import sys
import tempfile

import art

ASSETS = art.ROOT / "assets"
FONTS = pathlib.Path("/usr/share/fonts")


def files_below(*folders):
    found = []
    for folder in folders:
        for path, inner, names in os.walk(folder):
            inner[:] = sorted(name for name in inner if name != "__pycache__")
            found += [pathlib.Path(path, name) for name in sorted(names)]
    return found


def signature(files):
    """Changes when a file is added, removed or written."""
    digest = hashlib.sha256()
    for file in files:
        status = file.stat()
        digest.update(f"{file}\0{status.st_size}\0{status.st_mtime_ns}\n".encode())
    return digest.hexdigest()


class Package:
    """A folder that is made whole aside; then what differs is moved into place and what is no more is removed."""

    def __init__(self, out):
        self.out = out
        self.fresh = pathlib.Path(tempfile.mkdtemp(prefix="package-", dir=out.parent))
        self.kept = set()

    def path(self, name):
        target = self.fresh / name
        target.parent.mkdir(parents=True, exist_ok=True)
        return target

    def copy(self, source, name):
        """Large files that are there already are only named."""
        old = self.out / name
        if old.exists() and old.stat().st_size == source.stat().st_size and filecmp.cmp(source, old, shallow=True):
            self.kept.add(name)
        else:
            shutil.copy2(source, self.path(name))

    def finish(self):
        for path, _, names in os.walk(self.fresh):
            for one in names:
                made = pathlib.Path(path, one)
                name = str(made.relative_to(self.fresh))
                self.kept.add(name)
                target = self.out / name
                if target.exists() and filecmp.cmp(made, target, shallow=False):
                    continue
                target.parent.mkdir(parents=True, exist_ok=True)
                os.replace(made, target)
        for path, _, names in os.walk(self.out, topdown=False):
            for one in names:
                old = pathlib.Path(path, one)
                if str(old.relative_to(self.out)) not in self.kept:
                    old.unlink()
            if not os.listdir(path) and pathlib.Path(path) != self.out:
                os.rmdir(path)


def chinese_face():
    """The one face that we use, out of the collection that the system's package installs, with all its characters, but
    without what only typesetters ask for."""
    collection = FONTS / "opentype" / "noto" / "NotoSansCJK-Bold.ttc"

    def make(fresh):
        from fontTools import subset, ttLib
        for face in ttLib.TTCollection(collection, lazy=True):
            if face["name"].getDebugName(4) == "Noto Sans CJK SC Bold":
                break
        else:
            raise SystemExit(f"{collection} has no Noto Sans CJK SC")
        options = subset.Options(layout_features=[], notdef_outline=True, name_IDs=["*"])
        options.drop_tables += ["BASE", "GPOS", "GSUB", "VORG", "vhea", "vmtx"]
        subsetter = subset.Subsetter(options)
        subsetter.populate(unicodes=face.getBestCmap())
        subsetter.subset(face)
        face.save(fresh)

    return art.cached((collection.name, collection.stat().st_size, "subset 1"), make, ".ttf")[0]


def emoji_face():
    """The signs of emoji.txt alone, which players write: the whole face takes 1 MB."""
    face = FONTS / "truetype" / "ancient-scripts" / "Symbola_hint.ttf"
    signs = "".join(pathlib.Path(__file__).with_name("emoji.txt").read_text().split())

    def make(fresh):
        from fontTools import subset, ttLib
        signs_only = ttLib.TTFont(face)
        options = subset.Options(layout_features=[], hinting=False, notdef_outline=False, name_IDs=["*"])
        options.drop_tables += ["GDEF", "GPOS", "GSUB"]
        subsetter = subset.Subsetter(options)
        subsetter.populate(text=signs)
        subsetter.subset(signs_only)
        signs_only.save(fresh)

    return art.cached((face.name, face.stat().st_size, signs, "subset 1"), make, ".ttf")[0]


def fonts(package):
    package.copy(FONTS / "opentype" / "league-spartan" / "LeagueSpartan-Bold.otf", "launcher/fnt/font_sys.ttf")
    package.copy(FONTS / "truetype" / "lato" / "Lato-Bold.ttf", "launcher/fnt/font_text.ttf")
    package.copy(chinese_face(), "launcher/fnt/font_chinese.ttf")
    package.copy(emoji_face(), "launcher/fnt/font_emoji.ttf")
    for debian, name in (("fonts-league-spartan", "font_sys"), ("fonts-lato", "font_text"),
                         ("fonts-noto-cjk", "font_chinese"), ("fonts-symbola", "font_emoji")):
        package.copy(pathlib.Path("/usr/share/doc") / debian / "copyright", f"launcher/fnt/{name}.licence.txt")


def certificates(package):
    """Whom to trust on phones that show no app their own list, as iPhones do."""
    package.copy(pathlib.Path("/etc/ssl/certs/ca-certificates.crt"), "launcher/certificates.pem")
    package.copy(pathlib.Path("/usr/share/doc/ca-certificates/copyright"), "launcher/certificates.licence.txt")


def draw(package, stamp):
    """The list of pictures; they are made again only when the art has changed."""
    now = signature(files_below(ASSETS / "art") + sorted(pathlib.Path(__file__).parent.glob("*.py")))
    if stamp.get("art") == now and all((package.out / name).exists() for name in stamp["drawn"]):
        package.kept.update(stamp["drawn"])
        return
    import pictures  # needs Pillow, which takes a while to load
    with concurrent.futures.ThreadPoolExecutor(int(os.environ.get("QUORVEL_JOBS") or os.cpu_count())) as pool:
        stamp["pictures"] = pictures.Drawing(package, pool).run()
    stamp["art"] = now
    stamp["drawn"] = [str(file.relative_to(package.fresh)) for file in files_below(package.fresh)]


def build(compiler, out, stamp):
    package = Package(out)
    try:
        draw(package, stamp)
        fonts(package)
        certificates(package)
        for kind in ("sound", "music"):
            for file in sorted((ASSETS / "audio" / kind).glob("*.ogg")):
                package.copy(file, f"audio/{kind}/{file.name}")
        listed = package.fresh.with_suffix(".pictures")
        listed.write_text(stamp["pictures"])
        made = subprocess.run([compiler, ASSETS, listed, package.fresh]).returncode
        listed.unlink()
        if made == 0:
            names = package.fresh / "names"
            stamp["names"] = names.read_text().split()
            names.unlink()
            package.finish()
        else:
            stamp["art"] = ""  # new pictures have gone with the rest of it
        return made
    finally:
        shutil.rmtree(package.fresh, ignore_errors=True)


def make(compiler, out):
    """The package as its sources are now, and what is known of it; nothing known when a source is wrong."""
    out = pathlib.Path(out).resolve()
    out.mkdir(parents=True, exist_ok=True)
    file = out.parent / ".package"
    with open(out.parent / ".package-lock", "w") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)  # two presets may build at once
        try:
            stamp = json.loads(file.read_text())
        except (OSError, ValueError):  # none yet, or half of one
            stamp = {}
        now = signature(files_below(ASSETS, art.ROOT / "tools" / "assets"))
        if stamp.get("all") == now:
            return stamp
        failed = build(compiler, out, stamp)
        stamp["all"] = "" if failed else now
        file.write_text(json.dumps(stamp))
        return None if failed else stamp


if __name__ == "__main__":
    sys.exit(make(*sys.argv[1:]) is None)
