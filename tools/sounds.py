#!/usr/bin/env python3
"""Writes res/sound: the effects and the three music loops. Needs oggenc (Debian package vorbis-tools).

All sounds are lists of samples made from a few instruments: plucked strings, skins, wood, metal, horn and air.
Name some ("sound40 main") to write only those.
"""
import math
import random
import struct
import subprocess
import sys
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

RATE = 32000
FOLDER = Path(__file__).resolve().parent.parent / "res/sound"
PITCHES = {name: place for place, name in enumerate("C C# D D# E F F# G G# A A# B".split())}


def pitch(note):
    """ "A4" is 440 Hz."""
    return 440 * 2 ** ((PITCHES[note[:-1]] - 9) / 12 + int(note[-1]) - 4)


# Instruments

def string(note, seconds=1.6, dull=0.35, at=0.2):
    """A gut string, pulled aside at a part of its length and let go."""
    period = RATE / pitch(note)
    whole = int(period - dull)
    part = period - dull - whole
    keep = 10 ** (-3 * period / RATE / seconds)
    near, middle, far = keep * (1 - dull) * (1 - part), keep * (dull + part - 2 * dull * part), keep * dull * part
    bend = [min(i / whole / at, (1 - i / whole) / (1 - at)) - 0.5 for i in range(whole)]
    sound = [0.0, 0.0] + bend
    while len(sound) < seconds * RATE:
        last = sound[-whole - 2:]
        sound += [far * a + middle * b + near * c for a, b, c in zip(last, last[1:], last[2:])]
    return fade([x * min(1, i / 50) for i, x in enumerate(sound[2:])], 0.03)  # a finger, not a hammer


def partials(base, seconds, shape):
    """Dying tones; shape lists (times the base, loudness, share of the length)."""
    sound = [0.0] * int(seconds * RATE)
    for times, loud, share in shape:
        turn, decay = 2 * math.pi * base * times / RATE, 0.001 ** (1 / (share * seconds * RATE))
        # A damped oscillator needs no sine for each sample.
        swing, hold, before, now = 2 * decay * math.cos(turn), decay * decay, 0.0, loud * math.sin(turn)
        for i in range(len(sound)):
            sound[i] += now
            before, now = now, swing * now - hold * before
    return fade(sound, 0.005)


def wood(base, seconds=0.12):
    return mix((0, 0.7, partials(base, seconds, [(1, 1, 1), (2.57, 0.5, 0.5), (4.95, 0.25, 0.3)])),
               (0, 0.25, air(0.012, 600, 5000, 0.001)))


def metal(base, seconds=0.7):
    return partials(base, seconds, [(1, 0.5, 1), (2.76, 0.35, 0.7), (5.4, 0.25, 0.4), (8.93, 0.12, 0.2)])


def bell(base, seconds=1.5):
    return partials(base, seconds, [(0.5, 0.3, 1), (1, 0.5, 0.8), (1.19, 0.25, 0.6), (2, 0.25, 0.4), (3.01, 0.1, 0.25)])


def skin(base=70, seconds=0.45):
    """A frame drum played with soft hands: its tone sinks as it dies."""
    sound, turn = [], 0.0
    for i in range(int(seconds * RATE)):
        time = i / RATE
        turn += 2 * math.pi * base * (1 + 0.7 * math.exp(-time * 35)) / RATE
        sound.append(math.sin(turn) * math.exp(-time * 6.5 / seconds))
    return mix((0, 0.9, fade(sound, 0.02)), (0, 0.12, air(0.05, 150, 1200, 0.002)))


def air(seconds, low, high, rise=0.05):
    """Noise between two pitches: cloth, leaves, grain, water, wind."""
    dice, sound, slow, fast = random.Random(int(seconds * 1e4 + low)), [], 0.0, 0.0
    quick, lazy = 1 - math.exp(-2 * math.pi * high / RATE), 1 - math.exp(-2 * math.pi * low / RATE)
    for i in range(int(seconds * RATE)):
        fast += quick * (dice.uniform(-1, 1) - fast)
        slow += lazy * (fast - slow)
        time = i / RATE
        sound.append((fast - slow) * min(1, time / rise) * (1 - time / seconds) ** 2)
    most = max(map(abs, sound))
    return [s / most for s in sound]


