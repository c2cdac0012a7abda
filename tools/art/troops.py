#!/usr/bin/env python3
"""Writes the soldiers, engines and traps that a lord trains: res/army as they stand, res/icon/army_* as their signs.

The arms tell the kind; headgear, cloth and what protects them tell the rank. Whole figures are those of heroes.py.
army/yard is where they drill, seen up to the sky on high windows.
"""
import arms
import things
from compose import MOTIFS, gray
from draw import INK, TONES, Picture, box, disc
from faces import face
from heroes import Stance, figure, great_spear, hold, leather, limb, long_lance, longbow, mail, plate, quiver
from scenes import MOODS, landscape

CLOTHS = ["ash", "ash", "green", "green", "blue", "blue", "purple", "purple", "crimson", "crimson"]  # by rank
TROOPS = {  # what the two kinds of a hall carry and wear, by rank
    423: (("sword", "spear"), "cap steel_cap kettle kettle coif coif helm helm helm royal_helm"),
    424: (("lance", "bow_arms"), "cap hood steel_cap feathered coif coif helm steel_cap helm royal_helm"),
    425: (("bow_arms", "crossbow"), "hood cap feathered kettle hood coif feathered steel_cap feathered royal_helm"),
    426: (("ballista", "catapult"), "cap cap hood steel_cap kettle goggles coif steel_cap helm royal_helm")}
BLADES = ["short", "short", "straight", "", "broad", "", "great", "", "great", ""]
LOOKS = [dict(hair="brown", beard="stubble"), dict(hair="blond"), dict(hair="auburn", beard="short"),
         dict(hair="black", skin="olive", beard="goatee"), dict(hair="brown", skin="warm", beard="moustache"),
         dict(hair="black", skin="dark"), dict(hair="red", beard="full"), dict(hair="blond", beard="moustache"),
         dict(hair="black", skin="olive", beard="short"), dict(hair="gray", beard="full", old=True)]
HORSES = ["wood", "oak", "brown", "leather", "stone", "maple", "ebony", "silver", "white", "white"]


def look_of(hall, n):
    look = LOOKS[(n + hall) % 10] | dict(gear=TROOPS[hall][1].split()[n], tone=CLOTHS[n], mood=2, cut="cropped")
    if hall == 425 and n in (2, 4, 8) or hall == 424 and n == 3:
        look |= dict(woman=True, beard=None, cut="braids" if n != 4 else "long", mood=0)
    return look


def wear_of(hall, n):
    return leather if n < 3 or hall in (425, 426) and n < 8 else mail if n < 7 else plate


def horse_of(n):
    return HORSES[n], "brown" if n < 8 else "stone"


def sword_of(n):
    return "steel" if n < 8 else "silver", "gold" if n > 5 else "bronze", "leather", None, BLADES[n]


# Whole, as they stand

def bearing(n):
    """A shield before the left arm, the better the higher the rank."""
    if n < 2:
        return ()
    shape = "buckler round round heater heater kite kite tower tower".split()[n - 2]

    def draw(p, hand):
        with p.at(hand[0] - 32, hand[1] - 30, 1.05 if shape != "tower" else 1.2):
            arms.shield(p, CLOTHS[n], "steel" if n < 6 else "gold", shape=shape)
    return draw,


def foot(n):
    spear = (112, 138), (124, 122), great_spear
    sword = (116, 136), (114, 114), hold(arms.sword, *sword_of(n), lean=32, size=1.4) if BLADES[n] else None
    return Stance(((14, 138), (22, 160), *bearing(n)), spear if n % 2 else sword, wear_of(423, n),
                  cape=CLOTHS[n] if n > 7 else None)


def horse(p, n):
    """Stands below its rider, whose leg is on this side."""
    (coat, hair), cloth = horse_of(n), CLOTHS[n]
    p.flat(disc(62, 322, 132, 14), INK, .3)
    p.form("M-36 186Q-78 180 -76 232 -74 262 -88 272 -58 276 -52 246 -50 214 -30 206Z", hair, 1.8, 2)
    for d in "M8 232 16 284 12 320H36L38 284 46 236Z", "M136 230Q178 226 184 250L176 290H154L158 262 128 256Z":
        p.form(d, tuple(TONES[coat][i] for i in (1, 2, 2)), 1.8, 1.6)
    p.form("M-44 214Q-50 172 -8 168 40 178 96 170 130 160 146 118 156 86 176 76L180 52 194 72Q214 82 230 112 242 132 "
           "232 142 218 152 204 142 192 134 182 138 174 162 172 190 168 236 150 246L142 286 144 324H116L116 286 106 "
           "252Q60 260 14 250L-2 286 0 324H-28L-26 286Q-44 252 -44 214Z", coat, 2, 3)
    p.form("M116 314H145V326H113ZM-28 314H1V326H-31Z", "dark", 1.6, 1)
    p.form("M196 80Q160 66 142 112 128 152 98 170L116 176 122 160 136 158 136 142 150 138 148 120 162 114 162 100 178 "
           "98Z", hair, 1.8, 1.8)
    p.flat(disc(199, 102, 4.4, 5), "#1c120c")
    p.flat(disc(200.5, 100, 1.5), "#fff")
    p.flat(disc(227, 126, 3, 3.6), "#3a2414")
    p.line("M216 142Q224 140 228 135", width=2)
    p.cord("M184 80Q186 118 206 140M206 140 222 104", "crimson" if cloth != "crimson" else "blue", 4)
    p.form("M8 168Q56 180 102 168L110 236Q58 250 2 236Z", cloth, 1.8, 2.2)
    p.line("M5 228Q58 242 108 228", "gold", 4)


