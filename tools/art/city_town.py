"""The buildings of the inner city. Each grows in three stages, and keeps its roof's colour and its sign."""
import math

from city_solids import tones
from draw import disc


def barracks(m, stage):
    tall = (52, 62, 74)[stage - 1]
    if stage > 1:
        with m.on(-66, -62):
            tower(m, 24, tall + 44, "rubble", "tile", 58)
    left, right = m.block(-62, -48, 66, 48, 0, tall, "chalk" if stage < 3 else "rubble")
    left.stones(5, "chalk")
    left.timber(4, cross=(0, 3)) if stage < 3 else left.stones(8, "rubble", 5)
    right.timber(3) if stage < 3 else right.stones(6, "rubble", 4)
    left.door(64, 32, 40)
    left.window(24, 18), left.window(106, 18)
    end = m.gable(-62, -48, 66, 48, tall, 78, "tile", wall="chalk" if stage < 3 else "rubble")
    end.window(48, 18, 12, 20)
    right.banner(26, tall - 6, 20, 36, "crimson"), right.banner(70, tall - 6, 20, 36, "crimson")
    if stage > 2:
        with m.on(78, 58):
            tower(m, 22, tall + 24, "rubble", "tile", 54)
    m.sign("barracks", -8, 66, tall + 26, 50, "crimson")
    rack(m, -66, 82)
    if stage > 1:
        m.pennant(66, 0, tall + 76, 34, "crimson")


def tower(m, r, high, wall, roof, peak, lights=1, flag=None):
    m.drum(0, 0, 0, r * 0.92, high, wall, low=r)
    m.round_stones(0, 0, 0, r * 0.92, high, wall, int(high / 14))
    for i in range(lights):
        m.slot(0, 0, high - 26 - i * 34, r * 0.92, -0.15, 9, 17)
    m.drum(0, 0, high, r * 1.12, 9, wall, low=r * 0.95, shadow=False)
    m.cone(0, 0, high + 7, r * 1.36, peak, roof)
    if flag:
        m.pennant(0, 0, high + peak + 4, 26, flag, 28)
    else:
        m.knob(0, 0, high + peak + 3, 3.6)


def rack(m, x, y):
    """Spears in a stand."""
    for i in range(4):
        m.beam((x + i * 11, y - 6, 0), (x + i * 11 + 1, y - 3, 40), "oak", 2.6)
        sx, sy = m.at(x + i * 11 + 1, y - 3, 40)
        m.form(f"M{sx - 4:.1f} {sy + 2:.1f}L{sx:.1f} {sy - 10:.1f}L{sx + 4:.1f} {sy + 2:.1f}Z", "steel", "left", 1.3)
    m.beam((x - 6, y, 16), (x + 40, y, 16), "oak", 3.4)


def stable(m, stage):
    tall = (40, 46, 52)[stage - 1]
    roof = "thatch"
    if stage > 2:  # the hay loft
        m.block(-78, -66, -22, -14, 0, tall + 34, "pine")
        m.gable(-78, -66, -22, -14, tall + 34, 50, roof, "y", 8, "pine")
    left, right = m.block(-76, -42, 70, 30, 0, tall, "oak" if stage < 2 else "chalk")
    left.planks(12, "oak") if stage < 2 else left.timber(4)
    right.planks(12, "oak") if stage < 2 else right.timber(2, cross=(0,))
    for i in range(4):
        t = 20 + i * 35.5
        left.form(left.arch(t - 12, 0, 24, 36), "coal")
        if i in (1, 2):
            head(m, -76 + t, 33, 14, "hide" if i == 1 else "ash")
        left.rect(t - 12, 0, 24, 14, "oak")
    end = m.gable(-76, -42, 70, 30, tall, 58, roof, wall="oak" if stage < 2 else "chalk", over=11)
    end.window(36, 14, 14, 16, "coal")
    m.sign("horseshoe", 76, -6, tall + 36, 46, "green")
    if stage > 1:
        m.fence((-84, 44), (-84, 92)), m.fence((-84, 92), (30, 92))
        hay(m, -62, 70)
        m.pennant(70, -6, tall + 58, 30, "gold")
    else:
        hay(m, -60, 60)


