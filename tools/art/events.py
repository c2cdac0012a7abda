#!/usr/bin/env python3
"""Writes the places where events are played: the slot machine in its tent, the football pitch and its goal."""
import math

from draw import INK, TONES, Picture, box, disc, mix, poly
from scenes import landscape, motif


def place(width, height):
    return Picture(width, height, box=width, outline=0, shadow=False, margin=0)


def tent():
    p = place(640, 1400)
    light, middle, dark = TONES["crimson"]
    p.flat(box(0, 0, 640, 1400), mix(middle, dark, .55))
    for i in range(8):
        x = i * 80
        p.flat(f"M{x} 0H{x + 40}Q{x + 52} 700 {x + 40} 1400H{x}Q{x + 12} 700 {x} 0Z", mix(middle, dark, .3))
        p.line(f"M{x + 22} 0Q{x + 34} 700 {x + 22} 1400", mix(middle, light, .3), 5, .35)
    p.defs.append('<radialGradient id="lamp"><stop stop-color="#ffd98a" stop-opacity=".5"/>'
                  '<stop offset="1" stop-color="#ffd98a" stop-opacity="0"/></radialGradient>')
    p.flat(disc(320, 250, 400, 380), "url(#lamp)")
    for i in range(8):
        x = i * 80
        p.form(f"M{x} -8H{x + 80}V26Q{x + 40} 64 {x} 26Z", "gold" if i % 2 else "blue", 3, 3)
    p.save("event/tent")


def machine():
    """Room for the pool on its board, five reels in the window, and two buttons on the foot."""
    p = place(608, 448)
    p.cord("M574 250V132", "steel", 16)
    p.form(disc(574, 112, 26), "red", 3, 4)
    p.glint(disc(565, 102, 7), .7)
    p.form(box(556, 236, 44, 56, 10), "brass", 3, 3)
    p.form("M20 140Q20 112 48 112H512Q540 112 540 140V424Q540 444 520 444H40Q20 444 20 424Z", "crimson", 4, 6)
    p.form("M72 112Q72 12 280 12T488 112Z", "gold", 4, 6)
    p.form("M100 106Q106 36 280 36T460 106Z", "navy", 3, 3)
    for i in range(13):
        turn = math.pi * (i + .5) / 13
        p.form(disc(280 - math.cos(turn) * 198, 112 - math.sin(turn) * 88, 6), "cream" if i % 2 else "straw", 2, 0)
    p.form(box(40, 132, 480, 168, 16), "gold", 3, 5)
    p.form(box(56, 148, 448, 136, 8), "ebony", 3, 2)
    for i in range(5):
        p.form(box(63 + i * 88, 156, 82, 120, 8), ("#ffffff", "#fff6dc", "#d8c49a"), 2.4, 0)
    p.form(box(34, 312, 492, 120, 14), "brown", 3, 4)
    for x in 38, 522:
        for y in 320, 424:
            p.form(disc(x, y, 4), "brass", 1.6, 0)
    p.save("event/machine")


def pitch():
    """The grass begins 720 above the lower edge: there stands the goal."""
    p = landscape(640, 1300, "day", castle=False, trees=False)
    edge = 1300 - 720
    motif(p, "castle", 320, edge - 70, 220)
    for row in range(4):
        y = edge - 132 + row * 32
        p.form(box(-8, y, 656, 40), "walnut" if row % 2 else "oak", 2.4, 2)
        for i in range(17):
            x = 12 + i * 39 + row % 2 * 18
            shade = ("crimson", "blue", "gold", "green", "purple", "white", "teal")[(i * 3 + row * 5) % 7]
            p.form(f"M{x - 13} {y + 16}Q{x - 13} {y - 6} {x} {y - 6}T{x + 13} {y + 16}Z", shade, 2, 0)
            p.form(disc(x, y - 13, 9), ("skin", "hide", "maple")[(i + row) % 3], 2, 0)
    p.form(box(-8, edge - 12, 656, 30), "white", 3, 2)
    for i in range(11):
        p.flat(poly((i * 64 - 8, edge - 9), (i * 64 + 24, edge - 9), (i * 64 + 16, edge + 15), (i * 64 - 16, edge + 15)),
               "crimson" if i % 2 else "blue", .85)
    y, step = edge + 18, 40
    for i in range(9):
        p.flat(box(0, y, 640, step + 2), "#78b84a" if i % 2 else "#8cc95c")
        y, step = y + step, step * 1.18
    for d, width in (("M-20 1150Q320 1010 660 1150", 9), (f"M64 {edge + 18}L-24 {edge + 260}H664L576 {edge + 18}", 6),
                     (f"M150 {edge + 18}L112 {edge + 110}H528L490 {edge + 18}", 5)):
        p.line(d, "#ffffff", width, .8)
    p.save("event/pitch")


def goal():
    p = place(420, 216)
    net = "".join(f"M{x} 14L{30 + (x - 14) * .92:.0f} 206" for x in range(14, 410, 24))
    net += "".join(f"M{14 + y * .05:.0f} {y}H{406 - y * .05:.0f}" for y in range(26, 206, 20))
    p.flat(box(14, 14, 392, 192), INK, .22)
    p.line(net, "#ffffff", 2.4, .75)
    p.cord("M12 208V12H408V208", "white", 12)
    p.save("event/goal")


if __name__ == "__main__":
    tent()
    machine()
    pitch()
    goal()
