#!/usr/bin/env python3
"""Writes the lucky wheel with its pointer, and the cards that are turned over: res/lucky."""
import math

from draw import TONES, Picture, box, disc, star


def point(turn, r):
    """Turns go clockwise from the top."""
    a = math.radians(turn - 90)
    return f"{280 + math.cos(a) * r:.1f} {280 + math.sin(a) * r:.1f}"


def wheel():
    """Twelve fields, the first at the top; the second, fifth, eighth and eleventh lead to the cards."""
    p = Picture(560, box=560, outline=0, margin=0)
    p.form(disc(280, 280, 276), "walnut", 3, 4)
    p.form(disc(280, 280, 260), "gold", 2.5, 3)
    for field in range(12):
        turn = field * 30
        tone = "crimson" if field % 3 == 1 else ("cream", "sky")[field % 2]
        d = f"M280 280L{point(turn - 15, 246)}A246 246 0 0 1 {point(turn + 15, 246)}Z"
        p.form(d, tone, 2.5, 0)
        p.flat(f"M280 280L{point(turn - 15, 246)}A246 246 0 0 1 {point(turn + 15, 246)}L{point(turn + 15, 226)}"
               f"A226 226 0 0 0 {point(turn - 15, 226)}Z", TONES[tone][2], .3)
        p.flat(f"M{point(turn - 15, 110)}A110 110 0 0 1 {point(turn + 15, 110)}L280 280Z", TONES[tone][2], .25)
    for stud in range(24):
        x, y = map(float, point(stud * 15 + 7.5, 268).split())
        p.form(disc(x, y, 5), "cream" if stud % 2 else "orange", 1.5, 1)
    p.save("lucky/wheel")


def pointer():
    """Lies over the wheel's upper edge and its hub."""
    p = Picture(96, 112, box=96, outline=3)
    p.form("M48 108 18 46Q12 6 48 4 84 6 78 46Z", "gold", 2.2, 2.6)
    p.form(disc(48, 38, 19), "crimson", 2, 2.2)
    p.glint("M38 32Q42 24 52 25 44 28 41 36Z")
    p.save("lucky/pointer")
    p = Picture(150, box=150, outline=3)
    p.form(disc(75, 75, 70), "gold", 2.4, 3)
    p.form(disc(75, 75, 58), "green", 2.2, 3)
    p.save("lucky/hub")


def cards():
    for name, tone, edge in ("back", "blue", "gold"), ("face", "cream", "walnut"):
        p = Picture(176, 200, box=176, outline=0, margin=0)
        p.form(box(3, 3, 170, 194, 16), edge, 2.5, 3)
        p.form(box(11, 11, 154, 178, 11), tone, 2.2, 2.5)
        if name == "back":
            p.line(box(20, 20, 136, 160, 8), "gold", 2.5)
            for x, y in (32, 32), (144, 32), (32, 168), (144, 168):
                p.form(disc(x, y, 6), "gold", 1.5, 1)
            p.form(disc(88, 100, 42), "navy", 2, 2)
            p.form(star(88, 100, 34, .45), "gold", 2, 2)
        p.save(f"lucky/card_{name}")


if __name__ == "__main__":
    wheel()
    pointer()
    cards()
