"""Packs pictures into sprite sheets: a PNG, and the property list that says where each frame lies in it."""
import math
import pathlib
import shutil
import typing

from PIL import Image

import art

LARGEST = 2048  # texels; every phone's textures reach this far
GAP = 2  # texels between frames, so that smooth sampling never meets a neighbour
AIR = 9  # empty texels that stay above and below a frame: long edges that lie between pixels look cut without them


def packed(sizes):
    """Places rectangles on the smallest sheet found, given {name: (width, height)}: the sheet's size, and
    {name: (x, y)}."""
    area = sum((width + GAP) * (height + GAP) for width, height in sizes.values())
    least = max(max(width for width, _ in sizes.values()) + GAP, math.isqrt(area))
    tries = (packed_into(width, sizes) for width in range(least, max(LARGEST, least) + 1, 96))
    return min(tries, key=lambda one: (max(one[0]) > LARGEST, one[0][0] * one[0][1]))


def packed_into(width, sizes):
    """Keeps a skyline: each rectangle goes where its foot comes to lie highest."""
    skyline = [(0, width, 0)]  # left, width, height so far
    places, foot = {}, 0
    for name in sorted(sizes, key=lambda one: (-sizes[one][1], -sizes[one][0], one)):
        wide, high = sizes[name][0] + GAP, sizes[name][1] + GAP
        best = None
        for first in range(len(skyline)):
            left, top, reach = skyline[first][0], 0, first
            if left + wide > width:
                break
            while reach < len(skyline) and skyline[reach][0] < left + wide:
                top = max(top, skyline[reach][2])
                reach += 1
            if best is None or top < best[0]:
                best = (top, left)
        top, left = best
        places[name] = (left, top)
        foot = max(foot, top + high)
        line = []
        for start, length, height in skyline:
            if start < left:
                line.append((start, min(length, left - start), height))
            if start + length > left + wide:
                begin = max(start, left + wide)
                line.append((begin, start + length - begin, height))
        skyline = sorted(line + [(left, wide, top + high)])
    return (width, foot), places


PLIST = """<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0"><dict>
<key>frames</key><dict>
%s</dict>
<key>metadata</key><dict><key>format</key><integer>2</integer><key>realTextureFileName</key><string>%s</string></dict>
</dict></plist>
"""
FRAME = """<key>%s</key><dict><key>frame</key><string>{{%d,%d},{%d,%d}}</string>\
<key>offset</key><string>{0,0}</string><key>rotated</key><false/>\
<key>sourceColorRect</key><string>{{%g,%g},{%g,%g}}</string><key>sourceSize</key><string>{%g,%g}</string></dict>
"""


def trimmed(image):
    """The picture without most of its empty border, as much on one side as on the other, so that its centre stays."""
    middle = image.width // 2, image.height // 2
    left, top, right, bottom = image.getbbox() or middle + tuple(part + 1 for part in middle)
    x, y = min(left, image.width - right), max(0, min(top, image.height - bottom) - AIR)
    return image.crop((x, y, image.width - x, image.height - y))


def describe(target, picture, frames):
    """Writes a property list from {frame name: (place, size in texels, width, height)}. Width and height are the
    design pixels of the untrimmed frame; the size of what is left of it may follow."""
    rows = []
    for name in sorted(frames):
        place, size, width, height, *seen = frames[name]
        across, down = seen or (width, height)
        rows.append(FRAME % ((name,) + place + size + ((width - across) / 2, (height - down) / 2, across, down) +
                             (width, height)))
    target.write_text(PLIST % ("".join(rows), picture))


class Frame(typing.NamedTuple):
    """What a frame is made from. Width and height are design pixels: it is drawn at this size, however many texels
    it has."""
    picture: pathlib.Path
    width: float
    height: float
    trim: bool
    part: tuple = None  # of the picture: left, top, right, bottom

    def image(self):
        whole = Image.open(self.picture)
        return (whole.crop(self.part) if self.part else whole).convert("RGBA")


def write(target, frames):
    """Writes target.png and target.plist from {name: frame}."""
    def make(fresh_picture, fresh_list):
        # Named as in the base language: the phone finds the picture of its own, by whatever way it is asked for.
        pack(target.name, frames, fresh_picture, fresh_list, target.name.partition("@")[0] + ".png")

    made_from = target.name, sorted(frames.items()), pathlib.Path(__file__).read_text()
    sheet, listed = art.cached(made_from, make, ".png", ".plist")
    shutil.copyfile(art.packed(sheet), target.with_name(target.name + ".png"))
    shutil.copyfile(listed, target.with_name(target.name + ".plist"))


def pack(name, frames, sheet_file, list_file, picture):
    images, first = {}, {}
    for key, frame in frames.items():
        # What several frames share lies there once.
        if first.setdefault((frame.picture, frame.part), key) == key:
            images[key] = frame.image()
    whole = {key: image.size for key, image in images.items()}
    images = {key: trimmed(image) if frames[key].trim else image for key, image in images.items()}
    size, places = packed({key: image.size for key, image in images.items()})
    if max(size) > LARGEST:
        raise SystemExit(f"assets/art: sheet {name} is {size[0]} x {size[1]} texels, over {LARGEST}: "
                         "give some of its components another data-sheet")
    sheet = Image.new("RGBA", size)
    for key, image in images.items():
        sheet.paste(image, places[key])
    sheet.save(sheet_file, compress_level=6)
    rows = {}
    for key, frame in frames.items():
        shown = first[frame.picture, frame.part]
        texels, (width, height) = images[shown].size, whole[shown]
        rows[key] = (places[shown], texels, frame.width, frame.height, texels[0] * frame.width / width,
                     texels[1] * frame.height / height)
    describe(list_file, picture, rows)
