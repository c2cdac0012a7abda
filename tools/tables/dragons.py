#!/usr/bin/env python3
"""Writes the dragons: the tempDragon tables, and their texts from 6520000 on."""
from rows import put, write

texts = {}


def text(number, words):
    texts[6520000 + number] = words
    return 6520000 + number


DRAGONS = [("Ember", "The first of them all. Its breath keeps a whole smithy warm."),
           ("Brook", "Swims up rivers at night and hums to the millers."),
           ("Moss", "Sleeps for years under a wood, and the wood grows."),
           ("Frost", "Comes down from the mountains when the lakes freeze over."),
           ("Gale", "Nobody has ever outrun its shadow."),
           ("Dusk", "Speaks seldom, and always the truth."),
           ("Dawn", "Whoever rides it sees the morning first.")]
SKILLS = [("Flame", "Burns the first rank of an enemy."), ("Scales", "Shields the soldiers behind it."),
          ("Roar", "Frightens horses."), ("Sweep", "Clears a way with its tail."),
          ("Keen Eye", "Finds the weak spot."), ("Fury", "Strikes harder the longer a battle lasts.")]
TALENTS = [("Strong Wings", 8035, 6), ("Thick Hide", 8119, 6), ("Hot Breath", 8118, 6), ("Great Heart", 8139, 6),
           ("Good Nose", 8353, 3), ("Hoard", 8003, 3), ("Dragon's Call", 8036, 1)]
LEVELS = 35
EXP = {1: (300, 500, 1000, 1500, 2500, 5000), 10: (2900, 3300, 5500, 8700, 13600, 136000)}  # by quality


def kinds():
    for n, (name, about) in enumerate(DRAGONS):
        icon = f"dragon_{109000 + n}"
        yield {"id": 109000 + n, "name": text(n, name), "desc": text(20 + n, about),
               "get_desc": text(40 + n, f"{name} hatches once you have its egg."),
               "egg_name": text(60 + n, f"{name}'s Egg"), "egg_id": 210500 + n if n else 0,
               "egg_piece_id": f"{210520 + n};50" if n else "", "egg_icon": f"{icon}_egg", "head_icon": f"{icon}_head",
               "talk_icon": f"{icon}_talk", "march_pic": f"{icon}_march", "model": icon, "texture": icon,
               "spine_name": icon, "package_name": icon, "modelScale": ".7" if n > 4 else "", "attFrame": 9,
               "moveFrame": 9, "hatch_time": 57600 if n else 3600, "communicate_time": "14400|28800|86400|172800",
               "communicate_cond": "0|0|0|0", "gift": "|".join(str(210540 + 5 * n + i) for i in range(5)),
               "hold_crit": "2;10", "nickname_cost": 200, "order": n + 1,
               "reputation_condition": f"{1000 * n};3" if n else "", "resource_type": n % 3,
               "skill": "|".join(str(4906101 + i) for i in range(len(SKILLS) - (n == 0))),
               "skill_slot_quality": "3|3|3|3|3|4", "skill_unlock_lv": "5|15|20|25|30|35",
               "talentskill_init": 4906101, "function_on": "all"}


def levels():
    for n in range(len(DRAGONS)):
        for level in range(1, LEVELS + 1):
            code = 4907100 + 100 * n + level
            yield {"id": code, "base_id": 109000 + n, "level": level,
                   "nextLevelItemId": code + 1 if level < LEVELS else 0, "attack": 900 + 100 * level,
                   "att_distance": 10, "att_interval": 1, "crit_rate": 5 + level // 5, "crit_damage": 200,
                   "first_target": 7, "exp": 2000 + (level - 1) * (level + 1) * 34600 // 24, "exp_once": 100 * level,
                   "exp_gold": 10, "exp_resource": f"{n % 3};{1000 * level}",
                   "level_item": f"210488;{2 + (level - 1) * (level + 1) * 34 // 24}", "friendship": 100 * level,
                   "friendship_decrease_time": 86400, "communicate_cooltime": "14400|28800|86400|172800",
                   "communicate_friendship": "10|20|60|120"}


def skills():
    for n, (name, about) in enumerate(SKILLS):
        yield {"id": 4906101 + n, "name": text(80 + n, name), "desc": text(100 + n, about),
               "desc_long": text(120 + n, f"{about} It grows with each level."), "icon": f"dragonskill_{n + 1}",
               "born_dragon": 109000 + n, "skill_learn_object": "|".join(str(109000 + i) for i in range(len(DRAGONS))),
               "type": n % 3, "quality": n, "is_special": int(n == len(SKILLS) - 1), "isShowInList": 1, "init_lv": 1,
               "maxlv": 10, "unlock_lv": (5, 15, 20, 25, 30, 35)[n], "init_exp": 0, "learn_gold": 100 * (n + 1),
               "base": f"{n + 1};{5 + n}", "base_add": 1 + n / 2, "base_target": 1, "desc_num": 5 + n, "desc_num_add": 1,
               "boost_condition": 4906100 + n if n else 0, "boost_level": 5 if n else 0,
               "boost_effect": f"1;{n + 1};2" if n else "", "boost_effect_desc": f"1;{6520100 + n};2" if n else "",
               "cd_times": 3600, "continued_time": 600, "get_staff": 0, "function_on": "all"}


def skill_experience():
    for level in range(1, 11):
        for quality in range(6):
            first, last = EXP[1][quality], EXP[10][quality]
            yield {"id": 514000 + 6 * (level - 1) + quality, "level": level, "quality": quality,
                   "exp": round(first + (last - first) * (level - 1) / 9, -2)}


def talents():
    for n, (name, buff, most) in enumerate(TALENTS):
        words = text(140 + n, name)
        yield {"code": 20000 + n, "name": words, "description": text(160 + n, f"{name}: the dragon helps its lord."),
               "icon": f"talent_{words}", "type": int(most == 1), "maxlv": most,
               "buffvalue": ",".join(map(str, (100, 300, 500, 800, 1200, 1800)[:most])),
               "cdtime": 1800 if most == 1 else 0, "buffid": buff, "buffdes": text(180 + n, f"More by {name}"),
               "position": f"{n // 2 + 1};{n % 2 + 1}",
               "relation": f"{n // 2 + 2};{n % 2 + 1}" if n + 2 < len(TALENTS) else ""}


for name, rows in (("Base", kinds()), ("BaseDetails", levels()), ("Skill", skills()),
                   ("SkillExp", skill_experience()), ("Talent", talents())):
    rows = list(rows)
    write(f"tempDragon{name}", list(rows[0]), rows)
put("temp_en", [{"id": code, "text": words} for code, words in texts.items()])
