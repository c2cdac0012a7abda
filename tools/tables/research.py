#!/usr/bin/env python3
"""Writes tempCollegeBuff.tsv: the research trees of the college."""
from rows import write

TITLES = {70: 121997, 71: 121998, 72: 121999, 73: 121991, 74: 109248}

# code, row and column in the tree, icon, researches needed before it, college level of the first and last level,
# buff, its value at the first and last level (percent, or an amount), levels
RESEARCH = [
    (700100, (1, 2), "res_a_2", (), 1, 1, 8001, 4, 20, 5),
    (700200, (1, 6), "res_a_1", (), 1, 1, 8002, 4, 20, 5),
    (700300, (2, 4), "res_a_3", (700100, 700200), 5, 5, 8003, 2000, 10000, 5),
    (700400, (3, 2), "res_b_2", (700300,), 7, 15, 8004, 1, 24, 15),
    (700500, (3, 6), "res_b_1", (700300,), 7, 15, 8005, 1, 24, 15),
    (700600, (4, 4), "res_a_4", (700400, 700500), 10, 14, 8006, 4, 20, 5),
    (700700, (5, 2), "res_b_4", (700600,), 12, 18, 8007, 2, 25, 10),
    (700800, (5, 6), "res_a_5", (700600,), 15, 18, 8008, 4, 20, 5),
    (700900, (6, 4), "res_b_5", (700700, 700800), 17, 22, 8009, 2, 25, 10),
    (701200, (7, 2), "res_a_2", (700900,), 18, 26, 8001, 3, 30, 10),
    (701300, (7, 6), "res_a_1", (700900,), 18, 26, 8002, 3, 30, 10),
    (701700, (8, 2), "res_a_4", (701200,), 22, 30, 8006, 3, 30, 10),
    (701900, (8, 6), "res_a_5", (701300,), 22, 30, 8008, 3, 30, 10),
    (702000, (9, 4), "res_b_3", (701700, 701900), 25, 30, 8010, 2, 20, 10),
    (710100, (1, 4), "city_a_1", (), 2, 12, 8014, 2, 20, 10),
    (710200, (2, 2), "city_a_2", (710100,), 4, 20, 8028, 10, 300, 10),
    (710300, (2, 6), "city_a_3", (710100,), 4, 20, 8015, 200, 8000, 10),
    (710400, (3, 4), "city_a_4", (710200, 710300), 8, 22, 8054, 2, 25, 10),
    (710500, (4, 2), "city_a_2", (710400,), 12, 26, 8029, 2, 25, 10),
    (710600, (4, 6), "city_a_3", (710400,), 12, 26, 8016, 2, 25, 10),
    (710700, (5, 4), "city_a_1", (710500, 710600), 20, 30, 8014, 2, 20, 10),
    (720100, (1, 4), "def_a_1", (), 4, 14, 8022, 200, 4000, 10),
    (720200, (2, 2), "def_a_1", (720100,), 8, 20, 8026, 2, 25, 10),
    (720300, (2, 6), "def_a_2", (720100,), 8, 20, 8018, 200, 4000, 10),
    (720400, (3, 4), "def_a_3", (720200, 720300), 14, 26, 8111, 2000, 50000, 10),
    (730100, (1, 2), "mil_a_2", (), 5, 20, 8030, 1, 15, 10),
    (730200, (1, 6), "mil_a_3", (), 5, 20, 8031, 1, 15, 10),
    (730300, (2, 2), "mil_a_4", (730100,), 7, 22, 8032, 1, 15, 10),
    (730400, (2, 6), "mil_a_5", (730200,), 7, 22, 8033, 1, 15, 10),
    (730500, (3, 4), "mil_a_16", (730300, 730400), 10, 24, 8036, 2, 20, 10),
    (730600, (4, 4), "mil_a_17", (730500,), 12, 28, 8046, 500, 20000, 10),
    (730700, (5, 2), "mil_a_6", (730600,), 15, 28, 8037, 1, 15, 10),
    (730800, (5, 6), "mil_a_7", (730600,), 15, 28, 8038, 1, 15, 10),
    (730900, (6, 2), "mil_a_8", (730700,), 17, 30, 8039, 1, 15, 10),
    (731000, (6, 6), "mil_a_9", (730800,), 17, 30, 8040, 1, 15, 10),
    (731100, (7, 4), "mil_a_18", (730900, 731000), 20, 28, 8041, 1, 2, 2),
    (740100, (1, 2), "equ_a_1", (), 10, 24, 8042, 1, 15, 10),
    (740200, (1, 6), "equ_a_2", (), 10, 24, 8043, 1, 15, 10),
    (740300, (2, 2), "equ_a_3", (740100,), 12, 26, 8044, 1, 15, 10),
    (740400, (2, 6), "equ_a_4", (740200,), 12, 26, 8045, 1, 15, 10),
    (740500, (3, 4), "equ_b_1", (740300, 740400), 15, 22, 8050, 1, 10, 5),
    (740600, (4, 2), "equ_b_2", (740500,), 18, 26, 8051, 1, 10, 5),
    (740700, (4, 6), "equ_b_3", (740500,), 18, 26, 8052, 1, 10, 5),
    (740800, (5, 4), "equ_b_4", (740600, 740700), 22, 30, 8053, 1, 10, 5),
]
# lists that follow no rule
FIXED = {
    700100: {"food": "0,0,0,0,0", "wood": "1200,1560,2030,2840,7240", "time": "120,1800,2700,3240,5063"},
    700200: {"food": "1200,1560,2030,2840,7240", "wood": "0,0,0,0,0", "time": "120,1800,2700,3240,5063"},
    700300: {"food": "2560,4670,8500,15500,28230", "wood": "3830,7000,12750,23250,42340", "time": "9072,10600,12390,14470,16910"},
    700400: {"collegeLv": "7,7,7,7,7,8,9,10,11,12,13,13,14,14,15",
             "time": "9979,10600,11250,11950,12690,13480,14310,15200,16140,17140,18200,19330,20530,21800,23150"},
}
FIXED[700500] = FIXED[700400]


def joined(values):
    return ",".join(map(str, values))


def steps(first, last, count):
    return [round(first + (last - first) * i / (count - 1)) for i in range(count)]


def row(code, place, icon, required, first, last, buff, least, most, levels):
    result = {"code": code, "maxLv": levels, "collegeLv": joined(steps(first, last, levels))} | FIXED.get(code, {})
    college = [int(level) for level in result["collegeLv"].split(",")]
    price = [round(0.05 * level ** 4.2 * (1 + n / 10)) * 100 for n, level in enumerate(college)]
    rules = {
        "name": 120001 if code == 700100 else 6000000 + code // 100,
        "description": 121001 if code == 700100 else 6010000 + code // 100,
        "type": TITLES[code // 10000], "icon": f"science_{icon}", "position": "{};{}".format(*place),
        "relation": "|".join("{};{}".format(*other[1]) for other in RESEARCH if code in other[3]), "relationScience": joined(required),
        "food": joined(price), "wood": joined(price),
        "iron": joined(cost // 6 if level >= 10 else 0 for cost, level in zip(price, college)),
        "silver": joined(cost // 24 if level >= 16 else 0 for cost, level in zip(price, college)),
        "time": joined(round(2 * level ** 2 * (1 + n / 10)) * 100 for n, level in enumerate(college)),
        "buff": ";".join(f"{buff},{value}" for value in steps(least, most, levels)),
    }
    return rules | result


write("tempCollegeBuff", "code name description type icon maxLv position relation relationScience collegeLv food wood iron silver time buff".split(),
      [row(*research) for research in RESEARCH])
