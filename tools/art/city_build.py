#!/usr/bin/env python3
"""Writes the city's buildings: their pictures to res/city/building, their layouts to res/city/building_CODE.xml.

A building has stages, which begin at levels 1, 10, 20 and, for the castle, 30. Its layout holds them all, as the nodes
stage_1, stage_2, …; the first one shows. Clips last a second: "0" idle, "1" under construction, "2" working.
"""
import math

import city_castle
import city_parts
from city_castle import ALONE, CASTLE, SEGMENT, SKINS
from city_fields import OUTER
from city_figures import ARMS
from city_parts import FLAG_FRAMES
from city_solids import COS, Model
from city_town import INNER
from draw import RES, disc


def models(draw, stages, scale=1.0):
    """The stages in frames of one size."""
    all_ = []
    for stage in range(1, stages + 1):
        m = Model(scale)
        draw(m, stage)
        all_.append(m)
    low = [min(m.box[i] for m in all_) for i in (0, 1)]
    high = [max(m.box[i] for m in all_) for i in (2, 3)]
    for m in all_:
        m.box = low + high
    return all_


def place(x, y, w=None, h=None):
    return f'x="{x:g}" y="{y:g}"' + (f' size="{w:g} {h:g}"' if w else "")


class Layout:
    def __init__(self):
        self.nodes, self.tracks = [], {"0": [], "1": [], "2": []}
        self.names = 0

    def add(self, text):
        self.nodes.append("  " + text)

    def track(self, node, course, clips="012"):
        for clip in clips:
            self.tracks[clip].append(f'    <Track node="{node}" {course}/>')

    def moving(self, mover, indent=""):
        """What moves on the building, from a place with y down."""
        kind, x, y, size = mover
        self.names += 1
        name = f"{kind.partition('_')[0]}{self.names}"
        if kind.startswith("flag"):
            w, h = 50, 43
            self.add(
                f'{indent}<Image name="{name}" picture="city/moving/{kind}_0.png" '
                f"{place(round(x + 18.5 * size, 1), round(-y - 8 * size, 1), round(w * size), round(h * size))}/>"
            )
            self.track(name, f'picture="city/moving/{kind}_{{0-{FLAG_FRAMES - 1}}}.png" each="{60 // FLAG_FRAMES}"')
        elif kind == "beacon":
            self.add(
                f'{indent}<Image name="{name}" picture="city/moving/fire_0.png" anchor="0.5 0.1"'
                f' {place(round(x, 1), round(-y, 1))} scale="{size:g}" visible="no"/>'
            )
            self.track(name, 'visible="0:yes" picture="city/moving/fire_{0-5}.png" each="10"', "2")
        else:
            self.add(
                f'{indent}<Image name="{name}" picture="city/moving/{kind}.png"'
                f' {place(round(x, 1), round(-y, 1))} scale="{size:g}"/>'
            )
            self.track(name, 'rotation="0:0 60:45"' if kind == "gear" else 'rotation="0:0 60:30"', "0")
            self.track(name, 'rotation="0:0 60:90"', "12")

    def smoke(self, x, y, size=1, clips="02"):
        """Three puffs follow each other, each a third of the way ahead."""
        for i in range(3):
            self.names += 1
            name = f"smoke{self.names}"
            self.add(f'<Image name="{name}" picture="city/moving/puff.png" {place(x, y)} visible="no"/>')
            way = [(0, 0), (6, 26), (18, 52), (36, 80)]
            (ax, ay), (bx, by) = way[i], way[i + 1]
            a, b = (size * (0.35 + 0.3 * k) for k in (i, i + 1))
            seen = (0, 200), (200, 150), (150, 0)
            self.track(
                name,
                (
                    f'visible="0:yes" move="0:{ax * size:g},{ay * size:g} 60:{bx * size:g},{by * size:g}" '
                    f'scale="0:{a:.2f} 60:{b:.2f}" opacity="0:{seen[i][0]} 60:{seen[i][1]}"'
                ),
                clips,
            )

    def panel(self, width, height, y=0, level=True, extra=""):
        """Where one taps; it holds the level and the arrow that offers the next."""
        self.add(f'<Panel name="panel" size="{width:g} {height:g}" y="{y:g}">')
        self.add('  <Panel name="tag" size="128 36" bottom="-18" anchor="0.5 0.5">')
        if level:
            self.add('    <Image picture="ui/kit/level_plate.png" size="56 28" edges="10" bottom="4"/>')
            self.add('    <Text name="txt_level" text="1" fontSize="18" bold="yes" color="cream" bottom="8"/>')
        else:
            self.add('    <Text name="txt_level" visible="no"/>')
        self.add(
            '    <Image name="img_levelup" picture="ui/kit/arrow_up.png" size="36 36" x="46" bottom="0" visible="no"/>'
        )
        self.add("  </Panel>")
        if extra:
            self.add(extra)
        self.add("</Panel>")

    def write(self, name):
        clips = [
            line
            for clip, tracks in self.tracks.items()
            for line in (f'  <Clip name="{clip}" frames="60">', *tracks, "  </Clip>")
        ]
        file = RES / f"{name}.xml"
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text("\n".join(["<Node>", *self.nodes, *clips, "</Node>"]) + "\n")


