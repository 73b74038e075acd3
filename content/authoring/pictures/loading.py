"""The six sides around the player's head while a scene loads: high above the planet ahead, at sunrise, or only stars."""

from typing import NamedTuple

import numpy as np

import images
from noise import clouds, mixed, smooth
from output import output

# Forward, right and up of each side. A window shows only the front, so that is the sharpest.
SIDES = {"front": ((0, 0, 1), (1, 0, 0), (0, 1, 0), 1536), "right": ((1, 0, 0), (0, 0, -1), (0, 1, 0), 768),
         "back": ((0, 0, -1), (-1, 0, 0), (0, 1, 0), 768), "left": ((-1, 0, 0), (0, 0, 1), (0, 1, 0), 768),
         "top": ((0, 1, 0), (1, 0, 0), (0, 0, -1), 768), "bottom": ((0, -1, 0), (1, 0, 0), (0, 0, 1), 768)}


def unit(*vector):
    return np.array(vector, np.float32) / np.linalg.norm(vector)


class World(NamedTuple):
    """A planet's lowlands, its heights, and what drifts over them."""
    low: tuple
    high: tuple
    drift: tuple
    seed: int
    size: float      # of its lands: the higher, the smaller
    stretch: float   # how much flatter than wide they are, as wind leaves them
    coast: tuple     # where the lowlands end and the heights begin
    relief: float
    cracks: float = 0
    cloudy: float = .75


# In space there is none.
PLANETS = {"titan": World((.26, .07, .03), (.74, .36, .15), (.88, .72, .55), 26, 6, 2.6, (.3, .66), 1.1, 0, .5),
           "boreal": World((.03, .17, .36), (.72, .84, .93), (.95, .97, 1), 126, 8, 1, (.4, .47), .7, .8, .45),
           "zephyr": World((.012, .14, .17), (.46, .07, .1), (.88, .74, .62), 226, 11, 1, (.49, .52), 1.3, 0, .85), "space": None}

PLANET, RADIUS = unit(-.2, -.78, .6), .8
SUN = unit(.52, .13, .84)
# Brighter from above than the sun alone would make it.
DAYLIGHT = unit(.55, .5, .5)


def directions(forward, right, up, size):
    across = (np.arange(size, dtype=np.float32) + .5) / size * 2 - 1
    rays = np.float32(forward) + across[None, :, None] * np.float32(right) - across[:, None, None] * np.float32(up)
    return rays / np.linalg.norm(rays, axis=2, keepdims=True)


def nebula(rays):
    x, y, z = np.moveaxis(rays, 2, 0)
    band = np.exp(-((y * .8 + x * .45 - z * .12) / .34) ** 2)
    bend = clouds(x * 2, y * 2, z * 2, 21, 3) * 1.5
    gas = smooth(.34, .8, clouds(x * 3 + bend, y * 3 - bend, z * 3, 22, 6, .56)) * (.1 + band)
    tint = mixed((.008, .085, .11), (.09, .025, .15), smooth(.38, .62, clouds(x * 1.6, y * 1.6, z * 1.6, 23, 2)))
    return tint * gas[..., None] + (.002, .004, .01)


def stars(rays, forward, right, up):
    size, dice = len(rays), np.random.default_rng(24)
    light = np.zeros_like(rays)
    places = dice.normal(size=(9000, 3))
    shines = mixed((.65, .78, 1), (1, .85, .68), dice.random(len(places))) * (.05 + dice.random((len(places), 1)) ** 9)
    for place, shine in zip(places / np.linalg.norm(places, axis=1, keepdims=True), shines):
        if place @ forward > .5:
            column, row = ((np.array((place @ right, -place @ up)) / (place @ forward) + 1) / 2 * size).astype(int)
            near = np.s_[max(row - 3, 0):max(row + 4, 0), max(column - 3, 0):max(column + 4, 0)]
            light[near] += np.exp(-((rays[near] - place) ** 2).sum(2) / .0011 ** 2)[..., None] * shine
    return light


def sun(rays):
    away = np.linalg.norm(rays - SUN, axis=2)[..., None]
    return np.exp(-(away / .012) ** 2) * 4 + np.array((1, .68, .4)) * (.0005 / (away ** 2 + .0005) + .06
                                                                       * np.exp(-away * 6))


def ground(normals, world):
    seed = world.seed

    def land(places):
        x, y, z = np.moveaxis(places * world.size, 2, 0)
        y = y * world.stretch
        bend = clouds(x * .8, y * .8, z * .8, seed, 3) * 1.6
        return clouds(x + bend, y, z - bend, seed + 1, 8, .58)
    heights = land(normals)
    colour = mixed(world.low, world.high, smooth(*world.coast, heights))
    # Slopes that face the sun are brighter than those behind them.
    slope = (heights - land(normals + SUN * np.float32(.004))) * 9 * world.relief
    colour = colour * np.clip(1 + slope * smooth(world.coast[0] - .03, world.coast[1], heights), .35, 1.7)[..., None]

    x, y, z = np.moveaxis(normals, 2, 0)
    if world.cracks:
        cracks = np.abs(clouds(x * 16, y * 16, z * 16, seed + 2, 6, .5) - .5)
        colour = mixed(colour, world.low, (1 - smooth(.002, .016, cracks)) * world.cracks)
    bend = clouds(x * 7, y * 7, z * 7, seed + 3, 3) * 1.6
    drift = smooth(.5, .74, clouds(x * 6 - bend, y * 20 + bend, z * 12, seed + 4, 8, .6))
    return mixed(colour, world.drift, drift * world.cloudy)


def planet(rays, world, space):
    along = rays @ PLANET
    # How far above the ground each ray passes; below 0 it meets it.
    height = np.where(along > 0, np.sqrt(np.maximum(1 - along ** 2, 0)), 1) - RADIUS
    depth = along - np.sqrt(np.maximum(RADIUS ** 2 - 1 + along ** 2, 0))
    normals = (rays * depth[..., None] - PLANET) / RADIUS
    day = smooth(-.25, .75, normals @ DAYLIGHT)[..., None]

    light = mixed(ground(normals, world) * (day + (.012, .018, .04)), space, smooth(-.0008, .0008, height))
    air = np.where(height > 0, np.exp(-np.abs(height) / .006), np.exp(-np.abs(height) / .016))[..., None]
    return light * (1 - .6 * air) + air * np.array((.2, .52, .72)) * (.12 + day)


def side(world, forward, right, up, size):
    rays = directions(forward, right, up, size)
    light = nebula(rays) + stars(rays, forward, right, up)
    if world:
        light = planet(rays, world, light)
    grain = np.random.default_rng(1).normal(0, .002, (size, size, 1))
    return images.to_screen(light + sun(rays)) + grain


for name, view in SIDES.items():
    if name in ("back", "top"):    # the same above all of them
        images.write(output(f"loading-{name}.jpg"), side(None, *view), 86)
        continue
    for place, world in PLANETS.items():
        images.write(output(f"loading-{place}-{name}.jpg"), side(world, *view), 86)
