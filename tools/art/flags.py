#!/usr/bin/env python3
"""Writes res/flag: the flags of countries, told in bands, crosses and signs."""
from draw import INK, disc, poly, save, star

W, H = 120, 80
C = {"r": "#d0342c", "b": "#2454a4", "n": "#1b2f6b", "g": "#2f8f4a", "d": "#156a3c", "y": "#f6c83a", "w": "#fbf8ee",
     "k": "#2a2622", "o": "#f08a2c", "s": "#66b8e8", "m": "#8a1c3a", "t": "#2aa6a0"}

# bands from top to bottom ("="), from left to right ("|"), with their shares; then signs
FLAGS = {
    "AL": "=r eagle", "AM": "=rbo", "AO": "=rk star:y:60:40:16", "AR": "=sws sun:y:60:40:9", "AT": "=rwr",
    "AU": "=n jack star:w:30:62:11 star:w:88:20:6 star:w:102:36:6 star:w:88:62:7 star:w:76:40:6",
    "AZ": "=srg moon:w:58:40:11 star:w:68:40:5", "DZ": "|dw moon:r:62:40:16 star:r:68:40:8", "BD": "=d disc:r:54:40:22",
    "BE": "|kyr", "BG": "=wgr", "BH": "=r teeth:w:34", "BR": "=g rhomb:y disc:b:60:40:15",
    "BO": "=ryg", "BN": "=y slant disc:r:60:40:12", "BY": "=r:2g:1 teeth:w:12", "CA": "|r:1w:2r:1 leaf",
    "CL": "=wr canton:b:40:40 star:w:20:20:11",
    "CN": "=r star:y:22:24:13 star:y:42:10:4 star:y:50:19:4 star:y:50:32:4 star:y:42:41:4",
    "CP": "=y:2b:1r:1", "CZ": "=wr wedge:b:60", "HR": "=rwb chess", "KH": "=b:1r:2b:1 temple", "DK": "=r cross:w:16:44",
    "EC": "=y:2b:1r:1 disc:s:60:38:11 disc:y:60:38:5", "EE": "=bkw", "EG": "=rwk disc:y:60:40:8",
    "FI": "=w cross:b:18:44", "FR": "|bwr",
    "GE": "=w plus:r:14 plus:r:5:30:20 plus:r:5:90:20 plus:r:5:30:60 plus:r:5:90:60", "DE": "=kry",
    "GR": "=bwbwbwbwb canton:b:44:44 plusat:w:9:22:22", "HK": "=r flower",
    "HU": "=rwg", "ID": "=rw", "IE": "|gwo", "IL": "=w:1b:1w:5b:1w:1 hexa", "IN": "=owg ring:b:60:40:9",
    "IR": "=gwr disc:r:60:40:7", "IT": "|gwr", "JP": "=w disc:r:60:40:22", "KN": "=krd shield",
    "KB": "=r sun:y:60:44:14 waves",
    "KR": "=w yin", "KW": "=gwr trap", "KZ": "=s sun:y:60:38:16", "LA": "=r:1b:2r:1 disc:w:60:40:15",
    "LB": "=r:1k:2g:1 moon:w:58:40:10 star:w:70:40:5", "LI": "=br crown", "LT": "=ygr", "LU": "=rws",
    "LV": "=m:2w:1m:2",
    "MA": "=d flower star:y:60:14:6", "MK": "=r rays", "MM": "=ygr star:w:60:40:24", "MX": "|gwr disc:o:60:40:9",
    "MY": "=rwrwrwrw canton:n:60:40 moon:y:24:20:13 star:y:38:20:8", "MU": "=rbyg", "NL": "=rwb",
    "NO": "=r cross:w:20:44 cross:n:10:44",
    "NZ": "=n jack star:r:90:18:6 star:r:102:34:6 star:r:90:62:7 star:r:78:38:6", "PA": "quarters", "PE": "|rwr",
    "PH": "=br wedge:w:56 sun:y:18:40:9", "PG": "=rwb disc:g:60:40:8",
    "PK": "|w:1d:3 moon:w:72:40:17 star:w:84:30:7", "PI": "=k skull", "PL": "=wr",
    "PT": "|d:2r:3 disc:y:48:40:13 disc:r:48:40:8", "RO": "|byr", "RU": "=wbr", "CH": "=r plus:w:16:60:40:25",
    "ES": "=r:1y:2r:1 disc:r:38:40:8",
    "SR": "=rbw disc:w:44:36:11 disc:r:44:36:8", "SA": "=d sabre", "SE": "=b cross:y:16:44",
    "SG": "=rw moon:w:22:20:12 star:w:40:20:8", "SI": "=wbr disc:b:32:27:9",
    "SK": "=wbr disc:r:36:40:14 plus:w:5:36:40:9",
    "SY": "=rwk star:g:44:40:9 star:g:76:40:9", "ZA": "=r:3w:1g:3w:1b:3 zulu", "TH": "=r:1w:1n:2w:1r:1",
    "TR": "=r moon:w:46:40:19 star:w:72:40:9", "TN": "=r disc:w:60:40:19 moon:r:59:40:13 star:r:66:40:7",
    "GB": "=n jack:120:80",
    "AE": "=gwk bar:r:30", "UA": "=by", "UN": "=s ring:w:60:40:22 disc:w:60:40:13",
    "UR": "=wbwbwbwbw canton:w:44:44 sun:y:22:22:11", "US": "=rwrwrwrwrwrwr canton:n:52:43 stars",
    "UZ": "=s:6r:1w:6r:1g:6 moon:w:20:13:9 star:w:36:13:4",
    "VE": "=ybr star:w:46:42:4 star:w:60:37:4 star:w:74:42:4", "VN": "=r star:y:60:40:23", "YE": "=rwk",
    "BrPr": "=g rhomb:y disc:b:60:40:15", "GbUs": "=n jack:120:80"}


