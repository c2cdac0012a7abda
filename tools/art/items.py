#!/usr/bin/env python3
"""Writes res/goods (the items), res/equipments and res/equipcombin (the lord's armour).

It fails if an item of the tables has no drawing.
"""
import sys

import arms
import signs
import things
from compose import MOTIFS, draw, motifs
from draw import INK, RES, TONES, Picture, box, disc, mix, poly, star
from faces import HEROES, face

# Motifs of this shop

def brush(p):
    with p.at(turn=40):
        p.form(box(28, 22, 8, 42, 4), "wood", 1.5, 1.3)
        p.form(box(26, 14, 12, 11, 2), "silver", 1.4, 1)
        p.form("M26 14Q24 2 32-8 40 2 38 14Z", "crimson", 1.5, 1.4)


def blessed(p, kind):
    """Rays behind what is doubled."""
    p.form(star(32, 32, 33, .74, 14), "gold", 1.4, 1.2)
    p.flat(disc(32, 32, 22), "#fff3c0", .75)
    with p.at(0, 1, .66):
        MOTIFS[kind](p)


def loaded(p, kind):
    with p.at(-4, -12, .72):
        MOTIFS[kind](p)
    things.cart(p)


def plank(p, tone):
    for y in 24, 12, 0:
        x = y / 6
        p.form(poly((4 + x, 22 + y), (40 + x, 6 + y), (58 + x, 13 + y), (22 + x, 30 + y)), tone, 1.4, 1)
        p.form(poly((4 + x, 22 + y), (22 + x, 30 + y), (58 + x, 13 + y), (58 + x, 20 + y), (22 + x, 38 + y),
                    (4 + x, 30 + y)), tone, 1.4, 0)
        p.line(f"M{22 + x} {30 + y}V{38 + y}", INK, 1.2)
    p.line("M12 23 43 10M19 26 49 13M30 31 54 20M32 42 56 31M36 54 58 44", TONES[tone][2], 1.2)


def cloth(p, tone, pattern=""):
    p.form("M8 18H46Q56 18 56 28V52Q56 58 48 58H14Q4 58 4 48V26Q4 18 8 18Z", tone, 1.6, 2.2)
    p.form("M8 18Q16 18 16 27T8 36 2 27 8 18Z", tone, 1.4, 1)
    p.line("M8 23Q12 23 11.5 28T7 31", TONES[tone][2], 1.6)
    if pattern == "felt":
        p.line("M22 26 27 29M34 24 39 27M46 27 50 30M24 38 29 41M38 36 43 39M20 49 25 52M34 47 39 50M46 46 50 49",
               TONES[tone][2], 1.6)
    else:
        p.line("M22 20V57M30 20V57M38 20V57M46 20V57M18 28H55M15 38H55M8 48H55", TONES[tone][2], 1)
    p.form(box(27, 17, 8, 42, 1), "crimson", 1.3, .9)


def hide(p, tone, spots=""):
    p.form("M24 3Q32 8 40 3L44 12 58 8 60 18 50 25 52 40 60 48 54 58 42 52 36 61H28L22 52 10 58 4 48 12 40 14 25 4 "
        "18 6 8 20 12Z", tone, 1.6, 2.4)
    if spots == "cow":
        for x, y, a, b in ((24, 22, 6, 5), (41, 30, 6, 8), (27, 44, 7, 4)):
            p.flat(disc(x, y, a, b), "#4a3424")
    elif spots == "curls":
        p.line("".join(f"M{x} {y}q3-5 6 0" for x, y in ((20, 20), (31, 17), (40, 22), (18, 30), (28, 28), (38, 32),
                                                        (22, 40), (33, 40), (25, 50), (36, 49))), TONES[tone][2], 1.8)
    else:
        p.line("M32 12V52M24 20Q27 32 24 44M40 20Q37 32 40 44", TONES[tone][2], 1.3)


