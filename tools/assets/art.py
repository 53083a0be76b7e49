"""The SVG libraries of assets/art: reading them, filling them into pages, drawing single components.

A library is the block between "<!-- lib:NAME" and "<!-- /lib:NAME -->" in assets/art/NAME.svg. Other files
name it by the marker "<!-- lib:NAME -->". Every element of a library that has a data-box (x y width height, in
design pixels, shadow included) is a component; these attributes, on it or on the library's <defs>, say more:

  data-sheet="general"   the sprite sheet that it is packed into (sheets.table says where it lies); without one, or
                         with "none" in a library that names one, only pages use it
  data-image="PATH"      a picture file of its own instead, PATH without extension below the package
  data-wrap="ball"       with data-image, a ball of radius 50 about 0 0: the file is the skin that code lays round it
  data-among="PATH"      ball skins that lie together in this picture too, four beside each other
  data-size="w h"        a frame to stretch: its size without the shadow, which lies at the box's zero point
  data-cut="l t r b"     its four cut lines, as distances from the box's edges
  data-zoom="2"          texels for a design pixel
"""
import hashlib
import os
import pathlib
import re
import subprocess
import tempfile
import xml.etree.ElementTree as ET

ROOT = pathlib.Path(__file__).resolve().parents[2]
ART = ROOT / "assets" / "art"
SVG = "http://www.w3.org/2000/svg"
XLINK = "http://www.w3.org/1999/xlink"
BLOCK = re.compile(r"<!-- lib:(\w+) .*?<!-- /lib:\1 -->", re.S)
MARKER = re.compile(r"<!-- lib:(\w+) -->")
REFERENCE = re.compile(r'(?:url\(|href=")#([\w.-]+)')

ET.register_namespace("", SVG)
ET.register_namespace("xlink", XLINK)


def libraries():
    """The blocks by name."""
    blocks = {}
    for file in sorted(ART.glob("*.svg")):
        for match in BLOCK.finditer(file.read_text()):
            blocks[match.group(1)] = match.group(0)
    return blocks


def filled(text, blocks):
    """A page with the libraries that it names put in."""
    return MARKER.sub(lambda match: blocks[match.group(1)], text)


def cached(made_from, make, *suffixes):
    """The files, one for each suffix, that make(file, ...) writes. made_from, whose repr counts, says all that they
    depend on: they are made once for all checkouts of this machine."""
    home = pathlib.Path(os.environ.get("XDG_CACHE_HOME", pathlib.Path.home() / ".cache")) / "quorvel"
    key = hashlib.sha256(repr(made_from).encode()).hexdigest()
    targets = [home / key[:2] / (key[2:32] + suffix) for suffix in suffixes]
    if not all(target.exists() for target in targets):
        targets[0].parent.mkdir(parents=True, exist_ok=True)
        with tempfile.TemporaryDirectory(dir=targets[0].parent) as folder:
            fresh = [pathlib.Path(folder, "made" + suffix) for suffix in suffixes]
            make(*fresh)
            for made, target in zip(fresh, targets):
                os.replace(made, target)
    return targets


def drawn(text, zoom, language="en"):
    """The PNG of an SVG text."""

    def make(fresh):
        command = ["rsvg-convert", "--zoom", str(zoom), "--accept-language", language, "--output", fresh]
        subprocess.run(command, input=text, text=True, check=True)

    return cached((text, (zoom, language)), make, ".png")[0]


# What is no frame, panel or light shows no stains.
ILLUSTRATION = ("-q", "92", "-sharp_yuv")


def packed(picture, how=("-near_lossless", "40")):
    """The picture as a WebP file, about half as large. No value changes by more than the eye can tell; `how` may ask
    for less care."""
    def make(fresh):
        subprocess.run(["cwebp", "-quiet", *how, "-m", "4", picture, "-o", fresh], check=True)

    return cached((picture.name, how), make, ".webp")[0]


class Component:
    def __init__(self, name, element, of):
        def setting(key, otherwise=""):
            return element.get(key) or of.get(key) or otherwise

        def numbers(key):
            return [float(part) for part in (element.get(key) or "").split()]

        self.name = name
        self.image = element.get("data-image")
        self.wrap = element.get("data-wrap")
        self.among = element.get("data-among")
        self.sheet = None if self.image or setting("data-sheet") == "none" else setting("data-sheet")
        self.zoom = float(setting("data-zoom", "2"))
        self.languages = setting("data-languages", "en").split()
        self.box = numbers("data-box")
        self.size = numbers("data-size")
        self.cut = numbers("data-cut")


class Library:
    """All libraries together, and the components in them."""

    def __init__(self):
        self.blocks = libraries()
        self.styles, self.owner, self.text, self.components = [], {}, {}, []
        self.order = {}
        for block in self.blocks.values():
            defs = ET.fromstring(f'<svg xmlns="{SVG}" xmlns:xlink="{XLINK}">{block}</svg>')[0]
            for child in defs:
                if child.tag == f"{{{SVG}}}style":
                    self.styles.append(child.text)
                    continue
                child.tail = None
                self.order[child.get("id")] = len(self.order)
                for element in child.iter():
                    if element.get("id"):
                        if element.get("id") in self.owner:
                            raise SystemExit(f"assets/art: the id {element.get('id')} is there twice")
                        self.owner[element.get("id")] = child
                    if element.get("data-box"):
                        self.components.append(Component(element.get("id"), element, defs))

    def source(self, component):
        """A small SVG text that holds only what the component needs, so that its picture is drawn anew only when
        one of these things has changed."""
        width, height = component.box[2:]
        box = " ".join(f"{part:g}" for part in component.box)
        return self.page(f'<use xlink:href="#{component.name}"/>', f'width="{width:g}" height="{height:g}" viewBox="{box}"')

    def page(self, body, size):
        """An SVG text with this body, and with all that it uses from the libraries."""
        own = set(re.findall(r'id="([\w.-]+)"', body))
        wanted, open_ends = {}, [name for name in REFERENCE.findall(body) if name not in own]
        while open_ends:
            name = open_ends.pop()
            owner = self.owner.get(name)
            if owner is None:
                raise SystemExit(f"assets/art: #{name} is used, which no library has")
            if owner.get("id") not in wanted:
                text = self.text.setdefault(owner.get("id"), ET.tostring(owner, "unicode"))
                wanted[owner.get("id")] = text
                open_ends += REFERENCE.findall(text)
        parts = "".join(text for _, text in sorted(wanted.items(), key=lambda item: self.order[item[0]]))
        style = "".join(self.styles) if "class=" in parts else ""
        return (f'<svg xmlns="{SVG}" xmlns:xlink="{XLINK}" {size} color="#FFF8E6"><style>{style}</style>'
                f'<defs>{parts}</defs>{body}</svg>')