def head(m, x, y, z, tone):
    """A horse looks out of its stall."""
    sx, sy = m.at(x, y, z)
    m.form(f"M{sx - 5:.1f} {sy:.1f}q0-14 5-18l1-6 4 5q7 5 9 14q-1 5-5 4l-5-4q0 4-1 6Z", tone, "left", 1.5)
    m.line(f"M{sx - 4:.1f} {sy - 3:.1f}q0-9 4-14", tones("leather")[2], 2.6)
    m.line(f"M{sx + 5.5:.1f} {sy - 12:.1f}v.1", width=2.4)


def hay(m, x, y, size=15):
    for dx, dz in ((0, 0), (size + 3, 0), (size / 2, size * 0.8)):
        m.drum(x + dx, y, dz, size * 0.55, size * 0.8, "straw", shadow=False)


def archery(m, stage):
    tall = (44, 50, 60)[stage - 1]
    if stage > 2:
        with m.on(-72, -58):
            tower(m, 22, tall + 50, "chalk", "moss", 60, 2, "green")
    left, right = m.block(-58, -66, 62, -4, 0, tall, "chalk")
    left.timber(4, cross=(0, 3)), right.timber(2)
    left.door(60, 28, 38), left.window(24, 16), left.window(98, 16), right.window(31, 16)
    end = m.gable(-58, -66, 62, -4, tall, 62, "moss")
    end.window(31, 12, 10, 16)
    for i, (x, y) in enumerate(((-58, 56), (0, 66), (56, 56))[: stage if stage > 1 else 2]):
        for dx in (-12, 12):
            m.beam((x + dx, y - dx, 0), (x, y, 42), "oak", 3)
        m.shade(x, y, 22)
        m.emblem("archery" if i == 0 else "target", *m.at(x, y, 34), 50)
    m.sign("bow_arms", 70, -34, tall + 24, 46, "green")
    m.pennant(62, -35, tall + 60, 28, "green")


def siege(m, stage):
    tall = (52, 60, 70)[stage - 1]
    left, right = m.block(-70, -76, 50, -16, 0, tall, "oak" if stage < 2 else "rubble")
    left.planks(13, "oak") if stage < 2 else left.stones(9, "rubble")
    right.planks(13, "oak") if stage < 2 else right.stones(5, "rubble")
    left.gate(60, 66, tall - 10, "wood")
    m.gable(-70, -76, 50, -16, tall, 66, "shingle", wall="oak").window(30, 14, 14, 18)
    if stage > 2:
        m.pennant(50, -46, tall + 62, 30, "orange")
    m.sign("gear", 56, -46, tall + 26, 48, "orange")
    engine(m, 6, 44, 1 if stage < 3 else 1.15)
    if stage > 1:
        for i, (x, y) in enumerate(((74, 20), (86, 12), (80, 30))):
            m.dome(x, y, 0, 8, 14, "stone", False)


def engine(m, x, y, k=1):
    """A catapult, ready to shoot."""
    with m.on(x, y):
        m.shadow(-40 * k, -20 * k, 40 * k, 20 * k, 40)
        for dy in (-18, 18):
            for dx in (-28, 28):
                wheel(m, dx * k, dy * k, 11 * k)
            m.beam((-42 * k, dy * k, 13 * k), (42 * k, dy * k, 13 * k), "wood", 7 * k)
            m.beam((-24 * k, dy * k, 14 * k), (2 * k, dy * k, 50 * k), "wood", 5.5 * k)
            m.beam((24 * k, dy * k, 14 * k), (2 * k, dy * k, 50 * k), "wood", 5.5 * k)
        m.beam((2 * k, -20 * k, 49 * k), (2 * k, 20 * k, 49 * k), "wood", 6 * k)
        m.beam((30 * k, 0, 16 * k), (-34 * k, 0, 82 * k), "pine", 7 * k)
        m.drum(-36 * k, 0, 80 * k, 10 * k, 8 * k, "iron", "coal", shadow=False)
        m.dome(-36 * k, 0, 86 * k, 8 * k, 12 * k, "stone", False)


