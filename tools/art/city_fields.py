"""The buildings of the outer plots: half as large as those of the inner city, so that nine stand side by side."""
import math

from city_solids import tones
from city_town import fire, hay, rack, wheel
from draw import star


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
    m.shades.append("M{0:.0f} {1:.0f}a13 5 0 1 1 26 0a13 5 0 1 1-26 0Z".format(*m.at(-34, 46)))
    fire(m, -30, 50, 4, .62)
    m.beam((-38, 50, 2), (-22, 50, 2), "wood", 4)


def pavilion(m, r, tone, flag=False):
    """A striped tent."""
    sx, sy, rx, ry = m.arc(0, 0, 0, r)
    m.shadow(-r * .7, -r * .7, r * .7, r * .7, r * 1.6)
    high = r * .72
    m.drum(0, 0, 0, r * .9, high, "cream", "none", low=r)
    for i in range(-2, 3):
        a, b = math.sin(i * .56 - .14), math.sin(i * .56 + .14)
        ya, yb = math.cos(i * .56 - .14), math.cos(i * .56 + .14)
        m.form(f"M{sx + rx * a:.1f} {sy + ry * ya:.1f}L{sx + rx * b:.1f} {sy + ry * yb:.1f}L{sx + rx * b * .9:.1f} {sy + ry * yb * .9 - high:.1f}"
               f"L{sx + rx * a * .9:.1f} {sy + ry * ya * .9 - high:.1f}Z", tone, "left" if i < 1 else "right", 0, False)
    m.form(f"M{sx - 2:.1f} {sy + ry - high:.1f}L{sx + 12:.1f} {sy + ry - 1:.1f}L{sx - 10:.1f} {sy + ry:.1f}Z", "coal", solid=False)
    m.cone(0, 0, high - 2, r * 1.06, r * 1.25, tone, 2, .28)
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
    end = m.gable(-38, -32, 40, 34, tall, 46, "moss", over=7, rows=4)
    m.sign("heal", 0, 44, tall + 12, 42, "cream")
    m.bush(52, 40, 16), m.bush(54, 22, 13)
    if stage > 1:
        m.bush(-40, 50, 15), m.pennant(40, 1, tall + 44, 20, "green", 24)


def rock(m, tone, size=1.0, high=66):
    """A hill of stone with three faces."""
    p = lambda x, y, z=0: m.p(x * size, y * size, z * size)
    m.shadow(-44 * size, -44 * size, 44 * size, 44 * size, high)
    m.form(f"M{p(-52, 10)}L{p(-40, 44)}L{p(2, 48)}L{p(6, 20, high * .7)}L{p(-22, -4, high)}L{p(-44, -10, high * .62)}Z", tone, "left")
    m.form(f"M{p(2, 48)}L{p(40, 44)}L{p(50, 6)}L{p(44, -34)}L{p(22, -24, high * .86)}L{p(6, 20, high * .7)}Z", tone, "right")
    m.form(f"M{p(6, 20, high * .7)}L{p(-22, -4, high)}L{p(-10, -30, high * 1.12)}L{p(22, -24, high * .86)}Z", tone, "top")
    m.line(f"M{p(-36, 40, 10)}L{p(-30, 8, high * .55)}M{p(40, 26, 6)}L{p(30, 8, high * .44)}M{p(46, -14, 10)}L{p(36, -20, high * .5)}", tones(tone)[2], 2.2, .6)
    m.form(f"M{p(-46, -8, high * .66)}Q{p(-30, -20, high * 1.1)} {p(-10, -30, high * 1.16)}Q{p(8, -20, high * 1.08)} {p(2, -8, high * .92)}Q{p(-10, 6, high * .86)} {p(-22, 2, high * .88)}"
           f"Q{p(-34, 4, high * .7)} {p(-46, -8, high * .66)}Z", "grass", "top", 1.6)


def crystal(m, x, y, z, high, tone, lean=0):
    sx, sy = m.at(x, y, z)
    m.at(x, y, z + high)
    w = high * .26
    m.form(f"M{sx - w:.1f} {sy:.1f}L{sx - w + lean:.1f} {sy - high * .7:.1f}L{sx + lean * 1.4:.1f} {sy - high:.1f}L{sx + w + lean:.1f} {sy - high * .66:.1f}L{sx + w:.1f} {sy + 2:.1f}Z", tone, "left", 1.5)
    m.form(f"M{sx + w * .2:.1f} {sy + 2:.1f}L{sx + w * .2 + lean:.1f} {sy - high * .6:.1f}L{sx + lean * 1.4:.1f} {sy - high:.1f}L{sx + w + lean:.1f} {sy - high * .66:.1f}L{sx + w:.1f} {sy + 2:.1f}Z", tone, "right", 0, False)


