#!/usr/bin/env python3
"""Writes the lord's equipment, DB_tempEquips.tsv, and the names of its pieces."""
from rows import put, write

QUALITY = [1 / 8, 1 / 4, 3 / 8, 9 / 16, 3 / 4, 1]  # share of the full power and attributes, quality 0 to 5

# slot: picture, materials (types of DB_tempMaterialtype), soul stone, attributes, the first socket's crystals
SLOTS = [
    ("weapon", (31, 29, 34), 47, (8033, 8032, 8118), (67, 70, 73, 76, 79, 80)),   # attack
    ("helmet", (32, 25, 35), 48, (8042, 8043, 8139), (66, 69, 72, 75, 78, 80)),   # health
    ("armor", (33, 27, 36), 49, (8037, 8038, 8119), (65, 68, 71, 74, 77, 80)),    # defence
    ("shield", (22, 30, 37), 50, (8039, 8040, 8119), (65, 68, 71, 74, 77, 80)),
    ("boots", (26, 24, 38), 51, (8044, 8045, 8036), (66, 69, 72, 75, 78, 80)),
    ("pants", (28, 23, 39), 52, (8030, 8031, 8118), (67, 70, 73, 76, 79, 80)),
]
ADAMANT = 40

# plain pieces of level 5, 10, ... 40
NAMES = [
    "Short Sword|Arming Sword|Falchion|Broadsword|Longsword|War Sword|Greatsword|Royal Sword",
    "Padded Cap|Iron Cap|Kettle Hat|Nasal Helm|Barrel Helm|Great Helm|Visored Helm|Royal Helm",
    "Padded Jack|Leather Jerkin|Ring Shirt|Mail Hauberk|Scale Coat|Brigandine|Plate Harness|Royal Plate",
    "Buckler|Round Shield|Oak Targe|Kite Shield|Heater Shield|Knight's Shield|Tower Shield|Royal Shield",
    "Turnshoes|Ankle Boots|Riding Boots|Studded Boots|Mail Boots|Iron Greaves|Plate Boots|Royal Boots",
    "Wool Hose|Padded Hose|Leather Breeches|Studded Breeches|Mail Leggings|Scale Leggings|Plate Leggings|"
    "Royal Leggings",
]
SETS = [(109174, "Monarch's"), (109175, "Dauntless"), (109176, "Prophet's"), (109177, "Ancient"),
        (109178, "Redeemer's"), (109179, "Abyss"), (109180, "Hero's")]  # level 10, 15, ... 40
PIECES = ["Sword", "Helm", "Armour", "Shield", "Boots", "Leggings"]

COLUMNS = ("code name setcode equiptype level crystalType makematerials makeEquip makecost maketime bufflist refine"
           " refinecost fusenum pic power").split()


def piece(code, name, slot, step, pic, setcode=0):
    """step 0 is level 5, step 7 level 40; a set's piece is a quarter stronger than a plain one."""
    _, (first, second, special), soul, buffs, crystals = SLOTS[slot]
    level, worth = 5 * step + 5, 1 + step * (step + 1) // 2
    full = (1 + 0.6 * step) * (1.25 if setcode else 1)
    materials = [(first, 2 + step), (second, 2 + step), (soul, 4 + 2 * step)]
    if setcode or step > 2:
        materials.insert(2, (ADAMANT if setcode else special, 1 + step // 2))
    sockets = [crystals] + [SLOTS[other][4] for other in (0, 1, 2) if SLOTS[other][4] != crystals]
    fitting = 3 if step < 4 else 6  # kinds of crystals that fit a socket
    values = [0.0448 * full * share for share in QUALITY]
    return {
        "code": code, "name": name, "setcode": setcode, "equiptype": slot + 1, "level": level,
        "crystalType": "|".join(",".join(map(str, socket[:fitting])) for socket in sockets[:(step + 1) // 2]),
        "makematerials": "|".join(f"{kind},{count}" for kind, count in materials),
        "makeEquip": f"{level - 5},{level}" if step else "",
        "makecost": 10000 * worth, "maketime": 3600 * worth,
        "bufflist": ";".join("|".join(f"{buff},{value / 2:.4f},{value:.4f}" for buff in buffs[:3 if setcode else 2])
                             for value in values),
        "refine": "0,0,0,0,0,0" if setcode else "0,0,1,1,1,1", "refinecost": "0,0,50,100,200,300",
        "fusenum": 3 + 4 * step, "pic": pic,
        "power": ",".join(str(round(1095 * full * share)) for share in QUALITY),
    }


def pieces_of_sets():
    return [piece(500100 + 10 * n + slot, 6120100 + 10 * n + slot, slot, n + 1, f"set_{5 * n + 10}_{slot + 1}.png",
                  setcode)
            for n, (setcode, _) in enumerate(SETS) for slot in range(6)]


def main():
    plain, texts = [], []
    for slot, names in enumerate(NAMES):
        for step, text in enumerate(names.split("|")):
            row = 8 * slot + step
            plain.append(piece(500000 + row, 601000 + row, slot, step, f"{SLOTS[slot][0]}_1_{step + 1}.png"))
            texts.append({"id": 601000 + row, "text": text})
    for n, (_, owner) in enumerate(SETS):
        texts += [{"id": 6120100 + 10 * n + slot, "text": f"{owner} {part}"} for slot, part in enumerate(PIECES)]

    heirlooms = []  # a family of its own: no plain piece can be forged into them
    for slot, part in enumerate(PIECES):
        heirloom = piece(600000 + slot, 6121000 + slot, slot, 7, f"{SLOTS[slot][0]}_2_8.png")
        heirlooms.append(heirloom | {"makeEquip": ""})
        texts.append({"id": 6121000 + slot, "text": f"Heirloom {part}"})

    write("DB_tempEquips", COLUMNS, plain + pieces_of_sets() + heirlooms)
    put("temp_en", texts)


if __name__ == "__main__":
    main()
