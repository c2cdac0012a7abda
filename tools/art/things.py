"""Things that icons show: goods of the land, containers, papers, tools, food. Each fills a square of 64."""
import math

from draw import INK, TONES, box, disc, mix, poly, star


# Goods of the land

def ear(p, tone="straw"):
    p.form("M32 4Q41 10 40 20 40 30 32 38 24 30 24 20 23 10 32 4Z", tone, 1.2, 1)
    p.line("M32 8V37M25 14 32 19 39 14M24.5 21 32 26 39.5 21M26 28 32 32 38 28", TONES["bronze"][2], 1.1)


def wheat(p, tone="straw"):
    p.repeat(lambda p: ear(p, tone), (-46, 46, -24, 24, 0), (32, 50))
    p.form("M22 61Q28 52 27 45H37Q36 52 42 61L36 58 32 62 28 58Z", tone, 1.4, 1)
    p.form(box(24, 42, 16, 7, 3), "crimson", 1.4, 1)


def log(p, x, y, tone="wood", length=34, r=9):
    p.form(f"M{x} {y - r}L{x + length} {y - r - 7}Q{x + length + r} {y - 8} {x + length} {y + r - 7}L{x} {y + r}Z",
           tone, 1.4, 1.6)
    p.line(f"M{x + 10} {y - 3}L{x + length - 3} {y - 8}M{x + 14} {y + 3}L{x + length - 8} {y - 1}", TONES[tone][2], 1.3)
    p.form(disc(x, y, r * .85, r), "pine", 1.4, 0)
    p.line(disc(x, y, r * .5, r * .6), TONES["pine"][2], 1.2)
    p.line(disc(x, y, r * .14), TONES["pine"][2], 1.4)


def logs(p, tone="wood"):
    log(p, 14, 49, tone, 32)
    log(p, 22, 32, tone, 28)
    log(p, 33, 52, tone, 20)


def ingot(p, tone="iron", x=0, y=0):
    p.form(poly((8 + x, 44 + y), (14 + x, 28 + y), (44 + x, 22 + y), (50 + x, 36 + y)), tone, 1.4, 0)
    p.flat(poly((15 + x, 30 + y), (42.5 + x, 24.6 + y), (45 + x, 30 + y), (13 + x, 37 + y)), "#fff", .35)
    p.form(poly((8 + x, 44 + y), (50 + x, 36 + y), (56 + x, 48 + y), (12 + x, 58 + y)), tone, 1.4, 1.4)


def ingots(p, tone="iron"):
    ingot(p, tone, 3, -17)
    ingot(p, tone, -3, 0)


def rods(p, tone=("#e6f3ff", "#86aeda", "#35598a")):
    """Round bars, tied together."""
    for x, y in (11, 47), (29, 53), (19, 33):
        p.cord(f"M{x} {y}L{x + 26} {y - 18}", tone, 14)
        p.form(disc(x, y, 7.6), tone, 1.4, 0)
        p.line(disc(x, y, 3.6), tone[2], 1, .5)
    p.cord("M29 17Q42 18 50 41", "crimson", 4)


def nuggets(p, tone="silver"):
    for points, light in ((((3, 50), (9, 33), (23, 29), (34, 40), (32, 56), (12, 59)), ((9, 33), (23, 29), (19, 42))),
                          (((31, 46), (36, 34), (49, 28), (61, 42), (57, 57), (37, 59)),
                           ((36, 34), (49, 28), (47, 42))),
                          (((16, 22), (25, 9), (37, 4), (49, 16), (46, 32), (25, 37)), ((25, 9), (37, 4), (34, 18)))):
        p.form(poly(*points), tone, 1.5, 1.8)
        p.flat(poly(*light), "#fff", .75)
        p.line("M%g %gL%g %gM%g %gL%g %g" % (*light[2], *points[-1], *light[2], *points[3]),
               TONES[tone][2] if isinstance(tone, str) else tone[2], 1)
    p.glint(star(41, 13, 7, .22, 4), .95)