def horn(note, seconds=0.9):
    sound, base = [], 2 * math.pi * pitch(note) / RATE
    for i in range(int(seconds * RATE)):
        time = i / RATE
        blown = min(1, time / 0.08) * min(1, (seconds - time) / 0.2)
        turn = base * i + 0.12 * math.sin(2 * math.pi * 5 * time) * min(1, time)
        sound.append(sum(math.sin(turn * k) * blown ** (1 + k / 3) / k ** 1.4 for k in range(1, 8)) * 0.4)
    return sound


# Putting together

def mix(*parts):
    """Each part is (seconds from the start, loudness, sound)."""
    whole = [0.0] * max(int(start * RATE) + len(sound) for start, _, sound in parts)
    for start, loud, sound in parts:
        first = int(start * RATE)
        whole[first:first + len(sound)] = [a + loud * b for a, b in zip(whole[first:], sound)]
    return whole


def row(gap, *sounds, loud=1.0):
    return mix(*((i * gap, loud, sound) for i, sound in enumerate(sounds)))


def strings(notes, gap=0.07, **how):
    return row(gap, *(string(note, **how) for note in notes.split()))


def coins(count, base=2300):
    dice = random.Random(count)
    return mix(*((i * 0.055 + dice.random() * 0.02, 0.6, metal(base * dice.uniform(0.9, 1.25), 0.35))
                 for i in range(count)))


def steps(count, gap, base=110):
    return row(gap, *(mix((0, 0.8, wood(base * (1 + i % 2 * 0.12), 0.1)), (0, 0.3, air(0.07, 300, 2500, 0.003)))
                      for i in range(count)))


def fade(sound, seconds):
    count = min(len(sound), int(seconds * RATE))
    return sound[:len(sound) - count] + [s * (count - i) / count for i, s in enumerate(sound[len(sound) - count:])]


def room(sound, wet, delays=(1187, 1327, 1453, 1609)):
    """A stone hall."""
    hall = [0.0] * len(sound)
    for delay in delays:
        echo = [0.0] * delay
        for start in range(0, len(sound), delay):
            echo += [a + 0.74 * b for a, b in zip(sound[start:start + delay], echo[-delay:])]
        hall = [a + b for a, b in zip(hall, echo[delay:])]
    return [a + wet * b for a, b in zip(sound, hall)]


