#!/usr/bin/env python3
"""Writes the portraits: res/hero (the heroes), res/icon/icon_head_* and res/avatar (the players), the advisor.

A face is put together from skin, hair, beard, headgear and clothes in a square of 128.
"""
from draw import INK, TONES, Picture, box, disc, mix, poly, star

HAIR = {
    "blond": ("#ffe9a0", "#e8bc52", "#a87826"), "brown": ("#a8713f", "#74461f", "#43260f"),
    "black": ("#5c5462", "#34303c", "#1a181f"), "red": ("#f59a5a", "#c8552a", "#7e2c12"),
    "gray": ("#e6e6ea", "#b3b5bd", "#74777f"), "white": ("#ffffff", "#e8e4dc", "#aaa496"),
    "auburn": ("#c9743e", "#95441e", "#582410"), "straw": ("#fff2b4", "#f0d070", "#b89038"),
}
SKIN = {"fair": ("#ffe4c8", "#f7c9a0", "#cf8f62"), "warm": ("#ffd2a4", "#e9ab76", "#b57643"),
        "olive": ("#f0c08c", "#cf9660", "#945f33"), "dark": ("#b98458", "#8f5c36", "#57331b")}


def face(p, skin="fair", hair="brown", cut="short", beard=None, gear=None, clothes="plate", tone="blue", trim="gold",
         woman=False, mood=0, eyes="#4a6a3a", old=False, scar=False, body=None):
    light, middle, dark = SKIN[skin]
    locks = HAIR[hair]
    back(p, cut, locks)
    (body or wear)(p, clothes, tone, trim, SKIN[skin])
    p.form("M50 78H78V98Q64 108 50 98Z", SKIN[skin], 1.6, 0)
    p.flat("M51 88Q64 100 77 86V92Q64 106 51 96Z", dark, .55)
    if cut not in ("long", "veil") and gear not in ("veil", "coif"):
        for x in 37, 91:
            p.form(disc(x, 61, 6, 8), SKIN[skin], 1.6, 1)
    p.form("M40 46Q40 24 64 24T88 46V60Q88 73 76 85 70 92 64 92 58 92 52 85 40 73 40 60Z" if woman
           else "M38 46Q38 24 64 24T90 46V62Q90 76 81 86 73 93 64 93 55 93 47 86 38 76 38 62Z", SKIN[skin], 1.8, 2.4)
    for x in 47, 81:
        p.flat(disc(x, 71, 6, 4), "#e8654e", .28 if woman else .18)
    tilt = -mood
    for side in -1, 1:
        x = 64 + side * 12
        p.flat(disc(x, 60, 6.2, 5.6 if woman else 4.8), "#fffdf6")
        p.flat(disc(x + .6, 60.4, 3.8, 4.4 if woman else 4), eyes)
        p.flat(disc(x + .6, 60.4, 2), "#1c120c")
        p.flat(disc(x - .8, 58.8, 1.3), "#fff")
        p.line(f"M{x - 7} 58.5Q{x} {52.5 if woman else 54} {x + 7} 58.5" + (f"L{x + side * 9.5} 56" if woman else ""),
               INK, 2.6 if woman else 2)
        a, b = 49 + side * tilt, 49 - side * tilt
        p.line(f"M{x - 7.5} {a + 1}Q{x} {46 + abs(tilt) * .2} {x + 7.5} {b + 1}",
               mix(locks[2], INK, .3) if hair != "white" else locks[2], 2.6 if woman else 4.2)
    p.line("M64 62Q68 71 65 73H61", mix(dark, INK, .15), 2.2)
    if woman:
        p.flat("M55 80Q60 77 64 79 68 77 73 80 69 86 64 86 59 86 55 80Z", "#c4483e")
        p.line("M55 80Q64 82.5 73 80", "#7a241e", 1.3)
    elif beard not in ("full", "long"):
        p.line("M55 81Q64 85 73 80", "#7a3a22", 2.4)
    if old:
        p.line("M43 66 46 68M85 66 82 68M52 40Q64 37 76 40", dark, 1.5)
    if scar:
        p.line("M76 50 83 74", "#b4523e", 2.4)
    whiskers(p, beard, locks)
    front(p, cut, locks)
    if gear:
        GEAR[gear](p, tone, trim, locks)


