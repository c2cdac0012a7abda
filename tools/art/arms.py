"""Weapons, armour, beasts, buildings and people that icons show. Each fills a square of 64."""
import math

from draw import INK, TONES, box, disc, poly, star


# Weapons

def sword(p, blade="steel", hilt="gold", grip="leather", gem=None, shape="straight"):
    with p.at(turn=45):
        blades = {
            "short": ("M26 42V20L32 8 38 20V42Z", "M32 12V41"),
            "straight": ("M27 44V8L32-4 37 8V44Z", "M32 2V43"),
            "broad": ("M24 44 23 10 32-4 41 10 40 44Z", "M32 4V43"),
            "curved": ("M27 44Q24 22 22 6L26-3Q42 10 38 44Z", "M31 8Q35 24 33 42"),
            "flame": ("M27 44Q22 36 27 30 22 22 27 16 25 6 32-5 39 6 37 16 42 22 37 30 42 36 37 44Z", "M32 4V43"),
            "great": ("M25 45V37L17 32 26 30 27 6 32-6 37 6 38 30 47 32 39 37V45Z", "M32 2V44"),
        }
        d, ridge = blades[shape]
        p.form(d, blade, 1.5, 1.6)
        p.line(ridge, TONES[blade][2], 1.6)
        p.form(box(28.5, 48, 7, 13, 2), grip, 1.4, 1)
        p.line("M29 52 35 54M29 56.5 35 58.5", TONES[grip][2], 1.2)
        p.form("M15 42Q32 47 49 42L51 48Q32 53 13 48Z", hilt, 1.5, 1.3)
        p.form(disc(32, 64, 5), hilt, 1.4, 1.1)
        if gem:
            p.form(disc(32, 47, 4), gem, 1.2, 1)


def swords(p, blade="steel", hilt="gold"):
    with p.at():
        sword(p, blade, hilt)
    with p.at(flip=True):
        sword(p, blade, hilt)


def spear(p, tone="steel", flag=None):
    with p.at(turn=45):
        p.form(box(29.5, 10, 5, 62, 2), "wood", 1.4, 1)
        p.form("M32-8 41 10 32 20 23 10Z", tone, 1.5, 1.6)
        p.line("M32-4V18", TONES[tone][2], 1.4)
        if flag:
            p.form("M35 20 58 26 35 38Z", flag, 1.4, 1.3)
        else:
            p.form(box(27, 18, 10, 5, 2), "crimson", 1.2, .8)


def lance(p):
    with p.at(turn=45):
        p.form("M30-6H34L39 44H25Z", "cream", 1.5, 1.4)
        p.line("M27.5 20 37 14M26.5 32 38 25M26 42 38.5 36", "crimson", 3.4)
        p.form("M18 44Q32 36 46 44L38 51H26Z", "steel", 1.5, 1.3)
        p.form(box(29, 50, 6, 20, 2), "wood", 1.4, 1)


def bow_arms(p, wood="wood"):
    p.line("M14 8 56 50", "#f2ead8", 1.8)
    p.cord("M14 8Q18 4 24 8 50 14 56 40 60 46 56 50", wood, 5)
    p.cord("M40 16 48 24", "crimson", 6)
    arrow(p, True)


def arrow(p, up=True):
    p.cord("M10 54 50 14" if up else "M12 52 52 12", "oak", 3)
    p.form("M60 4 55 21 43 9Z", "steel", 1.4, 1.2)
    p.form("M4 50 12 42 20 44 10 54ZM14 60 22 52 20 44 10 54Z", "crimson", 1.3, .9)


def crossbow(p):
    with p.at(turn=45):
        p.line("M2 26 32 46 62 26", "#f2ead8", 1.8)
        p.cord("M2 26Q14 8 32 8 50 8 62 26", "steel", 5)
        p.form("M28 4H36L37 64H27Z", "wood", 1.5, 1.4)
        p.form("M32-8 37 4H27Z", "steel", 1.3, 1)
        p.form(box(27, 42, 10, 7, 2), "gold", 1.2, .9)


