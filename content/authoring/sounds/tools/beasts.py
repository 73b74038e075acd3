"""The throats, wings and shells of the aliens."""

from files import add
from layers import *


def bent(values, by):
    return [value * by for value in values]


def collapse(seed, weight=1):
    """A shell that hits the ground and breaks."""
    return full(mix((0, 0.8, thump(150 / weight, 60 / weight, 0.025 * weight)), (0, 0.7, puff(420 / weight, 0.025 * weight, seed)),
                    (0.01, 0.5, grit(14, 0.2 * weight, 900, 3500, seed)), (0.03, 0.3, bubbles(6, 0.2, 250, 650, seed))))


def wings(seconds, beats, seed):
    buzz = band(tone(seconds, contour(seconds, *beats), BRIGHT), 650, 0.9)
    return full(shaped(unsteady(buzz, 0.3, 20, seed), (0, 0), (seconds * 0.2, 1), (seconds * 0.7, 0.8), (seconds, 0)))


def roar(seconds, pitches, mouths, seed):
    """Two throats that don't agree, over a chest."""
    chest = shaped(low(noise(seconds, seed), 160), (0, 0), (0.1, 1), (seconds, 0))
    return full(mix(throat(seconds, pitches, mouths, seed, rough=0.09, breath=0.45, growl=0.9), (0, 0.25, full(chest)),
                    (0, 0.5, throat(seconds, bent(pitches, 1.42), bent(mouths, 1.3), seed + 9, rough=0.1, breath=0.6))))


def hiss(seconds, start, end, seed, top):
    return full(mix(rush(seconds, start, end, seed, 4, top), (0, 0.6, rush(seconds, start * 1.6, end * 1.6, seed + 1, 6, top))))


def rattle(seconds, speeds, pitch, seed):
    speed, time, clicks = contour(seconds, *speeds), 0, []
    dice = random.Random(seed)
    while time < seconds:
        clicks.append((time, 1 - 0.7 * time / seconds, puff(pitch * dice.uniform(0.9, 1.1), 0.004, dice.randrange(999), 7)))
        time += 1 / speed(time)
    return mix(*clicks)


def add_cries(cries):
    """For each function of a seed and a share of its pitch: its loudness, and how many there are of it."""
    for place, (cry, (loudness, count)) in enumerate(cries.items()):
        for number, by in enumerate((1, 0.87, 1.14, 0.93, 1.07, 0.81)[:count], 1):
            add(f"{cry.__name__.replace('_', '-')}-{number}",
                lambda cry=cry, seed=place * 20 + number, by=by: gain(full(high(cry(seed, by), 35)), 0.7),
                loudness, effects="pad 0 0.3 reverb 15 70 70", quality=3)