def coin(p, x=32, y=32, r=24, tone="gold", face="crown"):
    p.form(disc(x, y + r * .12, r), tone, 1.4, 0)
    p.form(disc(x, y, r), tone, 1.4, r * .07)
    light, middle, dark = TONES[tone]
    p.flat(disc(x, y, r * .74), dark)
    p.flat(disc(x + r * .03, y + r * .05, r * .71), middle)
    s = r / 24
    if face == "crown":
        p.flat(poly(*[(x + a * s, y + b * s) for a, b in ((-11, 8), (-12, -7), (-6, -1), (0, -11), (6, -1), (12, -7),
                                                          (11, 8))]), dark)
        p.flat(poly(*[(x + a * s - .6 * s, y + b * s - s) for a, b in ((-10, 7), (-11, -6), (-6, 0), (0, -9), (6, 0),
                (11, -6), (10, 7))]), light)
    elif face == "star":
        p.flat(star(x, y, 12 * s), dark)
        p.flat(star(x - .6 * s, y - s, 11 * s), light)


def coins(p, tone="gold"):
    for x, y in ((45, 52), (45, 46), (45, 40), (45, 34)):
        p.form(f"M{x - 14} {y}v5a14 6 0 0 0 28 0v-5Z", tone, 1.2, .8)
        p.form(disc(x, y, 14, 6), tone, 1.2, .8)
    coin(p, 23, 37, 20, tone)


def pile(p, tone="gold"):
    p.form("M2 56Q10 40 22 32 32 22 42 32 56 42 62 56Q32 64 2 56Z", tone, 1.5, 2)
    for x, y in ((14, 50), (27, 53), (41, 52), (52, 51), (21, 42), (34, 43), (46, 42), (29, 33), (38, 34)):
        p.form(disc(x, y, 7.5, 5), tone, 1.1, .8)
    coin(p, 32, 22, 13, tone)


# Containers

def chest(p, wood="wood", metal="brass", gem=None, open_=False, load="gold"):
    if open_:
        p.form("M7 30Q6 8 18 6H46Q58 8 57 30Z", wood, 1.5, 1.8)
        p.flat("M12 30Q11 13 20 12H44Q53 13 52 30Z", TONES["brown"][2])
        p.form("M9 33Q18 20 32 22 46 20 55 33L50 38H14Z", load, 1.4, 1.4)
        for x, y in ((18, 30), (28, 27), (40, 28), (48, 31)):
            p.form(disc(x, y, 5.5, 4), load, 1, .8)
    else:
        p.form("M6 32Q6 10 20 9H44Q58 10 58 32Z", wood, 1.5, 2)
        p.line("M9 21H55", TONES[wood][2], 1.3)
        for x in 12, 44:
            p.form(f"M{x} 32Q{x} 12 {x + 3} 9.5H{x + 7}Q{x + 8} 14 {x + 8} 32Z", metal, 1.2, .8)
    p.form(box(6, 32, 52, 25, 3), wood, 1.5, 2)
    p.line("M9 44H55", TONES[wood][2], 1.3)
    for x in 12, 44:
        p.form(box(x, 32, 8, 25), metal, 1.2, .8)
    p.form(box(5, 30, 54, 6, 2), metal, 1.3, .9)
    p.form("M25 28H39V39Q39 46 32 47 25 46 25 39Z", metal, 1.4, 1.2)
    if gem:
        p.form(disc(32, 36, 5), gem, 1.2, 1)
        p.glint(disc(30.4, 34.4, 1.4), .9)
    else:
        p.flat(disc(32, 35.5, 2.7), INK)
        p.flat(poly((31, 36), (33, 36), (34.2, 42), (29.8, 42)), INK)


def treasure(p, wood="wood", metal="gold"):
    chest(p, wood, metal, None, True)


def reliquary(p):
    chest(p, "purple", "gold", "sky")


def crate(p, wood="wood", metal=None):
    p.form(box(7, 12, 50, 46, 3), wood, 1.5, 0)
    p.flat(box(13, 18, 38, 34), TONES["brown"][2], .55)
    for x in 14, 26.5, 39:
        p.form(box(x, 18, 11.5, 34), wood, 1, 1)
    p.form(poly((13, 20), (19, 18), (51, 48), (46, 52)), wood, 1.2, 1)
    for d in box(7, 12, 50, 8, 2), box(7, 50, 50, 8, 2), box(7, 12, 8, 46, 2), box(49, 12, 8, 46, 2):
        p.form(d, wood, 1.3, 1)
    for x, y in ((11, 16), (53, 16), (11, 54), (53, 54)):
        if metal:
            p.form(box(x - 6, y - 6, 12, 12, 3), metal, 1.2, 1)
        p.flat(disc(x, y, 1.8), INK)


