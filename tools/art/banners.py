#!/usr/bin/env python3
"""Writes res/banner: the flags that alliances choose from."""
import arms
import signs
import things
from draw import Picture, box, disc, poly, star

CLOTH = "M13 13H67V76L40 95 13 76Z"
HALF = "M40 13H67V76L40 95Z"
PARTS = {"half": HALF, "chief": "M13 13H67V34H13Z", "pale": "M29 13H51V87.5L40 95 29 87.5Z",
         "bend": "M13 13H33L67 56V76L62 79.5 13 30Z", "point": "M13 76V52L40 30 67 52V76L40 95Z",
         "edge": "M13 13H22V82.3L13 76ZM67 13H58V82.3L67 76Z", "bar": "M13 38H67V62H13Z"}


def star_sign(p):
    p.form(star(32, 34, 27), "gold", 1.8, 1.6)


def suns(p):
    p.form(star(32, 32, 29, .62, 12), "gold", 1.6, 1.4)
    p.form(disc(32, 32, 13), "orange", 1.4, 1)


# cloth, a part of it in another colour, its sign
BANNERS = [("crimson", "half", "gold", arms.swords), ("blue", "edge", "white", signs.crown),
           ("green", "point", "cream", arms.tree), ("purple", "chief", "gold", arms.dragon),
           ("navy", "bar", "crimson", star_sign), ("orange", "pale", "cream", arms.castle),
           ("white", "half", "crimson", arms.wolf), ("teal", "edge", "gold", arms.ship),
           ("black", "bend", "crimson", arms.skull), ("sky", "point", "white", arms.tower),
           ("gold", "bar", "crimson", things.horn), ("leaf", "pale", "gold", things.wheat),
           ("rose", "chief", "white", signs.rose), ("blue", "half", "sky", suns),
           ("walnut", "edge", "orange", arms.horse)]


def banner(cloth, part, color, sign):
    p = Picture(96, 120, 80)
    p.cord("M7 9H73", "wood", 4)
    for x in (6, 74):
        p.form(disc(x, 9, 4.5), "gold", 1.4, 1)
    p.form(CLOTH, cloth, 1.8, 1.8)
    p.form(PARTS[part], color, 0, 0, solid=False)
    p.line(CLOTH, width=1.8)
    p.line("M16.5 16H63.5V74.2L40 90.6 16.5 74.2Z", "gold", 1.6)
    for x in (20, 40, 60):
        p.form(box(x - 3, 6, 6, 10, 2), "gold", 1.2, .8)
    p.flat(poly((13, 13), (67, 13), (67, 19), (13, 19)), "#3a2414", .22)
    with p.at(8, 16, .62):
        sign(p)
    return p


def main():
    for number, parts in enumerate(BANNERS, 1):
        banner(*parts).save(f"banner/{number}")


if __name__ == "__main__":
    main()