# What each effect is heard with stands beside it.
EFFECTS = {
    # buildings of the city
    1: lambda: row(0.22, horn("D4", 0.3), horn("A4", 0.7)),                                  # castle
    2: lambda: mix((0, 0.7, coins(4)), (0.1, 0.5, wood(300))),                               # market
    3: lambda: mix((0, 0.5, air(0.25, 1500, 6000)), (0.15, 0.6, bell(660, 1))),              # embassy
    4: lambda: mix((0, 0.5, air(0.3, 2000, 8000, 0.15)), (0.2, 0.6, strings("E5 B5"))),      # college
    5: lambda: row(0.16, wood(140, 0.25), wood(120, 0.3)),                                   # warehouse
    6: lambda: row(0.2, skin(75), skin(75), skin(60, 0.7)),                                  # war hall
    7: lambda: mix((0, 0.5, air(0.35, 400, 3000, 0.1)), (0.15, 0.8, skin(80))),              # camp
    8: lambda: row(0.18, bell(880, 0.8), bell(1175, 1), loud=0.7),                           # hospital
    9: lambda: mix((0, 0.6, metal(1500, 0.4)), (0.12, 0.5, coins(3, 2800))),                 # silver vein
    10: lambda: row(0.28, wood(190, 0.2), wood(180, 0.25)),                                  # forest
    11: lambda: row(0.27, metal(900, 0.4), metal(860, 0.6), loud=0.7),                       # iron vein
    12: lambda: mix((0, 0.6, air(0.5, 1800, 6000, 0.2)), (0.1, 0.4, strings("G4 D5"))),      # farmland
    13: lambda: row(0.06, *(wood(420 + 30 * i, 0.06) for i in range(6))),                    # trap workshop
    14: lambda: horn("G4", 0.7),                                                             # watchtower
    15: lambda: mix((0, 0.8, skin(55, 0.4)), (0.01, 0.4, air(0.2, 200, 1800, 0.005))),       # wall
    16: lambda: mix((0, 0.3, air(0.2, 2500, 9000, 0.12)), (0.08, 0.6, metal(1250, 0.9))),    # barracks
    17: lambda: row(0.13, *(wood(base, 0.09) for base in (260, 220, 290, 240))),             # stable
    18: lambda: mix((0, 0.7, string("D3", 0.5)), (0.03, 0.5, air(0.3, 1500, 7000, 0.02))),   # archery range
    19: lambda: mix((0, 0.8, wood(130, 0.2)), (0.2, 0.8, wood(120, 0.2)),
                    (0.42, 0.5, metal(700, 0.4))),                                           # siege workshop
    20: lambda: steps(4, 0.2),                                                               # square
    21: lambda: mix((0, 0.35, air(0.8, 900, 5000, 0.2)),
                    (0.1, 0.5, strings("A5 E6 C6", 0.12, seconds=0.7))),                     # fountain
    25: lambda: mix((0, 0.6, wood(170, 0.2)), (0.15, 0.5, strings("D4 A4"))),                # the hidden building
    57: lambda: mix((0, 0.5, metal(1900, 0.2)), (0.08, 0.4, wood(320)),
                    (0.15, 0.7, strings("D4 F4 A4 D5"))),                                    # tavern
    # the hand on buttons, tiles and cells
    22: lambda: row(0.12, air(0.16, 300, 2500, 0.04), air(0.2, 250, 2000, 0.05), loud=0.7),  # the troops' flag
    23: lambda: mix((0, 0.8, wood(260)), (0.02, 0.5, string("A3", 0.7))),                    # deeds
    24: lambda: mix((0, 0.5, wood(200, 0.2)), (0.12, 0.6, bell(990, 0.8))),                  # the ship's gift
    40: lambda: wood(330, 0.1),                                                              # press
    43: lambda: wood(620, 0.04),                                                             # slider
    46: lambda: row(0.17, wood(210, 0.15),
                    mix((0, 0.7, wood(190, 0.2)), (0, 0.4, metal(1100, 0.5)))),              # build
    49: lambda: mix((0, 0.7, wood(280)), (0.01, 0.4, string("D4", 0.6))),                    # the footer
    50: lambda: mix((0, 0.7, skin(95, 0.2)), (0, 0.3, air(0.15, 800, 5000, 0.03))),          # a tile of the world
    52: lambda: wood(440, 0.08),                                                             # a cell
    53: lambda: row(0.07, wood(300, 0.08), wood(220, 0.12)),                                 # back, close
    54: lambda: skin(105, 0.15),                                                             # empty ground
    # harvests and gifts
    27: lambda: mix((0, 0.6, air(0.35, 2200, 7000, 0.08)), (0.06, 0.6, strings("C5 E5"))),   # food
    28: lambda: row(0.09, wood(240), wood(200), wood(270)),                                  # wood
    29: lambda: row(0.1, metal(1050, 0.35), metal(1300, 0.5), loud=0.7),                     # iron
    30: lambda: coins(5, 2700),                                                              # silver
    31: lambda: mix((0, 0.6, coins(6)), (0.1, 0.6, strings("G4 B4 D5"))),                    # gold
    36: lambda: mix((0, 0.4, coins(3)), (0, 0.8, strings("D4 A4 D5 F#5"))),                  # claim, hire, unlock
    37: lambda: mix((0, 0.6, air(0.9, 2000, 7000, 0.2)),
                    (0.1, 0.7, strings("C4 E4 G4 C5", 0.1))),                                # much food
    38: lambda: row(0.1, *(wood(base, 0.14) for base in (230, 200, 260, 190, 220, 170))),    # much wood
    39: lambda: coins(12),                                                                   # much gold
    47: lambda: strings("D4 F#4 A4 D5 F#5", 0.09),                                           # done
    # troops
    32: lambda: mix((0, 0.8, steps(4, 0.16)), (0.5, 0.5, metal(1250, 0.8))),                 # infantry
    33: lambda: row(0.1, *(wood(base, 0.08) for base in (260, 220, 290) * 2)),               # cavalry
    34: lambda: row(0.15, *(mix((0, 0.7, string("E3", 0.4)), (0.02, 0.5, air(0.25, 1500, 7000, 0.02)))
                            for _ in range(2))),                                             # archers
    35: lambda: mix((0, 0.5, row(0.05, *(wood(150 + 12 * i, 0.06) for i in range(6)))),
                    (0.35, 1, skin(50, 0.6))),                                               # siege
    41: lambda: mix((0, 0.8, row(0.3, horn("D4", 0.35), horn("A4", 0.9))),
                    (0, 0.6, row(0.3, *[skin()] * 3))),                                      # a march sets out
    42: lambda: row(0.11, skin(85, 0.2), skin(85, 0.2), skin(65, 0.5)),                      # the march is made ready
    44: lambda: mix((0, 0.6, bell(440, 2)),
                    (0.1, 0.7, strings("A3 D4 F#4 A4 D5 F#5 A5", 0.06))),                    # a castle appears
    45: lambda: mix((0, 0.8, skin(60)), (0.05, 0.5, metal(1400, 0.5)),
                    (0.3, 0.5, metal(1150, 0.7)), (0.3, 0.8, skin(55))),                     # attack
    55: lambda: mix((0, 0.8, row(0.35, *[skin(60, 0.5)] * 8)), (0, 0.5, horn("D4", 1.2)),
                    (0.2, 0.5, row(0.3, *[air(0.7, 1200, 6000, 0.2)] * 6)),
                    (0.9, 0.4, row(0.4, *(metal(base, 0.5) for base in (1400, 1150, 1500, 1250))))),  # a battle
}