def barrel(p, wood="wood", metal="steel"):
    p.form("M16 8H48Q58 32 48 56 32 62 16 56 6 32 16 8Z", wood, 1.5, 2)
    p.line("M24 9Q18 32 24 58M40 9Q46 32 40 58M32 9V59", TONES[wood][2], 1.2)
    p.form("M13 15H51L53 22H11Z", metal, 1.2, .8)
    p.form("M11 42H53L51 49H13Z", metal, 1.2, .8)
    p.form(disc(32, 9, 17, 5), "pine", 1.4, 0)


def sack(p, tone="hide", band="crimson"):
    p.form("M22 18Q16 7 20 5 26 9 32 5 38 9 44 5 48 7 42 18Z", tone, 1.5, 1.2)
    p.form("M23 18Q6 30 6 46 6 60 32 60 58 60 58 46 58 30 41 18Z", tone, 1.5, 2.4)
    p.line("M25 24Q18 30 15 38M39 24Q45 30 48 37", TONES[tone][2], 1.3)
    p.cord("M22 18.5H42", band, 4)


def purse(p, tone="leather", metal="gold", load=True):
    if load:
        for x, y in ((20, 18), (43, 18), (32, 14)):
            coin(p, x, y, 9, "gold", None)
    p.form("M18 24Q4 34 5 46 6 60 32 60 58 60 59 46 60 34 46 24Z", tone, 1.5, 2.4)
    p.form("M14 18Q23 23 32 18 41 23 50 18L46 28Q32 31 18 28Z", tone, 1.5, 1.2)
    p.cord("M18 28Q32 32 46 28", metal, 3)


def box_gift(p, tone="crimson", band="gold"):
    p.form(box(8, 28, 48, 31, 3), tone, 1.5, 2)
    p.form(box(27, 28, 10, 31), band, 1.2, .9)
    p.form(box(4, 20, 56, 12, 3), tone, 1.5, 1.4)
    p.form(box(26, 20, 12, 12), band, 1.2, .9)
    bow(p, band)


def bow(p, band="gold", y=0):
    p.form(f"M32 {18 + y}Q20 {2 + y} 11 {6 + y} 6 {12 + y} 14 {18 + y} 22 {22 + y} 32 {18 + y}Z", band, 1.4, 1.2)
    p.form(f"M32 {18 + y}Q44 {2 + y} 53 {6 + y} 58 {12 + y} 50 {18 + y} 42 {22 + y} 32 {18 + y}Z", band, 1.4, 1.2)
    p.form(disc(32, 17 + y, 5), band, 1.3, 1)


def basket(p, load="wheat"):
    for x, y, tone in ((20, 24, "red"), (33, 19, "green"), (45, 25, "orange")):
        p.form(disc(x, y, 10), tone, 1.4, 1.6)
    p.line("M33 10Q34 6 38 5M20 15Q20 11 17 9", INK, 1.8)
    p.form("M6 30H58L51 58Q32 62 13 58Z", "wood", 1.5, 2)
    p.line("M9 39Q32 43 55 39M11 48Q32 52 53 48M20 31 24 59M32 31V60M44 31 40 59", TONES["wood"][2], 1.5)
    p.form(box(4, 27, 56, 7, 3), "oak", 1.4, 1.1)


# Papers and books

def scroll(p, seal="crimson", lines=True, paper="cream"):
    p.form("M14 10H50V54H14Z", paper, 1.5, 1.6)
    if lines:
        p.line("M21 21H43M21 27H43M21 33H36", TONES["brown"][0], 2)
    p.form("M10 5H54Q59 9 54 14H10Q5 9 10 5Z", paper, 1.5, 1.2)
    p.form("M10 50H54Q59 55 54 59H10Q5 55 10 50Z", paper, 1.5, 1.2)
    if seal:
        wax(p, 43, 43, seal)


def wax(p, x, y, tone="crimson", r=9, face="star"):
    p.form("M" + "L".join(f"{x + math.cos(a * .5236) * r * (1.08 if a % 2 else .94):.1f} {y + math.sin(a * .5236) * r * (1.08 if a % 2 else .94):.1f}" for a in range(12)) + "Z", tone, 1.3, 1.2)
    p.flat(disc(x, y, r * .62), TONES[tone][2], .55)
    if face == "star":
        p.flat(star(x, y, r * .5), TONES[tone][0])


