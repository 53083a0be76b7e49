#!/usr/bin/env python3
"""tools/solver/levels.py [--anew] [ID ...]

Keeps the ideal strokes of the master road's levels in line with what master.wishes asks for. Of all levels, or of those
named, strokes that still do what was wished stay as they are; all others are looked for, with all that follows from them:
the rings' middles, how far a player may be off, the arrows' ways. --anew writes all of them anew.
"""
import math
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent.parent
DATA = ROOT / "assets/data/templateData"
SOLVER = ROOT / "build/dev/tools/solver/tools_solver"
HAND = "3.5"  # a thumb's, beside the most careful one's
ARROWS = ("num = 6", "num = 4")  # of the cue ball's way, and of the ball's that it meets


def numbers(text):
    return [float(n) for n in re.findall(r"-?\d+\.?\d*", text)]


def field(record, name):
    return re.search(name + r" = \{.*?\}(?=, \w+ =|,?\n)", record)[0]


def strokes(record):
    """As the solver reads them, one for each shot."""
    aims, forces, spins = (numbers(field(record, name)) for name in ("rotationStack", "powerStack", "spinStack"))
    return [f"stroke {force:.0f} {aims[2 * i]:.0f} {aims[2 * i + 1]:.0f} {spins[2 * i]:.0f} {spins[2 * i + 1]:.0f}"
            for i, force in enumerate(forces)]


def with_strokes(wish, known):
    shots = iter(known)
    return re.sub(r"^shot .*$", lambda line: line[0] + "\n" + next(shots, "# a new shot"), wish, flags=re.M)


def solve(wish):
    run = subprocess.run([SOLVER, "--strokes", "40000", "--hand", HAND], input=wish, capture_output=True, text=True)
    if run.returncode:
        raise ValueError((run.stderr or run.stdout).strip())
    return [read_shot(text) for text in run.stdout.split("shot ")[1:]]


def read_shot(text):
    ways = {int(ball): re.findall(r"(-?\d+),(-?\d+)", way) for ball, way in re.findall(r"^  ball (\d+) +(.*)$", text, re.M)}
    course = re.search(r"course(.*)", text)[1]
    return {"known": "  known" in text, "hit": re.search(r"sy\n +\d+ +\S+ +(.*)", text)[1].split(),
            "room": re.search(r"room +aim (\S+) power (\S+)", text).groups(), "rest": ways[0][-1],
            "ways": (ways[0], ball_way(ways, int(re.search(r" 0-(\d+)", course)[1]),
                                       int(re.search(r" (\d+)>", course)[1])))}


def distance(a, b):
    return math.dist([int(n) for n in a], [int(n) for n in b])


def ball_way(ways, met, fallen):
    """Of the ball that the cue ball meets, or up to the one that it sends into the pocket, and on with that."""
    if met == fallen:
        return ways[met]
    meeting = min(range(len(ways[met])), key=lambda i: distance(ways[met][i], ways[fallen][0]))
    return ways[met][:meeting + 1] + ways[fallen][1:]


def way(points, arrows):
    corners = points[:1]
    for point in points[1:]:
        if distance(point, corners[-1]) > 12:
            corners.append(point)
    legs = [f"{{{', '.join(a + b)}}}" for a, b in zip(corners, corners[1:])]
    return f"            {{{', '.join(legs)}, {arrows}, speed = 300, distance = 40}},\n"


def falls(shot):
    """The balls that it has to pot, as records have them."""
    return "{%s}" % ", ".join(f"[{ball}] = {pocket}" for ball, pocket in sorted(re.findall(r"(\d+)>(\d)", shot)))


def rewritten(record, wish, shots):
    balls = re.findall(r"^ball (\d+) +(\S+) +(\S+)", wish, re.M)
    hits = [shot["hit"] for shot in shots]  # force, aim, spin
    lists = {"map": [f"[{ball}] = {{{x}, {y}}}" for ball, x, y in balls],
             "potStack": [falls(shot) for shot in re.split(r"^shot ", wish, flags=re.M)[1:]],
             "rotationStack": [f"{{{h[1]}, {h[2]}}}" for h in hits], "powerStack": [h[0] for h in hits],
             "spinStack": [f"{{{h[3]}, {h[4]}}}" for h in hits],
             "guideLight": ["{rotationRange = %s, powerRange = %s}" % shot["room"] for shot in shots],
             "cueballStopStack": [f"{{{', '.join(shot['rest'])}}}" for shot in shots]}
    if "kscore" in record:  # there the rings lie around ball 2
        lists["cueballStopStack"] = [f"{{{x}, {y}}}" for ball, x, y in balls if ball == "2"]
    for name, values in lists.items():
        record = record.replace(field(record, name), f"{name} = {{{', '.join(values)}}}")
    arrows = "".join(map(way, shots[0]["ways"], ARROWS))
    return re.sub(r"(bezier = \{\n).*?(        \},\n)", lambda m: m[1] + arrows + m[2], record, flags=re.S)


def main(words):
    wishes = dict(re.findall(r"^# (\d{8}) .*?\n(.*?)(?:\n\n|\Z)", (DATA / "master.wishes").read_text(), re.M | re.S))
    file = DATA / "map.records"
    text = file.read_text()
    records = {id: re.search(rf'    \["{id}"\] = \{{\n.*?\n    \}},\n', text, re.S)[0] for id in wishes}
    named = [word for word in words if word != "--anew"] or list(wishes)

    def solved(id):
        try:
            return solve(wishes[id] if "--anew" in words else with_strokes(wishes[id], strokes(records[id])))
        except ValueError as problem:
            return str(problem)

    subprocess.run([ROOT / "tools/build", "dev", "tools_solver"], check=True, stdout=subprocess.DEVNULL)
    failed = 0
    with ThreadPoolExecutor(3) as pool:
        for id, shots in zip(named, pool.map(solved, named)):
            if isinstance(shots, str):
                failed += 1
                print(id, "has no solution:", shots, sep="\n", file=sys.stderr)
            elif "--anew" in words or not all(shot["known"] for shot in shots):
                text = text.replace(records[id], rewritten(records[id], wishes[id], shots))
                print(id, "has new strokes")
    file.write_text(text)
    return failed > 0


if __name__ == "__main__":
    if "--help" in sys.argv:
        sys.exit(print(__doc__))
    sys.exit(main(sys.argv[1:]))
