#!/usr/bin/env python3
"""Makes the battle field where kingdoms meet, res/world/battleField1; with a file name also draws it there as a PNG,
of which res/world/thumb_field.jpg is a copy.

A valley closed in by mountains; a river parts it, and its roads meet at the bridges.
"""
import random
import sys

from land import *

SIZE = 300
CROSS = 150, 150
GATES = (40, 40), (260, 40), (260, 260), (40, 260)

corners = SIZE + 1
land = Land(SIZE)
hills = noise(corners, 90, 6, 23)
copse = noise(corners, 16, 2, 24)
rng = random.Random(25)

height = []
for y in range(corners):
    height.append([])
    for x in range(corners):
        edge = ((abs(x - 150) / 150) ** 4 + (abs(y - 150) / 150) ** 4) ** .25
        height[y].append(max(edge - .7 + .25 * hills[y][x], 0) * 4 + .05 * abs(copse[y][x]))

course = [(x, 300 - x + 60 * hills[x][150] * min(abs(x - 150) / 40, 1)) for x in range(0, 301, 3)]
for start, end in zip(course, course[1:]):
    land.stream((*start, *end), 2)
for y in range(corners):
    for x in range(corners):
        if (x - 150) ** 2 + (y - 150) ** 2 < 90 + 30 * copse[y][x]:
            land.ground[y][x] = SOIL
land.part()

for y in range(SIZE):
    for x in range(SIZE):
        if land.wet(x, y) or land.ground[y][x] == SOIL:
            continue
        if height[y][x] > .6:
            land.over[y][x] = (PEAKS if height[y][x] > 1.3 else ROCKS) + rng.randrange(4)
        elif hills[y][x] + .5 * copse[y][x] > .45:
            land.over[y][x] = LEAFWOOD + rng.randrange(4)
        elif rng.random() < .08:
            land.over[y][x] = GREENERY + rng.randrange(8)

for gate in GATES:
    land.road(CROSS, gate, copse)
land.pave()
land.save("battleField1")
if len(sys.argv) > 1:
    land.paint(sys.argv[1], height, 2400, 1300, (74, 70, 58))
