"""What is heard on the battlefield."""

from files import add, sound, write_all
from layers import blast, looped, metal, servo, thump
from synth import *

OPEN_AIR = "pad 0 1 reverb 30 70 90"
SMALL_ROOM = "pad 0 0.5 reverb 30 80 20"


@sound(loudness=-15, effects=OPEN_AIR)
def turret_shot():
    return driven(mix((0, 1.6, blast(0.5, 0.035, 9000, 500, 11)), (0, 1.3, thump(190, 45, 0.05)),
                      (0, 0.7, metal(620, 0.02)), (0.004, 0.8, fading(high(noise(0.05, 12), 3500), 0.006))), 1.8)


@sound(loudness=-15, effects=OPEN_AIR)
def missile_launch():
    flame = shaped(band(noise(1.4, 13), glide(2600, 500, 1.4), 0.8), (0, 0.3), (0.08, 1), (0.5, 0.6), (1.4, 0))
    return driven(mix((0, 1.2, blast(0.4, 0.04, 6000, 300, 14)), (0, 1, thump(130, 40, 0.08)), (0.02, 2.2, flame)), 1.4)


@sound(loudness=-14, effects=OPEN_AIR)
def explosion():
    dice = random.Random(3)
    debris = mix(*((0.15 + dice.random() ** 1.5 * 1.2, dice.uniform(0.1, 0.6),
                    fading(band(noise(0.1, i), dice.uniform(700, 3500), 2), 0.014)) for i in range(28)))
    return driven(mix((0, 1.8, blast(2.4, 0.24, 7000, 130, 15)), (0, 1.5, thump(110, 30, 0.2)),
                      (0, 0.8, blast(0.2, 0.015, 12000, 3000, 16)), debris), 1.9)


@sound(loudness=-13, effects=OPEN_AIR)
def large_explosion():
    rumble = shaped(low(noise(3, 17), 140), (0, 0), (0.1, 1), (0.8, 0.6), (3, 0))
    return driven(mix(explosion(), (0.07, 1.3, blast(2.4, 0.3, 3500, 90, 18)), (0, 4, rumble),
                      (0, 1.6, thump(80, 24, 0.3))), 1.5)


@sound(loudness=-19, effects=SMALL_ROOM)
def revive():
    power = shaped(low(tone(1.1, glide(45, 180, 1), BRIGHT), glide(200, 4000, 1)), (0, 0), (0.9, 1), (1.1, 0))
    return mix(power, (0.9, 0.6, metal(330, 0.1)), (0.9, 0.5, fading(tone(0.9, note("a4"), BELL), 0.15)))


@sound(loudness=-20, effects=OPEN_AIR)
def dissolve():
    dice = random.Random(4)
    grains = mix(*((dice.random() * 1.2, dice.uniform(0.2, 1),
                    fading(tone(0.06, dice.uniform(1800, 6500)), 0.008)) for _ in range(90)))
    return mix((0, 0.5, shaped(grains, (0, 0.3), (0.3, 1), (1.3, 0))),
               shaped(band(noise(1.4, 19), glide(600, 5000, 1.4), 2), (0, 0), (0.4, 1), (1.4, 0)))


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


def bullet_impact(seed):
    dice = random.Random(seed)
    return mix((0, 1, blast(0.15, 0.012, 9000, 900, seed)), (0, 0.7, metal(dice.uniform(700, 1500), 0.025, seed)),
               (0.01, 0.25, fading(tone(0.3, glide(dice.uniform(2600, 3800), 1300, 0.3)), 0.05)))


for make, count, loudness in ((footstep, 4, -25), (heavy_footstep, 4, -18), (bullet_impact, 4, -20)):
    for number in range(1, count + 1):
        add(f"{make.__name__.replace('_', '-')}-{number}", lambda make=make, seed=number: make(seed), loudness)

if __name__ == "__main__":
    write_all()
