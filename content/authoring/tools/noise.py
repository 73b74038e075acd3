"""Noise on arrays, the same in every run."""

import numpy as np


def smooth(low, high, x):
    """0 below `low`, 1 above `high`, and a soft step between them."""
    t = np.clip((x - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def mixed(first, second, share):
    """From one colour to another; each may be the same everywhere."""
    share = np.asarray(share)[..., None]
    return np.asarray(first) * (1 - share) + np.asarray(second) * share


def clouds(x, y, z=0.0, seed=0, octaves=5, fading=0.5):
    """Value noise from 0 to 1 whose largest forms are one unit wide."""
    table = np.random.default_rng(seed).random((32, 32, 32)).astype(np.float32)
    place = np.array(np.broadcast_arrays(x, y, z), np.float32)
    total, loud, all_together = 0, 1.0, 0
    for _ in range(octaves):
        cell = np.floor(place)
        share = smooth(0, 1, place - cell)
        i, j, k = cell.astype(np.int32)
        for a, b, c in np.ndindex(2, 2, 2):
            weight = (share[0] if a else 1 - share[0]) * (share[1] if b else 1 - share[1]) * (share[2] if c else 1 - share[2])
            total = total + loud * weight * table[(i + a) & 31, (j + b) & 31, (k + c) & 31]
        place, all_together, loud = place * 2.03 + 7.3, all_together + loud, loud * fading
    return total / all_together


def tiling(size, across, along=None, seed=0):
    """A square of noise around 0, with a spread of 1, that repeats on all sides; about so many of its forms
    fit across it and along it."""
    waves = np.fft.fftfreq(size) * size
    keep = np.exp(-(waves[None] / across) ** 2 - (waves[:, None] / (along or across)) ** 2)
    keep[0, 0] = 0
    field = np.fft.ifft2(np.fft.fft2(np.random.default_rng(seed).normal(size=(size, size))) * keep).real
    return field / field.std()
