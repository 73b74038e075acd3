"""What is heard on the battlefield."""

from files import HIGHEST_PEAK, add, sound, write_all
from hardware import *

OPEN_AIR = "pad 0 1 reverb 30 70 90"
SMALL_ROOM = "pad 0 0.5 reverb 30 80 20"
CRISP = 3


@sound(loudness=-18, quality=CRISP, takes=3)
def turret_shot(take):
    """Heavier than any gun in a hand, but short: some bases have a dozen of them."""
    by, seed = varied(take)
    return shot((0, 0.7, crack(2300, 0.006, seed + 11)), puff(560 * by, 0.026, seed + 12, 0.6), (0, 0.5, puff(290 * by, 0.03, seed + 13, 0.8)),
                (0, 0.45, thump(190 * by, 62, 0.022)), (0, 0.5, plate(430 * by, 0.03, seed + 14)), (0.07, 0.2, clunk(620 * by, seed, 0.014)),
                tail=(0.22, 0.055, 1900), drive=3)


def motor(seconds, brights, seed):
    """The rush of a rocket tears and crackles."""
    gas = full(low(high(noise(seconds, seed), 90), contour(seconds, *brights), 0.9))
    return full(driven(unsteady(unsteady(gas, 0.7, 90, seed + 1), 0.3, 14, seed + 2), 2.5))


@sound(loudness=-17, quality=CRISP)
def missile_launch():
    """It catches with a bang, and is gone."""
    away = shaped(motor(1.5, (7000, 5000, 2200, 900, 350), 13), (0, 0), (0.1, 1), (0.3, 0.75), (0.8, 0.25), (1.5, 0))
    return mix((0.006, 1, burst(0.02, 0.8, 16)), (0.03, 0.45, away), (0.05, 0.25, rolling(0.25, 1500, 18)))


def burst(half, weight, seed):
    """The blow itself: all that it has comes at once."""
    return full(driven(full(mix(crack(1500, 0.01, seed), full(blast(half * 9, half, 7000 / weight, 160 / weight, seed + 1)),
                                (0, 0.7, puff(330 / weight, half * 0.7, seed + 2, 0.6)), (0, 0.5, thump(130 / weight**0.5, 38, half * 0.7)))), 2.6))


def falling(count, seconds, lowest, highest, seed):
    """Earth and steel come down again, the heavy pieces first."""
    def piece(dice):
        pitch, number = lowest * (highest / lowest) ** dice.random(), dice.randrange(999)
        return plate(pitch * 2, 0.012, number, 4) if dice.random() < 0.25 else puff(pitch, 0.012, number, 1.5)
    return scattered(count, seconds, seed, piece)


def fireball(half, bright, seed):
    """The fire that rolls upwards after the blow."""
    air = low(noise(half * 7, seed), glide(bright, 60, half * 5), 0.9)
    return full(unsteady(unsteady(fading(high(air, 32), half, attack=0.05), 0.6, 22, seed + 1), 0.3, 6, seed + 2))


@sound(loudness=-12.5, quality=CRISP)
def explosion():
    return mix((0.006, 1, burst(0.07, 1, 15)), (0.02, 0.55, fireball(0.18, 700, 28)), (0.05, 0.35, rolling(0.28, 1800, 18)),
               (0.25, 0.13, falling(40, 1.3, 300, 2500, 19)))


@sound(loudness=-11.5, quality=CRISP)
def large_explosion():
    """What was in it goes up a moment later."""
    return mix((0.006, 0.8, burst(0.08, 1.2, 20)), (0.155, 1, burst(0.14, 1.7, 23)), (0.16, 0.8, fireball(0.3, 450, 30)),
               (0.2, 0.4, rolling(0.42, 1200, 26)), (0.5, 0.13, falling(70, 2.2, 200, 1800, 27)))


@sound(loudness=-19, effects=SMALL_ROOM)
def revive():
    power = shaped(low(tone(1.1, glide(45, 180, 1), BRIGHT), glide(200, 4000, 1)), (0, 0), (0.9, 1), (1.1, 0))
    return mix(power, (0.9, 0.6, metal(330, 0.1)), (0.9, 0.5, fading(tone(0.9, note("a4"), BELL), 0.15)))


