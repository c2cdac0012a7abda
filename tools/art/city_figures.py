#!/usr/bin/env python3
"""Writes all that walks: the soldiers of the four arms, the city's goblins and guards, carts, riders, flags.

A figure is a puppet that is turned to its heading and then drawn from the back to the front; f runs ahead of it, s to
its right, u up. Directions 0 to 4 look down, down-right, right, up-right and up; the game mirrors them for the rest.
"""
import math

from city_solids import tones
from draw import INK, RES, number

HEADINGS = {"BB": 270, "RB": 315, "RR": 0, "RT": 45, "TT": 90}
WALKS = ("walk", 9), ("attack", 9)


class Puppet:
    def __init__(self, heading, size=1.0):
        self.heading = heading
        self.turn = math.radians(heading)
        self.cos, self.sin, self.size = math.cos(self.turn), math.sin(self.turn), size
        self.parts = []  # depth, text
        self.solids = []

    def at(self, f, s, u):
        x, y = f * self.cos + s * self.sin, f * self.sin - s * self.cos
        return x, -y * 0.6 - u, y

    def add(self, place, text, solid=None, over=0.0):
        self.parts.append((self.at(*place)[2] - over, text))
        if solid:
            self.solids.append(solid)

    def limb(self, points, tone, width, over=0.0):
        """A thick line through points."""
        flat = [self.at(*point) for point in points]
        d = "M" + "L".join(f"{number(x)} {number(y)}" for x, y, _ in flat)
        light, middle, _ = tones(tone)
        shine = (
            f'<path d="{d}" stroke="{light}" stroke-width="{number(width * .3)}" transform="translate(-.8-.8)"/>'
            if width > 4
            else ""
        )
        depth = sum(z for *_, z in flat) / len(flat) - over
        self.parts.append(
            (
                depth,
                (
                    f'<path d="{d}" stroke-width="{number(width + 2.2)}"/><path d="{d}" stroke="{middle}" '
                    f'stroke-width="{number(width)}"/>{shine}'
                ),
            )
        )
        self.solids.append(f'<path d="{d}" stroke-width="{number(width + 5)}"/>')

    def mark(self, text):
        """Draws on the part before."""
        depth, before = self.parts[-1]
        self.parts[-1] = depth, before + text

    def ball(self, place, tone, rx, ry=None, over=0.0):
        x, y, _ = self.at(*place)
        ry = ry or rx
        light, middle, dark = tones(tone)
        self.shape(
            place,
            (
                f"M{number(x - rx)} {number(y)}a{number(rx)} {number(ry)} 0 1 1"
                f" {number(2 * rx)} 0a{number(rx)} {number(ry)} 0 1 1 {number(-2 * rx)} 0Z"
            ),
            tone,
            over,
        )
        if rx > 3:
            self.mark(
                "<path"
                f' d="M{number(x - rx * .6)} {number(y - ry * .1)}Q{number(x - rx * .5)} {number(y - ry * .6)} '
                f'{number(x)} {number(y - ry * .66)}"'
                f' stroke="{light}" stroke-width="{number(rx * .26)}"/>'
            )

    def shape(self, place, d, tone, over=0.0, line=1.3):
        middle = tones(tone)[1] if not str(tone).startswith("#") else tone
        edge = f'stroke-width="{number(line)}"' if line else 'stroke="none"'
        self.add(
            place,
            f'<path d="{d}" fill="{middle}" {edge}/>',
            f'<path d="{d}"/>' if line else None,
            over,
        )

    def hold(self, other, depth, x=0.0, y=0.0, angle=0.0):
        """Draws another one whole, moved on the picture and turned about its feet."""
        place = f'<g transform="translate({number(x)} {number(y)}) rotate({number(angle)})">'
        drawn = sorted(other.parts, key=lambda part: -part[0])
        self.parts.append((depth, f'{place}{"".join(text for _, text in drawn)}</g>'))
        self.solids.append(f'{place}{"".join(other.solids)}</g>')

    def svg(self, width, height, foot):
        """`foot` is how far the ground's point lies above the lower edge."""
        self.parts.sort(key=lambda part: -part[0])
        k = self.size
        return (
            f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"'
            f' viewBox="{number(-width / 2 / k)} '
            f'{number((foot - height) / k)} {number(width / k)} {number(height / k)}" fill="none" stroke="{INK}"'
            ' stroke-linecap="round" '
            f'stroke-linejoin="round"><ellipse cx="2" cy="1" rx="{number(self.wide)}" ry="{number(self.wide * .42)}"'
            f' fill="{INK}" '
            f'fill-opacity=".25" stroke="none"/><g fill="{INK}"'
            f' stroke-width="3.4">{"".join(dict.fromkeys(self.solids))}</g>'
            f'{"".join(text for _, text in self.parts)}</svg>\n'
        )

    wide = 11


