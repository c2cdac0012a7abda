#!/usr/bin/env python3
"""Writes the large pictures: loading and login, chapters, banners, heroes' backgrounds, clouds, building ground."""
import math
import random
from contextlib import contextmanager

from compose import MOTIFS
from draw import INK, TONES, Picture, box, disc, mix, poly, save, star

# sky above, sky below, far hills, near hills, meadow, light
MOODS = {
    "day": ("#4f9fd8", "#d6f0f4", "#8fbf9a", "#6fa954", "#8cc65a", "#fff2b8"),
    "dawn": ("#5f78b8", "#ffd9a0", "#a98f9a", "#7d8a5a", "#a0a850", "#ffe9a0"),
    "dusk": ("#3c3a6e", "#f2965a", "#7a5a72", "#5a5a4a", "#7a7a3e", "#ffd070"),
    "night": ("#141c3e", "#3f5c94", "#2c4468", "#243c40", "#34584a", "#f4f0d8"),
    "winter": ("#6f9cc4", "#eef6fa", "#b8cad8", "#d2e0ea", "#f4f8fa", "#ffffff"),
    "war": ("#4a2c3a", "#e0704a", "#6e4640", "#5a3e30", "#7e6240", "#ffb070"),
}


@contextmanager
def standing(p, x, y, size):
    """A motif of this size whose foot stands at x, y; its lines grow with it."""
    scale = size / 64
    p.raw(f'<g transform="translate({x - 32 * scale:.1f} {y - 62 * scale:.1f})scale({scale:.3g})">')
    yield
    p.raw("</g>")


def motif(p, text, x, y, size):
    name, _, words = text.partition(":")
    with standing(p, x, y, size):
        MOTIFS[name](p, *words.split(",") if words else ())


def landscape(width, height, mood="day", things=(), castle=True, trees=True):
    """`things` are motifs with their place in shares of the picture and their size in shares of its height."""
    above, below, far, near, meadow, light = MOODS[mood]
    p = Picture(width, height, box=width, outline=0, shadow=False, margin=0)
    p.defs.append(f'<linearGradient id="sky" x2="0" y2="1"><stop stop-color="{above}"/><stop offset=".75" '
        f'stop-color="{below}"/></linearGradient>'
                  f'<radialGradient id="sun"><stop stop-color="{light}"/><stop offset=".25" stop-color="{light}" '
                  f'stop-opacity=".85"/><stop offset="1" stop-color="{light}" stop-opacity="0"/></radialGradient>'
                  f'<linearGradient id="grass" x2="0" y2="1"><stop stop-color="{meadow}"/><stop offset="1" '
                  f'stop-color="{mix(meadow, near, .7)}"/></linearGradient>')
    w, h, m = width, height, min(width, height)
    p.flat(box(0, 0, w, h), "url(#sky)")
    p.flat(disc(w * .24, h * .22, m * .42), "url(#sun)")
    if mood == "night":
        for i in range(26):
            p.flat(star(w * (i * .381 % 1), h * .5 * (i * .617 % 1), m * .008, .3, 4), "#fff", .9)
    for x, y, s in ((.62, .14, 1), (.86, .27, .7), (.1, .38, .6)):
        cloud = "".join(disc(w * x + a * m * s, h * y + b * m * s, r * m * s) for a, b,
                        r in ((0, 0, .07), (.09, .015, .055), (-.09, .02, .05), (.03, -.035, .06), (.16, .03, .03)))
        p.flat(cloud, mix(below, "#ffffff", .6), .7)
    p.flat(f"M0 {h * .62}Q{w * .12} {h * .44} {w * .3} {h * .56}T{w * .6} {h * .5} {w} {h * .56}V{h}H0Z", far)
    p.flat(f"M{w * .3} {h * .6}L{w * .44} {h * .4} {w * .5} {h * .46} {w * .58} {h * .36} {w * .74} {h * .6}Z",
           mix(far, below, .3))
    p.flat(f"M{w * .44} {h * .4}L{w * .47} {h * .47} {w * .42} {h * .45}ZM{w * .58} {h * .36}L{w * .62} {h * .45} {w * .56} {h * .42}Z", "#fff", .6)
    p.flat(f"M0 {h * .68}Q{w * .2} {h * .56} {w * .46} {h * .66}T{w} {h * .6}V{h}H0Z", near)
    if castle:
        motif(p, "castle", w * .74, h * .66, m * .3)
    p.flat(f"M0 {h * .8}Q{w * .3} {h * .66} {w * .62} {h * .74}T{w} {h * .72}V{h}H0Z", "url(#grass)")
    if castle:
        p.flat(f"M{w * .7} {h * .735}Q{w * .5} {h * .8} {w * .62} {h * .87}T{w * .4} {h}H{w * .56}Q{w * .78} {h * .9} {w * .68} {h * .85}T{w * .73} {h * .735}Z", "#e6cf98", .85)
    if trees:
        kind = "pine" if mood in ("winter", "night") else "tree"
        for x, y, s in ((.05, .8, .2), (.14, .84, .15), (.94, .8, .19), (.86, .84, .13)):
            motif(p, kind, w * x, h * y, m * s)
    for text, x, y, size in things:
        p.flat(disc(w * x, h * y, m * size * .42, m * size * .07), INK, .25)
        motif(p, text, w * x, h * y, m * size)
    return p


