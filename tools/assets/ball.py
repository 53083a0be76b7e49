"""Skins of balls: maps that are laid round them, made from drawings of their fronts."""
import functools
import math
import pathlib

from PIL import Image

import art

WIDTH, HEIGHT = 256, 128  # texels
FINER = 2  # looked up so many times as finely each way, then averaged
RADIUS = 49.25  # of the drawing's 50, since its edge is half clear


@functools.cache
def places(side):
    """For each texel, which pixel of a square drawing lies there. The back looks like the front."""
    found = []
    for row in range(HEIGHT * FINER):
        v = (row + 0.5) / (HEIGHT * FINER)
        b = -math.pi * math.sin(math.asin(1 - 2 * v) / 3)
        for column in range(WIDTH * FINER):
            a = 2 * math.pi * ((column + 0.5) / (WIDTH * FINER) - 0.5)
            x, y = RADIUS * math.cos(b) * math.sin(a), RADIUS * math.sin(b)
            if abs(a) > math.pi / 2:
                x = -x
            found.append(int((y + 50) / 100 * side) * side + int((x + 50) / 100 * side))
    return found


def skin(picture):
    """The file of the skin for the picture, still being drawn, of a ball of radius 50."""
    drawing = picture.result()

    def make(fresh):
        image = Image.open(drawing).convert("RGB")
        pixels = list(image.getdata())
        finer = Image.new("RGB", (WIDTH * FINER, HEIGHT * FINER))
        finer.putdata([pixels[place] for place in places(image.width)])
        finer.reduce(FINER).save(fresh)

    return art.cached((drawing, pathlib.Path(__file__).read_text()), make, ".png")[0]


def together(files, across=4):
    """The skins in one picture, row by row."""
    whole = Image.new("RGB", (WIDTH * across, HEIGHT * -(-len(files) // across)))
    for number, file in enumerate(files):
        whole.paste(Image.open(file), (number % across * WIDTH, number // across * HEIGHT))
    return whole
