"""Sand and stone that repeat on all sides. Their colours are nearly white: the material gives the tint."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output


def write_set(name, shade, heights, steepness):
    half = (shade[::2, ::2] + shade[1::2, ::2] + shade[::2, 1::2] + shade[1::2, 1::2]) / 4
    images.write(output(f"{name}.jpg"), images.to_screen(half), 82)
    images.write(output(f"{name}-normal.jpg"), images.normals_of(heights, steepness), 86)


def sand(size=1024):
    """Ripples that wind, fork and fade, with one gentle side and one steep."""
    row, column = np.mgrid[0:size, 0:size] / size

    def ripples(count, slant, seed):
        phase = row * count + column * slant + tiling(size, 3, seed=seed) * .5 + tiling(size, 11, 7, seed + 1) * .14
        share = phase - np.floor(phase)
        return smooth(0, 1, np.minimum(share / .66, (1 - share) / .34))
    other = smooth(-.7, .7, tiling(size, 5, 4, 5))
    waves = ripples(30, 3, 1) * (1 - other) + ripples(33, 5, 1) * other
    strength = .15 + .85 * smooth(-1.2, 1, tiling(size, 3, seed=6))
    grain = tiling(size, 420, seed=7)
    # The sun stands low: any steeper, and the far side of each ripple is black.
    heights = waves * strength * .3 + tiling(size, 6, seed=8) * .3 + grain * .009
    shade = mixed((.80, .76, .72), (.96, .96, .96), .5 + (waves - .5) * strength * .4) * (1 + grain * .035)[..., None]
    write_set("sand", shade, heights, 3.0)


def stone(size=512):
    """Level beds, flaking."""
    beds = tiling(size, 2.5, 34, 1)
    flakes = np.round(tiling(size, 9, 16, 2) * 1.2) * .35 + tiling(size, 50, seed=3) * .12
    shade = mixed((.70, .64, .62), (.98, .98, .98), smooth(-1.6, 1.2, beds + flakes))
    write_set("stone", shade, beds * .5 + flakes, .6)


sand()
stone()
