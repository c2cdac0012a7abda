#!/usr/bin/python3
"""Paints the grounds of the world map: world/1, one picture a tile (Debian's python3-numpy and python3-pil).

src/tables/terrain.h tells which number is which. A tile meets its neighbours in its corners and along its edges: all
that lies on an edge follows from the edge's place and its two corners alone, so any two tiles fit.
"""
import base64
import io

import numpy as np
from PIL import Image

from draw import RES

ACROSS, WIDTH, HEIGHT, ABOVE = 7, 256, 140, 12  # pictures in a row; their size; the free rows over the diamond
MARGIN, SPACING, SIDE = 4, 6, 2048
FINE = 3  # painted this much larger

# The ground beside the meadow, from its rim to its middle; then what edges it: light and dark lines.
MEADOW = ["#98c755", "#9dcb58", "#a2cf5c", "#a8d361"]
WATER = ["#8fdde0", "#6fcbdc", "#55b6d4", "#45a4ca"]
SOIL = ["#8a705c", "#78604f", "#6a5446", "#5e4a3e"]
STEPPE = ["#e8cf82", "#e0c272", "#d8b765", "#d0ac5a"]
SNOW = ["#e6f0f4", "#eef6f9", "#f6fbfd", "#ffffff"]
BORDERS = {5: ("#fdf3c8", "#b39a5e"), 20: ("#a98d70", "#4a3428"), 35: ("#f4e2a0", "#b99a50"), 50: ("#ffffff", "#a9c0cc")}
GROUNDS = {5: WATER, 20: SOIL, 35: STEPPE, 50: SNOW}

pick = np.random.default_rng(5)


def rgb(color):
    return np.array([int(color[i : i + 2], 16) for i in (1, 3, 5)], np.float32)


def plane():
    """Where each pixel of a picture lies on its tile: u to the lower right, v to the lower left, both 0 to 1."""
    y, x = np.mgrid[0 : HEIGHT * FINE, 0 : WIDTH * FINE].astype(np.float32) / FINE + 0.5 / FINE
    across, down = (x - WIDTH / 2) / (WIDTH / 2), (y - ABOVE) / (WIDTH / 4)
    return (down + across) / 2, (down - across) / 2


U, V = plane()


def noise(waves, seed):
    """Soft hills around 0 that go on from each tile to the next."""
    grid = np.random.default_rng(seed).uniform(-1, 1, (waves, waves)).astype(np.float32)
    u, v = U * waves, V * waves
    i, j = np.floor(u).astype(int), np.floor(v).astype(int)
    s, t = u - i, v - j
    s, t = s * s * (3 - 2 * s), t * t * (3 - 2 * t)
    at = lambda a, b: grid[b % waves, a % waves]
    return (at(i, j) * (1 - s) + at(i + 1, j) * s) * (1 - t) + (at(i, j + 1) * (1 - s) + at(i + 1, j + 1) * s) * t


def step(value, width):
    return np.clip(value / width + 0.5, 0, 1)


def shades(colors, value):
    """Steps of colour with soft edges, for values 0 to 1."""
    result = np.broadcast_to(rgb(colors[0]), (*U.shape, 3)).copy()
    for i, color in enumerate(colors[1:], 1):
        result += (rgb(color) - result) * step(value - i / len(colors), 0.09)[..., None]
    return result


def lay(pixels, color, where):
    pixels += (rgb(color) - pixels) * where[..., None]


ROLL = 0.5 + 0.2 * noise(2, 1) + 0.22 * noise(5, 2)
EDGE = 0.08 * noise(3, 3) + 0.035 * noise(8, 4)
INNER = np.clip(np.minimum(np.minimum(U, 1 - U), np.minimum(V, 1 - V)) * 5, 0, 1)  # 0 on the edges