def framed(p):
    """A picture on a page: cut to round corners, a gold line around it."""
    edge = f'<path d="{box(3, 3, p.width - 6, p.height - 6, 10)}"'
    p.defs.append(f'<clipPath id="frame">{edge}/></clipPath>')
    p.parts = ['<g clip-path="url(#frame)">', *p.parts, "</g>",
               f'{edge} stroke-width="6"/>{edge} stroke="#e9b949" stroke-width="3"/>']
    return p


CHAPTERS = [("day", [("hammer", .3, .95, .5), ("crate", .52, .94, .36)]),
            ("day", [("wheat", .26, .95, .5), ("windmill", .46, .9, .46)]),
            ("dawn", [("barracks", .3, .95, .52), ("tent", .52, .9, .4)]),
            ("winter", [("wolf", .3, .94, .5), ("swords", .52, .93, .4)]),
            ("dusk", [("shield:blue,gold", .28, .95, .52), ("banner", .5, .93, .5)]),
            ("war", [("catapult", .32, .95, .56), ("flame", .56, .9, .3)]),
            ("night", [("dragon", .32, .94, .56), ("chest", .56, .95, .34)])]

BANNERS = {  # name: (width, height, mood, motifs)
    "ui/daily_quest_pic1": (600, 220, "day", [("scroll", .2, .96, .66), ("calendar", .4, .96, .5)]),
    "ui/limit_sendf": (600, 220, "day", [("rose:purple", .1, .96, .5), ("rose", .2, .97, .66), ("rose:gold", .3, .96, .5),
                                         ("chest", .44, .95, .44)]),
    "ui/flag": (600, 220, "dusk", [("banner:blue", .2, .97, .8), ("banner", .38, .97, .66)]),
    "ui/citywar_push": (600, 200, "war", [("swords", .22, .95, .74)]),
    "common/daguaidiaoluo": (560, 240, "dusk", [("wolf", .22, .95, .6), ("chest", .44, .95, .44)]),
    "common/gongchengshuoming": (560, 260, "war", [("catapult", .26, .95, .6), ("tower", .5, .9, .5)]),
    "common/world_bg": (560, 320, "day", []),
    "common/Anubis": (560, 240, "war", [("black_knight", .24, .97, .7)]),
    "world/help1": (528, 220, "day", [("wheat", .16, .95, .54), ("one_log", .34, .95, .36), ("cart", .52, .95, .42)]),
    "world/help2": (528, 220, "dusk", [("wolf", .22, .95, .62), ("chest", .46, .95, .42)]),
    "world/help3": (528, 220, "war", [("swords", .2, .95, .58), ("catapult", .46, .95, .5)]),
    "world/help4": (528, 220, "day", [("tent", .22, .95, .6), ("flag", .46, .95, .5)]),
    "world/help5": (528, 220, "night", [("ruin", .24, .95, .66), ("compass", .48, .95, .4)]),
    "world/help6": (528, 220, "dawn", [("crown", .2, .9, .5), ("banner:blue", .44, .95, .6)]),
}