def torn(p):
    p.form("M10 12 40 6 44 14 52 18 48 27 54 34 46 40 48 50 36 48 28 56 22 48 12 50 14 38 8 30 14 22Z", "cream", 1.5,
           1.6)
    p.line("M20 20 38 17M20 27 42 24M21 34 38 32", TONES["brown"][0], 2)
    wax(p, 34, 41, "crimson", 7, None)


def letter(p, seal="crimson"):
    p.form(box(4, 13, 56, 40, 4), "cream", 1.5, 1.6)
    p.line("M6 51 25 33M58 51 39 33", TONES["cream"][2], 1.6)
    p.form("M5 16Q5 13 8 13H56Q59 13 59 16L36 36Q32 39 28 36Z", "cream", 1.5, 1.2)
    wax(p, 32, 35, seal, 8)


def book(p, tone="crimson", metal="gold", mark="star"):
    p.form("M14 8H50Q54 8 54 12V52L18 56Q10 56 10 50V13Q10 8 14 8Z", tone, 1.5, 0)
    p.form("M15 50H54V57H16Q11 56 15 50Z", "cream", 1.3, 0)
    p.line("M17 53.5H53", TONES["cream"][2], 1)
    p.form("M15 5H50Q54 5 54 9V50H16Q10 50 10 55V11Q10 5 15 5Z", tone, 1.5, 1.8)
    p.line("M17 6V49", TONES[tone][2], 1.5)
    for d in "M44 5H50Q54 5 54 9V15Z", "M54 40V50H44Z":
        p.form(d, metal, 1.1, .8)
    if mark == "star":
        p.form(star(35, 28, 11), metal, 1.2, .9)


def open_book(p, tone="blue"):
    p.form("M4 16 32 20 60 16V54L32 58 4 54Z", tone, 1.5, 1.2)
    p.form("M32 17Q20 8 7 13V49Q20 45 32 53Z", "cream", 1.4, 1.4)
    p.form("M32 17Q44 8 57 13V49Q44 45 32 53Z", "cream", 1.4, 1.4)
    p.line("M12 20Q20 17 27 22M12 27Q20 24 27 29M12 34Q20 31 27 36M37 22Q44 17 52 20M37 29Q44 24 52 27M37 36Q44 31 "
        "52 34", TONES["brown"][0], 1.7)


def quill(p, tone="white"):
    p.form("M8 58Q18 34 30 20 42 6 58 5 60 20 48 30 40 40 18 46 12 52 10 59Z", tone, 1.5, 1.8)
    p.line("M9 58Q24 32 52 11M26 36 37 35M33 27 45 26M26 36 26 27M34 27 35 18", INK, 1.4)


def paper_map(p):
    p.form("M4 14 22 8 42 14 60 8V50L42 56 22 50 4 56Z", "parchment", 1.5, 1.5)
    p.line("M22 9V50M42 14V55", TONES["parchment"][2], 1.6)
    p.line("M10 44Q18 30 26 34T40 24", "crimson", 2.4)
    p.line("M45 17 52 24M52 17 45 24", "crimson", 3)


# Tools and other things

def hourglass(p, frame="wood", sand="straw"):
    p.form("M16 12H48Q48 26 36 32 48 38 48 52H16Q16 38 28 32 16 26 16 12Z", ("#ffffff", "#dceef6", "#93b6c8"), 1.5, 1.6)
    p.flat("M20 19H44Q42 26 33 31V40Q43 46 44 51H20Q21 46 31 40V31Q22 26 20 19Z", TONES[sand][1])
    p.flat("M20 19H44L42 23H22Z", TONES[sand][0])
    p.glint("M20 14H24Q24 22 29 27 20 22 20 14Z", .7)
    for y in 4, 51:
        p.form(box(9, y, 46, 9, 3.5), frame, 1.5, 1.4)
    for x in 12, 48:
        p.form(box(x, 12, 4, 40), frame, 1.2, .7)


def key(p, tone="gold", gem=None):
    with p.at(turn=45):
        p.form(box(28, 24, 8, 36, 3), tone, 1.5, 1.3)
        p.form("M36 44H46V50H36ZM36 52H43V58H36Z", tone, 1.4, .9)
        p.form(disc(32, 16, 14), tone, 1.5, 1.6)
        p.flat(disc(32, 15, 6), INK)
        if gem:
            p.form(disc(32, 15, 5), gem, 1, 1)