def wheel(m, x, y, r, tone="oak"):
    """Stands along x."""
    points = []
    for i in range(12):
        a = math.tau * i / 12
        points.append((x + math.cos(a) * r, y, r + math.sin(a) * r))
    m.form(m.poly(*points), tone, "left")
    m.line("".join(f"M{m.p(*points[i])}L{m.p(*points[i + 6])}" for i in (0, 2, 4)), tones(tone)[2], 1.6)
    m.knob(x, y, r - 2.4, 2.4, "iron")


def traps(m, stage):
    tall = (46, 52, 62)[stage - 1]
    left, right = m.block(-66, -58, 30, 22, 0, tall, "rubble")
    left.stones(7, "rubble"), right.stones(6, "rubble", 2)
    left.gate(48, 44, 42, "wood")
    right.window(40, 16, 12, 18)
    if stage > 1:
        m.block(-62, -54, -44, -36, tall, 72, "tile"), m.block(-65, -57, -41, -33, tall + 70, 7, "rubble", "coal")
    m.hip(-66, -58, 30, 22, tall, 70, "iron", ridge=26)
    m.sign("trap", -16, 36, tall + 24, 48, "dark")
    stakes(m, [(48 + i * 13, 64 - i * 13) for i in range(5)])
    stakes(m, [(-70 + i * 15, 66) for i in range(2 + 2 * stage)])
    if stage > 2:
        m.crate(52, -44, 0, 24, "oak"), m.crate(52, -16, 0, 20)
        m.pennant(-18, -18, tall + 68, 26, "orange")


def stakes(m, places, high=34):
    for x, y in places:
        m.beam((x, y, 0), (x + 6, y + 8, high), "wood", 6)
        sx, sy = m.at(x + 6, y + 8, high)
        m.form(
            f"M{sx - 4.6:.1f} {sy + 1:.1f}L{sx + 1:.1f} {sy - 13:.1f}L{sx + 4.6:.1f} {sy + 1:.1f}Z", "pine", "left", 1.4
        )


def college(m, stage):
    tall = (52, 62, 70)[stage - 1]
    m.block(-84, -74, 80, 70, 0, 8, "slab")
    if stage > 1:
        with m.on(-58, -46, 8):
            tower(m, 22, tall + 56, "chalk", "violet", 70, 2)
    left, right = m.block(-64, -56, 58, 46, 8, tall, "chalk")
    for t in range(5):  # columns
        x = -60 + t * 29
        m.drum(x, 56, 8, 5, tall - 4, "chalk", shadow=False)
    m.block(-68, 46, 62, 64, 4 + tall, 8, "chalk", shadow=False)
    left.door(61, 30, 42, "violet"), right.windows(3, 22, high=24)
    m.hip(-64, -56, 58, 46, 8 + tall, 34, "violet", ridge=60, over=12, rows=3)
    with m.on(-4, -4, tall + 24):
        r = (26, 30, 35)[stage - 1]
        m.drum(0, 0, 0, r, 20, "chalk")
        m.ring(0, 0, 18, r, "gold", 3)
        m.dome(0, 0, 20, r, r * 1.25, "violet")
        if stage > 1:  # the telescope
            m.beam((8, 8, 20 + r * 0.7), (44, -14, 34 + r), "gold", 9)
            m.beam((34, -8, 30 + r * 0.94), (50, -18, 38 + r), "gold", 12)
        else:
            m.knob(0, 0, 19 + r * 1.25, 5)
    m.sign("open_book", -4, 76, 40, 50, "violet")
    if stage > 2:
        m.pennant(58, -5, tall + 38, 28, "purple")


