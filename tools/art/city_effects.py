#!/usr/bin/env python3
"""Writes what plays over the city: birds, clouds, water, fire, the troop flag, and the effects of jobs and gifts."""
import math
import random

from city_build import Layout, place
from city_solids import Model, tones
from city_town import rack
from draw import RES, disc, number, star


def write(name, lines):
    file = RES / f"{name}.xml"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text("\n".join(["<Node>", *("  " + line for line in lines), "</Node>"]) + "\n")


def picture(name, width, height, content):
    """Flat forms around the middle."""
    file = RES / f"{name}.svg"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"'
        f' viewBox="{number(-width / 2)} {number(-height / 2)} {width} {height}" fill="none" stroke="#3a2414"'
        f' stroke-width="2" stroke-linecap="round" stroke-linejoin="round">{content}</svg>\n'
    )


def track(node, **courses):
    return f'<Track node="{node}" ' + " ".join(f'{key}="{value}"' for key, value in courses.items()) + "/>"


def eagle():
    """Seen from above, on its way to the lower right."""
    for i in range(6):
        up = math.sin(i * math.tau / 6)
        a, b = -38 - 10 * up, -62 - 26 * up
        wing = (
            lambda s: (
                "<path"
                f' d="M{6 * s} -4Q{30 * s} {a + 12:.0f} {66 * s} {b + 40:.0f}L{58 * s} {b + 50:.0f}L{60 * s} '
                f'{b + 58:.0f}L{46 * s} {b + 58:.0f}L{44 * s} {b + 66:.0f}L{28 * s} {-2 + up * 4:.0f}L{6 * s} 12Z"'
                f' fill="#8a5e38"/><path d="M{10 * s} -3Q{30 * s} {a + 15:.0f} {58 * s} {b + 44:.0f}" stroke="#c08a54"'
                ' stroke-width="3.4"/>'
            )
        )
        picture(
            f"city/moving/eagle_{i}",
            150,
            130,
            (
                f'<g transform="rotate(34)">{wing(-1)}{wing(1)}<path d="M-5 14L-12 34 0 29 12 34 5 14Z"'
                ' fill="#fff6e0"/><path d="M-8-10Q-10 16 0 20 10 16 8-10 6-20 0-20-6-20-8-10Z" fill="#6a4426"/><path'
                ' d="M-6-16Q-7-30 0-32 7-30 6-16Q0-11-6-16Z" fill="#fff6e0"/><path d="M-3-29Q0-40 3-29Z"'
                ' fill="#e9b949"/></g>'
            ),
        )
    write(
        "city/eagle",
        [
            '<Image name="body" picture="city/moving/eagle_0.png" size="150 130"/>',
            '<Image name="shadow" picture="city/moving/eagle_shadow.png" size="90 40" x="60" y="-260" z="-1"/>',
            '<Clip name="fly1" frames="120"><Track node="body" picture="'
            + " ".join(f"{i * 6}:city/moving/eagle_{i if i < 6 else 1}.png" for i in range(7))
            + '"/></Clip>',
        ],
    )
    picture(
        "city/moving/eagle_shadow",
        90,
        40,
        (
            '<path d="M-44-4Q-20-12 0-6 20-12 44-4 20 4 6 5L0 16-6 5Q-24 4-44-4Z" fill="#3a2414" fill-opacity=".22"'
            ' stroke="none"/>'
        ),
    )