# Music: a line is "note.length" in eighths ("-" rests); chords are one a bar.
CHORDS = {"Dm": "D3 A3 D4 F4", "F": "F3 C4 F4 A4", "C": "C3 G3 C4 E4", "Am": "A2 E3 A3 C4", "G": "G2 D3 G3 B3",
          "Em": "E3 B3 E4 G4", "D": "D3 A3 D4 F#4", "Bm": "B2 F#3 B3 D4"}
MUSIC = {
    "main": {  # the home city: a slow dance in three
        "eighth": 0.31, "bar": 6, "picking": (0, 2, 3, 2, 3, 1), "drums": {0: 0.33, 4: 0.16, 5: 0.1},
        "chords": "Dm F C Am Dm F C Dm F C Dm Am F G Am Dm Dm C G Dm F C Am Dm",
        "line": "A4.2 D5.2 E5.2 F5.3 E5 D5.2 E5.3 D5 C5.2 A4.4 G4 A4 A4.2 D5.2 E5.2 F5.3 G5 F5.2 E5.2 D5.2 C5.2 D5.6 "
                "A5.3 G5 F5.2 G5.3 F5 E5.2 F5.3 E5 D5.2 E5.4 C5.2 A5.3 G5 F5.2 G5.3 A5 B5.2 A5.2 G5 F5 E5.2 D5.6 "
                "D5.4 A4.2 E5.4 C5.2 D5.4 B4.2 A4.6 C5.4 A4.2 G4.4 C5.2 E5.3 D5 C5.2 D5.6"},
    "world": {  # the open land: a wide step in four
        "eighth": 0.36, "bar": 8, "picking": (0, -1, 1, 2, 3, -1, 2, 1), "drums": {0: 0.4, 3: 0.14, 4: 0.28, 7: 0.14},
        "chords": "Am G Am Em F G Am Am C G Am Em F G Em Am",
        "line": "A4.4 C5.2 B4.2 B4.3 A4 G4.4 A4.4 E5.2 D5.2 E5.8 F5.3 E5 D5.2 C5.2 D5.3 C5 B4.2 G4.2 A4.8 -.8 "
                "E5.4 G5.2 E5.2 D5.3 E5 D5.2 B4.2 C5.4 A4.4 B4.6 G4.2 A4.3 B4 C5.4 D5.3 C5 B4.4 G4.4 B4.4 A4.8"},
    "loading": {  # before the gates: a harp alone, with a far drum
        "eighth": 0.33, "bar": 8, "picking": (0, 1, 2, 3, 2, 3, 2, 1), "drums": {0: 0.3},
        "chords": "G D Em C G D C G Em Bm C D",
        "line": "B4.4 D5.4 A4.6 F#4.2 G4.4 B4.4 E5.8 D5.4 B4.4 A4.4 D5.4 E5.3 D5 C5.4 B4.8 "
                "G5.4 E5.4 F#5.4 D5.4 E5.3 D5 C5.4 D5.8"},
}


