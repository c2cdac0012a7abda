#!/usr/bin/env python3
"""Draws what stands on the tiles of the world map: world/2, one see-through picture a tile.

src/tables/terrain.h tells which number is which. A picture stands on its tile's diamond, the lower half of it.
"""
import math
import random

from city_solids import Model, tones
from city_walls import COS, SIN
from draw import RES

ACROSS, SIZE, MARGIN, SPACING, SIDE = 7, 256, 4, 6, 2048
EDGES = (192, 224), (64, 224), (64, 160), (192, 160)  # middles of the tile's sides, as roads count them


class Sheet(Model):
    """All pictures in one drawing, so that they share their colours."""

    def tile(self, number):
        """From here on the middle of this tile is the origin."""
        i = number - 99
        self.corner = MARGIN + i % ACROSS * (SIZE + SPACING), MARGIN + i // ACROSS * (SIZE + SPACING)
        across, down = (self.corner[0] + 128) / COS, (self.corner[1] + 192) / SIN
        self.moved = (down + across) / 2, (down - across) / 2, 0

    def spot(self, x, y):
        return f"{self.corner[0] + x:g} {self.corner[1] + y:g}"

    def save(self, name):
        self.box = [0, 0, SIDE - 1, SIDE - 1]
        (RES / f"{name}.svg").write_text(self.svg(0))


def places(count, seed, apart):
    """Spots on the tile that keep their distance, those at the back first; the diamond's corners stay free."""
    pick, found = random.Random(seed), []
    for _ in range(4000):
        x, y = pick.uniform(-100, 100), pick.uniform(-46, 46)
        if abs(x) / 112 + abs(y) / 54 < 1 and all(math.hypot(x - u, (y - v) * 2) > apart for u, v in found):
            found.append((x, y))
        if len(found) == count:
            break
    return sorted(found, key=lambda spot: spot[1])


def ground(x, y):
    """A place of the screen, from the tile's middle, as the solids count it."""
    return (y / SIN + x / COS) / 2, (y / SIN - x / COS) / 2


def road(m, sides):
    ends = [EDGES[i] for i in range(4) if sides >> i & 1]
    middle = m.spot(128, 192)
    ways = []
    if len(ends) == 2:
        ways.append(f"M{m.spot(*ends[0])}Q{middle} {m.spot(*ends[1])}")
    else:
        ways += [f"M{m.spot(*end)}L{middle}" for end in ends]
    d = "".join(ways)
    for color, width, opacity in (("#6d9a3a", 50, 0.55), ("#b18a50", 42, 1), ("#e3c689", 37, 1), ("#eed8a4", 22, 0.8)):
        m.line(d, color, width, opacity)


def bridge(m, to_left):
    a, b = ((EDGES[3], EDGES[1]) if to_left else (EDGES[2], EDGES[0]))
    dx, dy = b[0] - a[0], b[1] - a[1]
    rail = (-dx, dy)
    k = 22 / math.hypot(*rail)
    side = rail[0] * k, rail[1] * k
    at = lambda t, s, up=0: m.spot(a[0] + dx * t + side[0] * s, a[1] + dy * t + side[1] * s - up)
    m.form(f"M{at(-.04, -1)}L{at(1.04, -1)}L{at(1.04, 1)}L{at(-.04, 1)}Z", "pine", "top")
    m.line("".join(f"M{at(t / 14, -1)}L{at(t / 14, 1)}" for t in range(15)), tones("pine")[2], 1.6, 0.8)
    for s in (-1, 1):
        m.cord("".join(f"M{at(t / 3, s)}L{at(t / 3, s, 16)}" for t in range(4)), "wood", 5)
        m.cord(f"M{at(0, s, 15)}L{at(1, s, 15)}", "oak", 5)


def wood(m, kind, looks, variant):
    pick = random.Random(variant)
    for x, y in places(9 if kind == "pine" else 8, variant + (50 if kind == "pine" else 0), 44):
        getattr(m, kind)(*ground(x, y), pick.uniform(58, 84), pick.choice(looks))


def boulder(m, x, y, size, tone="rubble", cap=None):
    sx, sy = m.at(*ground(x, y))
    k = size / 40
    s = lambda points: "M" + "L".join(f"{sx + px * k:.1f} {sy + py * k:.1f}" for px, py in points) + "Z"
    m.shades.append(s([(-18, 2), (4, 9), (36, 3), (20, -5)]))
    m.form(s([(-20, 0), (-16, -16), (-6, -28), (6, -30), (4, -10), (2, 4), (-10, 4)]), tone, "left")
    m.form(s([(2, 4), (4, -10), (6, -30), (16, -20), (21, -4), (14, 3)]), tone, "right")
    m.form(s([(-6, -28), (6, -30), (16, -20), (4, -10), (-8, -14)]), cap or tone, "top", 1.2)