def clouds():
    """They hide where the sky ends. The map stretches them by a fifth."""
    pick = random.Random(5)
    for i in range(3):
        bumps, x = "", -190
        while x < 190:
            w = pick.uniform(60, 110)
            if x + w > 130:  # the last one ends where the cloud does
                w = 190 - x
            bumps += f"q{w * .1:.0f} {-w * .55:.0f} {w * .5:.0f} {-w * .55:.0f}t{w * .5:.0f} {w * .55:.0f}"
            x += w
        picture(
            f"city/moving/cloud_{i}",
            460,
            150,
            (
                f'<path d="M-200 34{bumps}q30 30-30 32H-180Q-216 60-200 34Z" fill="#fff" stroke="none"/><path d="M-204'
                f' 46Q-120 36-60 50T80 46 {x + 6:.0f} 44Q{x + 10:.0f} 66 {x - 40:.0f} 66H-180Q-208 64-204 46Z"'
                ' fill="#cfe3f2" stroke="none"/>'
            ),
        )
    picture(
        "city/moving/cloud_far",
        380,
        150,
        (
            '<g stroke="none" transform="translate(-8 36)"><path d="M-150 30Q-176-4-122-16-112-62-56-52-30-100 26-74 74-96'
            ' 100-46 150-50 150-12 190 0 168 30Z" fill="#fff"/><path d="M-150 30Q-160 8-112 10-50 24-6 6 60 16 104 8 160 0'
            ' 172 14 178 24 168 30Z" fill="#cfe2f2"/></g>'
        ),
    )
    lines = ['<Panel size="3840 210" x="1920" y="102" color="#5aa9e0"/>']
    tracks = ""
    for i in range(22):
        x, y = i * 178 + pick.uniform(-30, 30), pick.uniform(-70, 20) + (i % 2) * 90
        lines.append(
            f'<Image name="cloud{i}" picture="city/moving/cloud_{i % 3}.png"'
            f' {place(round(x), round(y))} scale="{pick.uniform(.8, 1.25):.2f}"/>'
        )
        tracks += f'<Track node="cloud{i}" move="0:0,0 900:{pick.uniform(20, 50):.0f},0 1800:0,0" ease="sine"/>'
    for name in ("Particle_1", "Particle_2"):
        lines += [f'<Node name="{name}{end}"/>' for end in ("", "_0", "_1", "_2", "_3")]
    write("city/cloud", [*lines, f'<Clip name="0">{tracks}</Clip>'])


GLINTS = [
    (520, 620),
    (980, 480),
    (1380, 780),
    (1180, 240),
    (260, 820),
    (1650, 330),
    (2260, 380),
    (3900, 560),
    (4300, 860),
    (3720, 260),
    (4420, 320),
    (620, 260),
    (3960, 2260),
    (3560, 1775),
    (3010, 1500),
    (2560, 1260),
    (3460, 2720),
    (3780, 2470),
]


def water():
    """The sea in front of the map's lower edge, and what glitters on the water."""
    lines = [
        f'<Image picture="city/bgmap/front_{k + 1}.jpg" size="{w + 2} 202" x="{k * 1024 + w / 2:g}" y="-100"/>'
        for k, w in enumerate((1024, 1024, 1024, 1024, 512))
    ]
    picture(
        "city/moving/glint", 70, 22, '<path d="M-30-3Q-16-8 0-3T30-3M-14 5Q0 1 16 5" stroke="#fff" stroke-width="3.4"/>'
    )
    tracks = ""
    for i, (x, y) in enumerate(GLINTS):
        lines.append(f'<Image name="glint{i}" picture="city/moving/glint.png" {place(x, y)} opacity="0"/>')
        a = i * 37 % 180
        tracks += f'<Track node="glint{i}" opacity="{a}:0 {a + 40}:220 {a + 90}:0" move="{a}:0,0 {a + 90}:14,0"/>'
    for i in range(4):
        picture(
            f"city/moving/fall_{i}",
            120,
            190,
            '<path d="M-46-90Q-30-96-20-90 0-97 20-90 34-96 46-90L56 84Q30 96 0 90-30 96-56 84Z" fill="#8fdcec"'
            ' stroke="none"/>'
            + "".join(
                f'<path d="M{x} {-84 + (i * 12 + k * 31) % 48}q{x * .06:.0f} 40 {x * .1:.0f} {50 + k % 3 * 14}"'
                f' stroke="#fff" stroke-width="{5 - k % 2 * 2}" stroke-opacity=".85"/><path'
                f' d="M{x * 1.08:.0f} {6 + (i * 12 + k * 23) % 48}q{x * .04:.0f} 20 {x * .08:.0f} 34" stroke="#fff"'
                ' stroke-width="4" stroke-opacity=".7"/>'
                for k, x in enumerate(range(-40, 41, 16))
            )
            + f'<path d="M-66 86q8-{12 + i % 2 * 4} 22-8 8-14 24-4 10-{10 + i % 3 * 3} 24-2 12-10 24 2 18-8 36 14-30'
            ' 16-66 12-44 4-64-14Z" fill="#fff" fill-opacity=".9" stroke="none"/>',
        )
    lines.append('<Image name="fall" picture="city/moving/fall_0.png" x="3412" y="3070" size="120 210"/>')
    tracks += (
        '<Track node="fall" picture="' + " ".join(f"{i * 9}:city/moving/fall_{i % 4}.png" for i in range(30)) + '"/>'
    )
    lines.append(f'<Clip name="0" frames="270">{tracks}</Clip>')
    write("city/waterfall1", lines)
    write("soldier/water", lines)