def fill(d, color):
    return f'<path d="{d}" fill="{C.get(color, color)}"/>'


def rect(x, y, w, h, color):
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" fill="{C[color]}"/>'


def bands(text):
    across, rest = text[0] == "|", text[1:]
    parts = []
    while rest:
        color, rest = rest[0], rest[1:]
        share = 1
        if rest.startswith(":"):
            share, rest = int(rest[1]), rest[2:]
        parts.append((color, share))
    whole, at, out = sum(share for _, share in parts), 0, []
    for color, share in parts:
        size = (W if across else H) * share / whole
        out.append(rect(at, 0, size + .5, H, color) if across else rect(0, at, W, size + .5, color))
        at += size
    return "".join(out)


def jack(w=60, h=40):
    thin, wide = h / 10, h / 5
    return (f'<svg width="{w}" height="{h}"><path d="M0 0L{w} {h}M{w} 0L0 {h}" stroke="{C["w"]}" '
        f'stroke-width="{wide}"/><path d="M0 0L{w} {h}M{w} 0L0 {h}" stroke="{C["r"]}" stroke-width="{thin * .8:g}"/>'
            f'<path d="M{w / 2} 0V{h}M0 {h / 2}H{w}" stroke="{C["w"]}" stroke-width="{wide * 1.6:g}"/><path '
            f'd="M{w / 2} 0V{h}M0 {h / 2}H{w}" stroke="{C["r"]}" stroke-width="{wide * .95:g}"/></svg>')


def plus(color, width, x=60, y=40, reach=200):
    return f'<path d="M{x} {y - reach}V{y + reach}M{x - reach} {y}H{x + reach}" stroke="{C[color]}" stroke-width="{width}"/>'


def sign(text):
    name, *words = text.split(":")
    color = words[0] if words and words[0] in C else "w"
    n = [float(w) for w in words if w not in C]
    n = [int(v) if v == int(v) else v for v in n]
    if name == "star":
        return fill(star(n[0], n[1], n[2], .4), color)
    if name == "disc":
        return fill(disc(*n), color)
    if name == "ring":
        return f'<path d="{disc(*n)}" stroke="{C[color]}" stroke-width="3" fill="none"/>'
    if name == "sun":
        return fill(star(n[0], n[1], n[2] * 1.5, .68, 12), color)
    if name == "moon":
        x, y, r = n
        return f'<path d="M{x + r * .55:g} {y - r * .8:g}A{r} {r} 0 1 0 {x + r * .55:g} {y + r * .8:g}A{r * .84:g} {r * .84:g} 0 1 1 {x + r * .55:g} {y - r * .8:g}Z" fill="{C[color]}"/>'
    if name == "cross":
        return plus(color, n[0], n[1], 40)
    if name == "plus":
        width, x, y, reach = (n + [60, 40, 200][len(n) - 1:])[:4] if len(n) != 3 else (*n, n[0] * 1.6)
        return plus(color, width, x, y, reach)
    if name == "plusat":
        return plus(color, n[0], n[1], n[2], 22)
    if name == "canton":
        return rect(0, 0, n[0], n[1], color)
    if name == "wedge":
        return fill(poly((0, 0), (n[0], 40), (0, 80)), color)
    if name == "bar":
        return rect(0, 0, n[0], 80, color)
    if name == "teeth":
        x = n[0]
        return fill("M0 0H%g" % x + "".join(f"L{x + 10} {i * 16 + 8}L{x} {i * 16 + 16}" for i in range(5)) + "H0Z",
                    color)
    if name == "rhomb":
        return fill(poly((10, 40), (60, 8), (110, 40), (60, 72)), color)
    if name == "jack":
        return jack(*n)
    return SIGNS[name]


eight = "".join(f'<path d="M60 40L{x} {y}" stroke="{C["y"]}" stroke-width="9"/>' for x,
                y in ((0, 0), (60, 0), (120, 0), (120, 40), (120, 80), (60, 80), (0, 80), (0, 40)))