def warehouse(m, stage):
    tall = (50, 58, 66)[stage - 1]
    if stage > 2:
        left, right = m.block(-84, -74, -6, -4, 0, tall + 36, "pine")
        m.hip(-84, -74, -6, -4, tall + 36, 44, "orange", ridge=30)
    left, right = m.block(-66, -54, 66, 52, 0, tall, "oak" if stage < 2 else "chalk")
    left.planks(14, "oak") if stage < 2 else left.timber(5, cross=(0, 4))
    right.planks(14, "oak") if stage < 2 else right.timber(4, cross=(0, 3))
    left.form(left.arch(42, 0, 48, tall - 8), "wood")
    left.line(f"M66 0L66 {tall - 9}M44 4L64 {tall - 18}M88 4L68 {tall - 18}", tones("walnut")[2], 2.6)
    end = m.gable(-66, -54, 66, 52, tall, 74, "orange", "x", 11, "oak" if stage < 2 else "chalk")
    end.rect(40, 12, 26, 28, "coal")
    if stage > 1:  # the hoist
        m.beam((62, -1, tall + 62), (106, -1, tall + 62), "wood", 5.5)
        m.line(f"M{m.p(100, -1, tall + 60)}L{m.p(100, -1, 54)}", width=2)
        m.crate(91, -10, 36, 19)
    m.sign("barrel", -4, 66, tall + 26, 48, "orange")
    m.barrel(84, 44), m.barrel(96, 56), m.barrel(80, 62)
    if stage > 1:
        m.crate(-78, 66, 0, 22), m.crate(-52, 72, 0, 18, "oak"), m.crate(-74, 70, 22, 15, "oak")


def watchtower(m, stage):
    high = (120, 150, 186)[stage - 1]
    left, right = m.block(-48, -48, 48, 48, 0, 26, "rubble")
    left.stones(6, "rubble"), right.stones(6, "rubble", 3)
    left.door(48, 26, 25)
    with m.on(0, 0, 26):
        m.drum(0, 0, 0, 28, high, "chalk" if stage > 2 else "rubble", low=36)
        m.round_stones(0, 0, 0, 29, high, "rubble", 12)
        for i in range(stage + 1):
            m.slot(0, 0, 34 + i * 38, 30, (-0.4, 0.2, -0.2, 0.3)[i], 10, 19)
        m.drum(0, 0, high, 46, 18, "oak", "wood", 34)
        for dx, dy in ((-26, -26), (-30, 28), (28, -30)):
            m.beam((dx, dy, high + 18), (dx, dy, high + 52), "wood", 5)
        m.drum(0, 0, high + 18, 13, 8, "iron", "coal")
        fire(m, 0, 0, high + 24, 1)
        m.movers.append(("beacon", *m.at(0, 0, high + 20), 0.5))  # while someone marches on the city
        m.beam((30, 30, high + 18), (30, 30, high + 52), "wood", 5)
        m.cone(0, 0, high + 50, 54, 62 + stage * 8, "slate")
        m.pennant(0, 0, high + 112 + stage * 8, 34, "blue", 38)
    m.sign("eye", 0, 52, 78, 46, "blue")


def fire(m, x, y, z, k=1):
    sx, sy = m.at(x, y, z)
    m.at(x, y, z + 28 * k)
    for tone, q in ("orange", k), ("glow", k * 0.58):
        m.form(
            (
                f"M{sx - 9 * q:.1f} {sy:.1f}q{-4 * q:.1f} {-12 * q:.1f} {4 * q:.1f} {-18 * q:.1f}q0"
                f" {6 * q:.1f} {3 * q:.1f} {6 * q:.1f}q0 {-10 * q:.1f} {5 * q:.1f} "
                f"{-16 * q:.1f}q{1 * q:.1f} {10 * q:.1f} {6 * q:.1f} {14 * q:.1f}q{3 * q:.1f} {8 * q:.1f} "
                f"{-2 * q:.1f} {14 * q:.1f}Z"
            ),
            tone,
            "right",
            1.3 if q == k else 0,
        )