def flame(i):
    """A frame of a burning fire, its foot at 0, 0."""
    w = [math.sin(i * math.tau / 6 + k) * 5 for k in range(4)]
    return (
        f'<path d="M-24 0Q-36 -26 -20 -42Q-18 -30 -10 -30Q{-14 + w[0]:.0f} -60 {6 + w[1]:.0f} -84Q6 -62 18 -52'
        f'Q26 -58 {26 + w[2]:.0f} -66Q42 -30 26 0Q0 10 -24 0Z" fill="#e8642c" stroke-width="2.4"/>'
        f'<path d="M-14 0Q-20 -16 -10 -24Q-6 -18 -2 -20Q{-2 + w[1]:.0f} -36 {8 + w[3]:.0f} -46Q8 -32 16 -28'
        'Q24 -14 14 0Q0 6 -14 0Z" fill="#ffd24a" stroke="none"/>'
    )


def fires():
    for i in range(6):
        picture(f"city/moving/fire_{i}", 100, 120, f'<g transform="translate(0 48)">{flame(i)}</g>')

    def burning(name, spots, smoke=True):
        layout = Layout()
        for i, (x, y, scale) in enumerate(spots):
            layout.add(
                f'<Image name="fire{i}" picture="city/moving/fire_0.png" size="100 120" {place(x, y)} scale="{scale}"/>'
            )
            layout.track(
                f"fire{i}",
                'picture="' + " ".join(f"{k * 6}:city/moving/fire_{(k + i * 2) % 6}.png" for k in range(10)) + '"',
                "0",
            )
            if smoke:
                layout.smoke(x, y + 50 * scale, 1.4, "0")
        layout.tracks = {"0": layout.tracks["0"]}
        layout.write(name)

    burning("city/castle_burn/castle_burn", [(-50, -20, 0.7), (0, 10, 0.9), (44, -16, 0.65)])
    burning(
        "soldier/fall",
        [
            (-560, 1420, 1.5),
            (-330, 1240, 1.2),
            (-700, 1200, 1.1),
            (-250, 620, 1.2),
            (100, 830, 1.3),
            (330, 640, 1.2),
            (650, 960, 1.3),
            (430, 1680, 1.3),
            # the wall's gate and what is beside it
            (1493, 885, 1),
            (1678, 1005, 1.2),
            (1822, 1030, 0.9),
            (1922, 1062, 1),
        ],
    )


def troop_flag():
    m = Model()
    m.block(-22, -22, 22, 22, 0, 16, "slab")
    m.pole(0, 0, 16, 128, "wood", 6)
    m.knob(0, 0, 144, 6)
    rack(m, -70, 30)
    m.emblem("swords", *m.at(22, 22, 24), 40)
    x, y, w, h = m.save("city/building/flag")
    sx, sy = m.at(0, 0, 136)
    layout = Layout()
    layout.add(f'<Image picture="city/building/flag.png" {place(x, y, w, h)}/>')
    layout.moving(("flag_crimson", sx + 3, sy, 1.9))
    layout.add('<Panel name="panel" size="150 190" y="60"/>')
    layout.write("city/building_flag")


WALKS = [  # pictures by direction and step, steps, size, speed, the way there (and back)
    (
        "soldier/carriage/{}_{}.png",
        6,
        (150, 120),
        46,
        [(2840, 1975), (2450, 2095), (2140, 1930), (1800, 1850), (1500, 1820)],
    ),
    (
        "city/walkers/patrol1_walk{}_{}.png",
        8,
        (72, 72),
        34,
        [(1480, 2060), (1530, 2220), (1700, 2350), (1590, 2560), (1500, 2760)],
    ),
    ("city/walkers/patrol1_walk{}_{}.png", 8, (72, 72), 30, [(3290, 1730), (3000, 1560), (2700, 1400), (2430, 1310)]),
]