SIGNS = {
    "eagle": fill("M60 12 66 20 62 26 80 20 96 26 86 34 94 42 80 46 82 56 70 54 60 70 50 54 38 56 40 46 26 42 34 34 "
    "24 26 40 20 58 26 54 20Z", "k"),
    "slant": f'<path d="M-10 14 130 66" stroke="{C["w"]}" stroke-width="20"/><path d="M-10 26 130 78" '
    f'stroke="{C["k"]}" stroke-width="12"/>',
    "leaf": fill("M60 12 66 24 74 20 72 36 82 30 84 38 92 40 76 54 78 60 62 57V70H58V57L42 60 44 54 28 40 36 38 38 "
    "30 48 36 46 20 54 24Z", "r"),
    "chess": rect(46, 16, 28, 34, "w") + "".join(rect(46 + x * 7, 16 + y * 8.5, 7, 8.5,
                                                      "r") for x in range(4) for y in range(4) if (x + y) % 2 == 0),
    "temple": fill("M38 56V46H44V36L48 28 52 36V44H56V30L60 18 64 30V44H68V36L72 28 76 36V46H82V56Z", "w"),
    "flower": "".join(f'<path d="M60 40Q48 30 54 18 66 14 68 26 66 34 60 40Z" fill="{C["w"]}" '
    f'transform="rotate({a} 60 40)"/>' for a in range(0, 360, 72)),
    "hexa": f'<path d="M60 24 74 48H46ZM60 56 46 32H74Z" stroke="{C["b"]}" stroke-width="3.5" fill="none"/>',
    "shield": fill("M60 14Q76 40 60 66 44 40 60 14Z", "w") + fill("M60 20Q70 40 60 60 50 40 60 20Z", "r"),
    "waves": rect(0, 46, 120, 34,
                  "b") + f'<path d="M0 54q10-8 20 0t20 0 20 0 20 0 20 0 20 0M0 68q10-8 20 0t20 0 20 0 20 0 20 0 20 '
                  f'0" stroke="{C["w"]}" stroke-width="5" fill="none"/>',
    "yin": f'<g transform="rotate(33 60 40)"><path d="M40 40A20 20 0 0 1 80 40A10 10 0 0 1 60 40A10 10 0 0 0 40 40Z" '
    f'fill="{C["r"]}"/><path d="M80 40A20 20 0 0 1 40 40A10 10 0 0 1 60 40A10 10 0 0 0 80 40Z" fill="{C["b"]}"/></g>'
           + f'<path d="M20 26 32 12M24 29 36 15M88 12 100 26M84 15 96 29M20 54 32 68M24 51 36 65M88 68 100 54M84 65 '
               f'96 51" stroke="{C["k"]}" stroke-width="3"/>',
    "trap": fill("M0 0 30 26.7V53.3L0 80Z", "k"),
    "crown": fill("M22 32 18 14 28 22 34 10 40 22 50 14 46 32Z", "y"),
    "rays": eight + fill(disc(60, 40, 18), "r") + fill(disc(60, 40, 14), "y"),
    "quarters": rect(0, 0, 60, 40, "w") + rect(60, 0, 60, 40, "r") + rect(0, 40, 60, 40, "b") + rect(60, 40, 60, 40,
            "w") + fill(star(30, 20, 11, .4), "b") + fill(star(90, 60, 11, .4), "r"),
    "skull": fill("M60 10Q80 10 80 30 80 38 74 41V49H46V41Q40 38 40 30 40 10 60 10Z",
                  "w") + fill(disc(52, 30, 5) + disc(68, 30, 5) + "M60 35 63 41H57Z", "k")
             + f'<path d="M34 54 86 70M86 54 34 70" stroke="{C["w"]}" stroke-width="6" stroke-linecap="round"/>',
    "sabre": f'<path d="M34 56H80Q90 56 92 50" stroke="{C["w"]}" stroke-width="4" fill="none"/><path d="M32 22Q36 36 '
    f'44 26T56 26 68 26 80 26 90 22M36 40H86" stroke="{C["w"]}" stroke-width="5" fill="none" stroke-linecap="round"/>',
    "zulu": f'<path d="M-4-2 50 40-4 82" stroke="{C["w"]}" stroke-width="28" fill="none"/><path d="M-4-2 50 40H124'
    f'M50 40-4 82" stroke="{C["g"]}" stroke-width="16" fill="none"/>' + fill("M0 12 36 40 0 68Z", "y") + fill("M0 20 "
    "27 40 0 60Z", "k"),
    "stars": "".join(fill(star(6 + x * 10, 6 + y * 8, 3, .45), "w") for x in range(5) for y in range(5)),
}


def main():
    for name, text in FLAGS.items():
        first, *signs = text.split()
        cloth = (bands(first) if first[0] in "=|" else sign(first)) + "".join(map(sign, signs))
        save(f"flag/{name}",
             f'<svg xmlns="http://www.w3.org/2000/svg" width="{W}" height="{H}"><clipPath id="a"><rect width="{W}" '
             f'height="{H}" rx="8"/></clipPath>'
             f'<g clip-path="url(#a)">{cloth}<path d="M0 0H120V14Q60 30 0 14Z" fill="#fff" fill-opacity=".16"/></g>'
             f'<rect x="1.5" y="1.5" width="{W - 3}" height="{H - 3}" rx="7" fill="none" stroke="{INK}" '
             f'stroke-width="3"/></svg>\n')


if __name__ == "__main__":
    main()