@sound(loudness=-26, takes=3)
def dissolve(take):
    """Embers eat their way through what has fallen, and it crumbles."""
    by, seed = varied(take, 0.12)
    sizzle = unsteady(band(noise(0.7, seed), contour(0.7, 3600 * by, 2400 * by, 1300 * by), 0.8), 0.9, 60, seed + 1)
    return mix(shaped(full(sizzle), (0, 0), (0.06, 1), (0.3, 0.5), (0.7, 0)), (0.02, 0.9, grit(60, 0.65, 900 * by, 5500, seed + 2)),
               (0.01, 0.4, puff(260 * by, 0.05, seed + 3)))


@sound(loudness=-20, effects=SMALL_ROOM)
def door_open():
    air = shaped(high(noise(0.35, 20), 2500), (0, 1), (0.05, 0.6), (0.35, 0))
    return mix((0, 0.6, air), (0.05, 0.5, servo(0.6, 62, 96)), (0.63, 1.1, metal(170, 0.05)))


@sound(loudness=-20, effects=SMALL_ROOM)
def door_close():
    return mix((0, 0.5, servo(0.55, 96, 60)), (0.54, 1.6, metal(120, 0.07)), (0.54, 1.2, thump(100, 40, 0.06)),
               (0.62, 0.4, shaped(high(noise(0.25, 21), 2800), (0, 1), (0.25, 0))))


@sound(loudness=-18, effects=OPEN_AIR)
def ship_door_open():
    return mix((0, 0.7, shaped(high(noise(0.7, 22), 1800), (0, 1), (0.1, 0.5), (0.7, 0))), (0.1, 0.7, servo(1.5, 38, 52)),
               (1.55, 1.5, metal(95, 0.12)), (1.55, 1, thump(80, 32, 0.1)))


@sound(loudness=-18, effects=OPEN_AIR)
def ship_door_close():
    return mix((0, 0.7, servo(1.4, 52, 36)), (1.38, 2, metal(80, 0.14)), (1.38, 1.5, thump(85, 30, 0.12)),
               (1.5, 0.5, shaped(high(noise(0.4, 23), 2000), (0, 1), (0.4, 0))))


@sound(loudness=-19, effects=OPEN_AIR)
def landing_close():
    return mix((0, 0.8, servo(1.0, 70, 110)), (0.98, 1.2, metal(210, 0.06)), (1.1, 0.9, metal(160, 0.07)))


@sound(loudness=-18, effects=SMALL_ROOM)
def crate_opening():
    return mix((0, 1, metal(410, 0.03)), (0.08, 0.9, metal(350, 0.03)),
               (0.16, 0.7, shaped(high(noise(0.6, 24), glide(4500, 1200, 0.6)), (0, 1), (0.6, 0))),
               (0.2, 0.5, servo(0.5, 80, 130)), (0.7, 0.6, fading(tone(0.8, note("d5"), BELL), 0.12)))


@sound(loudness=-18, effects=OPEN_AIR)
def sentinel_charging():
    """An alien eye that opens: two voices which drift together."""
    one, other = (tone(1.8, glide(start, 420, 1.7), BRIGHT) for start in (70, 95))
    return shaped(low(times(mix(one, other), tone(1.8, glide(4, 42, 1.8), start=0.25)), glide(300, 5000, 1.8), 2),
                  (0, 0), (1.7, 1), (1.8, 0))


@sound(loudness=-15, effects=OPEN_AIR)
def sentinel_firing():
    beam = driven(mix(tone(0.45, glide(1900, 240, 0.4), BRIGHT), tone(0.45, glide(1870, 310, 0.4), BRIGHT)), 2)
    return mix(shaped(low(beam, 6000), (0, 1), (0.3, 0.7), (0.45, 0)), (0, 1.4, thump(140, 38, 0.09)),
               (0, 0.9, blast(0.4, 0.05, 9000, 900, 25)))