def swing(phase):
    return math.sin(phase * math.tau)


def torso(p, tone, trim, f=0.0, u=15.0, high=17.0, half=8.0):
    """A tunic that is wider from the front than from the side."""
    half *= 0.8 + 0.2 * abs(p.sin)
    x, y, _ = p.at(f, 0, u)
    light, middle, dark = tones(tone)
    d = (
        f"M{number(x - half - 1)} {number(y)}Q{number(x - half - 1)} {number(y - high * .7)} "
        f"{number(x - half * .6)} {number(y - high)}"
        f"H{number(x + half * .6)}Q{number(x + half + 1)} {number(y - high * .7)} {number(x + half + 1)} {number(y)}"
        f"Q{number(x)} {number(y + 3.4)} {number(x - half - 1)} {number(y)}Z"
    )
    p.shape((f, 0, u), d, tone)
    p.mark(
        "<path"
        f' d="M{number(x - half + .4)} {number(y - 2)}Q{number(x - half + .6)} {number(y - high * .6)} '
        f'{number(x - half * .5)} {number(y - high + 2)}"'
        f' stroke="{light}" stroke-width="2"/><path'
        f' d="M{number(x - half - .4)} {number(y - high * .32)}Q{number(x)} {number(y - high * .32 + 2.6)} '
        f'{number(x + half + .4)} {number(y - high * .32)}"'
        f' stroke="{tones(trim)[1]}" stroke-width="2.4"/>'
    )


def face(p, place, r, skin="skin", over=0.6):
    """Eyes and cheeks where the head looks at us."""
    if p.sin > 0.4:
        return
    x, y, _ = p.at(*place)
    x += p.cos * r * 0.55
    wide = r * (0.74 if abs(p.cos) < 0.3 else 0.66)
    p.shape(
        place,
        (
            f"M{number(x - wide)} {number(y - r * .1)}q0"
            f" {number(r * .86)} {number(wide)} {number(r * .86)}t{number(wide)} {number(-r * .86)}Z"
        ),
        skin,
        over,
        1,
    )
    eyes = (-0.42, 0.42) if abs(p.cos) < 0.3 else (-0.1, 0.46) if p.cos < 0.9 else (0.3,)
    p.mark("".join(f'<path d="M{number(x + e * r)} {number(y + r * .2)}v.9" stroke-width="1.9"/>' for e in eyes))


def legs(p, phase, tone, boots="leather", reach=6.0, hip=15.0, apart=3.6):
    for side in -1, 1:
        step = swing(phase) * side * reach
        lift = max(0, math.cos(phase * math.tau) * side) * 3 if reach else 0
        p.limb(
            [(0, side * apart, hip), (step * 0.5, side * apart, hip * 0.5 + lift), (step, side * apart, 2.5 + lift)],
            tone,
            4.2,
        )
        p.ball((step + 1.6, side * apart, 2 + lift), boots, 3.2, 2.3, 0.2)


def foot_soldier(p, act, phase, look):
    bob = abs(swing(phase)) * 1.2 if act == "walk" else 0
    if act == "death":
        return fallen(p, phase, look)
    legs(p, phase if act == "walk" else 0, look["legs"], reach=6 if act == "walk" else 0)
    torso(p, look["coat"], look["trim"], 0, 13 + bob, 16)
    head = (0, 0, 35 + bob)
    look["head"](p, head)
    look["arms"](p, act, phase, bob)


def fallen(p, phase, look):
    """Topples over backwards, as he stood."""
    q = Puppet(p.heading)
    foot_soldier(q, "stand", 0, look)
    way = 1 if p.cos < -0.01 else -1
    k = 0.12 + 0.88 * phase
    p.hold(q, 0, -way * 24 * k, -5 * k, way * 86 * k)


