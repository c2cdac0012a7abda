"""What stands on the land and belongs to it: woods, bridge, square, harbour, boats."""
import io
import math
import random
import subprocess

from PIL import Image

from city_solids import Model, tones
from draw import disc


def drawn(draw, scale=1.0):
    """A drawing as pixels, and the place of its foot in them."""
    m = Model()
    draw(m)
    png = subprocess.run(
        ["rsvg-convert", "-z", str(scale)], input=m.svg().encode(), capture_output=True, check=True
    ).stdout
    return Image.open(io.BytesIO(png)).convert("RGBA"), -m.frame[0] * scale, -m.frame[1] * scale


def parade(m):
    """Where the soldiers stand: a paved square."""
    half = 250
    m.block(-half - 14, -half - 14, half + 14, half + 14, -10, 10, "rubble", "slab")

    def frame(k, tone, width):
        m.line(m.poly((-k, k), (k, k), (k, -k), (-k, -k)), tone, width)

    frame(half, tones("rubble")[2], 2.4)
    for i in range(-5, 6):
        at = i * half / 5.5
        m.line(f"M{m.p(at, half)}L{m.p(at, -half)}M{m.p(half, at)}L{m.p(-half, at)}", "#b9a684", 1.8, 0.7)
    frame(half - 10, "#c79a4e", 5)
    m.form(circle(m, 104), "chalk", "top", 2.4), m.form(circle(m, 84), "slab", "top", 2)
    points = []
    for i in range(16):
        r, a = (80 if i % 2 == 0 else 30), math.tau * i / 16
        points.append((math.cos(a) * r, math.sin(a) * r))
    m.form(m.poly(*points), "gold", "top", 2)
    for x, y in ((half, half), (-half, half), (half, -half), (-half, -half)):
        m.block(x - 10, y - 10, x + 10, y + 10, 0, 20, "chalk", shadow=False), m.dome(x, y, 20, 8, 12, "gold", False)


def circle(m, r):
    return disc(*m.at(0, 0), r * 1.2247, r * 0.7071)


def bridge(m):
    """A stone arch along x."""
    length, half, rise = 112, 34, 20

    def deck(y, lift=0.0):
        return " ".join(f"L{m.p(x, y, rise * (1 - (x / length) ** 2) + lift)}" for x in range(-length, length + 1, 28))

    m.form(f"M{m.p(-length, -half)}{deck(-half, 16)}L{m.p(length, -half)}Z", "chalk", "left")
    m.form(
        f"M{m.p(-length, -half)}{deck(-half)}"
        + "".join(f"L{m.p(x, half, rise * (1 - (x / length) ** 2))}" for x in range(length, -length - 1, -28))
        + "Z",
        "slab",
        "top",
    )
    for x in range(-84, 85, 24):
        z = rise * (1 - (x / length) ** 2)
        m.line(f"M{m.p(x, -half, z)}L{m.p(x, half, z)}", "#a4947a", 1.8, 0.7)
    side = (
        f"M{m.p(-length, half, -16)}L{m.p(-length, half, 0)}{deck(half, 14)}L{m.p(length, half, -16)}"
        f"L{m.p(56, half, -22)}"
    )
    m.form(
        side + f"Q{m.p(40, half, 12)} {m.p(0, half, 13)}Q{m.p(-40, half, 12)} {m.p(-56, half, -22)}Z",
        "chalk",
        "left",
        2,
    )
    m.line(f"M{m.p(-length + 4, half, 9)}{deck(half, 8)}", tones("chalk")[2], 2, 0.7)
    for x in (-length, length):
        for y in (-half, half):
            m.block(x - 8, y - 8, x + 8, y + 8, -6, 32, "chalk", shadow=False), m.dome(x, y, 26, 6, 9, "gold", False)


def jetty(m, length=120, wide=20, deep=74):
    """Planks on piles along x."""
    for x in range(0, length + 1, 40):
        for y in (-wide, wide):
            m.beam((x, y, -deep), (x, y, 8), "wood", 7)
    m.block(-10, -wide, length, wide, 0, 6, "oak", "pine", False)
    m.line("".join(f"M{m.p(x, -wide, 6)}L{m.p(x, wide, 6)}" for x in range(6, length, 14)), tones("pine")[2], 1.6, 0.8)
    m.barrel(length - 16, -8, 6, 7, 14), m.crate(length - 44, -16, 6, 15)


def boat(m, tone="crimson", sail=True):
    m.see(-60, -90), m.see(60, 24)
    m.form("M-46-8Q-20-2 42-12Q44 4 22 12-14 18-34 8-44 2-46-8Z", "wood", "left", 1.8)
    m.form("M-46-8Q-20-2 42-12L41-6Q-18 5-45-2Z", tone, "left", 1.4)
    if sail:
        m.cord("M0-4V-78", "wood", 4)
        m.form("M4-74Q36-48 38-18L4-16Z", "cream", "left", 1.8), m.form("M-4-68Q-24-40-26-18L-4-16Z", tone, "left", 1.8)
    m.line("M-52 12Q-30 22 0 20T48 6", "#ffffff", 3, 0.8)


