#!/usr/bin/env python3
"""Draws what alliances build on the world map, and what a fortress does for them."""
from city_castle import keep, round_tower
from city_fields import boulder, cart, crystal, field, log
from city_solids import Model
from city_town import hay
from compose import draw
from draw import disc, star

LOOK = {"wall": "rubble", "roof": "royal", "trim": "gold", "banner": "royal", "flag": "blue"}


def banner(m, x, y, z, height, tone="royal"):
    """The alliance's flag on its pole."""
    m.pole(x, y, z, height, "wood", 4)
    sx, sy = m.at(x, y, z + height)
    m.see(sx + 50, sy - 6)
    m.form(f"M{sx} {sy}Q{sx + 16} {sy - 8} {sx + 30} {sy}T{sx + 52} {sy - 2}L{sx + 42} {sy + 13}L{sx + 52} {sy + 28}Q{sx + 38} {sy + 34} {sx + 26} {sy + 28}T{sx} {sy + 30}Z", tone, "left")
    m.form(star(sx + 20, sy + 14, 8), "gold", "left", 1.2)
    m.form(disc(sx, sy, 4.5), "gold", "plain", 1.4)


def yard(m, top="earth"):
    m.block(-128, -128, 128, 128, 0, 8, "rubble", top)


def fence(m):
    m.fence((-120, 120), (-30, 120), high=18), m.fence((30, 120), (120, 120), high=18)
    m.fence((120, -120), (120, 120), high=18)


def fortress(m):
    m.block(-140, -140, 140, 140, 0, 10, "slab")
    with m.on(0, 0, 10):
        for x, y in ((-104, -104), (104, -104), (-104, 104)):
            if (x, y) == (104, -104):  # the walls at the back
                m.block(-104, -114, 104, -94, 0, 62, "rubble")
                m.block(-114, -104, -94, 104, 0, 62, "rubble")
            round_tower(m, x, y, 0, 30, 96, 58, LOOK)
        keep(m, -14, -14, 0, 50, 150, LOOK | {"banner": "royal"}, 90, 4, 2)
        left, _ = m.block(-94, 94, 94, 114, 0, 62, "rubble")
        left.stones(9, "rubble")
        left.form(left.arch(74, 0, 40, 50), "wood"), left.form(left.arch(80, 0, 28, 43), "coal")
        m.merlons((-94, 114), (94, 114), 62, "rubble", 14, 12)
        _, right = m.block(94, -94, 114, 94, 0, 62, "rubble")
        right.stones(9, "rubble")
        m.merlons((114, 94), (114, -94), 62, "rubble", 14, 12)
        round_tower(m, 104, 104, 0, 30, 96, 58, LOOK)
        banner(m, -14, -14, 240, 64)


def farm(m):
    yard(m, "grass")
    with m.on(0, 0, 8):
        with m.on(-58, -58):
            m.drum(0, 0, 0, 26, 74, "chalk", low=34)
            m.cone(0, 0, 72, 36, 46, "crimson", 3)
        left, _ = m.block(-10, -104, 96, -30, 0, 46, "crimson")
        left.form(left.arch(36, 0, 32, 36), "oak"), left.windows(2, 20)
        m.gable(-10, -104, 96, -30, 46, 50, "thatch", over=10, rows=4)
        field(m, -112, 0, -8, 104), field(m, 8, 0, 108, 104)
        hay(m, 104, -8, 18)
        fence(m)
        banner(m, -112, 112, 0, 130)


def sawmill(m):
    yard(m)
    with m.on(0, 0, 8):
        for x, y in ((-96, -90), (-50, -100), (0, -104), (50, -100)):
            m.pine(x, y, 70)
        with m.on(-6, -4):
            left, right = m.block(-70, -50, 60, 20, 0, 56, "oak")
            left.planks(13, "oak"), right.planks(8, "oak")
            left.form(left.arch(44, 0, 48, 46), "coal")
            m.gable(-70, -50, 60, 20, 56, 54, "shingle", wall="oak", over=10, rows=4)
        m.beam((-46, 62, 14), (40, 62, 14), "wood", 8)
        sx, sy = m.at(0, 62, 22)
        m.form(star(sx, sy, 24, 0.82, 14), "steel", "left"), m.knob(0, 62, 18, 4, "dark")
        for x, z, row in ((-104, 7, 0), (-104, 7, 1), (-104, 7, 2), (-104, 19, 0.5), (-104, 19, 1.5), (-104, 31, 1)):
            log(m, x + 150, 84, z, row)
        fence(m)
        banner(m, -112, 112, 0, 130)