def war_hall(m, stage):
    r, tall = (60, 66, 70)[stage - 1], (38, 44, 54)[stage - 1]
    m.drum(0, 0, 0, r + 22, 8, "slab")
    with m.on(0, 0, 8):
        m.drum(0, 0, 0, r, tall, "rubble")
        m.round_stones(0, 0, 0, r, tall, "rubble", 14)
        for t in (-0.78, 0.8):
            m.slot(0, 0, 14, r, t, 16, 24)
        sx, sy = m.at(0, 0)
        y = sy + r * 0.707
        m.form(f"M{sx - 20:.1f} {y:.1f}v-20q0-18 20-18t20 18v20q-20 3-40 0Z", "wood")
        m.form(f"M{sx - 14:.1f} {y:.1f}v-19q0-13 14-13t14 13v19q-14 2-28 0Z", "coal")
        m.cone(0, 0, tall - 4, r + 18, 100 + stage * 10, "crimson", 5, 0.3)
        for k in (-0.62, 0.0, 0.62):  # seams of gold
            m.line(
                "M{:.1f} {:.1f}Q{:.1f} {:.1f} {:.1f} {:.1f}".format(
                    sx + (r + 18) * 1.2 * k,
                    sy - tall + 4 + (r + 18) * 0.7 * (1 - k * k) ** 0.5,
                    sx + (r + 18) * 0.3 * k,
                    sy - tall - 26,
                    *m.at(0, 0, tall + 92 + stage * 10),
                ),
                "gold",
                3.4,
            )
        m.pennant(0, 0, tall + 94 + stage * 10, 38, "gold", 40)
    for x, y in ((-70, 78), (78, -70))[:stage]:
        m.pennant(x, y, 0, 84, "crimson", 34)
    m.sign("horn", 62, 62, 50 + tall, 50, "crimson")


def embassy(m, stage):
    tall = (50, 58, 64)[stage - 1]
    m.block(-80, -66, 76, 66, 0, 8, "slab")
    with m.on(0, 0, 8):
        for x, y in ((-60, -44),) + (((58, -44),) if stage > 1 else ()):
            with m.on(x, y):
                m.block(-18, -18, 18, 18, 0, tall + 40, "chalk", shadow=False)[0].window(18, tall + 8)
                m.hip(-18, -18, 18, 18, tall + 40, 52, "teal", rows=4)
                m.knob(0, 0, tall + 92, 4)
        left, right = m.block(-54, -44, 54, 36, 0, tall, "chalk")
        left.windows(5, 22, high=24), right.windows(3, 22, high=24)
        left.door(54, 28, 42, "teal")
        m.hip(-54, -44, 54, 36, tall, 48, "teal", ridge=52)
        if stage > 2:
            with m.on(0, -4, tall + 30):
                m.drum(0, 0, 0, 20, 22, "chalk"), m.cone(0, 0, 20, 26, 44, "teal"), m.knob(0, 0, 64, 5)
    m.pennant(-52, 78, 0, 100, "blue", 42)
    m.pennant(62, 70, 0, 100, "gold", 42)
    m.sign("hand_shake", 4, 56, tall + 34, 50, "teal")


def market(m, stage):
    stalls = [
        (-46, -44, "crimson", "apple"),
        (44, -44, "blue", "cheese"),
        (-46, 44, "gold", "bread"),
        (44, 40, "green", "sack"),
    ]
    if stage > 2:
        with m.on(0, 0):
            m.drum(0, 0, 0, 15, 92, "chalk"), m.cone(0, 0, 92, 24, 54, "orange"), m.knob(0, 0, 146, 4)
    for i, (x, y, tone, goods) in enumerate(stalls[: 1 + stage] if stage < 3 else stalls):
        with m.on(x, y):
            stall(m, tone)
            m.emblem(goods, *m.at(2, 30, 28), 26)
    m.pole(90, 62, 0, 62, "wood", 5)
    m.sign("scales", 90, 62, 66, 46, "orange")
    m.barrel(88, 4), m.barrel(92, 20)
    m.crate(-96, 4, 0, 18)


