#!/usr/bin/env python3
"""Writes the hall behind the lord's page. Of a low window only its top is seen."""
from draw import Picture, box, poly, star

WIDTH, HEIGHT = 608, 880


def window(p, x, y, width, height):
    """An arch with a view over the land; x is its middle, y its top."""
    left, right, arch, foot = x - width / 2, x + width / 2, y + width / 2, y + height
    p.form(f"M{left - 14} {foot}V{arch}A{width / 2 + 14} {width / 2 + 14} 0 0 1 {right + 14} {arch}V{foot}Z", "stone", 3, 3)
    p.flat(f"M{left} {foot}V{arch}A{width / 2} {width / 2} 0 0 1 {right} {arch}V{foot}Z", "#a9dcf2")
    p.flat(f"M{left} {y + 112}Q{x - 40} {y + 78} {x} {y + 104}T{right} {y + 92}V{foot}H{left}Z", "#8fbf9a")
    for tower, top in ((x + 18, y + 74), (x + 44, y + 60), (x + 70, y + 78)):
        p.form(box(tower - 8, top, 16, 90), "stone", 2, 1)
        p.form(poly((tower - 12, top), (tower, top - 22), (tower + 12, top)), "crimson", 2, 1)
    p.flat(f"M{left} {y + 136}Q{x - 20} {y + 112} {right} {y + 132}V{foot}H{left}Z", "#6fa954")
    p.line(f"M{x} {y}V{foot}M{left} {arch + 8}H{right}", width=5)
    p.line(f"M{left} {foot}V{arch}A{width / 2} {width / 2} 0 0 1 {right} {arch}V{foot}Z", width=3)
    p.form(box(left - 24, foot, width + 48, 18, 4), "stone", 3, 2)


def banner(p, x, length):
    p.form(poly((x - 44, 18), (x + 44, 18), (x + 44, length), (x, length - 36), (x - 44, length)), "blue", 3, 3)
    p.line(f"M{x - 34} 20V{length - 20}L{x} {length - 48}L{x + 34} {length - 20}V20", "gold", 4)
    p.form(star(x, 88, 26, .45), "gold", 2.4, 2)
    p.cord(f"M{x - 54} 20H{x + 54}", "gold", 8)


def main():
    p = Picture(WIDTH, HEIGHT, box=WIDTH, outline=0, shadow=False, margin=0)
    p.flat(box(0, 0, WIDTH, HEIGHT), "#d8c196")
    for row in range(16):
        for stone in range(-1, 7):
            x, y = stone * 96 + row % 2 * 48, 20 + row * 36
            p.flat(box(x + 3, y + 3, 90, 30, 5), "#e4d0a8" if (row * 5 + stone * 3) % 4 else "#cdb486")
    window(p, WIDTH / 2, 40, 190, 330)
    for x in (82, WIDTH - 82):
        banner(p, x, 400)
    p.form(box(-4, 560, WIDTH + 8, 330), "walnut", 3, 2)
    for i, y in enumerate((588, 624, 672, 732, 806)):
        p.line(f"M0 {y}H{WIDTH}", width=2 + i / 2, opacity=.5)
    p.form(poly((120, HEIGHT + 4), (236, 560), (372, 560), (488, HEIGHT + 4)), "crimson", 3, 2)
    p.form(box(-4, -6, WIDTH + 8, 26), "walnut", 3, 3)
    p.save("ui/lord_hall")


if __name__ == "__main__":
    main()
