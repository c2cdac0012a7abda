"""The castle, the city's wall and what stands alone: the gatehouse, the ship, the statue, the shops at the wayside."""
from city_solids import Wall, moved, tones
from city_town import tower, wheel
from draw import INK, TONES, disc


def keep(m, x, y, z, half, high, look, peak, rows=5, lights=2, banner=False):
    """A square tower with a steep roof behind battlements."""
    wall = look["wall"]
    with m.on(x, y, z):
        left, right = m.block(-half, -half, half, half, 0, high, wall, shadow=False)
        left.stones(int(high * half / 700), wall), right.stones(int(high * half / 900), wall, 4)
        for side in left, right:
            for i in range(2):
                side.windows(
                    lights, high - 36 - i * 48, w=12, high=23, frame="gold" if look["trim"] == "gold" else "wood"
                )
        if banner:
            left.banner(half, high - 66, 30, 62, look["banner"]), right.banner(half, high - 66, 30, 62, look["banner"])
        out = half + 6
        m.block(-out, -out, out, out, high, 10, wall, shadow=False)
        if look["trim"] == "gold":
            m.cord(f"M{m.p(-out, out, high + 1)}L{m.p(out, out, high + 1)}L{m.p(out, -out, high + 1)}", "gold", 3.4)
        with m.inside():
            m.merlons((-out, half - 1), (out, half - 1), high + 10, wall, 13, 11)
            m.merlons((half - 1, -out), (half - 1, out), high + 10, wall, 13, 11)
        m.hip(-half + 5, -half + 5, half - 5, half - 5, high + 12, peak, look["roof"], 6, rows=rows)


def curtain(m, a, b, high, look, banners=0, thick=16):
    """A wall with battlements from a to b, along x or along y."""
    (x0, y0), (x1, y1), wall = a, b, look["wall"]
    along = x0 != x1
    box = (x0, y0 - thick, x1, y0) if along else (x0 - thick, y0, x0, y1)
    left, right = m.block(*box, 0, high, wall)
    side = left if along else right
    side.stones(int(side.width / 20), wall, int(side.width))
    side.line(f"M0 {high - 9}L{side.width:.1f} {high - 9}", tones(wall)[2], 2.2, 0.6)
    for i in range(banners):
        side.banner(side.width * (i + 0.5) / banners, high - 12, 26, 44, look["banner"])
    with m.inside():
        if along:
            m.merlons((x0, y0 - 8), (x1, y0 - 8), high, wall, 15, 12)
        else:
            m.merlons((x0 - 8, y0), (x0 - 8, y1), high, wall, 15, 12)


LOOKS = [
    {"wall": "rubble", "roof": "tile", "trim": "iron", "banner": "crimson", "flag": "crimson"},
    {"wall": "chalk", "roof": "royal", "trim": "iron", "banner": "royal", "flag": "blue"},
    {"wall": "chalk", "roof": "royal", "trim": "gold", "banner": "royal", "flag": "blue"},
    {"wall": "chalk", "roof": "royal", "trim": "gold", "banner": "crimson", "flag": "gold"},
]