def back(p, cut, locks):
    if cut in ("long", "wavy"):
        p.form("M30 52Q26 12 64 12T98 52Q106 84 100 110 86 116 80 98H48Q42 116 28 110 22 84 30 52Z", locks, 1.8, 2.4)
    elif cut == "bun":
        p.form(disc(64, 15, 14, 12), locks, 1.8, 2)
    elif cut == "tail":
        p.form("M84 20Q116 16 112 56 112 80 100 92 104 60 84 44Z", locks, 1.8, 2.2)
    elif cut == "mane":
        p.form("M28 58Q20 12 64 12T100 58L108 78 98 82 102 98 88 96H40L26 98 30 82 20 78Z", locks, 1.8, 2.4)


def front(p, cut, locks):
    shapes = {
        "short": "M35 56Q28 18 62 17 100 16 93 56 91 45 85 40 72 45 58 36 49 43 42 43 37 48 35 56Z",
        "cropped": "M36 54Q32 20 64 19T92 54L88 42Q64 32 40 42Z",
        "side": "M35 58Q26 16 66 15 102 18 93 58L88 44Q70 44 56 30 46 44 40 46Z",
        "long": "M34 66Q28 18 64 17T94 66Q92 44 66 28 42 42 34 66Z",
        "wavy": "M34 68Q28 18 64 17T94 68Q96 48 84 42 74 40 68 28 56 42 44 42 34 50 34 68Z",
        "bun": "M36 56Q32 20 64 19T92 56Q88 38 64 32 40 38 36 56Z",
        "tail": "M36 56Q30 18 64 18T92 56Q90 42 78 36 58 42 46 38 38 44 36 56Z",
        "braids": "M35 60Q30 18 64 17T93 60Q90 42 65 29 40 42 35 60Z",
        "mane": "M34 60Q26 18 64 16 102 18 94 60L88 44 78 38 70 44 60 34 50 44 42 42Z",
        "fringe": "M35 62Q30 18 64 17T93 62L88 48Q64 42 40 48Z",
    }
    if cut in shapes:
        p.form(shapes[cut], locks, 1.8, 2)
    if cut == "braids":
        p.form("".join(f"M{x - 5} 112H{x + 5}L{x} 124Z" for x in (30, 98)), locks, 1.4, 1)
        for y in 102, 90, 78, 66:
            p.form(disc(30, y, 7.5, 7) + disc(98, y, 7.5, 7), locks, 1.5, 1.4)
        p.form(box(25, 107, 10, 6, 2) + box(93, 107, 10, 6, 2), "crimson", 1.4, 0)
    if cut == "bald":
        p.glint("M48 36Q54 28 64 28 54 32 51 40Z", .7)
        for x in 38, 90:
            p.form(f"M{x - 3} 46Q{x} 40 {x + 3} 46V60H{x - 3}Z", locks, 1.3, 0)


