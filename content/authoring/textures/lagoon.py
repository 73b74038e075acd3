"""The swell of all still water: nothing is larger than a wave, or it would repeat in rows where one looks down on a whole
lagoon. And what falls."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 512

row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
swell = np.zeros((SIZE, SIZE))
# Whole waves in both directions, so that the picture repeats.
for across, along, height in ((1, 5, 1), (-2, 8, .6), (5, 11, .35), (-8, 13, .2)):
    bend = tiling(SIZE, 3, along, seed=along) * .22
    swell += height * np.sin(2 * np.pi * (column * across + row * along + bend))
images.write(output("swell-normal.jpg"), images.normals_of(swell * (1 + .3 * tiling(SIZE, 4, 5, seed=1)), .5), 88)

# Threads of foam, and water as clear as glass between them.
threads = tiling(SIZE, 34, 2.2, seed=7) + .6 * tiling(SIZE, 90, 5, seed=8) + .5 * tiling(SIZE, 5, 3, seed=9)
falling = mixed((.34, .6, .6), (.98, 1, 1), smooth(-1.9, 1.3, threads))
images.write(output("fall.jpg"), np.clip(falling, 0, 1), 82)
