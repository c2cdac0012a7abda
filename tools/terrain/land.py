"""What the makers of the world map and of the battle field share: noise, brooks, roads, woods, files.

src/tables/terrain.h tells how a map is laid out. Ground and level belong to the corners of tiles, one more each way
than there are tiles; ways and things to the tiles. Arrays are rows: field[y, x].
"""
import heapq
import random
import struct
import zlib
from pathlib import Path

import numpy as np
from scipy import ndimage

WORLD = Path(__file__).parents[2] / "res/world"

MEADOW, HEATH, STEPPE, SNOW, FOREST, STONE, SOIL = range(7)
DEEP, SHALLOW, PLAIN, HILL, MOUNTAIN = range(5)
SIDES = {(1, 0): 1, (0, 1): 2, (-1, 0): 4, (0, -1): 8}
# Pictures of things: the first of each kind, and how many there are.
LEAFWOOD, MIXEDWOOD, PINEWOOD, SNOWWOOD, ROCKS, PEAKS = 1, 5, 9, 13, 17, 21
SCREE, GREENERY, DRYLAND, MOORLAND, SNOWLAND, BOATS, REEF = 25, 29, 37, 45, 53, 61, 63
FOUR, EIGHT = 4, 8


def noise(size, wave, octaves, seed):
    """size × size smooth random values around 0, with hills as wide as wave."""
    rng = random.Random(seed)
    field = np.zeros((size, size))
    height = 1.0
    for _ in range(octaves):
        count = size // wave + 2
        grid = np.array([[rng.uniform(-height, height) for _ in range(count)] for _ in range(count)])
        at, t = np.arange(size) // wave, np.arange(size) % wave / wave
        t = t * t * (3 - 2 * t)
        across = grid[:, at] + (grid[:, at + 1] - grid[:, at]) * t
        field += across[at] + (across[at + 1] - across[at]) * t[:, None]
        wave, height = max(wave // 2, 1), height / 2
    return field


def chance(x, y, question, below):
    """The dice of src/tables/terrain.h, by which the server tells what stands where: server/world/land.cpp."""
    with np.errstate(over="ignore"):
        mix = np.uint32(x) * np.uint32(0x9E3779B1) ^ np.uint32(y) * np.uint32(0x85EBCA77)
        mix ^= np.uint32(question) * np.uint32(0xC2B2AE3D)
        mix = (mix ^ mix >> np.uint32(15)) * np.uint32(0x2C1B3C6D)
        mix = (mix ^ mix >> np.uint32(12)) * np.uint32(0x297A2D39)
        return (mix ^ mix >> np.uint32(15)) % np.uint32(below)


def corners_of(tiles):
    """The corners round the tiles that are set."""
    out = np.pad(tiles, ((0, 1), (0, 1)))
    out[1:] |= out[:-1].copy()
    out[:, 1:] |= out[:, :-1].copy()
    return out


def tiles_with(corners, how=np.logical_or):
    """What the corners of each tile make together: by itself whether one of them is set."""
    return how(how(corners[1:, 1:], corners[:-1, :-1]), how(corners[1:, :-1], corners[:-1, 1:]))


def rivers(height, water, step, least, seed):
    """From where to where water runs, (x, y) each, and how much, down to the sea; only where enough of it gathers."""
    rng = random.Random(seed)
    level, wet = height[step // 2 :: step, step // 2 :: step], water[step // 2 :: step, step // 2 :: step]
    rows, columns = level.shape
    down = {(x, y): None for y, x in zip(*np.nonzero(wet))}
    heap = [(level[y, x], x, y) for x, y in down]
    heapq.heapify(heap)
    order = []
    while heap:  # from the waters upward, so that every cell knows its way down
        high, x, y = heapq.heappop(heap)
        order.append((x, y))
        for u, v in ((x + 1, y), (x - 1, y), (x, y + 1), (x, y - 1)):
            if 0 <= u < columns and 0 <= v < rows and (u, v) not in down:
                down[u, v] = x, y
                heapq.heappush(heap, (max(high, level[v, u]) + rng.random() * 0.05, u, v))
    rain = dict.fromkeys(order, 1)
    for cell in reversed(order):
        if down[cell]:
            rain[down[cell]] += rain[cell]
    place = lambda cell: tuple(min(at * step + step // 2, len(height) - 2) for at in cell)
    return [(place(cell), place(down[cell]), rain[cell]) for cell in order if down[cell] and rain[cell] >= least]


class Land:
    def __init__(self, size):
        self.size = size
        self.ground = np.zeros((size + 1, size + 1), np.uint8)
        self.level = np.full((size + 1, size + 1), PLAIN, np.uint8)
        self.river, self.road, self.thing = (np.zeros((size, size), np.uint8) for _ in range(3))
        self.taken = np.zeros((size, size), bool)  # something stands or will stand there

    def settle(self, kinds, wild, row=0):
        """Keeps room for what the server sets on each square of 4 × 4 tiles: kinds are (least, most, room, size).
        `row` is the server's number of the first row."""
        x, y = np.arange(self.size)[None, :], np.arange(self.size)[:, None]
        square = x // 4, (y + row) // 4
        kind = chance(*square, 9, 100)
        for least, most, room, size in kinds:
            there = (x % 4 == chance(*square, 7, room)) & (y % 4 == chance(*square, 8, room))
            there = there & (kind >= least) & (kind < most) & ~wild
            for dy in range(size):
                for dx in range(size):
                    self.taken |= np.roll(there, (dy, dx), (0, 1))

    def water(self, wet):
        """Floods these corners but for those of taken tiles; far from the shore it is deep."""
        wet = wet & ~corners_of(self.taken)
        wet = ndimage.binary_opening(wet, np.ones((2, 2)))
        self.level[wet] = SHALLOW
        self.level[ndimage.distance_transform_edt(np.pad(wet, 9, constant_values=True))[9:-9, 9:-9] > 3.5] = DEEP

    def raise_(self, high, level, beside):
        """Lifts these corners above a cliff, away from all that is to stay on one floor."""
        free = high & ~ndimage.binary_dilation(beside, np.ones((3, 3)))
        free = ndimage.binary_opening(free, np.ones((2, 2)))
        parts, count = ndimage.label(free)
        big = ndimage.sum(free, parts, range(count + 1)) >= 5
        free &= big[parts]
        # A taken tile is on the hill with all its corners or with none.
        for _ in range(4):
            split = self.taken & tiles_with(free) & ~tiles_with(free, np.logical_and)
            if not split.any():
                break
            free &= ~corners_of(split)
        self.level[free] = level

    def water_near(self, place):
        """The nearest tile that is all water."""
        y, x = np.nonzero(tiles_with(self.level < PLAIN, np.logical_and))
        first = np.argmin(np.hypot(x - place[0], y - place[1]))
        return int(x[first]), int(y[first])

    def cliffs(self):
        low, high = tiles_with(self.level, np.minimum), tiles_with(self.level, np.maximum)
        return low != high

    def find(self, start, goal, price, straight=None, most=4000):
        """The cheapest way from tile to tile, with few turns; over `straight` tiles, which have their sides, none."""
        heap, came, paid, done = [(0, 0, start, (0, 0))], {}, {(start, (0, 0)): 0}, set()
        while heap and most:
            _, cost, tile, way = heapq.heappop(heap)
            if tile == goal:
                path = [tile]
                while (tile, way) in came:
                    tile, way = came[tile, way]
                    path.append(tile)
                return path[::-1]
            if (tile, way) in done:
                continue
            done.add((tile, way))
            most -= 1
            held = straight is not None and straight[tile[1]][tile[0]]
            for step in (way,) if held else SIDES:
                x, y = tile[0] + step[0], tile[1] + step[1]
                if not (0 <= x < self.size and 0 <= y < self.size):
                    continue
                fee = price[y][x]
                if held or (straight is not None and straight[y][x]):
                    sides = straight[y][x]
                    if sides and sides != (10 if step[0] else 5):
                        continue  # a bridge lies straight across
                if fee > 900 and (x, y) != goal:
                    continue
                total = cost + fee + (0.6 if step != way else 0)
                key = (x, y), step
                if total < paid.get(key, 1e9):
                    paid[key] = total
                    came[key] = tile, way
                    heapq.heappush(heap, (total + 0.6 * (abs(x - goal[0]) + abs(y - goal[1])), total, *key))
        return []

    @staticmethod
    def draw(ways, path):
        for a, b in zip(path, path[1:]):
            ways[a[1], a[0]] |= SIDES[b[0] - a[0], b[1] - a[1]]
            ways[b[1], b[0]] |= SIDES[a[0] - b[0], a[1] - b[1]]

    def flow(self, runs, rough):
        """Leads brooks along these runs, round what is taken and into the waters; gives their ways."""
        ways = []
        price = np.where(self.taken, 1000, 1 + 2 * np.abs(rough[: self.size, : self.size]))
        wet = tiles_with(self.level < PLAIN, np.logical_and)
        price[tiles_with(self.level < PLAIN) & ~wet] += 9  # straight into them, not along the shore
        price = price.tolist()

        def beside(tile):
            around = ((tile[0] + dx, tile[1] + dy) for dx in (0, 1, -1) for dy in (0, 1, -1))
            return next((at for at in around if not self.taken[at[1] % self.size, at[0] % self.size]), tile)

        for run in runs:
            start, goal = map(beside, run)
            path = self.find(start, goal, price, most=12000)
            while len(path) > 1 and wet[path[1][1], path[1][0]]:  # it leaves a lake by its shore
                path = path[1:]
            for i, (x, y) in enumerate(path):
                if wet[y, x] and i:
                    path = path[: i + 1]
                    break
            if len(path) > 1:
                self.draw(self.river, path)
                ways.append(path)
                for x, y in path:
                    price[y][x] = 0.4
        return ways

    def travel(self, runs, rough, most=4000):
        """Leads roads, where they can on older ones, over brooks by bridges; gives their ways."""
        ways = []
        wet = tiles_with(self.level < PLAIN)
        price = np.where(
            self.cliffs() | wet, 1000, np.where(self.taken, 14, 1 + 1.5 * np.abs(rough[: self.size, : self.size]))
        )
        price = np.where(self.river > 0, 6, price)
        price = np.where(wet, 1000, price).tolist()
        straight = np.where(
            (self.river == 5) | (self.river == 10), self.river, np.where(self.river > 0, 16, 0)
        ).tolist()
        for start, goal in runs:
            path = self.find(start, goal, price, straight, most)
            self.draw(self.road, path)
            ways.append(path)
            for x, y in path:
                if price[y][x] < 5:
                    price[y][x] = 0.45
        return [way for way in ways if way]

    def free(self):
        """Tiles where something may grow: not before what is taken either, where names are shown."""
        taken = self.taken | np.roll(self.taken, (1, 1), (0, 1))
        return ~(tiles_with(self.level < PLAIN) | self.cliffs() | taken | (self.river > 0) | (self.road > 0))

    def plant(self, where, first, looks, rng):
        where = where & (self.thing == 0)
        self.thing[where] = first + rng.integers(0, looks, where.sum())

    def sail(self, rng):
        """Boats on the waters, and rocks, most of them near the shore."""
        deep = tiles_with(self.level == DEEP, np.logical_and) & (self.river == 0)
        far = ndimage.distance_transform_edt(deep)
        luck = rng.random(deep.shape)
        self.plant(deep & (luck < 0.05 / (1 + far / 4)), REEF, 1, rng)
        self.plant(deep & (luck > 0.985), BOATS, 2, rng)

    def save(self, name):
        ways = self.river | self.road << 4
        fields = b"".join(field.astype(np.uint8).tobytes() for field in (self.ground, self.level, ways, self.thing))
        (WORLD / name).write_bytes(zlib.compress(struct.pack("<HH", self.size, self.size) + fields, 9))