def steel_head(p, head, plume="crimson", tone="steel"):
    p.ball(head, tone, 7.6, 7.8)
    face(p, head, 7.6)
    x, y, _ = p.at(*head)
    p.add(
        head,
        (
            "<path"
            f' d="M{number(x - 7.4)} {number(y - .6)}Q{number(x)} {number(y + 2.4)} {number(x + 7.4)} {number(y - .6)}"'
            f" stroke=\"{tones('gold')[1]}\" stroke-width=\"2\"/>"
        ),
        over=0.8,
    )
    back = -p.cos * 7
    d = (
        f"M{number(x)} {number(y - 6.5)}q{number(back * .3 - 2)}-7"
        f" {number(back * .8)}-7t{number(back * .7)} 7q{number(-back * .4)}-3 {number(2 - back * .6)} 0Z"
        if abs(p.cos) > 0.3
        else f"M{number(x - 2.6)} {number(y - 6)}q-1-8 2.6-8t2.6 8Z"
    )
    p.shape(head, d, plume, 0.9 if p.sin < 0.4 else 1.2)


def hood(p, head, tone="moss"):
    p.ball(head, tone, 7.8, 8)
    face(p, head, 7.4)
    x, y, _ = p.at(*head)
    p.shape(
        head,
        f"M{number(x - p.cos * 5 - 3)} {number(y - 6)}q{number(-p.cos * 5)}-6 {number(-p.cos * 7 + 1)}-3q0 4 5 4Z",
        tone,
        0.7,
    )


def sword_and_shield(p, act, phase, bob, shield="blue"):
    strike = swing(phase * 0.5) ** 2 if act == "attack" else 0
    hand = (5 + strike * 6, 9, 20 + bob + strike * 4)
    tip = (hand[0] + 2 + strike * 17, 9 - strike * 5, hand[2] + 19 - strike * 17)
    p.limb([(0, 8, 26 + bob), hand], "steel", 3.6, 0.4)
    p.limb([hand, tip], "silver", 2.6, 0.6)
    p.ball(hand, "skin", 2.2, over=0.8)
    x, y, _ = p.at(6, -7, 21 + bob)
    w, h = 6.2 * (0.5 + 0.5 * abs(p.sin)), 8.6
    d = (
        f"M{number(x - w)} {number(y - h * .8)}Q{number(x)} {number(y - h * 1.1)} {number(x + w)} "
        f"{number(y - h * .8)}Q{number(x + w)} {number(y + h * .5)} {number(x)} {number(y + h)}Q{number(x - w)} "
        f"{number(y + h * .5)} {number(x - w)} {number(y - h * .8)}Z"
    )
    p.shape((6, -7, 21), d, shield, 0.9)
    p.add(
        (6, -7, 21),
        (
            "<path"
            f' d="M{number(x)} {number(y - h * .7)}v{number(h * 1.3)}M{number(x - w * .7)} '
            f'{number(y - 1)}h{number(w * 1.4)}"'
            f" stroke=\"{tones('gold')[1]}\" stroke-width=\"2\"/>"
        ),
        over=1,
    )


def bow(p, act, phase, bob):
    draw = (phase * 1.6 if phase < 0.6 else 0) if act == "attack" else 0.2
    grip = (11, -3, 24 + bob)
    p.limb([(0, -7, 27 + bob), grip], "moss", 3.6, 0.4)
    p.limb([(0, 7, 27 + bob), (8 - draw * 9, 1, 24 + bob)], "moss", 3.6, 0.4)
    p.limb(
        [(7, -3, 12 + bob), (12, -3, 18 + bob), (13, -3, 24 + bob), (12, -3, 30 + bob), (7, -3, 36 + bob)],
        "wood",
        2.2,
        0.8,
    )
    line = [p.at(*q)[:2] for q in ((7, -3, 12 + bob), (7 - draw * 8, -1, 24 + bob), (7, -3, 36 + bob))]
    p.add(
        grip,
        '<path d="M' + "L".join(f"{number(x)} {number(y)}" for x, y in line) + '" stroke="#fff4dc" stroke-width="1"/>',
        over=0.9,
    )
    if act != "attack" or phase < 0.6:
        p.limb([(7 - draw * 8, -1, 24 + bob), (17 - draw * 4, -3, 24 + bob)], "steel", 1.2, 1)
    p.limb([(-7, 3, 20 + bob), (-8, 5, 33 + bob)], "leather", 5, -0.2)


def spear(p, act, phase, bob):
    p.limb([(0, 8, 26 + bob), (5, 8, 20 + bob)], "blue", 3.6, 0.4)
    p.limb([(5, 9, 2 + bob), (5, 9, 46 + bob)], "wood", 2.2, 0.5)
    p.limb([(5, 9, 46 + bob), (5, 9, 51 + bob)], "silver", 3.4, 0.6)


