"""Writes sounds as small files, all evenly loud, without clicks at their ends.

A script describes each of its sounds with a function, and calls `write_all` at its end:

    @sound(loudness=-20)
    def error():
        return fading(tone(0.3, 200), 0.1)

    write_all()

makes error.ogg in the folder that the script is given. The name of a function is that of its file, with "-"
for "_".
"""

import array
import functools
import math
import multiprocessing
import os
import subprocess
import sys

from synth import RATE, high

# 1 dB below what a file can hold.
HIGHEST_PEAK = 0.89

sounds = {}


def add(name, make, loudness, effects="", loops=False, quality=2, highest_peak=HIGHEST_PEAK):
    """Loudness is in decibels below the loudest possible tone; effects are those of sox."""
    sounds[name] = (make, loudness, effects, loops, quality, highest_peak)


def sound(*settings, takes=1, **named):
    """What is heard often has several takes: NAME, NAME-2 and so on, of which the game picks one by chance.
    Its function is then given a number for each."""
    def add_function(make):
        name = make.__name__.replace("_", "-")
        add(name, functools.partial(make, 1) if takes > 1 else make, *settings, **named)
        for take in range(2, takes + 1):
            add(f"{name}-{take}", functools.partial(make, take), *settings, **named)
        return make
    return add_function


def through_sox(channels, arguments, result_is_signal=True):
    """Sends a list of signals, one for each side, through sox."""
    frames = array.array("f", [value for frame in zip(*channels) for value in frame])
    raw = ["-t", "f32", "-r", str(RATE), "-c"]
    run = subprocess.run(["sox", "-R", "-D", "-V1", *raw, str(len(channels)), "-"] +
                         ([*raw, str(len(channels)), "-"] if result_is_signal else []) + arguments,
                         input=frames.tobytes(), stdout=subprocess.PIPE, check=True)
    frames = array.array("f")
    frames.frombytes(run.stdout)
    return [list(frames[i::len(channels)]) for i in range(len(channels))]


def loudness_of(channels):
    """The mean of the loud parts. Ears hardly notice the lowest notes."""
    part = RATE // 5
    heard = [high(high(channel, 120), 60) for channel in channels]
    powers = [sum(value * value for value in frame) / len(channels) for frame in zip(*heard)]
    parts = [sum(powers[i:i + part]) / part for i in range(0, max(len(powers) - part // 2, 1), part // 2)]
    loud = [power for power in parts if power > max(parts) / 10]
    return 10 * math.log10(sum(loud) / len(loud) * 2 + 1e-12)


def limited(channels, highest=0.9):
    """Rounds off what would be too loud for the file."""
    def bend(value):
        over = abs(value) - highest * 0.7
        if over <= 0:
            return value
        room = highest * 0.3
        return math.copysign(highest * 0.7 + room * math.tanh(over / room), value)
    return [[bend(value) for value in channel] for channel in channels]


def peak_of(file):
    """As a loudspeaker has it, between the samples too. Packing lifts it by up to 2 dB."""
    read = subprocess.run(["sox", "-V1", file, "-t", "f32", "-", "rate", str(4 * RATE)], stdout=subprocess.PIPE, check=True)
    wave = array.array("f", read.stdout)
    return max(max(wave), -min(wave))


def trimmed(channels):
    """Ends where nothing is heard any more, and there softly."""
    end = max((i for channel in channels for i, value in enumerate(channel) if abs(value) > 0.002), default=0) + 1
    fade = min(RATE // 50, end)
    result = []
    for channel in channels:
        channel = channel[:end]
        for i in range(fade):
            channel[end - fade + i] *= 1 - i / fade
        for i in range(32):
            channel[i] *= i / 32
        result.append(channel)
    return result


def write(name):
    make, loudness, effects, loops, quality, highest_peak = sounds[name]
    channels = make()
    channels = list(channels) if isinstance(channels, tuple) else [channels]
    if effects and loops:
        # The second round has the echo of the first.
        length = len(channels[0])
        channels = [channel[length:2 * length] for channel in
                    through_sox([channel * 2 for channel in channels], effects.split())]
    elif effects:
        channels = through_sox(channels, effects.split())
    level = 10 ** ((loudness - loudness_of(channels)) / 20)
    channels = [[value * level for value in channel] for channel in channels]
    file = os.path.join(sys.argv[1], name + ".ogg")
    highest, peak = 0.9, 1
    while peak > highest_peak:
        rounded = limited(channels, highest)
        through_sox(rounded if loops else trimmed(rounded), ["-C", str(quality), file], result_is_signal=False)
        peak = peak_of(file)
        highest *= 0.98 * highest_peak / peak


def write_all():
    with multiprocessing.Pool() as pool:
        pool.map(write, sounds, chunksize=1)
