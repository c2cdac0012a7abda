#!/usr/bin/env python3
"""Writes what the screens name one by one, in res/common, res/ui, res/icon and the folders of single features.

Much of it is the kit again, under the name and in the size that a screen expects.
"""
import math
import re
from contextlib import nullcontext

import arms
import signs
import things
from compose import MOTIFS, draw, gray, motifs
from draw import INK, RES, TONES, Picture, box, disc, mix, poly, save, star
from kit import FRAMES, GOLD, GOLD_DEEP, GOLD_LIGHT, PLATES, fade, frame, hand, quality_frame, rect, svg


def same(name, kit, width=None, height=None):
    """A picture of the kit under another name, in another size if one is given."""
    text = (RES / f"ui/kit/{kit}.svg").read_text()
    if width:
        w, h = (re.search(rf' {side}="([\d.]+)"', text)[1] for side in ("width", "height"))
        view = "" if "viewBox" in text.split(">")[0] else f' viewBox="0 0 {w} {h}"'
        text = re.sub(r'width="[\d.]+" height="[\d.]+"', f'width="{width}" height="{height or width}"{view}', text,
                      count=1)
    save(name, text)


SAME = {
    "activity/btn-normal": "button_blue", "activity/btn-gray": "button_gray", "login/cz_btn1": "switch_on",
    "login/cz_btn2": "switch_off", "login/xuanquback1": "back", "login/xuanquback2": "back_down",
    "icon/icon_lock": "lock", "common/alliance_bg1": "row_dark",
    "common/alliance_bg2": "row_light", "common/skill_numbg": "tooltip", "ui/toast_bg": "toast",
    "common/build_subinterface_ye": "yes", "icon/build_subinterface_ye": "yes",
    "common/shijie_star_all": ("star_on", 36), "common/shijie_star": ("star_off", 36), "common/star": ("star_on", 32),
    "common/star_no": ("star_off", 32), "ui/item_tip2": "tooltip", "ui/notice_close": ("close", 36),
    "ui/name_icon1": "tooltip", "ui/loading": "spinner", "ui/world_chat_frame": "bubble",
    "ui/world_chat_arrow": "bubble_tail", "ui/guide_frame": "select", "ui/tishikuang": "select",
    "ui/chat_bg": "bubble", "ui/chat_tip_arrow_new": ("tooltip_arrow", 56, 36),
    "activity/select": ("select", 112), "common/common_btn3": ("round_wood", 112)}


