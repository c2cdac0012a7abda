#!/usr/bin/env python3
"""Draws the monsters of the world map to res/monster: a picture each, and the layout that moves it.

Clips last a second: "daiji" stands, "gongji" attacks, "siwang" falls. Figures stand at 0, 0, look left, and y runs down.
"""
from city_paths import moved
from city_solids import Model
from draw import RES, disc


class Figure:
    """Draws in the figure's own units."""

    def __init__(self, m, x=0, y=0, k=1.0):
        self.m, self.place = m, (x, y, k)

    def form(self, d, tone, side="round", line=2.2):
        self.m.form(moved(d, *self.place), tone, side, line)

    def line(self, d, color="#3a2414", width=2.2, opacity=1):
        self.m.line(moved(d, *self.place), color, width * self.place[2], opacity)

    def dot(self, x, y, r, tone, line=1.6):
        left, top, k = self.place
        self.m.form(disc(left + x * k, top + y * k, r * k), tone, "round", line)

    def eye(self, x, y):
        self.dot(x, y, 4.2, ("#ffe07a",) * 3)
        self.dot(x - 1, y, 1.7, "black", 0)

    def shade(self, wide):
        x, y, k = self.place
        self.m.shades.append(disc(x + 10 * k, y, wide * k, wide * 0.34 * k))
        self.m.see(x - wide * k, y + wide * 0.3 * k), self.m.see(x + (wide + 10) * k, y)


def boar(m, x=0, y=0, k=1.0):
    f = Figure(m, x, y, k)
    f.shade(52)
    for leg in ("M-26 -24L-30 2L-18 2L-14 -24Z", "M26 -24L24 2L36 2L38 -26Z"):
        f.form(leg, "brown", "right")
    f.form("M-40 -38Q-42 -74 -6 -80Q36 -84 50 -58Q56 -40 46 -24Q20 -10 -14 -14Q-38 -20 -40 -38Z", "brown")
    f.form("M-30 -72L-22 -92L-14 -79L-6 -97L2 -82L12 -98L18 -82L30 -93L32 -77L44 -82L42 -68Q4 -84 -30 -72Z", "walnut")
    for leg in ("M-12 -22L-16 6L-2 6L0 -22Z", "M14 -20L12 6L26 6L28 -20Z"):
        f.form(leg, "brown")
    f.line("M50 -56Q62 -64 56 -74", "#3a2414", 3.4)
    f.form("M-70 -34Q-78 -56 -58 -68Q-38 -78 -24 -62Q-14 -44 -28 -28Q-44 -16 -70 -34Z", "leather")
    f.form("M-84 -30Q-88 -44 -74 -48Q-62 -48 -62 -34Q-66 -22 -84 -30Z", "rose")
    f.line("M-79 -37L-79 -33M-72 -38L-72 -34", "#7a2f3c", 3)
    f.form("M-66 -26Q-76 -34 -74 -48L-68 -46Q-66 -36 -58 -30Z", "white", "left")
    f.form("M-40 -70L-34 -90L-22 -72Z", "leather")
    f.line("M-62 -60L-48 -56", width=4)
    f.eye(-54, -51)


def wolf(m, x=0, y=0, k=1.0, coat="steel"):
    f = Figure(m, x, y, k)
    f.shade(44)
    for leg in ("M-22 -30L-26 2L-16 2L-10 -30Z", "M30 -32L34 2L44 2L42 -32Z"):
        f.form(leg, coat, "right")
    f.form("M40 -52Q68 -60 74 -36Q70 -26 62 -30Q58 -42 40 -40Z", coat)
    f.form("M-34 -44Q-30 -70 4 -66Q42 -66 48 -46Q48 -30 36 -26Q4 -26 -14 -20Q-32 -26 -34 -44Z", coat)
    f.form("M-34 -66L-22 -76L-24 -62L-10 -72L-14 -58L2 -64L-6 -48Q-18 -38 -32 -44Z", "iron")
    for leg in ("M-12 -28L-14 6L-4 6L2 -28Z", "M18 -30L24 6L34 6L32 -30Z"):
        f.form(leg, coat)
    f.form("M-74 -54Q-72 -64 -52 -72Q-34 -78 -26 -62Q-24 -46 -38 -42Q-52 -40 -62 -46Q-72 -48 -74 -54Z", coat)
    f.form("M-70 -50L-58 -42Q-48 -36 -40 -42L-56 -50Z", "white", "right")
    f.line("M-66 -50L-63 -45M-59 -49L-57 -44", "#ffffff", 2.6)
    f.dot(-73, -56, 4, "black")
    for ear in ("M-46 -72L-44 -94L-32 -74Z", "M-34 -72L-26 -90L-20 -68Z"):
        f.form(ear, coat)
    f.eye(-52, -61)