def ram_horn(p):
    p.form("M10 54Q2 26 18 12 34 0 50 10 64 22 58 40 50 54 36 48 26 42 30 30 36 22 44 28 46 34 41 36 46 36 46 28 44 "
        "18 34 18 22 20 22 34 22 48 24 58Z", "hide", 1.6, 2.2)
    p.line("M10 34 22 35M14 20 25 25M26 9 31 19M42 8 41 20M55 18 46 27M58 34 46 35M48 48 42 38", TONES["hide"][2], 1.8)


def rings(p):
    for y in 14, 32, 50:
        for x in (14, 32, 50) if y != 32 else (23, 41):
            p.line(disc(x, y, 10), INK, 7)
            p.line(disc(x, y, 10), TONES["steel"][1], 4)
            p.line(f"M{x - 8} {y - 6}Q{x - 3} {y - 11} {x + 3} {y - 9.5}", "#fff", 1.6)
    p.solids.append(("4", "", f'<path d="{disc(32, 32, 26)}" fill="none" stroke="none"/>'))


def rainbow(p):
    things.stone(p, "white")
    for i, tone in enumerate(("red", "orange", "gold", "green", "blue", "purple")):
        p.line(f"M{11 + i * 1.5} {50 - i * 3.4}Q{30} {20 - i * 1.5 + 12} {54 - i * 2} {44 - i * 5}", tone, 4)


def ore(p, tone, vein):
    p.form("M6 38 14 16 34 6 52 14 60 34 52 54 30 60 12 54Z", tone, 1.6, 2.6)
    p.form("M20 24 34 16 40 26 32 36 22 34Z", vein, 1.3, 1.2)
    p.form("M40 38 52 34 50 46 40 50Z", vein, 1.3, 1)
    p.form("M18 42 28 44 24 54 16 50Z", vein, 1.3, 1)
    p.glint(star(33, 21, 7, .22, 4), .95)


def dust(p):
    p.form("M2 56Q14 44 22 34 32 20 42 34 52 46 62 56 50 62 32 62 14 62 2 56Z", "purple", 1.6, 2.2)
    for x, y, r in ((22, 46, 3), (34, 34, 3.6), (44, 48, 3), (30, 54, 2.6), (12, 55, 2)):
        p.flat(star(x, y, r * 1.7, .3, 4), "#fff")
    for x, y, r in ((16, 24, 7), (48, 20, 8), (32, 9, 6)):
        p.form(star(x, y, r, .32, 4), "gold", 1.2, 0)


def soul(p, kind, tone="purple"):
    things.stone(p, tone)
    p.flat(disc(32, 33, 19), mix(TONES[tone][2], "#000000", .2), .55)
    with p.at(0, 1, .55):
        MOTIFS[kind](p)


def socket(p, tone, kind):
    """A crystal for a kind of troops."""
    things.crystal(p, tone)
    with p.at(14, 15, .56):
        MOTIFS[kind](p)


def peace(p):
    with p.at(0, 5, .72):
        arms.castle(p)
    p.raw('<path d="M2 56A31 31 0 1 1 62 56Z" fill="#9fdcff" fill-opacity=".34" stroke="#3a2414" stroke-width="5"/>'
        '<path d="M2 56A31 31 0 1 1 62 56Z" stroke="#bfeaff" stroke-width="2.6"/>')
    p.glint("M9 38Q12 18 28 12 16 22 14 39Z", .85)


def fog(p):
    with p.at(6, -10, .8):
        signs.cloud(p, "silver")
    with p.at(-4, 8, .95):
        signs.cloud(p, "stone")


def scarecrow(p):
    p.cord("M32 20V62M8 32H56", "wood", 4)
    p.form("M16 26H48L44 54 38 48 32 56 26 48 20 54Z", "crimson", 1.5, 1.8)
    p.form(disc(32, 17, 12), "straw", 1.5, 1.6)
    p.form("M16 12 48 12 40 8 36-2H27L24 8Z", "wood", 1.5, 1.4)
    p.flat(disc(28, 18, 1.8), INK)
    p.flat(disc(36, 18, 1.8), INK)
    p.line("M27 23 29 22 31 24 33 22 35 24 37 22", INK, 1.4)
    p.line("M8 32 3 28M8 32 2 33M8 32 4 37M56 32 61 28M56 32 62 33M56 32 60 37", "straw", 2.4)


