#!/usr/bin/env python3
"""Draws docs/style.png: a page put together from the kit, as layouts do (needs rsvg-convert and the game's fonts)."""
import re
import subprocess
from itertools import count

from draw import RES

numbers = count()


def read(name):
    """Size, view and content, with names of its own."""
    text = (RES / f"{name}.svg").read_text()
    head = re.search(r"<svg[^>]*>", text)[0]
    w, h = (float(re.search(rf' {side}="([\d.]+)"', head)[1]) for side in ("width", "height"))
    view = re.search(r'viewBox="([^"]+)"', head)
    look = re.search(r' fill="[^>]*', head)
    n = next(numbers)
    body = re.sub(r'(id="|url\(#|href="#)(\w+)', rf"\1n{n}_\2", text[text.index(head) + len(head):text.rindex("</svg>")])
    look = look[0].removesuffix(">") if look else ""
    return w, h, [float(v) for v in view[1].split()] if view else [0, 0, w, h], f"<g{look}>{body}</g>"


def window(x, y, w, h, view, body):
    return (f'<svg x="{x}" y="{y}" width="{w}" height="{h}" viewBox="{" ".join(map(str, view))}" preserveAspectRatio="none">'
            f"{body}</svg>")


def image(name, x, y, w=None, h=None):
    own_w, own_h, view, body = read(name)
    return window(x, y, w or own_w, h or (own_h * w / own_w if w else own_h), view, body)


def sliced(name, x, y, w, h, edge, top=None):
    """`edge` left and right and `top` above and below don't stretch."""
    own_w, own_h, _, body = read(name)
    top = edge if top is None else top
    columns = (0, x, edge, edge), (edge, x + edge, own_w - 2 * edge, w - 2 * edge), (own_w - edge, x + w - edge, edge, edge)
    rows = (0, y, top, top), (top, y + top, own_h - 2 * top, h - 2 * top), (own_h - top, y + h - top, top, top)
    return "".join(window(to_x, to_y, wide, high, (from_x, from_y, own_wide, own_high), body)
                   for from_x, to_x, own_wide, wide in columns for from_y, to_y, own_high, high in rows if wide > 0 and high > 0)


def text(x, y, words, size=22, color="#3b2616", font="Noto Sans, Lato", anchor="start", bold=False, edge=False):
    look = ' font-weight="bold"' if bold else ""
    if edge:
        look += f' stroke="#3a2414" stroke-width="{size / 6:g}" paint-order="stroke" stroke-linejoin="round"'
    return (f'<text x="{x}" y="{y}" font-family="{font}" font-size="{size}" fill="{color}" text-anchor="{anchor}"{look}>'
            f"{words}</text>")


def title(x, y, words, size=24, color="#fff4dc"):
    return text(x, y, words, size, color, "Vollkorn", "middle", True, True)


def main():
    page = [image("login/xuanquBG", 0, -150, 640, 1136), sliced("ui/kit/top_bar", 0, 0, 640, 80, 0)]
    for i, (kind, amount) in enumerate((("food", "24.5k"), ("wood", "18.2k"), ("iron", "3,150"), ("silver", "820"),
                                        ("gold", "1,260"))):
        page += [image(f"ui/kit/icon_{kind}", 8 + i * 126, 14, 44),
                 text(56 + i * 126, 45, amount, 20, "#fff4dc", bold=True)]
    page += [sliced("ui/kit/panel", 20, 120, 600, 800, 32), sliced("ui/kit/ribbon_crimson", 130, 96, 380, 64, 48, 0),
             title(320, 133, "Barracks", 28), image("ui/kit/close", 566, 98, 60)]
    page += [sliced("ui/kit/panel_inner", 44, 172, 552, 150, 12), image("hero/head_170001", 66, 190, 112),
             image("ui/kit/head_frame", 58, 184, 126), text(204, 216, "Aldric", 26, font="Vollkorn", bold=True)]
    page += [image("ui/kit/star_on" if i < 4 else "ui/kit/star_off", 204 + i * 30, 226, 28) for i in range(6)]
    page += [sliced("ui/kit/bar_track", 204, 270, 290, 24, 12, 0), sliced("ui/kit/bar_green", 208, 274, 190, 16, 8, 0),
             sliced("ui/kit/level_plate", 512, 192, 68, 28, 10), text(546, 212, "Lv. 24", 17, "#fff4dc",
                                                                      anchor="middle", bold=True)]
    for i, (icon, words, state) in enumerate((("icon/small_400000_icon1", "Requires Castle Lv. 7", "yes"),
                                              ("icon/common_icon_wood", "12,400 / 18,200", "yes"),
                                              ("icon/common_icon_iron", "4,000 / 3,150", "no"))):
        y = 336 + i * 64
        page += [sliced(f"ui/kit/row_{('light', 'dark')[i % 2]}", 44, y, 552, 60, 12), image(icon, 56, y + 7, 46),
                 text(118, y + 38, words, 22, "#b5382c" if state == "no" else "#3b2616"),
                 image(f"ui/kit/{state}", 544, y + 11, 38)]
    for i, item in enumerate(("item200", "item300", "item1040", "item1278", "item565")):
        x = 46 + i * 111
        page += [image(f"ui/kit/quality_{i + 1}", x, 540, 104), image(f"goods/{item}", x + 13, 552, 78),
                 sliced("ui/kit/count_plate", x + 56, 614, 42, 26, 10),
                 text(x + 77, 633, ("12", "5", "3", "10", "1")[i], 17, "#fff4dc", anchor="middle", bold=True)]
    for i, icon in enumerate(("icon/army_42300007_icon1", "icon/army_42400009_icon1", "icon/science_mil_a_2",
                              "icon/skill2_610200", "icon/building_xunlian", "icon/quest_monster_icon1")):
        page.append(image(icon, 48 + i * 92, 664, 80))
    for i, (tone, words) in enumerate((("blue", "Details"), ("crimson", "Dismiss"), ("gray", "Locked"))):
        page += [sliced(f"ui/kit/button_{tone}", 44 + i * 187, 764, 178, 60, 16), title(133 + i * 187, 800, words, 22)]
    page += [sliced("ui/kit/button_gold", 44, 836, 270, 68, 16), image("ui/kit/icon_gold", 72, 846, 42),
             title(196, 876, "Finish now"), sliced("ui/kit/button_green", 326, 836, 270, 68, 16),
             title(461, 876, "Train")]
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="640" height="940">{"".join(page)}</svg>'
    subprocess.run(["rsvg-convert", "--unlimited", "-o", RES.parent / "docs/style.png"], input=svg.encode(), check=True)


if __name__ == "__main__":
    main()
