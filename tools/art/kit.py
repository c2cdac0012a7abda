#!/usr/bin/env python3
"""Writes res/ui/kit: the panels, buttons, bars and signs that layouts are made of. docs/style.md names them."""
from draw import INK, Picture, box, disc, mix, poly, save, star

GOLD, GOLD_LIGHT, GOLD_DEEP = "#e9b949", "#ffe08a", "#a8741a"


def svg(width, height, *parts):
    return f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">{"".join(parts)}</svg>\n'


def rect(x, y, w, h, r, fill, more=""):
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" fill="{fill}"{" " + more if more else ""}/>'


def frame(x, y, w, h, r, color, width=1, opacity=1):
    more = f' stroke-opacity="{opacity:g}"' if opacity != 1 else ""
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" fill="none" stroke="{color}" stroke-width="{width:g}"{more}/>'


def fade(key, *stops):
    """From top to bottom."""
    return (f'<linearGradient id="{key}" x2="0" y2="1">'
            + "".join(f'<stop offset="{i / (len(stops) - 1):.3g}" stop-color="{c}"/>' for i,
                      c in enumerate(stops)) + "</linearGradient>")


def path(d, fill, more=""):
    return f'<path d="{d}" fill="{fill}"{" " + more if more else ""}/>'


def corners(size, part):
    """One corner's ornament in all four."""
    return (part + f'<g transform="matrix(-1 0 0 1 {size} 0)">{part}</g><g transform="matrix(1 0 0 -1 '
        f'0 {size})">{part}</g>'
            f'<g transform="rotate(180 {size / 2} {size / 2})">{part}</g>')