def mace(p, tone="steel"):
    with p.at(turn=45):
        p.form(box(29, 20, 6, 46, 3), "wood", 1.4, 1.2)
        for turn in range(0, 360, 60):
            a = math.radians(turn + 30)
            x, y = 32 + math.cos(a) * 15, 12 + math.sin(a) * 15
            p.form(disc(x, y, 4.5), tone, 1.3, .8)
        p.form(disc(32, 12, 13), tone, 1.5, 1.8)


def catapult(p):
    p.cord("M12 46 50 14", "oak", 5)
    p.form("M42 4Q56 2 60 14 50 24 42 16Z", "wood", 1.5, 1.4)
    p.form(disc(50, 9, 7), "stone", 1.4, 1.4)
    p.cord("M28 46 32 22", "wood", 5)
    p.form(box(4, 40, 54, 8, 3), "wood", 1.5, 1.3)
    for x in 16, 46:
        p.form(disc(x, 51, 9.5), "oak", 1.5, 1.2)
        p.form(disc(x, 51, 3), "steel", 1.1, .6)


def ballista(p):
    p.line("M10 12 26 34 54 40", "#f2ead8", 1.8)
    p.cord("M10 12Q24 4 38 14 52 26 54 40", "oak", 5)
    p.cord("M14 46 52 10", "wood", 5)
    p.form("M62 1 57 15 47 6Z", "steel", 1.4, 1.1)
    p.form(box(6, 42, 46, 7, 3), "wood", 1.5, 1.2)
    for x in 14, 42:
        p.form(disc(x, 52, 8.5), "oak", 1.5, 1.2)
        p.form(disc(x, 52, 2.8), "steel", 1.1, .6)


def trap(p):
    p.form("M4 50 10 34 16 46 22 26 28 44 34 22 40 44 46 26 50 46 56 34 60 50Z", "steel", 1.5, 1.4)
    p.form("M2 48H62Q60 60 32 60T2 48Z", "iron", 1.6, 1.6)
    p.form(disc(32, 50, 9, 4), "crimson", 1.3, .9)


def spikes(p):
    for x, y, turn in ((14, 0, -14), (32, -4, 0), (50, 0, 14)):
        p.form(f"M{x - 6} 54 {x - 5} {18 + y} {x + turn / 3} {4 + y} {x + 5} {18 + y} {x + 6} 54Z", "oak", 1.5, 1.6)
    p.cord("M6 42H58", "hide", 4)
    p.form("M2 50Q14 44 32 48 50 44 62 50 60 60 32 60 4 60 2 50Z", "leaf", 1.5, 1.6)


def oil(p):
    p.form("M10 26H46L50 50Q28 62 6 50Z", "dark", 1.6, 2)
    p.form(disc(28, 26, 19, 6), "iron", 1.4, 1)
    p.form("M40 24Q62 24 58 44 62 50 58 54 52 54 52 46 50 34 38 30Z", "orange", 1.4, 1.3)
    flame(p, 20, -4, .55)


def flame(p, x=0, y=0, scale=1):
    with p.at(x, y, scale):
        p.form("M30 2Q36 14 46 22 58 34 54 46 48 60 32 60 14 60 10 44 8 32 18 24 20 32 24 32 22 14 30 2Z", "red", 1.6,
               2)
        p.form("M33 22Q46 36 44 46 40 56 31 56 21 56 20 46 20 38 26 34 28 40 32 40 30 30 33 22Z", "gold", 0, 1.2, False)


# Armour

def shield(p, tone="blue", rim="steel", mark=None, shape="heater"):
    d = {
        "round": disc(32, 32, 28), "buckler": disc(32, 32, 22),
        "heater": "M6 6Q20 8 32 3 44 8 58 6V30Q56 50 32 61 8 50 6 30Z",
        "kite": "M10 10Q32-4 54 10 56 32 32 62 8 32 10 10Z",
        "tower": "M8 6Q32-2 56 6V54Q32 64 8 54Z",
        "targe": "M32 3Q46 10 58 8 54 20 60 32 54 54 32 61 10 54 4 32 10 20 6 8 18 10 32 3Z",
    }[shape]
    p.form(d, rim, 1.6, 1.3)
    with p.at(scale=.82):
        p.form(d, tone, 1.5, 2)
    if mark:
        mark(p)
    elif shape in ("round", "buckler"):
        p.form(disc(32, 32, 7), rim, 1.4, 1.2)