def plates():
    for name, what in SAME.items():
        same(name, *([what] if isinstance(what, str) else what))
    for quality in FRAMES:
        quality_frame(quality, f"common/common_itembg{quality + 1}")
        quality_frame(quality, f"goods/item_bg{quality + 1}")
        quality_frame(quality, f"ui/zb7-{quality + 1}", 128)
    quality_frame(0, "common/common_itembg0")
    for name, quality in ("blue", 2), ("purple", 3), ("orange", 4):
        quality_frame(quality, f"ui/black_{name}")
    save("ui/chat_tip_line", svg(2, 50, rect(0, 0, 2, 50, 0, GOLD, 'opacity=".6"')))
    save("common/alliance_topbg", svg(16, 16, rect(0, 0, 16, 16, 0, "#24150b")))
    for name, lit in ("common/common_talkbar1", False), ("common/common_talkbar2", True):
        save(name, svg(32, 10, rect(0, 0, 32, 10, 5, INK), rect(1.5, 1.5, 29, 7, 3.5,
                                                                GOLD_LIGHT if lit else "#7a5c3e")))
    for name, lit in ("ui/huadongdiandi", False), ("ui/vip_interface_btn", True):
        save(name, svg(14, 14, rect(0, 0, 14, 14, 7, INK), rect(2, 2, 10, 10, 5, GOLD_LIGHT if lit else "#a89070")))
    for name, on in ("common/notification_-message", True), ("common/notification_-message_unselected_bg", False):
        rim, upper, lower, lip = PLATES["green" if on else "gray"]
        x = 52 if on else 20
        save(name, svg(72, 40, "<defs>", fade("b", lower, upper), fade("k", "#ffffff", "#e2cb9c"), "</defs>",
                       rect(0, 0, 72, 40, 20, INK), rect(2, 2, 68, 36, 18, "url(#b)"),
                       f'<circle cx="{x}" cy="20" r="17" fill="{INK}"/><circle cx="{x}" cy="19.5" r="15" '
                       f'fill="url(#k)"/>'))
    save("common/main_build_hammer_bg", svg(96, 44, "<defs>", fade("b", "#5e3f28", "#2c1a0e"), "</defs>",
                                            rect(0, 0, 96, 44, 14, "#24150b"), rect(2, 2, 92, 39, 12, "url(#b)"),
                                            frame(3, 3, 90, 37, 11, GOLD, 1.5)))
    save("common/common_bg00018",
         svg(420, 840,
             '<defs><radialGradient id="b" cx="0" cy=".5" r="1"><stop stop-color="#5a3a22"/><stop offset="1" '
             f'stop-color="#3a2414"/></radialGradient></defs>'
                                      f'<g transform="translate(-10 420)" fill="none">'
                                      f'<ellipse rx="388" ry="384" stroke="{INK}" stroke-width="64"/>'
                                      f'<ellipse rx="388" ry="384" stroke="{GOLD}" stroke-width="52"/>'
                                      f'<ellipse rx="388" ry="384" stroke="url(#b)" stroke-width="40"/></g>'))
    arc = 'd="M75 92A190 190 0 0 0 427 92" stroke-linecap="round"'
    save("common/building_selected_bg",
         svg(502, 272, "<defs>", fade("b", "#5e3f28", "#3a2414"), "</defs>", '<g fill="none" opacity=".9">',
             *(f'<path {arc} stroke="{tone}" stroke-width="{width}"/>'
               for tone, width in ((INK, 110), (GOLD, 102), ("url(#b)", 96))), "</g>"))
    save("login/xuanquUI", svg(440, 64, "<defs>", fade("p", "#fdf7e8", "#f0e0bd"), "</defs>",
                               rect(0, 0, 440, 64, 14, INK), rect(2, 2, 436, 59, 12, GOLD),
                               rect(4, 4, 432, 55, 10, "url(#p)"),
                               f'<path d="M398 24 412 38 426 24" fill="none" stroke="{INK}" stroke-width="5" '
                               f'stroke-linecap="round" stroke-linejoin="round"/>'))
    save("ui/loading_bg", svg(240, 180, "<defs>", fade("w", "#5e3f28", "#3a2414"), "</defs>",
                              rect(0, 0, 240, 180, 24, "#24150b", 'fill-opacity=".9"'),
                              rect(3, 3, 234, 174, 21, "url(#w)", 'fill-opacity=".92"'),
                              frame(7, 7, 226, 166, 17, GOLD, 1.5, .8)))


def bubbles():
    """Chat bubbles and head frames by the sender's standing: colours above, below, rim."""
    looks = {"1_4": ("#eaf6dc", "#cfe8b4", "#5e9b3a"), "5_7": ("#e4f0fc", "#bcd8f2", "#3f7fc4"),
             "8_9": ("#f2e6fa", "#d9bdec", "#8b55b8"), "10": ("#fff0d8", "#fbd09a", "#e08a2c"),
             "city_1": ("#fde6e0", "#f4b8a8", "#c43d32"), "king": ("#fff8d8", "#ffe08a", "#c48a1c"),
             "born": ("#fff4dc", "#f2d9a0", "#a8741a")}
    looks |= {f"post_{n}": ("#e4f0fc", "#c8dcf2", "#2f5f9e") if n < 10 else ("#ece6e0", "#cfc4b8",
            "#7a5c3e") for n in range(2, 18)}
    for name, (above, below, edge) in looks.items():
        stud = f'<path d="M10 2 18 10 10 18 2 10ZM90 2 98 10 90 18 82 10Z" fill="{GOLD}" stroke="{INK}" stroke-width="1.5"/>' if not name.startswith("post") and name != "1_4" else ""
        save(f"ui/c_{name}", svg(100, 92, "<defs>", fade("p", above, below), "</defs>", rect(4, 4, 92, 86, 18, INK),
                                 rect(6, 6, 88, 81, 16, edge), rect(9, 9, 82, 75, 13, "url(#p)"), stud))
    for name, edge in {"0": "#9a9488", "1_4": "#5e9b3a", "5_7": "#3f7fc4", "8_9": "#8b55b8", "10": "#e08a2c",
                       "city_1": "#c43d32", "king": "#e9b949"}.items():
        crown = f'<path d="M33 13 29 0 39 6 48-3 57 6 67 0 63 13Z" fill="{GOLD}" stroke="{INK}" stroke-width="2" stroke-linejoin="round"/>' if name in ("king", "10") else ""
        save(f"ui/h_{name}",
             f'<svg xmlns="http://www.w3.org/2000/svg" width="104" height="104" viewBox="-4 -4 104 104">'
             f'<defs>{fade("g", mix(edge, "#ffffff", .55), edge, mix(edge, INK, .4))}</defs>'
             + frame(4.5, 4.5, 87, 87, 14, INK, 10) + frame(4.5, 4.5, 87, 87, 14, "url(#g)", 6) + crown + "</svg>\n")


