#!/usr/bin/env python3
"""Draws what stands on the world map: cities, fields, camps, monuments, and the plates under their names."""
import math
import random

from city_castle import castle, gatehouse, keep, round_tower, statue
from city_fields import OUTER, boulder, crystal, tent
from city_solids import Model, tones
from city_town import fire, stakes
from draw import INK, RES, TONES, disc

LOOK = {"wall": "chalk", "roof": "royal", "trim": "gold", "banner": "royal", "flag": "blue"}
PALACE = {"wall": "white", "roof": "gold", "trim": "gold", "banner": "violet", "flag": "gold"}
HONOR = "crimson", "teal", "violet", "moss"  # the roofs of the four cities


def raiders(m):
    m.block(-130, -130, 130, 130, 0, 6, "earth")
    with m.on(0, 0, 6):
        stakes(m, [(x, -120) for x in range(-120, 121, 20)] + [(-120, y) for y in range(-100, 121, 20)], 54)
        for x, y, tone in ((-50, -44, "crimson"), (50, -50, "brown"), (-46, 54, "brown")):
            with m.on(x, y):
                m.drum(0, 0, 0, 36, 22, tone), m.cone(0, 0, 22, 42, 44, tone, 1)
        fire(m, 40, 40, 0, 1.8)
        m.pole(76, -10, 0, 96, "wood", 5)
        m.emblem("skull", *m.at(76, -10, 104), 44)


def ruins(m):
    """A tower and walls that time has broken."""
    m.block(-120, -120, 120, 120, 0, 6, "moss")
    with m.on(0, 0, 6):
        m.drum(-50, -50, 0, 40, 96, "rubble", "coal")
        m.round_stones(-50, -50, 0, 40, 90, "rubble", 12)
        for x, y, w, d, h in (
            (-10, -96, 96, 20, 54),
            (-104, 8, 20, 90, 38),
            (36, 60, 70, 18, 26),
            (70, -40, 18, 60, 44),
        ):
            left, right = m.block(x, y, x + w, y + d, 0, h, "rubble")
            left.stones(4, "rubble"), right.stones(3, "rubble")
        for x, y, s in ((10, 10, 22), (-20, 66, 26), (96, 84, 20), (-84, -104, 24)):
            m.bush(x, y, s)
        m.emblem("chest", *m.at(24, 16, 14), 44)


def camp(m):
    for x, y in ((-40, -30), (36, -36), (-30, 40)):
        with m.on(x, y):
            m.shadow(-26, -26, 26, 26, 40)
            m.hip(-24, -24, 24, 24, 4, 52, "cream" if x < 0 else "royal", 4, rows=2, sag=0.3)
    fire(m, 26, 26, 0, 1.2)
    m.pennant(0, 0, 0, 80, "blue", 34)


def gold_mine(m):
    boulder(m, -10, -16, 60, 50, 62, "rubble")
    for x, y, h, lean in ((-40, 20, 40, -0.4), (-10, 30, 56, 0), (26, 20, 44, 0.4), (44, -6, 34, 0.6)):
        crystal(m, x, y, 0, h, "gold", lean)


def fir(m):
    m.pine(0, 0, 190, "leaf")
    for i, (x, y) in enumerate(((-24, -60), (20, -70), (-8, -96), (30, -38), (-36, -34), (10, -130), (2, -52))):
        sx, sy = m.at(0, 0)
        m.form(disc(sx + x, sy + y, 7), ("gold", "crimson", "royal")[i % 3], "round", 1.4)
    sx, sy = m.at(0, 0, 226)
    star = [
        (
            sx + math.sin(math.tau * i / 10) * (16 if i % 2 == 0 else 7),
            sy - math.cos(math.tau * i / 10) * (16 if i % 2 == 0 else 7),
        )
        for i in range(10)
    ]
    m.see(sx, sy - 18)
    m.form("M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in star) + "Z", "gold", "round")


THINGS = {  # name: drawing, scale
    # As the city looks from level to level: who leaves it knows it from outside.
    "world/castle1": (lambda m: castle(m, 1), 0.56),
    "world/castle5": (lambda m: castle(m, 1), 0.62),
    "world/castle10": (lambda m: castle(m, 2), 0.58),
    "world/castle15": (lambda m: castle(m, 2), 0.62),
    "world/castle20": (lambda m: castle(m, 3), 0.6),
    "world/castle25": (lambda m: castle(m, 3), 0.64),
    "world/castle30": (lambda m: castle(m, 4), 0.64),
    "world/resrobots": (raiders, 0.95),
    "world/ruins": (ruins, 0.95),
    "world/camp": (camp, 0.9),
    "world/palace": (lambda m: castle(m, 4, PALACE), 1.25),
    "world/statue": (lambda m: statue(m, 1), 0.9),
    "world/ChriTree": (fir, 1),
    "world/resource_10001": (lambda m: OUTER[415000](m, 3), 1.05),
    "world/resource_10002": (lambda m: OUTER[413000](m, 2), 1.05),
    "world/resource_10003": (lambda m: OUTER[414000](m, 2), 1.05),
    "world/resource_10004": (lambda m: OUTER[412000](m, 2), 1.05),
    "world/resource_10005": (gold_mine, 1.05),
    **{
        f"world/HonorCity_{i + 1}": (lambda m, roof=roof: castle(m, 3, LOOK | {"roof": roof, "banner": roof}), 0.9)
        for i, roof in enumerate(HONOR)
    },
}


def flat(name, width, height, content):
    file = RES / f"{name}.svg"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" fill="none" stroke="{INK}"'
        f' stroke-width="2" stroke-linejoin="round" stroke-linecap="round">{content}</svg>\n'
    )