def whiskers(p, beard, locks):
    lip = "M64 74Q54 70 44 79 54 84 64 79 74 84 84 79 74 70 64 74Z"
    if beard == "stubble":
        p.flat("M39 66Q46 76 56 75 64 73 72 75 82 76 89 66 88 78 80 86 72 93 64 93 56 93 48 86 40 78 39 66Z", locks[2],
               .28)
    elif beard == "short":
        p.form("M37 60Q42 72 52 74 64 70 76 74 86 72 91 60 92 82 80 91 72 98 64 98 56 98 48 91 36 82 37 60Z", locks,
               1.7, 2)
        p.flat("M54 80Q64 77 74 80 70 86 64 86 58 86 54 80Z", "#7a3a2a")
    elif beard in ("full", "long"):
        low = 126 if beard == "long" else 110
        p.form(f"M36 58Q40 72 52 73 64 69 76 73 88 72 92 58 98 86 84 100 76 {low} 64 {low} 52 {low} 44 100 30 86 36 "
            f"58Z", locks, 1.8, 2.4)
        p.flat("M55 82Q64 79 73 82 69 87 64 87 59 87 55 82Z", "#7a3a2a")
        p.form(lip, locks, 1.5, 1.2)
        p.line(f"M56 94Q58 {low - 10} 62 {low - 6}M72 94Q70 {low - 10} 67 {low - 6}", locks[2], 1.8)
    elif beard == "moustache":
        p.form(lip, locks, 1.5, 1.2)
    elif beard == "goatee":
        p.form("M55 85H73Q74 98 64 104 54 98 55 85Z", locks, 1.6, 1.4)
        p.form(lip, locks, 1.5, 1.2)


def wear(p, clothes, tone, trim, skin):
    if clothes == "plate":
        p.form("M20 128Q22 100 46 92H82Q106 100 108 128Z", "steel", 1.8, 2.4)
        p.form("M44 104H84L80 128H48Z", tone, 1.6, 2)
        p.form(star(64, 117, 9), trim, 1.3, 1)
        for x, flip in ((18, 0), (110, 1)):
            p.form(disc(x, 116, 20, 19), "steel", 1.8, 2.4)
            p.line(f"M{x - 15} 120Q{x} 104 {x + 15} 120", trim, 3)
        p.form("M40 88Q64 104 88 88L92 100Q64 116 36 100Z", "steel", 1.7, 1.6)
    elif clothes == "mail":
        p.form("M4 128Q6 102 36 94H92Q122 102 124 128Z", "iron", 1.8, 2.2)
        p.line("".join(f"M{12 + (r % 2) * 4} {104 + r * 7}" + "a4 4 0 0 0 8 0" * 13 for r in range(4)),
               TONES["iron"][2], 1.4)
        p.form("M42 96H86L82 128H46Z", tone, 1.7, 2)
        p.line("M64 100V128", trim, 4)
    elif clothes == "gown":
        p.form("M8 128Q10 104 38 96L52 92 64 110 76 92 90 96Q118 104 120 128Z", tone, 1.8, 2.6)
        p.line("M40 97 64 114 88 97", trim, 4)
        p.form(disc(64, 113, 5), "crimson" if tone != "crimson" else "blue", 1.4, 1)
    elif clothes == "fur":
        p.form("M6 128Q8 108 34 98H94Q120 108 122 128Z", tone, 1.8, 2.4)
        p.form("M22 104 30 90 40 96 46 86 56 98 64 92 72 98 82 86 88 96 98 90 106 104 112 112 102 116 96 124 86 114 "
            "76 120 64 112 52 120 42 114 32 124 26 116 16 112Z", "hide", 1.7, 2)
    elif clothes == "leather":
        p.form("M8 128Q10 104 38 95H90Q118 104 120 128Z", "leather", 1.8, 2.4)
        p.form("M48 92 64 116 80 92 88 96 70 128H58L40 96Z", tone, 1.6, 1.5)
        p.cord("M26 104 92 128", "brown", 6)
        p.form(box(48, 108, 10, 10, 2), trim, 1.3, .9)
    else:  # robe
        p.form("M8 128Q10 102 40 92H88Q118 102 120 128Z", tone, 1.8, 2.6)
        p.form("M46 90Q64 100 82 90L78 128H50Z", "white", 1.6, 1.6)
        p.line("M64 102V126M56 111H72", trim, 4)


# Headgear

def crown(p, tone, trim, locks):
    p.form("M36 42 30 14 46 26 64 6 82 26 98 14 92 42Q64 30 36 42Z", trim, 1.8, 2)
    for x, y in ((30, 14), (64, 7), (98, 14)):
        p.form(disc(x, y, 4.5), "crimson", 1.4, 1)
    p.form(disc(64, 29, 4.5), "blue", 1.3, 1)