def castle(m, stage, look=None):
    """A hill of towers: at first a keep within a wall, at last the pride of the land."""
    look = look or LOOKS[stage - 1]
    wall, roof, flag = look["wall"], look["roof"], look["flag"]
    half, h = (150, 172, 190, 196)[stage - 1], (46, 52, 56, 58)[stage - 1]
    spire = lambda x, y, z, r, high, peak, lights=1, flag=None: round_tower(
        m, x, y, z, r, high, peak, look, lights, flag
    )
    m.block(-half - 40, -half - 40, half + 40, half + 40, 0, 14, "slab")
    with m.on(0, 0, 14):
        spire(-half, -half, 0, 30, h + 60, 76)
        spire(half, -half, 0, 30, h + 40 + stage * 6, 74, 1, flag)
        spire(-half, half, 0, 30, h + 40 + stage * 6, 74, 1, flag)
        if stage == 1:
            keep(m, -10, -10, 0, 58, 128, look, 112)
            m.pennant(-10, -10, 238, 40, flag, 44)
            left, right = m.block(62, -96, 122, -10, 0, 46, "chalk")
            right.timber(4)
            m.gable(62, -96, 122, -10, 46, 40, roof, "y", 8)
        else:  # an upper court, from which the great towers rise
            top, up = half - 62, (34, 44, 50)[stage - 2]
            high = (150, 176, 196)[stage - 2]
            if stage > 2:
                spire(-86, -86, up, 34, high + 96, 118, 3, flag)
            left, right = m.block(-top, -top, top, top, 0, up, wall, "slab")
            left.stones(7, wall), right.stones(8, wall)
            with m.inside():
                m.merlons((-top, top - 8), (top, top - 8), up, wall, 15, 11)
                m.merlons((top - 8, -top), (top - 8, top), up, wall, 15, 11)
            with m.on(0, 0, up):
                hall = 78 if stage < 4 else 92
                left, right = m.block(16, -top + 10, top - 14, -16, 0, hall, wall, shadow=False)
                right.windows(3, 30, w=13, high=32)
                m.gable(16, -top + 10, top - 14, -16, hall, 62, roof, "y", 8, wall)
                left, right = m.block(-top + 10, 16, -16, top - 14, 0, hall, wall, shadow=False)
                left.windows(2, 30, w=13, high=32)
                m.gable(-top + 10, 16, -16, top - 14, hall, 62, roof, "x", 8, wall)
                keep(m, -6, -6, 0, 54, high, look, 124, 6, 2, stage > 2)
                m.pennant(-6, -6, high + 134, 44, flag, 50)
                if stage > 3:
                    spire(-top + 14, top - 10, 0, 20, high - 70, 78), spire(top - 10, -top + 14, 0, 20, high - 70, 78)
        curtain(m, (half, -half + 24), (half, half - 26), h, look, 0 if stage < 2 else 3)
        curtain(m, (-half + 24, half), (half - 26, half), h, look)
        gatehouse(m, -8, half, h, look, stage)
        spire(half, half, 0, 37, h + 36 + stage * 6, 90, 1, flag)


def round_tower(m, x, y, z, r, high, peak, look, lights=1, flag=None):
    with m.on(x, y, z):
        tower(m, r, high, look["wall"], look["roof"], peak, lights, flag)
        if look["trim"] == "gold":
            m.ring(0, 0, high + 2, r * 1.02, "gold", 3.4)


def gatehouse(m, x, y, h, look, stage):
    wall = look["wall"]
    for dx in (-46, 46):
        round_tower(m, x + dx, y + 4, 0, 22, h + 40, 62, look, 1)
        if dx < 0:
            left, right = m.block(x - 31, y - 22, x + 31, y + 10, 0, h + 26, wall)
            left.form(left.arch(7, 0, 48, 64), "wood")
            left.form(left.arch(13, 0, 36, 56), "coal")
            left.line("M22 0L22 49M31 0L31 55M40 0L40 49M14 17L48 17M14 34L48 34", "#b8873c", 2.6)
            with m.inside():
                m.merlons((x - 31, y + 2), (x + 31, y + 2), h + 26, wall, 13, 11)
            if stage > 1:
                m.emblem("shield:blue,gold" if stage < 4 else "crown", *m.at(x, y + 10, h + 12), 32)


# The city's wall runs from the upper right to the lower left; its pieces come in five pictures a level.

WALLS = {  # level: wall, roof, height, flag
    1: ("oak", "shingle", 44, None),
    2: ("rubble", "shingle", 54, None),
    3: ("rubble", "tile", 62, "crimson"),
    4: ("chalk", "royal", 70, "blue"),
    5: ("chalk", "royal", 78, "gold"),
}
SEGMENT = 70


