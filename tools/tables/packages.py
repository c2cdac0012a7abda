#!/usr/bin/env python3
"""Writes the gift packages (tempPackage), the store's numbers of all products (payMoney) and the VIP points
of a login day (tempVIPPoint).

Contents are written as in the table, "code,count;code,count", for the first level of a kind. A dearer level
holds MORE times the count; of a code that ends in "+" it holds the same count of the next finer item.
"""
from pathlib import Path

CONFIG = Path(__file__).parents[2] / "res/config"

# dollars, yuan, gold inside, worth in dollars, amount in the product id
PRICES = [("4.99", 30, 1000, 95, 700), ("9.99", 68, 2000, 143, 1456), ("19.99", 128, 6000, 306, 2860),
          ("49.99", 328, 15000, 815, 7150), ("99.99", 648, 32000, 1710, 14300)]
MORE = [1, 2, 4, 10, 20]
BONUS = ["", "", "", "200352,1", "200353,1"]  # VIP points on top of the two dearest levels
COINS = [1000, 2000, 4000, 10000, 20000]      # in the sku
CHEAP = ("0.99", 6, 100, 12, 140)

# first code, type, place on the shop's package tab, name, chest, sku, first product, content, choice
KINDS = [
    (30681, 32, 90, 6400001, "HeroMuster", "hero", 15851,
     "201270,2;201271,1;200061+,10;201402+,10;201273,2;200201,10", ""),
    (30619, 33, 100, 6400002, "RareMaterials", "rarematerial", 15846,
     "201166+,4;201172+,4;201178+,4;201184+,4;201190+,4;201196+,4;201202+,4", ""),
    (30686, 34, 110, 6400003, "SoulStones", "soulstone", 15856,
     "201229+,2;201040+,3;201046+,3;201052+,3;201058+,3;201064+,3;201070+,3", ""),
    (30148, 11, 120, 6400004, "Storehouse", "storehouse", 15841, "201208+,5;201234+,3;200200,3",
     "200301+,20|200331+,20|200321+,20|200311+,20"),
    (30047, 35, 130, 6400005, "WarBanner", "warbanner", 15831,
     "200414,1;200416,1;200450,1;200220,3;200380,2;200216,2;200004,1", ""),
    (30002, 1, 140, 101259, "HomeConstruction", "homebuild", 15821,
     "200410,1;200200,5;200204,2;200301+,10;200331+,10;200321+,5", ""),
    (30007, 2, 150, 6400006, "MasterSmith", "smith", 15836,
     "201208+,10;201234+,4;200967+,3;200991+,3;201021+,3;201408+,5;200218,2", ""),
    (30012, 3, 160, 6400007, "Drillmaster", "drill", 15806,
     "200208,3;200201,10;200331+,15;200301+,10;200216,2;200414,1", ""),
    (30017, 4, 170, 6400008, "Scholar", "scholar", 15811,
     "200206,3;200201,10;200321+,10;200311+,5;200390,2;200422,1", ""),
    (30022, 5, 180, 6400009, "CrownFavor", "favor", 15816,
     "200370+,1;200350,4;200563,1;200380,2;200200,5", ""),
    (30027, 6, 0, 6400010, "AllianceGift", "alliance", 15826,
     "200563,1;200560,5;200200,5;200220,2;200331+,10;200301+,10", ""),
    (30691, 7, 0, 6400011, "Hourglass", "hourglass", 15861,
     "200201,10;200200,5;200202,1;200204,2;200206,2;200208,2", ""),
] + [(30113 + 5 * slot, 8, 0, 6400012 + slot, chest, chest.lower(), 15866 + 5 * slot,
      f"{201040 + 6 * slot}+,4;201208+,5;201234+,2;{200967 + 12 * slot}+,4;201408+,3;200218,1", "")
     for slot, chest in enumerate(["Weapon", "Helmet", "Armor", "Shield", "Boots", "Leggings"])]