def mine(m, stage, stone, ore, sign):
    with m.on(-6, -10):
        rock(m, stone, 1 + stage * .05, 58 + stage * 6)
    if stage > 1:
        for x, y, z, h in ((-48, 16, 12, 24), (-36, -26, 56, 26), (28, -40, 34, 22))[:stage]:
            crystal(m, x, y, z, h, ore, -2)
    # the shaft, in the face that looks to the left
    x, y = -2, 40
    m.form(f"M{m.p(x - 20, y, 0)}L{m.p(x - 17, y, 34)}L{m.p(x + 17, y, 34)}L{m.p(x + 20, y, 0)}Z", "coal")
    m.beam((x - 20, y, 0), (x - 17, y, 37), "wood", 5.5), m.beam((x + 20, y, 0), (x + 17, y, 37), "wood", 5.5)
    m.beam((x - 25, y, 37), (x + 25, y, 37), "wood", 7)
    for dx in (-9, 9):  # rails
        m.line(f"M{m.p(x + dx, y, 0)}L{m.p(x + dx, y + 34, 0)}", "iron", 2.6)
    cart(m, x, y + 22, ore, stage)
    m.sign(sign, 46, 12, 46, 40, "dark")
    if stage > 2:
        left, right = m.block(32, -34, 58, -8, 0, 40, "oak")
        m.hip(32, -34, 58, -8, 40, 24, "shingle", rows=3, over=6)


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
    mine(m, stage, "slab", "silver", "nuggets")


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
    m.form(star(sx, sy, 17, .82, 12), "steel", "left")
    m.knob(0, 18, 13, 3.4, "dark")
    for i, (x, z) in enumerate(((0, 7), (0, 7), (0, 7), (0, 19), (0, 19), (0, 31))[:3 + (stage - 1) * 2 - (stage > 2)]):
        row = i if i < 3 else i - 3 + .5 if i < 5 else 1
        log(m, -40, 42 + row * 0, z, row)
    m.sign("axe", 40, -22, tall + 12, 40, "green")
    if stage > 2:
        m.pennant(30, -23, tall + 38, 18, "green", 22)


def log(m, x, y, z, row):
    a, b = (x + 0, y + row * 13 - 10, z), (x + 54, y + row * 13 - 10, z)
    m.cord(f"M{m.p(*a)}L{m.p(*b)}", "wood", 11)
    sx, sy = m.at(*b)
    m.form(f"M{sx - 6:.1f} {sy}a6 7 0 1 1 12 0a6 7 0 1 1-12 0Z", "pine", "left", 1.4)
    m.line(f"M{sx - 2.4:.1f} {sy}a2.4 3 0 1 1 4.8 0a2.4 3 0 1 1-4.8 0Z", tones("pine")[2], 1.3)


def farm(m, stage):
    field(m, -56, 4, 20, 56)
    with m.on(-26, -28):
        k = (0.9, 1, 1.12)[stage - 1]
        m.drum(0, 0, 0, 20 * k, 54 * k, "chalk", low=28 * k)
        m.slot(0, 0, 30 * k, 22 * k, .5, 9, 14), m.slot(0, 0, 2, 27 * k, .5, 16, 24, "wood")
        m.cone(0, 0, 52 * k, 27 * k, 34 * k, "crimson", 3)
        m.mover("sails", *m.at(16 * k, 16 * k, 60 * k), .8 * k)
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
        y = y0 + (y1 - y0) * (i + .5) / rows
        top = " ".join(f"L{m.p(x0 + 3 + (x1 - x0 - 6) * k / 10, y, 15 if k % 2 else 10)}" for k in range(11))
        m.form(f"M{m.p(x0 + 3, y, 0)}{top}L{m.p(x1 - 3, y, 0)}Z", "straw", "left", 1.3)


def drill(m, stage):
    m.form("M{0:.0f} {1:.0f}a86 49 0 1 1 172 0a86 49 0 1 1-172 0Z".format(*[a - b for a, b in zip(m.at(0, 0), (86, 0))]), "earth", "top")
    for x, y in ((-36, -20), (10, -36), (-20, 30))[:1 + stage]:
        dummy(m, x, y)
    rack(m, 0, 44)
    if stage > 1:
        m.fence((-56, -56), (56, -56), high=14)
    with m.on(34, 8):
        m.drum(0, 0, 0, 13, 20, "crimson", "cream", shadow=False), m.ring(0, 0, 3, 13, "gold", 2.4), m.ring(0, 0, 18, 13, "gold", 2.4)
    m.sign("drum", 50, -14, 46, 40, "crimson")
    m.pennant(-50, -50, 0, 70, "crimson", 30)


def dummy(m, x, y):
    m.shades.append("M{0:.0f} {1:.0f}a12 5 0 1 1 24 0a12 5 0 1 1-24 0Z".format(*m.at(x, y)))
    m.pole(x, y, 0, 44, "wood", 4.5)
    m.beam((x - 14, y, 28), (x + 14, y, 28), "wood", 4)
    m.drum(x, y, 14, 8, 18, "straw", shadow=False)
    m.knob(x, y, 34, 6.5, "straw")


OUTER = {410000: tent, 411000: hospital, 412000: silver, 413000: sawmill, 414000: iron, 415000: farm, 418000: drill}
