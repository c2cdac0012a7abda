"""What the city's buildings are made of: walls, roofs, towers and their details, all seen from the same corner.

x runs to the lower right, y to the lower left, z up, in units of the map; 0, 0, 0 is the middle of the plot.
Light falls from the top left: walls that face left are bright, those that face right lie in shade.
Draw from the back to the front.
"""
import math
import random
import re
from contextlib import contextmanager

from city_paths import hull, moved, tidy
from city_walls import COS, SIN, Wall, tones
from compose import motif
from draw import INK, RES, TONES, Picture, disc, mix, number

class Model:
    def __init__(self, scale=1.0):
        self.scale = scale
        self.parts, self.defs, self.solids, self.shades = [], {}, [], []
        self.moved = (0, 0, 0)
        self.box = [0, 0, 0, 0]
        self.emblems = 0
        self.outlined = True  # off for what stands before something larger: saves a second path
        self.movers = []  # what the layout moves: kind, x, y from the plot's middle (y down), size

    @contextmanager
    def on(self, x, y, z=0):
        """What is built within stands at x, y, z."""
        before = self.moved
        self.moved = tuple(a + b for a, b in zip(before, (x, y, z)))
        yield
        self.moved = before

    def at(self, x, y, z=0):
        x, y, z = x + self.moved[0], y + self.moved[1], z + self.moved[2]
        sx, sy = (x - y) * COS, (x + y) * SIN - z
        b = self.box
        b[0], b[1], b[2], b[3] = min(b[0], sx), min(b[1], sy), max(b[2], sx), max(b[3], sy)
        return sx, sy

    def p(self, x, y, z=0):
        return "{:.1f} {:.1f}".format(*self.at(x, y, z))

    def poly(self, *points):
        return "M" + "L".join(self.p(*point) for point in points) + "Z"

    @contextmanager
    def inside(self):
        before, self.outlined = self.outlined, False
        yield
        self.outlined = before

    # How a side is lit

    def paint(self, tone, side):
        light, middle, dark = tones(tone)
        first, last, across = {
            "left": (mix(middle, light, 0.75), mix(middle, light, 0.1), 0),
            "right": (mix(middle, dark, 0.35), mix(middle, dark, 0.8), 0),
            "top": (mix(middle, light, 0.9), mix(middle, light, 0.45), 0),
            "round": (mix(middle, light, 0.85), mix(middle, dark, 0.75), 1),
            "plain": (middle, middle, 0),
        }[side]
        if first == last:
            return first
        key = first, last, across
        if key not in self.defs:
            self.defs[key] = f"c{len(self.defs)}"
        return f"url(#{self.defs[key]})"

    def form(self, d, tone, side="left", line=1.6, solid=True):
        edge = "" if line == 1.6 else f' stroke-width="{number(line)}"' if line else ' stroke="none"'
        d = tidy(d, self.see)
        self.parts.append(f'<path d="{d}" fill="{self.paint(tone, side)}"{edge}/>')
        if solid and self.outlined:
            self.solids.append(d)

    def line(self, d, color=INK, width=1.6, opacity=1):
        color = TONES[color][1] if color in TONES else color
        more = f' stroke-opacity="{number(opacity)}"' if opacity != 1 else ""
        look = f' stroke="{color}"' if color != INK else ""
        self.parts.append(f'<path d="{tidy(d)}"{look} stroke-width="{number(width)}"{more}/>')

    def cord(self, d, tone, width=4):
        """A thick line with an outline: a beam, a pole, a rope."""
        light, middle, _ = tones(tone)
        d = tidy(d, self.see)
        self.parts.append(
            f'<path d="{d}" stroke-width="{number(width + 3)}"/><path d="{d}" '
            f'stroke="{middle}" stroke-width="{number(width)}"/>'
        )
        if width > 4:
            self.parts.append(
                f'<path d="{d}" stroke="{light}" stroke-width="{number(width * .35)}" transform="translate(-1-1)"/>'
            )

    def beam(self, a, b, tone="wood", width=5):
        self.cord(f"M{self.p(*a)}L{self.p(*b)}", tone, width)

    # Solids

    def shadow(self, x0, y0, x1, y1, height):
        """On the ground, to the right."""
        k = min(height, 160) * 0.34
        points = [
            self.at(x, y)
            for x, y in (
                (x0, y0),
                (x1, y0),
                (x1, y1),
                (x0, y1),
                (x0 + k, y0 - k * 0.6),
                (x1 + k, y0 - k * 0.6),
                (x1 + k, y1 - k * 0.6),
                (x0 + k, y1 - k * 0.6),
            )
        ]
        self.shades.append("M" + "L".join(f"{x:.0f} {y:.0f}" for x, y in hull(points)) + "Z")

    def shade(self, x, y, r):
        """The round shadow of a small thing."""
        sx, sy = self.at(x, y)
        self.shades.append(disc(sx + r, sy, r, r * 0.4))

    def block(self, x0, y0, x1, y1, z, height, tone, top=None, shadow=True):
        """Gives its left and its right wall to draw on."""
        if shadow and z == 0 and self.moved[2] == 0:
            self.shadow(x0, y0, x1, y1, height)
        h = z + height
        self.form(self.poly((x0, y1, z), (x1, y1, z), (x1, y1, h), (x0, y1, h)), tone, "left")
        self.form(self.poly((x1, y1, z), (x1, y0, z), (x1, y0, h), (x1, y1, h)), tone, "right")
        if top != "none":
            self.form(self.poly((x0, y1, h), (x1, y1, h), (x1, y0, h), (x0, y0, h)), top or tone, "top")
        light = mix(tones(top if top and top != "none" else tone)[0], "#ffffff", 0.5)
        self.line(f"M{self.p(x0 + 2, y1, h - 2)}L{self.p(x1 - 1, y1, h - 2)}", light, 1.8, 0.8)
        return (Wall(self, (x0, y1), (x1, y1), z, height, True), Wall(self, (x1, y1), (x1, y0), z, height, False))

    def gable(self, x0, y0, x1, y1, z, height, tone, along="x", over=9, wall="chalk", sag=0.2, rows=5):
        """A roof with its ridge along x or y; gives the wall under its open end."""
        turn = along == "y"
        p = (lambda u, v, h: self.p(v, u, h)) if turn else self.p
        if turn:
            x0, y0, x1, y1 = y0, x0, y1, x1
        mid, half = (y0 + y1) / 2, (y1 - y0) / 2
        far, near, foot, ridge = x0 - over * 0.6, x1 + over, z - over * 0.8, z + height
        bend = mid + (half + over) * (0.5 - sag * 0.6), z + height * (0.5 - sag)  # the slope hangs through

        def slope(v, k):  # a point of the curve from the eaves to the ridge
            a = 1 - k
            return (
                a * a * (mid + half + over) + 2 * a * k * bend[0] + k * k * mid,
                a * a * foot + 2 * a * k * bend[1] + k * k * ridge,
            )

        back = 2 * mid - bend[0]
        # the wall below the open end
        self.form(
            (
                f"M{p(x1, y0, z)}Q{p(x1, back, bend[1] - 4)} {p(x1, mid, ridge - 6)}Q{p(x1, bend[0], bend[1] - 4)} "
                f"{p(x1, y1, z)}Z"
            ),
            wall,
            "left" if turn else "right",
        )
        end = Wall(self, (y1, x1) if turn else (x1, y1), (y0, x1) if turn else (x1, y0), z, height, turn)
        if turn:
            end.start, end.end = end.end, end.start

        def boards():
            d = (
                f"M{p(near, mid - half - over, foot)}Q{p(near, back, bend[1])} {p(near, mid, ridge)}"
                f"Q{p(near, bend[0], bend[1])} "
                f"{p(near, mid + half + over, foot)}L{p(near, mid + half + over, foot - 6)}"
                f"Q{p(near, bend[0], bend[1] - 8)} "
                f"{p(near, mid, ridge - 10)}Q{p(near, back, bend[1] - 8)} {p(near, mid - half - over, foot - 6)}Z"
            )
            self.form(d, "wood", "left" if turn else "right")

        side = "right" if turn else "left"
        eave = mid + half + over
        self.form(
            f"M{p(far, eave, foot - 5)}L{p(near, eave, foot - 5)}L{p(near, eave, foot)}L{p(far, eave, foot)}Z",
            "walnut",
            side,
        )
        self.form(
            (
                f"M{p(far, eave, foot)}L{p(near, eave, foot)}Q{p(near, *bend)} {p(near, mid, ridge)}"
                f"L{p(far, mid, ridge)}"
                f"Q{p(far, *bend)} {p(far, eave, foot)}Z"
            ),
            tone,
            side,
        )
        self.courses(lambda u, k: p(far + (near - far) * u, *slope(0, k)), rows, tone, abs(near - far), side)
        boards()
        self.cord(f"M{p(far, mid, ridge)}L{p(near, mid, ridge)}", tones(tone), 4.5)
        return end

    def courses(self, at, rows, tone, length, side):
        """Rows of tiles on a slope; at(u, k) is the point at u along and k up."""
        light, middle, dark = tones(tone)
        d = "".join(f"M{at(0, k / rows)}L{at(1, k / rows)}" for k in range(1, rows))
        self.line(d, dark, 1.5, 0.55)
        pick = random.Random(int(length))
        d = ""
        for k in range(rows):
            for _ in range(max(2, int(length / 42))):
                u = pick.uniform(0.05, 0.95)
                d += f"M{at(u, (k + .08) / rows)}L{at(u, (k + .8) / rows)}"
        self.line(d, dark, 1.3, 0.45)
        self.line(f"M{at(.02, .04)}L{at(.98, .04)}", mix(middle, light, 0.95), 2, 0.75)

    def hip(self, x0, y0, x1, y1, z, height, tone, over=9, ridge=0, along="x", rows=5, sag=0.2):
        """A roof that slopes on all sides, to a point or to a short ridge."""
        x0, y0, x1, y1, foot = x0 - over, y0 - over, x1 + over, y1 + over, z - over * 0.6
        mx, my, top = (x0 + x1) / 2, (y0 + y1) / 2, z + height
        a, b = (
            ((mx - ridge / 2, my), (mx + ridge / 2, my))
            if along == "x"
            else ((mx, my - ridge / 2), (mx, my + ridge / 2))
        )
        # ends of the ridge that the corners at the left, bottom and right run to
        left, bottom, right = (a, b, b) if along == "x" else (b, b, a)

        def bend(corner, end):
            return (
                corner[0] * (0.42 - sag * 0.2) + end[0] * (0.58 + sag * 0.2),
                corner[1] * (0.42 - sag * 0.2) + end[1] * (0.58 + sag * 0.2),
                foot + (top - foot) * (0.5 - sag * 0.8),
            )

        def up(corner, end, k):
            c, q = bend(corner, end), 1 - k
            return tuple(q * q * s + 2 * q * k * m + k * k * e for s, m, e in zip((*corner, foot), c, (*end, top)))

        corners = (x0, y1), (x1, y1), (x1, y0)
        for (c0, e0), (c1, e1), side in (
            ((corners[0], left), (corners[1], bottom), "left"),
            ((corners[1], bottom), (corners[2], right), "right"),
        ):
            self.form(self.poly((*c0, foot - 5), (*c1, foot - 5), (*c1, foot), (*c0, foot)), "walnut", side)
            self.form(
                (
                    f"M{self.p(*c0, foot)}L{self.p(*c1, foot)}Q{self.p(*bend(c1, e1))} {self.p(*e1, top)}"
                    f"L{self.p(*e0, top)}"
                    f"Q{self.p(*bend(c0, e0))} {self.p(*c0, foot)}Z"
                ),
                tone,
                side,
            )

            def spot(u, k, c0=c0, e0=e0, c1=c1, e1=e1):
                return self.p(*(s + (t - s) * u for s, t in zip(up(c0, e0, k), up(c1, e1, k))))

            self.courses(spot, rows, tone, math.dist(c0, c1), side)
        light = tones(tone)[0]
        self.line(
            f"M{self.p(*corners[1], foot)}Q{self.p(*bend(corners[1], bottom))} {self.p(*bottom, top)}", light, 2.4, 0.9
        )
        if ridge:
            self.cord(f"M{self.p(*a, top)}L{self.p(*b, top)}", tones(tone), 4.5)

    def arc(self, x, y, z, r, front=True):
        """Half an ellipse around the front or the back, from left to right."""
        sx, sy = self.at(x, y, z)
        rx, ry = r * 1.2247, r * 0.7071
        self.at(x - r * 0.71, y + r * 0.71, z), self.at(x + r * 0.71, y - r * 0.71, z), self.at(
            x + r * 0.71, y + r * 0.71, z
        )
        return sx, sy, rx, ry

    def drum(self, x, y, z, r, height, tone, top=None, low=None, shadow=True):
        """A round wall; `low` is its radius at the foot."""
        low = low or r
        if shadow and z == 0 and self.moved[2] == 0:
            self.shadow(x - low * 0.8, y - low * 0.8, x + low * 0.8, y + low * 0.8, height)
        sx, sy, rx, ry = self.arc(x, y, z, low)
        tx, ty, qx, qy = self.arc(x, y, z + height, r)
        n = number
        self.form(
            (
                f"M{n(sx - rx)} {n(sy)}A{n(rx)} {n(ry)} 0 0 0 {n(sx + rx)} {n(sy)}L{n(tx + qx)} {n(ty)}"
                f"A{n(qx)} {n(qy)} 0 0 1 {n(tx - qx)} {n(ty)}Z"
            ),
            tone,
            "round",
        )
        if top != "none":
            self.form(disc(tx, ty, qx, qy), top or tone, "top")

    def ring(self, x, y, z, r, tone, width=4):
        """A band around the front of a round wall."""
        sx, sy, rx, ry = self.arc(x, y, z, r)
        n = number
        self.cord(f"M{n(sx - rx)} {n(sy)}A{n(rx)} {n(ry)} 0 0 0 {n(sx + rx)} {n(sy)}", tone, width)

    def round_stones(self, x, y, z, r, height, tone, count=8, seed=3):
        sx, sy, rx, ry = self.arc(x, y, z, r)
        pick, d = random.Random(seed), ""
        for _ in range(count):
            a, h = pick.uniform(0.5, 2.6), pick.uniform(6, height - 8)
            px, py = sx - math.cos(a) * rx * 0.92, sy + math.sin(a) * ry - h
            d += f"M{px:.0f} {py:.0f}h9v5"
        self.line(d, tones(tone)[2], 1.6, 0.55)

    def slot(self, x, y, z, r, turn, w=9, high=18, glass="glow", frame="wood"):
        """A window in a round wall; turn 0 looks at us, -1 is its left rim, 1 its right."""
        sx, sy, rx, ry = self.arc(x, y, z, r)
        px, py = sx + math.sin(turn * 1.2) * rx, sy + math.cos(turn * 1.2) * ry
        w *= math.cos(turn * 1.2) * 0.5 + 0.5
        lean = math.sin(turn * 1.2) * -2.5

        def arch(a, b):
            return (
                f"M{px - a:.1f} {py - lean:.1f}v{-b * .6:.1f}Q{px - a:.1f} {py - b:.1f} {px:.1f} {py - b:.1f}"
                f"Q{px + a:.1f} {py - b:.1f} "
                f"{px + a:.1f} {py - b * .6 + lean:.1f}V{py + lean:.1f}Z"
            )

        self.form(arch(w / 2 + 2.5, high + 3), frame, "left", 1.4, False)
        self.form(arch(w / 2, high), glass, "left", 0, False)

    def cone(self, x, y, z, r, height, tone, rows=4, sag=0.24):
        sx, sy, rx, ry = self.arc(x, y, z, r)
        tx, ty = self.at(x, y, z + height)
        n, by = number, sy - height * (0.5 - sag)
        bx = rx * (0.5 - sag * 0.55)
        self.form(
            (
                f"M{n(sx - rx)} {n(sy)}A{n(rx)} {n(ry)} 0 0 0 {n(sx + rx)} {n(sy)}Q{n(sx + bx)} {n(by)} {n(tx)} {n(ty)}"
                f"Q{n(sx - bx)} {n(by)} {n(sx - rx)} {n(sy)}Z"
            ),
            tone,
            "round",
        )
        light, middle, dark = tones(tone)
        d = ""
        for i in range(1, rows):
            k = i / rows
            a = 1 - k
            w = a * a * rx + 2 * a * k * bx
            h = a * a * sy + 2 * a * k * by + k * k * ty
            d += f"M{n(sx - w)} {n(h)}A{n(w)} {n(max(w * .58, 1))} 0 0 0 {n(sx + w)} {n(h)}"
        self.line(d, dark, 1.5, 0.55)
        self.line(
            f"M{n(sx - rx * .72)} {n(sy + ry * .45)}Q{n(sx - bx * .8)} {n(by)} {n(tx - 1)} {n(ty + height * .12)}",
            light,
            3,
            0.65,
        )

    def dome(self, x, y, z, r, height, tone, ribs=True):
        sx, sy, rx, ry = self.arc(x, y, z, r)
        self.at(x, y, z + height)
        n = number
        self.form(
            (
                f"M{n(sx - rx)} {n(sy)}A{n(rx)} {n(ry)} 0 0 0 {n(sx + rx)} {n(sy)}C{n(sx + rx)} {n(sy - height * .7)} "
                f"{n(sx + rx * .45)} {n(sy - height)} {n(sx)} {n(sy - height)}C{n(sx - rx * .45)} "
                f"{n(sy - height)} {n(sx - rx)} "
                f"{n(sy - height * .7)} {n(sx - rx)} {n(sy)}Z"
            ),
            tone,
            "round",
        )
        light, _, dark = tones(tone)
        if ribs:
            self.line(
                "".join(
                    f"M{n(sx + rx * k)} {n(sy + ry * (1 - k * k) ** .5)}Q{n(sx + rx * k * 1.05)} "
                    f"{n(sy - height * .62)} {n(sx)} "
                    f"{n(sy - height)}"
                    for k in (-0.5, 0.1, 0.62)
                ),
                dark,
                1.5,
                0.55,
            )
        self.line(
            (
                f"M{n(sx - rx * .72)} {n(sy - height * .12)}Q{n(sx - rx * .64)} {n(sy - height * .66)} "
                f"{n(sx - rx * .22)} "
                f"{n(sy - height * .88)}"
            ),
            light,
            3.4,
            0.8,
        )

    def merlons(self, a, b, z, tone, size=11, high=11, gap=None):
        """Battlements from a to b, along x or along y."""
        length, gap = math.dist(a, b), gap or size
        count = max(2, round((length + gap) / (size + gap)))
        step = (length - size) / (count - 1)
        ux, uy = (b[0] - a[0]) / length, (b[1] - a[1]) / length
        left = right = top = ""
        for i in range(count):
            x, y = a[0] + ux * step * i, a[1] + uy * step * i
            x1, y1 = x + (size if ux else 7), y + (size if uy else 7)
            if ux < 0 or uy < 0:
                x1, y1, x, y = x, y, x - (size if ux else -7), y - (size if uy else -7)
            h = z + high
            left += self.poly((x, y1, z), (x1, y1, z), (x1, y1, h), (x, y1, h))
            right += self.poly((x1, y1, z), (x1, y, z), (x1, y, h), (x1, y1, h))
            top += self.poly((x, y1, h), (x1, y1, h), (x1, y, h), (x, y, h))
        self.form(left, tone, "left", 1.4)
        self.form(right, tone, "right", 1.4)
        self.form(top, tone, "top", 1.4)

    def crown(self, x, y, z, r, tone, count=7, high=12, size=11):
        """Battlements around the top of a round wall."""
        sx, sy, rx, ry = self.arc(x, y, z, r)
        self.at(x, y, z + r + high)
        order = sorted(
            ((math.sin(a), math.cos(a)) for a in [2 * math.pi * (i + 0.5) / (2 * count) for i in range(2 * count)])
        )
        for s, c in order:
            px, py, w = sx + rx * c, sy + ry * s, size * (0.45 + 0.55 * abs(s))
            self.form(f"M{px - w / 2:.1f} {py:.1f}v{-high}h{w:.1f}v{high}Z", tone, "left" if c < 0.15 else "right", 1.4)

    # Small things

    def pole(self, x, y, z, height, tone="wood", width=3.5):
        self.beam((x, y, z), (x, y, z + height), tone, width)

    def pennant(self, x, y, z, height, tone="crimson", wide=34):
        """A pole; its flag waves, so the layout adds it."""
        self.pole(x, y, z, height, "wood", 3)
        sx, sy = self.at(x, y, z + height)
        self.form(disc(sx, sy, 3.5), "gold", "plain", 1.4)
        self.mover("flag_" + tone, sx + 1.5, sy + 1, wide / 34)

    def mover(self, kind, sx, sy, size=1):
        self.see(sx - 30 * size, sy - 30 * size), self.see(sx + 30 * size, sy + 30 * size)
        self.movers.append((kind, sx, sy, size))

    def see(self, sx, sy):
        b = self.box
        b[0], b[1], b[2], b[3] = min(b[0], sx), min(b[1], sy), max(b[2], sx), max(b[3], sy)

    def knob(self, x, y, z, r=5, tone="gold"):
        sx, sy = self.at(x, y, z)
        self.at(x, y, z + 2 * r)
        self.form(disc(sx, sy - r, r), tone, "round")

    def sign(self, text, x, y, z, size=46, tone="wood", hang=False):
        """The trade's sign: a picture on a round board that looks at the player."""
        sx, sy = self.at(x, y, z)
        r = size / 2
        self.at(x, y, z + r), self.at(x - r / COS / 2, y + r / COS / 2, z), self.at(x + r / COS / 2, y - r / COS / 2, z)
        for k, look in ((r, "gold"), (r - 3.6, tone)):
            self.form(disc(sx, sy, k), look, "left")
        self.emblem(text, sx, sy, size * 0.66)

    def emblem(self, text, sx, sy, size):
        """A motif of the icons with its middle at a point of the screen."""
        self.see(sx - size / 2, sy - size / 2), self.see(sx + size / 2, sy + size / 2)
        p = Picture(64, outline=1.6, shadow=False)
        with p.at(scale=0.74):  # leaves the rims away
            motif(p, text)
        self.emblems += 1
        inner = f"<defs>{''.join(p.defs)}</defs>{p.silhouette()}{''.join(p.parts)}"
        inner = re.sub(r'(id="|url\(#|href="#)(\w+)', rf"\1m{self.emblems}\2", inner)
        k = size / 64 / 0.74
        self.parts.append(f'<g transform="translate({sx - 32 * k:.1f} {sy - 32 * k:.1f})scale({k:.3f})">{inner}</g>')

    def barrel(self, x, y, z=0, r=8, high=18):
        self.drum(x, y, z, r, high, "oak", "wood", shadow=False)
        for k in (0.25, 0.75):
            self.ring(x, y, z + high * k, r, "dark", 1.2)

    def crate(self, x, y, z=0, size=18, tone="pine"):
        left, right = self.block(x, y, x + size, y + size, z, size, tone, shadow=False)
        for wall in left, right:
            wall.line(f"M2 2L{size - 2} {size - 2}M2 {size - 2}L{size - 2} 2", tones(tone)[2], 2)

    def tree(self, x, y, size=50, tone="leaf", z=0):
        """A round one."""
        sx, sy = self.at(x, y, z)
        k = size / 50
        self.see(sx - 28 * k, sy - 62 * k), self.see(sx + 34 * k, sy + 9 * k)
        self.shades.append(disc(sx + 8 * k, sy, 24 * k, 9 * k))
        s = lambda d: moved(d, sx, sy, k)
        self.form(s("M-4 2L-3 -22L4 -22L5 2Z"), "walnut", "right")
        self.form(
            s("M-20 -20Q-28 -32 -17 -40Q-14 -58 2 -58Q18 -58 20 -42Q30 -34 22 -22Q12 -12 0 -16Q-12 -12 -20 -20Z"),
            tone,
            "round",
        )
        self.line(s("M-14 -38Q-10 -50 0 -51"), tones(tone)[0], 3.4 * k, 0.9)
        self.line(s("M-6 -24Q0 -20 7 -25M6 -36Q11 -32 16 -37"), tones(tone)[2], 1.8 * k, 0.6)

    def pine(self, x, y, size=60, tone="moss", z=0):
        sx, sy = self.at(x, y, z)
        k = size / 60
        self.see(sx - 24 * k, sy - 74 * k), self.see(sx + 30 * k, sy + 7 * k)
        self.shades.append(disc(sx + 8 * k, sy, 20 * k, 7 * k))
        s = lambda d: moved(d, sx, sy, k)
        self.form(s("M-3 2L-3 -14L4 -14L4 2Z"), "walnut", "right")
        self.form(
            s(
                "M0 -70Q8 -52 16 -42L9 -43Q15 -30 22 -22L12 -24Q17 -14 20 -9Q0 -2 -20 -9Q-16 -14 -12 -24L-22 -22Q-14"
                " -32 -9 -43L-16 -42Q-7 -54 0 -70Z"
            ),
            tone,
            "round",
        )
        self.line(s("M-3 -58Q-6 -50 -11 -45M-8 -38Q-11 -32 -16 -26"), tones(tone)[0], 3 * k, 0.9)

    def bush(self, x, y, size=22, tone="leaf", z=0):
        sx, sy = self.at(x, y, z)
        k = size / 22
        s = lambda d: moved(d, sx, sy, k)
        self.form(s("M-11 0Q-16 -8 -8 -11Q-4 -18 3 -14Q11 -14 11 -6Q15 0 8 2Q-2 4 -11 0Z"), tone, "round")
        self.line(s("M-6 -8Q-3 -13 2 -11"), tones(tone)[0], 2.2 * k, 0.9)

    def fence(self, a, b, tone="oak", high=16, step=20):
        length = math.dist(a, b)
        count = max(1, round(length / step))
        points = [(a[0] + (b[0] - a[0]) * i / count, a[1] + (b[1] - a[1]) * i / count) for i in range(count + 1)]
        for h in (high * 0.45, high * 0.85):
            self.cord(f"M{self.p(*a, h)}L{self.p(*b, h)}", tone, 2.4)
        self.cord("".join(f"M{self.p(*point)}L{self.p(*point, high)}" for point in points), tone, 3)

    def plot(self, half, tone="slab", high=7, line=1.6):
        """The ground of a building: a low terrace."""
        self.block(-half, -half, half, half, 0, high, tone, shadow=False)

    # The picture

    def svg(self, margin=5):
        x0, y0, x1, y1 = (
            math.floor(v)
            for v in (self.box[0] - margin, self.box[1] - margin, self.box[2] + margin + 1, self.box[3] + margin + 1)
        )
        self.frame = x0, y0, x1 - x0, y1 - y0
        stops = "".join(
            f'<linearGradient id="{key}" x2="{across}" y2="{1 - across}"><stop stop-color="{a}"/>'
            f'<stop offset="1" stop-color="{b}"/></linearGradient>'
            for (a, b, across), key in self.defs.items()
        )
        shade = (
            f'<path d="{"".join(self.shades)}" fill="#4a3a1e" fill-opacity=".28" stroke="none"/>' if self.shades else ""
        )
        around = f'<path d="{"".join(self.solids)}" fill="{INK}" stroke-width="4.6"/>' if self.solids else ""
        return (
            f'<svg xmlns="http://www.w3.org/2000/svg" width="{round((x1 - x0) * self.scale)}"'
            f' height="{round((y1 - y0) * self.scale)}" viewBox="{x0} {y0} {x1 - x0} {y1 - y0}" fill="none"'
            f' stroke="{INK}" stroke-width="1.6" stroke-linecap="round"'
            f' stroke-linejoin="round"><defs>{stops}</defs>{shade}{around}{"".join(self.parts)}</svg>\n'
        )

    def save(self, name):
        """Gives the place of its middle from the plot's middle, x to the right and y up, and its size."""
        file = RES / f"{name}.svg"
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(self.svg())
        x, y, w, h = (v * self.scale for v in self.frame)
        return round(x + w / 2, 1), round(-(y + h / 2), 1), round(w), round(h)
