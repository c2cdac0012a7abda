#!/usr/bin/python3
"""Paints what the land of the world map is made of (Debian's python3-numpy, python3-scipy and python3-pil).

world/ground holds eight pictures of ground, each of which goes on from edge to edge; world/strips what runs along
shores, cliffs, rivers and roads, seen from its left side to its right one. src/world/ground.cpp lays them.
"""
import io
import subprocess

import numpy as np
from PIL import Image
from scipy import ndimage

from draw import RES

WIDTH, HEIGHT = 1024, 512  # of a picture until it repeats
MORE_X, MORE_Y, GUARD, COLUMNS = 128, 64, 2, 2
LENGTH, ACROSS, GAP = 256, 64, 8  # of strips


def rgb(color):
    return np.array([int(color[i : i + 2], 16) for i in (1, 3, 5)], np.float32)


def step(value, width=1.0):
    return np.clip(value / width + 0.5, 0, 1)


def noise(size, seed, width=WIDTH, height=HEIGHT, flat=0.5):
    """Soft hills around 0, about `size` wide, that go on from each edge to the other; the land is seen at a slant."""
    rows, columns = max(round(height / size / flat), 1), max(round(width / size), 1)
    grid = np.random.default_rng(seed).uniform(-1, 1, (rows, columns)).astype(np.float32)
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    return ndimage.map_coordinates(grid, (y * rows / height, x * columns / width), order=3, mode="grid-wrap") * 1.25


def blend(colors, value, soft=0.09):
    result = np.broadcast_to(rgb(colors[0]), (*value.shape, 3)).copy()
    for i, color in enumerate(colors[1:], 1):
        result += (rgb(color) - result) * step(value - i / len(colors), soft)[..., None]
    return result


def over(pixels, content):
    """Draws on the picture; what crosses an edge comes in at the other."""
    shifted = "".join(
        f'<g transform="translate({x} {y})">{content}</g>' for x in (-WIDTH, 0, WIDTH) for y in (-HEIGHT, 0, HEIGHT)
    )
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}" stroke-linecap="round">{shifted}</svg>'
    png = subprocess.run(["rsvg-convert", "--unlimited"], input=svg.encode(), capture_output=True, check=True).stdout
    drawn = np.asarray(Image.open(io.BytesIO(png)).convert("RGBA"), np.float32)
    alpha = drawn[..., 3:] / 255
    return pixels * (1 - alpha) + drawn[..., :3] * alpha


def sow(count, seed, draw):
    pick = np.random.default_rng(seed)
    return "".join(
        draw(round(x), round(y), i) for i, (x, y) in enumerate(pick.uniform((0, 0), (WIDTH, HEIGHT), (count, 2)))
    )


def tufts(count, seed, color, size=1.0, opacity=0.8):
    s = lambda v: round(v * size, 1)
    blades = (
        lambda x, y, i: f"M{x - s(6)} {y}q0-{s(6)}-{s(3)}-{s(9)}M{x} {y}v-{s(11)}M{x + s(6)} {y}q0-{s(6)} {s(3)}-{s(9)}"
    )
    return f'<path d="{sow(count, seed, blades)}" fill="none" stroke="{color}" stroke-width="2.4" opacity="{opacity}"/>'


def dots(count, seed, colors, r=3.2):
    spot = lambda x, y, c, k: f'<circle cx="{x}" cy="{y}" r="{r * k:.1f}" fill="{c}"/>'
    return sow(
        count,
        seed,
        lambda x, y, i: "".join(
            spot(x + dx, y + dy, colors[i % len(colors)], k)
            for dx, dy, k in ((0, 0, 1), (12, 4, 0.9), (4, 9, 0.8), (-9, 6, 0.9))
        ),
    )


def pebbles(count, seed, light, dark):
    return sow(
        count,
        seed,
        lambda x, y, i: f'<ellipse cx="{x + 1}" cy="{y + 2}" rx="{4 + i % 4}" ry="{2.6 + i % 3}" fill="{dark}"'
        f' opacity=".55"/><ellipse cx="{x}" cy="{y}" rx="{3.6 + i % 4}" ry="{2.2 + i % 3}" fill="{light}"/>',
    )


def strokes(count, seed, color, width=2, opacity=0.7, long=1.0):
    wave = lambda x, y, i: f"M{x} {y}q{(8 + i % 5) * long:.0f}-{4 + i % 3} {(17 + i % 9) * long:.0f}-1"
    return (
        f'<path d="{sow(count, seed, wave)}" fill="none" stroke="{color}" stroke-width="{width}" opacity="{opacity}"/>'
    )


