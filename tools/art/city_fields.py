"""The buildings of the outer plots: half as large as those of the inner city, so that nine stand side by side."""
import math

from city_solids import tones
from city_town import fire, hay, rack, wheel
from draw import disc, star


def tent(m, stage):
    r = (38, 42, 46)[stage - 1]
    if stage > 1:
        with m.on(-30, -30):
            pavilion(m, 20, "blue")
    with m.on(4, 4):
        pavilion(m, r, "crimson", flag=True)
    if stage > 2:
        with m.on(40, -36):
            pavilion(m, 17, "blue")
    m.shade(-34, 46, 13)
    fire(m, -30, 50, 4, 0.62)
    m.beam((-38, 50, 2), (-22, 50, 2), "wood", 4)


def pavilion(m, r, tone, flag=False):
    """A striped tent."""
    sx, sy, rx, ry = m.arc(0, 0, 0, r)
    m.shadow(-r * 0.7, -r * 0.7, r * 0.7, r * 0.7, r * 1.6)
    high = r * 0.72
    m.drum(0, 0, 0, r * 0.9, high, "cream", "none", low=r)
    for i in range(-2, 3):
        a, b = math.sin(i * 0.56 - 0.14), math.sin(i * 0.56 + 0.14)
        ya, yb = math.cos(i * 0.56 - 0.14), math.cos(i * 0.56 + 0.14)
        m.form(
            (
                f"M{sx + rx * a:.1f} {sy + ry * ya:.1f}L{sx + rx * b:.1f} {sy + ry * yb:.1f}"
                f"L{sx + rx * b * .9:.1f} {sy + ry * yb * .9 - high:.1f}"
                f"L{sx + rx * a * .9:.1f} {sy + ry * ya * .9 - high:.1f}Z"
            ),
            tone,
            "left" if i < 1 else "right",
            0,
            False,
        )
    m.form(
        f"M{sx - 2:.1f} {sy + ry - high:.1f}L{sx + 12:.1f} {sy + ry - 1:.1f}L{sx - 10:.1f} {sy + ry:.1f}Z",
        "coal",
        solid=False,
    )
    m.cone(0, 0, high - 2, r * 1.06, r * 1.25, tone, 2, 0.28)
    m.ring(0, 0, high - 3, r * 1.04, "cream", 3)
    if flag:
        m.pennant(0, 0, high + r * 1.2, 20, "gold", 26)
    else:
        m.knob(0, 0, high + r * 1.2, 3)


def hospital(m, stage):
    tall = (34, 38, 44)[stage - 1]
    if stage > 2:
        m.block(-46, -42, -8, 0, 0, tall + 22, "chalk")[0].window(19, tall - 2, 10, 14)
        m.hip(-46, -42, -8, 0, tall + 22, 30, "moss", rows=3)
    left, right = m.block(-38, -32, 40, 34, 0, tall, "chalk")
    left.timber(3), right.timber(3, cross=(0, 2)) if stage > 1 else right.timber(2)
    left.door(40, 22, 30, "green"), left.window(14, 12, 10, 14), left.window(65, 12, 10, 14)
    m.gable(-38, -32, 40, 34, tall, 46, "moss", over=7, rows=4)
    m.sign("heal", 0, 44, tall + 12, 42, "cream")
    m.bush(52, 40, 16), m.bush(54, 22, 13)
    if stage > 1:
        m.bush(-40, 50, 15), m.pennant(40, 1, tall + 44, 20, "green", 24)


def boulder(m, x, y, wide, deep, high, tone):
    """A rock with a lit and a shaded face and grass on its head."""
    with m.on(x, y):
        p = m.p
        m.shadow(-wide, -deep, wide, deep, high)
        m.form(
            (
                f"M{p(-wide, deep * .6)}L{p(-wide * .8, deep)}L{p(wide * .5, deep * 1.05)}"
                f"L{p(wide * .36, deep * .6, high * .86)}L{p(-wide * .5, deep * .4, high)}"
                f"L{p(-wide * .84, deep * .3, high * .6)}Z"
            ),
            tone,
            "left",
        )
        m.form(
            (
                f"M{p(wide * .5, deep * 1.05)}L{p(wide, deep * .7)}L{p(wide * 1.05, -deep * .5)}"
                f"L{p(wide * .76, -deep * .6, high * .66)}L{p(wide * .36, deep * .6, high * .86)}Z"
            ),
            tone,
            "right",
        )
        m.form(
            (
                f"M{p(-wide * .5, deep * .4, high)}L{p(wide * .36, deep * .6, high * .86)}"
                f"L{p(wide * .76, -deep * .6, high * .66)}L{p(0, -deep * .9, high * .98)}"
                f"L{p(-wide * .7, -deep * .5, high * .9)}Z"
            ),
            "grass",
            "top",
        )
        dark = tones(tone)[2]
        m.line(
            (
                f"M{p(-wide * .3, deep * 1.02, 4)}L{p(-wide * .2, deep * .75, high * .5)}"
                f"L{p(-wide * .34, deep * .6, high * .72)}M{p(wide * .86, deep * .1, 6)}"
                f"L{p(wide * .72, deep * .1, high * .5)}"
            ),
            dark,
            2,
            0.6,
        )