def lighthouse(m):
    m.drum(0, 0, 0, 34, 14, "rubble", "slab")
    for i in range(5):
        m.drum(0, 0, 14 + i * 26, 23 - i * 2.4, 26, "white" if i % 2 else "tile", low=25.4 - i * 2.4, shadow=False)
    m.drum(0, 0, 144, 19, 6, "dark", shadow=False), m.drum(0, 0, 150, 10, 22, "glow", shadow=False)
    m.cone(0, 0, 170, 17, 26, "tile", 2), m.knob(0, 0, 196, 4)


def stack(m):
    """A rock in the sea."""
    m.see(-40, -60), m.see(44, 20)
    m.form("M-34 6L-28-26-12-44 2-50 12-22 8 10Q-14 16-34 6Z", "earth", "left", 2)
    m.form("M8 10L12-22 2-50 18-40 30-20 36 4Q24 12 8 10Z", "shingle", "right", 2)
    m.form("M-14-42Q0-56 18-41 10-34 0-38-8-32-14-42Z", "grass", "top", 1.6)
    m.line("M-42 10Q-20 22 8 18T44 6", "#ffffff", 3.4, 0.85)


def cottage(m, roof="tile"):
    left, right = m.block(-26, -20, 26, 20, 0, 26, "chalk")
    left.door(26, 14, 20), right.window(20, 8, 9, 12)
    m.gable(-26, -20, 26, 20, 26, 32, roof, over=6, rows=3)


def crops(m, tone="straw"):
    a, b = 70, 46
    m.form(m.poly((-a, -b), (a, -b), (a, b), (-a, b)), "earth", "top", 1.8)
    for i in range(7):
        y = -b + 8 + i * (2 * b - 16) / 6
        m.line(f"M{m.p(-a + 6, y, 2)}L{m.p(a - 6, y, 2)}", tones(tone)[2], 8)
        m.line(f"M{m.p(-a + 6, y, 5)}L{m.p(a - 6, y, 5)}", tones(tone)[1], 6)
        m.line(f"M{m.p(-a + 8, y, 7)}L{m.p(a - 8, y, 7)}", tones(tone)[0], 2)


def stairs(m):
    """Up the castle's hill, to the upper right."""
    for i in range(11, -1, -1):
        m.block(-24, -8 - i * 9, 24, 1 - i * 9, -6, 14 + i * 8, "chalk", "slab", False)
    for x in (-30, 30):
        m.block(x - 6, -4, x + 6, 8, 0, 34, "chalk", shadow=False), m.dome(x, 2, 34, 7, 10, "gold", False)


def source(m):
    """The rocks that the river falls from; the falling water itself is a picture that moves."""
    top = [
        (-230, -96),
        (-206, -150),
        (-150, -176),
        (-104, -214),
        (-56, -226),
        (0, -222),
        (56, -228),
        (110, -204),
        (150, -170),
        (206, -140),
        (236, -84),
    ]
    foot = [(240, 2), (170, 16), (90, 4), (0, 0), (-90, 6), (-170, 18), (-236, 0)]
    line = lambda points: "L".join(f"{x} {y}" for x, y in points)
    m.form(f"M{line(top)}L{line(foot)}Z", ("#ecd6b0", "#c6a986", "#8c7460"), "left", 2.4)
    for i, (x, y) in enumerate(top[1:-1]):
        if i % 2 == 0:
            nx, ny = top[i + 2]
            m.form(
                f"M{x} {y + 10}L{nx} {ny + 10}L{nx + 6} {ny * .4:.0f}L{nx - 4} 2L{x + 8} 4L{x - 6} {y * .5:.0f}Z",
                ("#b89a7a", "#a98d70", "#8c7460"),
                "left",
                0,
                False,
            )
        m.line(f"M{x} {y + 16}L{x + 5} {y * .55:.0f}L{x - 4} {y * .2:.0f}", "#7a6350", 2.4, 0.7)
    m.form(
        (
            f"M{line(top)}L232 -66L204 -112 176 -108 148 -142 112 -166 84 -164 60 -192 0 -196 -54 -190 -84 -170 -108"
            " -180 -146 -140 -178 -136 -202 -116 -228 -70Z"
        ),
        "grass",
        "top",
        2,
    )
    for x, y, k in ((-96, 14, 1), (104, 12, 1.2), (-140, 18, 0.7)):
        m.form(
            (
                f"M{x - 24 * k:.0f} {y}q{-6 * k:.0f}-{24 * k:.0f} {16 * k:.0f}-{28 * k:.0f} {30 * k:.0f}-2"
                f" {32 * k:.0f} {18 * k:.0f} 0 {14 * k:.0f}-{20 * k:.0f} {14 * k:.0f}Z"
            ),
            "rubble",
            "round",
            2,
        )


