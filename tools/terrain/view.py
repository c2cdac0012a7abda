"""Draws a land as the player sees it at a glance: the diamond of the whole map, with little woods and mountains."""
import io
import subprocess

import numpy as np
from PIL import Image
from scipy import ndimage

from land import *

SEA = 46, 128, 176
COLOURS = {
    MEADOW: (158, 204, 90),
    HEATH: (184, 180, 108),
    STEPPE: (228, 198, 118),
    SNOW: (238, 245, 249),
    FOREST: (126, 178, 76),
    STONE: (196, 178, 150),
    SOIL: (112, 90, 76),
}
LINE = "#3a2414"


def sign(*forms):
    """Forms are (path, colour) or (path, colour, outline's width)."""
    line = lambda width=0: f' stroke="{LINE}" stroke-width="{width}"' if width else ""
    return "".join(f'<path d="{d}" fill="{color}"{line(*width)}/>' for d, color, *width in forms)


FIR = "M0-18L3.5-11 2-11 5.5-5 4-5 6-1H-6L-4-5 -5.5-5-2-11-3.5-11Z"
SHADE = "M-5 0Q2-3 9 0 2 3-5 0Z", "#4a3a1e4d"
SIGNS = {  # each stands on its origin
    "leaf": sign(
        SHADE,
        ("M-1 0V-4H1V0Z", LINE, 1),
        ("M-5-4Q-8-8-4.5-10.5-4-15 0-15 5-15 5-10.5 8-7 5-4 0-2-5-4Z", "#69a640", 1.1),
        ("M-3.5-10.5Q-2.5-13.5 1-13.5-1-12.5-3.5-10.5Z", "#b4dd7c"),
    ),
    "pine": sign(SHADE, (FIR, "#4f8c56", 1.1), ("M-1-15L-3.5-8-1.5-9Z", "#8cc07c")),
    "snow": sign(SHADE, (FIR, "#6a9d8c", 1.1), ("M0-17L3-11 0-12-3-11ZM-5-5L-2-7-2-5ZM2-7L5-5 2-5Z", "#fff")),
    "peak": sign(
        ("M-8 1L20 1 14 4-2 4Z", "#4a3a1e4d"),
        ("M-15 2L-8-9-5-11 0-24 6-13 8-8 15 1 3 3Z", "#dccbb0", 1.3),
        ("M0-24L6-13 8-8 15 1 3 3-1-7 2-13Z", "#9a8570"),
        ("M0-24L-4-13-1-15 1-12 3-15 5-14Z", "#fff"),
    ),
    "rock": sign(("M-10 2L-5-7-1-12 5-6 10 1 2 3Z", "#cdb99c", 1.2), ("M-1-12L5-6 10 1 2 3 1-4Z", "#9a8570")),
}


def colours(land, relief, unit):
    """A colour a tile, lit from the upper left."""
    soft = lambda field, wide: ndimage.gaussian_filter(field.astype(float), wide)
    kinds = np.array([COLOURS[k] for k in range(7)], float)[land.ground[:-1, :-1]]
    tones = np.dstack([soft(kinds[..., i], 0.8) for i in range(3)])
    high = soft(relief[:-1, :-1], 1) + 0.04 * soft(land.level[:-1, :-1] > PLAIN, 1)
    tones *= np.clip(1 + 2.2 * (high - np.roll(high, 1, 1)), 0.8, 1.16)[..., None]
    parts, count = ndimage.label(land.level[:-1, :-1] < PLAIN)
    large = ndimage.sum(parts > 0, parts, range(count + 1)) * unit * unit > 90
    wet = soft(large[parts], 0.7) > 0.5
    sea = np.clip(ndimage.distance_transform_edt(wet) / 40, 0, 1)[..., None] ** 0.6
    tones = np.where(wet[..., None], (124, 212, 228) * (1 - sea) + np.array(SEA) * sea, tones)
    shore = ndimage.binary_dilation(wet, iterations=max(round(2 / unit), 1)) & ~wet
    tones[shore] = 158, 126, 88
    return tones