@sound(loudness=-21, effects=OPEN_AIR)
def engine_boost():
    return mix(shaped(low(noise(2.2, 26), glide(250, 3200, 0.9)), (0, 0), (0.5, 1), (1.0, 0.8), (2.2, 0)),
               (0, 0.5, shaped(tone(2.2, glide(50, 135, 0.9), WARM), (0, 0), (0.6, 1), (2.2, 0))))


@sound(loudness=-21, loops=True)
def engine():
    """Steady thrust for ships; they bend its pitch."""
    flame = looped(mix((0, 1, low(noise(3.6, 27), 900)), (0, 0.5, band(noise(3.6, 28), 2200, 0.8))), 3)
    turbine = mix(*((0, level, tone(3, pitch, WARM)) for pitch, level in ((55, 0.25), (110 + 1 / 3, 0.15), (663, 0.03))))
    return mix(flame, turbine)


@sound(loudness=-23, loops=True)
def extractor():
    """A drill that turns and bites, once in each half second."""
    strokes = mix(*((i * 0.5, 0.5, metal(140 + 12 * (i % 2), 0.05, i + 40)) for i in range(4)))
    grind = looped(band(noise(2.4, 29), 420, 1.2), 2)
    return mix((0, 0.8, times(grind, [0.6 + 0.4 * math.cos(2 * math.pi * i / (RATE / 2)) for i in range(2 * RATE)])),
               (0, 0.3, tone(2, 62, HOLLOW)), strokes)[:2 * RATE]


@sound(loudness=-28, loops=True, quality=0)
def wind():
    """Over sand; it swells twice in each round."""
    air = looped(mix(low(noise(9, 30), 380), (0, 0.5, band(noise(9, 31), wobble(850, 0.35, 0.25), 4))), 8)
    return [value * (0.7 - 0.3 * math.cos(2 * math.pi * i / (4 * RATE))) for i, value in enumerate(air)]


def footstep(seed):
    dice = random.Random(seed)
    sand = band(noise(0.2, seed), dice.uniform(1300, 2000), 0.8)
    return mix(fading(tone(0.12, glide(130, 60, 0.05)), 0.018),
               (0.01, 0.8, shaped(sand, (0, 0), (0.02, 1), (0.07, 0.35), (0.1, 0.6), (0.2, 0))))


def heavy_footstep(seed):
    dice = random.Random(seed)
    return mix((0, 1.6, thump(dice.uniform(85, 100), 32, 0.07)), (0, 0.6, metal(dice.uniform(130, 175), 0.04, seed)),
               (0.03, 0.7, footstep(seed)), (0.12, 0.25, servo(0.25, 140, 105)))


def bullet_impact(number):
    """On armour, heard from within or from near. The first two fly on, tumbling."""
    pitch = (270, 214, 180, 227)[number - 1]
    way = contour(0.35, 3400 - 500 * number, 2000, 900)
    tumbling = pulsed(band(noise(0.35, number), lambda time: way(time) * (1 + 0.08 * math.sin(time * 260)), 9), glide(70, 35, 0.35), 0.9)
    return mix((0.004, 0.8, crack(2600, 0.002, number + 4)), (0.004, 0.5, puff(pitch, 0.016, number + 8, 1.5)), (0.004, 0.35, thump(pitch, pitch * 0.6, 0.014)),
               (0.004, 1, plate(pitch * 3, 0.018, number + 12)), (0.01, 0.12, grit(9, 0.12, 2000, 6000, number + 16)),
               (0.015, 0.1 if number < 3 else 0, full(shaped(tumbling, (0, 0), (0.03, 1), (0.35, 0)))))


# Several bullets may strike within a moment, beside one's own gun: their peaks must leave room for each other.
for make, count, loudness, highest_peak in ((footstep, 4, -25, HIGHEST_PEAK), (heavy_footstep, 4, -18, HIGHEST_PEAK), (bullet_impact, 4, -20, 0.45)):
    for number in range(1, count + 1):
        add(f"{make.__name__.replace('_', '-')}-{number}", lambda make=make, seed=number: make(seed), loudness, highest_peak=highest_peak)

if __name__ == "__main__":
    write_all()