def ride(n):
    """On horseback: the horse hides the far leg."""
    wear = wear_of(424, n)

    def mount(p):
        horse(p, n)
        cuisse, boot = ("iron", "steel") if wear == plate else ("brown", "leather")
        p.form(limb(((66, 170), (104, 196), (88, 236)), 14, 10), cuisse, 1.8, 2)
        p.form("M78 218H100V244Q116 246 116 258H76Z", boot, 1.8, 1.8)
        p.cord("M106 160Q160 170 208 140", "leather", 3)

    def lance(p, hand):
        with p.at(turn=12, about=hand):
            long_lance(p, hand)
    if n % 2:
        return Stance(((14, 138), (0, 124), longbow), ((108, 140), (110, 158)), wear, back=quiver, mount=mount)
    return Stance(((14, 138), (40, 156)), ((114, 142), (122, 126), lance), wear, mount=mount)


def shoot(n):
    wear = wear_of(425, n)
    if n % 2:
        return Stance(((16, 136), (36, 154)), ((114, 142), (122, 136), hold(arms.crossbow, lean=40, size=1.4, grip=10)),
                      wear)
    return Stance(((16, 132), (2, 120), longbow), ((112, 134), (92, 154)), wear, broad=33, waist=22, behind="right",
                  back=quiver)


def serve(n):
    """Beside the engine, which is greater with every rank."""
    def mount(p):
        size = 2.7 + n * .07
        p.flat(disc(78 + 30 * size, 262, 32 * size, 8), INK, .3)
        with p.at(46, 201, size, about=(0, 61)):
            engine(p, n)
    return Stance(((16, 136), (36, 154)), ((112, 136), (116, 150)), wear_of(426, n), mount=mount)


STANCES = {423: foot, 424: ride, 425: shoot, 426: serve}
# Left, top, size: the corner above on the left is free for the level.
VIEWS = {423: (-82, -34, 292), 424: (-102, -40, 372), 425: (-82, -34, 292), 426: (-44, -80, 350)}


def whole(hall, n):
    p = figure(look_of(hall, n), STANCES[hall](n), shadow=hall != 424)
    left, top, size = VIEWS[hall]
    p.width = p.height = 264
    p.view = left, top, size, size
    return p


# As signs

def bust(hall, n):
    """Head and shoulders before the arms, or before the horse."""
    p = Picture(96, box=128, outline=2.8)
    p.view = -17, -17, 150, 150
    weapon = TROOPS[hall][0][n % 2]
    with p.at(54, 23, 1.54 if hall != 424 else 1.4):
        if weapon == "sword":
            arms.sword(p, *sword_of(n))
        else:
            MOTIFS[weapon](p)
    if hall == 424:
        with p.at(52, 49, 1.42, flip=True):
            arms.horse(p, *horse_of(n))
    with p.at(-20, 10, .86 if hall != 424 else .78, about=(64, 64)):
        p.scale = .74
        face(p, **look_of(hall, n), clothes=wear_of(hall, n).__name__)
    return p


def engine(p, n):
    (arms.ballista if n % 2 == 0 else arms.catapult)(p)


def engine_sign(p, n):
    """Greater with every rank."""
    with p.at(0, 2, .74 + n * .026):
        engine(p, n)
    if n > 3:
        with p.at(-17, 17, .34):
            arms.shield(p, CLOTHS[n] if n < 9 else "gold", "gold")


def pit(p, n):
    """Pits, logs and stones of the wall, each in five strengths."""
    kind, level = n % 3, n // 3
    (arms.trap, lambda p: things.logs(p, ("wood", "wood", "brown", "ebony", "crimson")[level]),
     (lambda p: things.nuggets(p, "stone"), arms.oil, arms.spikes, lambda p: things.barrel(p, "crimson"),
      arms.ballista)[level])[kind](p)
    if level and kind < 2:
        with p.at(17, -16, .42):
            (arms.spikes, arms.spikes, things.hammer, arms.flame)[level - 1](p)


def sign(hall, n):
    if hall in (423, 424, 425):
        return bust(hall, n)
    p = Picture(96)
    (engine_sign if hall == 426 else pit)(p, n)
    return p


def yard():
    things = [("castle", .72, .67, .17), ("tent", .82, .96, .17)]
    p = landscape(640, 600, "day", things, castle=False, trees=False)
    p.parts.insert(0, f'<path d="{box(0, -320, 640, 321)}" fill="{MOODS["day"][0]}" stroke="none"/>')
    p.height, p.view = 920, (0, -320, 640, 920)
    p.save("army/yard")


def main():
    yard()
    for hall in 423, 424, 425, 426, 416:
        for n in range(15 if hall == 416 else 10):
            code = f"{hall}000{n + 1:02d}"
            if hall != 416:  # traps have no large picture
                whole(hall, n).save(f"army/{code}")
            sign(hall, n).save(f"icon/army_{code}_icon1")
            gray(f"icon/army_{code}_icon1", f"icon/army_{code}_icon1_hui")


if __name__ == "__main__":
    main()