def hammer(p, head="steel"):
    with p.at(turn=-40):
        p.form(box(28, 20, 8, 42, 3), "wood", 1.5, 1.4)
        p.form("M12 5H46L56 10V18L46 23H12Z", head, 1.5, 1.8)
        p.form(box(25, 4, 14, 20, 2), head, 1.2, 1.2)


def pickaxe(p, head="steel"):
    with p.at(turn=40):
        p.form(box(28.5, 2, 7, 60, 3), "wood", 1.5, 1.3)
        p.form("M-1 25Q12 7 32 7 52 7 65 25 50 18 38 20H26Q14 18-1 25Z", head, 1.5, 1.5)


def axe(p, head="steel"):
    with p.at(turn=35):
        p.form(box(28.5, 4, 7, 58, 3), "wood", 1.5, 1.3)
        p.form("M26 10H38V24Q44 25 49 33 58 20 50 2 44 9 38 10Z", head, 1.5, 1.6)
        p.form("M27 9H37V26H27Z", head, 1.2, 1)


def saw(p):
    with p.at(turn=-35):
        p.form("M4 24H46V38" + "l-3 5-3-5" * 7 + "Z", "steel", 1.4, 1.4)
        p.form("M44 20Q60 18 62 30 62 44 46 42Z", "wood", 1.5, 1.6)
        p.flat("M49 27Q55 26 55 31 55 36 50 35Z", INK)


def anvil(p, tone="dark"):
    p.form("M2 16H14V12H58V22Q46 24 42 32L44 44H50V54H14V44H20L22 33Q6 32 2 16Z", tone, 1.6, 2)
    p.glint("M15 14H56V16H15Z", .45)


def scales(p, tone="gold"):
    p.cord("M32 10V54", tone, 4)
    p.cord("M8 16Q32 8 56 16", tone, 3.4)
    p.form("M18 54H46L49 60H15Z", tone, 1.5, 1.2)
    p.line("M9 17 3 36M9 17 17 36M55 17 47 36M55 17 61 36", INK, 1.3)
    for x in 10, 54:
        p.form(f"M{x - 9.5} 35H{x + 9.5}Q{x + 8} 46 {x} 46T{x - 9.5} 35Z", tone, 1.4, 1.2)
    p.form(disc(32, 9, 5), tone, 1.3, 1)


def potion(p, tone="purple"):
    p.form("M26 10H38V24Q54 32 54 45 54 60 32 60 10 60 10 45 10 32 26 24Z", ("#ffffff", "#dcebf2", "#8fa9ba"), 1.5, 1.6)
    p.form("M14 41Q23 37 32 41 41 45 50 41 52 57 32 57 12 57 14 41Z", tone, 0, 1.4, False)
    p.flat(disc(27, 48, 2.6), TONES[tone][0])
    p.flat(disc(38, 51, 1.8), TONES[tone][0])
    p.glint("M17 37Q19 31 26 28 21 34 20 40Z", .85)
    p.form(box(24, 10, 16, 5, 2), "silver", 1.2, .8)
    p.form("M26 3H38L37 11H27Z", "oak", 1.4, 1)


def gem(p, tone="blue"):
    p.form(poly((18, 10), (46, 10), (60, 26), (32, 58), (4, 26)), tone, 1.6, 0)
    light, middle, dark = TONES[tone] if isinstance(tone, str) else tone
    p.flat(poly((18, 10), (32, 10), (24, 26), (4, 26)), mix(light, "#ffffff", .45))
    p.flat(poly((32, 10), (46, 10), (40, 26), (24, 26)), light)
    p.flat(poly((46, 10), (60, 26), (40, 26)), middle)
    p.flat(poly((4, 26), (24, 26), (32, 58)), light)
    p.flat(poly((40, 26), (60, 26), (32, 58)), dark)
    p.line("M18 10H46L60 26 32 58 4 26ZM4 26H60M18 10 24 26 32 10 40 26 46 10M24 26 32 58 40 26", INK, 1.2)
    p.glint(star(19, 18, 7, .2, 4), .95)


