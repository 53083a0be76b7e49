"""Draws all that assets/art holds into the package, and tells the compiler where each picture lies."""
import json
import re
import shutil

from PIL import Image

import art
import ball
import motions
import sheets


def quoted(text):
    return json.dumps(text, ensure_ascii=False)


def entry(component, sheet=None, image=None):
    """The picture's row in the list that the compiler reads; lengths in design pixels."""
    row = [f"w={component.box[2]:g}", f"h={component.box[3]:g}"]
    row += [f'sheet="{sheet}"'] if sheet else [f'image="{image}"']
    if component.cut:
        row.append("cut={%s}" % ",".join(f"{part:g}" for part in component.cut))
    if component.size:
        x, y, width, height = component.box
        shadow = -x, -y, width + x - component.size[0], height + y - component.size[1]
        row.append("shadow={%s}" % ",".join(f"{part:g}" for part in shadow))
    return f"[{quoted(component.name)}]={{{','.join(row)}}},\n"


def language_suffix(language):
    """The base language of the package is Chinese; others are variants of its files."""
    return "" if language == "zh" else "@(en-US)"


def sheet_places():
    """Where the sheets lie in the package, by the names that data-sheet gives them; a second place is another name
    of the first."""
    text = (art.ART / "sheets.table").read_text()
    return {name: places.split() for name, places in re.findall(r'^\s*(\w+) = "([^"]+)"', text, re.M)}


class Drawing:
    """One run over all art. Whatever takes long is handed to the pool and waits in self.work, whose results are the
    rows of the compiler's list."""

    def __init__(self, package, pool):
        self.package, self.pool = package, pool
        self.library = art.Library()
        self.places = sheet_places()
        self.work = []

    def run(self):
        self.components()
        for file in sorted((art.ART / "scenes").glob("*.svg")):
            self.work.append(self.pool.submit(self.page, file))
        for film in motions.films(self.library):
            self.work.append(self.pool.submit(self.motion, film))
        return "{\n" + "".join([one.result() for one in self.work]) + "}\n"

    def components(self):
        wanted = [component for component in self.library.components if component.sheet or component.image]
        # A sheet with words in it is there once for each language, and so is all else that lies in it.
        languages = {one.sheet: one.languages for one in wanted if one.sheet and len(one.languages) > 1}
        by_sheet, skins = {}, {}
        for component in wanted:
            if component.sheet and component.sheet not in self.places:
                raise SystemExit(f"assets/art: {component.name} names the sheet {component.sheet}, "
                                 "which art/sheets.table has no place for")
            speaks = len(component.languages) > 1
            for language in languages.get(component.sheet, component.languages):
                zoom = component.zoom * (2 if component.wrap else 1)  # the skin looks up single pixels
                picture = self.pool.submit(art.drawn, self.library.source(component), zoom,
                                           language if speaks else "en")
                if component.sheet:
                    by_sheet.setdefault((component.sheet, language), []).append((component, picture))
                    continue
                if component.wrap:
                    picture = self.pool.submit(ball.skin, picture)
                    skins.setdefault(component.among, []).append(picture)
                name = component.image + (language_suffix(language) if speaks else "") + ".png"
                self.work.append(self.pool.submit(self.file, component, name, picture))
        for (sheet, language), parts in by_sheet.items():
            suffix = language_suffix(language) if sheet in languages else ""
            self.work.append(self.pool.submit(self.sheet, sheet, suffix, parts))
        for name, pictures in skins.items():
            if name:
                self.work.append(self.pool.submit(self.together, name, pictures))

    def file(self, component, name, picture):
        made = picture.result()
        shutil.copyfile(made if component.wrap else art.packed(made, art.ILLUSTRATION), self.package.path(name))
        # Code lays a skin round its ball; no layout shows it flat.
        return "" if component.wrap or "@" in name else entry(component, image=f"res://{component.image}.png")

    def together(self, name, pictures):
        ball.together([picture.result() for picture in pictures]).save(self.package.path(name + ".png"))
        return ""

    def sheet(self, name, suffix, parts):
        first, *others = self.places[name]
        sheets.write(self.package.path(first + suffix),
                     {component.name + ".png": sheets.Frame(picture.result(), *component.box[2:], not component.cut)
                      for component, picture in parts})
        for other in others:
            shutil.copyfile(self.package.path(first + suffix + ".plist"), self.package.path(other + suffix + ".plist"))
        return "" if suffix else "".join(entry(component, sheet=f"res://{first}.plist") for component, _ in parts)

    def page(self, file):
        """A picture as large as the screen, such as a room."""
        text = file.read_text()
        head = re.search(r"<svg[^>]*>", text).group(0)
        width, height = (float(re.search(rf'\b{side}="([\d.]+)"', head).group(1)) for side in ("width", "height"))
        zoom = float(re.search(r'data-zoom="([\d.]+)"', head).group(1))
        name = re.search(r'data-image="([^"]+)"', head).group(1)
        drawn = art.drawn(art.filled(text, self.library.blocks), zoom)
        image = Image.open(drawn)
        # The last row of a page without holes may end within a texel.
        if image.mode == "RGBA" and image.getextrema()[3][0] < 240:
            picture = self.package.path(name + ".png")
            shutil.copyfile(art.packed(drawn, art.ILLUSTRATION), picture)
        else:
            picture = self.package.path(name + ".jpg")
            shutil.copyfile(art.packed(drawn, ("-q", "90", "-sharp_yuv", "-noalpha")), picture)
        sheets.describe(self.package.path(name + ".plist"), picture.name,
                        {file.stem + ".png": ((0, 0), image.size, width, height)})
        return (f'[{quoted(file.stem)}]={{w={width:g},h={height:g},sheet="res://{name}.plist",'
                f'file="res://{name}{picture.suffix}"}},\n')

    def motion(self, film):
        strip = art.drawn(film.text, film.zoom)
        sheets.write(self.package.path(film.image), {name: sheets.Frame(strip, *film.box[2:], True, place)
                                                     for name, place in film.places().items()})
        return f'[{quoted(film.image.rsplit("/", 1)[-1])}]={{sheet="res://{film.image}.plist",rate={film.rate:g}}},\n'
