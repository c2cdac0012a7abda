#!/usr/bin/env python3
"""Writes tempBuilding.tsv and tempBuildingLevelUp.tsv: what every building costs, needs and gives at levels 1 to 30."""
from math import ceil, exp, log
from rows import read, write

LEVELS = range(1, 31)


def curve(points):
    """Values for levels 1 to 30 through the given ones, growing smoothly in between (monotone cubic, both axes logarithmic)."""
    x, y = [log(level) for level in points], [log(value) for value in points.values()]
    slope = [(b - a) / (d - c) for a, b, c, d in zip(y, y[1:], x, x[1:])]
    tangent = [slope[0], *(2 * a * b / (a + b) for a, b in zip(slope, slope[1:])), slope[-1]]

    def at(level):
        i = max(k for k in range(len(slope)) if k == 0 or x[k] < log(level))
        width = x[i + 1] - x[i]
        t = (log(level) - x[i]) / width
        return (y[i] * (1 + 2 * t) * (1 - t) ** 2 + y[i + 1] * t * t * (3 - 2 * t)
                + width * t * (1 - t) * (tangent[i] * (1 - t) - tangent[i + 1] * t))
    return [round(exp(at(level))) for level in LEVELS]


INSIDE = curve({1: 100, 2: 140, 3: 209, 5: 604, 10: 14300, 20: 778102, 30: 10726798})


def opening(level):
    """Costs of a resource that the city doesn't produce before the given castle level: none until then, in full at level 30."""
    return [100] + [round(INSIDE[n - 1] * max(0, n - level) / (30 - level)) for n in LEVELS[1:]]


CURVES = {
    1001: INSIDE,                                                                                       # food and wood inside the walls
    1101: curve({1: 100, 2: 140, 3: 196, 5: 470, 10: 12870, 20: 1045939, 30: 14419154}),                # food and wood outside
    1012: opening(10),                                                                                  # iron
    1013: opening(15),                                                                                  # silver
    1002: curve({1: 100, 2: 140, 3: 300, 5: 2130, 10: 24056, 20: 247982, 30: 661443}),                  # time of the castle
    1003: curve({1: 100, 2: 140, 3: 300, 5: 1172, 10: 13344, 20: 86446, 30: 467815}),                   # time of the others
}

CASTLE, MARKET, EMBASSY, COLLEGE, WAREHOUSE, WAR_HALL = 400000, 401000, 402000, 403000, 404000, 407000
TENT, HOSPITAL, SILVER_MINE, SAWMILL, IRON_MINE, FARM = range(410000, 416000, 1000)
TRAP_WORKSHOP, WATCHTOWER, DRILL_GROUND, WALL = range(416000, 420000, 1000)
BARRACKS, STABLE, ARCHERY, SIEGE, SQUARE, FOUNTAIN, BLACKSMITH = range(423000, 430000, 1000)
TAVERN, MATRIX, STATUE = 431000, 435000, 436000
OUTER = (TENT, HOSPITAL, SILVER_MINE, SAWMILL, IRON_MINE, FARM)
HALLS = (BARRACKS, STABLE, ARCHERY, SIEGE)

