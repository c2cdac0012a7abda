"""What moves about the buildings, and the layouts that put them together with their pictures."""
import math

from city_solids import Model, tones
from draw import disc

FLAG_FRAMES = 6
FLAGS = ("crimson", "blue", "gold", "green", "purple", "orange")


def flag(tone, phase):
    """Waves to the right of its pole; the pole's top is at 0, 0."""
    m = Model()
    w = lambda x: math.sin(phase * math.tau / FLAG_FRAMES - x / 6.5) * x * 0.1
    up = [(x, w(x) + x * 0.06) for x in (0, 8, 16, 24, 34)]
    down = [(x - (7 if x == 34 else 0), y + 17 - x * 0.06) for x, y in up]
    mid = 27, (up[-1][1] + down[-1][1]) / 2

    def through(points):
        d = ""
        for (x0, y0), (x1, y1) in zip(points, points[1:]):
            d += f"Q{x0 + (x1 - x0) * .5:.1f} {y0:.1f} {x1:.1f} {y1:.1f}" if d else f"L{x1:.1f} {y1:.1f}"
        return d

    m.form(
        f"M0 0{through(up)}L{mid[0]} {mid[1]:.1f}L{down[-1][0]} {down[-1][1]:.1f}{through(down[::-1])}Z",
        tone,
        "left",
        1.8,
    )
    m.line("M" + "L".join(f"{x + .5:.1f} {y + 3.4:.1f}" for x, y in up[:4]), tones(tone)[0], 2, 0.9)
    m.line("M" + "L".join(f"{x + .5:.1f} {y - 3.4:.1f}" for x, y in down[:4]), tones("gold")[1], 2.2, 0.95)
    m.box = [-1, -8, 38, 24]
    return m


def sails():
    m = Model()
    for i in range(4):
        a = math.radians(45 + i * 90)
        c, s = math.cos(a), math.sin(a)
        at = lambda x, y: f"{x * c - y * s:.1f} {x * s + y * c:.1f}"
        m.form(f"M{at(14, 2)}L{at(54, 2)}L{at(54, 17)}L{at(14, 13)}Z", "cream", "left")
        m.line(
            "".join(f"M{at(x, 2)}L{at(x, 15)}" for x in (24, 34, 44)) + f"M{at(14, 8)}L{at(54, 9)}",
            tones("oak")[2],
            1.6,
        )
        m.cord(f"M{at(0, 0)}L{at(57, 0)}", "wood", 3.6)
    m.form(disc(0, 0, 6), "iron", "round")
    m.box = [-62, -62, 62, 62]
    return m


def cog():
    m = Model()
    teeth = []
    for i in range(40):
        r = 30 if i % 4 < 2 else 24
        a = math.tau * i / 40
        teeth.append(f"{math.cos(a) * r:.1f} {math.sin(a) * r:.1f}")
    m.form("M" + "L".join(teeth) + "Z", "oak", "left")
    m.form(disc(0, 0, 15), "coal", "plain")
    m.line("M-22 0H22M0-22V22", tones("oak")[1], 5)
    m.form(disc(0, 0, 5), "iron", "round")
    m.box = [-32, -32, 32, 32]
    return m


def puff():
    m = Model()
    m.parts.append(
        '<path d="M-16 6Q-26-2-16-10-14-22 0-20 14-22 16-10 26-4 17 6 6 14 0 9-10 13-16 6Z" fill="#fff8ea"'
        ' fill-opacity=".85" stroke="none"/><path d="M-14 6Q0 2 15 5 6 14 0 9-10 13-14 6Z" fill="#c9b79c"'
        ' fill-opacity=".6" stroke="none"/>'
    )
    m.see(-24, -22), m.see(24, 14)
    return m


def scaffold(half, high, floors):
    """Stands before a building under work: one sees through it."""
    m = Model()
    h = high / floors
    for side in 0, 1:  # along the left front, then the right one
        spot = (lambda t, z: (t, half, z)) if side == 0 else (lambda t, z: (half, -t, z))
        posts = [-half + half * k for k in (0, 1, 2)]
        for t in posts:
            m.beam(spot(t, 0), spot(t, high + 12), "pine", 4.6)
        for i in range(1, floors + 1):
            a, b = spot(-half - 6, i * h), spot(half + 6, i * h)
            out = (0, 12) if side == 0 else (12, 0)
            m.form(
                m.poly(a, b, (b[0] + out[0], b[1] + out[1], b[2]), (a[0] + out[0], a[1] + out[1], a[2])), "pine", "top"
            )
            m.beam(a, b, "oak", 3.6)
        m.beam(spot(posts[0], 2), spot(posts[1], h), "oak", 3), m.beam(spot(posts[2], 2), spot(posts[1], h), "oak", 3)
    # a ladder, planks and a bucket
    for dx in (-5, 5):
        m.beam((-half * 0.5 + dx, half + 18, 0), (-half * 0.5 + dx, half + 6, h + 8), "wood", 2.6)
    for i in range(1, 6):
        z = h * i / 5
        y = half + 18 - 12 * i / 5
        m.line(f"M{m.p(-half * .5 - 5, y, z)}L{m.p(-half * .5 + 5, y, z)}", tones("wood")[2], 2.4)
    m.crate(half * 0.3, half + 4, h, 13, "oak"), m.barrel(half + 8, -half * 0.4, h, 5, 11)
    return m


SCAFFOLDS = {"small": (60, 72, 2), "middle": (104, 112, 2), "large": (250, 250, 3)}


def draw_movers():
    for tone in FLAGS:
        for i in range(FLAG_FRAMES):
            flag(tone, i).save(f"city/moving/flag_{tone}_{i}")
    sails().save("city/moving/sails"), cog().save("city/moving/gear"), puff().save("city/moving/puff")
    for name, look in SCAFFOLDS.items():
        scaffold(*look).save(f"city/moving/scaffold_{name}")


def still(m):
    """Draws the first look of what moves into the picture, for where it is shown alone."""
    for kind, x, y, size in m.movers:
        part = flag(kind[5:], 1) if kind.startswith("flag") else {"sails": sails, "gear": cog}[kind]()
        ids = {key: f"f{len(m.defs) + i}" for i, key in enumerate(part.defs)}
        text = "".join(part.parts)
        for key, new in ids.items():
            if key in m.defs:
                new = m.defs[key]
            else:
                m.defs[key] = new
            text = text.replace(f"#{part.defs[key]})", f"#_{new})")
        m.parts.append(f'<g transform="translate({x:.1f} {y:.1f})scale({size:.2f})">{text.replace("#_", "#")}</g>')
