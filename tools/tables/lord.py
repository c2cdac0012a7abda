#!/usr/bin/env python3
"""Writes what a lord grows by: tempLordExp, tempLordScience and tempDailyQuestReward."""
from rows import write

EXP = [300, 800, 1600, 3200, 6400, 12800, 25000, 34000, 45000, 60000, 75000, 98200, 121000, 150000, 200000, 264000, 282000, 316000,
       360000, 445000, 540000, 581000, 637000, 745000, 880000, 920000, 1050000, 1130000, 1310000, 1860000, 2650000, 2980000, 3820000,
       4320000, 6850000, 8740000, 9830000, 11800000, 13600000, 16300000, 18700000, 21500000, 24700000, 29600000, 34000000, 39100000,
       45000000, 51800000, 59600000, 0]
POWER = [30, 60, 135, 270, 540, 1080, 1620, 2430, 3159, 4107, 5339, 6941, 9023, 11730, 15249, 19824, 25771, 33502, 43553, 52264, 62717,
         75260, 90312, 108374, 130049, 156059, 187271, 224725, 269670, 323604, 388325, 446574, 513560, 590594, 679183, 781060, 898219,
         1032952, 1187895, 1366079, 1570991, 1728090, 1900899, 2090989, 2300088, 2530097, 2783107, 3061418, 3367560, 3704316]
# last level of a band, and the items that each of its levels brings
REWARDS = {
    2: "",
    3: "200590,1;200300,1;200330,1;200353,1;200004,1;200361,1",
    4: "200300,1;200330,1;200353,1;200560,1;200004,1;200361,1",
    5: "200300,2;200330,2;200353,1;200560,1;200004,1;200361,1",
    6: "200301,1;200331,1;200353,1;200560,1;200004,1;200361,1",
    8: "200301,1;200331,1;200353,1;200560,1;200380,1;200361,1",
    9: "200301,2;200331,2;200353,1;200560,2;200380,1;200361,1",
    10: "200301,2;200331,2;200353,1;200560,2;200380,1;200362,1",
    11: "200302,1;200332,1;200353,1;200560,2;200380,1;200362,1",
    16: "200302,1;200332,1;200353,1;200560,2;200031,10;200362,1",
    17: "200303,1;200333,1;200353,1;200561,1;200414,1;200362,1",
    18: "200303,2;200333,2;200353,1;200561,1;200416,1;200362,1",
    19: "200303,3;200333,3;200353,1;200561,1;200418,1;200362,1",
    20: "200303,3;200333,3;200353,1;200561,2;200422,1;200362,1",
    23: "200303,3;200333,3;200353,1;200561,2;200427,1;200362,1",
    24: "200303,3;200333,3;200353,1;200561,2;200450,1;200362,1",
    25: "200303,5;200333,5;200353,1;200562,1;200450,1;200362,1",
    30: "200303,5;200333,5;200353,1;200562,1;200202,1;200362,1",
    39: "200305,1;200335,1;200353,1;200562,1;200202,1;200362,1",
    50: "200305,2;200335,2;200353,1;200562,1;200202,1;200362,1",
}
# last level of a band, and the skill points that each of its levels adds
POINTS = {10: 3, 20: 4, 30: 5, 40: 6, 50: 7}