def stall(m, tone):
    left, right = m.block(-30, -20, 30, 22, 0, 20, "oak")
    left.planks(10, "oak")
    for x, y in ((-30, -20), (30, -20), (-30, 22), (30, 22)):
        m.beam((x, y, 18), (x, y, 48), "wood", 3.6)
    left, right = m.block(-30, -20, 30, 22, 18, 3, "pine", shadow=False)
    # a striped awning
    a, b, low, top = 36, 30, 44, 72
    for i in range(6):
        x0, x1 = -a + i * a / 3, -a + (i + 1) * a / 3
        look = tone if i % 2 == 0 else "white"
        m.form(m.poly((x0, b, low), (x1, b, low), (x1, 0, top), (x0, 0, top)), look, "left", 1.2)
        sx, sy = m.at(x0, b, low)
        ex, ey = m.at(x1, b, low)
        m.form(
            (
                f"M{sx:.1f} {sy:.1f}L{ex:.1f} {ey:.1f}Q{ex:.1f} {ey + 11:.1f} {(sx + ex) / 2:.1f} "
                f"{(sy + ey) / 2 + 10:.1f}Q{sx:.1f} {sy + 9:.1f} {sx:.1f} {sy:.1f}Z"
            ),
            look,
            "left",
            1.2,
        )
    m.form(m.poly((a, b, low), (a, -b, low), (a, 0, top)), tone, "right", 1.4)


def tavern(m, stage):
    """Its upper floor leans out over the lower one."""
    low, high = 44, (40, 46, 50)[stage - 1]
    left, right = m.block(-52, -46, 48, 42, 0, low, "rubble")
    left.stones(7, "rubble"), right.stones(6, "rubble", 4)
    left.door(30, 28, 38), left.window(74, 14, 18, 18), right.window(44, 14, 20, 18)
    left, right = m.block(-60, -54, 56, 50, low, high, "chalk", shadow=False)
    left.timber(5, cross=(0, 4)), right.timber(4, cross=(1,))
    left.window(36, 10, 13, 18), left.window(82, 10, 13, 18), right.window(26, 10, 13, 18), right.window(78, 10, 13, 18)
    m.block(-46, -40, -26, -20, low + high + 26, 60, "tile")
    end = m.gable(-60, -54, 56, 50, low + high, 80, "shingle", "y" if stage < 3 else "x", 10)
    end.window(52, 18, 13, 20)
    if stage > 1:  # a dormer
        with m.on(56 if stage < 3 else 0, 0 if stage < 3 else 50, low + high):
            pass
    m.sign("mug", 14, 66, low + high * 0.2, 50, "wood")
    m.barrel(70, 60), m.barrel(80, 46), m.barrel(-62, 62, 0, 10, 22)
    if stage > 1:
        for x in (-20, 4):
            m.block(x, 72, x + 18, 86, 0, 12, "oak", shadow=False)
        m.pennant(56 if stage > 2 else -2, 0 if stage > 2 else 50, low + high + 78, 26, "orange")


def smithy(m, stage):
    tall = (44, 50, 58)[stage - 1]
    left, right = m.block(-62, -56, 52, 30, 0, tall, "rubble")
    left.stones(9, "rubble"), right.stones(7, "rubble", 3)
    left.form(left.arch(22, 0, 52, tall - 4), "wood")
    left.form(left.arch(27, 0, 42, tall - 10), "orange", 0)
    left.form(left.arch(33, 0, 30, tall - 20), "glow", 0)
    right.window(43, 14, 18, 18, "orange")
    m.hip(-62, -56, 52, 30, tall, 56, "dark", ridge=36, rows=4)
    high = tall + (62, 76, 92)[stage - 1]
    with m.on(22, -34):
        m.block(-13, -13, 13, 13, tall + 4, high - tall, "tile")
        m.block(-17, -17, 17, 17, high, 9, "rubble", "coal")
    if stage > 2:
        with m.on(-40, -36):
            m.block(-9, -9, 9, 9, tall + 8, 56, "tile"), m.block(-12, -12, 12, 12, tall + 62, 7, "rubble", "coal")
    m.shade(20, 66, 34)
    m.drum(8, 62, 0, 15, 16, "wood")
    m.emblem("anvil", *m.at(8, 62, 34), 52)
    m.barrel(62, 48, 0, 10, 20)
    m.sign("hammer", 60, -10, tall + 22, 46, "orange")
    if stage > 1:
        rack(m, -66, 62)