def strokes(pixels, count, seed, color, where, size=1.0):
    """Short blades of grass, only well inside the tile."""
    draw = np.random.default_rng(seed)
    for _ in range(count):
        u, v = draw.uniform(0.14, 0.86, 2)
        x = int(((u - v) * WIDTH / 2 + WIDTH / 2) * FINE)
        y = int(((u + v) * WIDTH / 4 + ABOVE) * FINE)
        if where[y, x] < 0.9:
            continue
        for lean in (-1, 0, 1):
            for k in range(int(7 * FINE * size * (1 if lean == 0 else 0.7))):
                px, py = x + int(lean * (5 + k * 0.28)), y - k
                pixels[py - 1 : py + 2, px - 1 : px + 2] = rgb(color)


def meadow(variant):
    pixels = shades(MEADOW, np.clip(ROLL + 0.3 * noise(3, 20 + variant) * INNER, 0, 1))
    strokes(pixels, 5 + variant * 2, 30 + variant, "#7aa840", np.ones_like(U))
    return pixels


def ground(first, corners):
    """`corners` counts 1 for the top one, 2 right, 4 bottom, 8 left."""
    top, right, bottom, left = (float(corners >> i & 1) for i in range(4))
    inside = top * (1 - U) * (1 - V) + right * U * (1 - V) + bottom * U * V + left * (1 - U) * V - 0.5 + EDGE
    pixels = meadow(0)
    light, dark = BORDERS[first]
    deep = np.clip(0.25 + inside * 0.9 + 0.25 * (ROLL - 0.5), 0, 1)
    if first == 5:
        lay(pixels, "#7aa840", step(inside + 0.16, 0.03) * 0.7)
        lay(pixels, light, step(inside + 0.11, 0.02))
        lay(pixels, dark, step(inside + 0.035, 0.015) * 0.8)
        pixels += (shades(WATER, deep) - pixels) * step(inside, 0.012)[..., None]
        lay(pixels, "#eafcff", step(0.016 - np.abs(inside - 0.03), 0.012) * 0.95)
        ripple = np.abs(noise(6, 41) + 0.35 * noise(11, 42))
        lay(pixels, "#b4ecf2", step(0.045 - ripple, 0.03) * step(inside - 0.12, 0.05) * 0.55)
        return pixels
    lay(pixels, "#7aa840", step(inside + 0.05, 0.03) * 0.6)
    pixels += (shades(GROUNDS[first], deep) - pixels) * step(inside, 0.02)[..., None]
    lay(pixels, dark, step(0.012 - np.abs(inside), 0.01) * 0.45)
    lay(pixels, light, step(0.014 - np.abs(inside - 0.03), 0.012) * 0.7)
    spots = noise(13, 50 + first)
    lay(pixels, dark, step(spots - 0.62, 0.06) * step(inside - 0.08, 0.03) * (0.10 if first == 50 else 0.22))
    return pixels


def main():
    sheet = Image.new("RGB", (SIDE, SIDE), "#8fbe50")
    diamonds = ""
    pictures = [meadow(i) for i in range(4)] + [ground(first, k) for first in GROUNDS for k in range(1, 16)]
    for i, pixels in enumerate(pictures):
        x, y = MARGIN + i % ACROSS * (WIDTH + SPACING), MARGIN + i // ACROSS * (HEIGHT + SPACING)
        image = Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8)).resize((WIDTH, HEIGHT), Image.LANCZOS)
        sheet.paste(image, (x, y))
        middle, low = x + WIDTH // 2, y + ABOVE
        diamonds += f"M{x - 2} {low + 64}L{middle} {low - 1}L{x + WIDTH + 2} {low + 64}L{middle} {low + 129}Z"
    data = io.BytesIO()
    sheet.save(data, "JPEG", quality=88, subsampling=0)
    (RES / "world/1.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{SIDE}"'
        f' height="{SIDE}"><clipPath id="a"><path d="{diamonds}"/></clipPath><image width="{SIDE}" height="{SIDE}"'
        f' clip-path="url(#a)" xlink:href="data:image/jpeg;base64,{base64.b64encode(data.getvalue()).decode()}"/></svg>\n'
    )


if __name__ == "__main__":
    main()
