#!/usr/bin/env python3
"""Writes the heroes and their levelling curves: the tempHero tables."""
from rows import write

HALLS = "423000,424000,425000,426000"

# Skill: buffs, their values per 100 points of the hero's main attribute, the buildings where they count.
# The texts of the n-th skill are 6203000 + n (name) and 6203500 + n (description).
SKILLS = {
    "banner": ("8118", [0.3], "0"),
    "host": ("8046", [25], "0"),
    "secondwind": ("8303,8303", [15, 0.2], "0"),
    "swords": ("8030", [0.4], "0"),
    "charge": ("8031", [0.4], "0"),
    "bows": ("8032", [0.4], "0"),
    "engines": ("8033", [0.4], "0"),
    "march": ("8035", [0.3], "0"),
    "drill": ("8029", [0.4], HALLS),
    "hunter": ("8261", [0.5], "0"),
    "pursuit": ("8012", [0.6], "0"),
    "monsterward": ("8370", [0.5], "0"),
    "forager": ("8353", [0.5], "0"),
    "discipline": ("8119", [0.3], "0"),
    "garrison": ("8019,8020", [0.3, 0.3], "0"),
    "shieldwall": ("8037", [0.4], "0"),
    "traps": ("8026", [0.5], "416000"),
    "builder": ("8014", [0.2], "436000"),
    "scholar": ("8054", [0.3], "403000"),
    "cellars": ("8003", [200], "404000"),
    "healer": ("8016", [0.5], "411000"),
    "beds": ("8015", [20], "411000"),
    "thrift": ("8056", [0.2], "411000"),
    "harvest": ("8135", [0.2], "436000"),
    "mules": ("8011", [0.6], "0"),
    "hearts": ("8139", [0.3], "0"),
    "horses": ("8043", [0.4], "0"),
}

# Number, colour, class (1 attack, 2 defence, 3 health), sources, skills. Heroes 1, 9 and 14 are the best of
# their class: the attribute bars measure all others by them.
HEROES = [
    (1, 5, 1, "2,4,6", "banner host secondwind"),           # Aldric
    (2, 2, 2, "1,6,7", "builder cellars forager"),          # Berta
    (3, 4, 1, "3,6", "charge march drill"),                 # Conrad
    (4, 3, 3, "1,6,7", "healer beds thrift"),               # Edith
    (5, 3, 1, "1,6,7", "swords hunter pursuit"),            # Godwin
    (6, 3, 2, "1,6,7", "scholar discipline monsterward"),   # Isolde
    (7, 3, 2, "1,6,7", "shieldwall traps garrison"),        # Leofric
    (8, 2, 3, "1,6,7", "harvest mules forager"),            # Matilda
    (9, 5, 2, "1,2,4,6", "discipline garrison host"),       # Osric
    (10, 4, 3, "1,2,6", "forager mules horses"),            # Rowena
    (11, 4, 1, "1,2,6", "hunter swords monsterward"),       # Sigurd
    (12, 2, 1, "1,6,7", "bows forager pursuit"),            # Theodora
    (13, 4, 2, "1,2,6", "engines monsterward drill"),       # Ulric
    (14, 5, 3, "1,2,4,6", "hearts healer secondwind"),      # Wystan
    (17, 5, 3, "4,6", "hearts march banner"),               # Ysabel
]

SKILL_EXP = [300, 670, 1090, 1570, 2080, 2620, 3190, 3780, 4400, 5040, 5700, 6370, 7070, 7780, 8500, 9240, 9990, 10750,
             11520, 12330, 13130, 13940, 14760, 15590, 16470, 17320, 18260, 19070, 19880, 20690, 21560, 22370, 23180,
             23990, 24800, 25610, 26420, 27230, 28040, 28850]


def joined(values):
    return ",".join(f"{value:.5g}" for value in values)


def hero(place, number, color, kind, sources, skills, star):
    quality = 0.5 + color / 10
    base = 100 + 25 * star * (star - 1)  # what five steps of every star before have brought
    row = {
        "code": 70001 + 6 * (number - 1) + star - 1,
        "name": 170000 + number if number in (1, 17) else 6202000 + number,
        "star": star, "color": color, "type": kind, "pic": f"head_{170000 + number}",
        "powerrate": color + 4, "analysis": f"{201278 + place},{10 if star == 1 else 30}", "org": sources}
    for n, skill in enumerate(skills.split(), 1):
        buffs, values, buildings = SKILLS[skill]
        values = [value * (3 + star) / 4 for value in values]
        text = 6203001 + list(SKILLS).index(skill)
        opened = (1, 60, 100)[n - 1]
        row |= {
            f"skill{n}": text, f"skillicon{n}": f"heroskill_{skill}", f"buff{n}": buffs, f"add{n}": joined(values),
            f"UpgradeValue{n}": joined(value / 25 for value in values), f"condition{n}": buildings,
            f"buffdes{n}": text + 500, f"lv{n}": opened if opened <= 20 + 20 * star else 0}
    for n, (attribute, older, line) in enumerate((("w", "att", 1501), ("d", "def", 1601), ("h", "hp", 1701)), 1):
        share = quality * (1 if n == kind else 0.6)
        row |= {
            attribute + "b": round(base * share), attribute + "k": joined([(3 + star) * share]),
            attribute + "g": joined([10 * star * share]),
            "base" + older: round(base * share), older + "up": line + max(0, color - 3)}
    return row


def experience():
    known = {40: 9000, 60: 35600, 100: 360800, 119: 987800}
    for level in range(1, 121):
        if level < 40:
            steps = [level * 50 * n for n in (4, 5, 6, 7)]
        elif level < 120:
            start = max(k for k in known if k <= level)
            end = min((k for k in known if k > start), default=start + 1)
            growth = (known.get(end, 0) / known[start]) ** ((level - start) / (end - start))
            steps = [round(known[start] * growth, -2) + 1950 * n for n in range(4)]
        else:
            steps = [0] * 4
        yield {"lv": level, "exp": ",".join(str(round(step)) for step in steps)}


def growth():
    for first in (1501, 1601, 1701):
        for line, (second, step) in enumerate(((130, 30), (135, 35), (138, 38))):
            yield {"code": first + line, "lv": ",".join(map(str, [100, *(second + step * n for n in range(49))]))}


def power():
    weakest, strongest = (884, 1470, 2159, 2955, 3826, 5105), (32454, 74068, 125898, 196276, 290128, 444355)
    for index, level in enumerate([*range(1, 51), *range(43, 51), 50, 50, 50], 1):
        yield {"index": index, "lv": level} | {
            f"star{star}": round(low * (high / low) ** ((level - 1) / 49))
            for star, (low, high) in enumerate(zip(weakest, strongest), 1)}


heroes = [hero(place, *data, star) for place, data in enumerate(HEROES) for star in range(1, 6)]
write("tempHeroDetail", list(heroes[0]), heroes)
write("tempHeroExp", ["lv", "exp"], experience())
write("tempHeroSkillExp", ["lv", "exp"], [{"lv": lv, "exp": f"{exp},{exp},{exp},{exp}"} for lv, exp in enumerate(SKILL_EXP, 1)])
write("tempHeroLevelup", ["code", "lv"], growth())
write("tempHeroPower", "index lv star1 star2 star3 star4 star5 star6".split(), power())