def panels():
    bracket = (path("M3 22V10a7 7 0 0 1 7-7h12l-4 6h-6a3 3 0 0 0-3 3v6Z", "url(#g)",
                    f'stroke="{INK}" stroke-width="1.2" stroke-linejoin="round"')
               + f'<circle cx="8.6" cy="8.6" r="1.8" fill="{GOLD_DEEP}"/><circle cx="8.2" cy="8.1" r="1" '
                   f'fill="{GOLD_LIGHT}"/>')
    save("ui/kit/panel", svg(96, 96,
        "<defs>", fade("w", "#93663e", "#6b4629", "#4a2e1a"), fade("p", "#fcf5e3", "#f6ead0", "#efdfbc"),
        fade("g", "#ffe699", GOLD, "#c08a28"), "</defs>",
        rect(0, 0, 96, 96, 12, INK), rect(1.5, 1.5, 93, 91, 10.5, "url(#w)"),
        frame(2.5, 2.5, 91, 89, 9.5, "#c39461", 1, .8),
        frame(8, 8, 80, 79, 6, INK, 2), frame(7, 7, 82, 81, 7, GOLD, 1),
        rect(9, 9, 78, 77, 5, "url(#p)"), frame(10, 10, 76, 75, 4, "#cdb07c", 2, .55),
        corners(96, bracket)))
    save("ui/kit/panel_inner", svg(48, 48,
        "<defs>", fade("p", "#fdf7e8", "#fbf3df"), "</defs>",
        rect(0, 0, 48, 48, 8, "#c7a873"), rect(1, 1.5, 46, 45.5, 7, "url(#p)"),
        frame(2, 2.5, 44, 43, 6, "#e2cb9c", 1.4)))
    save("ui/kit/panel_wood", svg(96, 96,
        "<defs>", fade("w", "#7a5232", "#5a3a22", "#452a17"), fade("i", "#41291a", "#4c3120", "#54371f"), "</defs>",
        rect(0, 0, 96, 96, 12, "#2c1a0e"), rect(1.5, 1.5, 93, 91, 10.5, "url(#w)"),
        frame(2.5, 2.5, 91, 89, 9.5, "#a9784a", 1, .8),
        rect(7, 7, 82, 82, 7, "#2c1a0e"), rect(8, 9, 80, 80, 6, "url(#i)"),
        frame(8.5, 9.5, 79, 78.5, 6, GOLD, .8, .55)))
    save("ui/kit/tooltip", svg(48, 48,
        "<defs>", fade("w", "#5e3f28", "#3f2717"), "</defs>",
        rect(0, 0, 48, 48, 10, "#24150b"), rect(1.5, 1.5, 45, 44, 8.5, "url(#w)"),
        frame(3.5, 3.5, 41, 40, 6.5, GOLD, 1, .9)))
    save("ui/kit/tooltip_arrow", svg(28, 18,
        path("M1 0H27L15.6 16a2 2 0 0 1-3.2 0Z", "#24150b"), path("M3.4 0H24.6L14.6 13.6a.8.8 0 0 1-1.2 0Z", "#3f2717"),
        f'<path d="M3.9 0 14 13.4 24.1 0" fill="none" stroke="{GOLD}" stroke-opacity=".9"/>'))
    save("ui/kit/bubble", svg(64, 64,
        "<defs>", fade("p", "#ffffff", "#fbf3df"), "</defs>",
        rect(0, 1.5, 64, 62.5, 16, "#8a5e38", 'opacity=".5"'), rect(0, 0, 64, 62, 16, INK),
        rect(2, 2, 60, 58, 14, "url(#p)")))
    save("ui/kit/bubble_tail", svg(28, 22,
        path("M1 0H27Q20 12 6 20.5 12 11 1 0Z", INK, f'stroke="{INK}" stroke-width="2" stroke-linejoin="round"'),
        path("M3.6 0H24Q18 9.6 10 15 12.5 8 3.6 0Z", "#fbf3df")))
    ends = "".join(f'<stop offset="{at}" stop-color="{{0}}" stop-opacity="{shown}"/>' for at, shown in
                   ((0, 0), (.09, .5), (.2, .9), (.3, 1), (.7, 1), (.8, .9), (.91, .5), (1, 0)))
    save("ui/kit/band", svg(320, 48,
        "<defs><linearGradient id='w'>", ends.format("#24150b"), "</linearGradient><linearGradient id='g'>",
        ends.format(GOLD), "</linearGradient></defs>",
        rect(0, 0, 320, 48, 0, "url(#w)", 'fill-opacity=".9"'),
        rect(0, 3, 320, 2, 0, "url(#g)"), rect(0, 43, 320, 2, 0, "url(#g)")))
    save("ui/kit/toast", svg(96, 64,
        "<defs>", fade("w", "#4e3320", "#3a2414"), "</defs>",
        rect(0, 0, 96, 64, 14, "#24150b"), rect(1.5, 1.5, 93, 60, 12.5, "url(#w)", 'fill-opacity=".96"'),
        path("M16 4H80", "none", f'stroke="{GOLD}" stroke-width="1.4" stroke-linecap="round"'),
        path("M16 59H80", "none", f'stroke="{GOLD}" stroke-width="1.4" stroke-linecap="round"')))


def heads():
    def nail(x, y):
        return f'<circle cx="{x}" cy="{y}" r="4" fill="{INK}"/><circle cx="{x}" cy="{y}" r="3" fill="{GOLD_DEEP}"/><circle cx="{x - .6}" cy="{y - .8}" r="1.7" fill="{GOLD_LIGHT}"/>'

    save("ui/kit/title_board", svg(160, 64,
        "<defs>", fade("w", "#9b6c42", "#744c2c", "#563620"), "</defs>",
        path("M14 1H146Q148 5 152 6L159 8V52L152 55Q148 57 146 62H14Q12 57 8 55L1 52V8L8 6Q12 5 14 1Z", "#2c1a0e",
             'stroke="#2c1a0e" stroke-width="2" stroke-linejoin="round"'),
        path("M15 2.5H145Q147 7 151 7.7L157.5 9.3V49.5L151 52Q147 53.5 145 58H15Q13 53.5 9 52L2.5 49.5V9.3L9 7.7Q13 "
            "7 15 2.5Z", "url(#w)"),
        f'<path d="M16 4H144" stroke="#c99a68" stroke-width="1.4"/><path d="M20 9.5H140M20 51.5H140" stroke="{GOLD}" '
        f'stroke-width="1.2"/>',
        nail(11, 18), nail(11, 42), nail(149, 18), nail(149, 42)))
    for name, (light, middle, dark) in {"crimson": ("#d65a45", "#b5382c", "#7a1f18"),
                                        "blue": ("#5285c4", "#2f5f9e", "#1b3a66"),
                                        "gold": ("#fbd97c", "#e2ad3c", "#a8741a")}.items():
        tail = path("M2 16H40V62H2L13 39Z", "url(#t)",
                    f'stroke="{INK}" stroke-width="2" stroke-linejoin="round"') + path("M26 50V62L40 62V56Z", INK)
        save(f"ui/kit/ribbon_{name}", svg(192, 64,
            "<defs>", fade("r", light, middle, mix(middle, dark, .6)), fade("t", mix(middle, dark, .5), dark),
            "</defs>",
            tail, f'<g transform="matrix(-1 0 0 1 192 0)">{tail}</g>',
            rect(25, 1, 142, 54, 4, INK), rect(27, 3, 138, 49, 3, "url(#r)"),
            f'<path d="M28 4.5H164" stroke="#fff" stroke-opacity=".45" stroke-width="1.5"/><path d="M27 9.5H165M27 '
            f'46H165" stroke="{GOLD_LIGHT if name != "gold" else "#fff3c4"}" stroke-width="1.2" '
            f'stroke-opacity=".85"/>'))


