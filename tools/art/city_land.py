#!/usr/bin/python3
"""Paints the land under the city to res/city/bgmap (Debian's python3-numpy, python3-scipy and python3-pil).

Land stands above the water: wherever it ends towards us, its side shows as a cliff. Places are points of the map,
x to the right and y up, as the buildings have them.
"""
import base64
import io
import subprocess

import numpy as np
from PIL import Image
from scipy import ndimage

from city_props import props
from draw import RES

WIDTH, HEIGHT = 4608, 4194
SITES_DEEP = 200  # the sites' places in the table lie this much lower

COAST = [
    (-200, 1010),
    (120, 1040),
    (420, 1110),
    (760, 1060),
    (1180, 1090),
    (1480, 1170),
    (1700, 1190),
    (1880, 1180),
    (2060, 1230),
    (2200, 1190),
    (2120, 1010),
    (2020, 930),
    (1860, 930),
    (1700, 880),
    (1660, 760),
    (1740, 640),
    (1900, 610),
    (2060, 660),
    (2200, 770),
    (2420, 740),
    (2600, 520),
    (2800, 400),
    (3060, 380),
    (3330, 480),
    (3560, 640),
    (3720, 860),
    (3850, 1070),
    (3990, 1290),
    (4200, 1420),
    (4420, 1470),
    (4900, 1500),
]
ISLETS = [((905, 790), 92), ((4470, 900), 60)]
RIVER = [
    (3420, 3260),
    (3410, 3160),
    (3360, 3030),
    (3390, 2900),
    (3560, 2770),
    (3830, 2630),
    (3970, 2440),
    (3900, 2220),
    (3640, 2040),
    (3330, 1880),
    (3060, 1735),
    (2760, 1570),
    (2480, 1420),
    (2260, 1290),
    (2080, 1140),
    (1900, 1040),
]
CASTLE_HILL = [
    (250, 3060),
    (330, 2900),
    (560, 2790),
    (830, 2720),
    (1100, 2780),
    (1350, 2900),
    (1440, 3060),
    (1400, 3260),
    (1500, 3500),
    (900, 3700),
    (-100, 3700),
    (-80, 3400),
    (200, 3240),
]
ROADS = [  # width, points
    (
        58,
        [
            (2930, 1905),
            (2700, 2010),
            (2430, 2080),
            (2130, 1900),
            (1800, 1830),
            (1500, 1800),
            (1250, 1740),
            (1060, 1640),
            (930, 1560),
        ],
    ),
    (50, [(1500, 1800), (1420, 1990), (1520, 2200), (1700, 2330), (1920, 2290), (2120, 2230), (2430, 2080)]),
    (
        46,
        [
            (1700, 2330),
            (1560, 2560),
            (1480, 2760),
            (1700, 2900),
            (1980, 2900),
            (2230, 2900),
            (2560, 2840),
            (2860, 2860),
            (3150, 2960),
        ],
    ),
    (44, [(1920, 2290), (1960, 2480), (2060, 2760), (2060, 2900)]),
    (44, [(1250, 1740), (1060, 1990), (900, 2180), (860, 2400), (1010, 2400)]),
    (44, [(900, 2180), (640, 2040), (520, 1850), (540, 1600)]),
    (46, [(860, 2400), (650, 2540), (430, 2630), (262, 2724)]),
    (44, [(2430, 2080), (2600, 2180), (2720, 2340), (2830, 2300)]),
    (54, [(2960, 1885), (3110, 1798), (3270, 1706), (3420, 1760), (3640, 1900), (3860, 1800), (4090, 1640)]),
    (44, [(3270, 1706), (3000, 1530), (2700, 1380), (2420, 1290), (2150, 1180)]),
    (40, [(2150, 1180), (2150, 950), (2420, 790), (2700, 880), (3060, 1080), (3400, 1270), (3800, 1440)]),
    (40, [(2150, 950), (1980, 820)]),
    (44, [(3800, 1440), (3960, 1330), (3900, 1230)]),
    (44, [(1500, 1800), (1430, 1600), (1290, 1400), (1130, 1230), (1010, 1130)]),
    (36, [(1130, 1230), (1280, 1190), (1370, 1170)]),
]


