"""Draws a land as the player sees it at a glance: the diamond of the whole map."""
import numpy as np
from PIL import Image
from scipy import ndimage

from land import *

SEA = 46, 128, 176
COLOURS = {MEADOW: (152, 199, 85), HEATH: (163, 168, 92), STEPPE: (224, 194, 114), SNOW: (236, 244, 248),
           FOREST: (108, 160, 66), STONE: (182, 164, 138), SOIL: (106, 84, 70)}
WOODS = {LEAFWOOD: (74, 128, 48), MIXEDWOOD: (66, 116, 50), PINEWOOD: (52, 104, 66), SNOWWOOD: (128, 160, 160),
         SCREE: (172, 154, 128), ROCKS: (150, 134, 114), PEAKS: (246, 248, 250)}


def colours(land):
    """A colour a tile, lit from the upper left."""
    size = land.size
    level = land.level[:-1, :-1].astype(float)
    soft = lambda field, wide: ndimage.gaussian_filter(field.astype(float), wide)
    tones = np.array([COLOURS[k] for k in range(7)], float)[land.ground[:-1, :-1]]
    for first, tone in WOODS.items():
        tones[(land.thing >= first) & (land.thing < first + FOUR)] = tone
    tones *= np.clip(1 + 0.16 * (soft(np.roll(level, -1, 1), 0.8) - soft(np.roll(level, 1, 1), 0.8)), 0.75, 1.25)[..., None]
    wet = level < PLAIN
    sea = np.clip(ndimage.distance_transform_edt(wet) / 40, 0, 1)[..., None] ** 0.6
    tones = np.where(wet[..., None], (112, 204, 222) * (1 - sea) + np.array(SEA) * sea, tones)
    tones[(land.river > 0) & ~wet] = (98, 190, 216)
    tones[(land.road > 0) & ~wet] = tones[(land.road > 0) & ~wet] * 0.35 + np.array((240, 212, 150)) * 0.65
    shore = ndimage.binary_dilation(wet) & ~wet
    tones[shore] = tones[shore] * 0.6 + np.array((120, 84, 52)) * 0.4
    return tones.reshape(size, size, 3)


def paint(land, path, across, down, around=SEA):
    """`around` is the colour past the edge."""
    fine = 2
    tones = colours(land)
    v, u = np.mgrid[0 : down * fine, 0 : across * fine].astype(np.float32) / fine
    low = (v - (down - across / 2) / 2) * 2 / across * land.size
    side = (u / across - 0.5) * land.size
    x, y = low + side, low - side
    inside = (x >= 0) & (y >= 0) & (x < land.size) & (y < land.size)
    at = lambda a: np.clip(a, 0, land.size - 1).astype(int)
    picture = tones[at(y), at(x)]
    picture[~inside] = around
    image = Image.fromarray(np.clip(picture, 0, 255).astype(np.uint8)).resize((across, down), Image.LANCZOS)
    image.save(path, quality=88)
