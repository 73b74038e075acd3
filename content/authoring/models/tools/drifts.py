"""Sand or snow that the wind has heaped up around something."""

import numpy as np


def heaped(height, low, high, cell, deepest=-9):
    """Points and faces of it, on a grid from one corner to the other. `height` takes places; what is lower than `deepest` is left
    out, since it lies in the ground."""
    x, y = np.meshgrid(*(np.arange(start, end + .1, cell) for start, end in zip(low, high)), indexing="ij")
    heights, (rows, columns) = height(x.ravel(), y.ravel()), x.shape
    corners = (np.arange(rows - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
    faces = np.stack([corners, corners + columns, corners + columns + 1, corners + 1], 1)
    used, faces = np.unique(faces[(heights[faces] > deepest).any(1)], return_inverse=True)
    return np.column_stack([x.ravel(), y.ravel(), heights])[used], faces.reshape(-1, 4)


def fallen_off(away):
    """How much lower it lies so far from what holds it."""
    return .48 * away + .045 * away ** 2


def banked(x, y, ground, wide, number=0):
    """Rings of sand around the foot of something thin, from the outside in. The first lies so deep that it also meets ground that is
    somewhat lower. The wind has drawn each heap out another way."""
    turns = np.linspace(0, 2 * np.pi, 11, endpoint=False)
    lee, long = number * 2.4, 1 + .3 * np.sin(number * 1.7)
    return [[(x + np.cos(turn) * far * wide, y + np.sin(turn) * far * wide, ground + up * wide)
             for turn, far in zip(turns, out * (1 + .4 * long * np.maximum(np.cos(turns - lee), -.3)))]
            for out, up in ((2.7, -.55), (1.9, -.13), (1.15, .12), (.45, .42), (.05, .5))]
