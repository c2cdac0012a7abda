"""What all pictures are drawn with: the palette, a few shapes, and `Picture`, which gives every form the same light.

A form is filled from light to dark, catches a bright rim at its upper left, has a dark one at its lower right, and an
outline. Behind all forms of a picture lies their common silhouette, so that icons stand out on any ground.
"""
import math
import re
from contextlib import contextmanager
from pathlib import Path

RES = Path(__file__).resolve().parents[2] / "res"
INK = "#3a2414"

# light, middle, dark
TONES = {
    "parchment": ("#fbf3df", "#f4e6c8", "#d9bd86"),
    "walnut": ("#8a5e38", "#5a3a22", "#3a2414"),
    "wood": ("#c8905a", "#a06a3a", "#6e4424"),
    "oak": ("#dcb27a", "#bd8a50", "#86592e"),
    "pine": ("#f2d39a", "#dcae68", "#a87838"),
    "ebony": ("#7a6258", "#4a3830", "#2a1e1a"),
    "ash": ("#eadfca", "#cdbb9c", "#95805e"),
    "maple": ("#eeb27c", "#cf7f48", "#8f4a24"),
    "gold": ("#ffe99a", "#eeb93e", "#b0761a"),
    "silver": ("#f6f8fa", "#c4ccd6", "#7c8798"),
    "steel": ("#dfe9f2", "#9fb0c2", "#5c6d82"),
    "iron": ("#b9bec6", "#858c98", "#4e5563"),
    "dark": ("#6e7480", "#474d5a", "#282c36"),
    "bronze": ("#f0bc7c", "#c5803c", "#7e4a1c"),
    "brass": ("#f4e09a", "#cfa648", "#8a6a20"),
    "copper": ("#f6b08c", "#d0704a", "#8a3c22"),
    "stone": ("#d6d1c4", "#a8a294", "#716b5e"),
    "blue": ("#86b8ee", "#3d78bf", "#1f4578"),
    "sky": ("#d8f2ff", "#8fcdf0", "#4a8dbc"),
    "navy": ("#5e86bc", "#2f5488", "#172c50"),
    "green": ("#b2e07a", "#66a63c", "#37651f"),
    "leaf": ("#a4d468", "#5e9b3a", "#2f5a1e"),
    "crimson": ("#f08a70", "#c43d30", "#76201a"),
    "red": ("#ff9a80", "#dc4a36", "#8a221a"),
    "purple": ("#cf9cec", "#8b55b8", "#4e2a74"),
    "orange": ("#ffc880", "#e88e2c", "#a0560f"),
    "rose": ("#ffc6cc", "#ec7f90", "#a8404f"),
    "teal": ("#a4ead8", "#48b09c", "#1f6a5e"),
    "white": ("#ffffff", "#f2ede2", "#c4baa6"),
    "cream": ("#fffaea", "#f6e8c8", "#cfb88c"),
    "leather": ("#cc8a54", "#9a5c30", "#5e3418"),
    "brown": ("#b07a4c", "#7c4e2a", "#4a2c16"),
    "skin": ("#ffdcb8", "#f0b98a", "#c07f52"),
    "straw": ("#fff0a8", "#eecb5c", "#b58a2a"),
    "bread": ("#f8d08c", "#d99a4c", "#96602a"),
    "hide": ("#e6c6a0", "#b98a5e", "#7a5232"),
    "black": ("#54505a", "#302c36", "#18161c"),
}
# The frames and colours of the qualities 0 to 7
QUALITY = ["stone", "stone", "green", "blue", "purple", "orange", "crimson", "gold"]


def number(value):
    return f"{value:.1f}".removesuffix(".0").replace("-0.", "-.").removeprefix("0") or "0"


def tidy(d):
    return re.sub(r"-?\d+\.\d+", lambda m: number(float(m[0])), d)


def mix(a, b, share=0.5):
    a, b = ([int(c[i:i + 2], 16) for i in (1, 3, 5)] for c in (a, b))
    return "#" + "".join(f"{round(x + (y - x) * share):02x}" for x, y in zip(a, b))


# Shapes, as path data

def poly(*points):
    return "M" + "L".join(f"{number(x)} {number(y)}" for x, y in points) + "Z"


