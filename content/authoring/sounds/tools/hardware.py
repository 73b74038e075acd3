"""What weapons and machines are made of: shots, current, fire and steel."""

from layers import *


def shot(*layers, tail, drive=1.6):
    """Its layers pressed together; the first moment is left free, since files fade in and smear a crack forwards."""
    level, half, bright = tail
    return mix((0.008, 1, full(high(driven(full(mix(*layers)), drive), 45))), (0.02, level, rolling(half, bright, bright)))


def varied(take, spread=0.06):
    """By how much the pitch of a take differs, and where its noises start."""
    return (1, 1 - spread, 1 + spread, 1 - spread / 2)[take - 1], take * 40


def plate(pitch, half, seed, count=6):
    """Steel that was struck by something hard: uneven partials, shaken by the blow itself, the high ones gone first."""
    dice = random.Random(seed)
    blow = fading(noise(half * 7, seed), 0.0012, attack=0.0003)
    partials = []
    for number in range(count):
        partial = min(pitch * (1 + 0.62 * number) * dice.uniform(0.92, 1.09), RATE * 0.4)
        # So sharp a band rings for its half.
        partials.append((0, dice.uniform(0.5, 1), band(blow, partial, 4.5 * partial * half / (1 + 0.5 * number))))
    return full(mix(*partials))


def zap(start, end, half, harmonics=WARM):
    return fading(tone(half * 7, glide(start, end, half * 4), harmonics), half)


def scrap(count, seconds, lowest, highest, seed):
    return scattered(count, seconds, seed,
                     lambda dice: metal(dice.uniform(lowest, highest), dice.uniform(0.012, 0.04), dice.randrange(999)))


def arcs(seconds, seed):
    """Current that leaps where it should not."""
    gate = wandering(seconds, 45, seed)
    buzz = times(high(noise(seconds, seed), 2200), tone(seconds, 110, BRIGHT))
    return full(fading([value * max(gate(i / RATE), 0) for i, value in enumerate(buzz)], seconds / 3))


def swell(signal, top):
    """Comes from nothing and goes to nothing; loudest after the share `top` of its time."""
    seconds = len(signal) / RATE
    return full(shaped(signal, (0, 0), (seconds * top, 1), (seconds, 0)))


def whine(seconds, pitches, top=0.5, harmonics=(1, 0.3)):
    return swell(tone(seconds, contour(seconds, *pitches), harmonics), top)


def hum(seconds, *partials):
    """Steady tones, each (pitch, level, harmonics). It loops if each pitch fits whole waves into the time."""
    return full(mix(*((0, level, tone(seconds, pitch, harmonics)) for pitch, level, harmonics in partials)))


def steady(seconds, pitch, sharpness, seed, flutter=0.0):
    """A band of noise that loops."""
    return full(looped(unsteady(band(noise(seconds + 0.3, seed), pitch, sharpness), flutter, 30, seed), seconds))


def wrapped(signal, seconds):
    """For loops of blows: what rings beyond the end is heard at the start."""
    count = int(seconds * RATE)
    return full(mix(silence(seconds), *(signal[i:i + count] for i in range(0, len(signal), count))))


def crackle(count, seconds, seed):
    """Sparks that snap at an even rate; it loops."""
    dice = random.Random(seed)
    return wrapped(mix(*((dice.random() * seconds, dice.random() ** 3, puff(dice.uniform(1200, 6000), 0.002, i))
                         for i in range(count))), seconds)


def flame(seconds, pitches, seed, top):
    body = unsteady(low(noise(seconds, seed), contour(seconds, *pitches), 1.2), 0.6, 38, seed)
    return swell(mix(driven(full(high(body, 60)), 2), (0, 0.45, crackle(int(seconds * 40), seconds, seed))), top)


def shards(count, seconds, lowest, highest, seed):
    """Ice or glass."""
    def shard(dice):
        pitch, half = dice.uniform(lowest, highest), dice.uniform(0.006, 0.03)
        return fading(mix(tone(half * 7, pitch), (0, 0.5, tone(half * 7, pitch * 1.73))), half, attack=0.0005)
    return scattered(count, seconds, seed, shard)


def clunk(pitch, seed, half=0.03):
    """A heavy part of steel that meets its stop."""
    return full(mix(latch(pitch, seed, half), (0, 0.7, thump(pitch * 0.6, pitch * 0.25, half))))


def boom(half, bright, seed):
    """An explosion, with what the land throws back."""
    burst = mix((0, 1.4, full(blast(half * 9, half, bright, 140, seed))), (0, 0.55, thump(125, 32, half * 0.8)), crack(1800, 0.01, seed))
    return mix((0.008, 1, full(high(driven(burst, 1.8), 32))), (0.04, 0.3, rolling(half * 2.2, bright / 4, seed + 1)))