def bars_of_the_screen():
    save("ui/kit/top_bar", svg(64, 80,
        "<defs>", fade("w", "#6f4a2d", "#5a3a22", "#432816"), "</defs>",
        rect(0, 0, 64, 78, 0, "url(#w)"), rect(0, 70, 64, 1.5, 0, "#8a5e38"), rect(0, 71.5, 64, 1.5, 0, INK),
        rect(0, 73, 64, 3, 0, GOLD), rect(0, 73, 64, 1, 0, GOLD_LIGHT), rect(0, 76, 64, 2, 0, "#24150b"),
        rect(0, 78, 64, 2, 0, "#24150b", 'opacity=".35"')))
    save("ui/kit/footer_bar", svg(64, 112,
        "<defs>", fade("w", "#7a5232", "#5a3a22", "#3a2414"), "</defs>",
        rect(0, 0, 64, 2, 0, "#24150b", 'opacity=".35"'), rect(0, 2, 64, 110, 0, "#24150b"), rect(0, 4, 64, 3, 0, GOLD),
        rect(0, 4, 64, 1, 0, GOLD_LIGHT),
        rect(0, 8.5, 64, 103.5, 0, "url(#w)"), rect(0, 8.5, 64, 1.5, 0, "#a9784a")))


def rows():
    for name, (light, base, edge) in {"light": ("#fdf7e8", "#f8eed7", "#dcc291"),
                                      "dark": ("#f0e0bd", "#ead7ae", "#cfb27c")}.items():
        save(f"ui/kit/row_{name}", svg(48, 48,
            "<defs>", fade("p", light, base), "</defs>",
            rect(0, 0, 48, 48, 8, edge), rect(1, 1, 46, 45, 7, "url(#p)"),
            f'<path d="M8 2H40" stroke="#fff" stroke-opacity=".7"/>'))
    save("ui/kit/row_selected", svg(48, 48,
        "<defs>", fade("p", "#fff4cc", "#ffe39a"), "</defs>",
        rect(0, 0, 48, 48, 8, GOLD_DEEP), rect(1, 1, 46, 45.5, 7, GOLD_LIGHT), rect(3, 3, 42, 41.5, 5, "url(#p)")))
    save("ui/kit/row_wood", svg(48, 48,
        "<defs>", fade("p", "#6b4629", "#553722"), "</defs>",
        rect(0, 0, 48, 48, 8, "#2c1a0e"), rect(1, 1, 46, 45, 7, "url(#p)"),
        f'<path d="M8 2H40" stroke="#b98a5a" stroke-opacity=".8"/>'))


BUTTONS = {  # rim, upper, lower, lip
    "green": ("#c8ee8e", "#86c24e", "#568f34", "#2f5a1e"),
    "gold": ("#fff0b0", "#f6c955", "#d9962a", "#8a5a12"),
    "blue": ("#a5ccf6", "#5590d2", "#2f5f9e", "#1b3a66"),
    "crimson": ("#f6a48e", "#d8553f", "#a83024", "#6e1a14"),
    "gray": ("#dcd8cc", "#aea99c", "#88826f", "#565144"),
}

