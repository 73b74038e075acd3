"""Stars and a violet nebula along the band of the galaxy."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, enlarged, write_panorama

WIDTH = 4096


def band(x, y, z):
    return np.exp(-((y * .86 - x * .42 - z * .22 + .05) / .3) ** 2)


def nebula():
    x, y, z = directions(WIDTH // 2)
    bend = clouds(x * 2, y * 2, z * 2, 1, 3) * 1.4
    gas = smooth(.36, .8, clouds(x * 2.6 + bend, y * 2.6 - bend, z * 2.6, 2, 6, .56)) * (.12 + band(x, y, z))
    dust = smooth(.5, .68, clouds(x * 5 - bend, y * 5 + bend, z * 5, 3, 5, .58))
    tint = mixed((.018, .075, .16), (.15, .035, .22), smooth(.35, .62, clouds(x * 1.4, y * 1.4, z * 1.4, 7, 2)))
    light = tint * gas[..., None] + np.array((.17, .08, .10)) * (gas ** 3)[..., None]
    return light * (1 - .8 * dust)[..., None] + (.0025, .004, .012)


def add_stars(light):
    dice, (x, y, z) = np.random.default_rng(3), directions(WIDTH)
    # The rows near the poles cover little of the sky, and would smear their stars.
    chance = .0011 * (1 - y * y) * (.5 + 1.3 * band(x, y, z))
    rows, columns = np.nonzero(dice.random(x.shape) < chance)
    shine = mixed((.65, .78, 1), (1, .85, .68), dice.random(len(rows))) * (.04 + dice.random((len(rows), 1)) ** 7)
    light[rows, columns] += shine
    return light


write_panorama("space", add_stars(enlarged(nebula())), 86)