def mouthpiece(p):
    with p.at(turn=-40):
        p.form("M12 8H52Q50 24 38 30V52H26V30Q14 24 12 8Z", "gold", 1.6, 2)
        p.form(disc(32, 8, 20, 7), "gold", 1.5, 1.2)
        p.flat(disc(32, 8, 13, 4), INK)
        p.form(box(23, 50, 18, 8, 3), "brass", 1.4, 1)


def rim_of_horn(p):
    p.form(disc(32, 32, 29, 24), "gold", 1.6, 2)
    p.form(disc(32, 31, 19, 15), "brass", 1.4, 0)
    p.flat(disc(32, 32, 17, 13), INK)
    for x, y in ((10, 32), (54, 32), (32, 12), (32, 52)):
        p.form(disc(x, y, 3.4), "crimson", 1.2, .8)


def half_seal(p, right=""):
    side = f"M32-4 38 14 28 30 38 46 32 68H{70 if right else -6}V-4Z"
    p.raw(f'<clipPath id="h"><path d="{side}"/></clipPath><g clip-path="url(#h)">')
    seal(p)
    p.raw("</g>")
    p.line("M32 1 38 14 28 30 38 46 33 62", INK, 4)
    p.solids = []


def seal(p):
    things.wax(p, 32, 32, "crimson", 29, None)
    p.form(disc(32, 32, 20), "crimson", 1.3, 1.4)
    with p.at(0, -1, .48):
        signs.crown(p, ("#ffb09a", "#e0604a", "#8a221a"))


def manual(p, tone, metal="gold"):
    things.book(p, tone, metal, None)
    with p.at(3, -5, .5):
        arms.sword(p)


def tale(p, tone, metal="gold"):
    things.book(p, tone, metal, None)
    with p.at(3, -5, .46):
        arms.helmet(p, "steel", "gold", "crimson")


def ticket(p, tone="purple"):
    with p.at(turn=-12):
        p.form("M2 14H62V26Q56 32 62 38V50H2V38Q8 32 2 26Z", tone, 1.6, 1.8)
        p.line("M46 16V48", "#fff4dc", 2)
        with p.at(-9, 0, .52):
            signs.vip(p)


def lantern_frame(p):
    p.line("M32 3V10", INK, 2.4)
    p.cord("M20 14Q8 32 20 50M44 14Q56 32 44 50M32 14V50M12 32H52", "oak", 3)
    p.form(box(17, 9, 30, 6, 2), "wood", 1.3, 1)
    p.form(box(17, 49, 30, 6, 2), "wood", 1.3, 1)


def lantern_paper(p):
    p.form("M14 8 54 4 58 46 18 52Z", "crimson", 1.5, 1.6)
    p.form("M6 16 46 12 50 54 10 60Z", "red", 1.5, 1.8)
    p.line("M14 24 40 21M15 34 41 31M16 44 42 41", "#ffb09a", 2)


def gift_box(p):
    p.form(box(8, 28, 48, 31, 3), "blue", 1.5, 2)
    p.form("M4 28H60L54 16H10Z", "navy", 1.5, 0)
    p.form("M4 28 0 14 12 8 18 18ZM60 28 64 14 52 8 46 18Z", "blue", 1.5, 1.2)


def ribbon(p):
    p.form("M22 30 10 60 20 56 26 62 34 32ZM42 30 54 60 44 56 38 62 30 32Z", "rose", 1.5, 1.4)
    things.bow(p, "rose", 10)


def heroic(p, n, tone):
    """A splinter of a hero's portrait."""
    shape = "M8 10 30 0 56 8 64 34 50 60 24 64 2 44Z"
    p.form(shape, "gold", 1.6, 1.4)
    with p.at(scale=.88, silhouette=False):
        p.form(shape, tone, 1.4, 0)
        p.raw(f'<clipPath id="h"><path d="{shape}"/></clipPath><g clip-path="url(#h)"><g transform="translate(-2 '
            f'3)scale(.54)">')
        p.scale = .74  # a small face needs fewer touches
        face(p, **HEROES[n])
        p.raw("</g></g>")
        p.line(shape, INK, 1.6)
    p.glint("M10 13 28 5 20 18 11 26Z", .4)