# most of a kind; castle level to build one; food, wood and seconds of level 1; power in percent of the castle's
BUILDINGS = {
    CASTLE:        (1, 0, 2800, 2800, 200, 100),
    MARKET:        (1, 6, 900, 1200, 150, 25),
    EMBASSY:       (1, 3, 700, 900, 120, 30),
    COLLEGE:       (1, 3, 800, 800, 120, 50),
    WAREHOUSE:     (1, 0, 600, 900, 100, 25),
    WAR_HALL:      (1, 8, 1200, 1200, 180, 40),
    TENT:          (8, 2, 80, 80, 30, 6),
    HOSPITAL:      (6, 2, 100, 80, 30, 6),
    SILVER_MINE:   (6, 15, 160, 160, 30, 8),
    SAWMILL:       (8, 0, 100, 0, 20, 5),
    IRON_MINE:     (8, 10, 120, 120, 30, 6),
    FARM:          (8, 0, 0, 100, 20, 5),
    TRAP_WORKSHOP: (1, 4, 700, 900, 120, 35),
    WATCHTOWER:    (1, 0, 500, 700, 90, 25),
    DRILL_GROUND:  (1, 8, 1200, 1200, 180, 40),
    WALL:          (1, 0, 1000, 1200, 150, 80),
    BARRACKS:      (1, 0, 400, 500, 60, 40),
    STABLE:        (1, 2, 500, 500, 60, 40),
    ARCHERY:       (1, 3, 500, 600, 90, 40),
    SIEGE:         (1, 4, 600, 700, 90, 40),
    SQUARE:        (1, 3, 900, 900, 120, 40),
    FOUNTAIN:      (1, 0, 500, 500, 90, 20),
    BLACKSMITH:    (1, 0, 800, 800, 120, 30),
}
# without levels: ship, black store, workshop and statue have screens of their own, one building is never drawn
PLAIN = (430000, TAVERN, 432000, 433000, 434000, MATRIX, STATUE)

# what the castle needs at one level lower besides the wall
CASTLE_NEEDS = {3: FARM, 4: SAWMILL, 5: BARRACKS, 6: WAREHOUSE, 7: COLLEGE, 8: TENT, 9: HOSPITAL, 10: STABLE, 12: FARM, 13: SIEGE,
                14: WAREHOUSE, 15: BARRACKS, 17: COLLEGE, 18: SILVER_MINE, 19: HOSPITAL, 20: TRAP_WORKSHOP, 21: SAWMILL, 23: TENT,
                24: STABLE, 25: SIEGE, 26: FARM, 27: COLLEGE, 28: SILVER_MINE, 29: WAREHOUSE, 30: TRAP_WORKSHOP}
LEADER = {MARKET: EMBASSY, WAR_HALL: EMBASSY, TRAP_WORKSHOP: WALL}      # grows behind this building instead of the castle

# ring buttons: offered at any time, offered only to an idle building
BUTTONS = {CASTLE: ((6, 7), ()), MARKET: ((14,), (40,)), EMBASSY: ((16, 17), ()), COLLEGE: ((15,), ()), WAREHOUSE: ((45,), ()),
           WAR_HALL: ((13,), ()), HOSPITAL: ((), (23,)), SILVER_MINE: ((), (33, 34)), SAWMILL: ((), (25, 26)),
           IRON_MINE: ((), (29, 30)), FARM: ((), (21, 22)), TRAP_WORKSHOP: ((), (10,)), WATCHTOWER: ((18,), ()), WALL: ((19,), ()),
           **dict.fromkeys(HALLS, ((), (3,))), SQUARE: ((39,), ()), FOUNTAIN: ((27,), ()), BLACKSMITH: ((5,), (4,))}
WORKING = (COLLEGE, HOSPITAL, TRAP_WORKSHOP, BLACKSMITH, *HALLS)
PLAIN_BUTTONS = {TAVERN: "0;35,36,41,42", MATRIX: "0;44,43"}

SOLDIERS = (1, 4, 7, 10, 13, 16, 19, 22, 26, 30)                        # building levels that open the next troop
TRAPS = (1, 2, 3, 6, 8, 10, 14, 16, 18, 20, 22, 24, 27, 29, 30)

ARMS = {int(arms["code"]): arms["name"] for arms in read("tempArms")}
HELP = read("allianceHelpConfig")                                       # by embassy level, from 0

POWER = curve({1: 27, 2: 72, 30: 233280})


def rounded(value):
    """Two leading digits are enough for a figure that players compare."""
    step = 10 ** max(0, len(str(int(value))) - 2)
    return round(value / step) * step


