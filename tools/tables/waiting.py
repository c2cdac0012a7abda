#!/usr/bin/env python3
"""Writes tempGoldToTime.tsv (gold for finishing a waiting time) and tempWish.tsv (what the wishing fountain gives)."""
from rows import write

ENDS = [600, 1797, 3601, 5395, 7195, 8995, 10789, 12598, 14390, 16188, 17988, 19817, 21609, 23391, 25193, 27013, 28813, 30589, 32413, 34207,
        36007, 37811, 39617, 41423, 43227, 45027, 46821, 48607, 50383, 52196, 53996, 55781, 57601, 59403, 61185, 63000, 64792, 66616, 68414,
        70184, 71984, 73814, 75612, 77439, 79231, 80986, 82834, 84576, 86412]
bands, gold = [], 0
for seconds, (start, end) in enumerate(zip([0, *ENDS], ENDS), 20):
    gold += (end - start) // seconds
    bands.append({"timeLeft": end, "goldToTime": seconds, "goldNeed": gold})
write("tempGoldToTime", ["timeLeft", "goldToTime", "goldNeed"], bands)


def wish(level):
    food = 9000 + 200 * (level - 1)
    return {"lv": level, "food": food, "wood": food, "iron": int(food / 60 + 0.5) * 10, "silver": int(food / 240 + 0.5) * 10,
            "steel": 400, "free": 3 + level // 3}


write("tempWish", ["lv", "food", "wood", "iron", "silver", "steel", "free"], map(wish, range(1, 31)))
