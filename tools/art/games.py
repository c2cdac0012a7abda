#!/usr/bin/env python3
"""Draws the small games that the world map hides: res/games."""
from draw import INK, TONES, Picture, box, disc, mix, poly
from scenes import MOODS

FUR = ("#ffd08a", "#ee9a3e", "#a85a18")


def cat():
    """It sits and looks at the player; its belly is left free."""
    p = Picture(84)
    p.cord("M50 54Q64 50 59 34", FUR, 5)
    p.form("M14 60Q10 40 24 33H40Q54 40 50 60Q32 64 14 60Z", FUR, 1.5, 2)
    p.form("M20 59Q18 43 32 42T44 59Q32 62 20 59Z", "cream", 1.1, 0)
    p.form("M12 6 23 12H41L52 6 54 24Q52 38 32 38T10 24Z", FUR, 1.6, 2)
    p.flat(poly((15, 11), (22, 14), (15, 19)) + poly((49, 11), (42, 14), (49, 19)), "rose")
    for x in 23, 41:
        p.form(disc(x, 22, 4.2, 4.8), ("#eaffb0", "#bfe05a", "#7a9a2a"), 1.1, 0)
        p.flat(disc(x, 22, 1.3, 4), INK)
    p.flat(poly((30, 28), (34, 28), (32, 30.5)), "rose")
    p.line("M32 30Q32 33 28 33M32 30Q32 33 36 33M18 28 6 26M18 31 7 33M46 28 58 26M46 31 57 33", INK, 1.1)
    p.save("games/cat")


def cell():
    p = Picture(64, outline=0, shadow=False, margin=0)
    p.flat(disc(32, 34, 30), "#3b2616", .35)
    p.form(disc(32, 31, 30), ("#ffffff", "#fbf6ea", "#e8dcc0"), 1.5, 2.2)
    p.save("games/cell")


def strip(name, width, height, tone, lines=(), cap=0):
    """Stretches: only what runs across it may be drawn."""
    p = Picture(width, height, box=width, outline=0, shadow=False, margin=0)
    p.form(box(1, 1, width - 2, height - 2, 1), tone, 2, 1.5)
    for y in lines:
        p.line(f"M2 {y}H{width - 2}", TONES[tone][2], 1.6, .7)
    if cap:
        p.form(box(1, 1, width - 2, cap, 1), "cream", 2, 1.2)
    p.save(f"games/{name}")


def cannon():
    p = Picture(64, 28, box=64, outline=1.5, margin=2)
    p.form("M4 6Q4 3 8 3L52 6V22L8 25Q4 25 4 22Z", "dark", 1.5, 1.8)
    p.form(box(50, 4, 9, 20, 2), "brass", 1.4, 1.4)
    p.form(box(14, 2.5, 6, 23, 2), "brass", 1.3, 1.2)
    p.save("games/barrel")
    p = Picture(72, 48, box=72, outline=1.5, margin=2)
    p.form("M6 30 24 12H44L66 34V40H6Z", "wood", 1.6, 1.8)
    for x in 20, 52:
        p.form(disc(x, 34, 11), "oak", 1.6, 1.6)
        p.line(f"M{x - 10} 34H{x + 10}M{x} 24V44", TONES["oak"][2], 2)
        p.form(disc(x, 34, 3), "iron", 1.2, 0)
    p.save("games/carriage")


def ball(name, tone):
    p = Picture(48, outline=1.5)
    p.form(disc(32, 32, 29), tone, 2, 2.6)
    p.glint(disc(22, 20, 7, 5), .7)
    p.save(f"games/{name}")


def land(mood):
    """A sky over three ranges of hills; a lower window shows its lower part."""
    above, below, far, near, meadow, light = MOODS[mood]
    p = Picture(640, 1400, box=640, outline=0, shadow=False, margin=0)
    p.defs.append(f'<linearGradient id="sky" x2="0" y2="1"><stop stop-color="{above}"/><stop offset=".7" '
                  f'stop-color="{below}"/></linearGradient>')
    p.flat(box(0, 0, 640, 1400), "url(#sky)")
    p.flat(disc(500, 600, 46), light, .9)
    for x, y, s in ((130, 560, 1), (420, 720, .7), (250, 330, .9), (520, 180, .8)):
        p.flat("".join(disc(x + a * s, y + b * s, r * s) for a, b, r in
                       ((0, 0, 34), (42, 8, 26), (-42, 9, 24), (12, -16, 28))), mix(below, "#ffffff", .6), .75)
    for color, y, high in ((mix(far, below, .35), 900, 90), (far, 960, 70), (near, 1050, 60), (meadow, 1140, 40)):
        p.flat(f"M0 {y}Q110 {y - high} 240 {y}T460 {y - high * .3:.0f} 640 {y - high * .6:.0f}V1400H0Z", color)
    p.save(f"games/{mood}")


def plank():
    p = Picture(8, 32, box=8, outline=0, shadow=False, margin=0)
    p.flat(box(0, 0, 8, 32), "walnut")
    p.flat(box(1.5, 1.5, 5, 29), TONES["oak"][0])
    p.save("games/plank")


def main():
    cat()
    cell()
    strip("pillar", 32, 96, "stone", range(30, 92, 16), 14)
    strip("post", 32, 96, "wood", range(24, 92, 20), 8)
    plank()
    cannon()
    ball("target", "red")
    ball("shot", "dark")
    for mood in "day", "dawn":
        land(mood)


if __name__ == "__main__":
    main()