def keep(p, x, wide, top, foot, roof=0, tone="blue", lights=1):
    """A round tower with its middle at x; without a roof it ends in battlements."""
    left, stones = x - wide / 2, TONES["stone"]
    p.form(f"M{left} {top}H{left + wide}V{foot}Q{x} {foot + wide * .1:.1f} {left} {foot}Z", "stone", 3, wide * .05)
    for i in range(int((foot - top) / 26)):
        at = left + wide * (.16 + i * .37 % .62)
        p.line(f"M{at:.0f} {top + 34 + i * 24}h{wide * .13:.0f}m{wide * .04:.0f} 8h{wide * .08:.0f}", stones[2], 2.5,
               .6)
    for i in range(lights):
        y = top + 34 + i * 74
        p.form(f"M{x - 8} {y + 30}V{y + 8}Q{x} {y - 6} {x + 8} {y + 8}V{y + 30}Z", ("#fff2b0", "#ffd870", "#f0a838"), 3,
               0)
    over, teeth = wide * .1, 4 if wide < 90 else 6
    step = (wide + 2 * over) / (2 * teeth - 1)
    d = f"M{left - over:.1f} {top + 16}V{top - 14}" + f"h{step:.2f}v10h{step:.2f}v-10" * (teeth - 1) + f"h{step:.2f}V{top + 16}Q{x} {top + 24} {left - over:.1f} {top + 16}Z"
    if roof:
        p.form(f"M{left - over:.1f} {top + 6}Q{x - wide * .16:.1f} {top - roof * .5:.1f} {x} {top - roof}Q{x + wide * .16:.1f} {top - roof * .5:.1f} {left + wide + over:.1f} {top + 6}Q{x} {top + 18} {left - over:.1f} {top + 6}Z", tone, 3, wide * .06)
        for i in 1, 2, 3:
            p.line(f"M{x - wide * .13 * i:.1f} {top - roof * (.86 - i * .2):.1f}Q{x} {top - roof * (.82 - i * .2) + 4:.1f} {x + wide * .13 * i:.1f} {top - roof * (.86 - i * .2):.1f}", TONES[tone][2], 2.5, .6)
        p.line(f"M{x} {top - roof}v-34", INK, 4)
        p.form(f"M{x + 1} {top - roof - 36}q14-6 20 1t20 0l-8 9 8 9q-14 6-20 0t-20 0Z", "crimson", 2.5, 2)
    else:
        p.form(d, "stone", 3, 3)


def rampart(p, left, right, top, foot):
    step = 17
    teeth = int((right - left) / step / 2)
    p.form(f"M{left} {foot}V{top}" + f"h{step}v12h{step}v-12" * teeth + f"H{right}V{foot}Z", "stone", 3, 4)
    for i in range(int((right - left) / 22)):
        p.line(f"M{left + 14 + i * 21} {top + 36 + i * 29 % 46}h13", TONES["stone"][2], 2.5, .6)


def stronghold(p):
    """The castle of the first picture that a player sees."""
    p.flat(disc(320, 850, 300, 46), INK, .22)
    for x, wide, top, roof, tone in ((232, 62, 500, 120, "navy"), (410, 62, 486, 126, "navy"),
                                     (320, 92, 430, 170, "blue")):
        keep(p, x, wide, top, 800, roof, tone, 2)
    p.form("M262 640H378V820H262Z", "stone", 3, 4)
    p.form("M250 644 320 572 390 644Z", "crimson", 3, 5)
    p.form(disc(320, 676, 19), ("#fff2b0", "#ffd870", "#f0a838"), 3, 0)
    p.line("M320 657V695M301 676H339", INK, 3)
    rampart(p, 96, 544, 716, 842)
    for x in 112, 528:
        keep(p, x, 84, 640, 852, 130, "blue", 1)
    for x in 238, 402:
        keep(p, x, 66, 690, 856)
        p.form(f"M{x - 14} 716H{x + 14}V778L{x} 766 {x - 14} 778Z", "blue", 2.5, 3)
        p.form(star(x, 738, 9), "gold", 2, 0)
    p.form("M268 858V772Q268 730 320 730T372 772V858Z", "stone", 3, 4)
    p.flat("M284 858V782Q284 748 320 748T356 782V858Z", INK)
    p.line("M296 756V850M312 749V852M328 749V852M344 756V850M286 784H354M285 812H355", TONES["iron"][1], 4)
    p.flat("M284 852H356Q372 900 420 940 470 990 380 1050 330 1090 330 1136H160Q170 1060 270 1010 340 970 300 910 "
        "284 880 284 852Z", "#e6cf98")