def trees():
    """A few that stand alone sway in the wind; a cart and watchmen go their rounds."""
    lines, tracks, length = [], "", 0.0
    for i, tone in enumerate(("leaf", "moss")):
        m = Model()
        m.tree(0, 0, 76, tone)
        m.save(f"city/moving/tree_{i}")
    for i, (x, y) in enumerate(((1560, 2420), (2240, 1830), (1130, 2130), (2330, 2790), (330, 1840), (1660, 1560))):
        lines.append(f'<Image name="tree{i}" picture="city/moving/tree_{i % 2}.png" anchor="0.5 0.04" {place(x, y)}/>')
        tracks += (
            f'<Track node="tree{i}" rotation="'
            + " ".join(f"{k * 120}:{-1 if k % 2 else 1.4}" for k in range(30))
            + '" ease="sine"/>'
        )
    for i, (frames, steps, size, speed, points) in enumerate(WALKS):
        way, pictures, sides, time = "", "", "", 0.0
        loop = points + points[-2::-1]
        for (x, y), (nx, ny) in zip(loop, loop[1:]):
            turn = round((math.degrees(math.atan2(ny - y, nx - x)) + 90) / 45) % 8
            clip, side = (turn, 1) if turn < 5 else (8 - turn, -1)
            end = time + math.dist((x, y), (nx, ny)) / speed * 60
            way += f"{time:.0f}:{x - loop[0][0]},{y - loop[0][1]} "
            sides += f"{time:.0f}:{side},1 "
            pictures += (
                " ".join(
                    f"{time + k * 8:.0f}:{frames.format(clip, k % steps)}" for k in range(int((end - time) / 8) + 1)
                )
                + " "
            )
            time = end
        x, y = loop[0]
        lines.append(f'<Image name="walker{i}" picture="{frames.format(1, 0)}" {place(x, y - 200, *size)}/>')
        tracks += (
            f'<Track node="walker{i}" move="{way}{time:.0f}:0,0" picture="{pictures.strip()}"/><Track node="walker{i}"'
            f' scale="{sides.strip()}" ease="jump"/>'
        )
        length = max(length, time)
    write("city/tree", [*lines, f'<Clip name="0" frames="{length:.0f}">{tracks}</Clip>'])