THINGS = [  # drawing, x, y, scale
    (parade, 700, 1470, 1),
    (bridge, 3142, 1776, 1),
    (lambda m: jetty(m, 130), 3900, 1190, 1),
    (lambda m: jetty(m, 120), 1010, 1090, 1),
    (lambda m: jetty(m, 96, 16), 1380, 1140, 1),
    (lambda m: jetty(m, 86, 18, 30), 3262, 2960, 1),
    (lighthouse, 905, 800, 1.1),
    (source, 3412, 3178, 1),
    (stairs, 258, 2742, 1),
    (boat, 1190, 880, 1),
    (lambda m: boat(m, "blue"), 1500, 960, 1.1),
    (lambda m: boat(m, "green", False), 1190, 1010, 0.8),
    (lambda m: boat(m, "gold"), 480, 760, 1.2),
    (lambda m: boat(m, "gold"), 3850, 620, 1.1),
    (stack, 260, 900, 1),
    (stack, 1560, 560, 1.1),
    (stack, 3560, 390, 1),
    (stack, 4330, 1180, 1.2),
    (stack, 2230, 560, 0.9),
    (cottage, 1190, 1340, 1.5),
    (lambda m: cottage(m, "slate"), 1010, 1240, 1.4),
    (lambda m: cottage(m, "thatch"), 1400, 1290, 1.4),
    (cottage, 4240, 2520, 1),
    (lambda m: cottage(m, "slate"), 4360, 2580, 1),
    (lambda m: cottage(m, "thatch"), 4330, 2440, 1),
    (crops, 4220, 2330, 1),
    (lambda m: crops(m, "green"), 3560, 1060, 1),
    (crops, 3660, 1180, 0.9),
    (crops, 180, 1980, 1),
    (lambda m: crops(m, "green"), 290, 2080, 0.9),
]

WOODS = [  # middle, half its size, kind
    ((1270, 2960), (50, 24), "tree"),
    ((330, 3060), (40, 24), "tree"),
    ((70, 2720), (150, 230), "pine"),
    ((1500, 2790), (60, 40), "tree"),
    ((1330, 2400), (100, 46), "tree"),
    ((2640, 2680), (110, 50), "tree"),
    ((2560, 3150), (150, 50), "pine"),
    ((3140, 2620), (120, 120), "pine"),
    ((3560, 2440), (130, 70), "pine"),
    ((4420, 2030), (200, 200), "pine"),
    ((4330, 1690), (170, 70), "tree"),
    ((120, 2330), (110, 70), "tree"),
    ((110, 1300), (120, 90), "tree"),
    ((2170, 1700), (130, 52), "tree"),
    ((1560, 1430), (120, 60), "tree"),
    ((3480, 880), (30, 20), "tree"),
    ((2540, 770), (70, 26), "tree"),
    ((4100, 3020), (420, 190), "pine"),
    ((1640, 3180), (100, 40), "pine"),
    ((2020, 3200), (120, 40), "pine"),
    ((300, 1960), (0, 0), "tree"),
    ((1690, 2560), (60, 34), "tree"),
    ((2300, 2270), (30, 20), "tree"),
    ((3760, 2160), (70, 30), "tree"),
    ((830, 1190), (30, 16), "tree"),
    ((3300, 1590), (0, 0), "tree"),
]


def props(land, height, tops, free):
    """`free` tells where the ground is neither road nor building plot nor water."""
    pick = random.Random(11)
    stamps, standing = {}, []
    for kind, looks in {"tree": ("leaf", "moss", "green"), "pine": ("moss", "leaf")}.items():
        for tone in looks:
            for size in (62, 76, 90):
                stamps[kind, tone, size] = drawn(lambda m: getattr(m, kind)(0, 0, size, tone))
    for (x, y), (wide, high), kind in WOODS:
        row = -high
        while row <= high:
            reach = wide * math.sqrt(max(0, 1 - (row / (high or 1)) ** 2))
            at = -reach + pick.uniform(0, 20)
            while at <= reach:
                px, py = x + at + pick.uniform(-9, 9), y + row + pick.uniform(-7, 7)
                if free(px, py):
                    standing.append((py, px, stamps[pick.choice([key for key in stamps if key[0] == kind])]))
                at += 44 if kind == "tree" else 34
            row += 26
    # the hills' own woods, small with distance
    for i in range(300):
        px = pick.uniform(0, 4608)
        group = math.sin(px / 170) + math.sin(px / 61 + 2)
        py = 3300 + pick.uniform(0, 1) ** 1.5 * (height - tops[int(px) % 4608] - 3330)
        if group > 0.35:
            standing.append((py, px, stamps["pine", "moss" if i % 3 else "leaf", 62]))
    for draw, x, y, scale in THINGS:
        standing.append((y + (400 if draw is parade else 0), x, drawn(draw, scale), y))
    for y, x, stamp, *place in sorted(standing, key=lambda thing: (-thing[0], thing[1])):
        image, left, top = stamp
        y = place[0] if place else y
        if y > 3290 and not place:
            k = max(0.42, 1 - (y - 3290) / 620)
            image, left, top = image.resize([max(1, round(side * k)) for side in image.size]), left * k, top * k
        land.alpha_composite(
            image, (max(0, round(x - left)), max(0, round(height - y - top))), (max(0, round(left - x)), 0)
        )