def wall_piece(m, piece, level):
    wall, roof, high, flag = WALLS[level]
    half = SEGMENT / 2
    if piece == 4:  # along the front
        if level == 1:
            m.shadow(-8, -half, 8, half, high)
            for i in range(7):
                y = -half + 5 + i * 10
                m.beam((0, y, 0), (0, y, high), "wood", 8.5)
                sx, sy = m.at(0, y, high)
                m.form(
                    f"M{sx - 5.6:.1f} {sy + 1:.1f}L{sx:.1f} {sy - 12:.1f}L{sx + 5.6:.1f} {sy + 1:.1f}Z",
                    "pine",
                    "left",
                    1.4,
                )
            m.beam((5, -half, high * 0.55), (5, half, high * 0.55), "oak", 4)
            return
        m.shadow(-14, -half, 14, half, high)
        far = half + 1  # they overlap a little
        m.form(m.poly((14, far), (14, -far), (14, -far, high), (14, far, high)), wall, "right", 0, False)
        m.form(m.poly((-14, far, high), (14, far, high), (14, -far, high), (-14, -far, high)), wall, "top", 0, False)
        side = Wall(m, (14, half), (14, -half), 0, high, False)
        side.stones(5, wall, 2)
        side.line(f"M0 {high - 10}L{SEGMENT} {high - 10}", tones(wall)[2], 2.2, 0.6)
        side.line(f"M0 0L{SEGMENT} 0", INK, 3.4), side.line(f"M0 {high}L{SEGMENT} {high}", INK, 1.8)
        m.line(f"M{m.p(-14, half, high)}L{m.p(-14, -half, high)}", INK, 3)
        if level > 3:
            side.banner(half, high - 12, 22, 40, "royal", "gold")
        m.merlons((7, -half + 4), (7, half + 4), high, wall, 13, 12)
    elif piece == 3:  # a bastion before the wall
        left, right = m.block(-16, -24, 22, 24, 0, high * 0.8, wall)
        right.stones(3, wall, 3) if level > 1 else right.planks(9, "oak")
        if level > 1:
            m.merlons((15, -24), (15, 24), high * 0.8, wall, 12, 10)
        if level > 2:
            right.banner(24, high * 0.8 - 10, 24, 40, "crimson" if level < 4 else "royal")
    elif piece == 2:
        tower(m, 30, high + 30, wall if level > 1 else "oak", roof, 62, 1, flag)
    elif piece == 1:
        tower(m, 36, high + 58, wall if level > 1 else "oak", roof, 80, 2, flag)
        if level > 4:
            m.ring(0, 0, high + 52, 37, "gold", 4)
    else:
        left, right = m.block(-26, -44, 26, 44, 0, high + 26, wall)
        right.form(right.arch(12, 0, 64, high + 8), "wood")
        right.form(right.arch(18, 0, 52, high), "coal")
        right.line(f"M31 0L31 {high - 6}M44 0L44 {high}M57 0L57 {high - 6}M18 18L70 18M18 36L70 36", "#b8873c", 3)
        if level > 1:
            m.merlons((19, -44), (19, 44), high + 26, wall, 13, 12)
        else:
            m.hip(-26, -44, 26, 44, high + 26, 40, roof, ridge=40, along="y", rows=3)
        m.emblem("shield:crimson,gold" if level < 4 else "shield:blue,gold", *m.at(26, 0, high + 14), 36)


def breach(m):
    """Fallen stones where the wall is broken."""
    for x, y, size in ((-10, -30, 22), (6, -8, 28), (-4, 18, 20), (22, 22, 16), (28, -14, 14), (24, -38, 12)):
        left, right = m.block(x, y, x + size, y + size * 0.8, 0, size * 0.7, "rubble")


def old_gate(m, stage):
    left, right = m.block(-50, -22, 50, 22, 0, 74, "rubble")
    left.gate(50, 46, 56)
    left.stones(8, "rubble")
    m.merlons((-50, 15), (50, 15), 74, "rubble")
    m.bush(-60, 30), m.bush(60, 34)