def wolves(m):
    wolf(m, 34, -22, 0.82, "iron")
    wolf(m, -10, 0, 1.0)


def bandit(m, x, y, k, hood, blade=True):
    f = Figure(m, x, y, k)
    f.shade(24)
    f.form("M-12 -30L-14 2L-2 2L0 -30ZM4 -30L6 2L18 2L16 -30Z", "leather")
    f.form("M-18 -30Q-22 -62 -12 -70Q2 -76 16 -70Q26 -60 22 -28Q2 -18 -18 -30Z", hood)
    f.line("M-18 -42Q2 -36 22 -42", "#3a2414", 5)
    f.line("M-18 -42Q2 -36 22 -42", "#e9b949", 2)
    f.form("M-14 -72Q-20 -98 2 -102Q24 -98 18 -72Q2 -64 -14 -72Z", hood)
    f.form("M-12 -78Q-12 -92 0 -92Q10 -92 9 -78Q0 -72 -12 -78Z", "skin")
    f.form("M-13 -82L9 -82Q8 -72 -2 -70Q-12 -72 -13 -82Z", "crimson", "left", 1.6)
    f.line("M-8 -86L-5 -86M2 -86L5 -86", width=3.4)
    if blade:
        f.form("M-38 -90Q-30 -72 -26 -54L-20 -56Q-24 -76 -34 -92Z", "silver", "left", 1.8)
        f.line("M-30 -52L-16 -58", "#3a2414", 5)
        f.form("M-26 -52Q-22 -60 -14 -62L-12 -54L-20 -46Z", "skin")
    else:
        f.line("M30 -4L22 -100", "#3a2414", 6), f.line("M30 -4L22 -100", "#a06a3a", 3)
        f.form("M14 -100L22 -122L30 -100Z", "steel", "left", 1.8)
        f.form("M16 -56Q24 -62 30 -56L28 -46L18 -46Z", "skin")


def bandits(m):
    bandit(m, 26, -24, 0.94, "brown", False)
    bandit(m, -24, 0, 1.06, "green")


def troll(m, skin="teal"):
    f = Figure(m)
    f.shade(50)
    m.see(-72, -140)  # the club bulges
    f.form("M-26 -34L-32 4L-6 4L-4 -34ZM8 -34L8 4L34 4L30 -34Z", skin)
    f.form("M-34 -34Q-46 -84 -20 -102Q6 -114 34 -98Q52 -76 40 -32Q4 -16 -34 -34Z", skin)
    f.form("M-20 -34Q-26 -66 -2 -74Q24 -68 22 -34Q2 -24 -20 -34Z", ("#d9f0d0", "#a9d6b4", "#5c9a84"), "round", 1.6)
    f.form("M-34 -42Q0 -22 40 -42L42 -20Q20 -26 14 -10Q0 -22 -14 -10Q-20 -26 -36 -20Z", "leather")
    f.form("M-30 -106Q-34 -140 0 -144Q34 -140 28 -106Q0 -92 -30 -106Z", skin)
    f.form("M-30 -122L-46 -132L-32 -112ZM28 -122L46 -132L32 -112Z", skin)
    f.form("M-12 -118Q-2 -128 8 -118Q10 -108 -2 -106Q-14 -108 -12 -118Z", "leaf")
    f.line("M-20 -128L-8 -124M18 -128L8 -124", width=4.4)
    f.eye(-14, -119), f.eye(14, -119)
    f.form("M-16 -102L-12 -112L-8 -101ZM8 -101L12 -112L16 -102Z", "white", "left", 1.4)
    f.form("M-62 -118Q-74 -152 -58 -160Q-40 -160 -42 -128L-36 -66L-46 -64Z", "wood")
    f.line("M-66 -146L-58 -142M-50 -152L-44 -146M-58 -128L-50 -126", "#6e4424", 3)
    f.form("M-38 -92Q-58 -84 -56 -64Q-50 -50 -34 -58L-28 -78Z", skin)
    f.form("M38 -90Q60 -70 52 -40Q44 -32 34 -40L32 -70Z", skin)


def stone_giant(m):
    troll(m, "stone")
    Figure(m).form("M-24 -136L-30 -160L-13 -148L0 -166L13 -148L30 -160L24 -136Q0 -144 -24 -136Z", "gold")


