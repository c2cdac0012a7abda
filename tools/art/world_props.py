#!/usr/bin/env python3
"""Draws what grows on the tiles of the world map: world/thing1 and so on, see-through pictures.

src/tables/terrain.h tells which number is which. A picture stands on its tile's diamond, the lower half of it.
"""
import math
import random
from functools import partial

from city_paths import moved, tidy
from city_props import boat, stack
from city_solids import Model
from city_walls import COS, SIN
from draw import RES, disc

SNOW = "#ffffff", "#edf4f9", "#b9cfe2"
STONE = "#eadcc4", "#c4b094", "#8a7664"
PINE = "#8cc07c", "#4f8c56", "#28553a"


class Thing(Model):
    """Its origin is the middle of the tile, whose lower corner is the middle of the picture's lower edge."""

    def save(self, number):
        for shade in self.shades:
            tidy(shade, self.see)
        left, top, right, _ = self.box
        side = math.ceil(max(-left, right)) + 4
        self.box = [-side, top - 4, side - 1, 63]
        (RES / f"world/thing{number}.svg").write_text(self.svg(0))


def places(count, seed, apart):
    """Spots on the tile that keep their distance, those at the back first; the diamond's corners stay free."""
    pick, found = random.Random(seed), []
    for _ in range(6000):
        x, y = pick.uniform(-92, 92), pick.uniform(-54, 54)
        if abs(x) / 116 + abs(y) / 57 < 1 and all(math.hypot(x - u, (y - v) * 1.7) > apart for u, v in found):
            found.append((x, y))
        if len(found) == count:
            break
    return sorted(found, key=lambda spot: spot[1])


def ground(x, y):
    """A place of the screen, from the tile's middle, as the solids count it."""
    return (y / SIN + x / COS) / 2, (y / SIN - x / COS) / 2


def snowy(m, x, y, size):
    """A pine whose boughs bear snow."""
    m.pine(x, y, size, ("#a9cbbb", "#6a9d8c", "#335f56"))
    sx, sy = m.at(x, y)
    k = size / 60
    s = lambda d: moved(d, sx, sy, k)
    m.form(s("M0 -70Q8 -52 16 -42L9 -45L4 -40L-1 -46L-6 -40L-10 -45L-16 -42Q-7 -54 0 -70Z"), SNOW, "round", 1, False)
    m.line(s("M-20 -23L-13 -26M12 -25L19 -23M-18 -10L-11 -8M9 -8L17 -10"), "#f4fafe", 4 * k)


WOODS = {  # what grows in it: kinds with their looks
    1: [("tree", "leaf"), ("tree", "moss"), ("tree", "green"), ("tree", "leaf")],
    5: [("tree", "moss"), ("pine", "moss"), ("tree", "leaf"), ("pine", PINE)],
    9: [("pine", PINE), ("pine", "moss"), ("pine", PINE)],
    13: [("snow", "")],
}


def wood(m, first, variant):
    pick = random.Random(variant + first * 10)
    for x, y in places(15, variant + first * 50, 31):
        kind, look = pick.choice(WOODS[first])
        size = pick.uniform(44, 62)
        if kind == "snow":
            snowy(m, *ground(x, y), size)
        else:
            getattr(m, kind)(*ground(x, y), size, look)


def boulder(m, x, y, size, tone="rubble", cap=None):
    sx, sy = m.at(*ground(x, y))
    k = size / 40
    s = lambda points: "M" + "L".join(f"{sx + px * k:.1f} {sy + py * k:.1f}" for px, py in points) + "Z"
    m.shades.append(s([(-18, 2), (4, 9), (36, 3), (20, -5)]))
    m.form(s([(-20, 0), (-16, -16), (-6, -28), (6, -30), (4, -10), (2, 4), (-10, 4)]), tone, "left")
    m.form(s([(2, 4), (4, -10), (6, -30), (16, -20), (21, -4), (14, 3)]), tone, "right")
    m.form(s([(-6, -28), (6, -30), (16, -20), (4, -10), (-8, -14)]), cap or tone, "top", 1.2)