PLATES = BUTTONS | {"wood": ("#d9ab78", "#8f6239", "#5a3a22", "#2c1a0e")}


def buttons():
    for name, (rim, upper, lower, lip) in BUTTONS.items():
        for pressed in False, True:
            top = 4 if pressed else 0
            low = 3 if pressed else 6  # the lip
            if pressed:
                upper, lower = mix(upper, lip, .25), mix(lower, lip, .2)
            h = 72 - top
            gloss = f'<path d="M{9} {top + 4.5:g}H71" stroke="{rim}" stroke-width="2" stroke-linecap="round" stroke-opacity="{.5 if pressed else .95}"/>'
            save(f"ui/kit/button_{name}{'_down' if pressed else ''}", svg(80, 72,
                "<defs>", fade("b", upper, mix(upper, lower, .35), lower), "</defs>",
                rect(0, top, 80, h, 12, INK), rect(2, top + 2, 76, h - 4, 10, lip),
                rect(2, top + 2, 76, h - 4 - low, 10, "url(#b)"),
                frame(3, top + 3, 74, h - 6 - low, 9, rim, 1.2, .45), gloss))


def round_buttons():
    def plate(kind, pressed=False):
        rim, upper, lower, lip = PLATES[kind]
        y = 2 if pressed else 0
        return ["<defs>", fade("b", upper, lower), "</defs>",
                f'<circle cx="32" cy="32" r="32" fill="{INK}"/><circle cx="32" cy="32" r="30" fill="{lip}"/>'
                f'<circle cx="32" cy="{30 + y}" r="28.5" fill="{GOLD}"/><circle cx="32" cy="{30 + y}" r="26" '
                f'fill="{INK}"/>'
                f'<circle cx="32" cy="{30.5 + y:g}" r="24.5" fill="url(#b)"/>'
                f'<path d="M14 {22 + y}a20 20 0 0 1 36 0" fill="none" stroke="{rim}" stroke-width="2" '
                f'stroke-linecap="round" stroke-opacity=".8"/>']

    for kind in "wood", "blue", "green", "gold", "crimson", "gray":
        save(f"ui/kit/round_{kind}", svg(64, 64, *plate(kind)))

    def sign(d, y=0, width=6.5):
        ends = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'
        return (f'<g transform="translate(0 {y})"><path d="{d}" {ends} stroke="{INK}" stroke-width="{width + 4}"/>'
                f'<path d="{d}" {ends} stroke="#fff4dc" stroke-width="{width}"/></g>')

    cross, back = "M23 21 41 39M41 21 23 39", "M35 19 24 30 35 41M25 30H43"
    for name, kind, d in ("close", "crimson", cross), ("back", "wood", back):
        save(f"ui/kit/{name}", svg(64, 64, *plate(kind), sign(d)))
        save(f"ui/kit/{name}_down", svg(64, 64, *plate(kind, True), sign(d, 2)))
    for name, d in ("plus", "M32 20V40M22 30H42"), ("minus", "M22 30H42"):
        save(f"ui/kit/{name}", svg(48, 48, '<g transform="scale(.75)">', *plate("blue"), sign(d), "</g>"))
    save("ui/kit/help", svg(48, 48, '<g transform="scale(.75)">', *plate("blue"),
                            sign("M25 24Q25 17 32 17T39 24Q39 28 35 29.5 32 30.5 32 34M32 42V42.1", 0, 5.5), "</g>"))


