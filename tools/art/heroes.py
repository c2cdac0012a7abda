#!/usr/bin/env python3
"""Writes the heroes at full height, each as he stands (res/hero/*_full), the stages of their colours, and the light.

The heads are those of faces.py, at x 64 and from y 14 to 93; the feet stand at y 252. Left is left in the picture.
"""
import math

import arms
import signs
import things
from draw import INK, QUALITY, TONES, Picture, box, disc, poly, save
from faces import HEROES, SKIN, face

SHOULDERS, WAIST, GROUND = 108, 158, 252


def along(points, steps=8):
    """A bent line through shoulder, elbow and hand, with its directions."""
    (x0, y0), (x1, y1), (x2, y2) = points
    cx, cy = 2 * x1 - (x0 + x2) / 2, 2 * y1 - (y0 + y2) / 2  # so that the curve meets the elbow
    for i in range(steps + 1):
        t = i / steps
        x = (1 - t) ** 2 * x0 + 2 * t * (1 - t) * cx + t * t * x2
        y = (1 - t) ** 2 * y0 + 2 * t * (1 - t) * cy + t * t * y2
        dx, dy = 2 * (1 - t) * (cx - x0) + 2 * t * (x2 - cx), 2 * (1 - t) * (cy - y0) + 2 * t * (y2 - cy)
        size = math.hypot(dx, dy) or 1
        yield x, y, -dy / size, dx / size


def limb(points, thick, thin, start=0, end=1):
    """The part of an arm or a leg between two shares of its length."""
    line = list(along(points, 12))[round(start * 12):round(end * 12) + 1]
    width = [thick + (thin - thick) * (start + (end - start) * i / (len(line) - 1)) for i in range(len(line))]
    x, y, nx, ny = line[0]
    turns = [math.radians(a) for a in range(150, 0, -30)] if start == 0 else []
    cap = [(x + width[0] * (nx * math.cos(a) - ny * math.sin(a)), y + width[0] * (ny * math.cos(a) + nx * math.sin(a)))
           for a in turns]
    return poly(*cap, *[(x + nx * w, y + ny * w) for (x, y, nx, ny), w in zip(line, width)],
                *[(x - nx * w, y - ny * w) for (x, y, nx, ny), w in reversed([*zip(line, width)])])


def held(p, draw, hand, lean=0, size=1, grip=22, turned=45):
    """What a hand holds `grip` below its middle, leaning that far to the right; motifs come turned by 45."""
    angle = math.radians(lean)
    x, y = hand[0] + math.sin(angle) * grip * size - 32, hand[1] - math.cos(angle) * grip * size - 32
    with p.at(x, y, size, lean - turned):
        draw(p)


def arm(p, shoulder, elbow, hand, tone, cuff, skin, holds=None, thick=11, bare=.6):
    points = shoulder, elbow, hand
    if holds:
        holds(p, hand)
    p.form(limb(points, thick, thick * .74), tone, 1.8, 2)
    p.form(limb(points, thick * .9, thick * .82, bare, .92), cuff, 1.6, 1.4)
    p.form(disc(*hand, thick * .78), skin, 1.7, 1.4)


def boots(p, feet, tone, trim, high=212):
    for x, side in zip(feet, (-1, 1)):
        p.form(f"M{x - 9 * side} {high}H{x + 9 * side}V236Q{x + 21 * side} 239 {x + 20 * side} {GROUND}"
               f"H{x - 10 * side}Z", tone, 1.8, 2)
        p.form(f"M{x - 10 * side} {high - 2}H{x + 10.5 * side}V{high + 6}H{x - 10 * side}Z", trim, 1.5, 1.2)


def legs(p, feet, tone, thick=12):
    for x, side in zip(feet, (-1, 1)):
        p.form(limb(((64 + 12 * side, 166), (64 + 14 * side + (x - 64 - 14 * side) * .45, 200), (x, 240)), thick,
                    thick * .8), tone, 1.8, 2)