INFANTRY = {"coat": "crimson", "trim": "gold", "legs": "leather", "head": steel_head, "arms": sword_and_shield}
ARCHER = {"coat": "moss", "trim": "gold", "legs": "hide", "head": hood, "arms": bow}
GUARD = {
    "coat": "blue",
    "trim": "gold",
    "legs": "leather",
    "head": lambda p, head: steel_head(p, head, "blue"),
    "arms": spear,
}


def horse(p, phase, tone, act="walk", reach=8.0):
    trot = abs(swing(phase)) * 1.6 if reach else 0
    for f, side, shift in ((12, -4, 0), (12, 4, 0.5), (-13, -4, 0.5), (-13, 4, 0)):
        step = swing(phase + shift) * reach
        lift = max(0, math.cos((phase + shift) * math.tau)) * 4 if reach else 0
        p.limb(
            [(f, side, 19 + trot), (f + step * 0.5 + 1, side, 10 + lift * 0.6), (f + step, side, 2.4 + lift)], tone, 4
        )
        p.limb([(f + step, side, 2.4 + lift), (f + step + 1, side, 1.6 + lift)], "dark", 3.6, 0.1)
    p.limb([(-15, 0, 24 + trot), (-21, 0, 22 + trot), (-23 - swing(phase) * 2, 0, 11 + trot)], "brown", 4.2)
    p.limb([(-12, 0, 22 + trot), (0, 0, 21.5 + trot), (12, 0, 22.5 + trot)], tone, 15)
    p.limb([(12, 0, 26 + trot), (19, 0, 37 + trot)], tone, 8.4, 0.3)
    p.limb([(10, 0, 31 + trot), (16, 0, 41 + trot)], "brown", 3.6, -0.2 if p.sin < 0 else 0.8)
    p.limb([(19, 0, 38 + trot), (27, 0, 32 + trot)], tone, 7, 0.5)
    horse_face(p, trot, tone)
    return trot


def horse_face(p, up, tone):
    for side in -1, 1:
        p.limb([(17, side * 2.4, 41 + up), (16.5, side * 3.2, 43.4 + up)], tone, 2.4, 0.8)
    if p.sin > 0.5:
        return
    comes = abs(p.cos) < 0.3
    for place, width in [((22, side, 38), 2.2) for side in ((-2.7, 2.7) if comes else (3,))] + (
        [((28, side, 31.4), 1.5) for side in (-1.3, 1.3)] if comes else []
    ):
        x, y, _ = p.at(*place)
        p.add((23, 3, 37), f'<path d="M{number(x)} {number(y - up)}v.9" stroke-width="{width}"/>', over=4)


def thrown(p, phase, coat, plume, tone):
    """The horse lies down, its rider beside it."""
    low = 12 * phase
    for f, side in ((12, -4), (12, 4), (-13, -4), (-13, 4)):
        knee, hoof = (f + 7 * phase, side * 1.6, 10 - 6 * phase), (f - 2 * phase, side * 2, 2.4)
        p.limb([(f, side, 19 - low), knee, hoof], tone, 4)
        p.limb([hoof, (hoof[0] + 1, hoof[1], 1.8)], "dark", 3.6, 0.1)
    p.limb([(-15, 0, 24 - low), (-21, 0, 20 - low), (-24, 0, 11 - 7 * phase)], "brown", 4.2)
    p.limb([(-12, 0, 22 - low), (0, 0, 21.5 - low), (12, 0, 22.5 - low)], tone, 15)
    p.limb([(-6, 0, 28 - low), (3, 0, 28 - low)], coat, 15, 0.6)
    p.limb([(12, 0, 26 - low), (19, 0, 37 - 1.8 * low)], tone, 8.4, 0.3)
    p.limb([(10, 0, 31 - low), (16, 0, 41 - 1.8 * low)], "brown", 3.6, -0.2 if p.sin < 0 else 0.8)
    p.limb([(19, 0, 38 - 1.8 * low), (27, 0, 32 - 2 * low)], tone, 7, 0.5)
    horse_face(p, -1.8 * low, tone)
    q = Puppet(p.heading)
    man = {"coat": coat, "trim": "gold", "legs": "leather", "head": lambda p, head: steel_head(p, head, plume)}
    foot_soldier(q, "stand", 0, man | {"arms": lambda *_: None})
    way = 1 if p.cos < -0.01 else -1
    x, y, _ = p.at(-1, 0, 17)
    p.hold(q, -20, x * (1 - phase) - way * 20 * phase, y * (1 - phase) + 10 * phase, way * (15 + 72 * phase))


