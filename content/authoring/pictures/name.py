"""The game's name, for the first screen."""

import numpy as np

import images
from output import output
from wordmark import word

# Pixels for each unit of the outlines, and samples for each pixel in both directions.
SIZE, FINER = 3, 4
TEXT, OWN = np.array((243, 245, 240)) / 255, np.array((47, 224, 192)) / 255


def fill(shape, outlines):
    """Which samples are in an odd number of outlines, so that one within another is a hole."""
    inside = np.zeros(shape, bool)
    x, y = (np.arange(size) + .5 for size in reversed(shape))
    for outline in outlines:
        corners = np.array(outline) * SIZE * FINER
        for (x1, y1), (x2, y2) in zip(corners, np.roll(corners, -1, 0)):
            crossed = (y1 <= y) != (y2 <= y)
            edge = x1 + (y[crossed] - y1) * (x2 - x1) / (y2 - y1 or 1)
            inside[crossed] ^= x[None, :] < edge[:, None]
    return inside


width, letters, marks = word()
shape = 100 * SIZE * FINER, round(width * SIZE) * FINER
covers = [np.any([fill(shape, letter) for letter in group], axis=0)
          .reshape(shape[0] // FINER, FINER, -1, FINER).mean((1, 3)) for group in (letters, [[mark] for mark in marks])]
mark = covers[1][..., None]
# The colour goes on beyond the edges, so that no dark rim shows when it is drawn smaller.
images.write(output("keltars.png"), np.dstack([np.where(mark > 0, OWN, TEXT), np.maximum(*covers)]))
