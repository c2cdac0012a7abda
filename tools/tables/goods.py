#!/usr/bin/env python3
"""Writes the items that follow a rule into tempGoods.tsv, their texts, and the recipes of tempCompose.tsv.

Materials, soul stones, crystals, hero shards and forging kits stand here; all other items are written in the table.
"""
from equipment import PIECES, SETS, pieces_of_sets
from rows import put, write

QUALITIES = ["Common", "Fine", "Rare", "Epic", "Legendary", "Mythic"]

# first code and name of each line of forging materials, by type from 22
MATERIALS = ["Pine", "Ebony", "Ash", "Felt", "Leather", "Linen", "Ram's Horn", "Cowhide", "Sheepskin", "Pig Iron",
             "Bronze", "Brass"]
SPECIALS = ["Maple", "Mail Rings", "Rainbow Stone", "Refining Stone", "Essence Stone", "Sky Iron", "Adamant"]
STONES = ["Weapon", "Helmet", "Armour", "Shield", "Boots", "Leggings"]

# crystals: by row of the catalogue the buffs for defence, health and attack
TROOPS = [("Infantry", (8037, 8042, 8030)), ("Cavalry", (8038, 8043, 8031)), ("Archer", (8039, 8044, 8032)),
          ("Siege", (8040, 8045, 8033))]
ROYAL = [("Guardian's", (8119, 8139)), ("Champion's", (8139, 8118)), ("Conqueror's", (8118, 8119)),
         ("Crown", (8118, 8119, 8139))]
CRYSTAL_LEVELS = [  # experience to the next level, experience when fed, buff, power
    (100, 50, 0.005, 60), (300, 130, 0.01, 130), (900, 370, 0.02, 270), (2700, 1100, 0.035, 480),
    (8100, 3200, 0.055, 770), (0, 9700, 0.08, 1150)]

HEROES = [("Aldric", 5), ("Berta", 2), ("Conrad", 4), ("Edith", 3), ("Godwin", 3), ("Isolde", 3), ("Leofric", 3),
          ("Matilda", 2), ("Osric", 5), ("Rowena", 4), ("Sigurd", 4), ("Theodora", 2), ("Ulric", 4), ("Wystan", 5),
          ("Ysabel", 5)]

RECIPES = [(200002, "200007", "50"), (200006, "2000010,200011", "20,10"), (200805, "200803,200804", "1,1"),
           (200847, "200845,200846", "1,1"), (200966, "200964,200965", "1,2")]
FIRST_KIT, FIRST_SCRAP, KITS = 201474, 201510, 36

goods, texts = [], {}


def item(code, name, description, icon, color, order, **columns):
    """name, description: a text, or the code of an item that has the same."""
    row = {"code": code, "icon": f"item{icon}", "color": color, "page2": 4, "order_num": order} | columns
    for column, value, first in ("name", name, 5900000), ("description", description, 5910000):
        if isinstance(value, str):
            texts[first + code] = value
            value = code
        row[column] = first + value
    goods.append(row)


def line(first, kind, name, description, icon, order, item_type):
    """Six qualities of one thing; four of one make one of the next."""
    for quality, word in enumerate(QUALITIES):
        code = first + quality
        up, down = code + 1 if quality < 5 else 0, code - 1 if quality else 0
        item(code, f"{word} {name}", description, icon, min(quality + 1, 5), order + quality, type=item_type,
             para=f"{kind},{quality},{up},{down},4")


def crystal(codes, kind, name, buffs):
    for level, (code, (need, fed, value, power)) in enumerate(zip(codes, CRYSTAL_LEVELS)):
        up, down = codes[level + 1] if level < 5 else 0, codes[level - 1] if level else 0
        effects = "|".join(f"{buff}|{value}" for buff in buffs)
        item(code, codes[0] if level else name,
             201082 if code > 201082 else "Set it into a socket of your equipment. Feed it to make it grow.",
             codes[-1] - 200000, level + 1, 3000 + 10 * (kind - 65) + level, type=21,
             para=f"{kind},{level},{up},{down},{need},{fed},{effects},{power * len(buffs)}")


for n, name in enumerate(MATERIALS):
    line(200967 + 6 * n, 22 + n, name, 200967 if n else "A material for the forge. Four make one of the next quality.",
         667 + n, 2000 + 10 * n, 7)
for n, name in enumerate(SPECIALS):
    line(201166 + 6 * n, 34 + n, name, 200967, 1166 + 6 * n, 2200 + 10 * n, 7)
for n, name in enumerate(STONES):
    line(201040 + 6 * n, 47 + n, f"{name} Soul Stone",
         201040 if n else "Gives forged equipment its soul. Four make one of the next quality.",
         1040 + 6 * n, 2300 + 10 * n, 17)

codes = [code for code in range(201081, 201166) if code != 201150]
for n, (troops, buffs) in enumerate(TROOPS):
    for m, (buff, power) in enumerate(zip(buffs, ["Guard", "Life", "Might"])):
        start = 7 * (3 * n + m) + 1  # a line's first code is not in use
        crystal(codes[start:start + 6], 65 + 3 * n + m, f"{troops} {power} Crystal", [buff])
for n, (name, buffs) in enumerate(ROYAL):
    crystal(range(201414 + 6 * n, 201420 + 6 * n), 77 + n, f"{name} Crystal", buffs)

for n, (hero, color) in enumerate(HEROES):
    item(201278 + n, f"{hero}'s Shard", 201278 if n else "Gather shards to win this hero or to raise the hero's stars.",
         1278 + n, color, 240 + n)

for n, piece in enumerate(pieces_of_sets()[:KITS]):
    name = f"{SETS[n // 6][1]} {PIECES[n % 6]}"
    kinds = [entry.split(",") for entry in piece["makematerials"].split("|")]
    first = {int(good["para"].split(",")[0]): good["code"] for good in reversed(goods) if good.get("type") in (7, 17)}
    item(FIRST_KIT + n, f"Forging Kit: {name}", FIRST_KIT if n else "Holds all materials for this piece of equipment.",
         1474, min(n // 6 + 1, 5), 600 + n, useType="chest", use=1, useall=1,
         para1="|".join(f"{first[int(kind)]};{count}" for kind, count in kinds))
    item(FIRST_SCRAP + n, f"Kit Scrap: {name}", FIRST_SCRAP if n else "100 scraps make one forging kit.",
         1510, min(n // 6 + 1, 5), 650 + n, useType="compose", use=1, compose_code=FIRST_KIT + n)

put("tempGoods", goods)
put("temp_en", [{"id": key, "text": text} for key, text in texts.items()])
write("tempCompose", ["code", "material", "num"], [
    {"code": code, "material": material, "num": count}
    for code, material, count in RECIPES + [(FIRST_KIT + n, FIRST_SCRAP + n, "100") for n in range(KITS)]])