def rider(p, act, phase, coat="blue", plume="crimson", tone="white"):
    if act == "death":
        return thrown(p, phase, coat, plume, tone)
    trot = horse(p, phase, tone, act, {"walk": 8, "attack": 5, "stand": 0}[act])
    p.limb([(-6, 0, 28 + trot), (3, 0, 28 + trot)], coat, 15, 0.6)
    for side in -1, 1:
        p.limb([(-1, side * 5, 30 + trot), (2, side * 9, 21 + trot), (4, side * 9, 15 + trot)], "leather", 4, 0.7)
    torso(p, coat, "gold", -1, 30 + trot, 16, 7.6)
    p.parts[-1] = (p.parts[-1][0] - 1.5, p.parts[-1][1])
    low = 0.5 - 0.5 * math.cos(phase * math.tau) if act == "attack" else 0
    a, b = (-9 - 6 * low, 9, 40 + trot - 6 * low), (16 + 16 * low, 9, 64 + trot - 32 * low)
    p.limb([(-1, 7, 42 + trot), (3, 9, 37 + trot)], "steel", 3.8, 2)
    p.limb([(3 - (b[0] - a[0]) * 0.4, 9, 37 + trot - (b[2] - a[2]) * 0.4), b], "pine", 2.6, 2.2)
    p.limb([b, (b[0] + (b[0] - a[0]) * 0.2, 9, b[2] + (b[2] - a[2]) * 0.2)], "silver", 3, 2.3)
    before = len(p.parts)
    steel_head(p, (0, 0, 51 + trot), plume)
    p.parts[before:] = [(depth - 2, text) for depth, text in p.parts[before:]]


def trader(p, act, phase):
    """A woman in a robe who beckons, a lantern in her other hand."""
    p.wide = 11
    beckon = swing(phase) if act == "beckon" else 0
    torso(p, "violet", "gold", 0, 2, 27, 10)
    hood(p, (0, 0, 35), "violet")
    hand = (5, 15 + beckon * 3, 38)
    p.limb([(1, 8, 25), (4, 14, 28), hand], "violet", 3.8, 0.6)
    p.ball(hand, "skin", 2.4, over=0.8)
    p.limb([(1, -8, 25), (7, -9, 19)], "violet", 3.8, 0.5)
    p.limb([(7, -9, 19), (7, -9, 15)], "leather", 1.2, 0.6)
    p.ball((7, -9, 11), "gold", 3.2, 4, 0.7)


def wheel(p, f, s, r, turn, tilt=0.0):
    """It stands at f, s on the ground; tilted, it falls outwards."""
    side = 1 if s > 0 else -1
    if abs(p.cos) < 0.3 and not tilt:
        return p.limb([(f, s, 2.6), (f, s, 2 * r - 2)], "oak", 4.6, 0.5 if side * p.cos > 0 else -0.5)
    rim = [
        p.at(f + math.cos(a) * r, s + side * 4 * tilt, r + math.sin(a) * r * (1 - tilt * 0.5))
        for a in (k * math.tau / 18 - turn for k in range(18))
    ]
    d = "M" + "L".join(f"{number(x)} {number(y)}" for x, y, _ in rim) + "Z"
    p.shape((f, s, r), d, "oak", 0.5 if side * p.cos > 0 or p.cos == 0 else -0.5, 1.6)
    spokes = "".join(
        f"M{number(rim[i][0])} {number(rim[i][1])}L{number(rim[i + 9][0])} {number(rim[i + 9][1])}" for i in (0, 3, 6)
    )
    p.mark(f'<path d="{spokes}" stroke="{tones("oak")[2]}" stroke-width="1.6"/>')


