"""The two lands that maps can have around them: 1,800 m wide, and level where the largest map lies."""

import numpy as np

from charts import write_png
from level import file_for
from noise import smooth
from regions import box, ripple

REACH, CELLS = 900, 90


def write_landscape(name, mountains, seed):
    """`mountains(x, z)` gives heights from 0 to 1."""
    x, z = np.meshgrid(*[np.linspace(-REACH, REACH, CELLS + 1)] * 2)
    outside = box((0, 0), (400, 760), corner=60).distance(x, z)
    steps = (np.clip(mountains(x, z) * smooth(10, 210, outside), 0, 1) * 255 * 256).astype(int)
    write_png(file_for(f"textures/landscapes/{name}-heights.png"), np.dstack([steps >> 8, steps & 255, 0 * steps]))

    x, z = np.meshgrid(*[np.linspace(-REACH, REACH, 256)] * 2)
    third, fourth = (smooth(.2, .8, ripple(x, z, size, seed + number)) * .8 for number, size in enumerate((70, 110)))
    weights = np.dstack([(1 - third) * (1 - fourth), 0 * third, third * (1 - fourth), fourth])
    write_png(file_for(f"textures/landscapes/{name}-weights.png"), np.round(weights * 15) * 17)


def peaks(x, z):
    return .12 + .8 * np.maximum(1 - np.abs(ripple(x, z, 290, 1, 4)), 0) ** 2 * (.7 + .3 * ripple(x, z, 500, 2, 1))


def tables(x, z):
    noise = ripple(x, z, 240, 3, 3)
    return .08 + .3 * smooth(-.12, .02, noise) + .28 * smooth(.4, .52, noise) + .03 * ripple(x, z, 70, 4)


write_landscape("mountain-e", peaks, 5)
write_landscape("mountain-d", tables, 8)