def tabs():
    save("ui/kit/tab_on", svg(80, 60,
        "<defs>", fade("b", "#fffaea", "#f6ead0"), "</defs>",
        path("M0 60V12A12 12 0 0 1 12 0H68A12 12 0 0 1 80 12V60Z", INK),
        path("M2 60V12A10 10 0 0 1 12 2H68A10 10 0 0 1 78 12V60Z", GOLD),
        path("M4.5 60V13A8 8 0 0 1 12.5 5H67.5A8 8 0 0 1 75.5 13V60Z", "url(#b)")))
    save("ui/kit/tab_off", svg(80, 60,
        "<defs>", fade("b", "#8a5e38", "#5f3f26"), "</defs>",
        path("M0 60V18A12 12 0 0 1 12 6H68A12 12 0 0 1 80 18V60Z", INK),
        path("M2 60V18A10 10 0 0 1 12 8H68A10 10 0 0 1 78 18V60Z", "url(#b)"),
        f'<path d="M10 9.5H70" stroke="#c99a68" stroke-width="1.5" stroke-linecap="round"/>',
        rect(2, 56, 76, 4, 0, INK, 'opacity=".45"')))
    for state, colors, edge in ("on", ("#fbd97c", "#e2a63a"), GOLD_LIGHT), ("off", ("#6b4629", "#4c3120"), "#a9784a"):
        save(f"ui/kit/switch_{state}", svg(80, 52,
            "<defs>", fade("b", *colors), "</defs>", rect(0, 0, 80, 52, 10, INK), rect(2, 2, 76, 47, 8, "url(#b)"),
            f'<path d="M10 4H70" stroke="{edge}" stroke-width="1.5" stroke-linecap="round"/>'))


def progress():
    save("ui/kit/bar_track", svg(48, 24,
        "<defs>", fade("b", "#24150b", "#4a3120"), "</defs>",
        rect(0, 0, 48, 24, 12, "#c99a58"), rect(0, 0, 48, 23, 11.5, INK), rect(2, 2, 44, 19.5, 9.75, "url(#b)")))
    for name in "green", "blue", "gold", "crimson":
        rim, upper, lower, _ = BUTTONS[name]
        save(f"ui/kit/bar_{name}", svg(48, 16,
            "<defs>", fade("b", mix(upper, rim, .3), upper, lower), "</defs>",
            rect(0, 0, 48, 16, 8, "url(#b)"), rect(5, 2.5, 38, 3, 1.5, "#fff", 'fill-opacity=".45"')))
    save("ui/kit/slider_knob", svg(48, 48,
        "<defs>", fade("b", "#fff0b0", "#eeb93e", "#b9801f"), "</defs>",
        f'<circle cx="24" cy="25" r="23" fill="{INK}"/><circle cx="24" cy="24" r="20.5" fill="url(#b)"/><circle '
        f'cx="24" cy="24" r="13" fill="#b9801f"/>'
        f'<circle cx="24" cy="25" r="11.5" fill="#f8d068"/><path d="M10 17a16 16 0 0 1 28 0" fill="none" '
        f'stroke="#fff" stroke-opacity=".8" stroke-width="2" stroke-linecap="round"/>'))
    field = ["<defs>", fade("b", "#e9d5aa", "#fbf3df", "#fdf8ea"), "</defs>", rect(0, 0, 40, 40, 8, "#8a5e38"),
             rect(1.5, 1.5, 37, 36.5, 6.5, "url(#b)")]
    save("ui/kit/edit", svg(40, 40, *field, f'<path d="M7 3.5H33" stroke="#c7a873" stroke-width="1.5"/>'))
    save("ui/kit/check_off", svg(40, 40, *field))
    tick = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'
    mark = f'<path d="M9 20 17 28.5 33 8" {tick} stroke="{INK}" stroke-width="10"/><path d="M9 20 17 28.5 33 8" {tick} stroke="#72b83e" stroke-width="6"/><path d="M9.5 19 17 26.5 32 7.5" {tick} stroke="#c8ee8e" stroke-width="1.6"/>'

    save("ui/kit/check_mark", svg(40, 40, mark))
    save("ui/kit/check_on", svg(40, 40, *field, mark))


FRAMES = {  # edge, light edge, ground above, ground below
    0: ("#7d776a", "#cdc8ba", "#b9b3a4", "#8d8778"), 1: ("#37651f", "#a6dc70", "#7db14f", "#4b7d2e"),
    2: ("#1f4578", "#86b8ee", "#5f97d6", "#2c5c98"),
    3: ("#4e2a74", "#cf9cec", "#a875d2", "#643b8c"), 4: ("#a0560f", "#ffcf8a", "#f0a54a", "#bb6a1c"),
    5: ("#76201a", "#ff9c86", "#da5a48", "#96281f"),
    6: ("#a8741a", "#fff0b0", "#f7d675", "#c98f28"),
}


