#!/usr/bin/python3
"""Makes the land of the kingdoms, res/world/WorldMap, and its picture, res/world/thumb.jpg (Debian's python3-numpy,
python3-scipy and python3-pil).

A continent in a sea: snow in the north, moors below it, woods in the west, lakes in the east, golden steppe in the
south, the palace on black soil in the middle. Everywhere small hills, copses, ponds and brooks, and roads from place to
place. What the server puts on the land keeps its room.
"""
import numpy as np

from land import *
from view import paint

SIZE = 1201
PALACE = 600, 600
CITIES = (300, 600), (600, 900), (600, 300), (900, 600)
# Where a new lord begins: by a brook that runs into a pond, at a road.
HOME, HOME_POND = (384, 400), (389, 391)
# Where the first lords and their alliances have settled, and some room beside them.
SETTLED = """
412,388 415,380 396,392 407,402 391,411 377,389 401,377 389,383 352,418 347,425 360,411 366,423 371,405 357,431
575,588 569,594 582,577 590,570 561,583 566,571 578,601 430,431 437,424 416,441 441,436 427,420 381,412 393,403
379,396 374,413 398,416 368,397 384,400 402,397 387,393 362,406 372,411 380,425 380,400 400,400
"""

corners = SIZE + 1
land = Land(SIZE)
coast, hills, folds = noise(corners, 300, 7, 11), noise(corners, 260, 5, 12), noise(corners, 200, 5, 13)
mood, copse, knolls = noise(corners, 140, 6, 14), noise(corners, 20, 2, 15), noise(corners, 13, 2, 21)
groves, moist = noise(corners, 8, 2, 22), noise(corners, 60, 4, 23)
rng = np.random.default_rng(16)
y, x = np.mgrid[0:corners, 0:corners].astype(float)
north, west = (x + y) / 2400, (y - x) / 1200

# --- The shape of the continent

calm = np.minimum(np.min([abs(x - u) + abs(y - v) for u, v in (PALACE, *CITIES)], axis=0) / 90, 1)
height = 1 - ((abs(x - 600) / 600) ** 4 + (abs(y - 600) / 600) ** 4) ** 0.25 + 0.22 * coast
bays = 35 * np.clip(moist, -1, 0.8)
height = np.minimum(height, (np.min([x, y, SIZE - x, SIZE - y], axis=0) - 45 + bays) / 200 + 0.1 * mood)
crest = np.maximum(1 - 4 * abs(folds), 0) * np.maximum(hills + 0.4, 0) * 1.8
slope = np.minimum(height * 5, 1) * calm
height = np.where(
    height > 0, np.minimum(height, 0.25) + (0.3 * np.maximum(hills, -0.1) + crest) * slope + 0.06 * abs(mood), height
)
lakes = hills + 2 * (1 - calm) < -0.72 + 0.3 * np.maximum(-west, -0.3)
water = (height < 0) | lakes
heights = height > 0.8 + 0.2 * copse
wood = (mood + 0.5 * copse + 0.6 * np.maximum(west, 0) - np.maximum(north - 0.6, 0) > 0.5) & ~heights

# --- What stands on it

place = calm[:-1, :-1] < 0.1
thick = wood & (groves > -0.05)
spire = groves + 0.5 * knolls + 1.2 * (height - 0.9)
crags = (heights & (spire > 0))[:-1, :-1] & (rng.random((SIZE, SIZE)) < 0.55)
wild = tiles_with(water) | (thick[:-1, :-1] | crags) & ~place  # nobody settles there
land.settle([(0, 55, 3, 1), (55, 72, 2, 2)], wild)
for u, v in (map(int, pair.split(",")) for pair in SETTLED.split()):
    land.taken[v : v + 2, u : u + 2] = True
for u, v in CITIES:
    land.taken[v - 4 : v + 5, u - 4 : u + 5] = True
away = np.hypot(x - 600.5, y - 600.5) + 3 * copse
land.taken |= away[:-1, :-1] < 38
land.taken &= ~tiles_with(water)

# --- Its grounds

edge = 0.05 * mood + 0.012 * copse
land.ground[north + edge > 0.67] = STEPPE
land.ground[(north + edge > 0.27) & (north + edge < 0.42) & (moist < -0.1)] = HEATH
land.ground[(moist < -0.75) & (north + edge > 0.42) & (north + edge < 0.67)] = HEATH
land.ground[(wood | (west + 0.12 * mood > 0.4)) & (north + edge > 0.3)] = FOREST
land.ground[height > 0.62 + 0.15 * copse] = STONE
land.ground[(north + edge < 0.28) & (height < 0.9)] = SNOW
land.ground[away < 33] = SOIL
land.ground[(away >= 33) & (away < 38)] = MEADOW