# Where smoke rises, from the plot's middle; panel: width, height, its middle's height
LOOKS = {
    400000: ((), 480, 460, 120),
    401000: ((), 190, 150, 20),
    402000: ((), 190, 200, 30),
    403000: ((), 190, 190, 30),
    404000: ((), 200, 190, 30),
    407000: ((), 190, 190, 40),
    416000: ((), 190, 160, 20),
    417000: ((), 130, 260, 90),
    423000: ((), 200, 190, 40),
    424000: ((), 200, 150, 20),
    425000: ((), 200, 170, 20),
    426000: ((), 200, 180, 30),
    427000: ((), 200, 170, 30),
    428000: ((), 190, 150, 30),
    429000: (((50, 190),), 180, 180, 40),
    431000: (((6, 196),), 180, 210, 50),
    410000: ((), 120, 110, 20),
    411000: ((), 120, 110, 20),
    412000: ((), 120, 110, 20),
    413000: ((), 120, 110, 15),
    414000: ((), 120, 110, 20),
    415000: ((), 120, 120, 20),
    418000: ((), 120, 110, 15),
    430000: ((), 120, 120, 30),
    432000: ((), 200, 200, 60),
    435000: ((), 200, 160, 30),
}
WORLD_SKINS = {"Node_Skin_H_dress": "Node_Skin_H", "Node_Skin_H_ALBdress": "Node_Skin_world_wsj_ALB_dress",
               "Node_Skin_Christmas": "Node_Skin_world_Christmas"}
WORK = {  # what shows that a building is at work: a picture or a soldier at drill, its place and size
    423000: ("infantry", -84, -30, 1.2),
    424000: ("cavalry", -70, -64, 1),
    425000: ("archer", 0, -76, 1.2),
    426000: ("ballista", 96, -40, 1),
    403000: ("star", 0, 170, 1),
    411000: ("heart", 0, 90, 1),
    416000: ("star", -10, 130, 1),
}
PARTICLES = {
    428000: '  <Particles name="particle" effect="particle/ready.plist" y="40" visible="no"/>',
    411000: '  <Particles name="particle" effect="particle/ready.plist" y="20" visible="no"/>',
}


