#!/usr/bin/env python3
"""Draws what the watchtower looks out on, in peace and when troops come, and the heads of other screens of far places."""
from draw import INK, TONES, box, disc
from scenes import framed, landscape, motif


def battlements(p, top):
    """The parapet that one looks over, with a spyglass on it."""
    w, h = p.width, p.height
    stones = TONES["stone"]
    p.flat(box(0, top - 6, w, 16), INK, .18)
    tooth, gap = 84, 40
    x = -30
    while x < w:
        p.form(f"M{x} {top + 34}V{top}H{x + tooth}V{top + 34}Z", "stone", 3, 4, False)
        p.line(f"M{x + 14} {top + 14}h22m10 8h18", stones[2], 2.5, .6)
        x += tooth + gap
    p.form(f"M-8 {h + 8}V{top + 32}H{w + 8}V{h + 8}Z", "stone", 3, 4, False)
    for i in range(w // 46):
        p.line(f"M{10 + i * 46} {top + 46 + i * 13 % 22}h20", stones[2], 2.5, .6)


def spyglass(p, x, y):
    p.cord(f"M{x - 26} {y + 46}L{x} {y}L{x + 26} {y + 46}M{x} {y}V{y + 46}", "wood", 6)
    for a, b, wide in (-44, -8, 15), (-12, 30, 20), (26, 56, 27):
        p.cord(f"M{x + a} {y + 8 - a * .34:.1f}L{x + b} {y + 8 - b * .34:.1f}", "brass", wide)
    p.form(disc(x + 58, y - 12, 7, 13), "sky", 2, 0, False)


def outlook(name, height, mood, things):
    p = landscape(600, height, mood, things)
    battlements(p, height - 54)
    spyglass(p, 500, height - 102)
    motif(p, "banner:blue", 60, height - 42, 100)
    framed(p).save(f"world/{name}")


def main():
    outlook("outlook_calm", 280, "day",
            [("windmill", .34, .72, .3), ("house", .46, .74, .2), ("house:blue", .24, .76, .18)])
    outlook("outlook_war", 190, "war", [(what, .3 + i * .085, .7 + i % 2 * .03, size) for i, (what, size) in enumerate(
        (("spear:steel,crimson", .3), ("banner", .36), ("catapult", .28), ("banner", .36), ("spear:steel,crimson", .3)))])
    framed(landscape(640, 148, "dawn", [("paper_map", .11, .8, .64), ("pin", .23, .78, .5), ("pin:green", .31, .78, .4)])).save(
        "world/places")
    framed(landscape(600, 140, "day", [("lens", .1, .8, .64), ("wolf", .22, .82, .5), ("ruin", .34, .8, .5)])).save(
        "world/search")


if __name__ == "__main__":
    main()