def ballista(p, act, phase):
    if act == "death":
        tilt = min(1, phase * 1.3)
    else:
        tilt = 0
    pull = (phase if phase < 0.6 else 0) if act == "attack" else 0.55
    drive = phase * math.tau / 6 if act == "walk" else 0  # from spoke to spoke
    for f in -15, 15:
        for side in -1, 1:
            wheel(p, f, side * 13, 9, drive, tilt)
    u = 14 - tilt * 6
    for side in -8, 8:
        p.limb([(-22, side, u), (22, side, u)], "wood", 5, 0.2)
    p.limb([(-16, -10, u), (-16, 10, u)], "wood", 4.4, 0.2), p.limb([(14, -10, u), (14, 10, u)], "wood", 4.4, 0.2)
    top = 30 - tilt * 16
    p.limb([(4, -7, u), (4, 0, top)], "wood", 4.4, 0.6), p.limb([(4, 7, u), (4, 0, top)], "wood", 4.4, 0.6)
    p.limb([(-24, 0, top - 5), (22, 0, top + 5)], "oak", 6.4, 1.4)
    for side in -1, 1:
        end = (8 - pull * 10, side * 25, top + 3)
        p.limb([(18, side * 3, top + 5), (16, side * 15, top + 5), end], "steel", 4, 1.6)
        a, b = p.at(*end), p.at(9 - pull * 28, 0, top + 1)
        p.add(
            (0, side * 10, top),
            (
                f'<path d="M{number(a[0])} {number(a[1])}L{number(b[0])} {number(b[1])}" stroke="#fff4dc"'
                ' stroke-width="1.3"/>'
            ),
            over=2,
        )
    if act != "attack" or phase < 0.6:
        p.limb([(8 - pull * 28, 0, top + 2), (27, 0, top + 8)], "iron", 3, 2.4)


def goblin(p, act, phase, gold=False):
    skin = "gold" if gold else ("#d0f08a", "#86b93a", "#4c7620")
    bob = abs(swing(phase)) * 2 if act == "walk" else math.sin(phase * math.tau) * 0.8
    legs(p, phase if act == "walk" else 0, skin, "leather", 6 if act == "walk" else 0, 12, 4)
    p.ball((-8, 3, 26 + bob), "hide" if not gold else "crimson", 10, 11, -0.4)  # the sack
    x, y, _ = p.at(-8, 3, 37 + bob)
    p.add(
        (-8, 3, 26),
        f'<path d="M{number(x - 4)} {number(y + 1)}q4 3 8 0" stroke="{tones("gold")[1]}" stroke-width="2.4"/>',
        over=-0.2,
    )
    torso(p, "leather" if not gold else "purple", "gold", 0, 11 + bob, 13, 7)
    head = (3, 0, 30 + bob)
    for side in -1, 1:
        root, tip = p.at(1, side * 6, 30 + bob), p.at(-6, side * 19, 37 + bob)
        p.shape(
            (0, side * 8, 31 + bob),
            (
                f"M{number(root[0])} {number(root[1] - 4.5)}Q{number((root[0] + tip[0]) / 2)} {number(tip[1] - 2)} "
                f"{number(tip[0])} {number(tip[1])}Q{number((root[0] + tip[0]) / 2)} {number(root[1] + 3)} "
                f"{number(root[0])} {number(root[1] + 4)}Z"
            ),
            skin,
            0.3 if side * p.cos >= 0 else -0.6,
        )
    p.ball(head, skin, 9.2, 8.4, 0.5)
    if p.sin < 0.4:
        x, y, _ = p.at(*head)
        x += p.cos * 5
        eyes = (-3.6, 3.6) if abs(p.cos) < 0.3 else (-0.6, 4.4) if p.cos < 0.9 else (2.6,)
        p.add(
            head,
            "".join(
                f'<path d="M{number(x + e - 2)} {number(y - .6)}a2 2.2 0 1 1 4 0a2 2.2 0 1 1-4 0Z" fill="#fff6c8"'
                f' stroke-width="1"/><path d="M{number(x + e + p.cos * .5)} {number(y - .4)}v.6" stroke-width="1.8"/>'
                for e in eyes
            )
            + f'<path d="M{number(x - 3)} {number(y + 4)}q3 2.4 6-.6" stroke-width="1.3"/>',
            over=1.4,
        )
        p.ball((11, 0, 28 + bob), skin, 2.4, 2, 1.6)
    p.limb([(0, -6, 22 + bob), (6 + swing(phase) * 3, -7, 16 + bob)], skin, 3.4, 0.6)
    p.limb([(0, 6, 22 + bob), (-3, 6, 28 + bob)], skin, 3.4, 0.4)


def black_knight(p, act, phase, size=1):
    look = {
        "coat": "black",
        "trim": "purple",
        "legs": "dark",
        "head": lambda p, head: steel_head(p, head, "purple", "dark"),
        "arms": lambda *how: sword_and_shield(*how, "purple"),
    }
    foot_soldier(p, act, phase, look)