def building(code, draw, stages, scaffold, scale=1.0):
    layout = Layout()
    layout.add(f'<Node name="pic{code}">')
    for stage, m in enumerate(models(draw, stages, scale), 1):
        picture = f"city/building/pic{code}" + (f"_{stage}" if stage > 1 else "")
        x, y, w, h = m.save(picture)
        layout.add(f'  <Node name="stage_{stage}"{"" if stage == 1 else " visible=" + chr(34) + "no" + chr(34)}>')
        layout.add(f'    <Image picture="{picture}.png" {place(x, y, w, h)}/>')
        for kind, sx, sy, size in m.movers:
            layout.moving((kind, sx * scale, sy * scale, size * scale), "    ")
        layout.add("  </Node>")
    layout.add("</Node>")
    smokes, width, height, middle = LOOKS[code]
    for x, y in smokes:
        layout.smoke(x, y)
    if code in WORK:
        kind, x, y, size = WORK[code]
        if kind in ARMS:
            act, count = ("walk", 9) if kind == "cavalry" else ("attack", ARMS[kind][4][1])
            _, w, h, *_ = ARMS[kind]
            layout.add(
                f'<Image name="work" picture="soldier/{kind}/stand/RB00.png" {place(x, y, w, h)} scale="{size}"'
                ' visible="no"/>'
            )
            layout.track("work", f'visible="0:yes" picture="soldier/{kind}/{act}/RB{{00-{count - 1:02}}}.png"', "2")
        else:
            layout.add(
                f'<Image name="work" picture="city/moving/{kind}.png" {place(x, y)} scale="{size}" visible="no"/>'
            )
            layout.track("work", 'visible="0:yes" opacity="0:0 15:255 40:255 60:0" move="0:0,0 60:0,44"', "2")
    if scaffold:
        layout.add(
            f'<Image name="scaffold" picture="city/moving/scaffold_{scaffold}.png"'
            f' {place(*SCAFFOLD_AT[scaffold])} visible="no"/>'
        )
        layout.track("scaffold", 'visible="0:yes"', "1")
        x, y = {"small": (-30, 36), "middle": (-50, 60), "large": (-130, 130)}[scaffold]
        layout.add(
            f'<Image name="mallet" picture="city/moving/mallet.png" anchor="0.6 0.1" {place(x, y)} visible="no"/>'
        )
        layout.track("mallet", 'visible="0:yes" rotation="0:24 14:-34 20:-38 26:24 40:-30 46:-34 52:24"', "1")
    layout.panel(width, height, middle, code not in (430000, 431000, 432000, 435000), PARTICLES.get(code, ""))
    layout.write(f"city/building_{code}")


def wall():
    """Twenty pieces run through the gate from the upper right to the lower left, with towers and bastions."""
    frames = {}
    for piece in range(1, 6):
        sets = models(lambda m, level: city_castle.wall_piece(m, piece, level), 5)
        for level, m in enumerate(sets, 1):
            city_parts.still(m)
            frames[piece] = m.save(f"city/building/wall_{level}/{piece}")
    step = SEGMENT * math.cos(math.radians(30)), SEGMENT / 2
    spots = []  # along the wall (up to the right), back from it, piece
    spots += [(0, 0, 5), (1.15, 0, 1), (-1.15, 0, 1)]
    spots += [(k * s, 0, 4) for s in (1, -1) for k in [1.8 + i for i in range(10)]]
    spots += [(k, 0, 2) for k in (11.6, 6.3, -6.3, -11.6)]
    spots += [(k, -0.2, 3) for k in (9, 3.9, -3.9, -9)]
    layout, counts = Layout(), {}

    def depth(spot):
        along, back, piece = spot
        return along + back, piece in (1, 2, 5)

    numbers = {}
    for spot in sorted(spots, key=lambda s: (s[2], -s[0], s[1])):
        numbers[spot] = counts[spot[2]] = counts.get(spot[2], 0) + 1
    for spot in sorted(spots, key=depth, reverse=True):
        along, back, piece = spot
        x, y, w, h = frames[piece]
        layout.add(
            f'<Image name="{piece}_{numbers[spot]}" picture="city/building/wall_1/{piece}.png" '
            f"{place(round(step[0] * (along - back) + x, 1), round(step[1] * (along + back) + y, 1), w, h)}/>"
        )
    layout.add('<Image name="img_broken" picture="city/building/wall_broken.png" x="-150" y="-71" visible="no"/>')
    layout.add('<Image name="img_brokenTip" picture="city/building/wall_alarm.png" y="190" visible="no"/>')
    layout.add(
        '<Image name="scaffold" picture="city/moving/scaffold_middle.png"'
        f' {place(*SCAFFOLD_AT["middle"])} visible="no"/>'
    )
    layout.track("scaffold", 'visible="0:yes"', "1")
    layout.panel(190, 170, 50)
    layout.write("city/building_419000")
    m = Model()
    city_castle.breach(m)
    m.save("city/building/wall_broken")
    m = Model()
    m.sign("hammer", 0, 0, 0, 64, "crimson")
    m.save("city/building/wall_alarm")


