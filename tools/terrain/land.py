"""What the makers of the world map and of the battle field share: noise, rivers, roads, tiles, files.

A map is drawn on the corners of its tiles: each corner is meadow or one other ground, so that every
tile shows one of the 15 ways in which a ground can meet the meadow. src/tables/terrain.h tells which
picture has which number, and how the file is laid out.
"""
import heapq
import random
import struct
import zlib
from pathlib import Path

WORLD = Path(__file__).parents[2] / "res/world"

MEADOW, WATER, SOIL, STEPPE, SNOW = range(5)
GROUND = {WATER: 5, SOIL: 20, STEPPE: 35, SNOW: 50}  # picture of a tile with its top corner alone in that ground
ROAD, BRIDGE, LEAFWOOD, PINEWOOD, ROCKS, PEAKS, GREENERY, DRYLAND = 99, 114, 116, 120, 124, 128, 132, 140
SIDES = {(1, 0): 1, (0, 1): 2, (-1, 0): 4, (0, -1): 8}  # of a tile, as its road picture counts them
COLOURS = {MEADOW: (122, 152, 74), SOIL: (74, 60, 54), STEPPE: (200, 174, 102), SNOW: (222, 229, 234),
           LEAFWOOD: (74, 112, 50), PINEWOOD: (52, 88, 66), ROCKS: (140, 126, 108), PEAKS: (226, 226, 230)}


def smooth(t):
    return t * t * (3 - 2 * t)


