#!/usr/bin/env python3
"""Shows drawings side by side: sheet.py OUT.png FILE.svg ... (needs rsvg-convert)."""
import argparse
import re
import subprocess
from pathlib import Path


def part(file, index, x, y, size):
    text = file.read_text()
    head = re.search(r"<svg[^>]*>", text)[0]
    width, height = (float(re.search(rf' {side}="([\d.]+)"', head)[1]) for side in ("width", "height"))
    view = re.search(r'viewBox="([^"]+)"', head)
    look = re.search(r' fill="[^>]*', head)
    scale = min(1, size / max(width, height)) if size else 1
    text = re.sub(r'(id="|url\(#|href="#)(\w+)', rf"\1n{index}_\2", text[text.index(head) + len(head):])
    w, h = width * scale, height * scale
    return (f'<svg x="{x + (size - w) / 2}" y="{y + (size - h) / 2}" width="{w}" height="{h}" '
            f'viewBox="{view[1] if view else f"0 0 {width} {height}"}"{look[0] if look else ""}>{text}')


def main():
    options = argparse.ArgumentParser(description=__doc__)
    options.add_argument("out")
    options.add_argument("files", nargs="+", type=Path)
    options.add_argument("--size", type=int, default=64)
    options.add_argument("--wide", type=int, default=12)
    options.add_argument("--zoom", type=float, default=1)
    options.add_argument("--ground", default="#e2cb9c")
    to = options.parse_args()
    step = to.size + 8
    rows = -(-len(to.files) // to.wide)
    parts = [part(file, i, 4 + i % to.wide * step, 4 + i // to.wide * step, to.size) for i, file in enumerate(to.files)]
    sheet = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{to.wide * step}" height="{rows * step}">'
             f'<rect width="100%" height="100%" fill="{to.ground}"/>{"".join(parts)}</svg>')
    subprocess.run(["rsvg-convert", "--unlimited", "-z", str(to.zoom), "-o", to.out], input=sheet.encode(), check=True)


if __name__ == "__main__":
    main()
