"""Two views from orbit: over Boreal's ice by day, and over an ocean at the edge of night."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, write_panorama

x, y, z = directions(2048)


def orbit(name, below, size, sun, sea, land, air, seed):
    """The planet lies in the direction `below`; `size` is its radius, where its middle is 1 away."""
    below, ways = np.array(below) / np.linalg.norm(below), np.dstack([x, y, z])
    toward = ways @ below
    past = np.where(toward > 0, np.sqrt(np.maximum(1 - toward ** 2, 0)), 1) - size
    surface = (ways * (toward - np.sqrt(np.maximum(size ** 2 - 1 + toward ** 2, 0)))[..., None] - below) / size
    u, v, w = np.moveaxis(surface + 3, 2, 0)
    ground = mixed(sea, land, smooth(.49, .53, clouds(u * 5, v * 5, w * 5, seed, 6, .58)))
    ground = mixed(ground, (.85, .87, .9), smooth(.52, .72, clouds(u * 7, v * 13, w * 7, seed + 1, 5, .6)) * .85)
    day = smooth(-.15, .5, surface @ np.array(sun))[..., None]
    planet = mixed(ground, air, np.exp(np.minimum(past, 0) * 16) * .75) * (day + .012)

    dust = smooth(.35, .8, clouds(x * 3 + 9, y * 3 + 9, z * 3 + 9, seed + 2, 4)) * np.exp(-((x * .7 + y * .6 - z * .3) * 3.5) ** 2)
    stars = smooth(.998, 1, np.random.default_rng(seed).random(y.shape) + dust * .002 - y ** 4 * .0015) ** 4 * .5
    space = (stars + .001)[..., None] + dust[..., None] * (.014, .016, .03) + np.array(air) * np.exp(-np.maximum(past, 0) * 130)[..., None] * (day + .04)
    write_panorama(name, mixed(space, planet, smooth(.001, -.001, past)))


orbit("orbit1", (0, -.92, .39), .9, (.3, .9, .3), (.02, .13, .3), (.6, .7, .8), (.25, .55, 1), 20)
orbit("orbit2", (.6, -.25, .76), .66, (-.85, .45, .27), (.005, .05, .14), (.2, .17, .07), (.2, .5, .85), 30)
