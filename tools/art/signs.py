"""Signs: honours, weather, luck, marks and what stands for an action. Each fills a square of 64."""
import math

from draw import INK, TONES, box, disc, mix, poly, star

# Strokes of the digits in a box of 10 by 16
DIGITS = {
    "0": "M5 1Q9 1 9 8T5 15 1 8 5 1Z", "1": "M2 4 6 1V15", "2": "M1 5Q1 1 5 1T9 5Q9 8 1 15H9",
    "3": "M1 3Q2 1 5 1 9 1 9 4.5 9 7.5 5 7.5 9 7.5 9 11.5 9 15 5 15 1 15 1 12",
    "4": "M7 15V1L1 11H9", "5": "M8 1H2V7Q9 5 9 10 9 15 5 15 1 15 1 12",
    "6": "M8 2Q1 1 1 10 1 15 5 15T9 10.5 5 6.5 1 10.5", "7": "M1 1H9L4 15",
    "8": "M5 7.5a3.3 3.25 0 1 1 .1 0a4 3.75 0 1 1-.1 0", "9": "M9 6Q9 1 5 1T1 5.5 5 9.5 9 6Q9 14 2 15",
    "x": "M1.5 6 8.5 14M8.5 6 1.5 14", "%": "M8 2 2 14M2 2V3M8 13V14",
    "I": "M5 1V15M2.5 1H7.5M2.5 15H7.5", "V": "M1 1 5 15 9 1", "X": "M1 1 9 15M9 1 1 15",
}


def writing(p, text, x, y, high=20, color="#fff4dc", width=None, edge=INK):
    """Drawn letters around a middle."""
    scale = high / 16
    width = width or high / 5.5
    step = {"I": 7, "1": 9}
    wide = sum(step.get(c, 12) for c in text) - 2
    at = x - wide * scale / 2
    d = []
    for c in text:
        shift = 1.5 if c == "I" else 0
        d.append(f'<path transform="translate({at - shift * scale:.1f} {y - high / 2:.1f})scale({scale:.3g})" '
            f'd="{DIGITS[c]}"/>')
        at += step.get(c, 12) * scale
    p.raw(f'<g stroke="{edge}" stroke-width="{(width + 2.6) / scale:.3g}">{"".join(d)}</g>' if edge else "")
    p.raw(f'<g stroke="{color}" stroke-width="{width / scale:.3g}">{"".join(d)}</g>')