def play(song):
    """One round of the loop, left and right; what rings on at its end is heard at its start."""
    eighth, bar, chords = song["eighth"], song["bar"], song["chords"].split()
    length = int(len(chords) * bar * eighth * RATE)
    left, right = [0.0] * length, [0.0] * length
    dice, made = random.Random(1), {}

    def put(time, loud, side, key, make):
        if key not in made:
            made[key] = make()
        start = int((time + dice.uniform(0, 0.012)) * RATE) % length  # hands are never quite together
        for channel, share in ((left, 1 - side), (right, side)):
            for first, part in ((start, made[key][:length - start]), (0, made[key][length - start:])):
                channel[first:first + len(part)] = [a + loud * share * b for a, b in zip(channel[first:], part)]

    for place, chord in enumerate(chords):
        for beat in range(bar):
            time, picked = (place * bar + beat) * eighth, song["picking"][beat]
            if picked >= 0:
                note = CHORDS[chord].split()[picked]
                put(time, 0.5 if beat == 0 else 0.3, 0.35, note, lambda: string(note, 2.4, 0.45, 0.3))
            if beat in song["drums"]:
                put(time, song["drums"][beat], 0.5, "drum", skin)
    eighths = 0
    for word in song["line"].split():
        note, _, count = word.partition(".")
        if note != "-":
            put(eighths * eighth, 0.6, 0.62, "line " + note, lambda: string(note, 2.8, 0.3, 0.15))
        eighths += int(count or 1)
    assert eighths == len(chords) * bar, f"the line has {eighths} eighths, the chords {len(chords) * bar}"
    # The hall hears two rounds; the second starts with the echo of the first.
    return (room(left * 2, 0.05)[length:], room(right * 2, 0.05, (1223, 1361, 1493, 1571))[length:])


def write(path, channels, quality, loud):
    """loud is that of its loudest twentieth of a second, so that a horn doesn't drown a knock."""
    span = RATE // 20
    loudest = max(math.hypot(*channels[0][i:i + span]) for i in range(0, len(channels[0]), span)) / span ** 0.5
    peak = max(max(map(abs, channel)) for channel in channels)
    scale = 32767 * min(0.8 / peak, loud / loudest)
    samples = [int(sample * scale) for frame in zip(*channels) for sample in frame]
    path.parent.mkdir(parents=True, exist_ok=True)
    subprocess.run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(channels)), "-R", str(RATE), "-s", "1",
                    "-q", str(quality), "-o", path, "-"], input=struct.pack(f"<{len(samples)}h", *samples), check=True)


def make(name):
    if name in MUSIC:
        write(FOLDER / f"music/{name}.ogg", play(MUSIC[name]), 1, 0.11)
    else:
        sound = EFFECTS[int(name.removeprefix("sound"))]()
        write(FOLDER / f"effect/{name}.ogg", [fade(room(sound + [0.0] * (RATE // 5), 0.03), 0.15)], 2, 0.14)


if __name__ == "__main__":
    with ProcessPoolExecutor(4) as workers:
        list(workers.map(make, sys.argv[1:] or [*MUSIC, *(f"sound{number}" for number in EFFECTS)]))
