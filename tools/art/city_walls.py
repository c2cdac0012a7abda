"""The tones of the city and its flat walls, with doors and windows."""
import math
import random
import re

from draw import TONES

TONES.update(
    {
        "chalk": ("#fffaec", "#f3e7cb", "#c2a97e"),  # the castle's stone, plaster
        "slab": ("#f0e6d0", "#cfc2a6", "#94866c"),  # paving, foundations
        "rubble": ("#dcd4c6", "#b0a696", "#766b5e"),
        "thatch": ("#f8dc92", "#dcae55", "#9c7028"),
        "shingle": ("#d99a66", "#aa683c", "#6a3a1e"),
        "tile": ("#f08a62", "#cf4f35", "#8a2a20"),
        "slate": ("#8fb4dc", "#4f7fb4", "#2b4a78"),
        "royal": ("#7fb0f0", "#3468b4", "#1b3a72"),
        "violet": ("#b9a0ee", "#7c5cc0", "#46307c"),
        "moss": ("#a8d070", "#6a9c3e", "#3a6424"),
        "earth": ("#e8c890", "#c89a5c", "#8c6234"),
        "grass": ("#c0dc78", "#8fbe4e", "#5c8c34"),
        "water": ("#b8ecf4", "#5cb8d8", "#2a78a8"),
        "glow": ("#fff6c8", "#ffd86a", "#f0963c"),
        "coal": ("#6c6270", "#463e4c", "#28222e"),
    }
)
COS, SIN = math.cos(math.radians(30)), 0.5


def tones(name):
    return TONES[name] if isinstance(name, str) else name


class Wall:
    """A flat side to draw on: t runs along it from its left end as one sees it, h up from its foot."""

    def __init__(self, model, start, end, z, height, bright):
        self.model, self.start, self.end, self.z, self.height = model, start, end, z, height
        self.width = math.dist(start, end)
        self.bright = bright

    def at(self, t, h):
        k = t / self.width
        return self.model.at(
            self.start[0] + (self.end[0] - self.start[0]) * k,
            self.start[1] + (self.end[1] - self.start[1]) * k,
            self.z + h,
        )

    def map(self, d):
        """Path data in t and h; capital letters only."""
        return re.sub(r"(-?[\d.]+) (-?[\d.]+)", lambda m: "{:.1f} {:.1f}".format(*self.at(float(m[1]), float(m[2]))), d)

    def form(self, d, tone, line=1.5):
        self.model.form(self.map(d), tone, "left" if self.bright else "right", line, solid=False)

    def line(self, d, color, width=1.4, opacity=1):
        self.model.line(self.map(d), color, width, opacity)

    def rect(self, t, h, w, high, tone, line=1.5):
        self.form(f"M{t} {h}L{t + w} {h}L{t + w} {h + high}L{t} {h + high}Z", tone, line)

    def arch(self, t, h, w, high):
        low = high - w * 0.5
        return (
            f"M{t} {h}L{t} {h + low}Q{t} {h + high} {t + w / 2} {h + high}Q{t + w} {h + high} {t + w} {h + low}"
            f"L{t + w} {h}Z"
        )

    def door(self, t, w=26, high=38, tone="wood", frame="rubble"):
        """With its middle at t."""
        t -= w / 2
        self.form(self.arch(t - 4, 0, w + 8, high + 5), frame)
        self.form(self.arch(t, 0, w, high), tone)
        for k in range(1, 3):
            x = t + w * k / 3
            self.line(f"M{x:.1f} 1L{x:.1f} {high * .82:.1f}", tones(tone)[2], 1.2)

    def gate(self, t, w=40, high=50, frame="rubble"):
        """An open doorway."""
        t -= w / 2
        self.form(self.arch(t - 5, 0, w + 10, high + 6), frame)
        self.form(self.arch(t, 0, w, high), "coal")

    def window(self, t, h, w=11, high=18, glass="glow", frame="wood"):
        t -= w / 2
        self.form(self.arch(t - 2.5, h - 2.5, w + 5, high + 5), frame, 1.4)
        self.form(self.arch(t, h, w, high), glass, 0)
        self.line(
            f"M{t + w / 2:.1f} {h}L{t + w / 2:.1f} {h + high}M{t} {h + high * .45:.1f}L{t + w} {h + high * .45:.1f}",
            tones(frame)[2],
            1.2,
        )

    def windows(self, count, h, **look):
        for i in range(count):
            self.window(self.width * (i + 0.5) / count, h, **look)

    def timber(self, fields, tone="walnut", foot=0, head=None, cross=()):
        """Beams that part the wall into fields; `cross` are those with a brace."""
        head = self.height if head is None else head
        step = self.width / fields
        d = f"M0 {foot}L{self.width:.1f} {foot}M0 {head}L{self.width:.1f} {head}"
        for i in range(fields + 1):
            d += f"M{i * step:.1f} {foot}L{i * step:.1f} {head}"
        for i in cross:
            d += f"M{i * step:.1f} {foot}L{(i + 1) * step:.1f} {head}"
        self.line(d, tones(tone)[2 if not self.bright else 1], 5)

    def stones(self, count, tone, seed=1, top=None):
        """A few stones that show in the wall."""
        pick, top = random.Random(seed), top or self.height
        d = ""
        for _ in range(count):
            w = pick.uniform(8, 14)
            t, h = pick.uniform(4, max(5, self.width - w - 4)), pick.uniform(5, max(6, top - 10))
            d += f"M{t:.0f} {h:.0f}L{t + w:.0f} {h:.0f}M{t + w:.0f} {h:.0f}L{t + w:.0f} {h + 5:.0f}"
        self.line(d, tones(tone)[2], 1.6, 0.6)

    def planks(self, step, tone):
        self.line(
            "".join(
                f"M{t:.0f} 0L{t:.0f} {self.height}" for t in [i * step for i in range(1, int(self.width / step + 0.99))]
            ),
            tones(tone)[2],
            1.3,
            0.6,
        )

    def banner(self, t, h, w=20, high=40, tone="royal", trim="gold"):
        """Hangs from h."""
        t -= w / 2
        self.form(f"M{t} {h}L{t + w} {h}L{t + w} {h - high}L{t + w / 2} {h - high * .78:.1f}L{t} {h - high}Z", tone)
        self.line(f"M{t + 3} {h - 4}L{t + w - 3} {h - 4}", tones(trim)[0], 2.4)
        self.form(
            (
                f"M{t + w / 2} {h - high * .3:.1f}L{t + w * .76:.1f} {h - high * .46:.1f}L{t + w / 2} "
                f"{h - high * .62:.1f}"
                f"L{t + w * .24:.1f} {h - high * .46:.1f}Z"
            ),
            trim,
            0,
        )