# Talents by tree: number, buff, its percent a level, the talents that unlock it (any one at its highest level).
# An active skill has no buff but its values and the hours until it can be used again.
COMBAT = """
00 8011 2
01 8037 1    00
02 8042 1    00
03 8030 1    01 02
04 8031 1    03
05 8033 1    03
06 8032 1    03
07 8038 1    04
08 8040 1    05
09 8039 1    06
10 active 20%|60 48 07 08 09
11 8043 1    10
12 8045 1    10
13 8044 1    10
14 8036 2    11 12 13
15 8037 1.5  14
16 8042 1.5  14
17 8030 1.5  15 16
18 8031 1.5  17
19 8033 1.5  17
20 8032 1.5  17
21 8038 1.5  18
22 8040 1.5  19
23 8039 1.5  20
24 8057 1    21 22 23
25 8118 1    24
26 8119 1    24
27 active 25% 72 25 26
"""
DEVELOP = """
00 8014 1
01 8001 2    00
02 8002 2    00
03 8054 1    01 02
04 8004 2    03
05 8005 2    03
06 8011 2    04 05
07 active 5 24 06
08 8001 3    07
09 8002 3    07
10 8006 3    08 09
11 8014 1.5  10
12 8007 3    10
13 8004 3    10
14 8054 1.5  11
15 8009 3    12
16 8005 3    13
17 8008 3    14 15 16
18 8135 2    17
19 8055 1    18
20 active 4 48 18
"""
SUPPORT = """
00 8029 2
01 8016 2    00
02 8140 2    00
03 8012 2    01 02
04 8013 2    03
05 8026 2    03
06 8036 1    04 05
07 active "" 24 06
08 8029 3    07
09 8016 3    07
10 8056 1    08 09
11 8140 3    10
12 8026 3    10
13 8013 3    11
14 8012 3    12
15 8055 1    14
16 8057 1    13 14
17 8261 1    16
18 8035 2    16
19 active 30% 48 18
"""
UNPLACED = (611900, 621500, 621700)        # stand on no tree, so no talent leads on to them


def levels(bands):
    """The value of every level of a table by bands."""
    return [next(value for last, value in bands.items() if level <= last) for level in range(1, max(bands) + 1)]


def talents(tree, lines):
    rows = []
    for line in lines.split("\n")[1:-1]:
        number, kind, *values = line.split()
        code = 600000 + tree * 10000 + int(number) * 100
        text = code // 100 - 6000           # 0 to 27, 100 to 120, 200 to 219
        row = {"code": code, "icon": f"skill2_{code}", "max_lv": 5, "cdTime": 0, "nextskill": [],
               "name": 129000 + text if text < 6 else 6502000 + text, "description": 130000 + text if text < 6 else 6502500 + text}
        if kind == "active":
            skill, hours, *after = values
            row |= {"buff": 0, "bufftype": 0, "base": 1, "add": 1, "max_lv": 1, "skill": skill.strip('"'), "cdTime": int(hours) * 3600000}
        else:
            percent, *after = values
            row |= {"buff": kind, "bufftype": 1, "base": round(float(percent) * 100), "add": round(float(percent) * 100)}
        before = [rows[int(other)] for other in after]
        row["condition_skill"] = "|".join(f"{other['code']};{other['max_lv']}" for other in before)
        for other in before if code not in UNPLACED else []:
            other["nextskill"].append(str(code))
        rows.append(row)
    return [row | {"nextskill": ",".join(row["nextskill"])} for row in rows]


def boxes(level):
    """The nine boxes of daily points: odd ones hold food and wood, even ones experience and items."""
    def stock(first, more, also=""):
        amount = first + more * (level - 1)
        return f"food,{amount};wood,{amount}{also}"
    return {
        "lv": level,
        "re1": stock(16800, 1200),
        "re2": f"exp,{1800 + 200 * level};200560,10;200061,2",
        "re3": stock(35200, 2400),
        "re4": f"exp,{3000 + 200 * level};200071,2;201270,2;201312,3",
        "re5": stock(53600, 3600, ";200207,1"),
        "re6": f"exp,{4000 + 400 * level if level > 1 else 4000};200560,20;200061,4",
        "re7": stock(72000, 4800),
        "re8": f"exp,{4800 + 400 * level};200071,2;201271,1",
        "re9": stock(90400, 6000, ";200360,2"),
    }


points = 0
lords = []
for level, (exp, power, reward, more) in enumerate(zip(EXP, POWER, levels(REWARDS), levels(POINTS)), 1):
    points += more
    lords.append({"lv": level, "exp": exp, "power": power, "skillpoints": points, "reward": reward})

write("tempLordExp", ["lv", "exp", "power", "skillpoints", "reward"], lords)
write("tempLordScience", "code name description icon buff bufftype base add max_lv condition_skill nextskill skill cdTime".split(),
      talents(0, COMBAT) + talents(1, DEVELOP) + talents(2, SUPPORT))
write("tempDailyQuestReward", ["lv", *(f"re{n}" for n in range(1, 10))], map(boxes, range(1, 31)))