CASTLE_ROAD = 46, [(350, 2890), (430, 2925), (600, 2965)]


def lane(width, points):
    return f'<path d="{smooth(points)}" fill="none" stroke="#000" stroke-width="{width}" stroke-linecap="round"/>'


def smooth(points, closed=False):
    """A path through the points, in the picture's own coordinates."""
    points = [(x, HEIGHT - y) for x, y in points]
    at = (lambda i: points[i % len(points)]) if closed else (lambda i: points[min(max(i, 0), len(points) - 1)])
    d = "M{:.0f} {:.0f}".format(*points[0])
    for i in range(len(points) if closed else len(points) - 1):
        a, b, c, e = at(i - 1), at(i), at(i + 1), at(i + 2)
        d += "C{:.0f} {:.0f} {:.0f} {:.0f} {:.0f} {:.0f}".format(
            b[0] + (c[0] - a[0]) / 6, b[1] + (c[1] - a[1]) / 6, c[0] - (e[0] - b[0]) / 6, c[1] - (e[1] - b[1]) / 6, *c
        )
    return d


def drawing(content, scale=1.0):
    svg = (
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDTH} {HEIGHT}" width="{WIDTH}"'
        f' height="{HEIGHT}">{content}</svg>'
    )
    png = subprocess.run(
        ["rsvg-convert", "--unlimited", "-z", str(scale)], input=svg.encode(), capture_output=True, check=True
    ).stdout
    return Image.open(io.BytesIO(png))


def distance(content):
    """How far inside (above 0) or outside of a drawn shape every point lies."""
    inside = np.asarray(drawing(content, 0.5).getchannel("A")) > 127
    far = ndimage.distance_transform_edt(inside) - ndimage.distance_transform_edt(~inside)
    return enlarge(ndimage.gaussian_filter(far * 2, 1.5).astype(np.float32))  # without the steps of its pixels


def enlarge(field):
    return np.asarray(Image.fromarray(field).resize((WIDTH, HEIGHT), Image.BICUBIC))


pick = np.random.default_rng(7)


def noise(size, stretch=1.0):
    """Soft random hills from -1 to 1, about `size` wide."""
    grid = pick.uniform(-1, 1, (int(HEIGHT / size * stretch) + 4, int(WIDTH / size) + 4)).astype(np.float32)
    return enlarge(grid) * 1.25


def rgb(color):
    return np.array([int(color[i : i + 2], 16) for i in (1, 3, 5)], np.float32)


def step(value, width=1.0):
    return np.clip(value / width + 0.5, 0, 1)


class Canvas:
    def __init__(self):
        self.pixels = np.zeros((HEIGHT, WIDTH, 3), np.float32)

    def lay(self, color, where):
        """Paint over; `where` is 0 to 1."""
        where = where[..., None]
        self.pixels += (rgb(color) - self.pixels if isinstance(color, str) else color - self.pixels) * where

    def shade(self, amount):
        self.pixels *= 1 + amount[..., None]


def blend(colors, value):
    """Steps of colour with soft edges, for values 0 to 1."""
    result = np.broadcast_to(rgb(colors[0]), (HEIGHT, WIDTH, 3)).copy()
    for i, color in enumerate(colors[1:], 1):
        result += (rgb(color) - result) * step(value - i / len(colors), 0.07)[..., None]
    return result


def below(inside, rows):
    """How far each point lies under the edge of the land above it; large where there is none."""
    under = np.roll(inside, -1, axis=0)
    edge = rows + np.where(under > 0, 1, inside / np.maximum(inside - under, 1e-3))  # between two rows
    last = np.maximum.accumulate(np.where(inside > 0, edge, -(10**6)), axis=0)
    return (rows - last).astype(np.float32)


