#!/usr/bin/python3
"""Makes the battle field where kingdoms meet, res/world/battleField1, and its picture, res/world/thumb_field.jpg
(Debian's python3-numpy, python3-scipy and python3-pil).

A valley closed in by mountains; a river parts it, and its roads meet at the bridges.
"""
import numpy as np
from scipy import ndimage

from land import *
from view import paint

SIZE = 300
CROSS = 150, 150
GATES = (44, 44), (256, 44), (256, 256), (44, 256)
FIRST_ROW = 2000  # as the server counts

corners = SIZE + 1
land = Land(SIZE)
hills, copse, knolls, groves = (
    noise(corners, 90, 6, 23),
    noise(corners, 16, 2, 24),
    noise(corners, 13, 2, 26),
    noise(corners, 8, 2, 27),
)
rng = np.random.default_rng(25)
y, x = np.mgrid[0:corners, 0:corners].astype(float)
edge = ((abs(x - 150) / 150) ** 4 + (abs(y - 150) / 150) ** 4) ** 0.25
height = np.maximum(edge - 0.7 + 0.25 * hills, 0) * 4 + 0.05 * abs(copse)
middle = np.hypot(x - 150, y - 150) + 2 * copse

land.ground[height > 0.35] = HEATH
land.ground[(hills + 0.4 * copse > 0.4) & (height < 0.35)] = FOREST
land.ground[height > 0.6] = STONE
land.ground[height > 1.5] = SNOW
land.ground[middle < 9] = SOIL

tile = lambda field: field[:-1, :-1]
land.settle([(0, 25, 2, 2)], tile(height > 0.6), FIRST_ROW)
course = [
    (at, int(np.clip(299 - at + 60 * hills[at, 150] * min(abs(at - 150) / 40, 1), 0, 299))) for at in range(0, 300, 12)
]
course = [
    place for place in course if height[place[1], place[0]] < 1.2 and np.hypot(place[0] - 150, place[1] - 150) > 14
]
halves = [half for half in ([p for p in course if p[0] < 150], [p for p in course if p[0] > 150][::-1])]
ponds = (knolls < -1.05) & (height < 0.5) & (middle > 30)
for half in halves:  # each ends in a lake beside the crossing
    u, v = half[-1]
    ponds |= np.hypot(x - u, (y - v)) + copse < 4.5
land.water(ponds)
river = land.flow([pair for half in halves for pair in zip(half, half[1:])], groves)
beside = corners_of(land.river > 0) | (land.level < PLAIN) | (middle < 16)
land.raise_(knolls + 1.2 * np.maximum(height - 0.5, 0) > 0.55, HILL, beside)
land.raise_(knolls + 1.2 * np.maximum(height - 0.5, 0) > 1.1, MOUNTAIN, land.level < HILL)
valleys, _ = ndimage.label(
    ~land.cliffs() & ~tiles_with(land.level < PLAIN) & ((land.river == 0) | (land.river % 5 == 0))
)
rows, columns = np.nonzero((valleys == valleys[CROSS]) & land.free())
nearest = lambda place: int(np.argmin(np.hypot(columns - place[0], rows - place[1])))
gates = [(int(columns[at]), int(rows[at])) for at in map(nearest, GATES)]
roads = land.travel([(CROSS, gate) for gate in gates] + list(zip(gates, gates[1:] + gates[:1])), copse, 200000)

free = land.free() & (tile(land.ground) != SOIL)
high = tile(height)
spire = tile(groves + 0.5 * knolls) + 0.6 * (high - 1)
land.plant(free & (high > 0.6) & (spire > 0.45), PEAKS, FOUR, rng)
land.plant(free & (high > 0.6) & (spire > 0.1), ROCKS, FOUR, rng)
land.plant(free & (high > 0.6), SCREE, FOUR, rng)
woody = free & (tile(groves + 0.6 * hills) > 0.6) & (high < 0.6)
land.plant(woody & (high > 0.3), PINEWOOD, FOUR, rng)
land.plant(woody & (tile(copse) > 0.2), MIXEDWOOD, FOUR, rng)
land.plant(woody, LEAFWOOD, FOUR, rng)
sown = free & (rng.random((SIZE, SIZE)) < 0.34)
land.plant(sown & (high > 0.35), MOORLAND, EIGHT, rng)
land.plant(sown, GREENERY, EIGHT, rng)

land.save("battleField1")
paint(land, height * 0.1, WORLD / "thumb_field.jpg", 2400, 1300, river, roads, (74, 70, 58))