def jobs():
    """The effects of building, boosts, free finishes and sleep."""
    ray = "".join(
        f'<path d="M0 0L{math.cos(a) * 120:.0f} {math.sin(a) * 120:.0f}'
        f'L{math.cos(a + .2) * 120:.0f} {math.sin(a + .2) * 120:.0f}Z"'
        ' fill="#ffe99a" fill-opacity=".5" stroke="none"/>'
        for a in (k * math.tau / 12 for k in range(12))
    )
    picture("city/moving/rays", 250, 250, ray)
    picture(
        "city/moving/star",
        40,
        40,
        f'<path d="{star(0, 0, 17)}" fill="#ffd84a"/><path d="M-6-6L-2-12" stroke="#fff" stroke-width="3"/>',
    )
    picture(
        "city/moving/heart",
        40,
        36,
        (
            '<path d="M0 14Q-18 0-15-8-9-17 0-7 9-17 15-8 18 0 0 14Z" fill="#e8503c"/><path d="M-10-5Q-8-10-4-8"'
            ' stroke="#ffc0b0" stroke-width="3"/>'
        ),
    )
    picture(
        "city/moving/up",
        44,
        52,
        (
            '<path d="M0-22L19 0H9V20H-9V0H-19Z" fill="#8cd24a"/><path d="M-12-2L0-16" stroke="#e4ffb8"'
            ' stroke-width="3.4"/>'
        ),
    )
    picture(
        "city/moving/ring",
        240,
        130,
        (
            '<ellipse rx="112" ry="58" stroke="#ffe07a" stroke-width="9"/><ellipse rx="112" ry="58" stroke="#fffbe0"'
            ' stroke-width="3"/>'
        ),
    )
    picture(
        "city/moving/z",
        26,
        30,
        (
            '<path d="M-8-9H8L-8 9H8" stroke="#3a2414" stroke-width="9"/><path d="M-8-9H8L-8 9H8" stroke="#fff4dc"'
            ' stroke-width="4.6"/>'
        ),
    )
    picture(
        "city/moving/dust",
        70,
        40,
        '<path d="M-28 10Q-34-4-20-8-14-20 0-14 14-20 20-6 34-4 26 10 0 16-28 10Z" fill="#f2dfb4" stroke="#b99a62"/>',
    )
    picture(
        "city/moving/mallet",
        70,
        70,
        (
            '<path d="M-4-8L6 30" stroke-width="10"/><path d="M-4-8L6 30" stroke="#bd8a50" stroke-width="6"/><path'
            ' d="M-26-20L14-32 20-12-20 0Z" fill="#9fb0c2"/><path d="M-22-18L12-28" stroke="#eef4fa" stroke-width="3"/>'
        ),
    )

    stars = [(math.cos(k * math.tau / 8) * 86, math.sin(k * math.tau / 8) * 56 + 40) for k in range(8)]
    write(
        "city/Upgrade_effects",
        [
            '<Image name="rays" picture="city/moving/rays.png" y="40" opacity="0"/>',
            '<Image name="ring" picture="city/moving/ring.png" opacity="0"/>',
            '<Image name="up" picture="city/moving/up.png" opacity="0" scale="1.4"/>',
            *(f'<Image name="star{i}" picture="city/moving/star.png" y="40" opacity="0"/>' for i in range(8)),
            '<Clip name="0" frames="60">'
            + track("rays", opacity="0:0 10:255 40:200 60:0", rotation="0:0 60:40", scale="0:.4,.4 20:1,1")
            + track("ring", opacity="0:255 40:0", scale="0:.2,.2 40:1.3,1.3", ease="out")
            + track("up", opacity="0:0 8:255 44:255 60:0", move="0:0,0 60:0,120", ease="out")
            + "".join(
                track(
                    f"star{i}",
                    opacity="0:255 36:255 60:0",
                    move=f"0:0,0 60:{x:.0f},{y:.0f}",
                    rotation="0:0 60:180",
                    ease="out",
                )
                for i, (x, y) in enumerate(stars)
            )
            + "</Clip>",
        ],
    )
    write(
        "city/speedup",
        [
            *(
                f'<Image name="up{i}" picture="city/moving/up.png" {place((-40, 0, 40)[i], 10)} scale=".7"'
                ' opacity="0"/>'
                for i in range(3)
            ),
            '<Clip name="0" frames="60">'
            + "".join(
                track(
                    f"up{i}",
                    opacity=f"{i * 10}:0 {i * 10 + 10}:255 {i * 10 + 26}:255 {i * 10 + 40}:0",
                    move=f"{i * 10}:0,0 {i * 10 + 40}:0,70",
                )
                for i in range(3)
            )
            + "</Clip>",
        ],
    )
    write(
        "city/mianfei",
        [
            '<Image name="rays" picture="city/moving/rays.png" scale=".5"/>',
            '<Image name="star" picture="city/moving/star.png"/>',
            '<Clip name="0" frames="60">'
            + track("rays", rotation="0:0 60:30", opacity="0:140 30:255 60:140")
            + track("star", scale="0:1,1 30:1.3,1.3 60:1,1")
            + "</Clip>",
        ],
    )
    write(
        "city/sleeping",
        [
            *(
                f'<Image name="z{i}" picture="city/moving/z.png" opacity="0" scale="{.6 + i * .2:.1f}"/>'
                for i in range(3)
            ),
            '<Clip name="0" frames="120">'
            + "".join(
                track(
                    f"z{i}",
                    opacity=f"{i * 25}:0 {i * 25 + 15}:255 {i * 25 + 45}:255 {i * 25 + 65}:0",
                    move=f"{i * 25}:0,0 {i * 25 + 65}:{16 + i * 6},34",
                )
                for i in range(3)
            )
            + "</Clip>",
        ],
    )
    write(
        "city/upgrade",
        [
            '<Image name="dust" picture="city/moving/dust.png" y="8"/>',
            '<Image name="mallet" picture="city/moving/mallet.png" anchor=".6 .1" x="14" y="14"/>',
            '<Clip name="0" frames="40">'
            + track("mallet", rotation="0:24 12:-30 16:-34 22:24 40:24")
            + track("dust", opacity="0:255 20:0 21:0 24:255", scale="0:.7,.7 20:1.3,1.2 24:.6,.6")
            + "</Clip>",
        ],
    )
    write(
        "city/Ren_Wu_Wan_Cheng",
        [
            '<Image name="rays" picture="city/moving/rays.png" scale="1.2" opacity="0"/>',
            *(f'<Image name="star{i}" picture="city/moving/star.png" opacity="0"/>' for i in range(8)),
            '<Clip name="0" frames="60">'
            + track("rays", opacity="0:0 10:230 60:0", rotation="0:0 60:50")
            + "".join(
                track(
                    f"star{i}",
                    opacity="0:255 40:255 60:0",
                    move=f"0:0,0 60:{x * 2.4:.0f},{(y - 40) * .9:.0f}",
                    rotation="0:0 60:240",
                    ease="out",
                )
                for i, (x, y) in enumerate(stars)
            )
            + "</Clip>",
        ],
    )