def crystal(m, x, y, z, high, tone, lean=0):
    sx, sy = m.at(x, y, z)
    m.at(x, y, z + high)
    w = high * 0.26
    m.form(
        (
            f"M{sx - w:.1f} {sy:.1f}L{sx - w + lean:.1f} {sy - high * .7:.1f}L{sx + lean * 1.4:.1f} "
            f"{sy - high:.1f}L{sx + w + lean:.1f} {sy - high * .66:.1f}L{sx + w:.1f} {sy + 2:.1f}Z"
        ),
        tone,
        "left",
        1.5,
    )
    m.form(
        (
            f"M{sx + w * .2:.1f} {sy + 2:.1f}L{sx + w * .2 + lean:.1f} {sy - high * .6:.1f}"
            f"L{sx + lean * 1.4:.1f} {sy - high:.1f}L{sx + w + lean:.1f} {sy - high * .66:.1f}L{sx + w:.1f} "
            f"{sy + 2:.1f}Z"
        ),
        tone,
        "right",
        0,
        False,
    )


def mine(m, stage, stone, ore, sign):
    if stage > 1:
        boulder(m, -34, -34, 22, 20, 46 + stage * 8, stone)
    boulder(m, 24, -32, 26, 20, 40 + stage * 9, stone)
    boulder(m, -8, 0, 40, 26, 50, stone)
    for x, y, z, h in ((-30, 4, 50, 26), (-16, -4, 50, 36), (0, 6, 46, 22), (38, -30, 50, 30), (-36, -36, 62, 30))[
        : 1 + stage + (stage > 2)
    ]:
        crystal(m, x, y, z, h, ore, (x + 16) / 6)
    # the shaft, in the face that looks to the left
    x, y = -10, 29
    m.form(f"M{m.p(x - 19, y, 0)}L{m.p(x - 16, y, 32)}L{m.p(x + 16, y, 32)}L{m.p(x + 19, y, 0)}Z", "coal")
    m.beam((x - 19, y, 0), (x - 16, y, 35), "wood", 5.5), m.beam((x + 19, y, 0), (x + 16, y, 35), "wood", 5.5)
    m.beam((x - 24, y, 35), (x + 24, y, 35), "wood", 7)
    for dx in (-8, 8):  # rails
        m.line(f"M{m.p(x + dx, y, 0)}L{m.p(x + dx, y + 40, 0)}", "iron", 2.8)
    cart(m, x, y + 26, ore, stage)
    m.sign(sign, 40, 22, 40, 42, "dark")
    if stage > 2:
        m.pennant(24, -34, 66, 30, "gold", 24)


def cart(m, x, y, ore, stage=1):
    with m.on(x, y):
        m.shadow(-14, -12, 14, 12, 20)
        left, right = m.block(-13, -11, 13, 11, 7, 16, "iron", "coal", shadow=False)
        left.line("M2 12L24 12", tones("iron")[0], 2)
        for dx in (-8, 8):
            wheel(m, dx, 12, 6, "dark")
        for dx, dy, h in ((-6, 0, 16), (5, -3, 18), (2, 6, 14)):
            crystal(m, dx, dy, 20, h, ore, dx / 3)


def silver(m, stage):
    mine(m, stage, "rubble", "silver", "nuggets")


def iron(m, stage):
    mine(m, stage, "shingle", "copper", "ingots")