def noise(size, wave, octaves, seed):
    """Rows of size × size smooth random values around 0, with hills as wide as wave."""
    rng = random.Random(seed)
    rows = [[0.0] * size for _ in range(size)]
    height = 1.0
    for _ in range(octaves):
        grid = [[rng.uniform(-height, height) for _ in range(size // wave + 2)] for _ in range(size // wave + 2)]
        ramp = [(at // wave, smooth(at % wave / wave)) for at in range(size)]
        for y, (j, t) in enumerate(ramp):
            line = [a + (b - a) * t for a, b in zip(grid[j], grid[j + 1])]
            rows[y] = [v + line[i] + (line[i + 1] - line[i]) * s for v, (i, s) in zip(rows[y], ramp)]
        wave, height = max(wave // 2, 1), height / 2
    return rows


def rivers(height, step, springs, seed):
    """Lines of (x, y, flow) that run down to where height is below 0, from cells that gather enough rain."""
    rng = random.Random(seed)
    n = (len(height) - 1) // step
    level = [[height[y * step][x * step] for x in range(n)] for y in range(n)]
    down, order, heap = {}, [], []
    for y in range(n):
        for x in range(n):
            if level[y][x] < 0:
                down[x, y] = None
                heap.append((level[y][x], x, y))
    heapq.heapify(heap)
    while heap:  # from the sea upward, so that every cell knows its way down
        high, x, y = heapq.heappop(heap)
        order.append((x, y))
        for u, v in ((x + 1, y), (x - 1, y), (x, y + 1), (x, y - 1), (x + 1, y + 1), (x - 1, y - 1), (x + 1, y - 1), (x - 1, y + 1)):
            if 0 <= u < n and 0 <= v < n and (u, v) not in down:
                down[u, v] = x, y
                heapq.heappush(heap, (max(high + rng.random() * .01, level[v][u]), u, v))
    rain = dict.fromkeys(order, 1)
    for cell in reversed(order):
        if down[cell]:
            rain[down[cell]] += rain[cell]
    bend = {}
    for cell in order:  # half way to the next cell's place: the line bends softly
        u, v = bend.get(down[cell], (cell[0] * step, cell[1] * step))
        bend[cell] = [(at * step + rng.uniform(-.6, .6) * step + to) / 2 for at, to in zip(cell, (u, v))]
    return [(*bend[cell], *bend[down[cell]], rain[cell]) for cell in order
            if down[cell] and rain[cell] >= springs and level[cell[1]][cell[0]] >= 0]


class Land:
    """The corners and tiles of a map that is being made."""

    def __init__(self, size):
        self.size = size
        self.ground = [bytearray(size + 1) for _ in range(size + 1)]  # by corner
        self.over = [bytearray(size) for _ in range(size)]  # by tile: the picture that stands on the ground
        self.roads = {}  # tile: the sides that it is open to

    def stream(self, line, width):
        """Lets water run along a line (x, y, x, y), width corners wide."""
        x, y, u, v = line
        steps = int(max(abs(u - x), abs(v - y)) * 2) + 1
        for n in range(steps + 1):
            cx, cy = x + (u - x) * n / steps, y + (v - y) * n / steps
            for j in range(round(cy - width / 2), round(cy + width / 2) + 1):
                for i in range(round(cx - width / 2), round(cx + width / 2) + 1):
                    if 0 <= i <= self.size and 0 <= j <= self.size:
                        self.ground[j][i] = WATER

    def part(self):
        """Leaves a strip of meadow between any two other grounds: no picture shows three."""
        for kind in (WATER, SOIL):
            near = [bytearray(row) for row in self.ground]
            for y, row in enumerate(near):
                at = row.find(kind)
                while at >= 0:
                    for j in range(max(y - 1, 0), min(y + 2, self.size + 1)):
                        for i in range(max(at - 1, 0), min(at + 2, self.size + 1)):
                            if self.ground[j][i] > kind:
                                self.ground[j][i] = MEADOW
                    at = row.find(kind, at + 1)

    def wet(self, x, y):
        return WATER in (self.ground[y][x], self.ground[y][x + 1], self.ground[y + 1][x], self.ground[y + 1][x + 1])

    def road(self, start, goal, rough):
        """Leads a road from tile to tile, around woods and mountains, straight over water, on old roads where it can."""
        tolls = {}

        def toll(x, y):
            if (x, y) not in tolls:
                over, wet = self.over[y][x], self.wet(x, y)
                price = 12 if wet else 6 if ROCKS <= over < GREENERY else 2 if LEAFWOOD <= over < ROCKS else 1
                tolls[x, y] = (price + rough[y][x] * .6) * (.3 if (x, y) in self.roads else 1), wet
            return tolls[x, y]

        heap, came, price, done = [(0, 0, start, None)], {}, {}, set()
        while heap[0][2] != goal:
            _, paid, tile, way = heapq.heappop(heap)
            wet = toll(*tile)[1]
            if (tile, wet and way) in done:
                continue
            done.add((tile, wet and way))
            for step in (way,) if wet else SIDES:
                x, y = tile[0] + step[0], tile[1] + step[1]
                if not (0 <= x < self.size and 0 <= y < self.size):
                    continue
                fee, wet_there = toll(x, y)
                total = paid + fee
                if ((x, y), wet_there and step) not in done and total < price.get(((x, y), step), 1e9):
                    price[(x, y), step] = total
                    came[(x, y), step] = tile, way
                    heapq.heappush(heap, (total + abs(x - goal[0]) + abs(y - goal[1]), total, (x, y), step))
        _, _, tile, way = heap[0]
        while way:
            self.roads[tile] = self.roads.get(tile, 0) | SIDES[-way[0], -way[1]]
            tile, way, ahead = *came[tile, way], way
            self.roads[tile] = self.roads.get(tile, 0) | SIDES[ahead]

    def pave(self):
        """Puts the roads on their tiles; over water they are bridges."""
        for (x, y), sides in self.roads.items():
            self.over[y][x] = BRIDGE + (sides & 10 > 0) if self.wet(x, y) else ROAD - 1 + sides

    def pictures(self):
        """The picture numbers of the ground, row by row."""
        rows = []
        for y in range(self.size):
            row = bytearray(self.size)
            above, below = self.ground[y], self.ground[y + 1]
            for x in range(self.size):
                corners = above[x], above[x + 1], below[x + 1], below[x]
                kind = max(corners)
                row[x] = GROUND[kind] - 1 + sum(1 << n for n in range(4) if corners[n]) if kind else \
                    1 + b"\0\1\0\2\0\0\3\0\1\0\0\2\0\0\1\3"[(x * 5 + y * 3 + (y >> 2)) % 16]
            rows.append(bytes(row))
        return rows

    def save(self, name):
        rows = self.pictures() + [bytes(row) for row in self.over]
        (WORLD / name).write_bytes(zlib.compress(struct.pack("<HHB", self.size, self.size, 2) + b"".join(rows), 9))

    def colour(self, x, y, height):
        over, ground = self.over[y][x], max(self.ground[y][x], self.ground[y + 1][x + 1])
        if ROAD <= over < LEAFWOOD:
            return 222, 196, 146
        if ground == WATER:
            deep = min(max(-height[y][x] * 5, 1 - min(x, y, self.size - 1 - x, self.size - 1 - y) / 30, 0), 1) ** .5
            return [int(a + (b - a) * deep) for a, b in zip((92, 152, 168), (38, 84, 118))]
        tone = COLOURS[over & ~3 if LEAFWOOD <= over < GREENERY else ground]
        light = 1 + 2.5 * (height[y][x] - height[max(y - 1, 0)][max(x - 1, 0)])
        if LEAFWOOD <= over < GREENERY:
            light += (over % 4 - 1.5) * .07
        return [max(0, min(int(part * light), 255)) for part in tone]

    def paint(self, path, height, across, down, around=None):
        """Draws the land as the diamond that the player sees, lit from the north; `around` is a colour."""
        shades = [[bytes(self.colour(x, y, height)) for x in range(self.size)] for y in range(self.size)]
        around = bytes(around or shades[0][0])
        lines = []
        for v in range(down):
            low = (v - (down - across / 2) / 2) * 2 / across * self.size
            line = [b"\0"]
            for u in range(across):
                side = (u / across - .5) * self.size
                inside = abs(side) <= low < self.size - .001 - abs(side)
                line.append(shades[int(low - side)][int(low + side)] if inside else around)
            lines.append(b"".join(line))

        def chunk(kind, data):
            return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
        Path(path).write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", across, down, 8, 2, 0, 0, 0)) +
                               chunk(b"IDAT", zlib.compress(b"".join(lines))) + chunk(b"IEND", b""))
