"""Slabs of the hive's floor, with something alive in the cracks between them."""

import numpy as np

import images
from noise import smooth, tiling
from output import output

SIZE, CELLS = 1024, 6

row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
x = column + tiling(SIZE, 5, seed=1) * .004 + tiling(SIZE, 60, seed=2) * .0008
y = row + tiling(SIZE, 5, seed=3) * .004 + tiling(SIZE, 60, seed=4) * .0008
dice = np.random.default_rng(5)
middles = (np.mgrid[0:CELLS, 0:CELLS].reshape(2, -1).T + dice.uniform(0, 1, (CELLS ** 2, 2))) / CELLS
away = np.array([np.hypot((x - a + .5) % 1 - .5, (y - b + .5) % 1 - .5) for a, b in middles], np.float32)
nearest, second = np.partition(away, 1, axis=0)[:2]
edge, slab = second - nearest, away.argmin(0)

top = smooth(.002, .014, edge)
flakes = np.round(tiling(SIZE, 14, seed=6) + tiling(SIZE, 70, seed=7) * .25) * .035
grain = tiling(SIZE, 300, seed=8)
heights = top * (.7 + dice.uniform(0, .3, CELLS ** 2)[slab] + flakes) + smooth(0, .08, edge) * .5 + grain * .006
shade = (.12 + .88 * top) * (dice.uniform(.6, .9, CELLS ** 2)[slab] + flakes + grain * .04)
alive = smooth(.005, .001, edge) * smooth(-.3, 1.2, tiling(SIZE, 4, seed=9))

images.write(output("slabs.jpg"), images.to_screen(np.dstack([shade] * 3)), 80)
images.write(output("slabs-normal.jpg"), images.normals_of(heights, 4), 84)
images.write(output("slabs-glow.jpg"), images.to_screen(np.dstack([alive] * 3)), 80)