def circlet(p, tone, trim, locks):
    p.cord("M38 42Q64 30 90 42", trim, 4)
    p.form(poly((64, 28), (70, 36), (64, 45), (58, 36)), "blue" if tone != "blue" else "crimson", 1.4, 1)


def wreath(p, tone, trim, locks):
    places = [(36 + i * 9.4, 36 - (9 - (i - 3) ** 2)) for i in range(7)]
    p.form("".join(f"M{x - 7:.1f} {y + 4}Q{x:.1f} {y - 10} {x + 7:.1f} {y + 4}Z" for x, y in places), "leaf", 1.3, 0)
    for kind, some in ("rose", places[::2]), ("straw", places[1::2]):
        p.form("".join(disc(x, y, 5.5) for x, y in some), kind, 1.4, 1)
    p.flat("".join(disc(x, y, 1.9) for x, y in places), "#fff0b0")


def helm(p, tone, trim, locks):
    p.form("M64 12Q76-6 100 0 114 8 110 30 100 18 86 20Z", "crimson", 1.8, 2)
    p.form("M32 56Q28 12 64 11T96 56L90 74 84 70V48Q64 36 44 48V70L38 74Z", "steel", 1.8, 2.4)
    p.form("M34 50Q64 28 94 50L93 42Q64 20 35 42Z", trim, 1.5, 1.2)
    p.form("M59 12H69V50L64 58 59 50Z", trim, 1.5, 1.1)


def winged(p, tone, trim, locks):
    for side in (1, -1):
        p.raw("<g>" if side == 1 else '<g transform="matrix(-1 0 0 1 128 0)">')
        p.form("M36 44Q14 40 8 6 22 10 26 16 24 8 30 4 40 18 42 38Z", "white", 1.7, 1.8)
        p.line("M18 14Q24 30 36 38M28 12Q32 26 39 34", TONES["white"][2], 1.5)
        p.raw("</g>")
    p.form("M34 52Q30 16 64 15T94 52Q64 34 34 52Z", trim, 1.8, 2)
    p.form(poly((64, 24), (70, 33), (64, 43), (58, 33)), "purple", 1.4, 1)


def kerchief(p, tone, trim, locks):
    p.form("M92 34Q110 30 114 42 104 46 94 44Z", tone, 1.6, 1.2)
    p.form("M33 50Q28 14 64 13T95 50Q64 28 33 50Z", tone, 1.8, 2.2)
    for x, y in ((48, 26), (64, 21), (80, 26), (55, 33), (73, 33), (41, 37), (87, 37)):
        p.flat(disc(x, y, 2.4), "#fff4dc")


def veil(p, tone, trim, locks):
    p.form("M26 100Q18 10 64 10T102 100L88 108Q96 60 88 46 64 30 40 46 32 60 40 108Z", "white", 1.8, 2.4)
    p.cord("M38 44Q64 28 90 44", tone, 4)


def hood(p, tone, trim, locks):
    p.form("M20 112Q14 8 64 6T108 112L90 104Q100 60 90 46 80 30 64 30 48 30 38 46 28 60 38 104Z", tone, 1.8, 2.6)
    p.line("M38 48Q48 32 64 32T90 48", trim, 2.6)


def feathered(p, tone, trim, locks):
    p.form("M80 26Q100-4 120 6 116 26 90 34Z", "crimson", 1.7, 1.8)
    p.line("M84 28Q100 16 114 9", "#6e1a14", 1.6)
    p.form("M24 42Q44 8 70 12 94 14 98 36L110 38Q104 46 94 46 60 34 32 52 24 50 24 42Z", tone, 1.8, 2.2)


