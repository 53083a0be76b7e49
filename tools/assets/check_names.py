#!/usr/bin/python3
"""Finds what the code asks the assets for and they lack: a missing widget would be a dead button, a missing clip a
screen that never opens.

  check_names.py COMPILER PACKAGE

Names are known by their form, wherever a string of the code holds one. One that ends in "_", or that something is added
to, with + or `numbered(`, is the beginning of names put together while the game runs: some name must begin so. What is
added isn't looked at."""
import pathlib
import re
import sys

import art
import package

WIDGET = r"(?:btn|ckb|swh|txt|fnt|spi|s9|cont|nod|area|scr|ver|hor|lpl|slide|cut|sbar|nbar)_\w+"
LAYOUT = r"(?:scene|pop|layer|unit|slt|act|ani|node)_\w+"
EVENT = re.compile(r"_ev(?:Tapped|On|Off)$")
STRING = re.compile(r'"((?:[^"\\\n]|\\.)*)"')
FORMS = [  # what a string looks like, and what must then be there
    (re.compile(rf"^(?:{WIDGET}|{LAYOUT})$"), "widget, clip or layout"),
    (re.compile(r"^\w+\.ogg$"), "sound"),
    (re.compile(r"^[a-z]\w*\.png$"), "picture"),
]
KEY = re.compile(r"\$\{(\w+)\}")
# An eight-digit string names a record, but for the marks of guides (17), titles (19), services with a price (116), sales of
# packs (152), and two that come from elsewhere.
RECORD = re.compile(r"^(?!17|19|116|152|16108001|10029100)\d{8}$")
# Screens and dialogs are opened by keys that some modules.cpp has entered.
OPENED = re.compile(r'\b(?:openDialog|closeDialog|hasDialog|leaveFor|leaveThroughLoading|moudle)\(\s*"(\w+)"')
ENTERED = re.compile(r'list\.add<[\w:]+>\("(\w+)"\)')
# What the game reports is looked up in this table, and dropped when it isn't there.
REPORTED = re.compile(r'\blogEvent\(\s*"(\w+)"( \+)?')
EVENTS = "data/launcher/game_analysis.table"


def known(compiler, out):
    made = package.make(compiler, out)
    if made is None:
        sys.exit(1)
    texts = (pathlib.Path(out) / "data" / "strings.scr").read_text()
    layouts = [file.stem for file in pathlib.Path(out).rglob("*.layd")]
    return {
        "widget, clip or layout": set(made["names"]) | set(layouts),
        "sound": {file.name for file in pathlib.Path(out).rglob("*.ogg")},
        "picture": {name + ".png" for name in re.findall(r'^\["(\w+)"\]', made["pictures"], re.M)},
        "record": {file.stem[-8:] for file in (pathlib.Path(out) / "data").rglob("*_????????.scr")},
        "text": set(re.findall(r'(\w+)"?\]? ?= ?"', texts)),
    }


def asked(line):
    """What a line of code asks for: (name, kind, whether it only begins so)."""
    code = line.split("//")[0]
    for found in STRING.finditer(code):
        string = found.group(1)
        more = code.startswith(" +", found.end()) or code.endswith("numbered(", 0, found.start())
        for form, kind in FORMS:
            if form.match(string) and not code.endswith("+ ", 0, found.start()):
                yield EVENT.sub("", string), kind, more or string.endswith("_")
        for key in KEY.findall(string):
            yield key, "text", key.endswith("_")
        if RECORD.match(string):
            yield string, "record", False


def check_keys(files):
    """Finds screens and dialogs that nobody has entered."""
    code = {file: "".join(line.split("//")[0] + "\n" for line in file.read_text().splitlines()) for file in files}
    entered = {key for text in code.values() for key in ENTERED.findall(text)}
    faults = [f"{file.relative_to(art.ROOT)}: no module enters {key}" for file, text in code.items()
              for key in OPENED.findall(text) if key not in entered]
    print("\n".join(faults), end="\n" if faults else "")
    return len(faults)


def check_events(files):
    """Finds events that nobody would hear of."""
    events = re.findall(r"^ +(\w+) = \{", (art.ROOT / "assets" / EVENTS).read_text(), re.M)
    faults = [f"{file.relative_to(art.ROOT)}: {EVENTS} has no {key}" for file in files
              for key, more in REPORTED.findall(file.read_text())
              if not any(one.startswith(key) if more else one == key for one in events)]
    print("\n".join(faults), end="\n" if faults else "")
    return len(faults)


def check_own(files, out):
    """Finds widgets that a class asks its own layout for, and that are in another one."""
    layouts = {file.stem: file.read_text() for file in pathlib.Path(out).rglob("*.layd") if "@" not in file.name}
    own = {}

    def names(key):
        if key not in own:
            own[key] = set(re.findall(r'Name="(\w+)"', layouts[key]))
            for other in set(re.findall(r"(\w+)\.layd", layouts[key])) & set(layouts) - {key}:
                own[key] = own[key] | names(other)
        return own[key]

    faults = 0
    for file in files:
        if file.suffix != ".cpp":
            continue
        code = around = file.read_text()
        for _ in range(2):  # its header, and the base class's files
            beside = {art.ROOT / header for header in re.findall(r'#include "(game/[\w/]+)\.h"', around)}
            around = code + "".join(pathlib.Path(f"{one}{suffix}").read_text() for one in sorted(beside)
                                    for suffix in (".h", ".cpp")
                                    if one.parent == file.parent and pathlib.Path(f"{one}{suffix}").exists())
        keys = {key for begun, more in re.findall(rf'"({LAYOUT}|unit_)"\)?( \+)?', around)
                for key in layouts if key == begun or more and key.startswith(begun)}
        there = {name for key in keys for name in names(key)}
        for name in re.findall(rf'(?<!\.)\bget(?:<[\w:]+>)?\("({WIDGET})"( \+)?', code) if there else []:
            if name[0] in there or name[1] and any(one.startswith(name[0]) for one in there):
                continue
            print(f"{file.relative_to(art.ROOT)}: its layouts have no {name[0]}")
            faults += 1
    return faults


def main(compiler, out):
    there = known(compiler, out)
    files = [file for folder in ("app", "game") for file in sorted((art.ROOT / folder).rglob("*"))
             if file.suffix in (".cpp", ".h")]
    faults = check_keys(files) + check_events(files) + check_own(files, out)
    for file in files:
        for number, line in enumerate(file.read_text().splitlines(), 1):
            for name, kind, begins in asked(line):
                if name in there[kind] or begins and any(one.startswith(name) for all in there.values() for one in all):
                    continue
                print(f"{file.relative_to(art.ROOT)}:{number}: the assets have no {kind} {name}")
                faults += 1
    return faults > 0


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
