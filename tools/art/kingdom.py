#!/usr/bin/env python3
"""Draws the palace's trebuchets, the sheet of the kingdom map, and what else the court needs."""
import math
import random

from city_solids import Model
from world_things import flat


def trebuchet(m, has_arm):
    """A frame of oak on a paved round; the arm rests."""
    m.drum(0, 0, 0, 74, 12, "slab")
    with m.on(0, 0, 12):
        for y in (-22, 22):
            for x in (-52, 52):
                m.beam((x, y, 0), (0, y, 96), "oak", 9)
            m.beam((-52, y, 4), (52, y, 4), "oak", 9)
        m.beam((0, -26, 96), (0, 26, 96), "iron", 8)
        if has_arm:
            m.beam((-86, 0, 30), (48, 0, 128), "pine", 10)
            m.crate(36, -14, 78, 30, "iron")
        m.pennant(0, 30, 96, 40, "crimson", 30)


def sheet():
    """Land for eight kingdoms, which meets itself at all sides."""
    chance = random.Random(11)
    wide, high = 640, 1280
    parts = [f'<rect width="{wide}" height="{high}" fill="#93b866" stroke="none"/>']
    for _ in range(26):
        x, y, r = chance.uniform(90, wide - 90), chance.uniform(90, high - 90), chance.uniform(40, 90)
        tone = chance.choice(("#a6c878", "#86ab5a", "#b7cf86"))
        parts.append(f'<ellipse cx="{x:.0f}" cy="{y:.0f}" rx="{r:.0f}" ry="{r * .55:.0f}" fill="{tone}" stroke="none"/>')
    river = "M0 400C140 360 180 470 320 430S520 350 640 400"
    for color, line in (("#5c86a8", 30), ("#86b9d8", 22), ("#a9d3ea", 8)):
        parts.append(f'<path d="{river}" stroke="{color}" stroke-width="{line}" stroke-linecap="butt"/>')
    road = "M330 0C300 180 380 300 330 480S250 800 320 980 350 1160 330 1280"
    parts.append(f'<path d="{road}" stroke="#8a6a42" stroke-width="14" stroke-linecap="butt"/>')
    parts.append(f'<path d="{road}" stroke="#d9c08c" stroke-width="9" stroke-linecap="butt"/>')
    places = [(242, 269), (446, 163), (207, 551), (468, 619), (229, 851), (422, 832), (248, 1136), (460, 1136)]
    things = []
    while len(things) < 60:
        x, y = chance.uniform(24, wide - 24), chance.uniform(40, high - 20)
        free = all(abs(x - a) > 118 or abs(y - (high - b)) > 122 for a, b in places)
        if free and abs(x - 325) > 60 and abs(y - 405) > 60:
            things.append((y, x))
    for y, x in sorted(things):
        if chance.random() < 0.25:
            s = chance.uniform(24, 40)
            parts.append(
                f'<path d="M{x - s:.0f} {y:.0f}L{x:.0f} {y - s * 1.3:.0f}L{x + s:.0f} {y:.0f}Z" fill="#9b948a"/>'
                f'<path d="M{x - s * .3:.0f} {y - s * .9:.0f}L{x:.0f} {y - s * 1.3:.0f}L{x + s * .3:.0f} {y - s * .9:.0f}'
                f'L{x:.0f} {y - s * .75:.0f}Z" fill="#fbf7ee" stroke-width="1.4"/>'
            )
        else:
            r = chance.uniform(10, 16)
            parts.append(
                f'<path d="M{x:.0f} {y:.0f}V{y - 12:.0f}" stroke-width="5"/><circle cx="{x:.0f}" cy="{y - 12 - r * .7:.0f}"'
                f' r="{r:.0f}" fill="{chance.choice(("#5e9b3a", "#4f8732", "#6fae47"))}"/>'
            )
    flat("world/serMap", wide, high, "".join(parts))


def rays():
    wedge = "".join(
        f'<path d="M280 280L{280 + 278 * math.cos(a - .09):.1f} {280 + 278 * math.sin(a - .09):.1f}'
        f'L{280 + 278 * math.cos(a + .09):.1f} {280 + 278 * math.sin(a + .09):.1f}Z"/>'
        for a in (math.tau * i / 14 for i in range(14))
    )
    flat(
        "ui/kingdom/rays",
        560,
        560,
        '<defs><radialGradient id="a" gradientUnits="userSpaceOnUse" cx="280" cy="280" r="280"><stop offset=".2"'
        ' stop-color="#ffe08a" stop-opacity=".95"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/>'
        f'</radialGradient></defs><g fill="url(#a)" stroke="none">{wedge}<circle cx="280" cy="280" r="150"/></g>',
    )


def plate():
    """The plate under the name of a lord who has earned it."""
    flat(
        "world/item_city_1",
        230,
        64,
        '<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#f3d27a"/><stop offset="1" stop-color="#a8741a"/>'
        '</linearGradient></defs><path d="M4 32L26 14H204L226 32 204 50H26Z" fill="url(#a)"/>'
        '<path d="M26 18H204L218 32 204 46H26L12 32Z" fill="#6e1a14"/><path d="M28 21H202" stroke="#e06a52"/>'
        '<path d="M101 14L98 2 108 8 115 0 122 8 132 2 129 14Z" fill="#ffe08a"/>',
    )


def fog():
    flat(
        "world/fog",
        640,
        120,
        '<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#f4f0e4" stop-opacity=".75"/><stop offset="1"'
        ' stop-color="#f4f0e4" stop-opacity="0"/></linearGradient></defs><path d="M0 0H640V120H0Z" fill="url(#a)"'
        ' stroke="none"/>',
    )


def main():
    for name, arm in ("world/trebuchet1", True), ("world/trebuchet_frame", False):
        m = Model(1.25)
        trebuchet(m, arm)
        m.save(name)
    flat(
        "world/trebuchet_arm",
        200,
        64,
        '<path d="M6 32H190" stroke-width="15"/><path d="M6 32H190" stroke="#c08a4e" stroke-width="10"/><path d="M8 29H186"'
        ' stroke="#e2b878" stroke-width="2.5"/><rect x="146" y="22" width="44" height="40" rx="4" fill="#6f7683"/>'
        '<path d="M150 28H186M168 24V58" stroke="#aab2bf"/><path d="M6 22V42" stroke-width="6"/>',
    )
    sheet(), rays(), plate(), fog()


if __name__ == "__main__":
    main()