def paint(land, relief, path, across, down, rivers, roads, around=SEA):
    """`around` is the colour past the edge; rivers and roads are lists of ways, tile by tile."""
    fine, unit = 2, across / 2 / land.size  # a tile is that high
    tones = colours(land, relief, unit)
    v, u = np.mgrid[0 : down * fine, 0 : across * fine].astype(np.float32) / fine
    low, side = (v - (down - across / 2) / 2) * 2 / across * land.size, (u / across - 0.5) * land.size
    x, y = low + side, low - side
    inside = (x >= 0) & (y >= 0) & (x < land.size) & (y < land.size)
    tile = lambda a: np.clip(a, 0, land.size - 1).astype(int)
    picture = tones[tile(y), tile(x)]
    picture[~inside] = around
    image = Image.fromarray(np.clip(picture, 0, 255).astype(np.uint8)).resize((across, down), Image.LANCZOS)

    spot = lambda x, y: (across / 2 + (x - y) * unit, (down - across / 2) / 2 + (x + y) * unit / 2)

    def lines(ways, *strokes):
        d = ""
        for way in ways:
            points = np.array([spot(x + 0.5, y + 0.5) for x, y in way])
            if len(points) > 3:
                points = ndimage.gaussian_filter1d(points, 2, axis=0, mode="nearest")[:: 3 if len(points) > 9 else 1]
            d += "M" + "L".join(f"{a:.1f} {b:.1f}" for a, b in points)
        return "".join(f'<path d="{d}" fill="none" stroke="{c}" stroke-width="{w}"/>' for c, w in strokes)

    share = lambda mask: ndimage.gaussian_filter(mask.astype(float), 3 / unit)
    thing = land.thing
    woods, crags = share((thing > 0) & (thing < ROCKS)), share((thing >= ROCKS) & (thing < SCREE))
    firs, white = share((thing >= PINEWOOD) & (thing < ROCKS)), land.ground == SNOW
    free = share((land.level < PLAIN)[:-1, :-1]) < 0.1
    rng = np.random.default_rng(1)
    signs = ""
    for b in range(0, down, 9):
        for a in range(b // 9 % 2 * 7, across, 14):
            u, v = a + rng.uniform(-4, 4), b + rng.uniform(-2, 2)
            low, side = (v - (down - across / 2) / 2) / unit, (u - across / 2) / unit / 2
            x, y = int(low + side), int(low - side)
            if not (0 <= x < land.size and 0 <= y < land.size and free[y, x]):
                continue
            if crags[y, x] > 0.2 + 0.1 * rng.random():
                kind = "peak" if crags[y, x] > 0.34 and (a + b) % 3 else "rock"
            elif woods[y, x] > 0.28 + 0.2 * rng.random():
                kind = "snow" if white[y, x] else "pine" if firs[y, x] > woods[y, x] * 0.6 else "leaf"
            else:
                continue
            signs += (
                f'<use xlink:href="#{kind}" transform="translate({u:.0f} {v:.0f})scale({rng.uniform(0.8, 1.1):.2f})"/>'
            )
    svg = (
        '<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" stroke-linejoin="round"'
        f' stroke-linecap="round" width="{across}" height="{down}"><defs>'
        + "".join(f'<g id="{name}">{sign}</g>' for name, sign in SIGNS.items())
        + "</defs>"
        + lines(roads, ("#a07a48", 4.4), ("#f2dfae", 2.8))
        + lines(rivers, ("#4a86a0", 4.6), ("#7fd4e4", 3.2))
        + signs
        + "</svg>"
    )
    png = subprocess.run(["rsvg-convert", "--unlimited"], input=svg.encode(), capture_output=True, check=True).stdout
    over = Image.open(io.BytesIO(png)).convert("RGBA")
    image.paste(over, (0, 0), over)
    image.save(path, quality=88)
