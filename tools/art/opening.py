#!/usr/bin/env python3
"""Draws what the opening and the tutorial have of their own: the light of res/opening, the dragon's daughter."""
import heroes
from draw import Picture, save

LOOK = dict(hair="red", cut="long", tone="crimson", trim="gold", woman=True, eyes="#c07a10", gear="circlet")


def glow():
    """White light that takes on the colour of a fire or of the sun."""
    stops = "".join(f'<stop offset="{at}" stop-color="#fff" stop-opacity="{opacity}"/>'
                    for at, opacity in ((0, .75), (.25, .45), (.6, .12), (1, 0)))
    save("opening/glow", '<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"><radialGradient id="a">'
         f'{stops}</radialGradient><rect width="256" height="256" fill="url(#a)"/></svg>\n')


def dragon_maiden():
    """Her wings beat behind her: the left one, which the game mirrors."""
    arms = ((20, 142), (42, 152)), ((112, 138), (110, 112), heroes.light)
    p = heroes.figure(LOOK, heroes.Stance(*arms, heroes.gown, broad=30, waist=20), shadow=False)
    for side in 1, -1:
        x = lambda d: 64 + side * d
        p.form(f"M{x(14)} 30Q{x(22)} 18 {x(18)} -4 {x(38)} 8 {x(28)} 36Z", "bronze", 1.7, 1.6)
    p.save("longnv/body")

    p = Picture(220, 260, box=110, outline=2.6, shadow=False)
    p.form("M106 104Q92 44 40 6 44 22 34 30 20 26 6 34 18 44 14 58 4 66 4 82 18 80 24 90 20 104 28 118 44 100 60 108 "
           "84 104 106 122Z", "crimson", 2, 2.4)
    p.line("M104 106Q80 60 34 30M104 108Q66 76 14 58M104 112Q66 92 24 90", "#76201a", 3)
    p.form("M110 112Q94 44 40 6 70 18 90 50 106 76 110 100Z", "bronze", 1.7, 1.6)
    p.save("longnv/wing")


if __name__ == "__main__":
    glow(), dragon_maiden()