GROUNDS = [  # tones from dark to light, and what is strewn on them
    (
        ["#8cbd4d", "#98c855", "#a4d15e", "#b0d96a"],
        lambda: tufts(70, 1, "#6d9c36") + dots(5, 2, ["#fff6d8", "#ffe07a"], 2.6),
    ),
    (
        ["#9cab58", "#abb860", "#bac368", "#c8cc74"],
        lambda: tufts(90, 3, "#7f8d42")
        + dots(130, 4, ["#bd84c6", "#cf9fd4", "#ad72b8"], 4.4)
        + dots(30, 5, ["#e3bfe4"], 3),
    ),
    (
        ["#d3b066", "#ddbd72", "#e6c97e", "#edd48b"],
        lambda: tufts(80, 6, "#b08c42", 1.1) + pebbles(16, 7, "#f0dcae", "#a5824a"),
    ),
    (
        ["#dbe7f0", "#e6f0f6", "#f0f6fa", "#fbfdff"],
        lambda: strokes(46, 8, "#b9cfe0", 2.6, 0.7, 1.6) + pebbles(6, 9, "#c9d3da", "#8fa3b2"),
    ),
    (
        ["#6f9f41", "#7aaa47", "#86b64f", "#92c158"],
        lambda: tufts(130, 10, "#55822f", 1.1) + dots(16, 11, ["#c9a35a", "#e0b060"], 2.2),
    ),
    (
        ["#ac967c", "#b9a488", "#c6b295", "#d2bfa2"],
        lambda: pebbles(110, 12, "#dccbb0", "#7d6a58") + strokes(40, 13, "#8f7b66", 2, 0.6) + tufts(16, 14, "#8f9a55"),
    ),
    (
        ["#665143", "#725b4b", "#7e6654", "#8a715e"],
        lambda: pebbles(60, 15, "#9a8270", "#4a3830") + strokes(40, 16, "#54423a", 2.2, 0.6),
    ),
    (
        ["#5cbcd8", "#66c4dc", "#70cbe0", "#7bd2e5"],
        lambda: strokes(60, 17, "#c9f2f7", 2.2, 0.75, 1.3) + strokes(40, 18, "#48a8c8", 2.2, 0.5, 1.5),
    ),
]


def ground(i, tones, strewn):
    value = 0.5 + 0.26 * noise(340, 30 + i) + 0.2 * noise(130, 50 + i) + 0.08 * noise(40, 70 + i)
    pixels = over(blend(tones, np.clip(value, 0, 1)), strewn())
    grain = 1 + 0.014 * noise(17, 90 + i) + 0.014 * noise(7, 110 + i, flat=1.4)
    return pixels * grain[..., None]


