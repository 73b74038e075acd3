"""What the sounds of a battle are put together from."""

from synth import *


def blast(seconds, half, bright, dull, seed):
    """Air that was set free at once: bright at first, then ever duller."""
    return fading(low(noise(seconds, seed), glide(bright, dull, seconds * 0.5)), half)


def thump(start, end, half):
    return fading(tone(half * 7, glide(start, end, half * 2)), half)


def metal(pitch, half, seed=1):
    """Struck metal rings in notes that don't belong together."""
    parts = [fading(tone(half * 6, pitch * ratio), half / ratio**0.5) for ratio in (1, 1.47, 2.09, 2.56, 3.39, 4.08)]
    return mix(*((0, 1 / k, part) for k, part in enumerate(parts, 1)), (0, 0.8, fading(noise(0.04, seed), 0.004)))


def servo(seconds, start, end):
    motor = driven(tone(seconds, glide(start, end, seconds), HOLLOW), 1.5)
    teeth = tone(seconds, glide(start * 6.02, end * 6.02, seconds), WARM)
    return shaped(low(mix(motor, (0, 0.4, teeth)), 2600), (0, 0), (0.05, 1), (seconds - 0.06, 1), (seconds, 0))


def looped(signal, seconds):
    """What reaches beyond the end fades into the start."""
    count = int(seconds * RATE)
    over = len(signal) - count
    return [value * math.sqrt(i / over) + signal[count + i] * math.sqrt(1 - i / over) if i < over else value
            for i, value in enumerate(signal[:count])]


def full(signal):
    """As high as a file allows, so that the levels of a mix mean what they say."""
    return gain(signal, 1 / max(map(abs, signal)))


def crack(bright, half, seed):
    """The first milliseconds of a shot or a blow."""
    return full(fading(high(noise(half * 9, seed), bright), half, attack=0.0003))


def puff(pitch, half, seed, sharpness=1):
    return full(fading(band(noise(half * 9, seed), pitch, sharpness), half, attack=0.001))


def rush(seconds, start, end, seed, sharpness=1.5, top=0.3):
    """Air or a sliding part; loudest after the share `top` of its time."""
    return full(shaped(band(noise(seconds, seed), glide(start, end, seconds), sharpness),
                       (0, 0), (seconds * top, 1), (seconds, 0)))


def latch(pitch, seed, half=0.009):
    """A small part of steel that meets its stop."""
    return full(mix((0, 0.6, metal(pitch, half, seed)), puff(pitch * 2.2, half * 0.6, seed),
                    (0, 0.5, puff(pitch * 0.4, half, seed + 1, 2))))


def scattered(count, seconds, seed, piece):
    """Pieces that come ever more seldom and softly; `piece` makes one from dice."""
    dice = random.Random(seed)
    shares = [dice.random() ** 1.6 for _ in range(count)]
    return full(mix(*((share * seconds, dice.uniform(0.4, 1) * (1 - 0.85 * share), piece(dice)) for share in shares)))


def grit(count, seconds, lowest, highest, seed):
    return scattered(count, seconds, seed,
                     lambda dice: puff(dice.uniform(lowest, highest), 0.003, dice.randrange(999), 2))


def bubbles(count, seconds, lowest, highest, seed):
    def bubble(dice):
        pitch = dice.uniform(lowest, highest)
        return fading(tone(0.09, glide(pitch, pitch * 2.2, 0.09)), 0.011)
    return scattered(count, seconds, seed, bubble)


def wandering(seconds, speed, seed):
    """A function of time that strays between -1 and 1, turning `speed` times a second."""
    dice = random.Random(seed)
    turns = [dice.uniform(-1, 1) for _ in range(int(seconds * speed) + 3)]

    def at(time):
        i, share = divmod(time * speed, 1)
        return turns[int(i)] * (1 - share) + turns[int(i) + 1] * share
    return at


def unsteady(signal, depth, speed, seed):
    level = wandering(len(signal) / RATE, speed, seed)
    return [value * (1 + depth * level(i / RATE)) for i, value in enumerate(signal)]


def rolling(half, bright, seed):
    """What cliffs and dunes throw back of a bang."""
    air = low(noise(half * 7, seed), glide(bright, bright / 6, half * 6))
    return full(unsteady(fading(high(air, 70), half, attack=0.03), 0.55, 16, seed))


def contour(seconds, *values):
    """A function of time that glides through the values, in even steps."""
    def at(time):
        i, share = divmod(min(time / seconds, 0.9999) * (len(values) - 1), 1)
        return values[int(i)] * (values[int(i) + 1] / values[int(i)]) ** share
    return at


def pulsed(signal, speed, depth):
    """Beats `speed` times a second, like wings or a rattle."""
    beats = tone(len(signal) / RATE + 0.01, speed)
    return [value * (1 - depth + depth * (0.5 + 0.5 * beat) ** 2) for value, beat in zip(signal, beats)]


def throat(seconds, pitches, mouths, seed, rough=0.06, breath=0.3, growl=0.0):
    """A voice: its pitch, and the lowest resonance of its mouth, glide through the given values.

    `rough` makes the pitch stray, and `growl` adds the octave below, as when a voice is forced.
    """
    line, stray, mouth = contour(seconds, *pitches), wandering(seconds, 90, seed), contour(seconds, *mouths)

    def pitch(time):
        return line(time) * (1 + rough * stray(time))
    # Harmonics above half of the rate would fold back.
    harmonics = BRIGHT[:int(RATE * 0.42 / max(pitches))]
    cords = mix(tone(seconds, pitch, harmonics), (0, growl, tone(seconds, lambda time: pitch(time) / 2, harmonics)))
    air = mix(cords, (0, breath, times(noise(seconds, seed), [0.7 + 0.6 * value for value in cords])))
    voice = mix(*((0, level, band(air, lambda time, ratio=ratio: mouth(time) * ratio, 5))
                  for ratio, level in ((1, 1), (1.9, 0.9), (3.4, 0.7))), (0, 0.12, air))
    voice = low(driven(unsteady(full(voice), 0.35, 35, seed + 1), 1.8), 9000)
    return full(shaped(voice, (0, 0), (min(0.04, seconds * 0.15), 1), (seconds * 0.45, 0.85), (seconds * 0.8, 0.3),
                       (seconds, 0)))
