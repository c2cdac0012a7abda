"""Path data: made short, moved, wrapped."""
import re

from draw import number

SIZES = {"M": 2, "L": 2, "H": 1, "V": 1, "Q": 4, "T": 2, "C": 6, "A": 7, "Z": 0}


def tidy(d, see=None):
    """The same path in few letters: each step from the last point, tenths at most. `see` hears where it leads."""
    text, x, y, start, last = "", 0.0, 0.0, (0.0, 0.0), ""
    for order, rest in re.findall(r"([a-zA-Z])([^a-zA-Z]*)", d):
        kind, near = order.upper(), order.islower()
        values = [float(v) for v in re.findall(r"-?(?:\d+\.?\d*|\.\d+)", rest)]
        if kind == "Z":
            text, (x, y), last = text + "z", start, "z"
            continue
        for i in range(0, len(values), SIZES[kind]):
            part = values[i : i + SIZES[kind]]
            if kind == "A":
                arc, ends = part[:5], part[5:]
            else:
                arc, ends = [], part
            if not near:
                ends = [v - (y if kind == "V" or (kind != "H" and k % 2) else x) for k, v in enumerate(ends)]
            steps = [round(v, 1) for v in ends]
            letter = kind.lower() if text else "M"
            if kind == "M" and i:
                kind = letter = "l"
            numbers = [number(v) for v in arc + steps]
            body = "".join(n if k == 0 or n.startswith("-") else " " + n for k, n in enumerate(numbers))
            text += (letter if letter != last else "" if body.startswith("-") else " ") + body
            last = letter if letter != "M" else "m"
            if kind in "HV":
                x, y = (x + steps[0], y) if kind == "H" else (x, y + steps[0])
            else:
                x, y = x + steps[-2], y + steps[-1]
            if see:
                see(x, y - (arc[1] if arc else 0)), see(x, y + (arc[1] if arc else 0))
            if kind == "M":
                start, last = (x, y), "m" if letter == "m" else "M"
            kind = kind.upper()
    return text


def moved(d, x, y, size=1.0):
    """Path data of capital letters, sized and moved."""
    return re.sub(r"(-?[\d.]+) (-?[\d.]+)", lambda m: f"{x + float(m[1]) * size:.1f} {y + float(m[2]) * size:.1f}", d)


def hull(points):
    """The smallest convex outline around points."""
    points = sorted(set(points))

    def half(points):
        chain = []
        for x, y in points:
            while (
                len(chain) > 1
                and (
                    (chain[-1][0] - chain[-2][0]) * (y - chain[-2][1])
                    - (chain[-1][1] - chain[-2][1]) * (x - chain[-2][0])
                )
                <= 0
            ):
                chain.pop()
            chain.append((x, y))
        return chain[:-1]

    return half(points) + half(points[::-1])