def grounds():
    wide, high = WIDTH + MORE_X + 2 * GUARD, HEIGHT + MORE_Y + 2 * GUARD
    sheet = np.zeros((high * -(-len(GROUNDS) // COLUMNS), wide * COLUMNS, 3), np.float32)
    rows, columns = (np.arange(high) - GUARD) % HEIGHT, (np.arange(wide) - GUARD) % WIDTH
    for i, (tones, strewn) in enumerate(GROUNDS):
        y, x = i // COLUMNS * high, i % COLUMNS * wide
        sheet[y : y + high, x : x + wide] = ground(i, tones, strewn)[rows][:, columns]
    Image.fromarray(np.clip(sheet, 0, 255).astype(np.uint8)).save(RES / "world/ground.jpg", quality=86, subsampling=0)


# --- Strips

U, V = np.meshgrid(np.arange(LENGTH, dtype=np.float32), np.arange(ACROSS, dtype=np.float32) + 0.5)


def wobble(size, seed):
    return noise(size, seed, LENGTH, 1, 1)


class Strip:
    def __init__(self):
        self.color, self.alpha = np.zeros((ACROSS, LENGTH, 3), np.float32), np.zeros((ACROSS, LENGTH), np.float32)

    def lay(self, color, where):
        color = rgb(color) if isinstance(color, str) else color
        where = np.broadcast_to(where, self.alpha.shape)
        alpha = where + self.alpha * (1 - where)
        part = np.where(alpha > 0, where / np.maximum(alpha, 1e-6), 0)[..., None]
        self.color += (color - self.color) * part
        self.alpha = alpha
        return self


def rock(strip, foot, tones, seed):
    """Pillars of stone, each as bright as it happens to face the light; the ground above hangs over them."""
    pick = np.random.default_rng(seed)
    edges = np.cumsum(pick.uniform(20, 64, 30))
    edges = np.append(edges[edges < LENGTH - 20], LENGTH).astype(np.float32)
    at = (U + V * 0.12) % LENGTH
    pillar = np.searchsorted(edges, at)
    facets = pick.uniform(-0.9, 0.9, len(edges) + 1).astype(np.float32)[pillar]
    crack = np.minimum(np.abs(at - edges[np.minimum(pillar, len(edges) - 1)]), at + 2)
    foot = foot + 3 * wobble(23, seed + 1)
    top = 7 + 5 * wobble(19, seed + 2)
    side = step(foot - V, 1.5) * step(V - top, 1.5)
    strip.lay(blend(tones, np.clip(0.55 + facets * 0.5 - V / foot * 0.25, 0, 1)), side)
    strip.lay(tones[0], side * step(3.4 - crack, 2) * 0.7)
    strip.lay("#fff0cc", side * step(4 - np.abs(crack - 9), 3) * 0.3)
    strip.lay("#3a2414", step(1.8 - np.abs(V - top), 1.2) * 0.7)
    return foot


def cliff():
    strip = Strip()
    strip.lay("#3f5a2a", step(62 + 2 * wobble(30, 5) - V, 10) * step(V - 12, 8) * 0.45)
    foot = rock(strip, 52, ["#94806e", "#b39c84", "#cfb899", "#e6d2b0"], 1)
    return strip.lay("#3a2414", step(2 - np.abs(V - foot), 1.5) * 0.8)


def bank():
    strip = Strip()
    strip.lay("#2f83ab", step(61 - V, 6) * step(V - 10, 6) * 0.5)
    foot = rock(strip, 43, ["#8c7460", "#a98d70", "#c6a986", "#dcc29c"], 9)
    return strip.lay("#eafcff", step(3.4 - np.abs(V - foot - 4 - 2 * wobble(15, 3)), 2))


def rim():
    strip = Strip()
    strip.lay("#f4ffd0", step(9 - np.abs(V - 44), 8) * 0.4)
    return strip.lay("#3a2414", step(4.6 - np.abs(V - 32), 3) * 0.75)


def riverbank():
    strip, sway = Strip(), 2 * wobble(37, 11)
    strip.lay("#4f6a30", step(31 - np.abs(V - 32), 4) * 0.35)
    strip.lay("#3a2414", step(28.5 + sway - np.abs(V - 32), 1.5) * 0.8)
    return strip.lay("#b8997a", step(27 + sway - np.abs(V - 32), 1.5))


def river():
    strip, far = Strip(), np.abs(V - 32) + 1.2 * wobble(29, 12)
    strip.lay("#3a7d9c", step(31 - far, 2))
    strip.lay("#eafcff", step(29.5 - far, 1.5))
    strip.lay(blend(["#8fdde6", "#79d2e3", "#69c7de", "#5fbfda"], np.clip(1 - far / 30, 0, 1)), step(26.5 - far, 2))
    ripple = step(1.5 - np.abs(V - 22 - 3 * wobble(64, 13)), 1.2) * step(wobble(40, 14) - 0.2, 0.3)
    ripple = np.maximum(ripple, step(1.5 - np.abs(V - 41 - 3 * wobble(64, 15)), 1.2) * step(wobble(40, 16) - 0.2, 0.3))
    return strip.lay("#d4f6fa", ripple * 0.8)


def verge():
    strip, far = Strip(), np.abs(V - 32) + 2.5 * wobble(21, 17)
    strip.lay("#5f7a34", step(28 - far, 7) * 0.5)
    return strip.lay("#b18a50", step(24.5 - far, 2) * 0.95)


def road():
    strip, far = Strip(), np.abs(V - 32) + 2.5 * wobble(25, 18)
    value = np.clip(1.05 - far / 30 + 0.2 * noise(30, 19, LENGTH, ACROSS, 1), 0, 1)
    strip.lay(blend(["#d9b878", "#e3c689", "#ecd49b", "#f2dfae"], value), step(28 - far, 3))
    return strip.lay("#c9a566", step(noise(9, 20, LENGTH, ACROSS, 1) - 0.75, 0.2) * step(22 - far, 4) * 0.6)


def bridge():
    strip, plank = Strip(), U % (LENGTH / 16)
    tone = np.random.default_rng(21).uniform(0, 1, 16).astype(np.float32)[(U // (LENGTH / 16)).astype(int)]
    strip.lay("#3a2414", step(30 - np.abs(V - 32), 1.5))
    strip.lay(blend(["#b98a54", "#c99a62", "#d8ac74"], tone), step(28 - np.abs(V - 32), 1.5))
    strip.lay("#7a5230", step(1.2 - np.minimum(plank, LENGTH / 16 - plank), 0.8) * step(27 - np.abs(V - 32)))
    for at in (6, 58):
        strip.lay("#3a2414", step(5.5 - np.abs(V - at), 1.2))
        strip.lay("#a06a3a", step(4 - np.abs(V - at), 1.2))
        strip.lay("#d3a06a", step(1.2 - np.abs(V - at + 1.6), 1))
    return strip


def strips():
    made = [cliff(), bank(), rim(), riverbank(), river(), verge(), road(), bridge()]
    columns, rows = (np.arange(LENGTH + 2 * GAP) - GAP) % LENGTH, np.clip(
        np.arange(ACROSS + 2 * GAP) - GAP, 0, ACROSS - 1
    )
    sheet = np.zeros(((ACROSS + 2 * GAP) * len(made) + GAP, LENGTH + 2 * GAP, 4), np.float32)
    for i, strip in enumerate(made):
        pixels = np.dstack([strip.color, strip.alpha * 255])[rows][:, columns]
        sheet[i * len(rows) : (i + 1) * len(rows)] = pixels
    Image.fromarray(np.clip(sheet + 0.5, 0, 255).astype(np.uint8)).save(RES / "world/strips.png", optimize=True)


if __name__ == "__main__":
    grounds()
    strips()