def sprites():
    """What the map shows as a single picture: its middle lies on the site."""
    for name, (width, height, foot) in {
        "blackstore": (320, 220, 84),
        "workshop": (320, 280, 92),
        "diaox": (280, 300, 108),
    }.items():
        m = Model()
        ALONE[name](m, 1)
        city_parts.still(m)
        m.box = [-width / 2 + 5, foot - height + 5, width / 2 - 6, foot - 6]
        m.save(f"city/{name}")


def skins():
    """Castles in other dress: their pictures, and the layouts that show them in place of the castle and on the "
      "world map."""
    for name, look in SKINS.items():
        for file, scale in (name, 1.2), (WORLD_SKINS.get(name), 0.55):
            if not file:
                continue
            m = Model(scale)
            city_castle.castle(m, 3, look)
            city_parts.still(m)
            place_ = place(*m.save(f"cityskins/{file}"))
            layout = RES / f"layout/{file}.xml"
            layout.parent.mkdir(exist_ok=True)
            layout.write_text(f'<Node>\n  <Image name="{file}" picture="cityskins/{file}.png" {place_}/>\n</Node>\n')


def plots():
    """Where one may build: staked out, with the builders' sign; and the woods that cover what is still locked."""
    for name, half, tone in ("ui/Base1", 74, "earth"), ("ui/Base2", 56, "earth"):
        m = Model()
        m.form(m.poly((-half, half), (half, half), (half, -half), (-half, -half)), tone, "top", 2)
        m.line(
            m.poly((-half + 6, half - 6), (half - 6, half - 6), (half - 6, -half + 6), (-half + 6, -half + 6)),
            "#f0d8a4",
            2.4,
        )
        for x, y in ((-half, -half), (-half, half), (half, -half), (half, half)):
            m.beam((x, y, 0), (x, y, 13), "oak", 4)
        m.pole(0, 0, 0, 26, "wood", 4)
        m.sign("hammer", 0, 0, 34, 36, "green")
        w, h = half * 3.464 / 2 + 8, half + 8
        m.box = [-w, -h, w, h]
        m.save(name)
    ground = [(-68, -121), (71, -43), (210, 36), (-114, 25), (30, 108)]  # the five plots, y down
    for name, kind in ("common/shu_1", "pine"), ("common/shu_2", "tree"):
        m = Model()
        m.box = [-270, -235, 345, 200]
        m.shades += [disc(x, y + 4, 142, 80) for x, y in ground]
        spots = [(x + dx, y + dy) for x, y in ground for dx, dy in ((-62, 4), (0, -34), (4, 30), (66, 0), (-4, 2))]
        for i, (x, y) in enumerate(sorted(spots, key=lambda spot: spot[1])):
            u, v = x / COS, 2 * y
            getattr(m, kind)((u + v) / 2, (v - u) / 2, (92, 80, 86)[i % 3], ("moss", "leaf")[i % 3 == 1])
        low = max(abs(v) for v in (m.box[0], m.box[2])), max(abs(v) for v in (m.box[1], m.box[3]))
        m.box = [-low[0], -low[1], *low]
        m.save(name)


def main():
    global SCAFFOLD_AT
    city_parts.draw_movers()
    SCAFFOLD_AT = {
        name: city_parts.scaffold(*look).save(f"city/moving/scaffold_{name}")
        for name, look in city_parts.SCAFFOLDS.items()
    }
    for code, draw in INNER.items():
        building(code, draw, 3, "middle", 1.22)
    for code, draw in OUTER.items():
        building(code, draw, 3, "small", 1.02)
    building(400000, CASTLE[400000], 4, "large", 1.2)
    for code in (430000, 432000, 435000):
        building(code, ALONE[code], 1, None, 1.2)
    wall()
    sprites()
    plots()
    skins()


if __name__ == "__main__":
    main()