def cross_mark(tone="cream"):
    def draw(p):
        p.form("M27 12H37V25H49V35H37V52L32 55 27 52V35H15V25H27Z", tone, 1.3, 1)
    return draw


def star_mark(tone="gold", r=14):
    return lambda p: p.form(star(32, 31, r), tone, 1.3, 1.2)


def helmet(p, tone="steel", trim="gold", plume=None, shape="visor"):
    if plume:
        p.form("M30 10Q34-4 52 0 64 6 62 24 56 16 48 16 38 16 34 16Z", plume, 1.5, 1.6)
    if shape == "cap":
        p.form("M8 40Q8 10 32 9T56 40Q32 46 8 40Z", tone, 1.6, 2.2)
        p.form("M6 37Q32 43 58 37L59 46Q32 52 5 46Z", trim, 1.5, 1.2)
        return
    if shape == "kettle":
        p.form("M12 34Q12 8 32 7T52 34Z", tone, 1.6, 2)
        p.form("M2 40Q10 30 32 31T62 40Q56 50 32 46 8 50 2 40Z", tone, 1.6, 1.5)
        p.line("M32 8V31", TONES[tone][2], 2)
        p.line("M14 47 24 60 32 61 40 60 50 47", "leather", 2.6)
        return
    if shape == "nasal":
        p.form("M10 38Q8 10 32 4 56 10 54 38V54L46 58V40H18V58L10 54Z", tone, 1.6, 2)
        p.flat("M18 40H46V57Q32 62 18 57Z", INK, .85)
        p.form("M28 12H36L37 52 32 55 27 52Z", trim, 1.4, 1)
        p.form("M9 33H55V40H9Z", trim, 1.3, .9)
        return
    if shape == "barrel":
        p.form("M11 8Q32 2 53 8L55 50Q46 60 32 61 18 60 9 50Z", tone, 1.6, 2.2)
        p.form("M28 5H36V61H28ZM9 24H55V33H9Z", trim, 0, 0, False)
        p.line("M28 5V24H9M36 5V24H55M9 33H28V61M36 61V33H55", INK, 1.2)
        p.flat("M13 26.5H27V30H13ZM37 26.5H51V30H37Z", INK)
        for x, y in ((16, 42), (22, 42), (16, 48), (22, 48), (42, 42), (48, 42), (42, 48), (48, 48)):
            p.flat(disc(x, y, 1.6), INK)
        return
    # a visor, with a crown on the best
    p.form("M10 32Q8 8 32 6T54 32L52 52 42 60H22L12 52Z", tone, 1.6, 2)
    p.form("M7 28Q32 16 57 28L52 45Q42 52 32 58 22 52 12 45Z", tone, 1.6, 1.8)
    p.flat("M13 31Q32 22 51 31L50 35Q32 27 14 35Z", INK)
    p.line("M32 27V56M23 42V48M18 40V45M41 42V48M46 40V45", INK, 1.7)
    p.form("M29 4H35V25H29Z", trim, 1.2, .9)
    if shape == "crown":
        p.form("M9 24 6 6 17 13 23 1 32 10 41 1 47 13 58 6 55 24Q32 14 9 24Z", trim, 1.5, 1.3)
        for x, y in ((17, 16), (32, 14), (47, 16)):
            p.form(disc(x, y, 2.4), "crimson", .9, 0)


def black_knight(p):
    helmet(p, "black", "crimson", "crimson")