def skirt(p, waist, hem, low, tone, trim, folds=3):
    """From the waist to the hem, which swings a little."""
    p.form(f"M{64 - waist} 152Q{64 - hem * .75} 180 {64 - hem} {low}Q64 {low + 9} {64 + hem} {low}"
           f"Q{64 + hem * .75} 180 {64 + waist} 152Z", tone, 1.8, 2.4)
    for i in range(folds):
        share = (i + 1) / (folds + 1) * 2 - 1
        p.line(f"M{64 + share * waist:.1f} 168Q{64 + share * hem * .7:.1f} 186 {64 + share * hem * .9:.1f} {low - 4}",
               TONES[tone][2], 1.7)
    if trim:
        p.line(f"M{64 - hem + 2} {low - 5}Q64 {low + 4} {64 + hem - 2} {low - 5}", trim, 4)


def trunk(p, broad, waist, tone):
    p.form(f"M48 92Q{64 - broad * .7:.0f} 95 {64 - broad} 107L{64 - waist} {WAIST}Q64 166 {64 + waist} {WAIST}"
           f"L{64 + broad} 107Q{64 + broad * .7:.0f} 95 80 92Z", tone, 1.8, 2.6)


def belt(p, waist, tone="leather", buckle="gold"):
    p.form(f"M{62 - waist} 150Q64 159 {66 + waist} 150V160Q64 169 {62 - waist} 160Z", tone, 1.6, 1.3)
    p.form(box(57, 153, 14, 13, 3), buckle, 1.5, 1.2)


def plate(p, s):
    legs(p, s.feet, "iron")
    boots(p, s.feet, "steel", s.trim, 206)
    skirt(p, s.waist, s.waist + 9, 186, s.tone, s.trim, 4)
    trunk(p, s.broad, s.waist, "steel")
    p.form(f"M44 108Q64 118 84 108L{62 + s.waist} 150Q64 158 {66 - s.waist} 150Z", s.tone, 1.6, 2)
    p.line("M64 113V153", s.trim, 4)
    belt(p, s.waist)
    for side in -1, 1:
        x = 64 + side * (s.broad - 1)
        p.form(disc(x, 108, 15, 14), "steel", 1.8, 2.2)
        p.line(f"M{x - 11} 112Q{x} 101 {x + 11} 112", s.trim, 3)
    p.form("M40 89Q64 104 88 89L91 99Q64 114 37 99Z", "steel", 1.7, 1.6)


def mail(p, s):
    legs(p, s.feet, "brown")
    boots(p, s.feet, "leather", "hide")
    skirt(p, s.waist, s.waist + 10, 192, "iron", None, 0)
    trunk(p, s.broad, s.waist, "iron")
    rows = "".join(f"M{38 + r % 2 * 4} {112 + r * 7}" + "a4 4 0 0 0 8 0" * 6 for r in range(10))
    p.line(rows, TONES["iron"][2], 1.4)
    p.form(f"M48 92H80L{56 + s.waist} 152 84 184Q64 190 44 184L{72 - s.waist} 152Z", s.tone, 1.7, 2.2)
    p.line("M64 100V186", s.trim, 4)
    belt(p, s.waist)


def gown(p, s):
    p.form(f"M44 246Q52 240 62 246V254H42ZM84 246Q76 240 66 246V254H86Z", "leather", 1.5, 1.2)
    skirt(p, s.waist, s.waist + 25, 244, s.tone, s.trim, 4)
    trunk(p, s.broad, s.waist, s.tone)
    p.form("M52 92 64 112 76 92 82 94 66 124H62L46 94Z", s.trim, 1.5, 1.2)
    belt(p, s.waist, s.trim, "crimson" if s.tone != "crimson" else "blue")


def robe(p, s):
    skirt(p, s.waist, s.waist + 25, 248, s.tone, s.trim, 2)
    trunk(p, s.broad, s.waist, s.tone)
    p.form("M47 91Q64 101 81 91L79 244Q64 249 49 244Z", "white", 1.7, 2)
    p.line("M64 112V136M55 121H73", s.trim, 4.4)
    belt(p, s.waist, "leather", s.trim)


def fur(p, s):
    legs(p, s.feet, "brown", 13)
    boots(p, s.feet, "hide", "stone", 210)
    skirt(p, s.waist, s.waist + 11, 196, s.tone, s.trim, 3)
    trunk(p, s.broad, s.waist, s.tone)
    left, right = 64 - s.broad - 8, 64 + s.broad + 8
    p.form(f"M{left} 112 {left + 6} 100 {left + 16} 102 42 92 54 100 64 95 74 100 86 92 {right - 16} 102 {right - 6} "
           f"100 {right} 112 {right - 8} 118 {right - 16} 114 {right - 22} 124 86 116 78 126 64 118 50 126 42 116 "
           f"{left + 22} 124 {left + 16} 114 {left + 8} 118Z", "hide", 1.8, 2)
    belt(p, s.waist + 1)


