#!/usr/bin/env python3
"""Writes taskConfig.tsv: the main line of missions, which leads from castle level to castle level, the side missions and the chapters."""
from rows import read, write

# building: number in the mission codes, picture; its texts follow its place in this list
BUILDINGS = {
    415000: (1, "farm"), 413000: (2, "sawmill"), 414000: (3, "iron_mine"), 412000: (4, "mithril_mine"), 410000: (5, "tent"),
    411000: (6, "hospital"), 423000: (11, "barrack"), 424000: (12, "stable"), 425000: (13, "archery"), 426000: (14, "siege"),
    403000: (15, "college"), 416000: (16, "trap"), 404000: (17, "warehouse"), 417000: (18, "watchtower"), 402000: (19, "embassy"),
    401000: (20, "market"), 427000: (21, "square"), 407000: (22, "warhall"), 428000: (23, "fountain"), 429000: (24, "smithy"),
    400000: (2001, "castle"), 419000: (2002, "wall"),
}
FARM, SAWMILL, IRON_MINE, SILVER_MINE, TENT, HOSPITAL, BARRACKS, STABLE, ARCHERY, SIEGE, COLLEGE, TRAPS, WAREHOUSE, WATCHTOWER, \
    EMBASSY, MARKET, SQUARE, WAR_HALL, FOUNTAIN, SMITHY, CASTLE, WALL = BUILDINGS
RARE = (IRON_MINE, SILVER_MINE)
OPENS = {FOUNTAIN: 6, SMITHY: 10}  # stand there from the start, but closed below that castle level

# kinds of goals (completeType); the client picks by them where "go" leads
PAGE, RAISE, OUTPUT, BUILD, CLEAR, LEVEL_3, GATHER, TRAIN = range(8)
RAID, SCOUT, MONSTERS, MONSTER, RUINS, RESEARCH, LEVEL_4, STRONG_MONSTER = 9, 10, 11, 12, 16, 21, 22, 23
DONATE, OUTER, TALENTS, ALLIANCE, FORGE, WISH, WORLD, ACTIVITY = 46, 58, 60, 61, 62, 63, 64, 65


def two_digits(value):
    step = 10 ** max(0, len(str(int(value))) - 2)
    return round(value / step) * step


def mission(code, kind, text, icon, lv, goal=1, value1=None, value2=0, go=0, overlay="", target=None):
    """A text is followed by its description, unless another one is named. What a mission pays follows its level."""
    stock = two_digits(1000 * 1.25 ** lv)
    return {
        "code": code, "order": 0, "name": text, "target": target or text + 1, "para2": goal, "completeType": kind,
        "completeValue1": goal if value1 is None else value1, "completeValue2": value2, "go": go, "lv": lv, "lastCode": 0, "nextCode": 0,
        "icon1": f"quest_{icon}_icon1", "icon2": overlay and f"quest_{overlay}_icon2",
        "exp": two_digits(40 * lv ** 2), "gold": 0, "food": stock, "wood": stock, "rewardshow": "food",
    }


def building_text(building, kind):
    return 6500000 + 10 * list(BUILDINGS).index(building) + kind


def raising(building, level):
    number, icon = BUILDINGS[building]
    row = mission(2100000 + 100 * number + level, RAISE, building_text(building, 1), icon, max(level, OPENS.get(building, 0)), level, building, level, building,
                  "upgrade", building_text(building, 2))
    return row | {"gold": 20 * level, "rewardshow": "gold"} if building == CASTLE else row


def building(code, lv):
    place, icon = BUILDINGS[code]
    return mission(2100001 + 100 * place, BUILD, building_text(code, 0), icon, lv, value2=code, overlay="build",
                   target=building_text(code, 2))


def training(hall, lv, count, code):
    """The training screen chooses a rank by the level, which fits only below 4 and from 10 on."""
    row = mission(code, TRAIN, 6500300 + 10 * (BUILDINGS[hall][0] - 11), BUILDINGS[hall][1], lv, count, go=hall)
    return row | {"lv": lv if lv >= 10 else min(lv, 3)}


def monster(level, lv, code=None, kind=MONSTER):
    return mission(code or 2203200 + level, kind, 6500700 + level, "monster", lv, value1=level, overlay="attack", target=6500700)


def clearing(code, lv, site):
    return mission(code, CLEAR, 6500400, "land", lv, go=site)


def research(code, lv, text, count=1, study=0):
    """All levels studied, or those of one study."""
    return mission(code, RESEARCH, text, "college", lv, count, value2=study)


