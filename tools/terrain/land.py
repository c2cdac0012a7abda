"""What the makers of the world map and of the battle field share: noise, rivers, roads, tiles, files.

A map is drawn on the corners of its tiles: each corner is meadow or one other ground, so that every
tile shows one of the 15 ways in which a ground can meet the meadow. src/tables/terrain.h tells which
picture has which number, and how the file is laid out.
"""
import heapq
import random
import struct
import zlib

MEADOW, WATER, SOIL, STEPPE, SNOW = range(5)
GROUND = {WATER: 5, SOIL: 20, STEPPE: 35, SNOW: 50}  # picture of a tile with its top corner alone in that ground
ROAD, BRIDGE, LEAFWOOD, PINEWOOD, ROCKS, PEAKS, GREENERY, DRYLAND = 99, 114, 116, 120, 124, 128, 132, 140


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
                heapq.heappush(heap, (max(high + 1e-6, level[v][u]), u, v))
    rain = dict.fromkeys(order, 1)
    for cell in reversed(order):
        if down[cell]:
            rain[down[cell]] += rain[cell]
    bend = {cell: (cell[0] * step + rng.uniform(-.4, .4) * step, cell[1] * step + rng.uniform(-.4, .4) * step) for cell in order}
    return [(*bend[cell], *bend[down[cell]], rain[cell]) for cell in order
            if down[cell] and rain[cell] >= springs and level[cell[1]][cell[0]] >= 0]


def road(start, goal, cost):
    """The cheapest way from tile to tile; cost(x, y) gives the price of a tile and whether it is water, crossed straight."""
    def far(x, y):
        return (abs(x - goal[0]) + abs(y - goal[1])) * .6
    heap, came, price = [(far(*start), 0, start, None)], {}, {(start, None): 0}
    while heap:
        _, paid, tile, way = heapq.heappop(heap)
        if tile == goal:
            path = [tile]
            while (tile, way) in came:
                tile, way = came[tile, way]
                path.append(tile)
            return path
        if paid > price[tile, way]:
            continue
        wet = cost(*tile)[1]
        for step in ((1, 0), (0, 1), (-1, 0), (0, -1)):
            if wet and step != way:
                continue
            x, y = tile[0] + step[0], tile[1] + step[1]
            more, _ = cost(x, y)
            total = paid + more
            if total < price.get(((x, y), step), 1e9):
                price[(x, y), step] = total
                came[(x, y), step] = tile, way
                heapq.heappush(heap, (total + far(x, y), total, (x, y), step))
    raise SystemExit(f"no way from {start} to {goal}")


class Land:
    """The corners and tiles of a map that is being made."""

    def __init__(self, size):
        self.size = size
        self.ground = [bytearray(size + 1) for _ in range(size + 1)]  # by corner
        self.over = [bytearray(size) for _ in range(size)]  # by tile: the picture that stands on the ground

    def stream(self, line, width, ground=WATER):
        """Lays a strip of ground along a line (x, y, x, y), width corners wide."""
        x, y, u, v = line
        steps = int(max(abs(u - x), abs(v - y)) * 2) + 1
        for n in range(steps + 1):
            cx, cy = x + (u - x) * n / steps, y + (v - y) * n / steps
            for j in range(round(cy - width / 2), round(cy + width / 2) + 1):
                for i in range(round(cx - width / 2), round(cx + width / 2) + 1):
                    if 0 <= i <= self.size and 0 <= j <= self.size:
                        self.ground[j][i] = ground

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

    def pave(self, ways):
        """Lays roads, each a list of tiles; where they cross water they become bridges."""
        joined = {}
        for way in ways:
            for (x, y), (u, v) in zip(way, way[1:]):
                joined[x, y] = joined.get((x, y), 0) | {(1, 0): 1, (0, 1): 2, (-1, 0): 4, (0, -1): 8}[u - x, v - y]
                joined[u, v] = joined.get((u, v), 0) | {(1, 0): 4, (0, 1): 8, (-1, 0): 1, (0, -1): 2}[u - x, v - y]
        for (x, y), sides in joined.items():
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

    def save(self, path):
        rows = self.pictures() + [bytes(row) for row in self.over]
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(zlib.compress(struct.pack("<HHB", self.size, self.size, 2) + b"".join(rows), 9))


def paint(path, size, colour, width, height):
    """Draws a map as the diamond that the player sees; colour(x, y) gives the red, green and blue of a tile."""
    shades = [[colour(x, y) for x in range(size)] for y in range(size)]
    lines = []
    for v in range(height):
        line = bytearray()
        b = ((v - (height - width / 2) / 2) * 2 / width) * size
        for u in range(width):
            a = (u / width - .5) * size
            x, y = int(b + a), int(b - a)
            line += bytes(shades[y][x]) if 0 <= x < size and 0 <= y < size and b >= abs(a) else shades[0][0]
        lines.append(b"\0" + line)
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 2, 0, 0, 0)) +
                   chunk(b"IDAT", zlib.compress(b"".join(lines))) + chunk(b"IEND", b""))
