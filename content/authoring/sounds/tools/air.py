"""Wind that loops, from one band of air upon the other."""

from layers import *


def gusts(seconds, pitch, sharpness, stray, speed, seed):
    """A band of air that grows louder as it grows higher."""
    strength = wandering(seconds + 2, speed, seed)
    air = band(noise(seconds + 2, seed), lambda time: pitch * (1 + stray * strength(time)), sharpness)
    return full(looped([value * (1 + 0.7 * strength(i / RATE)) for i, value in enumerate(air)], seconds))


def around(make):
    """Both sides of a sound, which is made once for each from a seed of its own."""
    return make(0), make(500)
