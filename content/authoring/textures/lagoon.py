"""The swell of Zephyr's lagoons, 12 m wide in the game: it breaks up the sky that lies on the water."""

import numpy as np

import images
from noise import tiling
from output import output

SIZE = 512

row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
swell = np.zeros((SIZE, SIZE))
# Whole waves in both directions, so that the picture repeats.
for across, along, height in ((1, 5, 1), (-2, 8, .6), (5, 11, .35), (-8, 13, .2)):
    bend = tiling(SIZE, 3, along, seed=along) * .22
    swell += height * np.sin(2 * np.pi * (column * across + row * along + bend))
images.write(output("swell-normal.jpg"), images.normals_of(swell * (1 + .3 * tiling(SIZE, 4, 5, seed=1)), .5), 88)