def pelt(p, tone, trim, locks):
    p.form("M30 62 20 36 26 12 42 20Q64 8 86 20L102 12 108 36 98 62 90 46Q64 30 38 46Z", "stone", 1.8, 2.4)
    p.flat(poly((30, 20), (40, 25), (31, 33)), "#e0909a")
    p.flat(poly((98, 20), (88, 25), (97, 33)), "#e0909a")
    for x in 51, 77:
        p.flat(disc(x, 30, 3), INK)
    p.form("M58 34H70L64 42Z", "black", 1.2, 0)


def goggles(p, tone, trim, locks):
    p.cord("M37 38Q64 28 91 38", "leather", 5)
    for x in 52, 76:
        p.form(disc(x, 35, 10), "brass", 1.6, 1.3)
        p.form(disc(x, 35, 6), "sky", 1.3, 1)


def patch(p, tone, trim, locks):
    p.line("M36 46 92 60", INK, 3)
    p.form(disc(76, 60, 9, 8), "black", 1.4, 1)


def cap(p, tone, trim, locks):
    p.form("M33 54Q30 16 64 14T95 54Q64 38 33 54Z", "leather", 1.8, 2.4)
    p.line("M64 15V43M46 22Q42 34 43 47M82 22Q86 34 85 47", TONES["leather"][2], 2)


def steel_cap(p, tone, trim, locks):
    p.form("M33 50Q30 14 64 13T95 50Z", "iron", 1.8, 2.6)
    p.form("M31 45Q64 33 97 45V54Q64 42 31 54Z", trim, 1.6, 1.4)


def kettle(p, tone, trim, locks):
    p.form("M40 42Q40 10 64 10T88 42Z", "steel", 1.8, 2.4)
    p.form("M18 50Q38 34 64 34T110 50Q98 58 64 49 30 58 18 50Z", "steel", 1.8, 1.8)
    p.line("M64 11V33", TONES["steel"][2], 2.2)


def coif(p, tone, trim, locks):
    p.form("M28 100Q22 12 64 11T100 100L86 106Q96 66 87 48 64 34 41 48 32 66 42 106Z", "iron", 1.8, 2.4)
    p.line("".join(f"M{40 + r % 2 * 3} {22 + r * 6}" + "a3 3 0 0 0 6 0" * 8 for r in range(3)), TONES["iron"][2], 1.4)
    p.cord("M41 47Q64 33 87 47", tone, 4)


def royal_helm(p, tone, trim, locks):
    helm(p, tone, "gold", locks)
    p.form("M38 24 32 2 46 12 64-4 82 12 96 2 90 24Q64 14 38 24Z", "gold", 1.7, 1.6)


GEAR = {f.__name__: f for f in (cap, steel_cap, kettle, coif, royal_helm, crown, circlet, wreath, helm, winged,
                                kerchief, veil, hood, feathered, pelt, goggles, patch)}