def sawmill(m, stage):
    tall = (36, 40, 46)[stage - 1]
    left, right = m.block(-46, -44, 30, -2, 0, tall, "oak")
    left.planks(11, "oak"), right.planks(11, "oak")
    left.form(left.arch(18, 0, 40, tall - 6), "coal")
    m.gable(-46, -44, 30, -2, tall, 40, "shingle", wall="oak", over=8, rows=4)
    if stage > 1:  # the chimney of the drying house
        m.block(-40, -38, -28, -26, tall + 18, 34, "tile")
    # the saw in its bench
    m.beam((-26, 18, 12), (30, 18, 12), "wood", 6)
    sx, sy = m.at(0, 18, 16)
    m.form(star(sx, sy, 17, 0.82, 12), "steel", "left")
    m.knob(0, 18, 13, 3.4, "dark")
    for i, (x, z) in enumerate(
        ((0, 7), (0, 7), (0, 7), (0, 19), (0, 19), (0, 31))[: 3 + (stage - 1) * 2 - (stage > 2)]
    ):
        row = i if i < 3 else i - 3 + 0.5 if i < 5 else 1
        log(m, -40, 42 + row * 0, z, row)
    m.sign("axe", 40, -22, tall + 12, 40, "green")
    if stage > 2:
        m.pennant(30, -23, tall + 38, 18, "green", 22)


def log(m, x, y, z, row):
    a, b = (x + 0, y + row * 13 - 10, z), (x + 54, y + row * 13 - 10, z)
    m.cord(f"M{m.p(*a)}L{m.p(*b)}", "wood", 11)
    sx, sy = m.at(*b)
    m.form(disc(sx, sy, 6, 7), "pine", "left", 1.4)
    m.line(disc(sx, sy, 2.4, 3), tones("pine")[2], 1.3)


def farm(m, stage):
    field(m, -56, 4, 20, 56)
    with m.on(-26, -28):
        k = (0.9, 1, 1.12)[stage - 1]
        m.drum(0, 0, 0, 20 * k, 54 * k, "chalk", low=28 * k)
        m.slot(0, 0, 30 * k, 22 * k, 0.5, 9, 14), m.slot(0, 0, 2, 27 * k, 0.5, 16, 24, "wood")
        m.cone(0, 0, 52 * k, 27 * k, 34 * k, "crimson", 3)
        m.mover("sails", *m.at(16 * k, 16 * k, 60 * k), 0.8 * k)
    if stage > 1:
        left, right = m.block(20, -46, 52, -6, 0, 26, "crimson")
        right.form(right.arch(12, 0, 18, 20), "oak")
        m.gable(20, -46, 52, -6, 26, 26, "thatch", "y", 6, "crimson", rows=3)
    hay(m, 34, 16, 12)
    if stage > 2:
        m.barrel(46, 38, 0, 7, 14), m.fence((-58, 58), (56, 58), high=12)
    m.sign("wheat", 44, 8, 46, 38, "gold")


def field(m, x0, y0, x1, y1):
    """Rows of ripe wheat."""
    m.form(m.poly((x0, y0), (x1, y0), (x1, y1), (x0, y1)), "earth", "top")
    rows = 5
    for i in range(rows):
        y = y0 + (y1 - y0) * (i + 0.5) / rows
        top = " ".join(f"L{m.p(x0 + 3 + (x1 - x0 - 6) * k / 10, y, 15 if k % 2 else 10)}" for k in range(11))
        m.form(f"M{m.p(x0 + 3, y, 0)}{top}L{m.p(x1 - 3, y, 0)}Z", "straw", "left", 1.3)


def drill(m, stage):
    m.form(disc(*m.at(0, 0), 86, 49), "earth", "top")
    for x, y in ((-36, -20), (10, -36), (-20, 30))[: 1 + stage]:
        dummy(m, x, y)
    rack(m, 0, 44)
    if stage > 1:
        m.fence((-56, -56), (56, -56), high=14)
    with m.on(34, 8):
        m.drum(0, 0, 0, 13, 20, "crimson", "cream", shadow=False), m.ring(0, 0, 3, 13, "gold", 2.4), m.ring(
            0, 0, 18, 13, "gold", 2.4
        )
    m.sign("drum", 50, -14, 46, 40, "crimson")
    m.pennant(-50, -50, 0, 70, "crimson", 30)


def dummy(m, x, y):
    m.shade(x, y, 12)
    m.pole(x, y, 0, 44, "wood", 4.5)
    m.beam((x - 14, y, 28), (x + 14, y, 28), "wood", 4)
    m.drum(x, y, 14, 8, 18, "straw", shadow=False)
    m.knob(x, y, 34, 6.5, "straw")


OUTER = {410000: tent, 411000: hospital, 412000: silver, 413000: sawmill, 414000: iron, 415000: farm, 418000: drill}
