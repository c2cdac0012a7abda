"""Puts pictures together from a few words.

"round blue / swords + upward" is the motif `swords` on a round blue plate with a small `upward` at its corner;
"gem:red" gives a motif its tone. Motifs are the functions of things.py, arms.py, signs.py and of this file.
"""
import re

import arms
import signs
import things
from draw import RES, Picture, box, disc, poly, save, star

MOTIFS = {name: f for room in (things, arms, signs) for name, f in vars(room).items() if callable(f)}


def motifs(names):
    """Tells of the motifs of a room, given its globals()."""
    MOTIFS.update({name: f for name, f in names.items() if callable(f) and f.__module__ == names["__name__"]})


def experience(p):
    p.form(star(32, 33, 31, .52), "blue", 1.6, 2)
    p.form(star(32, 33, 16, .5), "gold", 1.3, 1)


def power(p):
    arms.swords(p)
    with p.at(0, 4, .58):
        arms.shield(p, "crimson", "gold")


def honour(p):
    signs.medal(p, "gold", "crimson")


def league(p):
    """The points that an alliance earns."""
    things.coin(p, 32, 32, 29, "silver", None)
    with p.at(0, 1, .62):
        arms.shield(p, "blue", "gold")


def barracks(p):
    arms.shield(p, "crimson", "steel")
    with p.at(0, 0, .86):
        arms.sword(p)


def archery(p):
    signs.target(p)
    with p.at(4, -2, .8):
        arms.arrow(p)


def smithy(p):
    with p.at(0, 9, .9):
        things.anvil(p)
    with p.at(3, -12, .62):
        things.hammer(p)


def college(p):
    things.open_book(p)
    with p.at(12, -6, .7):
        things.quill(p)


def sawmill(p):
    with p.at(0, 8, .95):
        things.logs(p)
    with p.at(4, -14, .72):
        things.saw(p)


def statue(p):
    p.form("M12 48H52L56 61H8Z", "stone", 1.6, 1.6)
    with p.at(0, -8, .86):
        arms.horse(p, "bronze", "brass")


def builder(p, tone="blue"):
    arms.person(p, tone)
    p.form("M12 17Q14 0 32 0T52 17L56 20Q32 12 8 20Z", "gold", 1.5, 1.3)


def one_log(p):
    things.log(p, 14, 40, "wood", 36, 12)


def gift(p):
    things.box_gift(p)


def bag(p):
    p.cord("M20 20Q20 6 32 6T44 20", "leather", 5)
    p.form("M10 20H54Q62 40 56 58 32 64 8 58 2 40 10 20Z", "leather", 1.6, 2.2)
    p.form("M9 20H55Q56 38 32 40 8 38 9 20Z", "wood", 1.5, 1.8)
    p.form(box(26, 32, 12, 14, 3), "gold", 1.4, 1.1)


def sound(p):
    p.form("M4 22H18L36 6V58L18 42H4Z", "steel", 1.6, 1.8)
    p.cord("M44 22Q50 32 44 42M52 13Q62 32 52 51", "gold", 3.4)


def world(p):
    p.form(disc(32, 32, 29), "sky", 1.6, 2.4)
    p.form("M12 18Q20 6 34 6 36 14 28 18 32 26 22 30 20 40 12 38 6 32 12 18Z", "leaf", 1.2, 1)
    p.form("M38 28Q48 24 56 28 60 36 52 46 46 56 40 50 42 42 38 28Z", "leaf", 1.2, 1)


motifs(globals())

def ground(p, shape, tone):
    if shape == "round":
        p.form(disc(32, 32, 31), "gold", 1.6, 1.6)
        p.form(disc(32, 32, 26.5), tone, 1.5, 2)
    elif shape == "tile":
        p.form(box(1, 1, 62, 62, 12), "gold", 1.6, 1.6)
        p.form(box(5, 5, 54, 54, 9), tone, 1.5, 2)
    elif shape == "hex":
        p.form(poly((32, 0), (60, 16), (60, 48), (32, 64), (4, 48), (4, 16)), "gold", 1.6, 1.6)
        p.form(poly((32, 5.5), (55.3, 18.8), (55.3, 45.2), (32, 58.5), (8.7, 45.2), (8.7, 18.8)), tone, 1.5, 2)
    elif shape == "diamond":
        p.form("M32-1 65 32 32 65-1 32Z", "gold", 1.6, 1.6)
        p.form("M32 6 58 32 32 58 6 32Z", tone, 1.5, 2)


def motif(p, text):
    name, _, words = text.strip().partition(":")
    MOTIFS[name](p, *[None if w == "-" else w for w in words.split(",") if w])


def picture(text, width=64, height=None):
    plate, slash, rest = text.rpartition("/")
    main, *badges = rest.split("+")
    p = Picture(width, height, outline=2 if width > 56 else 2.3)
    if slash:
        shape, tone = plate.split()
        ground(p, shape, tone)
        p.outline = 1.2
        with p.at(scale={"hex": .64, "diamond": .54}.get(shape, .7), silhouette=False):
            motif(p, main)
    else:
        motif(p, main)
    if badges:
        with p.at(16, 16, .52):
            motif(p, badges[0])
    return p


def draw(name, text, width=64, height=None):
    picture(text, width, height).save(name)


def gray(name, to):
    """The same drawing without colour, a little lighter."""
    def pale(match):
        r, g, b = (int(match[1][i:i + 2], 16) for i in (0, 2, 4))
        level = round(r * .3 + g * .59 + b * .11)
        return "#" + f"{round(level * .85 + 28):02x}" * 3
    save(to, re.sub(r"#([0-9a-f]{6})\b", pale, (RES / f"{name}.svg").read_text()))