def linked(rows):
    for row, after in zip(rows, rows[1:]):
        row["nextCode"], after["lastCode"] = after["code"], row["code"]
    return rows


def castle_needs(level):
    needs = next(row["building"] for row in read("tempBuilding") if row["code"] == str(CASTLE))
    return [tuple(map(int, need.split(","))) for need in needs.split("|")[level - 1].split(";")]


# what the main line asks at a castle level, before it asks for the next one
STORY = {
    1: [building(FARM, 1), building(SAWMILL, 1), building(BARRACKS, 1), training(BARRACKS, 1, 20, 2201101)],
    2: [building(STABLE, 2), training(STABLE, 2, 20, 2201201), building(HOSPITAL, 2), building(TENT, 2)],
    3: [building(COLLEGE, 3), research(2402501, 3, 6500410, study=700100), research(2402502, 3, 6500412, study=700200),
        building(SQUARE, 3), building(ARCHERY, 3), training(BARRACKS, 3, 60, 2201102), monster(1, 3)],
    4: [clearing(2103101, 4, 43), building(SIEGE, 4), training(ARCHERY, 4, 100, 2201301), monster(2, 4, 2203101)],
    5: [building(EMBASSY, 5), building(TRAPS, 5), training(STABLE, 5, 100, 2201202), monster(3, 5, 2510404)],
    6: [building(MARKET, 6), research(2402601, 6, 6500414, 5), mission(2203401, RUINS, 6500420, "ruins", 6)],
    7: [training(SIEGE, 7, 100, 2201401), monster(5, 7)],
    8: [building(WAR_HALL, 8)],
    9: [research(2402602, 9, 6500414, 10)],
    10: [building(IRON_MINE, 10), mission(2205101, FORGE, 6500422, "smithy", 10, go=SMITHY) | {"rewards": "500000,2"},
         training(BARRACKS, 10, 1000, 2201103), monster(8, 10)],
    12: [research(2402603, 12, 6500414, 20), monster(10, 12)],
    14: [training(ARCHERY, 14, 1500, 2201302), monster(12, 14)],
    15: [building(SILVER_MINE, 15)],
    17: [research(2402604, 17, 6500414, 40), monster(15, 17)],
    20: [training(STABLE, 20, 3000, 2201203), monster(18, 20)],
    22: [research(2402605, 22, 6500414, 70), monster(20, 22)],
    25: [training(SIEGE, 25, 5000, 2201402), monster(22, 25)],
    27: [research(2402606, 27, 6500414, 100), monster(25, 27)],
    29: [monster(28, 29)],
    30: [monster(30, 30)],
}


def main_line():
    rows = []
    for level in range(1, 31):
        rows += STORY.get(level, [])
        if level < 30:
            rows += [raising(need, least) for need, least in castle_needs(level + 1) if least > 1] + [raising(CASTLE, level + 1)]
    for place, row in enumerate(rows):
        row["order"] = 1
        if not row["gold"]:
            row["rewardshow"] = "wood" if place % 2 else "food"
    return linked(rows)


def steps(code, kind, text, icon, goals, **more):
    """A chain of the same goal with growing numbers: (level, number) pairs."""
    return linked([mission(code + n, kind, text, icon, lv, goal, **more) for n, (lv, goal) in enumerate(goals)])