def disc(x, y, r, ry=None):
    ry = ry or r
    half = f"a{number(r)} {number(ry)} 0 1 1 "
    return f"M{number(x - r)} {number(y)}{half}{number(2 * r)} 0{half}{number(-2 * r)} 0Z"


def box(x, y, w, h, r=0):
    if not r:
        return f"M{number(x)} {number(y)}h{number(w)}v{number(h)}h{number(-w)}Z"
    a = f"a{number(r)} {number(r)} 0 0 1 "
    n = number
    return (f"M{n(x + r)} {n(y)}h{n(w - 2 * r)}{a}{n(r)} {n(r)}v{n(h - 2 * r)}{a}{n(-r)} {n(r)}"
            f"h{n(2 * r - w)}{a}{n(-r)} {n(-r)}v{n(2 * r - h)}{a}{n(r)} {n(-r)}Z")


def star(x, y, r, inner=0.45, points=5, turn=-90):
    return poly(*[(x + math.cos(math.radians(turn + i * 180 / points)) * r * (inner if i % 2 else 1),
                   y + math.sin(math.radians(turn + i * 180 / points)) * r * (inner if i % 2 else 1))
                  for i in range(2 * points)])


class Picture:
    """A drawing `box` units wide (and high, if no height is given), shown `width` units wide in the game."""

    def __init__(self, width=64, height=None, box=64, outline=2, shadow=True, margin=2.5):
        self.width, self.height, self.box = width, height or width, box
        self.outline, self.shadow = outline, shadow
        self.margin = margin  # for the outline of what touches the edge
        self.defs, self.parts, self.solids = [], [], []
        self.tones, self.paths, self.moves = {}, {}, []
        self.angle, self.scale, self.hasSilhouette = 0, 1, True
        self.view = None  # x, y, width and height, where not all is shown

    @contextmanager
    def at(self, x=0, y=0, scale=1, turn=0, flip=False, about=(32, 32), silhouette=True):
        """What is drawn within stands at x, y, sized and turned about its own middle."""
        to, back = (f"translate({number(sign * about[0])} {number(sign * about[1])})" for sign in (1, -1))
        text = f"translate({number(x)} {number(y)})" if x or y else ""
        if scale != 1:
            text += f"{to}scale({scale:.3g}){back}"
        if turn:
            text += f"rotate({turn:g} {number(about[0])} {number(about[1])})"
        if flip:
            text += "matrix(-1 0 0 1 64 0)"
        self.moves.append(text)
        before = self.angle, self.scale, self.hasSilhouette
        self.angle, self.scale = self.angle + turn, self.scale * scale
        self.hasSilhouette = self.hasSilhouette and silhouette
        self.parts.append(f'<g transform="{text}">' if text else "<g>")
        yield
        self.parts.append("</g>")
        self.angle, self.scale, self.hasSilhouette = before
        self.moves.pop()

    def repeat(self, draw, turns, about=(32, 32)):
        """The same part several times, turned about a point: it is written once."""
        parts, solids = self.parts, self.solids
        self.parts, self.solids = [], []
        draw(self)
        key = f"g{len(self.defs)}"
        self.defs.append(f'<g id="{key}">{"".join(self.parts)}</g>')
        part, self.parts, self.solids = self.solids, parts, solids
        for turn in turns:
            move = f"rotate({turn:g} {number(about[0])} {number(about[1])})"
            self.parts.append(f'<use href="#{key}" transform="{move}"/>')
            self.solids += [(width, before + move, use) for width, before, use in part]

    def tone(self, name):
        """A gradient of a tone's name, or of a triple of colours."""
        colors = TONES[name] if isinstance(name, str) else name
        if colors not in self.tones:
            key = f"t{len(self.tones)}"
            self.tones[colors] = key
            light, middle, dark = colors
            self.defs.append(f'<linearGradient id="{key}" x2=".5" y2="1"><stop stop-color="{mix(middle, light, .6)}"/>'
                             f'<stop offset="1" stop-color="{mix(middle, dark, .45)}"/></linearGradient>')
        return self.tones[colors], colors

    def path(self, d, clip=False):
        d = tidy(d)
        if d not in self.paths:
            self.paths[d] = len(self.paths)
            self.defs.append(f'<path id="p{self.paths[d]}" d="{d}"/>')
        i = self.paths[d]
        cut = f'<clipPath id="c{i}"><use href="#p{i}"/></clipPath>'
        if clip and cut not in self.defs:
            self.defs.append(cut)
        return i, f'<use href="#p{i}"'

    def form(self, d, tone, line=1.4, rim=1.3, solid=True):
        """A shape with light, shade and outline; `rim` 0 for small ones, `solid` False for what lies on others."""
        key, (light, middle, dark) = self.tone(tone)
        if self.scale < .75 and rim < 1.3:  # too small to see
            rim = 0
        i, use = self.path(d, clip=rim > 0)
        edge = f' stroke-width="{number(line / self.scale)}"' if line else ' stroke="none"'
        if rim:
            turn, k = math.radians(-self.angle), rim / self.scale
            x, y = k * (math.cos(turn) - math.sin(turn)), k * (math.sin(turn) + math.cos(turn))
            self.parts.append(f'<g clip-path="url(#c{i})" stroke-width="{number(2.7 * k)}">'
                              f'{use} fill="url(#{key})" stroke="{mix(middle, dark, .75)}" x="{number(-x)}" '
                              f'y="{number(-y)}"/>'
                              f'{use} stroke="{mix(middle, light, .92)}" x="{number(x)}" y="{number(y)}"/></g>')
            if line:
                self.parts.append(f"{use}{edge}/>")
        else:
            self.parts.append(f'{use} fill="url(#{key})"{edge}/>')
        if solid and self.hasSilhouette:
            self.solids.append((number(2 * self.outline / self.scale), "".join(self.moves), f"{use}/>"))

    def line(self, d, color=INK, width=1.4, opacity=1):
        color = TONES[color][1] if color in TONES else color
        look = f' stroke="{color}"' if color != INK else ""
        more = f' stroke-opacity="{opacity:g}"' if opacity != 1 else ""
        self.parts.append(f'<path d="{tidy(d)}"{look} stroke-width="{width:g}"{more}/>')

    def cord(self, d, tone, width=4):
        """A thick line with an outline: a rope, a strap, a handle."""
        light, middle, _ = TONES[tone] if isinstance(tone, str) else tone
        _, use = self.path(d)
        self.parts.append(f'{use} stroke-width="{number(width + 2.4)}"/>{use} stroke="{middle}" '
            f'stroke-width="{number(width)}"/>'
                          f'{use} stroke="{light}" stroke-width="{number(width / 3)}" x="-.5" y="-.7"/>')
        if self.hasSilhouette:
            self.solids.append((number(width + 2 * self.outline / self.scale), "".join(self.moves),
                                f'{use} fill="none"/>'))

    def flat(self, d, color, opacity=1):
        color = TONES[color][1] if color in TONES else color
        more = f' fill-opacity="{opacity:g}"' if opacity != 1 else ""
        self.parts.append(f'<path d="{tidy(d)}" fill="{color}"{more} stroke="none"/>')

    def glint(self, d, opacity=0.6):
        self.flat(d, "#fff", opacity)

    def raw(self, text):
        self.parts.append(text)

    def silhouette(self):
        groups = {}
        for width, move, use in self.solids:
            groups.setdefault((width, move), {})[use] = None
        parts = "".join(f'<g stroke-width="{width}" transform="{move}">{"".join(uses)}</g>'.replace(' transform=""', "")
                        for (width, move), uses in groups.items())
        return f'<g id="s" fill="{INK}">{parts}</g>' + ('<use href="#s" opacity=".3" y="1.8"/>' if self.shadow else "")

    def svg(self):
        around = self.margin
        view = self.view or (-around, -around, self.box + 2 * around, self.box * self.height / self.width + 2 * around)
        view = " ".join(map(number, view))
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{number(self.width)}" height="{number(self.height)}" '
                f'viewBox="{view}" fill="none" stroke="{INK}" stroke-linecap="round" stroke-linejoin="round">'
                f"<defs>{''.join(self.defs)}</defs>{self.silhouette() if self.solids and self.outline else ''}"
                f"{''.join(self.parts)}</svg>\n")

    def save(self, name):
        save(name, self.svg())


def save(name, svg):
    file = RES / f"{name}.svg"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(svg)