def peak(m, x, y, high, wide, seed, snow=0.0):
    """A mountain with a lit and a dark slope; `snow` is how far down it reaches."""
    sx, sy = m.at(*ground(x, y))
    pick = random.Random(seed)
    sway = lambda k: pick.uniform(-k, k)
    at = lambda u, v: (sx + u * wide, sy - v * high)
    path = lambda *points: "M" + "L".join(f"{px:.1f} {py:.1f}" for px, py in points) + "Z"
    top = at(sway(0.05), 1)
    left = [at(u + sway(0.05), v + sway(0.05)) for u, v in ((-0.14, 0.8), (-0.3, 0.62), (-0.44, 0.4), (-0.74, 0.2))]
    right = [at(u + sway(0.05), v + sway(0.05)) for u, v in ((0.16, 0.78), (0.36, 0.56), (0.5, 0.34), (0.78, 0.16))]
    ridge = [at(u + sway(0.07), v) for u, v in ((0.08, 0.76), (-0.04, 0.54), (0.14, 0.3), (0.06, 0.1), (0.12, -0.14))]
    m.shades.append(path(at(-0.9, 0), at(0.1, -0.18), at(1.5, 0.04), at(0.6, 0.2)))
    m.form(path(top, *left, at(-1, 0), at(-0.5, -0.1), *ridge[::-1]), STONE, "left", 2)
    m.form(path(top, *right, at(1, 0), at(0.5, -0.1), *ridge[::-1]), STONE, "right", 2)
    for a, b, c in ((left[1], (-0.26, 0.34), (-0.34, 0.06)), (left[3], (-0.6, 0.1), (-0.64, -0.02))):
        b, c = at(*b), at(*c)
        m.form(path(a, b, c, (b[0] - wide * 0.12, b[1] + high * 0.05)), ("#a58f76",) * 3, "plain", 0, False)
    for a, b in ((ridge[1], (0.34, 0.3)), (ridge[2], (0.56, 0.06))):
        b = at(*b)
        m.form(path(a, b, (b[0] - wide * 0.1, b[1] + high * 0.14)), ("#b5a088",) * 3, "plain", 0, False)
    if snow:
        low = 1 - snow
        m.form(
            path(top, left[0], left[1], at(-0.2, low - 0.04), at(-0.13, low + 0.1), at(-0.03, low - 0.08), ridge[0]),
            SNOW,
            "left",
            1.2,
            False,
        )
        m.form(
            path(top, right[0], at(0.26, low + 0.05), at(0.2, low + 0.12), at(0.12, low - 0.02), ridge[0]),
            ("#dfeaf4", "#b9cfe2", "#8fb0cc"),
            "right",
            1.2,
            False,
        )


def flowers(m, x, y, color):
    sx, sy = m.at(*ground(x, y))
    for dx, dy in ((0, 0), (11, 4), (-9, 5), (3, 10), (-3, -8)):
        m.line(f"M{sx + dx:.1f} {sy + dy:.1f}v6", "#5e9b3a", 1.8)
        m.form(
            f"M{sx + dx - 3.4:.1f} {sy + dy:.1f}a3.4 3.4 0 1 1 6.8 0a3.4 3.4 0 1 1-6.8 0Z",
            (color, color, color),
            "plain",
            1,
            False,
        )


def tuft(m, x, y, color="#6d9c36", size=1.0):
    sx, sy = m.at(*ground(x, y))
    d = "".join(
        f"M{sx + dx * size:.1f} {sy:.1f}q{lean * size:.1f} {-9 * size:.1f} {lean * 1.6 * size:.1f} {-16 * size:.1f}"
        for dx, lean in ((-7, -3), (0, 0.5), (7, 3))
    )
    m.line(d, color, 2.8)


def heather(m, x, y, size):
    m.bush(*ground(x, y), size, "moss")
    sx, sy = m.at(*ground(x, y))
    k = size / 22
    for dx, dy in ((-8, -6), (-3, -11), (3, -10), (8, -5), (0, -4), (-4, -2)):
        m.form(disc(sx + dx * k, sy + dy * k, 2.6 * k), ("#d9b3da", "#c08cc8", "#8d5c98"), "plain", 0, False)


def standing_stone(m, x, y, high, lean=0):
    sx, sy = m.at(*ground(x, y))
    w = high * 0.2
    s = lambda points: "M" + "L".join(f"{sx + px:.1f} {sy + py:.1f}" for px, py in points) + "Z"
    m.shades.append(s([(-w, 2), (w, 5), (w + high * 0.6, -2), (w + high * 0.3, -7)]))
    m.form(s([(-w, 0), (-w * 0.8 + lean, -high), (w * 0.2 + lean, -high * 1.08), (w * 0.3, 3)]), "rubble", "left")
    m.form(s([(w * 0.3, 3), (w * 0.2 + lean, -high * 1.08), (w + lean, -high * 0.9), (w * 1.1, -1)]), "rubble", "right")