def fountain(m, stage):
    r = (62, 68, 74)[stage - 1]
    m.drum(0, 0, 0, r + 18, 7, "slab")
    with m.on(0, 0, 7):
        m.drum(0, 0, 0, r, 18, "chalk", "water")
        sx, sy, rx, ry = m.arc(0, 0, 18, r)
        m.line(
            f"M{sx - rx + 9:.1f} {sy:.1f}A{rx - 9:.1f} {ry - 5:.1f} 0 1 1 {sx + rx - 9:.1f} {sy:.1f}", "#2a78a8", 3, 0.7
        )
        m.line(
            f"M{sx - rx * .6:.1f} {sy + ry * .3:.1f}q10 7 22 7M{sx + rx * .3:.1f} {sy + ry * .5:.1f}q12-1 20-6",
            "#ffffff",
            2.6,
            0.8,
        )
        m.ring(0, 0, 18, r, "chalk", 5)
        m.drum(0, 0, 14, 11, 40, "chalk", low=16, shadow=False)
        m.drum(0, 0, 50, 34, 11, "chalk", "water", 16, False)
        if stage > 1:
            m.drum(0, 0, 58, 7, 28, "chalk", low=9, shadow=False)
            m.drum(0, 0, 84, 20, 8, "chalk", "water", 9, False)
        top = 62 if stage < 2 else 92
        for i, w in enumerate((30, 17) if stage > 1 else (30,)):
            x, y = m.at(0, 0, 56 if i == 0 else 88)
            for k in (-1, 1):
                m.line(f"M{x + k * w:.1f} {y + 5:.1f}q{k * 14} 4 {k * 15} {30 if i == 0 else 24}", "#dff6ff", 5, 0.85)
            m.line(f"M{x:.1f} {y + w * .55:.1f}v26", "#dff6ff", 5, 0.8)
        m.emblem("coin", *m.at(0, 0, top + 20), 42)


def square(m, stage):
    """Armies gather around the column of the empire."""
    half = 88
    left, right = m.block(-half, -half, half, half, 0, 10, "slab")
    m.line(
        m.poly(
            (-half + 14, half - 14, 10),
            (half - 14, half - 14, 10),
            (half - 14, -half + 14, 10),
            (-half + 14, -half + 14, 10),
        ),
        "#c79a4e",
        4,
    )
    sx, sy = m.at(0, 0, 10)
    m.form(disc(sx, sy, 62, 35.8), "earth", "top", 1.6)
    m.form(disc(sx, sy, 48, 27.7), "slab", "top", 1.6)
    with m.on(0, 0, 10):
        for x, y in ((-74, -74),) + (((-74, 74), (74, -74)) if stage > 1 else ()):
            m.pennant(x, y, 0, 84, "crimson", 38)
        m.block(-24, -24, 24, 24, 0, 12, "chalk", shadow=False)
        m.block(-17, -17, 17, 17, 12, 14, "chalk", shadow=False)
        high = (54, 76, 96)[stage - 1]
        m.drum(0, 0, 26, 10, high, "chalk", low=13, shadow=False)
        m.block(-14, -14, 14, 14, 26 + high, 9, "gold", shadow=False)
        m.emblem("crown" if stage > 2 else "shield:crimson,gold", *m.at(0, 0, 58 + high), 50)


INNER = {
    403000: college,
    404000: warehouse,
    417000: watchtower,
    424000: stable,
    423000: barracks,
    425000: archery,
    426000: siege,
    416000: traps,
    402000: embassy,
    401000: market,
    407000: war_hall,
    431000: tavern,
    429000: smithy,
    428000: fountain,
    427000: square,
}
