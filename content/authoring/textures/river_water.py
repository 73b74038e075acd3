"""The pools of a dry river, 9 m wide in the game: sky and cloud lie on the water, and ripples catch the sun."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 512

row = np.mgrid[0:SIZE, 0:SIZE][0] / SIZE
sky = smooth(-1.6, 1.6, tiling(SIZE, 2, 3, seed=1) + .4 * tiling(SIZE, 5, 8, seed=2))
ripples = .5 + .5 * np.sin(2 * np.pi * (row * 34 + tiling(SIZE, 3, 4, seed=3) * .5 + tiling(SIZE, 16, 9, seed=4) * .16))
glints = smooth(.9, 1, ripples) * smooth(1.3, 2.4, tiling(SIZE, 14, 40, seed=5)) * .8
water = mixed((.17, .43, .47), (.28, .52, .56), sky) * (.93 + .07 * ripples[..., None])
images.write(output("water.jpg"), np.clip(mixed(water, (.98, .97, .9), glints), 0, 1), 85)
