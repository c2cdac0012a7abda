#!/usr/bin/python3
"""Shows the city as the game does: city_view.py OUT.png [--level 15] [--at X,Y] [--zoom .8] (Debian's python3-pil).

Without --at the whole map, else the window of 640 x 960 with that point of the map in its middle.
"""
import argparse
import io
import re
import subprocess
import xml.etree.ElementTree as tree

from PIL import Image

from draw import RES

WIDTH, HEIGHT, MARGIN = 4608, 4394, 200
# what stands on the outer plots
PLOTS = {
    20: 415000,
    21: 415000,
    22: 413000,
    23: 410000,
    24: 415000,
    25: 413000,
    26: 411000,
    27: 410000,
    28: 415000,
    29: 414000,
    30: 413000,
    31: 410000,
    32: 411000,
    33: 414000,
    34: 412000,
    35: 415000,
    36: 412000,
    37: 414000,
    38: 411000,
    39: 413000,
    40: 415000,
    41: 410000,
    42: 413000,
    43: 415000,
    44: 412000,
    45: 414000,
    46: 415000,
    47: 412000,
    48: 410000,
    49: 413000,
    50: 415000,
    51: 411000,
    52: 412000,
    53: 415000,
    54: 414000,
}
drawn = {}


def table(name):
    head, *rows = (line.split("\t") for line in (RES / f"config/{name}.tsv").read_text().splitlines())
    return [dict(zip(head, row)) for row in rows]


def picture(name, size):
    """A picture as the code names it."""
    if (name, size) not in drawn:
        file = RES / name
        if not file.exists():
            file = io.BytesIO(
                subprocess.run(
                    ["rsvg-convert", "--unlimited", file.with_suffix(".svg")], capture_output=True, check=True
                ).stdout
            )
        image = Image.open(file).convert("RGBA")
        drawn[name, size] = image if size in (None, image.size) else image.resize(size)
    return drawn[name, size]


class View:
    """A part of the map, from its point x, y at the lower left."""

    def __init__(self, x, y, width, height):
        self.x, self.y = round(x), round(y)
        self.image = Image.new("RGBA", (round(width), round(height)), "#5aa9e0")

    def show(self, name, x, y, size=None, corner=False):
        image = picture(name, size and tuple(max(1, round(side)) for side in size))
        left, top = x - self.x, self.image.height - (y - self.y)
        left, top = (left, top - image.height) if corner else (left - image.width / 2, top - image.height / 2)
        left, top = round(left), round(top)
        if -image.width < left < self.image.width and -image.height < top < self.image.height:
            self.image.alpha_composite(image, (max(0, left), max(0, top)), (max(0, -left), max(0, -top)))

    def layout(self, name, x, y, stage=1, change=lambda picture, name: picture):
        root = tree.parse(RES / f"{name}.xml").getroot()
        stage = min(stage, sum(node.get("name", "").startswith("stage_") for node in root.iter()) or 1)

        def walk(element, x, y):
            called = element.get("name", "")
            if called.startswith("stage_"):
                if called != f"stage_{stage}":
                    return
            elif element.get("visible") == "no":
                return
            x, y = x + float(element.get("x", 0)), y + float(element.get("y", 0))
            if element.tag == "Image" and element.get("picture") and not element.get("bottom"):
                scale, size = float(element.get("scale", 1)), element.get("size")
                size = size and [float(side) * scale for side in size.split()]
                self.show(change(element.get("picture"), called), x, y, size)
            for child in element:
                if child.tag in ("Node", "Image"):
                    walk(child, x, y)

        walk(root, x, y)


def ground(view):
    for k in range(1, 6):
        view.show(f"city/bgmap/center_{k}.jpg", (k - 1) * 921.6, 3272, (922, 922), True)
    for quarter, x, y in ((1, 0, 0), (2, 2048, 0), (4, 0, 2048), (3, 2048, 2048)):
        for k in range(4):
            kind = "png" if quarter > 2 and k > 1 else "jpg"
            view.show(
                f"city/bgmap/map_{quarter}_{k + 1}.{kind}", x + k % 2 * 1024, y + k // 2 * 1024 + MARGIN, None, True
            )
    for k in range(1, 9):
        view.show(f"city/bgmap/right_{k}.{'png' if k == 8 else 'jpg'}", 4096, (k - 1) * 512 + MARGIN, None, True)
    if (RES / "city/waterfall1.xml").exists():
        view.layout("city/waterfall1", 0, MARGIN)


def stage_of(level, castle=False):
    return 1 + (level >= 10) + (level >= 20) + (castle and level >= 30)


def city(view, level):
    if (RES / "city/bgmap").exists():
        ground(view)
    pits = {int(row["location"]): row for row in table("pitConfig")}
    places = []
    locked = {
        int(site)
        for row in table("tempUnlockPosition")
        if int(row["lv"]) > level
        for site in row["location"].split(",")
    }
    for site, row in pits.items():
        x, y = map(int, row["coordinate"].split(","))
        code = int(row["buildingId"]) or PLOTS.get(site, 0)
        if site == 11 or x < 0:
            continue
        y += MARGIN
        if site not in (2, 4, 19, 56):
            places.append((-20000 - y, "sprite", f"ui/Base{1 if site < 20 else 2}.png", x, y))
        z = int(row["zorder"])
        if site in (55, 56, 58):
            places.append((z, "sprite", f"city/{ {55: 'blackstore', 56: 'workshop', 58: 'diaox'}[site] }.png", x, y))
        elif code == 431000 and not (RES / "city/building_431000.xml").exists():
            continue
        elif code and site not in locked and (site < 20 or site > 54 or site % 6 or level > 20):
            places.append((z, "layout", code, *((4150, 1080) if code == 432000 else (x, y))))
    for row in table("tempUnlockPosition"):
        x, y = map(int, row["coordinate"].split(","))
        if int(row["lv"]) > level and x > 1:
            places.append((0, "sprite", f"common/shu_{1 if row['code'] in ('9992', '9994') else 2}.png", x, y + MARGIN))
    if (RES / "city/building_flag.xml").exists():
        places.append((-1142, "layout", "flag", 345, 1600))
    for z, kind, what, x, y in sorted(places, key=lambda place: place[0]):
        if kind == "sprite":
            view.show(what, x, y)
        else:
            wall = 1 if level < 5 else 2 + (level >= 10) + (level >= 20) + (level >= 30)
            view.layout(
                f"city/building_{what}",
                x,
                y,
                stage_of(level, what == 400000),
                lambda picture, name: re.sub("wall_1/", f"wall_{wall}/", picture),
            )


def main():
    options = argparse.ArgumentParser(description=__doc__)
    options.add_argument("out")
    options.add_argument("--level", type=int, default=15)
    options.add_argument("--at")
    options.add_argument("--zoom", type=float, default=0.8)
    to = options.parse_args()
    if to.at:
        x, y = map(float, to.at.split(","))
        w, h = 640 / to.zoom, 960 / to.zoom
        view, size = View(min(max(0, x - w / 2), WIDTH - w), min(max(0, y - h / 2), HEIGHT - h), w, h), (640, 960)
    else:
        view, size = View(0, 0, WIDTH, HEIGHT - MARGIN), (1200, 1092)
    city(view, to.level)
    view.image.convert("RGB").resize(size, Image.LANCZOS).save(to.out, quality=82)


if __name__ == "__main__":
    main()