def crystal(p, tone="blue", small=True):
    light, middle, dark = TONES[tone] if isinstance(tone, str) else tone
    white = mix(light, "#ffffff", .5)

    def spike(a, b, c, d, e):  # top, right, bottom right, bottom left, left; the edge runs down from the top
        p.form(poly(a, b, c, d, e), tone, 1.5, 0)
        mid = ((c[0] + d[0]) / 2 - 1, (c[1] + d[1]) / 2)
        knee = (a[0] - (a[0] - e[0]) * .25, e[1] + 3)
        p.flat(poly(a, knee, mid, d, e), white, .75)
        p.flat(poly(a, b, c, mid, knee), dark, .45)
        p.line(poly(a, b, c, d, e) + f"M{a[0]} {a[1]}L{knee[0]} {knee[1]} {mid[0]} {mid[1]}", INK, 1.2)

    if small:
        spike((10, 26), (18, 34), (25, 56), (15, 57), (6, 36))
        spike((55, 24), (59, 34), (50, 57), (40, 56), (46, 33))
    spike((32, 3), (44, 17), (41, 59), (23, 59), (20, 17))
    p.glint(star(26, 17, 6, .2, 4), .95)


def stone(p, tone="purple", rune=None):
    p.form("M20 7Q36 1 48 10 60 22 56 40 52 58 34 59 14 60 8 42 4 18 20 7Z", tone, 1.6, 2.6)
    p.glint("M14 24Q15 14 25 11 20 17 18 27Z", .7)
    if rune:
        p.line(rune, mix(TONES[tone][2], "#000000", .25), 6)
        p.line(rune, mix(TONES[tone][0], "#ffffff", .6), 3)


def horn(p, tone="cream", metal="gold"):
    p.form("M4 22Q8 12 18 12 24 12 24 18 26 36 44 38 54 38 60 32 62 40 52 50 38 60 22 50 8 40 4 22Z", tone, 1.6, 2.2)
    p.line("M11 30Q18 28 23 25M18 42Q24 38 28 33M33 50Q35 44 36 38", TONES[tone][2], 1.4)
    p.form(disc(14, 16, 11, 8), metal, 1.5, 1.4)
    p.flat(disc(14, 16, 7, 4.5), INK)
    p.form("M52 36Q58 35 61 30L62 38Q58 45 52 48Z", metal, 1.3, 1)
    p.form("M27 31 33 36 27 51 20 47Z", metal, 1.3, 1)


def drum(p, tone="crimson"):
    p.form("M8 22H56V48Q44 58 32 58 20 58 8 48Z", tone, 1.5, 2)
    p.line("M8 28 16 52 24 32 32 57 40 32 48 52 56 28", "cream", 2)
    p.form("M8 42Q20 52 32 52 44 52 56 42V49Q44 59 32 59 20 59 8 49Z", "gold", 1.3, 1)
    p.form(disc(32, 21, 24, 10), "gold", 1.5, 1)
    p.form(disc(32, 20, 19, 7), "cream", 1.2, .8)
    p.cord("M36 17 58 5", "wood", 2.6)
    p.cord("M27 17 8 4", "wood", 2.6)
    for x, y in ((35, 17), (28, 17)):
        p.form(disc(x, y, 3.4), "oak", 1.1, .7)


def lantern(p, tone="crimson", light=True, frame="gold"):
    p.line("M32 3V10", INK, 2.4)
    if light:
        p.flat(disc(32, 33, 30), "#ffe08a", .35)
    p.form("M18 14H46Q58 32 46 50H18Q6 32 18 14Z", tone, 1.5, 2)
    p.line("M26 14Q16 32 26 50M38 14Q48 32 38 50M32 14V50", TONES[tone][2], 1.5)
    if light:
        p.flat("M32 22Q40 31 36 39 32 44 28 39 24 31 32 22Z", "#fff2b0", .9)
    p.form(box(19, 9, 26, 6, 2), frame, 1.3, 1)
    p.form(box(19, 49, 26, 6, 2), frame, 1.3, 1)
    p.line("M28 55V61M32 55V62M36 55V61", "crimson", 2)


def cart(p, load=None):
    if load:
        with p.at(-1, -9, .72):
            load(p)
    p.form("M6 26H56L51 44H11Z", "wood", 1.5, 1.8)
    p.line("M8.5 32H54.5M10 38H53", TONES["wood"][2], 1.3)
    p.cord("M54 28 62 24", "wood", 3)
    wheel(p, 28, 47, 13)