def glows():
    for name, color in ("ui/warning", "#d8281c"), ("ui/helping", "#4f9a34"):
        stops = "".join(f'<stop offset="{at}" stop-color="{color}" stop-opacity="{a}"/>' for at, a in ((0, .9), (.3, .4), (1, 0)))
        side = "".join(f'<rect width="160" height="52" fill="url(#a)" transform="rotate({a} 80 80)"/>' for a in (0, 90,
                180, 270))
        save(name, svg(160, 160, f'<defs><linearGradient id="a" x2="0" y2="1">{stops}</linearGradient></defs>', side))
    halo = '<defs><radialGradient id="a"><stop stop-color="#ffe08a" stop-opacity=".95"/><stop offset=".55" stop-color="#ffc93c" stop-opacity=".55"/><stop offset="1" stop-color="#ffc93c" stop-opacity="0"/></radialGradient></defs>'
    save("ui/yindaodianji",
         svg(128, 128, halo,
             '<circle cx="64" cy="64" r="64" fill="url(#a)"/><circle cx="64" cy="64" r="44" fill="none" '
             'stroke="#fff4c8" stroke-width="4"/>'))


def rank(p, n):
    """Rank 1 is the highest."""
    tone = ("gold", "purple", "blue", "green", "stone")[int(n) - 1]
    p.form("M6 8Q20 8 32 2 44 8 58 8V34Q56 52 32 62 8 52 6 34Z", "gold", 1.6, 1.4)
    p.form("M11 13Q22 12 32 7 42 12 53 13V34Q50 48 32 56 14 48 11 34Z", tone if tone != "gold" else "crimson", 1.4, 1.8)
    signs.writing(p, signs.ROMAN[int(n)], 32, 32, 21)


def place(p, n):
    """The medal of the first three."""
    tone = ("gold", "silver", "bronze")[int(n) - 1]
    p.form("M12 34 2 60 14 56 22 63 30 42ZM52 34 62 60 50 56 42 63 34 42Z", "crimson", 1.5, 1.3)
    p.form(star(32, 27, 28, .86, 14), tone, 1.5, 1.4)
    p.form(disc(32, 27, 18), tone, 1.4, 1.4)
    signs.writing(p, str(n), 32, 27, 20, "#fff8e6")


def tier(p, n):
    n = int(n)
    p.form(poly((32, 0), (62, 18), (62, 46), (32, 64), (2, 46), (2, 18)),
           ("stone", "stone", "green", "green", "blue", "blue", "purple", "purple", "orange", "gold")[n - 1], 1.6, 2.4)
    signs.writing(p, signs.ROMAN[n], 32, 32, 26 if n != 8 else 22, width=5 if n != 8 else 4)


def times(p, n):
    signs.sun(p, "crimson")
    signs.writing(p, f"x{n}", 32, 32, 20 if len(str(n)) < 2 else 15)