def armour(p, tone="steel", trim="gold", look="plate"):
    p.form("M20 6 4 16 2 32 14 36 16 28 18 58H46L48 28 50 36 62 32 60 16 44 6 38 12H26Z", tone, 1.6, 2.2)
    dark = TONES[tone][2]
    if look == "cloth":
        p.line("M32 13V57M24 13V57M40 13V57", dark, 1.3)
        p.line("M18 26H46M17 36H47M18 46H46", dark, 1.3)
        p.cord("M18 45H46", "leather", 3.5)
    elif look == "leather":
        p.line("M32 14V57M27 20 37 26M37 20 27 26M27 30 37 36M37 30 27 36", "cream", 1.7)
        p.cord("M18 46H46", trim, 4)
    elif look == "mail":
        rows = "".join(f"M{18 + (r % 2) * 2.5} {20 + r * 5}" + "a2.5 2.5 0 0 0 5 0" * (5 - r % 2) for r in range(8))
        p.line(rows, dark, 1.2)
        p.cord("M18 45H46", "leather", 4)
    elif look == "scale":
        rows = "".join(f"M{18 + (r % 2) * 3.5} {19 + r * 6}" + "q3.5 8 7 0" * (4 - r % 2) for r in range(7))
        p.line(rows, dark, 1.5)
        p.form("M26 12H38L32 22Z", trim, 1.2, .9)
    else:
        p.form("M22 15H42L46 34Q32 42 18 34Z", tone, 1.3, 1.6)
        p.line("M32 16V38M20 44H44M20 51H45", dark, 1.5)
        p.form("M4 16 20 6 24 14Q22 24 12 28 4 26 3 24Z", trim if look == "royal" else tone, 1.5, 1.4)
        p.form("M60 16 44 6 40 14Q42 24 52 28 60 26 61 24Z", trim if look == "royal" else tone, 1.5, 1.4)
        p.form("M25 9H39L36 16H28Z", trim, 1.2, .9)
        if look == "royal":
            p.form(star(32, 28, 7), trim, 1.2, .9)
            p.cord("M19 43H45", trim, 3.5)


def boots(p, tone="leather", trim="gold", look="boot"):
    high = 22 if look == "shoe" else 6
    for x in 20, 0:
        p.form(f"M{8 + x} {high}H{26 + x}L{25 + x} 38Q{36 + x} 42 {40 + x} 50V57H{7 + x}Z", tone, 1.6, 2)
        p.form(f"M{6 + x} 54H{41 + x}V60H{6 + x}Z", "brown", 1.3, .8)
        if look == "shoe":
            p.line(f"M{14 + x} 36 {24 + x} 40M{13 + x} 30H{24 + x}", "cream", 1.8)
        elif look == "boot":
            p.form(f"M{6 + x} {high - 1}H{28 + x}V{high + 7}H{6 + x}Z", trim, 1.3, 1)
            p.line(f"M{9 + x} 38H{24 + x}", TONES[tone][2], 2)
        elif look == "mail":
            p.line("".join(f"M{9 + x} {14 + r * 6}" + "a2.6 2.6 0 0 0 5.2 0" * 3 for r in range(5)), TONES[tone][2],
                   1.3)
            p.form(f"M{6 + x} {high - 1}H{28 + x}V{high + 6}H{6 + x}Z", trim, 1.3, 1)
        else:
            p.form(f"M{6 + x} {high - 2}Q{17 + x} {high - 8} {28 + x} {high - 2}L{25 + x} 28 {17 + x} 33 {9 + x} 28Z",
                   tone, 1.4, 1.6)
            p.line(f"M{17 + x} {high}V30M{24 + x} 44Q{30 + x} 46 {32 + x} 54", TONES[tone][2], 1.5)
            if look == "royal":
                p.form(f"M{17 + x} 8 {22 + x} 15 {17 + x} 22 {12 + x} 15Z", trim, 1.2, .9)
                p.form(f"M{7 + x} 34H{26 + x}V40H{7 + x}Z", trim, 1.2, .9)