def gifts():
    """The sleigh that brings presents, the light of a clear day, a castle that moves house, a stone's trail."""
    m = Model()
    m.see(-130, -90), m.see(150, 60)
    for d, tone in (
        ("M-110-20Q-120-60-84-58-70-20 0-20L20-46 34-42 24 8Q-60 20-96 6Z", "crimson"),
        ("M-96 6Q-60 20 24 8L22 0Q-60 12-100-4Z", "gold"),
    ):
        m.form(d, tone)
    m.cord("M-104 28H20Q48 28 48 8M-80 10V28M0 10V28", "gold", 4)
    for x, y, tone in ((-66, -40, "green"), (-36, -38, "blue"), (-52, -58, "gold")):
        m.form(f"M{x - 14} {y - 10}h28v26h-28Z", tone), m.line(f"M{x} {y - 10}v26M{x - 14} {y + 2}h28", "#fff4dc", 4)
    m.cord("M34-20Q70-30 96-10", "leather", 3)
    m.form("M84-6Q90-26 112-20 124-40 136-34L132-20 142-14 138-4 126-6Q122 10 112 12H94Q82 10 84-6Z", "hide")
    m.line("M128-36L124-54M124-48L114-54M132-36L140-52M137-46L146-48", tones("wood")[2], 4)
    m.cord("M92 10L86 34M108 12L116 32", "hide", 4)
    m.form(disc(142, -16, 4), "red", "plain")
    x, y, w, h = m.save("city/moving/sleigh")
    write(
        "city/madeercar",
        [
            f'<Image name="sleigh" picture="city/moving/sleigh.png" {place(x, y, w, h)}/>',
            *(
                f'<Image name="star{i}" picture="city/moving/star.png" x="{-120 - i * 30}" scale=".7"/>'
                for i in range(4)
            ),
            '<Clip name="0" frames="60">'
            + track("sleigh", move="0:0,0 30:0,10 60:0,0", rotation="0:-2 30:2 60:-2", ease="sine")
            + "".join(
                track(f"star{i}", opacity=f"0:{255 - i * 50} {12 + i * 10}:0 60:{255 - i * 50}", rotation="0:0 60:90")
                for i in range(4)
            )
            + "</Clip>",
        ],
    )

    picture(
        "city/moving/beam",
        120,
        700,
        '<linearGradient id="fade" x1="0" y1="0" x2="0" y2="1">'
        '<stop offset=".4" stop-color="#fff2b8" stop-opacity=".16"/>'
        '<stop offset="1" stop-color="#fff2b8" stop-opacity="0"/></linearGradient>'
        '<path d="M-10-350H30L58 350H-58Z" fill="url(#fade)" stroke="none"/>',
    )
    write(
        "city/halo",
        [
            *(
                f'<Image name="beam_{i}" picture="city/moving/beam.png" blend="add"'
                f' {place(-260 + (i - 2) * 60, 200)} rotation="{-24 + (i - 2) * 3}" opacity="0"/>'
                for i in range(2, 12)
            ),
            '<Clip name="0" frames="600">'
            + "".join(
                track(f"beam_{i}", opacity=f"{i * 14}:0 {i * 14 + 120}:{200 - i * 8} {i * 14 + 300}:60 600:0")
                for i in range(2, 12)
            )
            + "</Clip>",
        ],
    )
    write(
        "city/qiancheng/qiancheng",
        [
            '<Image name="rays" picture="city/moving/rays.png" scale="1.6" opacity="0"/>',
            '<Image name="ring" picture="city/moving/ring.png" y="-80" opacity="0"/>',
            *(
                f'<Image name="star{i}" picture="city/moving/star.png" x="{-90 + i * 26}" y="-90" opacity="0"/>'
                for i in range(8)
            ),
            '<Clip name="0" frames="120">'
            + track("rays", opacity="0:0 30:255 120:200", rotation="0:0 120:70")
            + track("ring", opacity="0:255 60:60 61:255 120:60", scale="0:.3,.3 60:1.2,1.2 61:.3,.3 120:1.2,1.2")
            + "".join(
                track(
                    f"star{i}",
                    opacity=f"{i * 8}:0 {i * 8 + 10}:255 {i * 8 + 56}:0",
                    move=f"{i * 8}:0,0 {i * 8 + 56}:0,190",
                )
                for i in range(8)
            )
            + "</Clip>",
        ],
    )
    (RES / "soldier/Node_StoneEffect.xml").write_text(
        '<Node>\n  <Image picture="soldier/ballista/stone.png"/>\n'
        + "".join(f'  <Particles name="p{i}" effect="particle/stone.plist"/>\n' for i in range(1, 6))
        + "</Node>\n"
    )
    (RES / "particle/stone.xml").write_text(
        '<particles picture="particle/glow.png" number="5" life="0.5 0.2" x="0 4" y="0 4" speed="10 8" size="12 4"'
        ' endSize="2" color="#fff0c8c0" endColor="#c8a87000" glows="false"/>\n'
    )
    picture(
        "soldier/ballista/stone",
        24,
        24,
        (
            '<path d="M-9 2Q-10-8-1-9 8-10 9-1 10 8 1 9-7 10-9 2Z" fill="#a8a294"/><path d="M-5-2Q-4-6 1-6"'
            ' stroke="#e6e2d6" stroke-width="2.4"/>'
        ),
    )
    picture(
        "soldier/archer/arrow",
        34,
        10,
        (
            '<path d="M-14 0H10" stroke-width="4"/><path d="M-14 0H10" stroke="#dcae68" stroke-width="2"/><path'
            ' d="M8-4L16 0 8 4Z" fill="#c4ccd6" stroke-width="1.4"/><path d="M-15-3.4L-8 0-15 3.4" stroke="#c43d30"'
            ' stroke-width="2"/>'
        ),
    )


