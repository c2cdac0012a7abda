#!/usr/bin/env python3
"""Writes the icons of resources, buildings, buttons, quests, research, talents and skills to res/icon and res/ui/kit."""
from compose import draw, gray


def resources():
    kinds = {"food": "wheat", "wood": "logs", "iron": "ingots", "silver": "nuggets"}
    for kind, text in kinds.items():
        draw(f"icon/common_icon_{kind}", text, 48)
        draw(f"ui/kit/icon_{kind}", text, 48)
    for name, size in {"icon/icon_gold": 56, "ui/kit/icon_gold": 48}.items():
        draw(name, "coins", size)
    for name, text, size in (
            ("energy", "lightning", 48), ("experience", "experience", 48), ("power", "power", 48),
            ("time", "clock", 48), ("vip", "vip", 48),
            ("steel", "rods", 48), ("honour", "honour", 48), ("league", "league", 48),
            ("soldier", "helmet:steel,gold,crimson", 48), ("speed", "hourglass", 48)):
        draw(f"ui/kit/icon_{name}", text, size)
    draw("icon/small_time_icon1", "clock", 48)
    draw("icon/small_speedup_icon1", "hourglass", 48)
    draw("icon/small_hp_icon1", "heart", 48)
    draw("icon/small_energy_icon1", "lightning", 48)
    draw("icon/small_book_icon1", "book:blue", 48)
    draw("icon/small_correct_icon1", "tick", 48)


# What the screens' own buttons show
MENU = {
    "city": "castle", "world": "world", "mail": "letter", "bag": "bag", "shop": "market",
    "hero": "helmet:steel,gold,crimson", "alliance": "shield:blue,gold", "mission": "scroll",
    "chat": "speech", "settings": "gear", "ranking": "trophy", "search": "lens", "event": "calendar", "gift": "gift",
    "build": "hammer", "research": "college", "army": "swords",
    "talent": "experience", "friends": "people", "sound": "sound", "map": "paper_map", "flag": "flag", "pin": "pin",
    "copy": "pages", "heal": "heal", "chest": "chest",
    "forge": "smithy", "scout": "eye", "march": "banner", "language": "world", "help": "hand_shake", "wish": "fountain",
    "wheel": "fortune", "crown": "crown", "horn": "horn",
    "attack": "sword", "defence": "shield", "health": "heart", "load": "sack", "tower": "tower", "edit": "quill",
    "people": "people"}

BUILDINGS = {
    400000: "castle", 401000: "market", 402000: "hand_shake", 403000: "college", 404000: "barrel", 407000: "banner",
    410000: "tent", 411000: "heal", 412000: "mine:silver",
    413000: "sawmill", 414000: "mine:iron", 415000: "windmill", 416000: "trap", 417000: "tower", 418000: "drum",
    419000: "wall", 423000: "barracks", 424000: "horse", 425000: "archery",
    426000: "catapult", 427000: "flag:blue", 428000: "fountain", 429000: "smithy", 430000: "ship", 431000: "mug",
    432000: "house", 433000: "chest", 434000: "slots", 435000: "tent:blue", 436000: "statue"}

RING = {  # the buttons around a building
    "building_xiangqing": "open_book", "building_shengji": "hammer+upward", "building_xunlian": "barracks",
    "icon_forging": "smithy", "icon_StorageBox": "chest", "building_chengshxinxi": "castle",
    "building_chengshzhenyi": "banner:blue", "building_jinbijiasu": "hourglass+coin",
    "building_daojujiasu": "hourglass", "building_jianzaoxianjin": "trap", "building_baozang": "pile",
    "building_xuanzhan": "swords", "building_jiaoyi": "cart", "building_yanjiu": "potion:blue",
    "building_bangzhu": "hand_shake", "building_shibinyuanzhu": "people", "building_junqing": "eye",
    "building_fangyu": "wall", "building_nongtiantisu": "wheat+upward", "building_jiasu": "sun",
    "building_jiasu_no": "sun+clock", "building_nongtianshouji": "wheat", "building_zhiliao": "heal",
    "building_famuchangtisu": "logs+upward", "building_mucaishouji": "logs", "building_xuyuan": "fountain",
    "building_tiekuangtisu": "ingots+upward", "building_tiekuang": "ingots",
    "building_miyintisu": "nuggets+upward", "building_miyinshouji": "nuggets", "building_zhaomu": "person:crimson",
    "building_yingxiongv": "helmet:steel,gold,crimson", "icon1_yueka": "medal",
    "icon1_qiandao": "calendar", "icon_skin": "castle_skin", "monthcard": "gift", "icon_lottery": "fortune",
    "icon_jackpot": "slots", "building_SecretTrialRank": "podium",
    "building_SecretTrial": "trophy", "building_appoint": "crown"}
