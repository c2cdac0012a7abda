#!/usr/bin/env python3
"""Writes the pictures of events and benefits: their icons, and the banners at the head of their panels."""
from scenes import framed, landscape
from screens import draw

ICONS = {
    "raiders": "banner", "clover": "clover", "market": "market", "harvest": "basket", "hunt": "wolf",
    "muster": "barracks", "rise": "trophy", "lords": "crown", "alliances": "hand_shake", "relay": "coins",
    "treasure": "treasure", "field": "swords", "race": "upward", "growth": "castle:crimson", "flowers": "rose",
    "boss": "dragon", "snow": "snowflake",
}

BANNERS = {  # name: mood, motifs with their place and size
    "raiders": ("war", [("banner", .1, .8, .62), ("bandit", .24, .8, .6)]),
    "clover": ("day", [("fountain", .12, .8, .66), ("clover", .27, .78, .4)]),
    "market": ("dawn", [("market", .12, .8, .66), ("cart", .28, .8, .5)]),
    "harvest": ("day", [("wheat", .1, .8, .62), ("basket", .23, .8, .5)]),
    "hunt": ("dusk", [("wolf", .12, .8, .66), ("swords", .27, .78, .46)]),
    "muster": ("day", [("barracks", .12, .8, .66), ("drum", .26, .8, .44)]),
    "rise": ("dawn", [("trophy", .12, .8, .66), ("horn", .26, .78, .42)]),
    "lords": ("dusk", [("crown", .12, .76, .56), ("swords", .27, .78, .5)]),
    "alliances": ("day", [("banner:blue", .1, .8, .64), ("banner", .22, .8, .64)]),
    "relay": ("dawn", [("pile", .12, .8, .62), ("coins", .27, .8, .44)]),
    "field": ("war", [("banner:blue", .1, .8, .64), ("swords", .22, .78, .5), ("banner", .34, .8, .64)]),
    "treasure": ("night", [("treasure", .13, .8, .66), ("key", .28, .78, .42)]),
    "race": ("dawn", [("upward", .1, .76, .56), ("trophy", .24, .8, .62)]),
    "growth": ("day", [("castle:crimson", .14, .8, .74), ("chest", .3, .8, .44)]),
    "flowers": ("day", [("rose:purple", .08, .8, .5), ("rose", .16, .8, .62), ("rose:gold", .24, .8, .5)]),
    "boss": ("war", [("dragon", .13, .8, .74), ("swords", .28, .78, .46)]),
    "snow": ("night", [("snowflake", .11, .78, .56), ("box_gift", .26, .8, .5)]),
    "sevendays": ("day", [("calendar", .12, .8, .62), ("box_gift", .27, .8, .5)]),
    "hd12": ("day", [("box_gift", .12, .8, .62), ("calendar", .27, .8, .5)]),
    "hd13": ("dawn", [("pile", .12, .8, .62), ("upward", .27, .76, .42)]),
    "hd14": ("day", [("castle:crimson", .14, .8, .74)]),
    "dailysign_bg": ("day", [("calendar", .12, .8, .64)]),
    "monthlycard": ("dusk", [("medal", .12, .78, .62), ("chest:purple,gold,red", .27, .8, .5)]),
    "citywar": ("dusk", [("castle:crimson", .13, .8, .74), ("banner", .27, .8, .56)]),
    "Anubis": ("war", [("black_knight", .13, .8, .74)]),
}


def main():
    for name, motif in ICONS.items():
        draw(f"ui/limit_{name}", motif, 80)
    for name, (mood, things) in BANNERS.items():
        framed(landscape(640, 148, mood, things)).save(f"activity/{name}")


if __name__ == "__main__":
    main()