def cart(p, act, phase, load=True, only_load=False):
    """A horse before a cart; the load is a picture of its own."""
    if only_load:
        for f, s, u, tone in ((-26, -5, 27, "hide"), (-26, 5, 27, "hide"), (-37, 0, 27, "straw"), (-31, 0, 36, "hide")):
            p.ball((f, s, u), tone, 7.5, 7, 3)
        return
    q = Puppet(p.heading)
    horse(q, phase, "hide")
    x, y, depth = p.at(16, 0, 0)
    p.hold(q, depth, x, y)
    for side in -9, 9:
        wheel(p, -31, side * 1.35, 10, phase * math.tau / 6)
        p.limb([(-16, side, 16), (12, side * 0.7, 19)], "wood", 2.6, 0.2)
        p.limb([(-45, side, 20), (-17, side, 20)], "wood", 8, 0.4)
    p.limb([(-45, -9, 20), (-45, 9, 20)], "wood", 8, 0.3), p.limb([(-17, -9, 20), (-17, 9, 20)], "wood", 8, 0.3)
    p.limb([(-40, 0, 18), (-22, 0, 18)], "oak", 12)


def banner(p, act, phase):
    p.limb([(0, 0, 0), (0, 0, 66)], "wood", 3.4)
    w = 26 * (0.35 + 0.65 * abs(p.cos)) * (1 if p.cos <= 0.01 else -1)
    x, y, _ = p.at(0, 0, 64)
    p.shape(
        (0, 0, 64),
        (
            f"M{number(x)} {number(y)}q{number(w * .4)}-4 {number(w * .7)} 0t{number(w * .5)} 0l{number(-w * .2)} 12"
            f" {number(w * .2)} 12q{number(-w * .2)} 4 {number(-w * .5)} 0t{number(-w * .7)} 0Z"
        ),
        "crimson",
        0.4,
        1.6,
    )
    p.ball((0, 0, 67), "gold", 3, over=0.6)


ARMS = {  # draw, size of the pictures, place of the ground, steps of walk, attack and death
    "infantry": (lambda p, act, phase: foot_soldier(p, act, phase, INFANTRY), 72, 72, 18, (9, 10, 4)),
    "archer": (lambda p, act, phase: foot_soldier(p, act, phase, ARCHER), 72, 72, 18, (9, 9, 5)),
    "cavalry": (rider, 100, 120, 22, (9, 9, 5)),
    "ballista": (ballista, 96, 84, 26, (3, 9, 5)),
}


def frame(draw, heading, act, phase, width, height, foot, wide=11, size=1.0):
    p = Puppet(heading, size)
    p.wide = wide
    draw(p, act, phase)
    return p.svg(width, height, foot)


def write(name, text):
    file = RES / f"{name}.svg"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(text)


def layout(name, body, clips, extra="", each=6):
    """One picture that its clips change."""
    lines = ["<Node>", f'  <Image name="body" {body}/>', *([extra] if extra else [])]
    for clip, pictures, events in clips:
        lines.append(f'  <Clip name="{clip}"><Track node="body" picture="{pictures}" each="{each}"/>{events}</Clip>')
    (RES / f"{name}.xml").write_text("\n".join([*lines, "</Node>"]) + "\n")


def arms():
    for kind, (draw, width, height, foot, counts) in ARMS.items():
        wide = {"cavalry": 20, "ballista": 26}.get(kind, 11)
        clips = []
        for n, (prefix, heading) in enumerate(HEADINGS.items()):
            write(f"soldier/{kind}/stand/{prefix}00", frame(draw, heading, "stand", 0, width, height, foot, wide))
            clips.append((f"stand{n}", f"soldier/{kind}/stand/{prefix}{{00-00}}.png", ""))
            for act, count in zip(("walk", "attack", "death"), counts):
                for i in range(count):
                    phase = i / (count - 1) if act == "death" else i / count
                    write(
                        f"soldier/{kind}/{act}/{prefix}{i:02}",
                        frame(draw, heading, act, phase, width, height, foot, wide),
                    )
                shot = (
                    f'<Event frame="{round(count * .6) * 6}" name="attack"/>'
                    if act == "attack" and kind in ("archer", "ballista")
                    else ""
                )
                clips.append((f"{act}{n}", f"soldier/{kind}/{act}/{prefix}{{00-{count - 1:02}}}.png", shot))
        text = f'picture="soldier/{kind}/stand/BB00.png" size="{width} {height}" y="{height / 2 - foot:g}"'
        layout(f"soldier/{kind}", text, clips)