# name, chest, content of the one-dollar offers
PURSES = [
    (6400018, "BuilderPurse", "200201,5;200204,1;200301,2;200331,2;200321,1;200311,1;200560,1"),
    (6400019, "SoldierPurse", "200201,5;200208,1;200331,3;200216,1;200414,1;200220,1;200560,1"),
    (6400020, "HunterPurse", "200380,2;200220,2;200201,3;200061,3;200560,2;200350,1;200416,1;200331,2"),
    (6400021, "HeroPurse", "201270,1;200061,5;201402,5;201272,1;200201,3;200560,1;200350,1"),
    (6400022, "SmithPurse", "201208,3;201234,1;200967,2;200991,2;201021,2;201040,1;201408,2;200218,1;200201,3"),
]


def content(text, level):
    """The list `text` for a level from 0."""
    items = []
    for item in filter(None, text.split(";")):
        code, count = item.split(",")
        finer = code.endswith("+")
        items.append(f"{int(code[:-1]) + level},{count}" if finer else f"{code},{int(count) * MORE[level]}")
    return ";".join(items)


def package(code, kind, level, sort, name, chest, sku, number, price, items, choose="", reward="", purse=""):
    dollars, yuan, coin, worth, amount = price
    discount = int(worth * 100 / float(dollars)) if yuan else 0
    product = f"prop.tvl.{amount}.{number}"
    return [code, name, kind, level, sort, dollars, yuan, coin, items, choose, reward, discount, worth,
            chest + ".png", purse, chest + ".png", sku, product, product]


packages = []
for first, kind, sort, name, chest, sku, number, items, choose in KINDS:
    for level, price in enumerate(PRICES):
        options = "|".join(content(option, level) for option in choose.split("|"))
        packages.append(package(first + level, kind, level + 1, sort, name, chest, f"{sku}{COINS[level]}",
                                number + level, price, content(items, level), options, BONUS[level] if sort else ""))
for i, (name, chest, items) in enumerate(PURSES):
    packages.append(package(30032 + i, 9, i + 1, 0, name, chest, f"purse{i + 1}", 15896 + i, CHEAP, items,
                            purse=chest + ".png"))
packages.append(package(30046, 10, 1, 0, 6400023, "FirstTribute", "firsttribute", 15901, ("0.99", 6, 300, 60, 140),
                        "70013,1;500000$3,1;200200,5;200370,1;200301,5;200331,5"))
packages.append(package(30667, 12, 1, 0, 6400024, "HeroSummons", "summons", 15902, PRICES[1],
                        "201270,10;201271,10;200062,20"))
for vip in range(10):
    step = vip // 2
    packages.append(package(30160 + vip, 13, vip + 1, 0, 6400025, "VipTribute", f"viptribute{vip + 1}", 15911 + vip,
                            PRICES[step], content("200350,2;200370+,1;200200,5;200204,1;200301+,10;200331+,10", step)))
    packages.append(package(30170 + vip, 14, vip + 1, 0, 6400026, "VipGift", f"vipgift{vip + 1}", 15921 + vip,
                            ("0", 0, 10 * (vip + 1), 2 * (vip + 1), 0),
                            f"200350,{vip + 1};200201,{2 * vip + 2};{200301 + step},2;{200331 + step},2"))
packages.sort()  # the store's numbers follow it, too


def write(name, columns, rows):
    lines = [columns.split()] + rows
    (CONFIG / f"{name}.tsv").write_text("".join("\t".join(map(str, line)) + "\n" for line in lines), encoding="utf-8")


def products(name):
    columns, *rows = [line.split("\t") for line in (CONFIG / f"{name}.tsv").read_text(encoding="utf-8").splitlines()]
    return [row[columns.index("pelmora_product_id")] for row in rows]


write("tempPackage", "code name type lv sort price cny coin content choose reward discount tovalue chest_show"
      " pack_show img_show sku pelmora_product_id pelmora_sku", packages)
sold = sum((products(name) for name in ("tempGoldPrice", "tempMonthlyCard", "tempSubscriptions")), [])
sold += [row[-1] for row in packages]
write("payMoney", "cnname code codeLx", [[product, i, product.split(".")[-1]] for i, product in enumerate(sold, 1)])
write("tempVIPPoint", "log_in vippoint", [[day, 80 + 20 * day] for day in range(1, 31)])
