"""Packs pictures into sprite sheets: a PNG, and the property list that says where each frame lies in it."""
import math

from PIL import Image

LARGEST = 2048  # texels; every phone's textures reach this far
GAP = 2  # texels between frames, so that smooth sampling never meets a neighbour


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
    """The picture without its empty border, as much on one side as on the other, so that its centre stays."""
    middle = image.width // 2, image.height // 2
    left, top, right, bottom = image.getbbox() or middle + tuple(part + 1 for part in middle)
    x, y = min(left, image.width - right), min(top, image.height - bottom)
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


def write(target, pictures):
    """Writes target.png and target.plist from {frame name: (picture, width, height, whether to trim)}. Width and
    height are design pixels: the frame is drawn at this size, however many texels it has. A picture that several
    frames share lies there once."""
    images, first = {}, {}
    for name, (picture, _, _, trim) in pictures.items():
        if first.setdefault(id(picture), name) == name:
            images[name] = trimmed(picture) if trim else picture
    size, places = packed({name: image.size for name, image in images.items()})
    if max(size) > LARGEST:
        raise SystemExit(f"assets/art: sheet {target.name} is {size[0]} x {size[1]} texels, over {LARGEST}: "
                         "give some of its components another data-sheet")
    sheet = Image.new("RGBA", size)
    for name, image in images.items():
        sheet.paste(image, places[name])
    frames = {}
    for name, (whole, width, height, _) in pictures.items():
        shown = first[id(whole)]
        image = images[shown]
        frames[name] = (places[shown], image.size, width, height, image.width * width / whole.width,
                        image.height * height / whole.height)
    sheet.save(target.with_name(target.name + ".png"), compress_level=6)
    # Named as in the base language: the phone finds the picture of its own, by whatever way it is asked for.
    describe(target.with_name(target.name + ".plist"), target.name.partition("@")[0] + ".png", frames)