# --- Waters, hills, brooks and roads

ponds = (knolls + 0.4 * moist < -0.95) & (calm > 0.3) & ~heights
ponds |= np.hypot(x - HOME_POND[0], y - HOME_POND[1]) + 0.3 * copse < 2.5
land.water(water | ponds)
basin = height + 0.1 * knolls + 0.05 * copse
runs = rivers(basin, water, 5, 9, 17)
great = land.flow([run[:2] for run in runs if run[2] > 90], groves)
small = [run[:2] for run in runs if run[2] <= 90]
land.flow([((HOME[0] - 11, HOME[1] + 5), land.water_near(HOME_POND)), *small], groves)
beside = corners_of(land.river > 0) | (land.level < PLAIN) | (calm < 0.3)
rise = knolls + 1.5 * np.maximum(height - 0.55, 0)
land.raise_((rise > 0.6) & ~water, HILL, beside)
land.raise_((rise > 1.05) & ~water, MOUNTAIN, land.level < HILL)

APART = 14  # crossroads
blocked = land.cliffs() | tiles_with(land.level < PLAIN) | land.taken | (land.river > 0)
posts = {}
for j in range(SIZE // APART):
    for i in range(SIZE // APART):
        for _ in range(8):
            u, v = (int(at * APART + rng.integers(3, APART - 3)) for at in (i, j))
            if not blocked[v, u] and height[v, u] < 0.8:
                posts[i, j] = u, v
                break
court = lambda at: 600 + 38 * ((at > 600) - (at < 600))  # where the black soil ends
highways = land.travel([((u + 6, v + 6), (court(u), court(v))) for u, v in CITIES], copse, 400000)
gate = HOME[0] + 2, HOME[1] + 1
near = sorted(posts.values(), key=lambda at: abs(at[0] - gate[0]) + abs(at[1] - gate[1]))
land.travel([(gate, post) for post in near[:2]], copse)
steps = [(post, posts.get(to)) for (i, j), post in posts.items() for to in ((i + 1, j), (i, j + 1))]
land.travel([step for step in steps if step[1] and rng.random() < 0.8], copse, 3000)

# --- Woods, rocks, and what grows alone

free = land.free()
tile = lambda field: field[:-1, :-1]
ground = tile(land.ground)
cold = tile(north + edge)
homely = 0.4 * np.exp(-(((x - HOME[0]) ** 2 + (y - HOME[1]) ** 2) / 400))
copses = groves + 0.35 * mood + 0.5 * np.maximum(west, 0) + homely
woody = tile(thick) | (tile(copses) > np.where(ground == STEPPE, 0.95, 0.62))
woody &= free & (ground != SOIL) & (ground != STONE) & ~place
rocky = free & (ground == STONE) & ~place
high = rocky & (crags | (tile(spire) > 0.2) & (tile(height) < 0.8))
land.plant(high & (tile(spire) + rng.normal(0, 0.3, (SIZE, SIZE)) > 0.5), PEAKS, FOUR, rng)
land.plant(high, ROCKS, FOUR, rng)
land.plant(rocky & (rng.random((SIZE, SIZE)) < 0.5), SCREE, FOUR, rng)
land.plant(woody & (ground == SNOW), SNOWWOOD, FOUR, rng)
land.plant(woody & (cold < 0.4 + 0.05 * tile(copse) + rng.normal(0, 0.01, (SIZE, SIZE))), PINEWOOD, FOUR, rng)
land.plant(woody & (tile(moist) + rng.normal(0, 0.5, (SIZE, SIZE)) > 0.4), MIXEDWOOD, FOUR, rng)
land.plant(woody, LEAFWOOD, FOUR, rng)
sown = free & (ground != SOIL) & (rng.random((SIZE, SIZE)) < 0.34)
for at, first in (STEPPE, DRYLAND), (HEATH, MOORLAND), (STONE, MOORLAND), (SNOW, SNOWLAND):
    land.plant(sown & (ground == at), first, EIGHT, rng)
land.plant(sown, GREENERY, EIGHT, rng)

land.sail(rng)
land.save("WorldMap")
paint(land, height, WORLD / "thumb.jpg", 2400, 1300, great, highways)
