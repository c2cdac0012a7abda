#!/usr/bin/env python3
"""Makes the land of the kingdoms, res/world/WorldMap; with a file name also draws it there as a PNG.

A continent in a sea: snow in the north, woods in the west, lakes in the east, golden steppe in the
south, the palace on black soil in the middle, and roads from it to the honor cities and the coast.
"""
import random
import sys
from pathlib import Path

from land import *

SIZE = 1201
PALACE = 600, 600
CITIES = (300, 600), (600, 900), (600, 300), (900, 600)
HARBOURS = (150, 150), (1050, 1050), (190, 1000), (1010, 190)

corners = SIZE + 1
land = Land(SIZE)
coast = noise(corners, 320, 6, 11)
hills = noise(corners, 260, 5, 12)
folds = noise(corners, 200, 5, 13)
mood = noise(corners, 140, 6, 14)
copse = noise(corners, 20, 2, 15)
rng = random.Random(16)

height = []
for y in range(corners):
    row = []
    for x in range(corners):
        edge = ((abs(x - 600) / 600) ** 4 + (abs(y - 600) / 600) ** 4) ** .25
        above = .88 - edge + .2 * coast[y][x]  # below 0 is the sea
        if above > 0:
            calm = min(min(abs(x - u) + abs(y - v) for u, v in (PALACE, *CITIES)) / 90, 1)  # flat around the cities
            crest = max(1 - 5 * abs(folds[y][x]), 0) * max(hills[y][x] + .35, 0) * 2
            above = min(above, .25) + (.3 * max(hills[y][x], -.1) + crest) * calm * min(above * 5, 1)
        row.append(above)
    height.append(row)

for y in range(corners):
    for x in range(corners):
        north = (x + y) / 2400 + .09 * mood[y][x]
        east = (x - y) / 1200
        if height[y][x] < 0 or hills[y][x] < -.75 + .28 * max(east, 0) and min(abs(x - u) + abs(y - v) for u, v in (PALACE, *CITIES)) > 60:
            land.ground[y][x] = WATER
        elif north < .27:
            land.ground[y][x] = SNOW
        elif north > .7:
            land.ground[y][x] = STEPPE

for x, y, u, v, rain in rivers(height, 8, 150, 17):
    land.stream((x, y, u, v), min(rain / 500, 3))

for y in range(corners):
    for x in range(corners):
        away = ((x - 600.5) ** 2 + (y - 600.5) ** 2) ** .5 + 3 * copse[y][x]
        if away < 33:
            land.ground[y][x] = SOIL
        elif away < 36 or any((x - u) ** 2 + (y - v) ** 2 < 80 for u, v in CITIES):
            land.ground[y][x] = MEADOW
land.part()

for y in range(SIZE):
    for x in range(SIZE):
        ground = max(land.ground[y][x], land.ground[y + 1][x + 1], land.ground[y][x + 1], land.ground[y + 1][x])
        if ground in (WATER, SOIL) or any(abs(x - u) < 8 and abs(y - v) < 8 for u, v in (PALACE, *CITIES)):
            continue
        north, west = (x + y) / 2400, (y - x) / 1200
        wood = mood[y][x] + .5 * copse[y][x] + .55 * max(west, 0) - .5 * max(north - .6, 0)
        if height[y][x] > .85 + .2 * copse[y][x]:
            land.over[y][x] = (PEAKS if ground == SNOW or height[y][x] > 1.15 else ROCKS) + rng.randrange(4)
        elif wood > .5:
            land.over[y][x] = (PINEWOOD if north < .36 + .1 * copse[y][x] else LEAFWOOD) + rng.randrange(4)
        elif rng.random() < .05:
            land.over[y][x] = (DRYLAND if ground == STEPPE else GREENERY) + rng.randrange(8)


def toll(x, y):
    if not (0 <= x < SIZE and 0 <= y < SIZE):
        return 1e9, False
    if land.wet(x, y):
        return 12, True
    over = land.over[y][x]
    return (1 + (5 if ROCKS <= over < GREENERY else 1 if over >= LEAFWOOD and over < ROCKS else 0) + copse[y][x] * .6) * (.3 if (x, y) in paved else 1), False


paved, ways = set(), []
for start, goal in [(PALACE, city) for city in CITIES] + [(CITIES[n], CITIES[m]) for n, m in ((0, 1), (1, 3), (3, 2), (2, 0))] + \
        [(min(CITIES, key=lambda c: abs(c[0] - h[0]) + abs(c[1] - h[1])), h) for h in HARBOURS]:
    ways.append(road(start, goal, toll))
    paved.update(ways[-1])
land.pave(ways)

land.save(Path(__file__).parents[2] / "res/world/WorldMap")

COLOURS = {0: (116, 150, 70), WATER: (52, 104, 140), SOIL: (70, 58, 52), STEPPE: (196, 170, 96), SNOW: (226, 232, 236)}


def colour(x, y):
    over, ground = land.over[y][x], max(land.ground[y][x], land.ground[y + 1][x + 1])
    tone = COLOURS[ground]
    if ROAD <= over < LEAFWOOD:
        return 206, 178, 130
    light = 1 + 2.2 * (height[y][x] - height[max(y - 1, 0)][max(x - 1, 0)]) if ground != WATER else 1 + max(min(height[y][x], 0), -.25)
    light += .05 * copse[y][x]
    if PINEWOOD <= over < ROCKS:
        tone = 48, 84, 62
    elif LEAFWOOD <= over < PINEWOOD:
        tone = 66, 104, 44
    elif ROCKS <= over < PEAKS:
        tone = 128, 118, 104
    elif PEAKS <= over < GREENERY:
        tone = 206, 206, 208
    return tuple(max(0, min(int(c * light), 255)) for c in tone)


if len(sys.argv) > 1:
    paint(sys.argv[1], SIZE, colour, 2400, 1300)