def wyvern(m, skin="crimson"):
    f = Figure(m)
    f.shade(54)
    wing = "M14 -76Q30 -142 86 -150Q78 -132 92 -118Q76 -112 80 -94Q62 -96 56 -78Q42 -80 30 -62Z"
    f.form(wing, ("#ffb88a", "#e0784a", "#94402a"), "left")
    f.line("M16 -76Q50 -112 86 -150M22 -72Q58 -98 92 -118M26 -68Q52 -82 80 -94", "#94402a", 2.4)
    f.form("M20 -30Q64 -26 82 -6Q60 -10 26 -8Z", skin), f.form("M80 -14L98 0L78 2Z", "orange")
    f.form("M-26 -24Q-34 -62 -6 -74Q26 -80 36 -46Q38 -18 12 -10Q-16 -8 -26 -24Z", skin)
    f.form("M-20 -22Q-26 -50 -6 -58Q8 -44 6 -16Q-10 -10 -20 -22Z", "straw", "left", 1.6)
    f.line("M-20 -44Q-8 -40 4 -42M-22 -32Q-8 -28 6 -30", "#b58a2a", 2)
    f.form("M-14 -14L-20 6L2 6L4 -14ZM14 -14L12 6L34 6L28 -18Z", skin)
    f.form("M-12 -62Q-30 -88 -26 -110L-8 -112Q-6 -90 12 -72Z", skin)
    f.form("M-64 -104Q-62 -120 -38 -128Q-14 -130 -8 -112Q-10 -98 -30 -96Q-54 -94 -64 -104Z", skin)
    f.form("M-22 -126L-6 -146L-10 -122ZM-12 -120L8 -134L-4 -112Z", "cream")
    f.form("M-58 -99L-50 -88Q-34 -88 -26 -97Z", skin, "right")
    f.line("M-56 -100L-54 -95M-48 -99L-46 -94M-40 -98L-38 -93", "#ffffff", 2.6)
    f.eye(-34, -114)
    f.form("M-70 -96Q-88 -100 -94 -88Q-86 -90 -84 -82Q-78 -90 -68 -88Z", "orange", "left", 1.4)


def elder_dragon(m):
    wyvern(m, "navy")
    Figure(m).form("M-48 -128L-52 -148L-38 -139L-28 -154L-20 -138L-6 -146L-12 -122Q-30 -126 -48 -128Z", "gold")


def layout(name, place, boss=""):
    x, y, w, h = place
    y -= 88 if boss else 30  # their names stand above the health of a boss, else below the middle of their tile
    body = f'  <Image name="body" picture="monster/{name}.png" size="{w} {h}" anchor="0.5 0" x="{x:g}" y="{y:g}"/>'
    stand, attack = ("stand0", "attack1") if boss else ("daiji", "gongji")
    lines = ["<Node>", body, *([boss] if boss else [])]
    lines += [f'  <Clip name="{stand}" frames="90"><Track node="body" scale="0:1,1 45:1.02,0.97 90:1,1" ease="sine"/></Clip>']
    lines += [
        f'  <Clip name="{attack}" frames="48"><Track node="body" move="0:0,0 14:16,4 22:-34,-10 48:0,0" ease="sine"/><Track'
        ' node="body" rotation="0:0 14:7 22:-9 48:0" ease="sine"/></Clip>'
    ]
    if not boss:
        lines += [
            '  <Clip name="siwang" frames="60"><Track node="body" rotation="0:0 30:86 60:86" ease="in"/><Track node="body"'
            ' opacity="0:255 36:255 60:0"/></Clip>'
        ]
    (RES / f"monster/{name}.xml").write_text("\n".join(lines + ["</Node>"]) + "\n")


PANEL = """  <Panel name="health" size="240 96" y="266">
    <Text name="txt_lvlimit" style="light" fontSize="24" top="0"/>
    <Image style="track" size="220 26" y="-4"><Bar name="bar_health" style="crimson"/><Text name="txt_pecent" style="count" fontSize="20"/></Image>
    <Text name="txt_countdown" style="light" fontSize="22" bottom="-4"/>
  </Panel>"""


def main():
    (RES / "monster").mkdir(exist_ok=True)
    for number, draw in enumerate((wolves, bandits, troll, boar, wyvern), 1):
        m = Model(1.0)
        draw(m)
        layout(f"monster{number}", m.save(f"monster/monster{number}"))
    for name, draw, scale in ("worldboss", stone_giant, 1.7), ("worldboss2", elder_dragon, 1.8):
        m = Model(scale)
        draw(m)
        layout(name, m.save(f"monster/{name}"), PANEL)


if __name__ == "__main__":
    main()