def quality_frame(quality, name, size=96):
    """A cell's ground and frame in one: the thing lies on it."""
    edge, light, above, below = FRAMES[quality]
    stud = "".join(f'<path d="M{x - 5} {y}L{x} {y - 5}L{x + 5} {y}L{x} {y + 5}Z" fill="{light}" stroke="{INK}" '
        f'stroke-width="1.2"/>' for x, y in ((48, 5.5), (48, 90))) if quality >= 4 else ""
    corner = corners(96, path("M2.5 20V10.5a8 8 0 0 1 8-8H20L15 8H11.5A3.5 3.5 0 0 0 8 11.5V15Z", light,
                              f'stroke="{INK}" stroke-width="1" stroke-linejoin="round"')) if quality >= 3 else ""
    save(name, f'<svg xmlns="http://www.w3.org/2000/svg" width="{size}" height="{size}" viewBox="0 0 96 96">'
         f'<defs><radialGradient id="b" cx=".5" cy=".42" r=".7"><stop stop-color="{mix(above, light, .55)}"/><stop '
         f'offset=".6" stop-color="{above}"/><stop offset="1" stop-color="{below}"/></radialGradient>'
         + fade("e", light, mix(light, edge, .6), edge) + "</defs>"
         + rect(0, 0, 96, 96, 12, INK) + rect(2, 2, 92, 91, 10, "url(#e)") + rect(6.5, 6.5, 83, 82.5, 7, INK) + rect(8,
                 8, 80, 80, 6, "url(#b)")
         + frame(9, 9, 78, 78, 5, "#fff", 1.2, .3) + corner + stud + "</svg>\n")


def frames():
    for quality in FRAMES:
        quality_frame(quality, f"ui/kit/quality_{quality}")
    save("ui/kit/select", svg(96, 96, frame(4, 4, 88, 88, 13, INK, 8), frame(4, 4, 88, 88, 13, GOLD_LIGHT, 5),
                              frame(4, 4, 88, 88, 13, "#fff", 1.5, .8)))
    save("ui/kit/head_frame", svg(96, 96,
        "<defs>", fade("g", "#ffe99a", GOLD, GOLD_DEEP), "</defs>",
        frame(4.5, 4.5, 87, 87, 14, INK, 9), frame(4.5, 4.5, 87, 87, 14, "url(#g)", 6),
        frame(2.6, 2.6, 90.8, 90.8, 15, "#fff6d0", 1, .9), frame(7.5, 7.5, 81, 81, 11, "#7a5212", 1)))
    save("ui/kit/count_plate", svg(40, 28, rect(0, 0, 40, 28, 8, "#24150b", 'fill-opacity=".82"'),
                                   frame(1, 1, 38, 26, 7, GOLD, 1, .6)))
    save("ui/kit/level_plate", svg(56, 28,
        "<defs>", fade("b", "#5285c4", "#27508a"), "</defs>", rect(0, 0, 56, 28, 9, INK),
        rect(2, 2, 52, 23, 7, "url(#b)"), frame(2.5, 2.5, 51, 22, 6.5, GOLD, 1, .9)))