def ship(m, stage):
    sx, sy = m.at(0, 0)
    f = lambda d, tone, side="left", line=1.8: m.form(d, tone, side, line)
    m.see(-120, 40), m.see(120, -190)
    f("M-118-34Q-96-30-70-26H66Q96-34 112-52Q112-4 70 26Q-20 40-78 18-108 0-118-34Z", "wood")
    f("M-118-34Q-96-30-70-26H66Q96-34 112-52L110-38Q90-20 66-13H-72Q-100-18-116-24Z", "crimson")
    m.line("M-96 0Q-20 16 88 2M-82 14Q-20 28 70 16", tones("walnut")[1], 2.4)
    for x in (-60, -28, 4, 36, 66):
        f(disc(x, -2, 6), "gold", "left", 1.4)
    f("M-120-36L-62-28V-62L-122-72Z", "oak"), f("M-126-78L-58-66V-58L-126-68Z", "gold")
    m.cord("M-30-26V-176", "wood", 6), m.cord("M46-28V-142", "wood", 5)
    f("M-78-158Q-30-166 16-156Q34-104 14-60Q-32-72-80-58Q-58-108-78-158Z", "cream")
    f("M18-128Q48-134 82-126Q96-88 80-50Q48-60 18-48Q34-88 18-128Z", "cream")
    m.line("M-70-130Q-28-138 24-128M-68-92Q-28-100 24-92", "crimson", 9)
    m.line("M30-104Q56-108 88-102", "crimson", 8)
    m.cord("M-82-158Q-30-167 20-156", "wood", 4), m.cord("M14-128Q48-135 86-126", "wood", 4)
    m.emblem("anchor", 4 - 34, -110, 44)
    m.line("M106-50L46-140L-30-174L-116-74", "#5a3a22", 1.6)
    m.mover("flag_crimson", -29, -176, 1)


def black_store(m, stage):
    """A wagon that trades in the evening."""
    m.shadow(-50, -30, 50, 30, 70)
    for x in (-32, 32):
        wheel(m, x, 34, 16)
    left, right = m.block(-52, -30, 52, 30, 16, 48, "violet", shadow=False)
    left.planks(13, "violet")
    left.rect(24, 14, 56, 26, "coal"), left.rect(18, 9, 68, 6, "gold")
    right.window(30, 18, 20, 20)
    m.gable(-52, -30, 52, 30, 64, 36, "black", wall="violet", over=10, rows=3)
    m.emblem("potion", *m.at(-12, 34, 38), 24), m.emblem("skull", *m.at(16, 34, 36), 22)
    m.beam((-52, 44, 46), (-52, 44, 74), "wood", 3)
    m.emblem("lantern", *m.at(-60, 46, 48), 30)
    m.sign("mask", 60, 0, 74, 46, "violet")
    m.crate(70, 40, 0, 20), m.barrel(-76, 30)


def workshop(m, stage):
    """Where materials are made: a wheel in the stream drives its hammers."""
    left, right = m.block(-60, -50, 50, 40, 0, 58, "rubble")
    left.stones(8, "rubble"), right.stones(6, "rubble", 6)
    left.door(74, 30, 40), right.window(46, 20, 18, 20)
    left, right = m.block(-60, -50, 50, 40, 58, 26, "chalk", shadow=False)
    left.timber(4, cross=(0, 3)), right.timber(3)
    m.gable(-60, -50, 50, 40, 84, 66, "slate").window(45, 14, 14, 18)
    with m.on(-30, -30):
        m.block(-12, -12, 12, 12, 104, 40, "tile"), m.block(-15, -15, 15, 15, 144, 7, "rubble", "coal")
    sx, sy = m.at(-38, 50, 34)
    m.mover("gear", sx, sy, 1)
    m.sign("ingots", 58, -5, 96, 46, "blue")
    m.crate(66, 46, 0, 20), m.crate(64, 24, 0, 16, "oak")