def wheel(p, x=32, y=32, r=26, tone="wood"):
    p.form(disc(x, y, r), tone, 1.5, r * .08)
    p.flat(disc(x, y, r * .7), TONES["cream"][2])
    p.line("".join(f"M{x} {y}L{x + math.cos(a) * r * .72:.1f} {y + math.sin(a) * r * .72:.1f}" for a in (i * math.pi / 3 for i in range(6))), TONES[tone][2], r * .15)
    p.line(disc(x, y, r * .7), INK, 1.1)
    p.form(disc(x, y, r * .24), "steel", 1.2, .8)


def bell(p, tone="gold"):
    p.form(disc(32, 54, 6), tone, 1.4, 1)
    p.form("M32 6Q48 8 48 28 48 40 56 48V52H8V48Q16 40 16 28 16 8 32 6Z", tone, 1.6, 2.2)
    p.form(disc(32, 7, 5), tone, 1.3, 1)
    p.line("M14 44H50", TONES[tone][2], 2)


# Food and drink

def bread(p):
    p.form("M6 40Q4 24 20 18 40 10 54 20 64 30 56 42 50 52 30 54 8 54 6 40Z", "bread", 1.6, 2.4)
    p.line("M20 24Q22 32 18 38M31 20Q34 29 30 37M43 19Q46 28 42 36", TONES["cream"][0], 4)


def cheese(p):
    p.form("M6 36 46 14Q58 18 60 32V34L8 38Z", "straw", 1.5, 1.2)
    p.form("M6 37 60 33V50L6 56Z", "straw", 1.5, 1.5)
    for x, y, r in ((18, 46, 4), (34, 44, 3), (48, 42, 4.5), (42, 25, 3)):
        p.flat(disc(x, y, r), TONES["straw"][2])


def chicken(p):
    p.form("M4 52Q4 44 32 44T60 52Q58 60 32 60T4 52Z", "silver", 1.5, 1.5)
    p.form("M10 42Q8 22 28 18 48 14 54 32 56 46 42 50 14 54 10 42Z", "bread", 1.6, 2.6)
    p.form("M38 40Q34 28 44 24 52 22 54 26L59 18Q62 16 62 19 65 20 62 23L56 30Q58 40 48 43 42 45 38 40Z", "bread", 1.5,
           1.8)
    p.form(disc(61, 18, 3.4), "cream", 1.2, .7)
    p.glint("M17 32Q18 25 26 22 22 28 21 34Z", .6)


def mug(p):
    p.cord("M46 26Q60 24 59 36 58 48 46 48", "oak", 5)
    p.form("M10 18H48V56Q29 62 10 56Z", "wood", 1.6, 2)
    p.line("M19 20V57M29 20V59M39 20V57", TONES["wood"][2], 1.4)
    p.form("M10 25H48V31H10ZM10 46H48V52H10Z", "steel", 1.2, .8)
    p.form("M8 20Q4 12 12 11 14 3 23 6 31 1 36 7 46 4 47 12 55 14 50 21 46 24 42 20 40 28 35 25 32 18 26 22 14 24 8 "
        "20Z", "white", 1.5, 1.5)


def pot(p):
    p.line("M20 16Q16 10 20 5M32 14Q28 8 32 3M44 16Q40 10 44 5", "cream", 3)
    p.form("M6 26H58Q60 54 42 58H22Q4 54 6 26Z", "dark", 1.6, 2.2)
    p.form(disc(32, 26, 27, 7), "steel", 1.5, 1)
    p.form(disc(32, 26, 21, 4.6), "bread", 1.2, 0)
    for x, tone in ((24, "green"), (34, "orange"), (42, "green")):
        p.flat(disc(x, 25.5, 2.6, 1.8), tone)


def apple(p, tone="red"):
    p.form("M32 20Q20 10 10 20 2 34 14 50 22 62 32 57 42 62 50 50 62 34 54 20 44 10 32 20Z", tone, 1.6, 2.4)
    p.line("M32 20Q31 10 36 5", "brown", 3.4)
    p.form("M36 12Q44 2 54 7 48 17 36 12Z", "leaf", 1.3, 1)


def feast(p):
    with p.at(-9, -6, .72):
        mug(p)
    with p.at(7, 6, .86):
        chicken(p)
