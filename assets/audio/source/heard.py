"""Looks for each sound of a recording in what is heard there, and lists those that get lost.

    QUORVEL_SOUND=/tmp/x ./test journeys/evening
    python3 heard.py /tmp/x/*.wav

A sound is found when two octaves get louder as it begins, by 3 dB at least, than the music has just been. Where another
sound was still heard, nobody can tell: those are counted apart.
"""
import pathlib
import sys
from collections import defaultdict

import numpy as np

from dsp import SR, band

STEP = SR // 200
OCTAVES = (500, 1000, 2000, 4000, 8000)
SPAN = 40  # steps before and after a sound's beginning
CLICK = 20  # steps that a click lasts
RISE = 3  # dB


def levels(file):
    """In dB, for each octave and step."""
    heard = np.fromfile(file, "<i2", offset=44).reshape(-1, 2).mean(1) / 32768
    heard = heard[:len(heard) // STEP * STEP]
    power = [np.mean(band(heard, f / 2 ** .5, f * 2 ** .5, 3).reshape(-1, STEP) ** 2, axis=1) for f in OCTAVES]
    return 10 * np.log10(np.array(power) + 1e-8)


def moments(file):
    """When each sound began, in steps, its name and its volume."""
    for line in file.read_text().splitlines():
        time, _, what = line.partition(" ")
        name, _, volume = what.partition(" at ")
        if volume:
            yield int(float(time) * SR / STEP), name.split(":")[-1].split("/")[-1], float(volume.split(",")[0])


def main(files):
    found, lost, covered = defaultdict(list), defaultdict(list), defaultdict(int)
    for file in map(pathlib.Path, files):
        level, last = levels(file), -SPAN - CLICK
        for at, name, volume in moments(file.with_suffix(".txt")):
            before, after = level[:, max(0, at - SPAN):at], level[:, at:at + SPAN]
            if at - last < SPAN + CLICK or not before.size or not after.size:
                covered[name] += 1
            else:
                rise = np.sort(after.max(1) - before.max(1))[-2]
                (found if rise >= RISE else lost)[name].append((rise, f"{at * STEP / SR:.1f} s at {volume:.0f}"))
            last = at
    print(f"{'':44}found  lost  covered  rises by")
    for name in sorted({*found, *lost, *covered}, key=lambda one: -len(found[one]) - len(lost[one])):
        rises = [rise for rise, _ in found[name] + lost[name]]
        print(f"{name:44}{len(found[name]):5}{len(lost[name]):6}{covered[name]:9}"
              f"{np.median(rises) if rises else 0:7.1f} dB  {', '.join(what for _, what in lost[name][:5])}")


if __name__ == "__main__":
    main(sys.argv[1:])