def leather(p, s):
    legs(p, s.feet, "brown")
    boots(p, s.feet, "leather", s.tone)
    skirt(p, s.waist, s.waist + 12, 190, s.tone, s.trim, 3)
    trunk(p, s.broad, s.waist, "leather")
    p.form("M48 92 64 116 80 92 87 95 69 132H59L41 95Z", s.tone, 1.6, 1.5)
    p.cord(f"M{68 - s.broad} 112 {58 + s.waist} 150", "brown", 5)
    belt(p, s.waist, "brown")


SLEEVES = {plate: ("iron", "steel"), mail: ("iron", "leather"), fur: (None, "leather"), leather: (None, "leather")}


class Stance:
    """How one stands. Arms are (elbow, hand), and what the hand holds; `mount` hides his legs."""

    def __init__(self, left, right, wear, feet=(46, 82), broad=36, waist=24, behind="", cape=None, back=None,
                 mount=None):
        self.arms = {"left": left, "right": right}
        self.wear, self.feet, self.broad, self.waist = wear, feet, broad, waist
        self.behind, self.cape, self.back, self.mount = behind, cape, back, mount


def figure(look, s, shadow=True):
    s.tone, s.trim = look.get("tone", "blue"), look.get("trim", "gold")
    skin = SKIN[look.get("skin", "fair")]
    sleeve, cuff = SLEEVES.get(s.wear, (s.tone, s.trim))

    def draw(side):
        elbow, hand, *holds = s.arms[side]
        shoulder = 64 + (s.broad - 4) * (-1 if side == "left" else 1), SHOULDERS + 2
        arm(p, shoulder, elbow, hand, sleeve or s.tone, cuff, skin, *holds, thick=9 if look.get("woman") else 11,
            bare=.6 if s.wear in SLEEVES else .76)

    p = Picture(330, 435, box=220, outline=2.6, shadow=False)
    p.view = (-46, -32, 220, 290)
    if shadow:
        p.raw(f'<ellipse cx="64" cy="{GROUND}" rx="62" ry="8" fill="{INK}" fill-opacity=".3" stroke="none"/>')
    if s.cape:
        p.form(f"M40 98Q{54 - s.broad} 150 {40 - s.broad} 226 22 238 40 230 64 242 88 230 106 238 {88 + s.broad} 226"
               f"Q{74 + s.broad} 150 88 98Z", s.cape, 1.8, 2.6)
    if s.back:
        s.back(p)
    for side in s.behind.split():
        draw(side)
    face(p, **look, body=lambda p, *_: s.wear(p, s))
    if s.mount:
        s.mount(p)
    for side in "left", "right":
        if side not in s.behind:
            draw(side)
    return p


# What they hold: each gets the hand

def hold(motif, *look, lean=0, size=1, grip=22, turned=45):
    return lambda p, hand: held(p, lambda p: motif(p, *look), hand, lean, size, grip, turned)


def pole(p, hand, top, low=246, lean=0, tone="oak"):
    x, y = hand
    p.cord(f"M{x - lean * (low - y) / 100:.1f} {low}L{x + lean * (y - top) / 100:.1f} {top}", tone, 5)
    return x + lean * (y - top) / 100, top


def great_spear(p, hand):
    x, y = pole(p, hand, -4, lean=4)
    p.form(f"M{x} {y - 24}L{x + 9} {y - 4} {x} {y + 8} {x - 9} {y - 4}Z", "steel", 1.7, 1.7)
    p.form(f"M{x} {y + 10}Q{x + 14} {y + 14} {x + 20} {y + 30} {x + 8} {y + 24} {x} {y + 20}Z", "crimson", 1.5, 1.3)


def staff(p, hand):
    x, y = pole(p, hand, 6, tone="wood")
    p.flat(disc(x, y - 8, 22), "#fff6c8", .45)
    p.cord(f"M{x} {y + 6}Q{x - 15} {y - 2} {x - 11} {y - 18}M{x} {y + 6}Q{x + 15} {y - 2} {x + 11} {y - 18}", "wood", 4)
    p.form(poly((x, y - 24), (x + 9, y - 10), (x, y + 4), (x - 9, y - 10)), "sky", 1.6, 1.6)