def leggings(p, tone="leather", trim="gold", look="cloth"):
    p.form("M12 8H52L56 58 38 60 32 28 26 60 8 58Z", tone, 1.6, 2.2)
    dark = TONES[tone][2]
    if look == "padded":
        p.line("M20 16 17 57M44 16 47 57M12 26H29M10 38H28M10 49H27M35 26H53M36 38H54M37 49H55", dark, 1.4)
    elif look == "studded":
        for x, y in ((16, 24), (23, 24), (15, 34), (22, 34), (14, 44), (21, 44), (41, 24), (48, 24), (42, 34), (49, 34),
                     (43, 44), (50, 44)):
            p.form(disc(x, y, 2), trim, .9, 0)
    elif look == "mail":
        p.line("".join(f"M{12 - r * .4} {20 + r * 5.5}" + "a2.6 2.6 0 0 0 5.2 "
            "0" * 3 + f"M{36.5 + r * .4} {20 + r * 5.5}" + "a2.6 2.6 0 0 0 5.2 0" * 3 for r in range(7)), dark, 1.2)
    elif look == "scale":
        p.line("".join(f"M{11 - r * .4} {19 + r * 7}" + "q3 8 6 0" * 3 + f"M{35 + r * .5} {19 + r * 7}" + "q3 8 6 "
            "0" * 3 for r in range(5)), dark, 1.4)
    elif look in ("plate", "royal"):
        for a, b in (("M10 17H31L28 34H9Z", "M54 17H33L36 34H55Z"), ("M9 42H27L25 59 8 57Z", "M55 42H37L39 59 56 57Z")):
            p.form(a, tone, 1.3, 1.5)
            p.form(b, tone, 1.3, 1.5)
        knee = trim if look == "royal" else tone
        p.form(disc(18.5, 38, 7.5, 6), knee, 1.4, 1.1)
        p.form(disc(45.5, 38, 7.5, 6), knee, 1.4, 1.1)
    p.form("M11 6H53L54 15H10Z", trim if look != "cloth" else "leather", 1.5, 1.2)
    p.form(box(27, 4, 10, 12, 2), trim, 1.3, 1)


# Beasts and people

def horse(p, tone="wood", mane="brown"):
    p.form("M20 62Q28 44 22 30 10 40 4 36 2 30 8 22 16 10 24 8L26 1 33 7Q52 10 56 34 58 50 54 62Z", tone, 1.6, 2.2)
    p.form("M32 7Q54 8 60 30 62 48 58 60L52 52 54 46 47 42 49 34 42 31 43 22 35 20 36 13Z", mane, 1.5, 1.4)
    p.flat(disc(22, 19, 2.2), INK)
    p.line("M7 30 11 31", INK, 2)
    p.cord("M14 16 22 30", "crimson", 2.4)


def horseshoe(p, tone="steel"):
    p.form("M14 60 6 54Q-2 18 20 6 32 1 44 6 66 18 58 54L50 60 44 54Q54 26 40 18 32 14 24 18 10 26 20 54Z", tone, 1.6,
           1.8)
    for x, y in ((13, 44), (14, 28), (24, 13), (40, 13), (50, 28), (51, 44)):
        p.flat(disc(x, y, 2), INK)


def wolf(p, tone="stone"):
    p.form("M6 4 20 14H44L58 4 60 30 50 44 40 58Q32 63 24 58L14 44 4 30Z", tone, 1.6, 2.2)
    p.form("M20 32 32 24 44 32 41 54Q32 61 23 54Z", "cream", 1.2, 1.2)
    p.flat("M25 45Q32 41 39 45 37 52 32 53 27 52 25 45Z", INK)
    p.flat(poly((13, 25), (26, 29), (22, 34), (15, 32)), "#ffd94a")
    p.flat(poly((51, 25), (38, 29), (42, 34), (49, 32)), "#ffd94a")
    p.line("M12 24 27 29M52 24 37 29", INK, 2.4)
    p.flat(poly((9, 9), (17, 16), (10, 20)), "rose", .9)
    p.flat(poly((55, 9), (47, 16), (54, 20)), "rose", .9)