def signs():
    save("ui/kit/badge", svg(32, 32,
        '<defs><radialGradient id="b" cx=".4" cy=".3" r=".8"><stop stop-color="#ff8f78"/><stop offset=".5" '
        'stop-color="#dc3a2a"/><stop offset="1" stop-color="#9c1c14"/></radialGradient></defs>',
        rect(0, 0, 32, 32, 16, "#fff4dc"), rect(2, 2, 28, 28, 14, "url(#b)"),
        '<path d="M9 7.5Q16 4 23 7.5" stroke="#fff" stroke-opacity=".7" stroke-width="2" fill="none" '
        'stroke-linecap="round"/>'))
    save("ui/kit/divider", svg(160, 12,
        f'<path d="M4 6H156" stroke="#b48c52" stroke-width="1.6" stroke-linecap="round"/><path d="M4 7.4H156" '
        f'stroke="#fffaea" stroke-width="1"/>',
        path("M80 0 87 6 80 12 73 6Z", GOLD, f'stroke="{GOLD_DEEP}"'),
        path("M66 3 69 6 66 9 63 6ZM94 3 97 6 94 9 91 6Z", GOLD)))
    save("ui/kit/line", svg(16, 4, rect(0, 0, 16, 2, 0, "#c7a873"), rect(0, 2, 16, 1, 0, "#fffaea")))

    arrow = Picture(40, outline=2.5)
    arrow.form("M20 8 50 32 20 56 20 44 32 32 20 20Z", "gold", 0, 2)
    arrow.save("ui/kit/arrow")
    arrow = Picture(48, outline=2.5)
    arrow.form("M32 6 56 32H42V56H22V32H8Z", "green", 0, 2)
    arrow.save("ui/kit/arrow_up")
    arrow = Picture(48, outline=2.5)
    arrow.form("M32 58 8 32H22V8H42V32H56Z", "crimson", 0, 2)
    arrow.save("ui/kit/arrow_down")

    lock = Picture(48, outline=2)
    lock.cord("M20 32V20a12 12 0 0 1 24 0V32", "steel", 6)
    lock.form(box(11, 28, 42, 30, 6), "gold", 1.6, 2)
    lock.flat(disc(32, 40, 4.5), INK)
    lock.flat(poly((30, 42), (34, 42), (36, 51), (28, 51)), INK)
    lock.save("ui/kit/lock")

    for name, tone in ("star_on", "gold"), ("star_off", ("#b5a58a", "#8c7b62", "#5f5040")):
        sign = Picture(48, outline=2.5)
        sign.form(star(32, 34, 28, .5), tone, 0, 2.4)
        if name == "star_on":
            sign.glint("M32 13 36 25 32 28 28 25Z", .55)
        sign.save(f"ui/kit/{name}")

    yes = Picture(40, outline=3)
    yes.form("M6 33 15 24 27 35 49 10 58 19 27 53Z", "green", 0, 2)
    yes.save("ui/kit/yes")
    no = Picture(40, outline=3)
    no.form("M10 19 19 10 32 23 45 10 54 19 41 32 54 45 45 54 32 41 19 54 10 45 23 32Z", "crimson", 0, 2)
    no.save("ui/kit/no")

    wheel = "".join(f'<g transform="rotate({a} 48 48)" opacity="{.15 + .85 * a / 330:.2g}"><path d="M48 6 53 20 48 '
        f'28 43 20Z" fill="{GOLD_LIGHT}" stroke="{GOLD_DEEP}"/></g>' for a in range(0, 360, 30))
    save("ui/kit/spinner", svg(96, 96, wheel, path("M48 32 60 36V47Q60 58 48 64 36 58 36 47V36Z", "#c43d30",
                                                   f'stroke="{INK}" stroke-width="2.5" stroke-linejoin="round"'),
                                                   path("M48 35V61Q39 56 38.5 47V38Z", "#ee8570"),
                                                   path("M48 35V61", "none",
                                                        f'stroke="{GOLD_LIGHT}" stroke-width="3"')))

    hand(Picture(96, outline=2.2)).save("ui/kit/finger")


def hand(picture):
    """A gauntlet that points up and to the left."""
    with picture.at(turn=-30):
        picture.form("M20 46H46V60Q33 64 20 60Z", "crimson", 1.5, 1.8)
        picture.form("M22 50Q14 42 12 34 11 28 16 28 20 28 23 35V9Q23 3 28 3T33 9V24Q35 21 38 22 41 22 41 25 44 23 "
            "46 25 48 26 48 30V40Q48 47 45 50Z", "cream", 1.5, 1.8)
        picture.line("M33 24V34M41 26V35", INK, 1.5)
        picture.line("M20 51.5H46", "gold", 3)
    return picture


def main():
    for part in panels, heads, bars_of_the_screen, rows, buttons, round_buttons, tabs, progress, frames, signs:
        part()


if __name__ == "__main__":
    main()