def side_missions(main):
    taken = {row["code"] for row in main}
    chains = []
    for code in BUILDINGS:
        if code in (CASTLE, WALL):
            continue
        levels = (2, 3, 4, 5, 6, 8, 10, 12, 15, 18, 20, 22, 25, 28, 30) if code in (FARM, SAWMILL) else (5, 10, 15, 20, 25, 30)
        rows = [raising(code, level) for level in levels if level >= 15 or code not in RARE]
        chains.append(linked([row for row in rows if row["code"] not in taken]))
    hourly = [(3, 1000), (6, 5000), (10, 20000), (15, 60000), (20, 150000), (28, 400000)]
    amounts = [(2, 5000), (4, 20000), (6, 100000), (10, 500000), (15, 2000000), (22, 10000000)]
    chains += [
        steps(2104101, OUTPUT, 6500430, "farm", hourly, value2=FARM, go=FARM),
        steps(2104201, OUTPUT, 6500432, "sawmill", hourly, value2=SAWMILL, go=SAWMILL),
        steps(2105101, BUILD, 6500434, "farm", [(2, 3), (4, 5), (8, 8)], value2=FARM, overlay="build"),
        steps(2105201, BUILD, 6500436, "sawmill", [(2, 3), (4, 5), (8, 8)], value2=SAWMILL, overlay="build"),
        steps(2105301, LEVEL_3, 6500438, "farm", [(3, 3)], value2=FARM, go=FARM, overlay="upgrade"),
        steps(2105401, LEVEL_4, 6500440, "sawmill", [(4, 3)], value2=SAWMILL, go=SAWMILL, overlay="upgrade"),
        steps(2105501, OUTER, 6500442, "land", [(1, 4), (3, 8), (6, 15), (10, 22), (15, 30)], overlay="build"),
        steps(2204101, GATHER, 6500444, "farm", amounts, value2=10001, overlay="food"),
        steps(2204201, GATHER, 6500446, "sawmill", amounts, value2=10002),
        steps(2204301, GATHER, 6500448, "iron_mine", [(10, 20000), (15, 200000), (22, 1000000)], value2=10003),
        steps(2204401, GATHER, 6500450, "mithril_mine", [(15, 10000), (20, 100000), (26, 500000)], value2=10004),
        steps(2203301, MONSTERS, 6500452, "monster", [(3, 5), (5, 20), (8, 50), (12, 150), (18, 500), (25, 1000)], overlay="attack"),
        steps(2203402, RUINS, 6500454, "ruins", [(7, 5), (10, 20), (15, 50), (22, 100)]),
        steps(2203501, SCOUT, 6500456, "scout", [(5, 1), (8, 10), (14, 30)]),
        steps(2203601, RAID, 6500458, "bigcastle", [(6, 1), (10, 10), (16, 50), (24, 200)], overlay="attack"),
        steps(2205201, WISH, 6500460, "fountain", [(6, 3), (8, 20), (12, 100)], go=FOUNTAIN),
        [clearing(2900201, 5, 40)], [clearing(2900202, 10, 53)], [clearing(2900203, 15, 51)],
        [mission(2900101, PAGE, 6500462, "gift", 1) | {"gold": 100}], [mission(2900102, PAGE, 6500464, "gift", 1) | {"gold": 100}],
    ]
    return sum(chains, [])


def chapters():
    """Six missions a chapter, in the order of their codes."""
    rows = [
        # a new lord
        raising(CASTLE, 2), building(STABLE, 2), training(STABLE, 2, 20, 0), raising(FARM, 2), raising(WALL, 2),
        mission(0, TALENTS, 6500470, "talent", 2, 3),
        # a growing city
        raising(CASTLE, 3), building(HOSPITAL, 2), building(COLLEGE, 3), research(0, 3, 6500414, 2),
        mission(0, BUILD, 6500434, "farm", 3, 4, value2=FARM, overlay="build"), clearing(0, 3, 38),
        # the first march
        training(BARRACKS, 3, 60, 0), monster(1, 4), monster(2, 4), mission(0, WORLD, 6500472, "harvest", 4, 20000),
        mission(0, MONSTERS, 6500452, "monster", 5, 5, overlay="attack"), raising(CASTLE, 5),
        # banners united
        mission(0, ALLIANCE, 6500474, "union", 6), raising(EMBASSY, 5), mission(0, DONATE, 6500476, "union", 6, 5),
        mission(0, WORLD, 6500472, "harvest", 6, 100000), monster(5, 7, kind=STRONG_MONSTER), raising(CASTLE, 7),
        # steel and glory
        raising(BARRACKS, 8), mission(0, RUINS, 6500454, "ruins", 8, 5), monster(8, 9), mission(0, ACTIVITY, 6500478, "gift", 8),
        raising(CASTLE, 10), mission(0, FORGE, 6500422, "smithy", 10, go=SMITHY),
        # the road to the crown
        building(IRON_MINE, 10), training(SIEGE, 10, 500, 0), mission(0, TALENTS, 6500470, "talent", 10, 40),
        mission(0, WORLD, 6500472, "harvest", 10, 500000), monster(10, 11, kind=STRONG_MONSTER), raising(CASTLE, 12),
    ]
    return [row | {"code": code} for code, row in enumerate(rows, 3000001)]


COLUMNS = ("code order name target para2 completeType completeValue1 completeValue2 go lv lastCode nextCode icon1 icon2 "
           "exp gold food wood rewardshow rewards").split()
main = main_line()
write("taskConfig", COLUMNS, sorted(main + side_missions(main) + chapters(), key=lambda row: row["code"]))