RING_GRAY = {"building_nongtianshouji": "building_nongtianshoujihui", "building_mucaishouji": "building_mucaishoujihui",
             "building_tiekuang": "building_tiekuangshoujihui",
             "building_miyinshouji": "building_miyinshoujihui"}

WORLD = {  # the buttons around a tile of the map
    "appoint": "crown", "army_info": "helmet:steel,gold,crimson", "attack": "swords", "before": "scroll",
    "beforeD": "scroll", "boss_rank": "podium", "build": "hammer", "check": "lens",
    "city_buff": "banner:blue", "collect": "basket", "declare": "horn", "detail": "open_book", "enter_city": "castle",
    "explore": "compass", "function": "gear", "garrison": "tower",
    "go_home": "house", "instruct": "scroll", "occupy": "flag", "official": "medal", "recall": "horn",
    "reinforce": "people", "repair": "hammer", "resource_help": "cart", "reward": "chest",
    "ruins": "ruin", "scout": "eye", "setup": "tent", "spaAttack": "swords", "palaceAttack": "swords", "spaDetail": "open_book",
    "speedup": "hourglass", "state": "paper_map", "teleport": "castle_skin",
    "treState": "paper_map", "user_info": "person", "wish": "fountain", "migrate": "ship"}

QUESTS = {
    "farm": "windmill", "sawmill": "sawmill", "iron_mine": "mine:iron", "mithril_mine": "mine:silver", "tent": "tent",
    "hospital": "heal", "barrack": "barracks", "stable": "horse",
    "archery": "archery", "siege": "catapult", "college": "college", "trap": "trap", "warehouse": "barrel",
    "watchtower": "tower", "embassy": "hand_shake", "market": "market",
    "square": "flag:blue", "warhall": "banner", "fountain": "fountain", "smithy": "smithy", "land": "tree",
    "monster": "wolf", "ruins": "ruin", "scout": "eye", "bigcastle": "swords",
    "castle": "castle", "wall": "wall", "gift": "gift", "talent": "experience", "harvest": "basket",
    "union": "shield:blue,gold", "soldier": "helmet:steel,gold,crimson", "tavern": "mug",
    "energy": "lightning"}
QUEST_ACTIONS = {"build": "hammer", "upgrade": "upward", "attack": "sword", "food": "wheat"}

# What a buff raises: motif and badge
BUFFS = {
    8001: "logs+upward", 8002: "wheat+upward", 8003: "barrel+shield", 8004: "cart+logs", 8005: "cart+wheat",
    8006: "mine:iron+upward", 8007: "cart+ingots", 8008: "mine:silver+upward",
    8009: "cart+nuggets", 8010: "cart+coins", 8011: "sack+upward", 8012: "footsteps+wolf", 8013: "cart+upward",
    8014: "hammer+clock", 8015: "tent+heart", 8016: "herb+clock",
    8019: "wall+sword", 8020: "wall+shield", 8026: "trap+clock", 8029: "barracks+clock", 8030: "sword+upward",
    8031: "lance+upward", 8032: "bow_arms+upward", 8033: "catapult+upward",
    8035: "footsteps+upward", 8036: "footsteps+clock", 8037: "shield:crimson+sword", 8038: "horse+shield",
    8039: "bow_arms+shield", 8040: "catapult+shield", 8042: "sword+heart",
    8043: "horse+heart", 8044: "bow_arms+heart", 8045: "catapult+heart", 8046: "banner:navy+people", 8047: "tent+heart",
    8050: "armour+sword", 8051: "armour+horse", 8052: "armour+bow_arms",
    8053: "armour+catapult", 8054: "college+clock", 8055: "college+coin", 8056: "herb+coin", 8118: "swords+upward",
    8119: "shield+upward", 8134: "hammer+clock", 8135: "basket+upward",
    8139: "heart+upward", 8140: "swords", 8261: "wolf+sword", 8303: "heal+upward", 8353: "cart+clock",
    8368: "hourglass", 8370: "wolf+shield"}

