"""The ground between the points of its heights, as the game draws it."""

import numpy as np


def height_between(heights, across, along):
    """On the two triangles of a cell. Places are counted in cells from the first height."""
    rows, columns = heights.shape
    across, along = np.clip(across, 0, columns - 1.001), np.clip(along, 0, rows - 1.001)
    j, i = across.astype(int), along.astype(int)
    u, v, h = across - j, along - i, heights
    first = h[i, j] * (1 - u - v) + h[i, j + 1] * u + h[i + 1, j] * v
    second = h[i + 1, j + 1] * (u + v - 1) + h[i, j + 1] * (1 - v) + h[i + 1, j] * (1 - u)
    return np.where(u + v <= 1, first, second)
