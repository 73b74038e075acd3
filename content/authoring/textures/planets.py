"""Maps of the worlds that stand in our skies."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, write_panorama


def with_clouds(ground, x, y, z, seed, cover):
    whirl = clouds(x * 3, y * 3, z * 3, seed, 3) * 2.2
    veil = clouds(x * 3.4 + whirl, y * 8 + whirl * .8, z * 3.4 - whirl, seed + 1, 6, .58)
    return mixed(ground, (.92, .91, .9), smooth(.66 - cover, .84 - cover, veil) * .9)


def ochre():
    """The desert world, with what is left of its seas."""
    x, y, z = directions(2048)
    bend = clouds(x * 2.5, y * 2.5, z * 2.5, 31, 3) * 1.5
    land = clouds(x * 3 + bend, y * 7 + bend, z * 3, 33, 7, .56)
    ground = mixed((.30, .10, .04), (.82, .47, .21), smooth(.34, .6, land))
    level = clouds(x * 2.6, y * 2.6, z * 2.6, 35, 7, .56)
    ground = mixed(ground, (.85, .7, .5), smooth(.42, .385, level))
    ground = mixed(ground, mixed((.008, .07, .12), (.04, .3, .3), smooth(.33, .385, level)), smooth(.39, .382, level))
    return with_clouds(ground, x, y, z, 37, .13)


def frozen():
    """The snow world: cracked ice around dark water."""
    x, y, z = directions(2048)
    level = clouds(x * 2.4, y * 2.4, z * 2.4, 52, 7, .58) + np.abs(y) ** 3 * .2
    water = mixed((.004, .025, .11), (.02, .24, .42), smooth(.38, .51, level))
    cracks = smooth(.022, 0, np.abs(clouds(x * 8, y * 8, z * 8, 54, 5, .55) - .5))
    ice = mixed(mixed((.3, .52, .72), (.8, .87, .94), smooth(.51, .62, level)), (.12, .32, .55), cracks * .55)
    return with_clouds(mixed(water, ice, smooth(.505, .515, level)), x, y, z, 57, .12)


def pale():
    """A dead moon."""
    x, y, z = directions(1024)
    ground = mixed((.36, .32, .33), (.72, .67, .62), smooth(.35, .6, clouds(x * 2.5, y * 2.5, z * 2.5, 12, 6, .58)))
    dice = np.random.default_rng(8)
    for middle in dice.normal(size=(70, 3)):
        a, b, c = middle / np.linalg.norm(middle)
        far = np.sqrt((x - a) ** 2 + (y - b) ** 2 + (z - c) ** 2) / (.025 + .14 * dice.random() ** 3)
        ground *= (1 - .22 * smooth(.95, .6, far) + .2 * np.exp(-((far - 1) * 6) ** 2))[..., None]
    return ground


for world in (ochre, frozen, pale):
    write_panorama(world.__name__, world(), 84)