SCIENCE = {
    "res_a_1": "wheat+upward", "res_a_2": "logs+upward", "res_a_3": "barrel+shield", "res_a_4": "pickaxe+upward",
    "res_a_5": "nuggets+upward", "res_b_1": "cart+wheat", "res_b_2": "cart+logs",
    "res_b_3": "cart+coins", "res_b_4": "cart+ingots", "res_b_5": "cart+nuggets", "city_a_1": "hammer+clock",
    "city_a_2": "barracks+clock", "city_a_3": "tent+heart", "city_a_4": "college+clock",
    "def_a_1": "trap+clock", "def_a_2": "wall+shield", "def_a_3": "tent+people", "def_a_10": "tower",
    "mil_a_2": "sword+upward", "mil_a_3": "lance+upward", "mil_a_4": "bow_arms+upward",
    "mil_a_5": "catapult+upward", "mil_a_6": "shield:crimson+sword", "mil_a_7": "horse+shield",
    "mil_a_8": "bow_arms+shield", "mil_a_9": "catapult+shield", "mil_a_1": "barracks+plus", "mil_a_10": "banner:blue+swords",
    "mil_a_11": "castle+people", "mil_a_12": "wheat+people", "mil_a_13": "logs+people",
    "mil_a_14": "pickaxe+ingots", "mil_a_15": "coins+nuggets",
    "mil_a_16": "footsteps+clock", "mil_a_17": "banner:blue+people", "mil_a_18": "flag:gold+plus",
    "equ_a_1": "armour:cream,gold,cloth+heart", "equ_a_2": "horse+heart",
    "equ_a_3": "armour:leather,gold,leather+heart",
    "equ_a_4": "catapult+heart", "equ_b_1": "armour+sword", "equ_b_2": "horseshoe+shield",
    "equ_b_3": "armour:steel,gold,mail+bow_arms", "equ_b_4": "ballista+shield"}
SCIENCE_GROUND = {"res": "leaf", "city": "blue", "def": "stone", "mil": "crimson", "equ": "purple"}

TALENTS = {
    600000: "sack+upward", 600100: 8037, 600200: 8042, 600300: 8030, 600400: 8031, 600500: 8033, 600600: 8032,
    600700: 8038, 600800: 8040, 600900: 8039, 601000: "horn", 601100: 8043, 601200: 8045,
    601300: 8044, 601400: 8035, 601500: 8037, 601600: 8042, 601700: 8030, 601800: 8031, 601900: 8033, 602000: 8032,
    602100: 8038, 602200: 8040, 602300: 8039, 602400: 8046, 602500: 8118, 602600: 8119,
    602700: "heal+plus", 610000: 8014, 610100: 8001, 610200: 8002, 610300: 8054, 610400: 8004, 610500: 8005,
    610600: 8011, 610700: "basket", 610800: 8001, 610900: 8002, 611000: 8006, 611100: 8014,
    611200: 8007, 611300: 8004, 611400: 8054, 611500: 8009, 611600: 8005, 611700: 8008, 611800: 8135, 611900: 8055,
    612000: "chest+shield", 620000: 8029, 620100: 8016, 620200: 8015, 620300: 8012,
    620400: "lightning+clock", 620500: 8026, 620600: 8036, 620700: "house+horn", 620800: 8029, 620900: 8016,
    621000: 8056, 621100: 8015, 621200: 8026, 621300: "lightning+clock", 621400: 8012,
    621500: "scroll+coin", 621600: "cart+people", 621700: 8261, 621800: 8036, 621900: "trap+hammer"}

HERO_SKILLS = {
    "banner": "banner", "builder": "hammer", "charge": "lance", "healer": "heal", "swords": "swords",
    "scholar": "college", "shieldwall": "shield:blue,steel", "harvest": "basket",
    "discipline": "drum", "forager": "cart", "hunter": "wolf", "bows": "bow_arms", "engines": "catapult",
    "hearts": "heart", "host": "people", "cellars": "barrel", "march": "footsteps",
    "beds": "tent", "traps": "trap", "mules": "sack", "garrison": "wall", "monsterward": "dragon", "secondwind": "heal",
    "drill": "barracks", "thrift": "purse", "pursuit": "arrow", "horses": "horse"}

MAIL = {"caiji": "basket", "fangyu": "shield", "gengxin": "scroll", "gongcheng": "swords", "xitong": "letter",
        "zhandou": "swords", "zhanling": "flag", "zhencha": "eye"}

