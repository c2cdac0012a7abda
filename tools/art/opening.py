#!/usr/bin/env python3
"""Draws what the opening has of its own: res/opening."""
from draw import RES


def glow():
    """White light that takes on the colour of a fire or of the sun."""
    stops = "".join(f'<stop offset="{at}" stop-color="#fff" stop-opacity="{opacity}"/>'
                    for at, opacity in ((0, .75), (.25, .45), (.6, .12), (1, 0)))
    file = RES / "opening/glow.svg"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text('<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256">'
                    f'<radialGradient id="a">{stops}</radialGradient>'
                    '<rect width="256" height="256" fill="url(#a)"/></svg>\n')


if __name__ == "__main__":
    glow()