def light(p, hand):
    x, y = hand[0], hand[1] - 20
    for r, strength in (20, .3), (14, .5), (8, .9):
        p.flat(disc(x, y, r), "#fff6c8", strength)
    p.line(f"M{x} {y - 26}V{y - 20}M{x - 22} {y - 12}L{x - 17} {y - 9}M{x + 22} {y - 12}L{x + 17} {y - 9}", "#fff6c8", 3)


def long_lance(p, hand):
    x, y = hand
    with p.at(0, 0, 1, -5, about=hand):
        p.form(f"M{x - 2.5} {y - 128}H{x + 2.5}L{x + 7} {y - 16}H{x - 7}Z", "cream", 1.7, 1.6)
        for low in 30, 56, 82:
            p.line(f"M{x - 6 + low / 24:.1f} {y - low}L{x + 6 - low / 22:.1f} {y - low - 9}", "blue", 4.5)
        p.form(f"M{x + 4} {y - 118}Q{x + 20} {y - 124} {x + 36} {y - 114}L{x + 26} {y - 106} {x + 36} {y - 96}"
               f"Q{x + 20} {y - 102} {x + 5} {y - 96}Z", "crimson", 1.6, 1.6)
        p.form(f"M{x - 16} {y - 10}Q{x} {y - 20} {x + 16} {y - 10}L{x + 8} {y - 4}H{x - 8}Z", "steel", 1.6, 1.4)
        p.form(box(x - 3.5, y - 4, 7, 34, 3), "wood", 1.5, 1.2)


def banner(p, hand):
    x, y = pole(p, hand, -14, tone="brass")
    p.form(f"M{x} {y + 2}Q{x + 20} {y - 8} {x + 38} {y + 2}T{x + 62} {y}L{x + 52} {y + 22} {x + 64} {y + 44}"
           f"Q{x + 46} {y + 50} {x + 32} {y + 44}T{x} {y + 46}Z", "purple", 1.8, 2.4)
    p.form(f"M{x + 24} {y + 34}V{y + 18}L{x + 18} {y + 12} {x + 26} {y + 16} {x + 30} {y + 8} {x + 34} {y + 16} "
           f"{x + 42} {y + 12} {x + 36} {y + 18}V{y + 34}Z", "gold", 1.5, 1.2)
    p.form(disc(x, y - 3, 6), "gold", 1.5, 1.2)


def longbow(p, hand):
    x, y = hand
    p.line(f"M{x + 14} {y - 62}V{y + 62}", "#f2ead8", 2)
    p.cord(f"M{x + 16} {y - 64}Q{x + 10} {y - 58} {x + 8} {y - 48} {x - 4} {y - 20} {x} {y} {x - 4} {y + 20} {x + 8} "
           f"{y + 48} {x + 10} {y + 58} {x + 16} {y + 64}", "wood", 5)


def quiver(p):
    with p.at(14, 96, 1, 24, about=(0, 0)):
        for x in 64, 72, 80:
            p.cord(f"M{x} 16V-14", "oak", 2.6)
            p.form(f"M{x - 5} -4 {x} -20 {x + 5} -4 {x} -8Z", "crimson", 1.3, .9)
        p.form("M58 0H86L82 56Q72 62 62 56Z", "leather", 1.7, 2)


def tower_shield(p, hand):
    with p.at(hand[0] - 32, hand[1] - 26, 1.34):
        arms.shield(p, "green", "steel", arms.cross_mark("gold"), "tower")