def plate(name, light, dark):
    flat(
        name,
        120,
        38,
        f'<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="{light}"/><stop offset="1" stop-color="{dark}"/>'
        '</linearGradient></defs><rect x="2" y="3" width="116" height="33" rx="12" fill="#3a2414" fill-opacity=".35"'
        ' stroke="none"/><rect x="2" y="2" width="116" height="31" rx="12" fill="url(#a)"/>'
        '<path d="M14 6H106" stroke="#fff" stroke-opacity=".45"/>',
    )


def flag_mark(name, tone):
    light, middle, dark = TONES[tone]
    flat(
        f"world/occupate_{name}",
        56,
        76,
        f'<path d="M12 74V6" stroke-width="7"/><path d="M12 74V6" stroke="#a06a3a" stroke-width="3.4"/><path d="M14 8Q30 0'
        f' 50 10L42 22 50 36Q30 28 14 36Z" fill="{middle}"/><path d="M17 12Q30 5 44 11" stroke="{light}"/><circle cx="12"'
        f' cy="6" r="4" fill="#eeb93e"/>',
    )


def shield(name, light, rim):
    flat(
        name,
        340,
        300,
        f'<defs><radialGradient id="a" cy=".62"><stop offset=".55" stop-color="{light}" stop-opacity=".05"/><stop'
        f' offset="1" stop-color="{light}" stop-opacity=".55"/></radialGradient></defs><path d="M6 214C6 96 78 6 170 6S334'
        f' 96 334 214Q334 294 170 294T6 214Z" fill="url(#a)" stroke="{rim}" stroke-opacity=".8" stroke-width="3"/><path'
        ' d="M60 96Q92 46 140 32M46 128L52 112" stroke="#fff" stroke-width="9" stroke-opacity=".7"/>',
    )


def trodden(name, width, height, seed):
    """Earth that feet and carts have worn bare, as under the city's houses."""
    pick = random.Random(seed)
    sway = [pick.uniform(0.93, 1.05) for _ in range(18)]

    def blob(grow, dy=0):
        points = []
        for i, k in enumerate(sway):
            turn = math.tau * i / len(sway)
            across, down = (abs(v) ** 1.14 * math.copysign(1, v) for v in (math.cos(turn), math.sin(turn)))
            points.append(
                (
                    width / 2 + across * (width / 2 - 12 + grow) * k,
                    height / 2 + dy + down * (height / 2 - 10 + grow * 0.6) * k,
                )
            )
        middles = [((a[0] + b[0]) / 2, (a[1] + b[1]) / 2) for a, b in zip(points, points[1:] + points[:1])]
        path = "M{:.0f} {:.0f}".format(*middles[-1])
        return path + "".join("Q{:.0f} {:.0f} {:.0f} {:.0f}".format(*a, *b) for a, b in zip(points, middles)) + "Z"

    flat(
        name,
        width,
        height,
        f'<defs><radialGradient id="a"><stop offset=".2" stop-color="#f0dcaa"/><stop offset=".65" stop-color="#e6ca90"/><stop'
        f' offset="1" stop-color="#d9b878"/></radialGradient></defs><g stroke="none"><path d="{blob(8)}" fill="#5f7a34"'
        f' fill-opacity=".35"/><path d="{blob(3, 1)}" fill="#b18a50"/><path d="{blob(0)}" fill="url(#a)"/></g>',
    )


# What the map of the whole kingdom is marked with: pins by whose place it is.
PINS = {
    "point_self": ("gold", "M12 26V15H15V18H18.500V15H21.500V18H25V15H28V26Z"),
    "point_leader": ("purple", "M11 25L10 14 15.500 18 20 12 24.500 18 30 14 29 25Z"),
    "point_friend": ("teal", "M20 12A4.500 4.500 0 1 1 19.900 12ZM11.500 28Q12 21.500 20 21.500T28.500 28Z"),
    "like": (
        "orange",
        "M20 10.500L22.900 16.700 29.500 17.500 24.600 22.100 25.900 28.700 20 25.400 14.100 28.700 15.400 22.100 10.500 17.500 17.100 16.700Z",
    ),
    "friend": ("green", "M20 28Q9 20 11.500 14.500T20 15.500Q26 9 28.500 14.500T20 28Z"),
    "enemy": (
        "crimson",
        "M13 11.500L20 17.500 27 11.500 29 14 23 20.500 29 27 26.500 29 20 23.500 13.500 29 11 27 17 20.500 11 14Z",
    ),
}


