"""Puts notes into bars, and gives the instruments that play them."""

import functools

from synth import *


class Score:
    """Music in stereo. When it loops, what sounds beyond its end is heard at its start."""

    def __init__(self, tempo, bars, loops=True):
        self.beat = 60 / tempo
        self.length = round(bars * 4 * self.beat * RATE)
        self.loops = loops
        self.sides = ([0.0] * self.length, [0.0] * self.length)

    def play(self, beat, signal, level=1.0, side=0.0):
        """`side` is -1 for left, 1 for right."""
        start = round(beat * self.beat * RATE)
        for samples, share in zip(self.sides, (min(1, 1 - side), min(1, 1 + side))):
            if not self.loops:
                samples += [0.0] * (start + len(signal) - len(samples))
            share *= level
            for i, value in enumerate(signal, start):
                samples[i % self.length if self.loops else i] += value * share

    def chord(self, beat, names, instrument, beats, level=1.0):
        """Spreads the notes from left to right."""
        names = names.split()
        for i, name in enumerate(names):
            self.play(beat, instrument(name, beats * self.beat), level, (i / max(len(names) - 1, 1) - 0.5) * 1.2)

    def melody(self, beat, notes, instrument, level=1.0, side=0.0):
        """Notes with their beats: "d4:1 e4:0.5 -:2", where - is a rest."""
        for entry in notes.split():
            name, beats = entry.split(":")
            if name != "-":
                self.play(beat, instrument(name, float(beats) * self.beat), level, side)
            beat += float(beats)


@functools.cache
def pad(name, seconds):
    """Many soft strings far away."""
    pitch, release = note(name), 1.5
    strings = mix(*(tone(seconds + release, pitch * detune, BRIGHT, start) for detune, start in
                    ((0.9962, 0.1), (1, 0.5), (1.0041, 0.8))))
    return shaped(low(strings, wobble(min(pitch * 5, 1800), 0.35, 0.15)), (0, 0), (min(1.6, seconds / 2), 0.3),
                  (seconds, 0.3), (seconds + release, 0))


@functools.cache
def reed(name, seconds):
    """A wooden flute with breath in it; its vibrato comes late."""
    pitch = note(name)
    def bent(time):
        return pitch * (1 - 0.03 * math.exp(-time * 18) + 0.007 * min(time, 1) * math.sin(time * 31))
    voice = tone(seconds + 0.15, bent, (1, 0.25, 0.5, 0.12, 0.22, 0.05, 0.08))
    breath = band(noise(seconds + 0.15, 5), pitch * 2, 4)
    return shaped(low(mix(voice, (0, 0.2, breath)), 4000), (0, 0), (0.09, 0.8), (seconds * 0.7, 1),
                  (seconds, 0.6), (seconds + 0.15, 0))


@functools.cache
def lute(name, seconds):
    pitch = note(name)
    string = mix(tone(1.4, pitch, BRIGHT), (0, 0.6, tone(1.4, pitch * 1.003, BRIGHT)))
    return fading(low(string, glide(7000, 700, 0.5)), 0.16)


@functools.cache
def bass(name, seconds):
    pitch = note(name)
    string = mix(tone(seconds, pitch, BRIGHT), (0, 0.8, tone(seconds, pitch / 2, HOLLOW)))
    return shaped(driven(low(string, glide(1800, 350, 0.15), 1.5), 1.4), (0, 0), (0.004, 1), (seconds * 0.8, 0.7),
                  (seconds, 0))


@functools.cache
def bow(name, seconds):
    """Strings that are struck shortly."""
    pitch = note(name)
    strings = mix(*(tone(seconds, pitch * detune, BRIGHT, start) for detune, start in ((0.996, 0), (1.003, 0.4))))
    return shaped(low(strings, 5500), (0, 0), (0.015, 1), (seconds * 0.6, 0.5), (seconds, 0))


@functools.cache
def horn(name, seconds):
    """Brass opens as it swells."""
    pitch = note(name)
    pipes = mix(*(tone(seconds + 0.2, pitch * detune, BRIGHT, start) for detune, start in ((0.998, 0), (1.002, 0.3))))
    swell = min(0.25, seconds / 3)
    return shaped(low(pipes, lambda time: 300 + 2000 * min(time / swell, 1) * math.exp(-time * 0.4)), (0, 0),
                  (swell * 0.5, 0.8), (swell, 1), (seconds, 0.7), (seconds + 0.2, 0))


@functools.cache
def drum(start, end, half, snap):
    skin = fading(tone(half * 8, glide(start, end, half * 2)), half)
    return mix(skin, (0, snap, fading(low(noise(0.12, 4), 3500), 0.01)))


@functools.cache
def rattle(half, brightness, seed=1):
    """From a shaker to a cymbal."""
    return fading(high(noise(half * 8, seed), brightness), half, attack=0.004)


@functools.cache
def glass(name, seconds):
    """A struck rod of ice, whose overtones die long before it does."""
    pitch = note(name)
    return mix(*((0, level, fading(tone(half * 7, pitch * ratio), half)) for ratio, level, half in
                 ((1, 1, 0.42), (1.002, 0.5, 0.36), (2.76, 0.35, 0.11), (5.4, 0.18, 0.04)) if pitch * ratio < RATE * 0.42))


@functools.cache
def choir(name, seconds):
    """Voices that hold an open vowel."""
    pitch, length = note(name), seconds + 1
    cords = mix(*(tone(length, wobble(pitch * detune, 0.005, speed), BRIGHT) for detune, speed in ((0.997, 4.7), (1.003, 5.4))))
    mouth = mix(band(cords, 560, 3), (0, 0.6, band(cords, 950, 4)), (0, 0.25, band(cords, 2600, 6)))
    return shaped(mouth, (0, 0), (min(1.2, seconds / 3), 1), (seconds, 0.9), (length, 0))


@functools.cache
def gong(name, seconds):
    """A tuned kettle of bronze; two of them beat against each other."""
    pitch = note(name)
    return mix(*((0, level, fading(tone(half * 6, pitch * ratio + beat), half, attack=0.005)) for ratio, beat, level, half in
                 ((1, 0, 0.7, 0.5), (1, 3.1, 0.5, 0.5), (2.01, 0, 0.4, 0.25), (2.93, 0, 0.25, 0.14), (4.16, 0, 0.15, 0.06))))


@functools.cache
def pulse(name, seconds):
    """A blip that closes like a mouth."""
    length = seconds + 0.1
    return shaped(fading(low(tone(length, note(name), HOLLOW), glide(5200, 450, 0.16), 3.5), 0.07), (0, 1), (seconds, 1), (length, 0))


@functools.cache
def siren(name, seconds):
    """Slides up to its note and trembles there."""
    pitch = note(name)
    def bent(time):
        return pitch * (1 - 0.1 * math.exp(-time * 9) + 0.012 * min(time, 1) * math.sin(time * 36))
    return shaped(tone(seconds + 0.3, bent, (1, 0.35, 0.12, 0.1)), (0, 0), (0.15, 0.9), (seconds * 0.8, 1), (seconds + 0.3, 0))