def boar(p):
    p.form("M14 16 2 4Q4-2 22 7ZM50 16 62 4Q60-2 42 7Z", "brown", 1.5, 1.2)
    p.form("M6 12 18 8Q32 2 46 8L58 12 56 28 50 46Q42 60 32 60 22 60 14 46L8 28Z", "brown", 1.6, 2.4)
    p.form(disc(32, 43, 14, 11), "rose", 1.5, 1.6)
    p.flat(disc(27, 43, 2.6, 4), INK)
    p.flat(disc(37, 43, 2.6, 4), INK)
    p.form("M18 52Q8 48 10 32 14 42 23 46Z", "cream", 1.3, 1)
    p.form("M46 52Q56 48 54 32 50 42 41 46Z", "cream", 1.3, 1)
    p.line("M14 24 25 29M50 24 39 29", INK, 2.6)
    p.flat(disc(22, 31, 2.4), "#ffd94a")
    p.flat(disc(42, 31, 2.4), "#ffd94a")


def dragon(p, tone="green"):
    p.form("M14 24 4 2 22 12H42L60 2 50 24 54 36 42 46 40 58Q32 63 24 58L22 46 10 36Z", tone, 1.6, 2.2)
    p.form("M4 2 22 13 15 24ZM60 2 42 13 49 24Z", "cream", 1.4, 1)
    p.line("M13 25 28 32M51 25 36 32", INK, 2.6)
    p.flat(poly((16, 28), (28, 33), (22, 37)), "#ffd94a")
    p.flat(poly((48, 28), (36, 33), (42, 37)), "#ffd94a")
    p.flat(disc(28, 50, 2), INK)
    p.flat(disc(36, 50, 2), INK)
    p.line("M32 14V30M26 56H38", TONES[tone][2] if isinstance(tone, str) else tone[2], 2)


def troll(p):
    p.form("M4 30 12 24Q14 4 32 4T52 24L60 30 52 40Q50 60 32 60T12 40Z", "teal", 1.6, 2.4)
    p.line("M15 23Q24 18 30 25M49 23Q40 18 34 25", INK, 3)
    p.flat(disc(23, 28, 3), "#ffe38a")
    p.flat(disc(41, 28, 3), "#ffe38a")
    p.form(disc(32, 35, 6.5, 5.5), "teal", 1.4, 1.2)
    p.form("M17 44Q32 50 47 44 44 56 32 56 20 56 17 44Z", "dark", 1.3, 0)
    p.form("M20 46 22 36 27 48ZM44 46 42 36 37 48Z", "cream", 1.2, .7)


def bandit(p):
    p.form("M8 62Q8 46 20 42L44 42Q56 46 56 62Z", "brown", 1.6, 1.8)
    p.form("M12 34Q8 4 32 4T52 34L48 48H16Z", "green", 1.6, 2)
    p.form("M18 30Q18 16 32 16T46 30V40Q32 52 18 40Z", "skin", 1.3, 1.2)
    p.form("M17 32Q32 38 47 32V42L32 54 17 42Z", "crimson", 1.4, 1.4)
    p.flat(disc(26, 28, 2.2), INK)
    p.flat(disc(38, 28, 2.2), INK)
    p.line("M22 23 29 26M42 23 35 26", INK, 2)


def skull(p, tone="cream"):
    p.form("M32 4Q58 4 58 30 58 40 50 44V52Q50 58 44 58H20Q14 58 14 52V44Q6 40 6 30 6 4 32 4Z", tone, 1.6, 2.4)
    p.flat(disc(21, 30, 7, 8), INK)
    p.flat(disc(43, 30, 7, 8), INK)
    p.flat("M32 36 36 44H28Z", INK)
    p.line("M25 50V57M32 50V58M39 50V57", INK, 2)


def person(p, tone="blue", hair="brown"):
    p.form("M4 62Q4 42 22 38H42Q60 42 60 62Z", tone, 1.6, 2)
    p.form(disc(32, 22, 16, 18), "skin", 1.5, 1.6)
    p.form("M15 22Q12 2 32 2T49 22Q44 12 32 13T15 22Z", hair, 1.4, 1.2)


