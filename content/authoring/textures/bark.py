"""Bark, a metre wide and two high, that has torn into ridges. It is nearly grey, since the corners of a trunk give the colour."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 512


def ridges(across, along, seed, wide):
    """Where the bark stands, from 0 in its cracks to 1: they run up, part and meet again."""
    return smooth(0, wide, np.abs(tiling(SIZE, across, along, seed)))


plates = ridges(13, 3.4, 1, .5) * (.55 + .45 * ridges(26, 7, 2, .45))
# Each ridge has broken across into scales.
scales = 1 - smooth(.1, .02, np.abs(tiling(SIZE, 9, 30, 3))) * smooth(-.2, .5, tiling(SIZE, 16, 10, 4)) * .55
fibres, grain = tiling(SIZE, 130, 9, 5), tiling(SIZE, 200, seed=6)
heights = plates * scales + fibres * .03 + grain * .02
light = .12 + heights * .6 + tiling(SIZE, 4, 3, 7) * .03 + fibres * .02 + grain * .02
colour = mixed((.92, .97, 1.06), (1.05, 1, .94), smooth(-1.5, 1.5, tiling(SIZE, 8, 4, 8))) * np.clip(light, .05, 1)[..., None]
images.write(output("bark.jpg"), images.to_screen(colour), 80)
images.write(output("bark-normal.jpg"), images.normals_of(heights, 2.2), 78)
