"""Steel plates with seams and rivets that repeat on all sides. They are nearly white: the material gives the tint."""

import numpy as np

import images
from noise import smooth, tiling
from output import output

SIZE, ROWS, COLUMNS = 512, 4, 2

row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
row = row * ROWS
column = column * COLUMNS + np.floor(row) % 2 / 2
down, across = (np.minimum(way % 1, 1 - way % 1) / count for way, count in ((row, ROWS), (column, COLUMNS)))
plate = smooth(.001, .006, np.minimum(down, across))
rivets = smooth(.006, .003, np.hypot(down - .02, across - .02))
tones = np.random.default_rng(1).uniform(.72, .95, (ROWS, COLUMNS))[row.astype(int), column.astype(int) % COLUMNS]
shade = tones * (.35 + .65 * plate) * (1 + tiling(SIZE, 6, seed=2) * .05 + tiling(SIZE, 90, 4, 3) * .02) * (1 - .3 * rivets)

images.write(output("plates.jpg"), images.to_screen(np.dstack([shade] * 3)), 84)
images.write(output("plates-normal.jpg"), images.normals_of(plate + rivets * .6, 1.2), 86)