def people(p, tone="blue"):
    with p.at(-14, 3, .72):
        person(p, "green")
    with p.at(14, 3, .72):
        person(p, "crimson", "ebony")
    with p.at(0, 4, .9):
        person(p, tone)


def hand_shake(p):
    p.form("M0 20 12 14 26 24 34 40 24 48 4 42Z", "blue", 1.5, 1.6)
    p.form("M64 20 52 14 36 20 26 30 34 36 42 32 54 46 62 42Z", "crimson", 1.5, 1.6)
    p.form("M14 22 28 20 38 18 50 24 50 38 40 50Q34 54 28 49L14 38Z", "skin", 1.5, 1.8)
    p.line("M28 30Q32 26 38 28L48 38M34 36 42 44M29 40 36 48", INK, 1.7)


# Buildings

def tower(p, tone="stone", roof="crimson"):
    p.form("M16 26H48L52 60H12Z", tone, 1.6, 2)
    p.form("M10 14H18V19H26V14H38V19H46V14H54V28H10Z", tone, 1.5, 1.5)
    p.form("M26 60V48Q26 41 32 41T38 48V60Z", "brown", 1.4, 0)
    p.form("M29 31Q32 27 35 31V38H29Z", "dark", 1.1, 0)
    p.line("M16 36H22M44 50H49M15 52H20M42 34H47", TONES[tone][2], 1.5)
    p.line("M32 14V1", INK, 2)
    p.form("M33 0 48 5 33 10Z", roof, 1.3, 1)


def castle(p, roof="blue"):
    p.form(box(21, 18, 22, 42), "stone", 1.5, 1.8)
    p.form("M18 19 32-1 46 19Z", roof, 1.5, 1.6)
    for x in 2, 46:
        p.form(box(x, 30, 16, 30), "stone", 1.5, 1.5)
        p.form(f"M{x - 2} 31L{x + 8} 14 {x + 18} 31Z", roof, 1.5, 1.5)
        p.flat(box(x + 6, 37, 4, 7, 1), INK)
    p.form("M12 42H18V46H24V42H40V46H46V42H52V60H12Z", "stone", 1.5, 1.5)
    p.form("M25 60V52Q25 46 32 46T39 52V60Z", "brown", 1.4, 0)
    p.flat("M29 24Q32 20 35 24V33H29Z", "#ffe08a")
    p.line("M29 24Q32 20 35 24V33H29Z", INK, 1.2)


def wall(p, tone="stone"):
    p.form("M3 16H14V23H24V16H40V23H50V16H61V58H3Z", tone, 1.6, 2)
    p.line("M4 33H60M4 45H60M16 33V45M32 24V33M46 33V45M24 45V57M40 45V57M12 24V33M52 24V33", TONES[tone][2], 1.7)


def house(p, roof="crimson", wall_="cream"):
    p.form("M10 30H54V59H10Z", wall_, 1.5, 1.8)
    p.line("M10 44H54M22 30V59M42 30V59", "wood", 3)
    p.form("M2 33 18 8H46L62 33Z", roof, 1.6, 2)
    p.line("M10 26H54M16 18H48", TONES[roof][2], 1.5)
    p.form("M26 59V47Q26 42 32 42T38 47V59Z", "brown", 1.3, 0)


def mine(p, load="iron"):
    p.form("M2 58Q6 24 22 14 34 4 46 16 60 26 62 58Z", "stone", 1.6, 2.4)
    p.flat("M17 58V36Q18 26 32 26T47 36V58Z", INK)
    p.cord("M18 58V34H46V58", "wood", 5)
    p.form("M23 44H41L38 56H26Z", "iron", 1.3, 1)
    for x, y in ((27, 42), (33, 40), (38, 43)):
        p.form(disc(x, y, 4.2), load, 1.1, .9)


def tent(p, tone="crimson"):
    p.line("M32 10V1", INK, 2)
    p.form("M33 0 46 4 33 8Z", "gold", 1.2, .9)
    p.form("M32 8Q42 32 62 58H2Q22 32 32 8Z", tone, 1.6, 2)
    p.form("M32 8Q34 34 42 58H22Q30 34 32 8Z", "cream", 1.3, 1.2)
    p.form("M32 28Q34 46 38 58H26Q30 46 32 28Z", "brown", 1.2, 0)