SMALL = [
    # on green land
    lambda m: [m.bush(*ground(x, y), s) for x, y, s in ((-40, -8, 24), (-16, 4, 28), (34, 14, 22))],
    lambda m: [flowers(m, x, y, c) for x, y, c in ((-34, -4, "#fff6d8"), (22, 12, "#f2b8c0"), (40, -14, "#fff6d8"))],
    lambda m: [boulder(m, x, y, s) for x, y, s in ((-20, -6, 24), (10, 8, 34))] + [tuft(m, 34, 14)],
    lambda m: [m.tree(*ground(-6, -8), 56), m.tree(*ground(24, 8), 46, "moss"), m.bush(*ground(-30, 12), 20)],
    lambda m: [flowers(m, x, y, c) for x, y, c in ((-20, 8, "#ffe07a"), (36, -6, "#c8b4f0"))] + [tuft(m, 4, 16)],
    lambda m: [m.tree(*ground(-24, -6), 52, "moss"), m.bush(*ground(20, 10), 24)],
    lambda m: [tuft(m, x, y) for x, y in ((-44, 0), (-6, 14), (30, -6), (50, 10))],
    lambda m: [m.pine(*ground(-16, -4), 60), m.pine(*ground(20, 10), 48, "leaf"), m.pine(*ground(2, -20), 50, "leaf")],
    # on dry land
    lambda m: [tuft(m, x, y, "#a8863c", 1.1) for x, y in ((-40, -6), (0, 10), (40, 0))],
    lambda m: [boulder(m, x, y, s, "earth") for x, y, s in ((-16, -4, 30), (22, 10, 24))],
    lambda m: [m.tree(*ground(-6, 0), 58, "straw"), m.bush(*ground(26, 12), 20, "straw")],
    lambda m: [m.bush(*ground(x, y), 24, "straw") for x, y in ((-30, 0), (14, 12))],
    lambda m: [boulder(m, 0, 2, 44, "earth")] + [tuft(m, 36, 12, "#a8863c")],
    lambda m: [flowers(m, -12, 0, "#ffb070"), tuft(m, 24, 10, "#a8863c")],
    lambda m: [m.tree(*ground(-20, -4), 54, "orange"), m.bush(*ground(24, 12), 22, "straw")],
    lambda m: [tuft(m, x, y, "#b9954a", 1.3) for x, y in ((-24, 8), (20, -4))],
    # on moors
    lambda m: [heather(m, x, y, s) for x, y, s in ((-38, -6, 24), (-12, 8, 28), (30, 0, 22))],
    lambda m: [standing_stone(m, x, y, h, k) for x, y, h, k in ((-26, -10, 46, 3), (14, -2, 58, -4), (-6, 16, 34, 2))],
    lambda m: [heather(m, x, y, s) for x, y, s in ((-20, 4, 30), (24, -8, 22))] + [tuft(m, 4, 18, "#72803f")],
    lambda m: [boulder(m, x, y, s) for x, y, s in ((-24, 0, 36), (14, 10, 26))] + [heather(m, 34, -4, 20)],
    lambda m: [m.pine(*ground(0, 0), 58, "moss"), heather(m, 26, 10, 22), heather(m, -24, 10, 18)],
    lambda m: [tuft(m, x, y, "#72803f", 1.2) for x, y in ((-40, -4), (-8, 12), (28, -8))],
    lambda m: [m.bush(*ground(-20, 0), 26, "moss"), heather(m, 8, 12, 24), tuft(m, 38, 2, "#72803f")],
    lambda m: [boulder(m, 4, 4, 46)] + [tuft(m, -28, 12, "#72803f")],
    # on snow
    lambda m: [snowy(m, *ground(-14, -6), 60), snowy(m, *ground(18, 8), 48)],
    lambda m: [boulder(m, x, y, s, "rubble", SNOW) for x, y, s in ((-20, -4, 34), (16, 10, 26))],
    lambda m: [m.bush(*ground(x, y), s, SNOW) for x, y, s in ((-24, -4, 22), (12, 10, 28))],
    lambda m: [snowy(m, *ground(0, 4), 56)],
    lambda m: [tuft(m, x, y, "#9db4bc", 1.1) for x, y in ((-30, 2), (10, -8), (34, 12))],
    lambda m: [boulder(m, 0, 4, 48, "rubble", SNOW)],
    lambda m: [snowy(m, *ground(-22, -8), 50), snowy(m, *ground(2, 2), 62), snowy(m, *ground(30, 10), 46)],
    lambda m: [m.bush(*ground(0, 6), 30, SNOW), tuft(m, 30, 14, "#9db4bc")],
]


def rocks(m, variant):
    pick = random.Random(variant + 70)
    for i, (x, y) in enumerate(places(6, variant + 300, 50)):
        if i % 3 == variant % 3:
            m.pine(*ground(x, y), pick.uniform(42, 56), PINE)
        else:
            boulder(m, x, y, pick.uniform(22, 46))


def hills(m, variant):
    side = 1 if variant % 2 else -1
    peak(m, side * 24, -12, 72 + variant * 8, 66, variant)
    peak(m, side * -38, 8, 46 + variant * 4, 44, variant + 9)
    boulder(m, side * 20, 32, 32), boulder(m, side * -10, 36, 22)


def mountains(m, variant):
    side = 1 if variant % 2 else -1
    peak(m, side * -34, -14, 112 + variant * 9, 66, variant + 20, 0.4)
    peak(m, side * 26, 8, 150 - variant * 13, 74, variant + 30, 0.42)
    peak(m, side * -40, 28, 52 + variant * 5, 42, variant + 40)


def afloat(draw, *look):
    def thing(m):
        with m.inside():
            draw(m, *look)

    return thing


def main():
    woods = [partial(wood, first=first, variant=variant) for first in WOODS for variant in range(4)]
    heights = [partial(kind, variant=variant) for kind in (hills, mountains, rocks) for variant in range(4)]
    boats = [afloat(boat, "crimson"), afloat(boat, "royal"), afloat(stack)]
    for number, draw in enumerate(woods + heights + SMALL + boats, 1):
        thing = Thing()
        draw(thing)
        thing.save(number)


if __name__ == "__main__":
    main()