STANCES = {
    1: Stance(((14, 122), (6, 84), hold(arms.sword, "steel", "gold", "leather", "blue", "broad", lean=-12, size=1.25)),
              ((112, 134), (92, 154)), plate, (42, 86), 38, cape="crimson", behind="right"),
    2: Stance(((14, 134), (38, 154)), ((114, 138), (104, 114), hold(things.hammer, lean=38, size=1.25, turned=-40)),
              leather, (48, 80), 31, 21, behind="left"),
    3: Stance(((16, 136), (10, 112), long_lance),
              ((112, 134), (92, 154)), plate, (42, 86), 38, behind="right", cape="blue"),
    4: Stance(((22, 140), (34, 126), hold(signs.herb, lean=-10, size=.8, grip=22, turned=0)),
              ((110, 142), (108, 124), hold(things.potion, "crimson", size=.8, grip=32, turned=0)), robe, broad=30,
              waist=21),
    5: Stance(((14, 134), (38, 154)), ((114, 134), (104, 110), hold(arms.sword, lean=38, size=1.3)), mail, (42, 88), 38,
              behind="left"),
    6: Stance(((20, 144), (36, 150), hold(things.open_book, "crimson", size=1.15, grip=18, turned=0)),
              ((108, 138), (112, 106), hold(things.quill, lean=0, size=.7, grip=24, turned=0)), gown, broad=30,
              waist=20),
    7: Stance(((14, 140), (28, 158), tower_shield), ((118, 136), (112, 106), hold(arms.mace, lean=16, size=1.3)), fur,
              (40, 90), 44, 31),
    8: Stance(((20, 142), (40, 148), hold(things.basket, size=1, grip=-16, turned=0)),
              ((110, 138), (108, 116), hold(things.wheat, lean=16, size=.9, grip=20, turned=0)), gown, broad=30,
              waist=20),
    9: Stance(((20, 140), (58, 146)), ((108, 140), (70, 144), hold(arms.sword, "steel", "gold", "leather", "purple",
                                                                  "great", lean=180, size=1.45, grip=24)),
              plate, (40, 88), 38, cape="purple"),
    10: Stance(((16, 138), (8, 118), great_spear), ((112, 134), (92, 154)), leather, (46, 84), 31, 21, behind="right"),
    11: Stance(((14, 136), (40, 150)), ((116, 138), (98, 128), hold(things.axe, lean=34, size=1.7, turned=35, grip=10)),
               fur, (40, 90), 43, 29),
    12: Stance(((16, 132), (2, 120), longbow), ((112, 134), (92, 154)), leather, (46, 82), 31, 21, behind="right",
               back=quiver),
    13: Stance(((14, 136), (36, 154)), ((114, 138), (106, 112), hold(arms.crossbow, lean=20, size=1.2, grip=10)),
               leather, (44, 84), 37, 27, behind="left"),
    14: Stance(((16, 138), (6, 124), staff), ((112, 140), (112, 118), light), robe, broad=34, waist=24),
    17: Stance(((14, 136), (4, 118), banner), ((112, 134), (92, 154)), plate, (46, 82), 33, 21, behind="right",
               cape="white"),
}


# Where they stand

def stage(color):
    """A round of stone, trimmed in the hero's colour: the finer he is, the finer it gets."""
    tone = QUALITY[color]
    p = Picture(400, 96, box=400, outline=0, margin=0)
    p.form("M8 36V58Q8 92 200 92T392 58V36Z", "stone", 2.6, 2.6)
    p.form("M8 46V58Q8 92 200 92T392 58V46Q392 80 200 80T8 46Z", tone, 2.2, 1.6)
    p.form(disc(200, 36, 192, 33), "stone", 2.4, 2.4)
    p.form(disc(200, 35, 166, 26), tone, 2, 1.8)
    p.form(disc(200, 35, 146, 21), "parchment" if color < 4 else "cream", 1.8, 1.6)
    if color > 3:
        gems = [-150, -78, 0, 78, 150]
        for x in gems if color > 4 else gems[1:4]:
            y = 86 - (x / 192) ** 2 * 14
            p.form(poly((200 + x - 9, y), (200 + x, y - 8), (200 + x + 9, y), (200 + x, y + 8)), "gold", 1.7, 1.3)
    p.save(f"hero/stage_{color}")


def beam():
    save("hero/beam", '<svg xmlns="http://www.w3.org/2000/svg" width="160" height="640"><linearGradient id="a" x2="0" '
         'y2="1"><stop stop-color="#fff6c8" stop-opacity="0"/><stop offset=".55" stop-color="#fff6c8" '
         'stop-opacity=".6"/><stop offset=".8" stop-color="#fffdf0" stop-opacity=".85"/><stop offset="1" '
         'stop-color="#fffdf0" stop-opacity="0"/></linearGradient>'
         '<path fill="url(#a)" d="M0 0H160L112 640H48Z"/></svg>\n')


def main():
    for n in HEROES:
        figure(HEROES[n], STANCES[n]).save(f"hero/head_{170000 + n}_full")
    for color in range(2, 6):
        stage(color)
    beam()


if __name__ == "__main__":
    main()