def pins():
    for name, (tone, sign) in PINS.items():
        light, middle, dark = TONES[tone]
        flat(
            f"world/{name}",
            40,
            54,
            f'<ellipse cx="20" cy="50" rx="9" ry="3" fill="#3a2414" fill-opacity=".4" stroke="none"/><path d="M20 50C9 35 2'
            f' 28 2 20A18 18 0 0 1 38 20C38 28 31 35 20 50Z" fill="{middle}"/><path d="M7 15Q11 6 20 5.500" stroke="{light}"'
            f' stroke-width="3"/><path d="{sign}" fill="#fff8e6" stroke="{dark}" stroke-width="1.500"/>',
        )
    flat(
        "world/plain",
        128,
        88,
        '<path d="M64 24L124 54 64 84 4 54Z" fill="#6fa954"/><path d="M64 24L124 54 64 70 4 54Z" fill="#8cc65a"'
        ' stroke="none"/><path d="M64 24L124 54 64 84 4 54Z"/><path d="M50 62L54 54 58 62M80 52L84 44 88 52M34 52L38 45 42'
        ' 52" stroke="#37651f" stroke-width="3"/><path d="M64 50V30" stroke-width="6"/><path d="M64 50V30" stroke="#a06a3a"'
        ' stroke-width="3"/><path d="M48 30Q44 18 54 14 58 2 70 6 84 6 82 20 88 32 74 35 60 42 48 30Z" fill="#5e9b3a"/>',
    )
    flat("world/arrow_self", 36, 32, '<path d="M3 16L19 3V11H33V21H19V29Z" fill="#ffe08a"/>')
    flat(
        "world/icon_worldboss",
        64,
        64,
        '<circle cx="32" cy="32" r="29" fill="#6e1a14"/><path d="M12 22Q18 8 32 6" stroke="#e06a52" stroke-width="4"/><path'
        ' d="M15 33A17 17 0 0 1 49 33Q49 41 43 43V51H21V43Q15 41 15 33Z" fill="#fff4dc"/><path d="M27 51V45M32 51V45M37 51V45"/>'
        '<circle cx="25" cy="34" r="4.500" fill="#3a2414"/><circle cx="39" cy="34" r="4.500" fill="#3a2414"/>',
    )
    flat(
        "world/resource_zone_tip",
        350,
        44,
        '<path d="M22 22H50" stroke="#fff4dc" stroke-width="4" stroke-dasharray="1 8"/><circle cx="12" cy="22" r="9"'
        ' fill="#e9b949"/><rect x="46" y="2" width="302" height="40" rx="12" fill="#3a2414" fill-opacity=".86"'
        ' stroke="#8a5e38"/>',
    )


def flats():
    pins()
    trodden("world/ground_small", 250, 140, 4)
    trodden("world/ground_wide", 470, 260, 7)
    plate("world/castle_bg", "#8a5e38", "#4e321e")
    plate("world/castle_bg_self", "#5e93d6", "#274f86")
    flat(
        "world/monster_level_bg",
        44,
        36,
        '<path d="M8 3H36L42 18 36 33H8L2 18Z" fill="#b5382c"/><path d="M10 6H34" stroke="#f08a70"/>',
    )
    for name, tone in ("self", "blue"), ("friend", "teal"), ("user", "crimson"):
        flag_mark(name, tone)
    boots = "".join(
        f'<ellipse cx="{x + 5}" cy="{y}" rx="9" ry="3.4"/><ellipse cx="{x - 10}" cy="{y}" rx="5" ry="3"/>'
        for x, y in ((16, 4.2), (48, 11.8))
    )
    flat("world/track", 64, 16, f'<g fill="#fff" stroke-width="1.6">{boots}</g>')
    flat("ui/world_track", 128, 40, f'<g transform="scale(2 2.5)" fill="#fff" stroke-width="1.2">{boots}</g>')
    shield("world/shield1", "#7fd0ff", "#bfeaff")
    shield("world/shield2", "#ffd97f", "#fff0b8")
    shield("world/cover", "#b9f0c0", "#e6ffe0")
    flat(
        "world/indicator",
        150,
        64,
        '<path d="M4 32L40 6V20H134Q146 20 146 32T134 44H40V58Z" fill="#e9b949"/><path d="M14 31L37 14" stroke="#ffe99a"'
        ' stroke-width="3"/>',
    )
    flat(
        "world/tile",
        256,
        128,
        '<path d="M128 3L250 64 128 125 6 64Z" fill="#fff" fill-opacity=".4" stroke="#fff" stroke-width="4"/>',
    )
    flat(
        "territory/territory_line",
        136,
        70,
        '<path d="M4 66L132 4" stroke="#fff" stroke-width="7" stroke-dasharray="16 14"/>',
    )
    flat(
        "territory/territory_frame",
        136,
        70,
        '<path d="M4 66L132 4" stroke="#fff" stroke-opacity=".5" stroke-width="4"/>',
    )


def main():
    for name, (draw, scale) in THINGS.items():
        m = Model(scale)
        draw(m)
        m.save(name)
    flats()


if __name__ == "__main__":
    main()