def blueprint(p):
    p.form("M8 10 44 4 58 12 56 30 62 44 50 58 30 54 14 60 4 44 10 28Z", "blue", 1.6, 2)
    p.line("M18 22 42 16M20 32H46M20 42 40 44", "#d8ecff", 2)
    with p.at(8, 8, .42):
        arms.sword(p)


def kit(p):
    things.crate(p, "oak", "steel")
    with p.at(0, 0, .62):
        MOTIFS["smithy"](p)


def dog_tag(p, tone="gold"):
    """Points of honour in war."""
    p.form("M32 2 58 12V34Q56 52 32 62 8 52 6 34V12Z", tone, 1.6, 1.8)
    p.form("M32 9 51 17V34Q49 47 32 54 15 47 13 34V17Z", "crimson", 1.4, 1.6)
    with p.at(0, -1, .52):
        arms.swords(p)


def token(p, tone="bronze"):
    things.coin(p, 32, 32, 29, tone, None)
    with p.at(0, 0, .55):
        things.mug(p)


motifs(globals())

BOOKS = ["brown", "green", "blue", "purple", "crimson"]
GOODS = {
    "001": "scroll+compass", "002": "scroll+castle", "003": "scroll+swords", "004": "letter+footsteps",
    "005": "box_gift:green", "006": "horn", "007": "torn", "008": "scroll+drum", "009": "banner:crimson+swords",
    "010": "potion:purple", "011": "mouthpiece", "015": "book:purple,gold+crown", "021": "scroll+quill", "026": "brush",
    "027": "blessed:logs", "028": "blessed:wheat", "029": "blessed:ingots",
    "030": "blessed:nuggets", "031": "coin+fountain", "033": "horn+flag", "071": "chest:leather,brass",
    "072": "chest:crimson,gold,blue", "100": "scroll+hammer", "200": "hourglass", "204": "hourglass+hammer",
    "206": "hourglass+open_book", "208": "hourglass+barracks", "210": "hourglass+trap", "216": "hourglass+heal",
    "218": "hourglass+anvil", "220": "sack:hide+wheat", "221": "horse:oak,brown", "300": "loaded:logs",
    "310": "loaded:nuggets", "320": "loaded:ingots", "330": "loaded:wheat", "350": "vip", "360": "purse",
    "370": "ticket", "380": "bread+cheese", "381": "chicken", "382": "feast", "409": "peace", "414": "drum",
    "416": "shield:oak,steel", "418": "pot", "422": "open_book+experience", "424": "fog", "426": "scarecrow",
    "427": "wheel", "450": "baton:crimson", "451": "baton:purple", "505": "experience", "510": "sack:brown,hide+sword",
    "560": "chest:oak,iron", "561": "chest:wood,bronze", "562": "chest:blue,silver", "563": "chest:crimson,gold",
    "565": "chest:purple,gold,red", "570": "top_hat", "590": "chest:green,brass", "610": "ticket:crimson",
    "627": "stone:teal,M32 18V46M22 24 32 34 42 24", "628": "ball", "653": "treasure", "701": "box_gift:crimson,gold",
    "703": "snowball", "737": "dog_tag", "746": "token:silver", "747": "token:gold",
    "800": "feast+crown", "802": "purse:green+clover", "803": "half_seal",
    "804": "half_seal:right", "805": "seal", "806": "basket", "813": "rose", "819": "lantern:orange",
    "821": "box_gift:blue,silver",
    "822": "box_gift:purple", "823": "box_gift:crimson+crown", "845": "ribbon", "846": "gift_box",
    "847": "box_gift:blue,rose", "852": "chest:navy,gold+crown", "859": "pumpkin", "866": "castle_skin+moon",
    "867": "castle_skin+snowflake", "964": "lantern_frame",
    "965": "lantern_paper", "966": "lantern", "667": "plank:pine", "668": "plank:ebony", "669": "plank:ash",
    "670": "cloth:green,felt", "671": "hide:leather", "672": "cloth:cream", "673": "ram_horn", "674": "hide:white,cow",
    "675": "hide:cream,curls", "676": "ingots:iron", "677": "ingots:bronze", "678": "ingots:brass",
    "727": "rods", "1040": "soul:sword", "1046": "soul:helmet", "1052": "soul:armour", "1058": "soul:shield",
    "1064": "soul:boots", "1070": "soul:leggings", "1150": "shard:sky+snowflake", "1166": "plank:maple",
    "1172": "rings", "1178": "rainbow", "1184": "ore:stone,orange", "1190": "ore:purple,sky", "1196": "ore:dark,sky",
    "1202": "gem:navy", "1229": "chest:purple,silver,blue", "1234": "crate:oak,steel", "1246": "banner:black+skull",
    "1256": "scroll+flag", "1268": "treasure:blue", "1312": "reliquary", "1320": "box_gift:leaf",
    "1408": "dust", "1474": "kit", "1510": "blueprint", "1556": "key:gold,blue", "2010": "rim_of_horn"}
