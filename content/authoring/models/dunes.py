"""The ground of the desert: level for 32 m around its middle, then dunes, and a long ridge ahead. "scree" is
the stones that lie on it."""

import math
import random

import numpy as np

from glb import clear_scene, write_glb
from kit import Model
from land import add_land, ring_faces
from noise import clouds, mixed, smooth

AROUND = 176


def height(x, y):
    far = np.hypot(x, y)
    # The wind blows from the left: dunes rise slowly and break off behind a winding crest.
    phase = (x * .8 + y * .45) / 46 + clouds(x / 60, y / 60, seed=8, octaves=2) * 1.9
    slope = phase - np.floor(phase)
    crests = np.minimum(slope / .68, (1 - slope) / .32) ** 1.5 * (.35 + clouds(x / 70, y / 70, seed=4, octaves=1))
    dunes = crests * 6.5 + clouds(x / 90, y / 90, seed=3, octaves=2) * 5 - 2.2
    ridge = np.exp(-((y - 96 - 7 * np.sin(x * .03)) / 17) ** 2) * 8.5 * smooth(170, 70, np.abs(x))
    open_field = 1 - .7 * smooth(55, 20, np.abs(x)) * smooth(0, 20, y) * smooth(150, 110, y)
    return smooth(32, 85, far) * (dunes * open_field + ridge) + smooth(180, 600, far) * 14


def dunes():
    radii = np.concatenate([[0], np.arange(3, 32, 2.4), np.geomspace(32, 150, 62), np.geomspace(155, 800, 30)])
    angles = np.linspace(0, math.tau, AROUND, endpoint=False)
    x, y = radii[:, None] * np.sin(angles), radii[:, None] * np.cos(angles)
    z = height(x, y)
    hollow = (height(x + 7, y) + height(x - 7, y) + height(x, y + 7) + height(x, y - 7)) / 4 - z
    pale = smooth(.3, .7, clouds(x / 13, y / 9, seed=11, octaves=3) - hollow * .3)
    add_land("Dunes", np.dstack([x, y, z]), ring_faces(len(radii), AROUND), mixed((.8, .72, .66), (1, 1, 1), pale),
             "Sand", (.6, .31, .125))


def scree():
    """In loose groups, and none where the player starts."""
    dice, stones, shades = random.Random(5), Model("stones"), []
    for group in range(64):
        angle, far = group * 2.4, 6 + 60 * (group / 64) ** 1.6
        for number in range(dice.randint(2, 5)):
            size = dice.uniform(.05, .16) * (1 + far / 22) * (1.7 if number == 0 else 1)
            x, y = (way(angle) * far + dice.gauss(0, .45 + far * .02) for way in (math.sin, math.cos))
            stones.rock((size * 1.5, size, size * .8), (x, y, float(height(np.array(x), np.array(y))) + size * .08),
                        dice.randrange(999), points=10, bevel=0, turn=(0, 0, dice.uniform(0, 180)))
            shades += [[dice.uniform(.55, 1)] * 3] * (len(stones.solid.points) - len(shades))
    add_land("Scree", stones.solid.points, stones.solid.faces, shades, "Rock", (.42, .19, .085), 30)


for make in (dunes, scree):
    clear_scene()
    make()
    write_glb(make.__name__)
