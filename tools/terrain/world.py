#!/usr/bin/env python3
"""Makes the land of the kingdoms, res/world/WorldMap; with a file name also draws it there as a PNG,
of which res/world/thumb.jpg is a copy.

A continent in a sea: snow in the north, woods in the west, lakes in the east, golden steppe in the
south, the palace on black soil in the middle, and roads from it to the honor cities and the coast.
"""
import random
import sys

from land import *

SIZE = 1201
PALACE = 600, 600
CITIES = (300, 600), (600, 900), (600, 300), (900, 600)

corners = SIZE + 1
land = Land(SIZE)
coast = noise(corners, 300, 7, 11)
hills = noise(corners, 260, 5, 12)
folds = noise(corners, 200, 5, 13)
mood = noise(corners, 140, 6, 14)
copse = noise(corners, 20, 2, 15)
rng = random.Random(16)

height = []  # below 0 is the sea
calm = []  # from 0 in a city to 1 where its plain ends
for y in range(corners):
    height.append([])
    calm.append([])
    for x in range(corners):
        plain = min(min(abs(x - u) + abs(y - v) for u, v in (PALACE, *CITIES)) / 90, 1)
        above = 1 - ((abs(x - 600) / 600) ** 4 + (abs(y - 600) / 600) ** 4) ** .25 + .22 * coast[y][x]
        above = min(above, (min(x, y, SIZE - x, SIZE - y) - 25) / 200 + .1 * mood[y][x])
        if above > 0:
            crest = max(1 - 4 * abs(folds[y][x]), 0) * max(hills[y][x] + .4, 0) * 1.8
            slope = min(above * 5, 1) * plain
            above = min(above, .25) + (.3 * max(hills[y][x], -.1) + crest) * slope + .06 * abs(mood[y][x])
        height[y].append(above)
        calm[y].append(plain)

for y in range(corners):
    for x in range(corners):
        north = (x + y) / 2400 + .09 * mood[y][x]
        lake = hills[y][x] + 2 * (1 - calm[y][x]) < -.72 + .3 * max((x - y) / 1200, -.3)
        if height[y][x] < 0 or lake:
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
        if ground in (WATER, SOIL) or calm[y][x] < .1:
            continue
        north, west = (x + y) / 2400, (y - x) / 1200
        wood = mood[y][x] + .5 * copse[y][x] + .6 * max(west, 0) - max(north - .6, 0)
        if height[y][x] > .8 + .2 * copse[y][x]:
            land.over[y][x] = (PEAKS if height[y][x] > 1 + north else ROCKS) + rng.randrange(4)
        elif wood > .5:
            land.over[y][x] = (PINEWOOD if north < .36 + .1 * copse[y][x] else LEAFWOOD) + rng.randrange(4)
        elif rng.random() < .08:
            land.over[y][x] = (DRYLAND if ground == STEPPE else GREENERY) + rng.randrange(8)


def harbour(east, south):
    """The last dry place before the sea on the way from the palace to a corner of the map."""
    x, y = PALACE
    while height[y + 20 * south][x + 20 * east] > 0:
        x, y = x + east, y + south
    while land.wet(x, y):
        x, y = x - east, y - south
    return x, y


ring = [CITIES[n] for n in (0, 1, 3, 2, 0)]
harbours = [harbour(east, south) for east in (-1, 1) for south in (-1, 1)]
for start, goal in [*((PALACE, place) for place in (*CITIES, *harbours)), *zip(ring, ring[1:])]:
    land.road(start, goal, copse)
land.pave()
land.save("WorldMap")

if len(sys.argv) > 1:
    land.paint(sys.argv[1], height, 2400, 1300)