ALLIANCE = {  # the buttons and rows of the alliance's screens
    "icon/allance_icon03": "horn", "icon/allance_icon05": "swords", "icon/allance_icon06": "people",
    "icon/allance_icon07": "cross", "icon/allance_icon09": "speech", "icon/allance_icon14": "castle",
    "icon/allance_icon15": "people", "icon/allance_icon16": "letter", "icon/allance_icon17": "cart",
    "icon/allance_icon18": "crown", "icon/allance_icon19": "cross", "icon/allance_icon20": "upward",
    "icon/allance_icon21": "downward", "icon/allance_icon22": "wolf", "common/allance_icon22": "wolf",
    "icon/allance_icon23": "sword", "icon/allance_icon24": "shield:blue,gold",
    "icon/allance_icon27": "flag", "icon/allance_icon28": "podium", "icon/allance_icon29": "banner",
    "icon/allance_icon30": "shield:blue,gold", "icon/allance_icon_jiaoyi": "scales",
    "icon/allance_iconjiechupingbi": "speech+tick", "icon/allance_iconjujue": "cross",
    "icon/allance_icontongyi": "tick", "icon/allance_iconxinxi": "scroll",
    "icon/allance_iconxiugaixuanyan": "quill", "icon/allance_iconzhaomu": "person+plus",
    "icon/allance_iconchengyuan": "people", "icon/allance_iconzhandouli": "power",
    "icon/allance_iconkeji": "potion:blue",
    "icon/allance_xinchengyuan": "person+plus", "icon/allance_mengzhu": "crown", "icon/common_iconxiugaijieji": "medal",
    "icon/common_iconyuyan2": "world"}

OTHERS = {  # name: (drawing, width)
    "icon/icon_add1": ("plus", 40), "icon/icon_copy": ("pages", 64), "icon/icon_item": ("gift", 72),
    "icon/icon_lottery_notice": ("fortune", 72), "icon/jackpot": ("slots", 100),
    "icon/icon_world_migrate": ("castle_skin", 48), "icon/helpall_icon1": ("hand_shake", 72),
    "icon/trainok_icon1": ("barracks", 64), "icon/army_10013_icon1": ("tower", 96),
    "icon/zb_suc": ("smithy", 64),
    "icon/huodongbaoxiang": ("chest", 88), "icon/huodongbaoxiangkai": ("chest:wood,brass,-,open", 88),
    "icon/maizi01": ("ear", 40), "icon/mutou01": ("one_log", 56)}


def main():
    resources()
    for name, text in MENU.items():
        draw(f"ui/kit/icon_{name}", text, 64)
    for code, text in BUILDINGS.items():
        draw(f"icon/small_{code}_icon1", text, 56)
        gray(f"icon/small_{code}_icon1", f"icon/small_{code}_icon1_hui")
    draw("icon/small_diaox", "statue", 56)
    for name, text in RING.items():
        draw(f"icon/{name}", "round cream/" + text, 80)
        if name in RING_GRAY:
            gray(f"icon/{name}", f"icon/{RING_GRAY[name]}")
    for name, text in WORLD.items():
        tone = {"attack": "crimson", "spaAttack": "crimson", "palaceAttack": "crimson", "declare": "crimson"}.get(name, "cream")
        draw(f"icon/world_{name}", f"round {tone}/{text}", 80)
    for name, text in QUESTS.items():
        draw(f"icon/quest_{name}_icon1", text, 72)
    for name, text in QUEST_ACTIONS.items():
        draw(f"icon/quest_{name}_icon2", text, 36)
    for code, text in BUFFS.items():
        draw(f"icon/icon1_{code}", "round blue/" + text, 72)
    for name, text in SCIENCE.items():
        draw(f"icon/science_{name}", f"tile {SCIENCE_GROUND[name.split('_')[0]]}/{text}", 80)
    for code, text in TALENTS.items():
        tone = {60: "crimson", 61: "leaf", 62: "blue"}[code // 10000]
        draw(f"icon/skill2_{code}", f"round {tone}/{BUFFS.get(text, text)}", 80)
    for name, text in HERO_SKILLS.items():
        draw(f"icon/heroskill_{name}", "diamond purple/" + text, 80)
    for name, text in MAIL.items():
        draw(f"icon/mail_{name}_icon1", text, 64)
    for name, text in ALLIANCE.items():
        draw(name, text, 64)
    for name, what in OTHERS.items():
        draw(name, *what)
    gray("icon/huodongbaoxiang", "icon/huodongbaoxianghui")


if __name__ == "__main__":
    main()