def balloon():
    """The courier of the air looks the same from all sides: it takes off, sails and lands."""
    m = Model()
    m.form("M-14 -26L14 -26L11 -6L-11 -6Z", "wood")
    m.line("M-13 -26L-34 -74M13 -26L34 -74M0 -26V-66", width=2)
    m.form("M-40 -96Q-44 -150 0 -152Q44 -150 40 -96Q30 -66 0 -60Q-30 -66 -40 -96Z", "crimson", "round")
    m.form("M-16 -98Q-18 -150 0 -152Q18 -150 16 -98Q10 -64 0 -60Q-10 -64 -16 -98Z", "cream", "round", solid=False)
    m.emblem("shield:blue,gold", 0, -108, 30)
    spot = place(*m.save("soldier/balloon"))
    moves = {"qifei": "0:0,-60 90:0,0", "run": "0:0,0 45:0,8 90:0,0", "jiangluo": "0:0,0 90:0,-60"}
    clips = [
        f'<Clip name="{name}{n}">{track("body", move=move)}</Clip>' for name, move in moves.items() for n in range(5)
    ]
    write("soldier/transport_plane", [f'<Image name="body" picture="soldier/balloon.png" {spot}/>', *clips])


def main():
    for draw in eagle, clouds, water, fires, troop_flag, trees, jobs, gifts, balloon:
        draw()


if __name__ == "__main__":
    main()