ROMAN = ["", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"]


# Honours

def crown(p, tone="gold", gem="crimson"):
    p.form("M8 50 2 18 17 30 32 6 47 30 62 18 56 50Q32 42 8 50Z", tone, 1.6, 2)
    p.form("M8 46Q32 38 56 46V57Q32 50 8 57Z", tone, 1.5, 1.3)
    for x, y in ((2, 17), (32, 6), (62, 17)):
        p.form(disc(x, y, 4.2), gem, 1.3, 1)
    for x, y in ((18, 48.5), (32, 46.5), (46, 48.5)):
        p.form(disc(x, y, 3), gem, 1.1, .7)


def medal(p, tone="gold", band="blue", mark="star"):
    p.form("M14 2H28L38 30 26 36ZM50 2H36L26 30 38 36Z", band, 1.5, 1.3)
    p.form(disc(32, 42, 19), tone, 1.6, 1.8)
    p.flat(disc(32, 42, 13), TONES[tone][2], .5)
    if mark == "star":
        p.form(star(32, 42, 11), tone, 1.1, .9)
    elif mark:
        writing(p, mark, 32, 42, 17)


def trophy(p, tone="gold"):
    p.cord("M16 12Q2 10 5 24 8 34 20 34M48 12Q62 10 59 24 56 34 44 34", tone, 4)
    p.form("M14 6H50Q52 38 36 42V48L46 53V60H18V53L28 48V42Q12 38 14 6Z", tone, 1.6, 2)
    p.form(star(32, 23, 9), "cream", 1.2, .8)


def vip(p, tone="gold", ground="purple"):
    """A winged shield with a crown."""
    p.form("M20 30Q6 28 0 12 12 18 22 18ZM44 30Q58 28 64 12 52 18 42 18Z", tone, 1.5, 1.2)
    p.form("M14 20H50V40Q48 54 32 62 16 54 14 40Z", tone, 1.6, 1.4)
    p.form("M19 25H45V40Q43 50 32 56 21 50 19 40Z", ground, 1.4, 1.5)
    p.form("M18 22 14 4 25 11 32 1 39 11 50 4 46 22Z", tone, 1.5, 1.4)
    p.form(star(32, 39, 9), tone, 1.2, .9)


def banner(p, tone="crimson", mark=None, pole="wood"):
    p.form(box(9, 3, 5, 60, 2.5), pole, 1.4, 1)
    p.form("M6 6H56V12H6Z", pole, 1.4, 1)
    p.form("M16 11H52V48L34 58 16 48Z", tone, 1.6, 1.9)
    p.line("M20 14V45.5L34 53 48 45.5V14", "gold", 2)
    if mark:
        mark(p)
    p.form(disc(11.5, 4, 4.5), "gold", 1.3, 1)


def flag(p, tone="crimson"):
    p.form(box(8, 3, 5, 59, 2.5), "wood", 1.4, 1)
    p.form("M13 7Q26 1 37 8T60 8V38Q48 44 37 38T13 38Z", tone, 1.6, 2)
    p.form(disc(10.5, 4, 4.5), "gold", 1.3, 1)


def baton(p, tone="crimson"):
    with p.at(turn=45):
        p.form(box(26, -2, 12, 68, 5), tone, 1.6, 1.8)
        for y in -4, 57:
            p.form(box(24, y, 16, 11, 4), "gold", 1.4, 1.2)
        for y in 16, 30, 44:
            p.form(star(32, y, 5), "gold", 1, .6)


# Powers

def lightning(p, tone="gold"):
    p.form("M36 2 10 36H26L20 62 54 24H37L46 2Z", tone, 1.6, 2)


def heart(p, tone="red"):
    p.form("M32 58Q4 38 4 22 5 6 20 6 29 7 32 16 35 7 44 6 59 6 60 22 60 38 32 58Z", tone, 1.6, 2.6)
    p.glint("M11 24Q11 13 20 12 15 17 15 25Z", .75)


def heal(p, tone="red"):
    heart(p, tone)
    p.form("M27 20H37V28H45V37H37V45H27V37H19V28H27Z", "cream", 1.4, 1.1)


def herb(p):
    p.cord("M32 60Q30 40 34 26", "leaf", 4)
    p.form("M33 30Q20 22 24 4 42 10 40 28Z", "leaf", 1.5, 1.6)
    p.form("M31 46Q12 48 4 30 22 24 33 40Z", "leaf", 1.5, 1.6)
    p.form("M33 50Q50 54 60 38 44 30 32 42Z", "leaf", 1.5, 1.6)


def eye(p, tone="blue"):
    p.form("M2 32Q16 10 32 10T62 32Q48 54 32 54T2 32Z", "white", 1.6, 2)
    p.form(disc(32, 32, 14), tone, 1.5, 1.8)
    p.flat(disc(32, 32, 6.5), INK)
    p.glint(disc(27, 27, 3.6), .95)


def clock(p, tone="gold"):
    p.form(disc(32, 32, 29), tone, 1.6, 1.8)
    p.form(disc(32, 32, 22), "cream", 1.4, 1.2)
    p.line("M32 14V17M32 47V50M14 32H17M47 32H50", INK, 2.6)
    p.line("M32 19V32L41 38", INK, 4)
    p.flat(disc(32, 32, 3.2), "crimson")


def upward(p, tone="green"):
    p.form("M32 3 59 32H44V61H20V32H5Z", tone, 1.6, 2.2)


def downward(p, tone="crimson"):
    p.form("M32 61 59 32H44V3H20V32H5Z", tone, 1.6, 2.2)


def plus(p, tone="green"):
    p.form("M23 5H41V23H59V41H41V59H23V41H5V23H23Z", tone, 1.6, 2.2)


def tick(p, tone="green"):
    p.form("M3 34 13 23 26 35 50 7 61 17 27 56Z", tone, 1.6, 2.2)


def cross(p, tone="crimson"):
    p.form("M8 18 18 8 32 22 46 8 56 18 42 32 56 46 46 56 32 42 18 56 8 46 22 32Z", tone, 1.6, 2.2)


def gear(p, tone="steel"):
    points = []
    for i in range(8):
        for turn, r in ((-14, 22), (-9, 30), (9, 30), (14, 22)):
            a = math.radians(i * 45 + turn)
            points.append((32 + math.cos(a) * r, 32 + math.sin(a) * r))
    p.form(poly(*points), tone, 1.6, 2)
    p.flat(disc(32, 32, 9), INK)
    p.flat(disc(32, 32.5, 7), TONES["brown"][2])


def target(p):
    for r, tone in ((29, "crimson"), (21, "cream"), (13, "crimson"), (5.5, "gold")):
        p.form(disc(32, 32, r), tone, 1.3, 1)


def lens(p):
    p.cord("M42 42 58 58", "wood", 8)
    p.form(disc(26, 26, 23), "gold", 1.6, 1.5)
    p.form(disc(26, 26, 16.5), "sky", 1.4, 1.4)
    p.glint("M15 25Q16 16 25 15 19 19 18 26Z", .9)


def compass(p):
    p.form(disc(32, 32, 29), "brass", 1.6, 1.8)
    p.form(disc(32, 32, 22), "cream", 1.4, 1.2)
    p.form(poly((42, 14), (37, 37), (27, 27)), "crimson", 1.2, .8)
    p.form(poly((22, 50), (27, 27), (37, 37)), "steel", 1.2, .8)
    p.flat(disc(32, 32, 2.6), INK)


def anchor(p, tone="steel"):
    p.cord("M6 36Q10 56 32 58 54 56 58 36", tone, 6)
    p.cord("M32 20V56M20 24H44", tone, 6)
    p.form(disc(32, 12, 9), tone, 1.5, 1.2)
    p.flat(disc(32, 12, 4), INK)
    p.form("M0 42 6 26 16 38ZM64 42 58 26 48 38Z", tone, 1.4, 1)


def speech(p, tone="white"):
    p.form("M8 8H56Q62 8 62 14V40Q62 46 56 46H32L16 60 18 46H8Q2 46 2 40V14Q2 8 8 8Z", tone, 1.6, 2)
    for x in 18, 32, 46:
        p.flat(disc(x, 27, 4), INK)


def pin(p, tone="crimson"):
    p.form("M32 62Q8 36 8 24 8 2 32 2T56 24Q56 36 32 62Z", tone, 1.6, 2.2)
    p.form(disc(32, 24, 9), "cream", 1.4, 1)


def footsteps(p, tone="leather"):
    for x, y in ((2, 16), (32, -2)):
        p.form(f"M{8 + x} {8 + y}Q{18 + x} {-2 + y} {24 + x} {10 + y} {26 + x} {20 + y} {20 + x} {30 + y}L{8 + x} {30 + y}Q{2 + x} {18 + y} {8 + x} {8 + y}Z", tone, 1.5, 1.5)
        p.form(f"M{8 + x} {34 + y}H{20 + x}Q{22 + x} {46 + y} {14 + x} {47 + y} {6 + x} {46 + y} {8 + x} {34 + y}Z",
               tone, 1.5, 1.2)


def pages(p):
    p.form(box(20, 4, 38, 44, 4), "parchment", 1.5, 1.4)
    p.form(box(6, 16, 38, 44, 4), "cream", 1.5, 1.4)
    p.line("M14 28H36M14 37H36M14 46H28", "brown", 3)


def calendar(p):
    p.form(box(5, 9, 54, 50, 5), "cream", 1.6, 1.8)
    p.form("M5 14Q5 9 10 9H54Q59 9 59 14V24H5Z", "crimson", 1.5, 1.3)
    for x in 18, 46:
        p.form(box(x - 3, 3, 6, 13, 3), "steel", 1.3, .8)
    for x, y in ((16, 33), (27, 33), (38, 33), (49, 33), (16, 42), (27, 42)):
        p.flat(box(x - 3.5, y - 3, 7, 6, 1.5), TONES["parchment"][2])
    with p.at(11, 14, .42):
        tick(p)


def podium(p):
    for x, y, tone in ((3, 34, "silver"), (42, 40, "bronze"), (22, 22, "gold")):
        p.form(box(x, y, 20, 60 - y, 2), tone, 1.5, 1.5)
    p.form(star(32, 11, 10), "gold", 1.4, 1)
    writing(p, "1", 32, 40, 14)


# Weather and seasons

def cloud(p, tone="white"):
    p.form("M14 50Q2 50 3 38 4 28 15 28 16 12 31 12 44 12 47 24 61 24 61 38 61 50 50 50Z", tone, 1.6, 2.4)


def snowflake(p, tone="sky"):
    arm = "M32 32V5M24 11 32 18 40 11M26 22 32 27 38 22"
    for color, width in ((INK, 9), (TONES[tone][1], 5), ("#ffffff", 2)):
        p.raw(f'<g stroke="{color}" stroke-width="{width}">'
              + "".join(f'<path d="{arm}" transform="rotate({a} 32 32)"/>' for a in range(0, 360, 60)) + "</g>")


def moon(p):
    p.form("M38 4Q18 10 18 32T40 60Q8 64 5 34 6 6 38 4Z", "straw", 1.6, 2)
    p.form(star(46, 24, 9), "gold", 1.3, 1)


def sun(p, tone="gold"):
    p.form(star(32, 32, 31, .7, 12), "orange", 1.5, 1.4)
    p.form(disc(32, 32, 17), tone, 1.5, 1.8)


def pumpkin(p):
    p.form("M28 16Q26 6 36 3L40 8Q34 10 36 17Z", "leaf", 1.4, 1)
    p.form("M32 16Q44 10 52 18 64 26 60 42 56 58 44 58 32 62 20 58 8 58 4 42 0 26 12 18 20 10 32 16Z", "orange", 1.6,
           2.4)
    p.flat("M14 28 27 34 15 38ZM50 28 37 34 49 38Z", INK)
    p.flat("M12 43 20 46 24 43 28 48 32 45 36 48 40 43 44 46 52 43Q46 55 32 55T12 43Z", INK)
    p.flat("M16 45 20 48 24 46 28 50 32 48 36 50 40 46 44 48 48 45Q42 52 32 52T16 45Z", "#ffd94a")


def top_hat(p, tone="black", band="crimson"):
    p.form("M15 8Q32 2 49 8L47 46H17Z", tone, 1.6, 2)
    p.form("M2 46Q32 34 62 46 60 57 32 58 4 57 2 46Z", tone, 1.6, 1.8)
    p.form("M16.5 33Q32 38 47.5 33L47 44Q32 49 17 44Z", band, 1.4, 1)


def clover(p):
    p.cord("M32 34Q34 50 44 60", "leaf", 4)
    p.repeat(lambda p: p.form("M32 30Q14 18 18 8 24 0 32 7 40 0 46 8 50 18 32 30Z", "leaf", 1.5, 1.6),
             (45, 135, 225, 315), (32, 30))


def rose(p, tone="red"):
    p.cord("M32 36V61", "leaf", 4)
    p.form("M32 54Q44 56 52 44 38 40 32 54ZM32 58Q20 58 12 48 26 44 32 58Z", "leaf", 1.4, 1.2)
    p.form("M32 2Q46 2 50 14 54 32 42 38 32 44 22 38 10 32 14 14 18 2 32 2Z", tone, 1.6, 2)
    p.line("M32 10Q24 10 24 18 26 26 34 25 40 22 37 16M17 18Q18 32 32 34 46 32 47 18", TONES[tone][2], 2.2)


# Luck

def ball(p, tone="blue"):
    p.form("M12 48H52L58 61H6Z", "gold", 1.6, 1.5)
    p.form(disc(32, 28, 25), tone, 1.6, 2.6)
    p.glint("M13 26Q14 12 28 9 19 16 18 28Z", .75)
    p.glint(star(38, 31, 11, .25, 4), .8)


def dice(p, tone="cream"):
    with p.at(turn=-12):
        p.form(box(6, 6, 52, 52, 10), tone, 1.6, 2.4)
        for x, y in ((19, 19), (45, 19), (32, 32), (19, 45), (45, 45)):
            p.flat(disc(x, y, 5), "crimson")


def fortune(p):
    p.form(disc(32, 32, 30), "gold", 1.6, 1.8)
    tones = ["crimson", "cream", "blue", "cream", "green", "cream", "purple", "cream"]
    for i, tone in enumerate(tones):
        a, b = math.radians(i * 45), math.radians(i * 45 + 45)
        p.flat(f"M32 32L{32 + math.cos(a) * 23:.1f} {32 + math.sin(a) * 23:.1f}A23 23 0 0 "
            f"1 {32 + math.cos(b) * 23:.1f} {32 + math.sin(b) * 23:.1f}Z", tone)
    p.line(disc(32, 32, 23), INK, 1.4)
    p.form(disc(32, 32, 7), "gold", 1.4, 1.1)
    p.form("M32 16 25 0H39Z", "crimson", 1.5, 1)


def slots(p):
    p.cord("M56 40V18", "steel", 4)
    p.form(disc(56, 14, 6), "crimson", 1.4, 1.2)
    p.form(box(4, 8, 46, 52, 6), "crimson", 1.6, 2)
    p.form(box(9, 20, 36, 22, 3), "gold", 1.4, 1)
    for x in 12, 23.5, 35:
        p.form(box(x, 23, 8, 16, 1.5), "cream", 1, 0)
        writing(p, "7", x + 4, 31, 9, "#c43d30", 2, None)
    p.form(star(27, 14, 5), "gold", 1, 0)
    p.form(box(12, 47, 30, 7, 2), "brown", 1.2, 0)


def cards(p):
    with p.at(-10, 2, .9, -14):
        p.form(box(14, 4, 36, 54, 5), "blue", 1.5, 1.6)
    with p.at(8, 1, .9, 12):
        p.form(box(14, 4, 36, 54, 5), "cream", 1.5, 1.6)
        p.form(star(32, 31, 13), "crimson", 1.3, 1.1)


def mask(p):
    p.form("M2 16Q16 8 32 16 48 8 62 16 62 44 46 46 36 44 32 36 28 44 18 46 2 44 2 16Z", "purple", 1.6, 2)
    p.flat("M10 26Q20 20 27 30 18 36 10 26ZM54 26Q44 20 37 30 46 36 54 26Z", INK)
    p.line("M6 16Q18 12 32 20 46 12 58 16", "gold", 2.6)


def tag(p, tone="crimson"):
    p.form("M4 8H32L60 36 36 60 4 32Z", tone, 1.6, 2)
    p.flat(disc(15, 19, 4.5), INK)
    writing(p, "%", 35, 36, 18)


def castle_skin(p):
    import arms
    arms.castle(p, "purple")


def shard(p, tone="blue"):
    """A splinter of a portrait: who is on it is added by the caller."""
    light, _, dark = TONES[tone]
    p.form("M10 8 30 2 54 10 60 34 46 60 24 62 4 42Z", tone, 1.6, 2.4)
    p.flat(poly((10, 8), (30, 2), (24, 16), (12, 20)), mix(light, "#ffffff", .5), .7)
    p.flat(poly((60, 34), (46, 60), (44, 44)), dark, .6)