def walkers():
    """The goblins and guards of the city: walk0 to walk4, stand0 to stand4."""
    for name, draw, size in (
        ("patrol1", lambda p, act, phase: foot_soldier(p, act, phase, GUARD), 1),
        ("patrol2", goblin, 1),
        ("patrol3", lambda p, act, phase: goblin(p, act, phase, True), 2.86),
    ):
        clips = []
        for n, (prefix, heading) in enumerate(HEADINGS.items()):
            for act, count in ("walk", 8), ("stand", 4):
                for i in range(count):
                    write(
                        f"city/walkers/{name}_{act}{n}_{i}",
                        frame(draw, heading, act, i / count, round(72 * size), round(72 * size), 14 * size, 12, size),
                    )
                clips.append((f"{act}{n}", f"city/walkers/{name}_{act}{n}_{{0-{count - 1}}}.png", ""))
        layout(
            f"city/{name}",
            (
                f'picture="city/walkers/{name}_stand0_0.png" size="{72 * size:.0f} {72 * size:.0f}"'
                f' y="{22 * size:g}"'
            ),
            clips,
            each=7,
        )


def carts():
    draw = lambda p, act, phase: cart(p, act, phase)
    lines = [
        "<Node>",
        '  <Image name="body" picture="soldier/carriage/0_0.png" size="150 120" y="30"/>',
        '  <Node name="stuff"><Image name="load" picture="soldier/carriage/load0.png" size="150 120" y="30"/></Node>',
    ]
    truck = ["<Node>", '  <Image name="body" picture="soldier/carriage/0_0.png" size="150 120" y="30"/>']
    for n, heading in enumerate(HEADINGS.values()):
        for i in range(6):
            write(f"soldier/carriage/{n}_{i}", frame(draw, heading, "walk", i / 6, 150, 120, 30, 30))
        p = Puppet(heading)
        p.wide = 0
        cart(p, "walk", 0, only_load=True)
        write(f"soldier/carriage/load{n}", p.svg(150, 120, 30))
        track = f'<Track node="body" picture="soldier/carriage/{n}_{{0-5}}.png" each="7"/>'
        lines.append(f'  <Clip name="{n}">{track}<Track node="load" picture="0:soldier/carriage/load{n}.png"/></Clip>')
        truck.append(f'  <Clip name="run{n}">{track}</Clip>')
        if 0 < n < 4:
            truck.append(f'  <Clip name="run{8 - n}">{track}<Track scale="0:-1,1"/></Clip>')
    (RES / "soldier/carriage.xml").write_text("\n".join([*lines, "</Node>"]) + "\n")
    (RES / "soldier/kache.xml").write_text("\n".join([*truck, "</Node>"]) + "\n")


def attacker():
    """The black knight; his clips 0 to 4 look up, up-left, left, down-left and down."""
    clips = []
    for n, heading in enumerate((90, 135, 180, 225, 270)):
        for act, count in ("walk", 8), ("attack", 8), ("death", 5):
            for i in range(count):
                phase = i / (count - 1) if act == "death" else i / count
                write(f"soldier/anubis/{act}{n}_{i}", frame(black_knight, heading, act, phase, 160, 160, 36, 12, 2.3))
            clips.append((f"{act}{n}", f"soldier/anubis/{act}{n}_{{0-{count - 1}}}.png", ""))
    layout("soldier/anubis", 'picture="soldier/anubis/walk4_0.png" size="160 160" y="44"', clips, each=7)


def singles():
    for d in range(8):
        heading = 270 + 45 * d
        write(f"soldier/flag/{d}", frame(banner, heading, "walk", 0, 84, 84, 8, 6))
        write(
            f"soldier/zhenchaji/zhenchaji{d}",
            frame(
                lambda p, act, phase: rider(p, act, phase, "moss", "gold", "hide"),
                heading,
                "walk",
                0.1,
                100,
                120,
                22,
                20,
            ),
        )


def shop_keeper():
    """She stands before the black store and beckons now and then."""
    steps = ["stand"] * 5 + [i / 6 for i in range(6)] * 2
    for i in range(7):
        act, phase = ("stand", 0) if i == 6 else ("beckon", i / 6)
        write(f"city/walkers/trader_{i}", frame(trader, 300, act, phase, 72, 72, 14))
    track = " ".join(f"{n * 9}:city/walkers/trader_{6 if s == 'stand' else round(s * 6)}.png" for n, s in enumerate(steps))
    (RES / "layout/Node_black_woman.xml").write_text(
        '<Node>\n  <Image name="body" picture="city/walkers/trader_6.png" size="72 72" y="22"/>\n'
        f'  <Clip name="0" frames="{len(steps) * 9}"><Track node="body" picture="{track}"/></Clip>\n</Node>\n'
    )


def main():
    arms(), walkers(), carts(), attacker(), singles(), shop_keeper()


if __name__ == "__main__":
    main()
