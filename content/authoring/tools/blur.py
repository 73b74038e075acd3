"""Softens heights and pictures alike."""

import numpy as np


def blurred(values, pixels):
    """Three times the mean of a square, which is close to a bell."""
    reach = max(1, round(pixels))
    for axis in (0, 1) * 3:
        padding = [(reach + 1, reach) if way == axis else (0, 0) for way in range(values.ndim)]
        sums = np.moveaxis(np.cumsum(np.pad(values, padding, "edge"), axis, dtype=float), axis, 0)
        values = np.moveaxis(sums[2 * reach + 1:] - sums[:-2 * reach - 1], 0, axis) / (2 * reach + 1)
    return values