def output(level):
    return rounded(100 * level ** (1 + 0.3 * log(level)))


def iron(level):
    return rounded(output(level) / 6)


def silver(level):
    return rounded(output(level) / 24)


def protected(share):
    return lambda level: rounded(100 * output(level) / share)


def troops(code):
    """Building levels and the soldiers or traps that they open."""
    levels = SOLDIERS if code in HALLS else TRAPS if code == TRAP_WORKSHOP else ()
    return {level: code * 100 + tier for tier, level in enumerate(levels, 1)}


def opens(code):
    """The name of what opens at a level; text 10, a blank, is how the training screens tell that nothing does."""
    return lambda level: ARMS.get(troops(code).get(level), "10")


def revealed(level):
    return str(6000570 + level if level < 15 or level % 2 == 0 else 10)


def producer(icon, amount):
    return [(6000501, icon, amount), (6000502, "small_404000_icon1", lambda level: 10 * amount(level))]


# the figures of each level: title text, icon, value (a number, or a text id in a text)
FIGURES = {
    FARM: producer("common_icon_food", output),
    SAWMILL: producer("common_icon_wood", output),
    IRON_MINE: producer("common_icon_iron", iron),
    SILVER_MINE: producer("common_icon_silver", silver),
    WALL: [(6000503, "small_416000_icon1", lambda n: rounded(500 * n * (1 + n / 15))),
           (6000504, "small_419000_icon1", lambda n: 5000 + 1000 * n)],
    TENT: [(6000505, "small_410000_icon1", lambda n: 20 * n), (6000506, "small_time_icon1", lambda n: ceil(n / 2))],
    HOSPITAL: [(6000507, "small_411000_icon1", lambda n: rounded(200 * n * (1 + n / 10)))],
    WAREHOUSE: [(102211, "common_icon_food", protected(1)), (102209, "common_icon_wood", protected(1)),
                (102210, "common_icon_iron", protected(6)), (102208, "common_icon_silver", protected(24))],
    MARKET: [(6000508, "small_401000_icon1", lambda n: rounded(5000 * n * (1 + n / 5))), (102220, "icon_gold", lambda n: 40 - n)],
    EMBASSY: [(6000509, "small_402000_icon1", lambda n: n + 2),
              (6000510, "small_time_icon1", lambda n: 27 + 3 * n),
              (6000511, "small_423000_icon1", lambda n: int(HELP[n]["reinforcements"]))],
    WAR_HALL: [(6000512, "small_407000_icon1", lambda n: rounded(5000 * n * (1 + n / 6)))],
    SQUARE: [(6000513, "small_427000_icon1", lambda n: rounded(1500 * n * (1 + n / 20)))],
    FOUNTAIN: [(6000514, "small_428000_icon1", lambda n: 3 + n // 3)],
    BLACKSMITH: [(6000520, "small_429000_icon1", lambda n: n)],
    TRAP_WORKSHOP: [(6000516, None, opens(TRAP_WORKSHOP))],
    WATCHTOWER: [(6000517, None, revealed)],
    **{hall: [(6000515, None, opens(hall))] for hall in HALLS},
}
IN_CODEINFO = (FARM, SAWMILL, IRON_MINE, SILVER_MINE, TENT, EMBASSY, SQUARE)
TOTAL = {TENT: 6000518, HOSPITAL: 6000519}      # second detail: the sum over all buildings of the kind, filled in by the screen

STANDING = (WAREHOUSE, WATCHTOWER, DRILL_GROUND, WALL, FOUNTAIN, BLACKSMITH)      # never on the build panel
NAMES = {COLLEGE: 102003, WAREHOUSE: 102004, HOSPITAL: 102009, TRAP_WORKSHOP: 102014,
         BARRACKS: 102020, STABLE: 102021, ARCHERY: 102022, SIEGE: 102023, STATUE: 105875}


def needs(code, level):
    if code == CASTLE:
        also = f";{CASTLE_NEEDS[level]},{level - 1}" if level in CASTLE_NEEDS else ""
        return f"{WALL},{level - 1}{also}"
    opened = BUILDINGS[code][1]
    if level == 1:
        return f"{CASTLE},{opened}"
    if code in LEADER:
        return f"{LEADER[code]},{level}"
    return f"{CASTLE},{max(level, opened)}"


def per_level(make):
    return "|".join(str(make(level)) for level in LEVELS)


def information(code):
    def cell(value):
        return value if isinstance(value, str) else f"102200,{value}"
    figures = FIGURES.get(code, [])
    titles = ";".join(map(str, [102203, *(title for title, _, _ in figures), 102163]))
    return titles + "|" + per_level(lambda n: ";".join(
        cell(value) for value in [n, *(value(n) for _, _, value in figures), power(code, n)]))


def power(code, level):
    return ceil(POWER[level - 1] * BUILDINGS[code][5] / 100)


def details(code):
    figures = [figure for figure in FIGURES.get(code, []) if figure[1]]
    if code in TOTAL:
        figures.insert(1, (TOTAL[code], *figures[0][1:]))
    return figures and per_level(lambda n: ";".join(f"{icon},{title},{value(n)}" for title, icon, value in figures))


def buttons(code):
    always, idle = BUTTONS.get(code, ((), ()))
    lists = [(1, 2, *idle, *always), (1, 8, 9, *always)]
    if code in WORKING:
        lists.append(lists[1])
    return "|".join(f"{status};{','.join(map(str, ids))}" for status, ids in enumerate(lists))


def texts(code):
    """Name, description, line on the build panel, line on the upgrade panel."""
    if code == CASTLE:
        return 102000, 102025, 102050, 102075
    first = 6000000 + (code // 1000 - 400) * 10
    return NAMES.get(code, first + 1), first + 2, "" if code in STANDING else first + 3, first + 4


def row(code):
    _, _, food, wood, time, _ = BUILDINGS[code]
    name, description, destip, tip = texts(code)
    inside = code not in OUTER
    result = {
        "code": code, "name": name, "description": description, "destip": destip, "tip": tip,
        "pic": f"pic{code}", "num": BUILDINGS[code][0], "building": per_level(lambda n: needs(code, n)),
        "food": food, "foodtypeid": 1001 if inside else 1101, "wood": wood, "woodtypeid": 1001 if inside else 1101,
        "time": time, "timetype": 1002 if code == CASTLE else 1003,
        "information": information(code), "currentInfo": details(code) or "",
        "openArms": "|".join(f"{level};{troop}" for level, troop in troops(code).items()), "buildingStatus": buttons(code),
    }
    if inside:
        result |= {"iron": round(wood * 0.0953), "irontypeid": 1012, "silver": round(wood * 0.006), "silvertypeid": 1013}
    if code in IN_CODEINFO:
        result["codeinfo"] = per_level(lambda n: ";".join(str(value(n)) for _, _, value in FIGURES[code]))
    if code in (WAR_HALL, DRILL_GROUND):
        result["item"] = "|".join(f"{200009 if code == WAR_HALL else 200008};{ceil(n / 3)}" for n in LEVELS[:-1])
    return result


COLUMNS = ("code name description destip tip pic num building item food foodtypeid wood woodtypeid iron irontypeid silver silvertypeid "
           "time timetype information codeinfo currentInfo openArms buildingStatus").split()
plain = [{"code": code, "name": texts(code)[0], "num": 1, "buildingStatus": PLAIN_BUTTONS.get(code, "")} for code in PLAIN]
write("tempBuilding", COLUMNS, sorted([*map(row, BUILDINGS), *plain], key=lambda row: row["code"]))
write("tempBuildingLevelUp", ["typeid", "lv"], [{"typeid": curve, "lv": "|".join(map(str, values))} for curve, values in CURVES.items()])
