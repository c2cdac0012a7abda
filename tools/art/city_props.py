"""What stands on the land and belongs to it: woods, rocks, the bridge, the quay."""
import io
import random
import subprocess

from PIL import Image

from city_solids import Model


def drawn(draw):
    """A drawing as pixels, and the place of its foot in them."""
    m = Model()
    draw(m)
    png = subprocess.run(["rsvg-convert"], input=m.svg().encode(), capture_output=True, check=True).stdout
    return Image.open(io.BytesIO(png)).convert("RGBA"), -m.frame[0], -m.frame[1]


WOODS = [  # middle, size, number, kind
    ((130, 2750), (120, 220), 26, "pine"), ((1420, 2620), (90, 60), 10, "tree"), ((1380, 2330), (60, 40), 6, "tree"),
    ((2560, 2600), (80, 50), 8, "tree"), ((2620, 3080), (130, 70), 16, "pine"), ((3120, 2560), (130, 110), 22, "pine"),
    ((3560, 2420), (150, 70), 16, "pine"), ((4330, 2250), (190, 300), 40, "pine"), ((4250, 1800), (150, 80), 14, "tree"),
    ((180, 2250), (110, 120), 14, "tree"), ((170, 1300), (110, 70), 8, "tree"), ((2230, 1690), (110, 50), 9, "tree"),
    ((1990, 1560), (90, 50), 7, "tree"), ((1620, 1420), (120, 60), 8, "tree"), ((2350, 2300), (50, 40), 4, "tree"),
    ((3580, 1130), (90, 90), 9, "tree"), ((2560, 780), (70, 40), 4, "tree"), ((3950, 2950), (300, 160), 44, "pine"),
    ((1130, 2880), (80, 30), 5, "tree"), ((420, 3300), (100, 60), 10, "pine"), ((1250, 3300), (90, 60), 9, "pine"),
]


def props(land, height, tops):
    pick = random.Random(11)
    stamps = {}
    for kind in "tree", "pine":
        for i, tone in enumerate(("leaf", "moss", "green") if kind == "tree" else ("moss", "leaf")):
            for size in (46, 58, 70):
                stamps[kind, i, size] = drawn(lambda m: getattr(m, kind)(0, 0, size, tone))
    standing = []
    for (x, y), (wide, high), count, kind in WOODS:
        for _ in range(count):
            stamp = pick.choice([key for key in stamps if key[0] == kind])
            standing.append((y + pick.uniform(-high, high), x + pick.uniform(-wide, wide), stamp))
    for y, x, stamp in sorted(standing, reverse=True):
        image, left, top = stamps[stamp]
        land.alpha_composite(image, (max(0, round(x - left)), max(0, round(height - y - top))))