def pile_of_gold(p, n):
    n = int(n)
    (lambda: things.coin(p), lambda: things.coins(p), lambda: things.purse(p), lambda: things.pile(p),
     lambda: things.chest(p, "wood", "brass", None, True),
     lambda: things.chest(p, "purple", "gold", None, True), lambda: things.chest(p, "crimson", "gold", "blue",
             True))[min(n, 6)]()


def wharf(p):
    with p.at(0, 0, .96):
        arms.ship(p, "crimson")
    with p.at(14, 16, .5):
        things.chest(p)


def offline(p):
    p.cord("M6 26Q32 4 58 26M16 38Q32 24 48 38", "stone", 6)
    p.form(disc(32, 51, 6), "stone", 1.6, 1.2)
    p.cord("M12 8 52 56", "crimson", 6)


def hot(p):
    arms.flame(p)


def fresh(p):
    """A seal on what costs half or gives twice as much."""
    p.form(star(32, 32, 32, .84, 14), "crimson", 1.6, 1.6)
    signs.writing(p, "x2", 32, 32, 21)


def football(p):
    p.form(disc(32, 32, 29), "white", 1.8, 2.6)
    p.flat(poly(*[(32 + math.cos(math.radians(a)) * 11, 32 + math.sin(math.radians(a)) * 11) for a in range(-90, 270,
            72)]), INK)
    for a in range(-90, 270, 72):
        c, s = math.cos(math.radians(a)), math.sin(math.radians(a))
        p.line(f"M{32 + c * 11:.1f} {32 + s * 11:.1f}L{32 + c * 20:.1f} {32 + s * 20:.1f}", INK, 2.4)
        p.flat(disc(32 + c * 26, 32 + s * 26, 5), INK)


def scene_bubble(p):
    p.form("M12 2H52Q62 2 62 12V42Q62 52 52 52H40L32 64 24 52H12Q2 52 2 42V12Q2 2 12 2Z", "gold", 1.6, 1.4)
    p.form("M13 6H51Q58 6 58 13V41Q58 48 51 48H13Q6 48 6 41V13Q6 6 13 6Z", "cream", 1.3, 1.6)