def title_picture(mood):
    p = landscape(640, 1136, mood, castle=False, trees=False)
    stronghold(p)
    for text, x, y, size in (("tree", 40, 890, 130), ("tree", 604, 896, 140), ("house", 130, 950, 96),
                             ("windmill", 520, 960, 130), ("tree", 60, 1010, 120), ("house:blue", 566, 1040, 100),
                             ("pine", 216, 916, 84), ("pine", 444, 912, 80), ("tree", 610, 1120, 150),
                             ("tree", 84, 1128, 140)):
        p.flat(disc(x, y, size * .4, size * .08), INK, .2)
        motif(p, text, x, y, size)
    return p


def heroes_ground(name, tone, width, height):
    light, middle, dark = TONES[tone]
    edges = [(math.cos(i * math.pi / 24) * 900, math.sin(i * math.pi / 24) * 900) for i in range(48)]
    rays = "".join(f'<path d="{poly((0, 0), *pair)}"/>' for pair in zip(edges[::2], edges[1::2]))
    edge = f'<path d="{box(2.5, 2.5, width - 5, height - 5, 8)}"'
    save(name,
         f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"><defs><radialGradient id="a" '
         f'cx=".5" cy=".42" r=".75"><stop stop-color="{mix(light, "#ffffff", .35)}"/>'
         f'<stop offset=".5" stop-color="{middle}"/><stop offset="1" stop-color="{dark}"/></radialGradient>'
         f'<clipPath id="frame">{edge}/></clipPath></defs>'
         f'<g clip-path="url(#frame)"><rect width="{width}" height="{height}" fill="url(#a)"/>'
         f'<g transform="translate({width / 2:g} {height * .42:g})" fill="#fff" fill-opacity=".1">{rays}</g>'
         f'<path d="M0 {height * .84:g}Q{width / 2:g} {height * .76:g} {width} {height * .84:g}V{height}H0Z" '
         f'fill="{dark}" fill-opacity=".6"/></g>{edge} fill="none" stroke="#e9b949" stroke-width="5"/></svg>\n')


def rider(phase):
    """One moment of a gallop, in one colour."""
    y = math.sin(phase) * 4

    def leg(x, top, turn, bend, back=False):
        a = math.sin(phase + turn) * .85 + (.1 if back else -.1)
        b = a - max(0, math.cos(phase + turn)) * bend if not back else a + .5 - max(0,
                math.cos(phase + turn)) * bend * .5
        kx, ky = x + math.sin(a) * 30, top + math.cos(a) * 30
        fx, fy = kx + math.sin(b) * 30, ky + math.cos(b) * 30
        return f'<path d="M{x} {top:.1f}L{kx:.1f} {ky:.1f}" stroke-width="13"/><path d="M{kx:.1f} {ky:.1f}L{fx:.1f} {fy:.1f}l6 1" stroke-width="8"/>'

    legs = leg(146, 98 + y, 0, 1.3) + leg(138, 100 + y, .8, 1.3) + leg(72, 98 + y, 2.6, 1.2, True) + leg(80, 100 + y,
            3.3, 1.2, True)
    cape = math.cos(phase) * 7
    body = ("M54 84Q58 64 88 66H128Q146 60 158 36L164 20 172 28 192 42 198 52 190 60 176 56Q168 74 160 92 150 108 "
        f"126 104L86 106Q58 110 54 84Z"
            f"M56 80Q34 66 10 {82 + cape:.0f} 34 78 52 96Z M162 26Q146 34 136 60L148 62Q156 46 166 38Z"
            "M100 72Q94 44 106 32H122Q130 50 122 74Z M102 22a11 11 0 1 1 22 0a11 11 0 1 1-22 0Z"
            f"M108 34Q84 38 62 {50 + cape:.0f} 84 58 100 62Z M118 40 142 58 138 64 114 52Z")
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="240" height="200" viewBox="-4 -14 212 176.700" '
        f'fill="#fff4dc"><g fill="none" stroke="#fff4dc" stroke-linecap="round" stroke-linejoin="round">{legs}'
            f'<path d="M140 {66 + y:.1f}L96 {-6 + y:.1f}" stroke-width="4"/></g><path '
            f'transform="translate(0 {y:.1f})" d="{body}"/><path transform="translate(0 {y:.1f})" d="M96-8 '
            f'64 {2 + cape / 2:.0f} 100 8Z"/></svg>\n').replace("176.700", "176.7")