def arena(m, stage):
    """Lords prove themselves here."""
    r = 84
    m.shadow(-70, -70, 70, 70, 70)
    m.drum(0, 0, 0, r, 66, "chalk", "slab", shadow=False)
    sx, sy, rx, ry = m.arc(0, 0, 0, r)
    m.form(disc(sx, sy - 66, rx * 0.78, ry * 0.76), "slab", "right")
    m.form(disc(sx, sy - 54, rx * 0.62, ry * 0.56), "earth", "top")
    m.emblem("swords", sx, sy - 58, 44)
    for row, (h, high) in enumerate(((6, 26), (38, 20))):
        for t in (-0.9, -0.6, -0.3, 0, 0.3, 0.6, 0.9):
            if row == 0 and t == 0:
                continue
            m.slot(0, 0, h, r, t, 17, high, "coal", "rubble")
    m.ring(0, 0, 33, r, "slab", 4)
    m.form(f"M{sx - 19:.1f} {sy + ry:.1f}v-26q0-20 19-20t19 20v26q-19 3-38 0Z", "gold")
    m.form(f"M{sx - 13:.1f} {sy + ry:.1f}v-25q0-15 13-15t13 15v25q-13 2-26 0Z", "coal")
    for x, y in ((-r * 0.7, r * 0.7), (r * 0.7, -r * 0.7), (-r * 0.7, -r * 0.7)):
        m.pennant(x, y, 66, 46, "crimson", 34)


def statue(m, stage):
    m.drum(0, 0, 0, 100, 8, "slab"), m.ring(0, 0, 6, 100, "chalk", 3)
    with m.on(0, 0, 8):
        left, right = m.block(-26, -26, 26, 26, 0, 34, "chalk")
        left.rect(8, 8, 36, 16, "gold"), right.stones(3, "chalk")
        m.block(-31, -31, 31, 31, 34, 8, "slab", shadow=False)
        with m.on(0, 0, 42):
            hero(m, *m.at(0, 0))
        for x, y in ((-64, 34), (34, -64), (50, 50)):
            m.bush(x, y, 20)


def hero(m, x, y):
    """Bronze, with sword and shield."""

    def form(d, tone="bronze", side="round"):
        m.form(moved(d, x, y), tone, side, 1.8)

    m.see(x - 40, y - 130), m.see(x + 40, y)
    form("M8 -88L34 -128L39 -130L38 -125L14 -84Z", "gold")
    form("M-16 0L-14 -34L-2 -34L-3 0ZM4 0L3 -34L15 -34L18 0Z")
    form("M-22 -28Q-24 -62 -16 -76Q0 -84 16 -76Q24 -62 24 -26Q0 -18 -22 -28Z")
    form("M12 -74L24 -96L16 -98L4 -78Z")
    form("M-10 -84Q-12 -102 0 -104Q12 -102 11 -84Q0 -78 -10 -84Z")
    form("M-3 -104Q0 -118 12 -112Q6 -108 4 -102Z", "crimson")
    form("M-32 -66Q-20 -72 -8 -66Q-8 -42 -20 -32Q-32 -42 -32 -66Z", "brass")
    m.line(f"M{x - 20:.1f} {y - 62:.1f}v22M{x - 27:.1f} {y - 54:.1f}h14", tones("bronze")[2], 2.6)
    m.line(f"M{x - 8:.1f} {y - 90:.1f}h16", tones("bronze")[2], 3)


SKINS = {  # the looks that may be bought: for the city; a smaller one for the world
    "Node_Skin_H_dress": {
        "wall": "slate_stone",
        "roof": "violet",
        "trim": "gold",
        "banner": "orange",
        "flag": "orange",
    },
    "Node_Skin_H_ALBdress": {"wall": "chalk", "roof": "teal", "trim": "gold", "banner": "violet", "flag": "purple"},
    "Node_Skin_Christmas": {"wall": "ice", "roof": "snow", "trim": "gold", "banner": "crimson", "flag": "crimson"},
}
TONES.update(
    {
        "slate_stone": ("#c8bcd8", "#9488ac", "#5a4e74"),
        "ice": ("#ffffff", "#d4ecf8", "#8cb8d8"),
        "snow": ("#ffffff", "#b4d8f0", "#6a9cc8"),
    }
)
CASTLE = {400000: castle}
ALONE = {
    430000: old_gate,
    432000: ship,
    435000: arena,
    "blackstore": black_store,
    "workshop": workshop,
    "diaox": statue,
}