def cliff(canvas, inside, high, rows, tones, wobble, lean, shore=True, seen=1.0):
    """The side of the land, `high` deep: lit facets of stone, grass that hangs over, foam at its foot."""
    drop = below(inside, rows)
    under = np.clip(drop + 0.5, 0, 1)
    # pillars of rock, each as bright as it happens to face the light, parted by cracks
    at = np.arange(WIDTH, dtype=np.float32)[None, :] + lean * 7 + np.clip(drop, 0, high) * 0.16
    edges = np.cumsum(pick.uniform(13, 46, WIDTH // 20)).astype(np.float32)
    pillar = np.searchsorted(edges, at)
    facets = pick.uniform(-0.9, 0.9, len(edges) + 1).astype(np.float32)[pillar]
    crack = np.abs(at - edges[np.minimum(pillar, len(edges) - 1)])
    side = step(high - drop) * under * seen
    if shore:
        canvas.lay("#2f83ab", step(high + 14 - drop, 6) * under * 0.55)
        canvas.lay("#e8fbff", step(high + 5 + wobble * 3 - drop, 2) * under)
    else:
        canvas.lay("#4f7a34", step(high + 16 + wobble * 8 - drop, 12) * under * 0.6 * seen)
    stone = blend(tones, np.clip(0.55 + facets * 0.5 - drop / high * 0.22, 0, 1))
    canvas.lay(stone, side)
    canvas.lay(
        tones[0],
        side * step(3.4 - crack, 1.5) * 0.8 * np.clip(1.5 - np.abs(drop / high - 0.5 - facets * 0.3) * 2.4, 0, 1),
    )
    canvas.lay("#fff0cc", side * step(2.6 - np.abs(crack - 6), 1.5) * 0.35)
    canvas.lay("#3a2414", side * step(2.2 - np.abs(drop - high + 1), 1) * 0.8)
    over = 9 + 7 * np.abs(wobble)
    canvas.lay("#5f9636", side * step(over - drop))
    canvas.lay("#3a2414", side * step(1.6 - np.abs(drop - over), 1) * 0.65)


def paint():
    rows = np.arange(HEIGHT, dtype=np.int32)[:, None]
    height = (HEIGHT - rows).astype(np.float32)
    edge, fine, large, middle = noise(46), noise(17), noise(520), noise(190)
    canvas = Canvas()

    coast = smooth(COAST) + f"L{WIDTH + 300} -100L-300 -100Z"
    river = f'<path d="{smooth(RIVER)}" fill="none" stroke="#000" stroke-width="104" stroke-linecap="round"/>'
    islets = "".join(f'<ellipse cx="{x}" cy="{HEIGHT - y}" rx="{r}" ry="{r * .56:.0f}"/>' for (x, y), r in ISLETS)
    to_sea = distance(f'<path d="{coast}"/>{islets}') + edge * 9
    to_river = -distance(river) + edge * 7
    inland = np.minimum(to_sea, to_river)

    # water: light at the shore, deep outside
    depth = np.clip(-inland / 330 + middle * 0.10, 0, 1)
    canvas.lay(
        blend(["#8fdde0", "#6fcbdc", "#55b6d4", "#45a4ca", "#3b95be"], depth), np.ones((HEIGHT, WIDTH), np.float32)
    )
    deep = 30 + 32 * np.clip((to_river - to_sea) / 240 + 0.5, 0, 1)  # the river's banks rise towards the sea
    cliff(canvas, inland, deep, rows, ["#8c7460", "#a98d70", "#c6a986", "#dcc29c"], fine, edge)

    # meadows
    grass = blend(["#86b94a", "#94c554", "#a2cf5e", "#b0d96a"], np.clip(0.5 + large * 0.34 + middle * 0.2, 0, 1))
    on_land = step(inland, 1.5)
    canvas.lay(grass, on_land)
    canvas.lay("#c4e47c", on_land * step(9 + edge * 4 - inland, 3) * 0.8)  # light along the rim

    # farmland
    fields = distance("".join(f'<path d="{diamond(x, y, 150)}"/>' for x, y in plots()))
    canvas.lay("#c3d06a", on_land * step(fields + 26 + edge * 9, 5) * 0.75)

    def tread(way, where):
        """A road of sand; gives how far inside of it every point lies."""
        road = distance(way) + edge * 5 + fine * 2
        canvas.lay("#6d9a3a", where * step(road + 7, 3) * 0.8)
        sand = np.clip(road / 60 + 0.25 + middle * 0.22, 0, 1)
        canvas.lay(blend(["#d9b878", "#e3c689", "#ecd49b", "#f2dfae"], sand), where * step(road, 2))
        canvas.lay("#b18a50", where * step(road, 2) * step(3.5 - road, 2) * 0.75)
        return road

    trodden = "".join(
        f'<ellipse cx="{x}" cy="{HEIGHT - y}" rx="{r * 1.22:.0f}" ry="{r * .7:.0f}"/>' for x, y, r in grounds()
    )
    road = tread("".join(lane(*each) for each in ROADS) + trodden, on_land)

    # the castle's hill
    hill = distance(f'<path d="{smooth(CASTLE_HILL, True)}Z"/>') + edge * 10
    fade = np.clip((3130 - height) / 110, 0, 1)  # the hill runs out into the slopes behind it
    last = np.flatnonzero(((hill > 0) & (height < 3130)).any(axis=0))[-1]
    deep = 104 * np.clip((last - np.arange(WIDTH)[None, :]) / 330, 0.01, 1) ** 0.7  # and dies away to the right
    cliff(canvas, hill, deep, rows, ["#94806e", "#b39c84", "#cfb899", "#e6d2b0"], fine, edge, False, fade)
    canvas.lay(blend(["#94c554", "#a2cf5e", "#b0d96a"], np.clip(0.5 + middle * 0.4, 0, 1)), step(hill, 1.5))
    canvas.lay("#c9e884", step(hill, 1.5) * step(9 - hill, 3) * 0.8 * fade)
    road = np.maximum(road, tread(lane(*CASTLE_ROAD), step(hill, 1.5)))

    # hills behind, the far ones pale
    ridge = None
    for points, colors in HILLS:
        xs, ys = zip(*points)
        top = np.interp(np.arange(WIDTH), xs, ys).astype(np.float32)
        top = ndimage.gaussian_filter1d(top, 60) + noise_line(70, 14) + noise_line(24, 5)
        over = top[None, :] - height
        where = step(over, 1.5) * np.clip((height - 3170 - middle * 30) / 130, 0, 1)
        canvas.lay(blend(colors, np.clip(1 - over / 330 + middle * 0.2, 0, 1)), where)
        canvas.lay("#3a2414", where * step(2 - over, 1) * 0.45)
        ridge = top if ridge is None else np.maximum(ridge, top)

    # tufts and flowers
    open_ground = (inland > 20) & (road < -16) & (fields < -10) & (np.abs(hill + 60) > 70) & (height < 3200)
    canvas.shade(fine * 0.012 + noise(9, 0.35) * 0.012)
    return canvas, ridge, open_ground


HILLS = [
    (
        [
            (0, 3640),
            (300, 3560),
            (800, 3480),
            (1300, 3560),
            (1800, 3520),
            (2300, 3600),
            (2800, 3560),
            (3150, 3640),
            (3500, 3860),
            (3900, 3980),
            (4300, 4010),
            (4608, 4060),
        ],
        ["#6f9f8a", "#82b094", "#97c09f"],
    ),
    (
        [
            (0, 3480),
            (400, 3430),
            (900, 3340),
            (1400, 3430),
            (1900, 3400),
            (2400, 3450),
            (2900, 3430),
            (3300, 3560),
            (3700, 3700),
            (4100, 3800),
            (4608, 3830),
        ],
        ["#679a5c", "#78ac62", "#8cbf6c"],
    ),
    (
        [(0, 3330), (1500, 3300), (2200, 3290), (2900, 3300), (3350, 3360), (3700, 3460), (4200, 3560), (4608, 3600)],
        ["#7fb24c", "#8fc055", "#a0cd60"],
    ),
]


def noise_line(size, high):
    grid = pick.uniform(-high, high, int(WIDTH / size) + 3)
    return np.interp(np.arange(WIDTH), np.arange(len(grid)) * size, grid).astype(np.float32)


def table():
    head, *rows = (line.split("\t") for line in (RES / "config/pitConfig.tsv").read_text().splitlines())
    for row in (dict(zip(head, row)) for row in rows):
        x, y = map(int, row["coordinate"].split(","))
        if x > 0:
            yield int(row["location"]), x, y + SITES_DEEP


def plots():
    return [(x, y) for site, x, y in table() if 20 <= site <= 54]


def grounds():
    """Trodden ground under the buildings: place and radius."""
    return [(x, y - 14, 118) for site, x, y in table() if site < 20 and site not in (1, 2, 19)] + [
        (2400, 2720, 104),
        (1915, 1270, 104),
        (1870, 755, 122),
        (1252, 1810, 92),
        (2960, 1880, 90),
        (3204, 2990, 84),
    ]


def diamond(x, y, half):
    y = HEIGHT - y
    return f"M{x - half} {y}L{x} {y + half * .577:.0f}L{x + half} {y}L{x} {y - half * .577:.0f}Z"


def details(land, ground):
    """Tufts of grass and flowers, sown thinly."""
    spots = pick.uniform((0, 0), (WIDTH, HEIGHT), (4200, 2))
    grass = flowers = ""
    for i, (x, y) in enumerate(spots):
        if not ground[int(y), int(x)]:
            continue
        x, y = round(x), round(y)
        if i % 5:
            grass += f"M{x - 6} {y}q0-6-3-9M{x} {y}v-11M{x + 6} {y}q0-6 3-9"
        elif i % 3 == 0:
            color = ("#fff6d8", "#f2b8c0", "#ffe07a", "#c8b4f0")[i % 4]
            flowers += "".join(
                f'<circle cx="{x + dx}" cy="{y + dy}" r="3.6" fill="{color}"/>'
                for dx, dy in ((0, 0), (13, 5), (4, 10), (-10, 7))
            )
    land.alpha_composite(
        drawing(
            f'<path d="{grass}" fill="none" stroke="#6d9c36" stroke-width="2.6" stroke-linecap="round"'
            f' opacity=".8"/>{flowers}'
        )
    )


def sky():
    """The far land behind the hills, five pictures wide."""
    width, height = 5120, 1024
    chance = np.random.default_rng(3)
    parts = []

    def mountains(base, count, low, high, light, dark, snow):
        for x in np.linspace(-60, width + 60, count) + chance.uniform(-70, 70, count):
            h = chance.uniform(low, high)
            wide, top = h * chance.uniform(0.85, 1.1), base - h
            crest = [(x, top)]
            while crest[-1][1] < base + 60:  # the edge between light and shade
                crest.append((crest[-1][0] + chance.uniform(-16, 34), crest[-1][1] + chance.uniform(34, 70)))
            slope = lambda side: [
                (
                    x + side * wide * k + chance.uniform(-9, 9),
                    top + (base + 60 - top) * k**1.12 + chance.uniform(-8, 8),
                )
                for k in (0.12, 0.25, 0.4, 0.58, 0.78, 1)
            ]
            left, right = slope(-1), slope(1)
            line = lambda points: "L".join(f"{a:.0f} {b:.0f}" for a, b in points)
            parts.append(
                f'<path d="M{line([(x, top)] + left)}L{line(crest[::-1])}Z" fill="{light}"/><path'
                f' d="M{line([(x, top)] + right)}L{line(crest[::-1])}Z" fill="{dark}"/>'
            )
            if snow:
                cap = [(x, top)] + left[:2]
                zig = [
                    (left[1][0] + (right[1][0] - left[1][0]) * k, left[1][1] + (26 if i % 2 else -12))
                    for i, k in enumerate((0.16, 0.3, 0.45, 0.6, 0.74, 0.88))
                ]
                parts.append(
                    f'<path d="M{line(cap)}L{line(zig)}L{line([right[1], right[0]])}Z" fill="#ffffff"/><path'
                    f' d="M{line([(x, top), right[0], right[1]] + zig[:2:-1])}L{line(crest[2:0:-1])}Z" fill="#c3d8ee"/>'
                )

    mountains(700, 15, 230, 430, "#b4d0ee", "#82a8d8", True)
    parts.append(f'<rect width="{width}" height="{height}" fill="url(#h)"/>')
    mountains(790, 22, 130, 240, "#9fd0c4", "#7cb4b4", False)
    clouds = ""
    for i in range(15):
        x, y, k = (i * 367 + 160) % width, 110 + i * 173 % 280, 0.7 + i * 0.37 % 0.9
        clouds += (
            f'<g transform="translate({x} {y})scale({k:.2f})"><path d="M-150 30Q-176-4-122-16-112-62-56-52-30-100 26-74'
            ' 74-96 100-46 150-50 150-12 190 0 168 30Z" fill="#fff" opacity=".95"/><path d="M-150 30Q-160 8-112 10-50'
            ' 24-6 6 60 16 104 8 160 0 172 14 178 24 168 30Z" fill="#cfe2f2"/></g>'
        )
    svg = (
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"><defs><linearGradient id="s" x2="0"'
        ' y2="1"><stop stop-color="#5aa9e0"/><stop offset=".45" stop-color="#9fd6f0"/><stop offset=".75"'
        ' stop-color="#eef6e4"/></linearGradient><linearGradient id="h" x2="0" y2="1"><stop offset=".35"'
        ' stop-color="#e4f4f0" stop-opacity="0"/><stop offset=".75" stop-color="#e4f4f0"'
        f' stop-opacity=".7"/></linearGradient></defs><rect width="{width}" height="{height}"'
        f' fill="url(#s)"/>{clouds}{"".join(parts)}</svg>'
    )
    png = subprocess.run(["rsvg-convert", "--unlimited"], input=svg.encode(), capture_output=True, check=True).stdout
    return Image.open(io.BytesIO(png)).convert("RGB")


def save(image, name, quality=72):
    image.save(RES / f"city/bgmap/{name}.jpg", quality=quality, optimize=True)


def save_cut(image, tops, name):
    """A picture that ends in the line of the hills: tops are the heights of its columns, from its upper edge."""
    data = io.BytesIO()
    image.save(data, "JPEG", quality=72, optimize=True)
    points = "".join(f"L{i * 4} {max(0, top):.0f}" for i, top in enumerate(tops[::4]))
    w, h = image.size
    (RES / f"city/bgmap/{name}.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{w}"'
        f' height="{h}"><clipPath id="a"><path d="M-2'
        f' {h + 2}V{max(0, tops[0]):.0f}{points}L{w + 2} {max(0, tops[-1]):.0f}V{h + 2}Z"/></clipPath><image'
        f' width="{w}" height="{h}" clip-path="url(#a)"'
        f' xlink:href="data:image/jpeg;base64,{base64.b64encode(data.getvalue()).decode()}"/></svg>\n'
    )


def main():
    canvas, ridge, ground = paint()
    land = Image.fromarray(np.clip(canvas.pixels, 0, 255).astype(np.uint8)).convert("RGBA")
    tops = HEIGHT - ridge
    details(land, ground)
    props(land, HEIGHT, tops, lambda x, y: 0 <= x < WIDTH and 0 < y < HEIGHT and bool(ground[int(HEIGHT - y), int(x)]))
    land = land.convert("RGB")
    high = Image.new("RGB", (WIDTH, HEIGHT + 102))  # the upper tiles reach over the land's end
    high.paste(land, (0, 102))
    (RES / "city/bgmap").mkdir(parents=True, exist_ok=True)

    def tile(x, y, w, h):
        """From its lower left corner."""
        top = HEIGHT + 102 - y - h
        return high.crop((x, top, x + w, top + h)), tops[x : x + w] + 102 - top

    for quarter, x, y in ((1, 0, 200), (2, 2048, 200), (4, 0, 2248), (3, 2048, 2248)):
        for k in range(4):
            part, cut = tile(x + k % 2 * 1024, y + k // 2 * 1024, 1024, 1024)
            if quarter > 2 and k > 1:
                save_cut(part, cut, f"map_{quarter}_{k + 1}")
            else:
                save(part, f"map_{quarter}_{k + 1}")
    for k in range(1, 9):
        part, cut = tile(4096, (k - 1) * 512 + 200, 512, 512)
        save_cut(part, cut, f"right_{k}") if k == 8 else save(part, f"right_{k}")
    for k in range(5):
        part, _ = tile(k * 1024, 0, min(1024, WIDTH - k * 1024), 200)
        save(part, f"front_{k + 1}")
    far = sky()
    for k in range(5):
        save(far.crop((k * 1024, 0, k * 1024 + 1024, 1024)), f"center_{k + 1}")


if __name__ == "__main__":
    main()
