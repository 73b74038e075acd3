"""Makes sounds from tones and noise.

A signal is a list of numbers, RATE of them a second; a stereo signal is a pair of lists. Where a pitch or a
cut-off is wanted, a function of the seconds since the start makes it glide.
"""

import functools
import math
import random

RATE = 32000
TABLE = 4096

SINE = (1,)
HOLLOW = (1, 0, 1 / 3, 0, 1 / 5, 0, 1 / 7)  # square-like
BRIGHT = tuple(1 / k for k in range(1, 25))  # saw-like
WARM = tuple(1 / k**1.8 for k in range(1, 9))
BELL = (1, 0.1, 0.5, 0, 0.25, 0, 0.12)


def silence(seconds):
    return [0.0] * int(seconds * RATE)


@functools.cache
def wave_of(harmonics):
    wave = [sum(level * math.sin(2 * math.pi * k * i / TABLE) for k, level in enumerate(harmonics, 1))
            for i in range(TABLE)]
    highest = max(map(abs, wave))
    return [value / highest for value in wave]


def tone(seconds, pitch, harmonics=SINE, start=0.0):
    """A tone with the given strengths of its harmonics."""
    wave = wave_of(tuple(harmonics))
    count = int(seconds * RATE)
    place = start * TABLE
    if not callable(pitch):
        step = pitch * TABLE / RATE
        return [wave[int(place + i * step) % TABLE] for i in range(count)]
    signal = []
    for i in range(count):
        signal.append(wave[int(place) % TABLE])
        place += pitch(i / RATE) * TABLE / RATE
    return signal


def glide(start, end, seconds):
    """A pitch that moves evenly, as ears have it."""
    return lambda time: start * (end / start) ** min(time / seconds, 1)


def wobble(pitch, depth, speed):
    return lambda time: pitch * (1 + depth * math.sin(2 * math.pi * speed * time))


def noise(seconds, seed=1):
    dice = random.Random(seed)
    return [dice.uniform(-1, 1) for _ in range(int(seconds * RATE))]


def shaped(signal, *points):
    """Follows a line through (seconds, level); it stays at the last level."""
    result = []
    for (start, low), (end, high) in zip(points, points[1:]):
        count = int(end * RATE) - int(start * RATE)
        part = signal[len(result):len(result) + count]
        result += [value * (low + (high - low) * i / count) for i, value in enumerate(part)]
    last = points[-1][1]
    return result + [value * last for value in signal[len(result):]]


def fading(signal, half, attack=0.002):
    """Starts at once and loses half of its level every `half` seconds, like what was struck."""
    factor, level, result = 0.5 ** (1 / (half * RATE)), 1.0, []
    rise = max(int(attack * RATE), 1)
    for i, value in enumerate(signal):
        result.append(value * level * min(i / rise, 1))
        level *= factor
    return result


def gain(signal, level):
    return [value * level for value in signal]


def driven(signal, amount):
    """Rougher and denser, like an amplifier at its limit."""
    return [math.tanh(value * amount) for value in signal]


def times(one, other):
    return [a * b for a, b in zip(one, other)]


def mix(*parts):
    """Adds signals, each given as itself or as (start in seconds, level, signal)."""
    parts = [part if isinstance(part, tuple) else (0, 1, part) for part in parts]
    result = [0.0] * max(int(start * RATE) + len(signal) for start, _, signal in parts)
    for start, level, signal in parts:
        for i, value in enumerate(signal, int(start * RATE)):
            result[i] += value * level
    return result


def filtered(signal, cutoff, kind, sharpness=0.7):
    """Keeps what is low, high, or around the cut-off ("band")."""
    low = band = 0.0
    result = []
    glides = callable(cutoff)
    k = 1 / sharpness
    for i, value in enumerate(signal):
        if i % 32 == 0 and (glides or i == 0):
            hertz = cutoff(i / RATE) if glides else cutoff
            g = math.tan(math.pi * min(hertz, RATE * 0.45) / RATE)
            a = 1 / (1 + g * (g + k))
        high = (value - low - (g + k) * band) * a
        new_band = g * high + band
        new_low = g * new_band + low
        result.append(new_low if kind == "low" else high if kind == "high" else new_band * k)
        band, low = g * high + new_band, g * new_band + new_low
    return result


def low(signal, cutoff, sharpness=0.7):
    return filtered(signal, cutoff, "low", sharpness)


def high(signal, cutoff, sharpness=0.7):
    return filtered(signal, cutoff, "high", sharpness)


def band(signal, cutoff, sharpness=2):
    return filtered(signal, cutoff, "band", sharpness)


def note(name):
    """The pitch of "a4", "c#3", "eb5"."""
    steps = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}
    half_tones = steps[name[0]] + name.count("#") - name[1:].count("b") + 12 * int(name[-1])
    return 440 * 2 ** ((half_tones - 57) / 12)
