"""Pictures of all that is around: twice as wide as high, with the game's +z in the middle and +x right of it."""

import math

import numpy as np

import images
from output import output


def directions(width):
    """Where each pixel looks: x right, y up, z forward."""
    turn = (np.arange(width, dtype=np.float32) + .5) / width * math.tau - math.pi
    rise = math.pi / 2 - (np.arange(width // 2, dtype=np.float32)[:, None] + .5) / width * math.tau
    return np.sin(turn) * np.cos(rise), np.sin(rise) + 0 * turn, np.cos(turn) * np.cos(rise)


def write_panorama(name, light, quality=88):
    """A little grain keeps slow changes of colour from showing as bands."""
    grain = np.random.default_rng(1).normal(0, .0022, light.shape[:2] + (1,))
    images.write(output(name + ".jpg"), images.to_screen(light) + grain, quality)


def enlarged(picture):
    """Twice as wide and high. What is soft is painted small, which is four times as fast."""
    wide = np.repeat(np.repeat(picture, 2, 0), 2, 1)
    wide = (np.roll(wide, 1, 1) + 2 * wide + np.roll(wide, -1, 1)) / 4
    padded = np.pad(wide, ((1, 1), (0, 0), (0, 0)), "edge")
    return (padded[:-2] + 2 * wide + padded[2:]) / 4
