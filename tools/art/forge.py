#!/usr/bin/env python3
"""Draws what the smithy shows while a piece is made: res/forge."""
import math

import things
from draw import Picture, box, poly

HOT = ("#fff6c0", "#ffb340", "#e0501c")


def rays():
    """White, so that it takes on the colour of a quality."""
    p = Picture(480, box=480, outline=0, shadow=False, margin=0)
    p.defs.append('<radialGradient id="r"><stop offset=".1" stop-color="#fff" stop-opacity=".85"/>'
                  '<stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>')
    for i in range(14):
        wide = 6.5 if i % 2 else 4
        ends = [(240 + 240 * math.cos(math.radians(a)), 240 + 240 * math.sin(math.radians(a)))
                for a in (i * 360 / 14 - wide, i * 360 / 14 + wide)]
        p.raw(f'<path d="{poly((240, 240), *ends)}" fill="url(#r)" stroke="none"/>')
    p.raw('<circle cx="240" cy="240" r="150" fill="url(#r)" stroke="none"/>')
    p.save("forge/rays")


def single(name, width, draw, *args):
    p = Picture(width)
    draw(p, *args)
    p.save(f"forge/{name}")


def billet(p):
    p.form(box(4, 26, 56, 12, 4), HOT, 1.5, 2)
    p.glint(box(9, 28.5, 40, 2.5, 1), .8)


def main():
    single("anvil", 260, things.anvil)
    single("hammer", 170, things.hammer)
    single("billet", 130, billet)
    rays()


if __name__ == "__main__":
    main()