def fountain(p):
    p.line("M32 10Q18 8 15 26M32 10Q46 8 49 26M32 10V32", "sky", 4)
    p.line("M32 9Q19 8 16 24M32 9Q45 8 48 24", "#ffffff", 1.4)
    p.form("M28 22H36L38 44H26Z", "stone", 1.4, 1.2)
    p.form("M14 26H50Q46 35 32 35T14 26Z", "stone", 1.5, 1.4)
    p.form("M2 42H62L56 59H8Z", "stone", 1.6, 1.8)
    p.form(disc(32, 42, 29, 6), "sky", 1.4, 1)


def market(p):
    p.form(box(8, 26, 48, 33), "oak", 1.5, 1.5)
    p.flat(box(13, 30, 38, 13), TONES["brown"][2])
    for x, tone in ((20, "red"), (32, "orange"), (44, "green")):
        p.form(disc(x, 41, 6), tone, 1.2, 1)
    p.form(box(5, 42, 54, 17, 2), "wood", 1.5, 1.5)
    for i in range(5):
        p.form(f"M{3 + i * 11.6} 24L{9 + i * 9.2} 6H{18.2 + i * 9.2}L{14.6 + i * 11.6:.1f} 24q-5.8 10-11.6 0Z",
               "crimson" if i % 2 == 0 else "cream", 1.3, 1.2)


def windmill(p):
    p.form("M22 26H42L48 60H16Z", "cream", 1.6, 2)
    p.form("M19 28 32 10 45 28Z", "crimson", 1.5, 1.5)
    p.form("M27 60V50Q27 45 32 45T37 50V60Z", "brown", 1.2, 0)
    p.repeat(lambda p: p.form("M31 26V-2H41V18H33V26Z", "oak", 1.2, .8), (20, 110, 200, 290), (32, 26))
    p.form(disc(32, 26, 4), "steel", 1.3, .9)


def ship(p, sail="cream"):
    p.line("M32 4V46", "brown", 4)
    p.form("M30 6Q12 20 8 40 20 36 30 40Z", sail, 1.5, 1.6)
    p.form("M35 8Q56 20 56 38 44 35 35 40Z", sail, 1.5, 1.6)
    p.form("M2 42H62Q58 58 46 60H18Q6 58 2 42Z", "wood", 1.6, 2)
    p.line("M6 49H58", "gold", 2.4)


def ruin(p):
    p.form("M8 18 14 14 20 18 22 12V54H8ZM44 26 50 22 58 28V54H44Z", "stone", 1.5, 1.8)
    p.form("M25 30 33 26 39 32V54H25Z", "stone", 1.5, 1.6)
    p.form("M4 8H26V14H4Z", "stone", 1.5, 1.2)
    p.form("M2 52H62V60H2Z", "stone", 1.5, 1.4)
    p.line("M13 22V52M18 22V52M49 30V52M54 32V52M30 32V52M34.5 32V52", TONES["stone"][2], 1.5)
    p.form("M40 52Q42 44 50 46 58 44 60 52Z", "leaf", 1.3, 1)


def tree(p, tone="leaf"):
    p.form("M27 40H37L39 61H25Z", "wood", 1.5, 1.4)
    p.form("M32 2Q46 2 48 13 62 16 59 30 60 44 44 44 32 50 20 44 4 44 5 30 2 16 16 13 18 2 32 2Z", tone, 1.6, 2.4)
    p.line("M18 26Q22 30 27 27M36 18Q40 22 45 19M34 35Q39 39 44 35", TONES[tone][2], 1.8)


def pine(p, tone="leaf"):
    p.form("M28 46H36V61H28Z", "wood", 1.5, 1)
    for y, w in ((28, 26), (14, 21), (1, 15)):
        p.form(f"M32 {y}L{32 + w} {y + 23}Q32 {y + 28} {32 - w} {y + 23}Z", tone, 1.5, 1.8)