HEROES = {
    1: dict(hair="blond", cut="side", beard="short", gear="circlet", tone="crimson", eyes="#3f6fa8"),  # Aldric
    2: dict(hair="red", cut="bun", gear="kerchief", clothes="leather", tone="blue", woman=True, eyes="#4a7a3a"),  # Berta
    3: dict(hair="brown", cut="short", beard="moustache", gear="helm", tone="blue", mood=2, skin="warm"),  # Conrad
    4: dict(hair="brown", cut="veil", gear="veil", clothes="robe", tone="teal", woman=True, eyes="#5a4a2a"),  # Edith
    5: dict(hair="brown", cut="mane", beard="stubble", clothes="mail", tone="green", mood=3, scar=True, eyes="#5a6a7a"),  # Godwin
    6: dict(hair="black", cut="long", gear="circlet", clothes="gown", tone="blue", woman=True, eyes="#4a5aa0",
            trim="silver"),  # Isolde
    7: dict(hair="auburn", cut="bald", beard="full", clothes="fur", tone="brown", mood=3, skin="warm"),  # Leofric
    8: dict(hair="straw", cut="braids", gear="wreath", clothes="gown", tone="green", woman=True, eyes="#3f7fb0"),  # Matilda
    9: dict(hair="gray", cut="cropped", beard="goatee", tone="purple", mood=3, old=True, eyes="#4a5a6a"),  # Osric
    10: dict(hair="auburn", cut="tail", clothes="leather", tone="leaf", woman=True, skin="warm", eyes="#3f7a4a"),  # Rowena
    11: dict(hair="blond", cut="mane", beard="long", gear="pelt", clothes="fur", tone="blue", mood=3, eyes="#3f7fb0"),  # Sigurd
    12: dict(hair="black", cut="braids", gear="feathered", clothes="leather", tone="leaf", woman=True, skin="olive",
             eyes="#4a2c16"),  # Theodora
    13: dict(hair="gray", cut="mane", beard="moustache", gear="goggles", clothes="leather", tone="crimson", skin="dark",
             old=True, eyes="#3a2414"),  # Ulric
    14: dict(hair="white", cut="cropped", beard="long", gear="hood", clothes="robe", tone="cream", old=True,
             eyes="#4a7ab0"),  # Wystan
    17: dict(hair="white", cut="wavy", gear="winged", tone="purple", woman=True, eyes="#7a4aa8"),  # Ysabel
}
PLAYERS = {
    10001: dict(hair="brown", cut="short", beard="short", gear="crown", tone="blue", eyes="#4a6a3a"),
    10002: dict(hair="blond", cut="wavy", gear="crown", clothes="gown", tone="crimson", woman=True, eyes="#3f7fb0"),
    10003: dict(hair="black", cut="side", beard="goatee", clothes="mail", tone="crimson", skin="olive", mood=2),
    10004: dict(hair="auburn", cut="braids", gear="circlet", clothes="leather", tone="leaf", woman=True),
    10009: dict(hair="gray", cut="cropped", beard="full", gear="helm", tone="green", old=True, mood=2),
    10005: dict(hair="black", cut="bun", clothes="gown", tone="purple", woman=True, skin="dark", gear="circlet",
                eyes="#3a2414"),
    10008: dict(hair="red", cut="mane", beard="full", clothes="fur", tone="blue", mood=2, gear="patch"),
}
GROUNDS = {10001: "blue", 10002: "rose", 10003: "orange", 10004: "green", 10009: "stone", 10005: "purple",
           10008: "teal"}
ADVISOR = dict(hair="auburn", cut="long", gear="feathered", clothes="gown", tone="teal", woman=True, eyes="#3f7a4a")


def portrait(width, look, ground=None, bust=False):
    """The head with what is seen of the shoulders, or all of it."""
    p = Picture(width, box=128, outline=2.6, shadow=False)
    p.view = (-4, -6, 136, 136) if bust else (9, -3, 110, 110)
    if ground:
        light, middle, dark = TONES[ground]
        p.raw(f'<clipPath id="f"><path d="{box(9, -3, 110, 110, 12)}"/></clipPath><g clip-path="url(#f)">')
        p.form(box(9, -3, 110, 110), (mix(light, "#ffffff", .3), light, middle), 0, 0, False)
        p.flat(disc(64, 54, 46), "#fff", .22)
    face(p, **look)
    if ground:
        p.raw("</g>")
        p.solids = []
    return p


def main():
    for n, look in HEROES.items():
        portrait(256, look).save(f"hero/head_{170000 + n}")
    portrait(256, dict(hair="brown", cut="short", clothes="mail", tone="stone")).save("hero/1")
    for code, look in PLAYERS.items():
        portrait(192, look, GROUNDS[code]).save(f"icon/icon_head_{code}")
        portrait(560, look, bust=True).save(f"avatar/avatar_{code}")
    for code, look in {10006: ADVISOR, 10007: dict(hair="white", cut="cropped", beard="long", clothes="robe",
                                                   tone="blue", gear="feathered", old=True,
                                                   eyes="#4a7ab0")}.items():  # who tell the story
        portrait(560, look, bust=True).save(f"avatar/avatar_{code}")
    portrait(192, ADVISOR, "teal").save("icon/advisor")


if __name__ == "__main__":
    main()
