"""Five skies without air: three nebulae, the neighbourhood of a giant, and a belt of asteroids."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, enlarged, write_panorama

WIDTH = 4096
x, y, z = directions(WIDTH // 2)
WAYS = np.dstack(directions(WIDTH))
BEND = clouds(x * 2.4, y * 2.4, z * 2.4, 1, 3) * 1.6
GAS = clouds(x * 3 + BEND, y * 3 - BEND, z * 3, 2, 6, .58)
DUST = clouds(x * 5 - BEND, y * 5 + BEND, z * 5, 3, 5, .6)


def from_middle(*way):
    """Radians from that direction."""
    a, b, c = np.divide(way, np.linalg.norm(way))
    return np.arccos(np.clip(x * a + y * b + z * c, -1, 1))


def nebula(shape, thin, dense, heart, turn):
    gas, dust = (np.roll(field, turn, 1) for field in (GAS, DUST))
    bright = smooth(.25, .85, gas) * (.12 + shape) * (1 - .85 * smooth(.5, .66, dust))
    stops = [(.002, .003, .007), thin, dense, heart]
    return np.dstack([np.interp(bright, (0, .18, .5, 1), channel) for channel in zip(*stops)])


def starry(light, seed):
    light, dice, up = enlarged(light.astype(np.float32)), np.random.default_rng(seed), WAYS[..., 1]
    stars = dice.random(up.shape) < .0011 * (1 - up * up)
    light[stars] += mixed((.65, .78, 1), (1, .85, .68), dice.random(stars.sum())) * (.04 + dice.random((stars.sum(), 1)) ** 7)
    return light


def with_asteroids(light):
    """Lumps along the belt, lit from the upper left; the small ones first, since they are far."""
    dice, pixels = np.random.default_rng(9), WIDTH / np.pi / 2
    for radius in np.sort(1.5 + 46 * dice.random(900) ** 14 + 4 * dice.random(900) ** 3):
        turn, reach = dice.uniform(-np.pi, np.pi), int(radius * 1.6) + 2
        rise = np.arctan(.42 * np.cos(turn) + .12) + dice.normal(0, .06 + radius * .002)
        v, u = np.mgrid[-reach:reach, -reach:reach] / radius
        lumps = clouds(u * 1.1 + 9, v * 1.1 + 9, turn * 5 + 16, 4, 4)
        dome = 1 - (u * u * dice.uniform(.7, 1.5) + v * v) - (lumps - .5) * 1.5
        down, right = np.gradient(np.sqrt(np.maximum(dome, 0)) + lumps * .5, 1 / radius)
        lit = np.clip((right * .75 + down * .45 + .3) / np.sqrt(1 + right ** 2 + down ** 2), .02, 1)
        part = np.ix_(np.arange(-reach, reach) + int((np.pi / 2 - rise) * pixels), (np.arange(-reach, reach) + int((turn + np.pi) * pixels)) % WIDTH)
        light[part] = mixed(light[part], np.multiply.outer(lit, (.34, .28, .23)), smooth(0, 2.5 / radius, dome))
    return light


RIVER = np.exp(-((y * .8 + x * .5 - z * .3 - .1) / .3) ** 2)
SHELL = np.exp(-((from_middle(.2, .55, .8) - .5) / .17) ** 2) + .4 * np.exp(-(from_middle(-.6, .4, -.7) / .6) ** 2)
BLAZE = np.exp(-(from_middle(-.3, .35, .9) / .75) ** 2) + .6 * np.exp(-(from_middle(.8, .3, -.5) / .5) ** 2)
BELT = np.exp(-((y - (.42 * z + .12 * np.hypot(x, z))) / .16) ** 2)

write_panorama("deep-blue", starry(nebula(RIVER, (.006, .02, .09), (.025, .14, .4), (.4, .66, .9), 0), 1), 84)
write_panorama("deep-green", starry(nebula(SHELL, (.003, .035, .04), (.025, .22, .12), (.55, .75, .3), 500), 2), 84)
write_panorama("deep-red", starry(nebula(BLAZE, (.05, .005, .02), (.3, .03, .03), (.9, .42, .14), 1100), 3), 84)
write_panorama("planet-b", starry(nebula(RIVER[:, ::-1] * .6, (.018, .012, .06), (.13, .06, .22), (.6, .4, .5), 1500), 4), 84)
write_panorama("asteroids", with_asteroids(starry(nebula(BELT * .7, (.02, .018, .02), (.11, .08, .055), (.4, .3, .2), 800), 5)), 84)
