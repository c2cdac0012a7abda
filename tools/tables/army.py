#!/usr/bin/env python3
"""Writes the soldiers and traps, the monsters and the exploration levels: tempArms, tempMonster, tempExplore."""
from rows import write

# Castle levels that open the ten ranks of soldiers.
OPENED_AT = [1, 4, 7, 10, 13, 16, 19, 22, 26, 30]

# Infantry by rank; the other kinds cost and fight in proportion to it.
INFANTRY = """
attack defense hp speed heavy battle consume food wood iron silver trainingTime
     6      14  8     8     8     10      21   61    0    0      0           19
     8      19  9     8     8     14      42  100    0    0      0           23
    22      13  6     9     9     19      62  119   20    0      0           31
    15      35 15     8     9     25      83  169   31    2      0           41
    38      22  9     9    11     32     104  209   41    4      0           51
    24      56 22     8    11     40     125  259   51    6      1           61
    58      34 12     9    12     49     146  319   62    8      2           73
    35      81 27     8    12     59     167  389   75   11      3           87
    84      49 15     9    14     70     188  469   90   14      4          103
    48     112 32     8    14     82     208  559  107   18      6          121
"""
HP = [8, 9, 12, 15, 18, 22, 24, 27, 30, 32]  # of a sturdy soldier, by rank

# Per troop type: share of attack in attack + defense, share of HP, range, speed, load.
SHAPE = {
    3: (0.62, 0.7, 1, 14, 0.8),   # lancers
    4: (0.58, 0.5, 4, 13, 0.8),   # horse archers
    5: (0.72, 0.35, 10, 5, 2),    # ballistas
    6: (0.66, 0.45, 9, 5, 2.5),   # catapults
    7: (0.68, 0.4, 6, 8, 1),      # archers
    8: (0.6, 0.5, 7, 7, 1),       # crossbowmen
}
# Building: troop types of odd and even ranks, factors on food, iron, silver and time, first text.
KINDS = {
    424000: ((3, 4), (1.15, 1.5, 1, 1.1), 6200100),
    425000: ((7, 8), (0.5, 1, 1, 1), 6200200),
    426000: ((5, 6), (0.4, 2, 2, 1.2), 6200300),
}


def infantry():
    header, *lines = INFANTRY.split("\n")[1:-1]
    for rank, line in enumerate(lines, 1):
        given = rank <= 6
        yield {
            "code": 42300000 + rank, "buildingCode": 423000, "level": rank, "armytype": 1 if rank % 2 else 2,
            "name": (103499 if given else 6200000) + rank, "des": (103549 if given else 6200050) + rank,
            "range": 1, **dict(zip(header.split(), map(int, line.split())))}


def soldiers(building, foot):
    types, (food, iron, silver, time), text = KINDS[building]
    for rank, base in enumerate(foot, 1):
        kind = types[(rank - 1) % 2]
        attack, hp, reach, speed, load = SHAPE[kind]
        strength = base["attack"] + base["defense"]
        yield base | {
            "code": building * 100 + rank, "buildingCode": building, "armytype": kind,
            "name": text + rank, "des": text + 50 + rank,
            "attack": round(strength * attack), "defense": round(strength * (1 - attack)),
            "hp": max(3, round(HP[rank - 1] * hp)), "range": reach, "speed": speed,
            "heavy": round(base["heavy"] * load),
            "food": round(base["food"] * food),
            "wood": base["wood"] + round(base["food"] * max(0, 1 - food)),  # what is saved in food is paid in wood
            "iron": round(base["iron"] * iron), "silver": round(base["silver"] * silver),
            "trainingTime": round(base["trainingTime"] * time)}


def traps():
    # In turns: pits for men on foot, logs for riders, and works of the wall, each with a picture of its own.
    for level in range(1, 16):
        kind = (level - 1) % 3
        strength = 8 + 5 * level
        yield {
            "code": 41600000 + level, "buildingCode": 416000, "level": level, "armytype": 0,
            "name": 6200400 + level, "des": 6200450 + (level if kind == 2 else kind + 1),
            "attack": strength + 4 * kind, "defense": strength // 2, "hp": 4 + level, "range": (1, 1, 6)[kind],
            "speed": 0, "heavy": 0, "battle": 8 + 4 * level, "consume": 0,
            "food": 0, "wood": 40 + 45 * level, "iron": max(0, 3 * (level - 5)), "silver": max(0, level - 9),
            "trainingTime": 14 + 6 * level}


def forge_drops(level, look):
    """A material, a soul stone, and one of the rare materials that only some monsters leave; better ones later."""
    quality = (level - 1) // 10
    material = 200967 + 6 * (level % 12) + quality
    soul = 201040 + 6 * (level % 6) + quality
    rare = {1: 201172, 2: 201172, 3: 201196, 5: 201202}.get(look, 201166) if level < 20 or look > 2 else 201184
    return str(material), str(soul), str(rare + quality)


def monsters(foot):
    looks = [4, 2, 1, 3, 5]  # boar, bandits, wolves, troll, dragon
    openings = [*OPENED_AT, 34]
    for level in range(1, 31):
        # A fair part of a full march of that castle level, its strength growing evenly from one rank to the next.
        rank = sum(level >= opening for opening in OPENED_AT)
        best, before = foot[rank - 1]["battle"], foot[max(rank - 2, 0)]["battle"]
        share = (level + 1 - openings[rank - 1]) / (openings[rank] - openings[rank - 1])
        battle = round(50 * level * (level + 1) * (before + (best - before) * share), -2)
        step, turn = divmod(level - 1, 8)
        wood, count = ("200306", "200300", "200301", "200302")[step], 6 + 2 * turn
        food = int(wood) + 30
        time, gold = (("200201", "200364"), ("200203", "200364"), ("200200", "200365"))[(level - 1) // 10]
        look = looks[(level - 1) % 5]
        row = {
            "code": 10000001 + 100 * level, "level": level, "name": 103768 + level if level < 3 else 6201000 + level,
            "description": {1: 103707, 2: 103709}.get(level, 6201100 + look), "type": look,
            "screen": f"{';'.join(forge_drops(level, look))};{time};200353;{gold};200510;201150", "firstkill": f"{wood},{count};{food},{count};200353,1;{time},1",
            "battle": int(battle), "exp": 20 * level}
        yield row
        if level == 1:
            yield row | {"code": 10000108, "description": 103708}


# One kind of crystal in ruins of each even level.
CRYSTALS = [*range(201082, 201146, 7), 201153, 201160, 201414, 201420, 201426]


def explorations():
    for level in range(1, 31):
        chest = 200560 + (level - 1) // 8
        find = 201178 if level % 2 else CRYSTALS[level // 2 - 1]
        yield {
            "level": level, "time": (10, 10, 10, 10, 15, 35)[level - 1] if level <= 6 else 15 * level - 55,
            "battle": (500, 1000, 1500, 2300, 3200, 4464)[level - 1] if level <= 6 else round(4464 * (level / 6) ** 3),
            "screen": f"{chest};{find};200364;201510"}
    yield {  # the alliance's snowman
        "level": 10014, "time": 0,
        "reward2": "200560,1;200350,1;200361,1",
        "reward3": "200570,1;201510,1;200201,1;200353,1;200061,1;200300,1;200330,1"}


foot = list(infantry())
write("tempArms", list(foot[0]), [*traps(), *foot, *(row for building in KINDS for row in soldiers(building, foot))])
write("tempMonster", "code level name description type screen firstkill battle exp".split(), monsters(foot))
write("tempExplore", "level time battle screen reward2 reward3".split(), explorations())