def pit(m, stone, ore):
    yard(m)
    with m.on(0, 0, 8):
        boulder(m, -70, -84, 50, 40, 132, stone)
        boulder(m, 34, -62, 62, 48, 92, stone)
        boulder(m, -24, -8, 70, 44, 96, stone)
        sx, sy = m.at(10, 34)
        m.form(f"M{sx - 30} {sy + 4}L{sx - 26} {sy - 48}Q{sx} {sy - 72} {sx + 26} {sy - 48}L{sx + 30} {sy + 4}Z", "wood", "left")
        m.form(f"M{sx - 20} {sy + 4}L{sx - 18} {sy - 42}Q{sx} {sy - 58} {sx + 18} {sy - 42}L{sx + 20} {sy + 4}Z", "coal", "left")
        for x, y, h, lean in ((-104, 10, 46, -0.3), (-86, 30, 34, 0.2), (70, -96, 50, 0.3), (92, -80, 34, 0.5)):
            crystal(m, x, y, 0, h, ore, lean)
        m.beam((24, 40, 2), (24, 118, 2), "iron", 3), m.beam((52, 40, 2), (52, 118, 2), "iron", 3)
        cart(m, 38, 84, ore)
        cart(m, 88, 30, ore)
        fence(m)
        banner(m, -112, 112, 0, 130)


def snowman(m):
    m.form(disc(*m.at(0, 0), 150, 84), "white", "top")
    m.at(-150, 0), m.at(150, 0)
    sx, sy = m.at(0, 0, 0)
    m.at(0, 0, 330), m.see(sx - 130, sy), m.see(sx + 130, sy)
    up = lambda z: sy - z
    m.line(f"M{sx - 60} {up(168)}L{sx - 120} {up(214)}M{sx - 104} {up(202)}L{sx - 124} {up(190)}M{sx - 104} {up(202)}L{sx - 104} {up(226)}", "#6b4a2e", 7)
    m.line(f"M{sx + 60} {up(168)}L{sx + 118} {up(196)}M{sx + 100} {up(188)}L{sx + 122} {up(174)}", "#6b4a2e", 7)
    m.form(disc(sx, up(66), 88, 74), "white", "round")
    m.form(disc(sx, up(168), 64, 58), "white", "round")
    m.form(disc(sx, up(252), 46, 44), "white", "round")
    m.form(f"M{sx - 46} {up(222)}Q{sx} {up(190)} {sx + 46} {up(222)}L{sx + 42} {up(204)}Q{sx} {up(172)} {sx - 42} {up(204)}Z", "crimson", "left")
    m.form(f"M{sx + 20} {up(200)}L{sx + 44} {up(206)}L{sx + 50} {up(146)}L{sx + 28} {up(140)}Z", "crimson", "left")
    for z in (172, 148, 96, 66):
        m.form(disc(sx - 2, up(z), 6), "coal", "round", 1.2)
    for x in (-16, 14):
        m.form(disc(sx + x, up(262), 5.5), "coal", "round", 1.2)
    m.form(f"M{sx - 6} {up(254)}L{sx - 44} {up(240)}L{sx - 4} {up(242)}Z", "orange", "left")
    m.line(f"M{sx - 16} {up(228)}Q{sx + 2} {up(220)} {sx + 20} {up(232)}", width=3)
    m.form(f"M{sx - 58} {up(284)}Q{sx} {up(264)} {sx + 58} {up(284)}Q{sx} {up(306)} {sx - 58} {up(284)}Z", "black", "left")
    m.form(f"M{sx - 36} {up(288)}L{sx - 32} {up(340)}Q{sx} {up(350)} {sx + 32} {up(340)}L{sx + 36} {up(288)}Q{sx} {up(272)} {sx - 36} {up(288)}Z", "black", "left")
    m.form(f"M{sx - 36} {up(290)}L{sx - 35} {up(304)}Q{sx} {up(288)} {sx + 35} {up(304)}L{sx + 36} {up(290)}Q{sx} {up(274)} {sx - 36} {up(290)}Z", "royal", "left")
    m.at(0, 0, 350)


THINGS = {  # code: drawing, scale
    10007: (fortress, 0.78),
    10008: (farm, 0.84),
    10009: (sawmill, 0.84),
    10010: (lambda m: pit(m, "shingle", "copper"), 0.84),
    10011: (lambda m: pit(m, "rubble", "silver"), 0.84),
    10014: (snowman, 0.8),
}


FUNCTIONS = "round crimson/flame", "round wood/barrel", "round gold/hammer", "round green/wheat"


def main():
    for i, icon in enumerate(FUNCTIONS):
        draw(f"territory/function_{i + 1}", icon, 80)
    for code, (thing, scale) in THINGS.items():
        m = Model(scale)
        thing(m)
        m.save(f"territory/{code}")


if __name__ == "__main__":
    main()
