"""Short animations that the game plays as pictures: assets/art/ani/NAME.svg, one sheet each.

data-image on the root is the sheet's place in the package, data-zoom its texels for a design pixel, data-rate
its frames a second (24 if none is given), and the viewBox one frame. A group with data-frames="14" is a motion
of so many frames; its id is the name. What moves in it says how, in the words of the layouts (frames and values,
with easing words between, see motion.h):

  data-x data-y      design pixels from its place, to the right and down
  data-scale         factors; two for the width and the height       data-turn   degrees       data-alpha  0..1
  data-start="4"     its keys count from this frame
  data-loop="12"     they begin again after so many frames
  data-round="8"     there are eight of it, turned about the middle

data-each="01,1 02,2" makes a motion of each word, or on the root a sheet: {1} in it is what stands before the comma,
{2} what follows."""
import math
import re
import xml.etree.ElementTree as ET

import art

ANI = art.ART / "ani"
ROW = 12  # frames beside each other in the film strip
EASING = {
    "in": lambda u: u * u,
    "out": lambda u: 1 - (u - 1) ** 2,
    "inout": lambda u: math.sin(math.pi * (u - 0.5)) / 2 + 0.5,
    "fastin": lambda u: u ** 3,
    "fastout": lambda u: (u - 1) ** 3 + 1,
    "backin": lambda u: 1.154 * math.sin(2 * math.pi / 3 * (u + 2)) + 1,
    "back": lambda u: 1.154 * math.sin(2 * math.pi / 3 * u),
    "hold": lambda u: 0,
    "": lambda u: u,
}


def value(motion, frame):
    """The two values of a motion's text at a frame; where it says only one, both are the same."""
    keys = []  # frame, values, easing to the next
    for word in motion.split():
        if word[0].isdigit():
            at, _, values = word.partition(":")
            values = [float(part) for part in values.split(",")]
            keys.append([int(at), values * 2 if len(values) == 1 else values, ""])
        else:
            keys[-1][2] = word
    if frame <= keys[0][0]:
        return keys[0][1]
    for (start, old, easing), (end, new, _) in zip(keys, keys[1:]):
        if frame < end:
            part = EASING[easing]((frame - start) / (end - start))
            return [a + (b - a) * part for a, b in zip(old, new)]
    return keys[-1][1]


def posed(element, frame):
    """The element as it is in this frame: a list of what takes its place, and nothing when it can't be seen."""
    frame -= int(element.get("data-start", 0))
    if element.get("data-loop"):
        frame %= int(element.get("data-loop"))

    def at(key, otherwise):
        return value(element.get("data-" + key, f"0:{otherwise}"), frame)

    alpha = at("alpha", 1)[0]
    scale = at("scale", 1)
    if alpha < 0.004 or not all(scale):
        return []
    attributes = {key: text for key, text in element.items() if not key.startswith("data-") and key != "id"}
    if alpha < 1:
        attributes["opacity"] = f"{alpha * float(element.get('opacity', 1)):.3g}"
    transform = element.get("transform", "")
    for step, values, rest in (("translate", (at("x", 0)[0], at("y", 0)[0]), (0, 0)),
                               ("rotate", at("turn", 0)[:1], (0,)), ("scale", scale, (1, 1))):
        if tuple(values) != rest:
            transform += f" {step}({' '.join(f'{part:.5g}' for part in values)})"
    children = [part for child in element for part in posed(child, frame)]
    count = int(element.get("data-round", 1))
    found = []
    for number in range(count):
        turned = (f"rotate({360 * number / count:g}) " if number else "") + transform.strip()
        one = ET.Element(element.tag, attributes | ({"transform": turned} if turned else {}))
        one.text = element.text
        one.extend(children)
        found.append(one)
    return found


def each(pattern, text):
    """The text with what the pattern finds repeated for each word of its data-each."""
    def repeated(match):
        return "".join(re.sub(r"\{(\d)\}", lambda place: word.split(",")[int(place.group(1)) - 1], match.group(0))
                       for word in match.group(1).split())

    return re.sub(pattern, repeated, text, flags=re.S)


def films(library, name="*"):
    """All sheets, or those of one file."""
    for file in sorted(ANI.glob(name + ".svg")):
        text = each(r'<svg [^>]*data-each="([^"]*)".*</svg>', file.read_text())
        for sheet in re.findall(r"<svg .*?</svg>", text, re.S):
            try:
                yield Film(sheet, library)
            except (KeyError, ValueError, ET.ParseError) as fault:
                raise SystemExit(f"{file.relative_to(art.ROOT)}: {fault!r} in a motion")


class Film:
    """A sheet's frames in one SVG text: each motion begins a new row, and what looks the same is drawn once."""

    def __init__(self, text, library):
        root = ET.fromstring(each(r'<g [^>]*data-each="([^"]*)".*?\n  </g>', text))
        self.color = root.get("color", "#FFF8E6")
        self.image = root.get("data-image")
        self.zoom = float(root.get("data-zoom"))
        self.rate = float(root.get("data-rate", 24))
        self.box = [float(part) for part in root.get("viewBox").split()]
        self.frames = {}  # name: column and row
        body, row, known = "", 0, {}
        for motion in root:
            if not motion.get("data-frames"):
                body += ET.tostring(motion, "unicode")
                continue
            column = 0
            for frame in range(int(motion.get("data-frames"))):
                shown = "".join(ET.tostring(one, "unicode") for part in motion for one in posed(part, frame))
                if shown not in known:
                    row, column = row + column // ROW, column % ROW
                    known[shown] = column, row
                    body += self.framed(shown, known[shown])
                    column += 1
                self.frames[f"{motion.get('id')}_{frame + 1:02}.png"] = known[shown]
            row += column > 0
        self.text = library.page(body, f'width="{self.box[2] * ROW:g}" height="{self.box[3] * row:g}"')

    def framed(self, shown, place):
        x, y, width, height = self.box
        return (f'<svg x="{place[0] * width:g}" y="{place[1] * height:g}" width="{width:g}" height="{height:g}" '
                f'viewBox="{x:g} {y:g} {width:g} {height:g}" color="{self.color}">{shown}</svg>')

    def places(self):
        """Where the frames lie in the strip's picture, by name: left, top, right, bottom."""
        width, height = (round(side * self.zoom) for side in self.box[2:])
        return {name: (column * width, row * height, (column + 1) * width, (row + 1) * height)
                for name, (column, row) in self.frames.items()}