def clouds():
    soft = "".join(f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}"/>' for x, y, rx,
                   ry in ((256, 130, 190, 56), (170, 104, 92, 56), (300, 90, 110, 66), (390, 120, 84, 46),
                          (110, 136, 74, 34)))
    save("ui/cloud",
         f'<svg xmlns="http://www.w3.org/2000/svg" width="512" height="220"><defs><radialGradient id="a"><stop '
         f'stop-color="#fff" stop-opacity=".95"/><stop offset=".55" stop-color="#fff" stop-opacity=".7"/>'
         f'<stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs><g fill="url(#a)">{soft}</g>'
         f'</svg>\n')


def cloud_bank():
    """Half of the clouds that close between the city and the world; the other half is this one turned round."""
    width, height, pick = 520, 1440, random.Random(11)
    layers = ((420, 84, "#c3d4ec", "#93b0d8"), (366, 100, "#dae5f3", "#a9c2e2"), (270, 122, "#f1f3f3", "#c0d2e6"),
              (140, 134, "#fff8ea", "#dcdfdf"), (6, 150, "#fffdf6", "#f2dfc4"))
    puffs = []
    for depth, (edge, radius, light, shade) in enumerate(layers):
        y, body = pick.uniform(-90, -20), ""
        while y < height + 90:
            r = radius * pick.uniform(.55, 1.25)
            x = edge - r + 44 * math.sin(y / 210 + depth * 2.1) + pick.uniform(-20, 20)
            puffs.append(f'<circle cx="{x + 8:.0f}" cy="{y + 15:.0f}" r="{r:.0f}" fill="{shade}"/>'
                         f'<circle cx="{x:.0f}" cy="{y:.0f}" r="{r - 4:.0f}" fill="{light}"/>')
            body += f"L{x + r * .6:.0f} {y:.0f}"
            y += r * pick.uniform(.8, 1.15)
        puffs.append(f'<path d="M0-90{body}L0 {height + 90}Z" fill="{light}"/>')
    save("ui/cloud_bank",
         f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">{"".join(puffs)}</svg>\n')


def logo():
    """The shield of the game, without a word."""
    p = Picture(320, 240, box=128, outline=3, margin=3)
    with p.at(32, 22, 1.1):
        MOTIFS["swords"](p)
    with p.at(32, 25, 1.05):
        MOTIFS["shield"](p, "blue", "gold")
        with p.at(0, -1, .6):
            MOTIFS["castle"](p, "crimson")
    with p.at(32, -11, .55):
        MOTIFS["crown"](p)
    p.save("loading/logo")


def main():
    cloud_bank()
    for i, (mood, things) in enumerate(CHAPTERS, 1):
        framed(landscape(560, 260, mood, things)).save(f"ui/pic_chapter{i}")
    for name, (width, height, mood, things) in BANNERS.items():
        framed(landscape(width, height, mood, things, castle=bool(things))).save(name)  # an empty one is a backdrop
    ruins = [("ruin", .2, .84, .36), ("pine", .42, .8, .2), ("ruin", .68, .82, .3), ("pine", .9, .84, .24)]
    landscape(640, 320, "dusk", ruins, castle=False, trees=False).save("world/explore")
    title_picture("day").save("loading/jiemian1")
    title_picture("dawn").save("login/xuanquBG")
    p = title_picture("day")
    p.width, p.height, p.view = 600, 640, (20, 440, 600, 640)
    p.save("activity/castle")
    save("loading/shade",
         '<svg xmlns="http://www.w3.org/2000/svg" width="640" height="320"><linearGradient id="a" x2="0" y2="1">'
         '<stop stop-color="#24150b" stop-opacity="0"/><stop offset="1" stop-color="#24150b" stop-opacity=".85"/>'
         '</linearGradient>'
         '<rect width="640" height="320" fill="url(#a)"/></svg>\n')
    logo()
    for i in range(10):
        save(f"loading/silhouette/000{i}", rider(i * math.tau / 10))
    for i, tone in enumerate(("stone", "green", "blue", "purple", "orange", "crimson"), 1):
        heroes_ground(f"common/newhero_bg_{i}", tone, 640, 560)
        heroes_ground(f"ui/recruit_herobg{i}", tone, 280, 380)
    clouds()


if __name__ == "__main__":
    main()