GOODS |= {f"0{61 + i}": f"tale:{tone}" for i, tone in enumerate(BOOKS)} | {f"{1402 + i}": f"manual:{tone}" for i,
        tone in enumerate(BOOKS)}
for troop, first in {"sword": 1087, "horse": 1108, "bow_arms": 1129, "catapult": 1151}.items():  # defence, life, attack
    for i, tone in enumerate(("blue", "green", "red")):
        GOODS[str(first + 7 * i - (1 if first == 1151 and i == 9 else 0))] = f"socket:{tone},{troop}"
for i, tone in enumerate(("blue", "green", "red", "purple")):
    GOODS[str(1419 + 6 * i)] = f"socket:{tone},crown"
# Colour and number of the heroes whose shards are item1278 and on
SHARDS = [("orange", 1), ("green", 2), ("purple", 3), ("blue", 4), ("blue", 5), ("blue", 6), ("blue", 7), ("green", 8),
          ("orange", 9), ("purple", 10), ("purple", 11), ("green", 12), ("purple", 13),
          ("orange", 14), ("orange", 17)]


def goods():
    for code, text in GOODS.items():
        if code == "627":
            p = Picture(96)
            things.stone(p, "teal", "M32 18V46M22 24 32 34 42 24")
            p.save("goods/item627")
        elif code == "703":
            p = Picture(96)
            for x, y in (20, 42), (44, 42), (32, 22):
                p.form(disc(x, y, 17), "white"), p.glint(disc(x - 6, y - 6, 4))
            p.save("goods/item703")
        else:
            draw(f"goods/item{code}", text, 96)
    for i, (tone, n) in enumerate(SHARDS):
        p = Picture(96)
        heroic(p, n, tone)
        p.save(f"goods/item{1278 + i}")
    for color, tone in enumerate(("green", "blue", "purple", "orange"), 2):
        draw(f"goods/item{1270 + color}" if color > 2 else "goods/item751", f"shard:{tone}+plus", 96)


# Equipment: what a plain piece of level 5, 10, ... 40 looks like

