"""The SVG libraries of assets/art: reading them, filling them into pages, drawing single components.

A library is the block between "<!-- lib:NAME" and "<!-- /lib:NAME -->" in assets/art/NAME.svg. Other files
name it by the marker "<!-- lib:NAME -->". Every element of a library that has a data-box (x y width height, in
design pixels, shadow included) is a component; these attributes, on it or on the library's <defs>, say more:

  data-sheet="general"   the sprite sheet that it is packed into; none: only pages use it
  data-image="PATH"      a picture file of its own instead, PATH without extension below the package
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


def cached(text, options, suffix, make):
    """The file that make(target) writes for this text; drawn once for all checkouts of this machine."""
    home = pathlib.Path(os.environ.get("XDG_CACHE_HOME", pathlib.Path.home() / ".cache")) / "quorvel"
    key = hashlib.sha256(repr((text, options)).encode()).hexdigest()
    target = home / key[:2] / (key[2:32] + suffix)
    if not target.exists():
        target.parent.mkdir(parents=True, exist_ok=True)
        handle, fresh = tempfile.mkstemp(suffix, dir=target.parent)
        os.close(handle)
        make(fresh)
        os.replace(fresh, target)
    return target


def drawn(text, zoom, language="en"):
    """The PNG of an SVG text."""

    def make(fresh):
        command = ["rsvg-convert", "--zoom", str(zoom), "--accept-language", language, "--output", fresh]
        subprocess.run(command, input=text, text=True, check=True)

    return cached(text, (zoom, language), ".png", make)


class Component:
    def __init__(self, name, element, of):
        def setting(key, otherwise=""):
            return element.get(key) or of.get(key) or otherwise

        def numbers(key):
            return [float(part) for part in (element.get(key) or "").split()]

        self.name = name
        self.sheet = None if element.get("data-image") else setting("data-sheet")
        self.image = element.get("data-image")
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