def peak(m, x, y, high, wide, snow):
    """A mountain with a lit and a dark slope."""
    sx, sy = m.at(*ground(x, y))
    pick = random.Random(int(x * 7 + y + high))
    ridge = [(sx, sy - high)]
    for k in (0.3, 0.55, 0.8):
        ridge.append((sx + pick.uniform(-6, 16) * k * 2, sy - high * (1 - k)))
    ridge.append((sx + 10, sy + 12))
    left = [(sx - wide, sy), (sx - wide * 0.72, sy - high * 0.3), (sx - wide * 0.36, sy - high * 0.62)]
    right = [(sx + wide * 0.34, sy - high * 0.68), (sx + wide * 0.7, sy - high * 0.3), (sx + wide, sy)]
    path = lambda points: "M" + "L".join(f"{px:.1f} {py:.1f}" for px, py in points) + "Z"
    stone = ("#e8d9c0", "#bda88c", "#7d6a58")
    m.form(path(left + ridge), stone, "left", 2)
    m.form(path([ridge[0]] + right + ridge[:0:-1]), stone, "right", 2)
    if snow:
        m.form(path([left[2], ridge[0], ridge[1], (sx - 4, sy - high * 0.6), (sx - wide * 0.2, sy - high * 0.5)]), "white", "left", 1.2, False)
        m.form(path([ridge[0], right[0], (sx + wide * 0.24, sy - high * 0.52), ridge[1]]), ("#dfeaf4", "#b9cfe2", "#8fb0cc"), "right", 1.2, False)


def flowers(m, x, y, color):
    sx, sy = m.at(*ground(x, y))
    for dx, dy in ((0, 0), (11, 4), (-9, 5), (3, 10), (-3, -8)):
        m.line(f"M{sx + dx:.1f} {sy + dy:.1f}v6", "#5e9b3a", 1.8)
        m.form(f"M{sx + dx - 3.4:.1f} {sy + dy:.1f}a3.4 3.4 0 1 1 6.8 0a3.4 3.4 0 1 1-6.8 0Z", (color, color, color), "plain", 1, False)


def tuft(m, x, y, color="#6d9c36", size=1.0):
    sx, sy = m.at(*ground(x, y))
    d = "".join(f"M{sx + dx * size:.1f} {sy:.1f}q{lean * size:.1f} {-9 * size:.1f} {lean * 1.6 * size:.1f} {-16 * size:.1f}"
                for dx, lean in ((-7, -3), (0, 0.5), (7, 3)))
    m.line(d, color, 2.8)


GREEN = [
    lambda m: [m.bush(*ground(x, y), 26) for x, y in ((-40, -8), (-14, 2), (34, 14))],
    lambda m: [flowers(m, x, y, c) for x, y, c in ((-34, -4, "#fff6d8"), (22, 12, "#f2b8c0"))],
    lambda m: [boulder(m, x, y, s) for x, y, s in ((-20, -6, 26), (10, 8, 34))],
    lambda m: m.tree(*ground(10, 4), 74),
    lambda m: [flowers(m, x, y, c) for x, y, c in ((-20, 8, "#ffe07a"), (36, -6, "#c8b4f0"))] + [tuft(m, 4, 16)],
    lambda m: [m.tree(*ground(-24, -6), 58, "moss"), m.bush(*ground(20, 10), 24)],
    lambda m: [tuft(m, x, y) for x, y in ((-44, 0), (-6, 14), (30, -6), (50, 10))],
    lambda m: [m.pine(*ground(-16, -4), 66), m.pine(*ground(24, 10), 56, "leaf")],
]
DRY = [
    lambda m: [tuft(m, x, y, "#a8863c", 1.1) for x, y in ((-40, -6), (0, 10), (40, 0))],
    lambda m: [boulder(m, x, y, s, "earth") for x, y, s in ((-16, -4, 30), (22, 10, 24))],
    lambda m: m.tree(*ground(0, 4), 66, "straw"),
    lambda m: [m.bush(*ground(x, y), 24, "straw") for x, y in ((-30, 0), (14, 12))],
    lambda m: [boulder(m, 0, 2, 44, "earth")] + [tuft(m, 36, 12, "#a8863c")],
    lambda m: [flowers(m, -12, 0, "#ffb070"), tuft(m, 24, 10, "#a8863c")],
    lambda m: [m.tree(*ground(-20, -4), 54, "orange"), m.bush(*ground(24, 12), 22, "straw")],
    lambda m: [tuft(m, x, y, "#b9954a", 1.3) for x, y in ((-24, 8), (20, -4))],
]


def main():
    m = Sheet()
    for sides in range(1, 16):
        m.tile(98 + sides)
        road(m, sides)
    for number in (114, 115):
        m.tile(number)
        bridge(m, number == 115)
    for variant in range(4):
        m.tile(116 + variant)
        wood(m, "tree", ("leaf", "moss", "green"), variant)
        m.tile(120 + variant)
        wood(m, "pine", ("moss", "leaf"), variant)
        m.tile(124 + variant)
        side = 1 if variant % 2 else -1
        peak(m, side * 26, -10, 64 + variant * 5, 70, False)
        boulder(m, side * -52, 6, 52), boulder(m, side * 22, 30, 40)
        m.tile(128 + variant)
        peak(m, -34 + variant * 4, -8, 112 + variant * 9, 62, True)
        peak(m, 30 - variant * 3, 12, 82 + (variant * 17) % 30, 58, variant % 2 == 0)
    for i, draw in enumerate(GREEN + DRY):
        m.tile(132 + i)
        draw(m)
    m.save("world/2")


if __name__ == "__main__":
    main()