PLAIN = {
    "weapon": [lambda p, look=look: arms.sword(p, **look) for look in (
        dict(shape="short", hilt="bronze"), dict(hilt="iron"), dict(shape="curved", hilt="bronze"),
        dict(shape="broad", hilt="steel"), dict(hilt="brass", grip="crimson"),
        dict(shape="broad", hilt="gold", grip="blue"), dict(shape="great", hilt="brass", grip="crimson"),
        dict(shape="great", blade="silver", hilt="gold", gem="red", grip="purple"))],
    "helmet": [lambda p, look=look: arms.helmet(p, **look) for look in (
        dict(tone="hide", trim="leather", shape="cap"), dict(tone="iron", trim="bronze", shape="cap"),
        dict(tone="steel", shape="kettle"), dict(tone="steel", trim="bronze", shape="nasal"),
        dict(tone="steel", trim="brass", shape="barrel"), dict(tone="iron", trim="gold", shape="barrel", plume="blue"),
        dict(tone="steel", plume="crimson"), dict(tone="silver", shape="crown", plume="purple"))],
    "armor": [lambda p, look=look: arms.armour(p, **look) for look in (
        dict(tone="cream", look="cloth"), dict(tone="leather", trim="bronze", look="leather"),
        dict(tone="iron", look="mail"), dict(tone="steel", look="mail"), dict(tone="bronze", look="scale"),
        dict(tone="crimson", trim="brass", look="scale"), dict(tone="steel"), dict(tone="silver", look="royal"))],
    "shield": [lambda p, look=look: arms.shield(p, **look) for look in (
        dict(tone="leather", rim="iron", shape="buckler"), dict(tone="oak", rim="iron", shape="round"),
        dict(tone="wood", rim="bronze", shape="targe"), dict(tone="green", rim="steel", shape="kite"),
        dict(tone="blue", rim="steel", mark=arms.cross_mark()), dict(tone="crimson", rim="brass",
                                                                     mark=arms.star_mark()),
                                                                     dict(tone="navy", rim="steel", shape="tower",
                                                                             mark=arms.cross_mark("gold")),
        dict(tone="purple", rim="gold", shape="targe", mark=arms.star_mark("gold", 17)))],
    "boots": [lambda p, look=look: arms.boots(p, **look) for look in (
        dict(tone="hide", look="shoe"), dict(tone="leather", trim="brown"), dict(tone="brown", trim="oak"),
        dict(tone="leather", trim="steel"), dict(tone="iron", trim="leather", look="mail"),
        dict(tone="iron", look="plate"), dict(tone="steel", look="plate"), dict(tone="silver", look="royal"))],
    "pants": [lambda p, look=look: arms.leggings(p, **look) for look in (
        dict(tone="green", trim="bronze"), dict(tone="cream", trim="bronze", look="padded"),
        dict(tone="leather", trim="iron"), dict(tone="brown", trim="brass", look="studded"),
        dict(tone="iron", trim="brass", look="mail"),
        dict(tone="bronze", trim="steel", look="scale"), dict(tone="steel", trim="brass", look="plate"),
        dict(tone="silver", look="royal"))]}

# The sets of level 10, 15, ... 40: metal, trim, cloth, and their sign
SETS = {10: ("brass", "crimson", "crimson", "crown"), 15: ("steel", "blue", "blue", "swords"),
        20: ("white", "sky", "sky", "eye"), 25: ("bronze", "leaf", "green", "ruin"),
        30: ("silver", "gold", "rose", "heart"),
        35: ("black", "purple", "purple", "skull"), 40: ("gold", "red", "red", "trophy")}


def piece(p, slot, metal, trim, cloth, sign=None):
    mark = None
    if sign:
        def mark(p):
            with p.at(0, -1, .5):
                MOTIFS[sign](p)
    (lambda: arms.sword(p, metal, trim, cloth, cloth, "flame"), lambda: arms.helmet(p, metal, trim, cloth),
     lambda: arms.armour(p, metal, trim, "royal"),
     lambda: arms.shield(p, cloth, metal, mark or arms.star_mark(trim), "targe"),
     lambda: arms.boots(p, metal, trim, "royal"), lambda: arms.leggings(p, metal, trim, "royal"))[slot]()


def equipment():
    for kind, looks in PLAIN.items():
        for i, look in enumerate(looks):
            p = Picture(96)
            look(p)
            p.save(f"equipments/{kind}_1_{i + 1}")
    for slot, kind in enumerate(PLAIN):
        p = Picture(96)
        piece(p, slot, "gold", "teal", "teal", "dragon")
        p.save(f"equipments/{kind}_2_8")
        for level, look in SETS.items():
            p = Picture(96)
            piece(p, slot, *look)
            p.save(f"equipcombin/set_{level}_{slot + 1}")


def missing():
    head, *rows = (line.split("\t") for line in (RES / "config/tempGoods.tsv").read_text().splitlines())
    icons = {row[head.index("icon")] for row in rows}
    return sorted(icon for icon in icons if not (RES / f"goods/{icon}.svg").exists())


def main():
    goods()
    equipment()
    if missing():
        sys.exit("no drawing for " + ", ".join(missing()))


if __name__ == "__main__":
    main()
