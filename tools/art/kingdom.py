#!/usr/bin/env python3
"""Draws the palace's trebuchets, the sheet of the kingdom map, and what else the court needs."""
import math
import random

from city_solids import Model
from draw import RES
from world_props import boulder, flowers, peak
from world_props import ground as place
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
    ground = ['<radialGradient id="lit"><stop stop-color="#b9d977"/><stop offset="1" stop-color="#b9d977" '
              'stop-opacity="0"/></radialGradient><radialGradient id="low"><stop stop-color="#6f9f45"/><stop offset="1" '
              f'stop-color="#6f9f45" stop-opacity="0"/></radialGradient><rect width="{wide}" height="{high}" '
              'fill="#93bd5a" stroke="none"/>']
    for i in range(30):
        r = chance.uniform(90, 170)
        x, y = chance.uniform(r, wide - r), chance.uniform(r, high - r)
        ground.append(f'<ellipse cx="{x:.0f}" cy="{y:.0f}" rx="{r:.0f}" ry="{r * .6:.0f}" fill="url(#{"lit" if i % 2 else "low"})"'
                      ' stroke="none"/>')
    river = "M0 400C120 440 200 450 320 430S520 360 640 400"
    for color, line in (("#6d8f3e", 46), ("#e2cb8c", 40), ("#4f86b0", 32), ("#74b3da", 25), ("#a9d9f0", 7)):
        ground.append(f'<path d="{river}" stroke="{color}" stroke-width="{line}" stroke-linecap="butt"/>')
    road = "M330 0C300 180 380 300 330 480S250 800 320 980 350 1160 330 1280"
    for color, line in (("#7d9a48", 26), ("#b18a50", 20), ("#e3c689", 16), ("#f1deb0", 6)):
        ground.append(f'<path d="{road}" stroke="{color}" stroke-width="{line}" stroke-linecap="butt"/>')
    ground.append('<g stroke-width="2"><path d="M336 396L372 400 366 456 330 452Z" fill="#c08a4e"/><path d="M336 408L371 412'
                  'M335 420L370 424M333 432L368 436M332 443L367 447" stroke="#7c4e2a"/><path d="M334 392L328 456M374 396L368'
                  ' 460" stroke-width="7"/><path d="M334 392L328 456M374 396L368 460" stroke="#e0b070" stroke-width="3.4"/></g>')

    m = Model()
    slots = [(242, 269), (446, 163), (207, 551), (468, 619), (229, 851), (422, 832), (248, 1136), (460, 1136)]
    along = lambda y: 330 + 22 * math.sin((y + 60) / 150)  # about where the road is

    def free(x, y, apart=100, edge=30):
        return (edge < x < wide - edge and 96 < y < high - 14 and abs(y - 408) > 54 and abs(x - along(y)) > 46
                and all(abs(x - a) > apart + 8 or not -88 < y - (high - b) < 142 for a, b in slots))

    things = []
    for kind, groups, count, spread in ("peak", 7, 3, 44), ("pine", 12, 6, 40), ("tree", 13, 6, 42), ("flowers", 14, 1, 0), ("boulder", 9, 2, 26):
        while groups:
            x, y = chance.uniform(40, wide - 40), chance.uniform(100, high - 20)
            if not free(x, y):
                continue
            groups -= 1
            for _ in range(count):
                a, b = x + chance.uniform(-spread, spread), y + chance.uniform(-spread, spread) * .6
                if free(a, b, 92, 64 if kind == "peak" else 30) and all(math.hypot(a - u, (b - v) * 1.7) > (46 if "peak" in (kind, k) else 23) for v, u, k in things):
                    things.append((b, a, kind))
    for y, x, kind in sorted(things):
        if kind == "peak":
            size = chance.uniform(62, 92)
            peak(m, x, y, size, size * .62, size > 70)
        elif kind == "boulder":
            boulder(m, x, y, chance.uniform(20, 30))
        elif kind == "flowers":
            flowers(m, x, y, chance.choice(("#fff6d8", "#f2b8c0", "#ffe07a")))
        else:
            getattr(m, kind)(*place(x, y), chance.uniform(38, 52), chance.choice(("leaf", "moss")))
    m.box = [0, 0, wide - 1, high - 1]
    RES.joinpath("world/serMap.svg").write_text(m.svg(0).replace("</defs>", "</defs>" + "".join(ground), 1))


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