def crest(p, n):
    """A military rank: from a plain shield to a crowned star."""
    n = int(n)
    metal = ("iron", "bronze", "silver", "gold", "gold")[(n - 1) // 4]
    cloth = ("brown", "green", "blue", "purple", "crimson")[(n - 1) // 4]
    step = (n - 1) % 4
    with p.at(0, 4, .9) if n > 16 else nullcontext():  # room for the crown
        if n > 8:
            p.form("M16 22Q0 22-2 6 10 14 20 14ZM48 22Q64 22 66 6 54 14 44 14Z", metal, 1.5, 1.2)
        if n > 16:
            with p.at(0, -25, .5):
                signs.crown(p)
        with p.at(0, 2, .86):
            arms.shield(p, cloth, metal)
        if n > 12:
            p.form(star(32, 30, 15), "gold", 1.4, 1.2)
        for i in range(step + 1):
            p.form(f"M20 {50 - i * 7}L32 {43 - i * 7} 44 {50 - i * 7}V{54 - i * 7}L32 {47 - i * 7} 20 {54 - i * 7}Z", metal,
                   1.2, 0)


def turning_coin(p, i):
    wide = abs(math.cos(int(i) * math.pi / 8)) * 26 + 3
    p.form(disc(32, 32, wide, 29), "gold", 1.8, 2)
    if wide > 10:
        p.flat(disc(32, 32, wide * .66, 19), TONES["gold"][2], .5)


motifs(globals())

SLOTS = {"weapon": "sword", "helmet": "helmet", "armor": "armour", "Shield": "shield", "Boots": "boots",
         "pants": "leggings"}

DRAWN = {  # name: (drawing, width)
    "common/WiFi": ("offline", 128), "common/Zhujun": ("wharf", 120), "common/alliance_arrow": ("arrow_down", 32),
    "common/baoxiang": ("chest:wood,brass", 96), "common/dailypack": ("box_gift", 72),
    "common/double": ("fresh", 96), "common/hot": ("hot", 40),
    "common/snow_Fragment": ("snowflake", 48),
    "common/soldier_defence": ("shield", 40), "common/soldier_force": ("sword", 40),
    "common/soldier_life": ("heart", 40), "common/soldier_reduce": ("armour", 40),
    "common/xbbxlq2": ("chest:wood,brass,-,open", 96),
    "common/zuobiaodingwei": ("pin", 32),
    "common/tech_icon_ziyuan": ("tile leaf/basket", 120),
    "common/tech_icon_chengshifazhan": ("tile blue/castle", 120), "common/tech_icon_chengfang": ("tile stone/wall",
            120), "common/tech_icon_junshi": ("tile crimson/swords", 120),
            "common/tech_icon_equ": ("tile purple/armour", 120),
    "icon/heroattribute_1": ("round crimson/sword", 40),
    "icon/heroattribute_2": ("round blue/shield:cream,gold", 40), "icon/heroattribute_3": ("round leaf/heart", 40),
    "pandect/build": ("hammer", 64),
    "pandect/buildings": ("barracks", 64), "pandect/bingying": ("barracks", 56), "pandect/majiu": ("horse", 56),
    "pandect/shejian": ("archery", 56), "pandect/zhanche": ("catapult", 56), "pandect/xianjin": ("trap", 56),
    "pandect/xingjun": ("banner", 64), "pandect/xingjunliedui": ("helmet:steel,gold,crimson", 56),
    "pandect/matou": ("anchor", 64),
    "pandect/xiehuo": ("ship", 56), "pandect/xuyuanchi": ("fountain", 64), "pandect/mianfeixuyuan": ("coin", 56),
    "pandect/lianmengshiwu": ("shield:blue,gold", 64), "pandect/lianmengjuanxian": ("cart", 56),
    "pandect/worker1": ("builder", 56), "pandect/worker2": ("builder:crimson", 56), "ui/activity": ("calendar", 80),
    "ui/anbs": ("black_knight", 128), "ui/chat_speaker": ("horn", 48), "ui/chuzheng": ("banner", 72),
    "ui/zhufang": ("tower", 72),
    "ui/kaigongfuli1": ("box_gift:blue", 80), "ui/limit_yjbx": ("ruin", 80), "ui/limit_gathergold": ("pile", 80),
    "ui/limit_ruin1": ("black_knight", 80), "ui/limit_citywar": ("castle:crimson", 80),
    "ui/monthly_card_icon1": ("medal", 80),
    "ui/tzzb": ("dice", 80), "ui/wall_repair": ("builder+wall", 128), "ui/wall_fire": ("flame", 128),
    "ui/wall_whole": ("shield:blue,gold+wall", 192), "ui/notice_head": ("scroll", 36), "ui/notice_horn": ("horn", 36), "ui/c1": ("people", 40),
    "ui/c2-1": ("tag", 40), "ui/peibing_dengji_1": ("experience", 40), "ui/peibing_fuzhong_1": ("sack", 40),
    "ui/peibing_sudu_1": ("footsteps", 40), "ui/mark_403000_icon1": ("college", 56),
    "ui/mark_423000_icon1": ("barracks", 56), "ui/mark_424000_icon1": ("horse", 56),
    "ui/mark_425000_icon1": ("archery", 56),
    "ui/mark_426000_icon1": ("catapult", 56), "ui/mark_416000_icon1": ("trap", 56), "ui/mark_heal_icon1": ("heal", 56),
    "ui/mark_remove_icon1": ("pickaxe", 56), "ui/workshop_pro": ("gear", 56),
    "ui/yxsj_donghua": ("round gold/upward", 260), "ui/zb6": ("round purple/gear", 96),
    "ui/shuominganniu": ("experience", 28), "ui/xueyuan": ("college", 200), "email/huodong": ("calendar", 72),
    "email/geren": ("letter", 72),
    "email/lianmeng": ("shield:blue,gold", 72), "email/hln": ("bell", 72), "email/zhandou": ("swords", 72),
    "email/liangshi": ("basket", 72), "email/yeshou": ("wolf", 72), "email/fx": ("compass", 72),
    "email/ruin": ("black_knight", 72),
    "UnionRes/lm7": ("swords", 96), "UnionRes/lm9": ("castle", 96), "UnionRes/lm6": ("potion:blue", 96), "UnionRes/lm8": ("hand_shake", 96),
    "UnionRes/lm5": ("market", 96), "UnionRes/lm16": ("trophy", 96), "UnionRes/lm13": ("box_gift", 96),
    "UnionRes/lm15": ("treasure", 96), "UnionRes/lm14": ("letter+plus", 96),
    "activity/Lv_show": ("round gold/castle", 72), "activity/dailysign": ("calendar", 80), "activity/hd4": ("pile", 80),
    "activity/hd5": ("box_gift", 80),
    "activity/hd6": ("castle", 80), "activity/football": ("football", 160),
    "activity/xzk": ("chest:wood,brass,-,open", 96), "activity/ng": ("pumpkin", 200),
    "EquipmentPackage/ArmorPack": ("chest:crimson,gold,blue", 160),
    "EquipmentPackage/baoxiang6": ("chest:purple,gold,sky", 120),
    "EquipmentPackage/baoxiang7": ("chest:purple,gold,-,open", 120)}

PACKS = {
    "HomeConstruction": "crate:oak,steel+hammer", "MasterSmith": "chest:dark,brass+anvil",
    "Drillmaster": "chest:crimson,gold+sword", "Scholar": "chest:blue,silver+open_book",
    "CrownFavor": "chest:purple,gold,red+crown",
    "AllianceGift": "box_gift:blue+hand_shake", "BuilderPurse": "purse:oak+hammer",
    "SoldierPurse": "purse:crimson+sword", "HunterPurse": "purse:green+bow_arms", "HeroPurse": "purse:purple+helmet",
    "SmithPurse": "purse:dark+anvil",
    "FirstTribute": "treasure:green", "WarBanner": "chest:crimson,steel+banner", "Weapon": "crate:oak,steel+sword",
    "Helmet": "crate:oak,steel+helmet", "Armor": "crate:oak,steel+armour", "Shield": "crate:oak,steel+shield",
    "Boots": "crate:oak,steel+boots", "Leggings": "crate:oak,steel+leggings", "Storehouse": "cart+wheat",
    "VipTribute": "chest:purple,gold+vip", "VipGift": "box_gift:purple+vip", "RareMaterials": "crate:oak,brass+gem",
    "HeroSummons": "chest:blue,gold+horn", "HeroMuster": "chest:navy,gold+people", "SoulStones": "reliquary+crystal",
    "Hourglass": "chest:oak,brass+hourglass"}

VIP = {1001: "tent+heart", 1002: "swords+upward", 1003: "shield+upward", 1004: "heart+upward", 1005: "flag:gold+plus",
       1006: "footsteps+upward", 1007: "wolf+footsteps", 1008: "lightning+clock", 1009: "hammer+clock",
       1010: "basket+upward"}


def arrow_down(p):
    p.form("M6 18 32 46 58 18 58 32 32 60 6 32Z", "gold", 1.8, 2)


MOTIFS["arrow_down"] = arrow_down


def pale(name, text, width):
    """A drawing as it looks where nothing has been put yet, or what isn't chosen."""
    draw(name, text, width)
    gray(name, name)


def numbered():
    for n in range(1, 11):
        draw(f"ui/num_{n}", f"tier:{n}", 44)
        draw(f"ui/turntable_num{n}", f"times:{n}", 120)
    for n in range(1, 4):
        draw(f"common/p1{n}", f"place:{n}", 60)
    for n in range(1, 6):
        for name in f"common/alliance_{n}", f"common/allance_{n}", f"icon/allance_r{n}":
            draw(name, f"rank:{n}", 48)
    for n in range(1, 5):
        draw(f"icon/dengji0{n}", f"rank:{n}", 48)
    for n in range(1, 21):
        draw(f"ui/MilitaryRank_{n}", f"crest:{n}", 112)
    for n in range(8):
        draw(f"icon/shop_gold{n}", f"pile_of_gold:{n}", 104)
        draw(f"icon/jinbi0{n + 1}", f"turning_coin:{n}", 40)
    for n, tone in enumerate(("red", "blue", "green", "stone"), 1):
        draw(f"ui/zb_sj{n}", f"hollow:{tone}", 72)
    for n, tone in enumerate(("green", "blue", "purple", "orange"), 1):
        draw(f"ui/allbox_{n}", f"chest:{tone},gold", 120)
    for n in range(1, 18):
        draw(f"post/{n}", f"round {'blue' if n < 9 else 'stone'}/" + ("scroll", "baton", "coins", "key", "hammer",
                                                                      "college", "horseshoe", "crate", "bread", "mask",
                                                                      "flag:white", "torn", "sack", "footsteps",
                                                                      "bandit", "skull", "crown")[n - 1], 96)
    for n, kind in enumerate(("scroll+sword", "basket", "tower", "castle:crimson", "ship"), 1):
        draw(f"activity/icon_{n}", kind, 80)


def hollow(p, tone):
    """A socket for a crystal of one kind."""
    p.form("M32 0 62 32 32 64 2 32Z", "gold", 1.6, 1.6)
    p.form("M32 8 54 32 32 56 10 32Z", tuple(mix(c, INK, .45) for c in TONES[tone]), 1.5, 1.4)


def chain(p):
    for x, y in ((14, 16), (26, 27), (38, 38), (50, 49)):
        p.line(disc(x, y, 9, 7), INK, 6.5)
        p.line(disc(x, y, 9, 7), TONES["steel"][1], 3.6)


motifs(globals())


# What faces in chat say: their eyes and mouths as lines, then what is filled: a path and its colour.
EYES = "M21 24V29M43 24V29"
FACES = [(EYES + "M18 40Q32 54 46 40", ()),
         ("M16 28Q21 21 26 28M38 28Q43 21 48 28", (("M16 37H48Q46 55 32 55T16 37Z", "#6e1a14"),
                                                   ("M24 50Q32 45 40 50Q37 55 32 55T24 50Z", "#e06a52"))),
         ("M21 24V29M37 27H48M20 41Q34 52 45 38", ()),
         (EYES + "M20 48Q32 36 44 48", (("M45 32Q52 42 47 45 40 45 45 32Z", "#5e93d6"),)),
         ("M14 19 26 25M50 19 38 25M21 28V31M43 28V31M21 47Q32 39 43 47", ()),
         (EYES + "M17 16Q21 13 25 16M39 16Q43 13 47 16", ((disc(32, 44, 6, 8), "#6e1a14"),)),
         ("M18 42Q32 55 46 42", tuple((f"M{x} 34Q{x - 12} 25 {x - 7} 19 {x - 2} 16 {x} 22 {x + 2} 16 {x + 7} 19 "
                                       f"{x + 12} 25 {x} 34Z", "#b5382c") for x in (20, 44))),
         ("M20 43Q34 50 46 40", (("M10 21H54L52 30Q44 37 35 27H29Q20 37 12 30Z", INK),))]


def emoji():
    for number, (lines, forms) in enumerate(FACES, 1):
        save(f"emoji/emoji{number:03}",
             svg(64, 64, "<defs>", fade("b", GOLD_LIGHT, GOLD), "</defs>", f'<path d="{disc(32, 32, 30)}" fill="{INK}"/>',
                 f'<path d="{disc(32, 31.5, 27)}" fill="url(#b)"/>',
                 *(f'<path d="{form}" fill="{color}"/>' for form, color in forms),
                 f'<path d="{lines}" fill="none" stroke="{INK}" stroke-width="4" stroke-linecap="round" '
                 f'stroke-linejoin="round"/>'))


def research():
    """A research's cogwheel, the disc in it, the sparks of the one under study, and the road to those that need it."""
    cogs = []
    for i in range(16):
        for turn, r in (-8.5, 60), (-5.5, 67), (5.5, 67), (8.5, 60):
            a = math.radians(i * 22.5 + turn)
            cogs.append(f"{68 + math.cos(a) * r:.1f} {68 + math.sin(a) * r:.1f}")
    save("college/wheel", svg(136, 136, "<defs>", fade("g", GOLD_LIGHT, GOLD, GOLD_DEEP), "</defs>",
        f'<path d="M{"L".join(cogs)}Z" fill="url(#g)" stroke="{INK}" stroke-width="2" stroke-linejoin="round"/>'
        f'<circle cx="68" cy="68" r="57" fill="none" stroke="{GOLD_DEEP}" stroke-width="1.5"/>',
        *(f'<circle cx="{68 + math.cos(a) * 60.5:.1f}" cy="{68 + math.sin(a) * 60.5:.1f}" r="1.8" fill="{INK}"/>'
          for a in (math.radians(i * 22.5) for i in range(16)))))
    save("college/disc", svg(112, 112, "<defs>", fade("w", "#6b4629", "#8f6239"), "</defs>",
        f'<circle cx="56" cy="56" r="55" fill="{INK}"/><circle cx="56" cy="56" r="52.5" fill="url(#w)"/>'
        '<path d="M10 44A48 48 0 0 1 102 44" fill="none" stroke="#2c1a0e" stroke-opacity=".45" stroke-width="4"/>'))
    save("college/sparks", svg(112, 112,
        *(f'<path d="M56 4.5 59 9 56 13.5 53 9Z" fill="{GOLD_LIGHT}" transform="rotate({i * 20} 56 56)"/>'
          for i in range(18))))
    for name, tones in ("road", ("#5a3a22", "#8a5e38", "#5a3a22")), ("road_known", (GOLD_LIGHT, GOLD, GOLD_DEEP)):
        save(f"college/{name}", svg(40, 20, "<defs>", fade("r", *tones), "</defs>",  # lies at any angle: free edges
            rect(2, 2, 36, 16, 5, INK), rect(4, 4, 32, 12, 3, "url(#r)")))


def main():
    plates()
    emoji()
    research()
    bubbles()
    glows()
    for name, (text, width) in DRAWN.items():
        draw(name, text, width)
    for name, text in PACKS.items():
        draw(f"EquipmentPackage/{name}", text, 160)
        draw(f"Package/{name}", text, 320)
    for code, text in VIP.items():
        draw(f"icon/vip_{code}", "round purple/" + text, 80)
    for name, kind in SLOTS.items():
        pale(f"ui/{name}", kind, 80)
        draw(f"ui/{name}1", kind, 64)
    for name, text in {"ui/c1-1": "people", "ui/c2": "tag", "ui/peibing_dengji": "experience",
                       "ui/peibing_fuzhong": "sack", "ui/peibing_sudu": "footsteps",
                       "ui/chat_speaker1": "horn"}.items():
        pale(name, text, 40 if "speaker" not in name else 48)
    draw("icon/icon_bubble", "scene_bubble", 96, 104)  # what is in it stands 62 above its lower edge
    numbered()

    for tree, tone in ("zhandou", "crimson"), ("fazhan", "leaf"), ("fuzhu",
                                                                   "blue"):  # the frames of the three kinds of talents
        p = Picture(104)
        p.form(disc(32, 32, 31), "gold", 1.4, 1.4)
        p.form(disc(32, 32, 27), tone, 1.4, 1.6)
        p.save(f"common/common_skill{tree}")
    p = Picture(96, outline=2.2)
    with p.at(turn=-30):  # turned by -120 degrees it points down
        hand(p)
    p.save("icon/icon_goldfinger")
    p = Picture(72, 112, box=36, outline=2)
    p.form("M14 18H22V44L18 54 14 44Z", "steel", 1.3, 1.3)
    p.form("M6 13H30V18H6Z", "gold", 1.3, 1)
    p.form(box(15, 3, 6, 10, 2), "crimson", 1.2, .8)
    p.save("ui/sword")
    p = Picture(40, outline=2.5)
    p.form("M46 6 18 32 46 58 46 44 34 32 46 20Z", "gold", 1.6, 2)
    p.save("common/common_arrow1")
    save("activity/footshadow",
         svg(300, 120,
             '<defs><radialGradient id="a"><stop stop-color="#3a2414" stop-opacity=".6"/><stop offset="1" '
             'stop-color="#3a2414" stop-opacity="0"/></radialGradient></defs><ellipse cx="150" cy="60" rx="150" '
             'ry="60" fill="url(#a)"/>'))


if __name__ == "__main__":
    main()
