"""How machines end, and what players hear of their own suit."""

from files import add, sound, write_all
from hardware import *


@sound(loudness=-20, quality=3)
def droid_death():
    """A short circuit, its motors run down, and it falls."""
    motors = shaped(pulsed(low(tone(0.85, glide(880, 55, 0.85), HOLLOW), 3000), glide(32, 9, 0.85), 0.6), (0, 0), (0.02, 1), (0.85, 0))
    return mix((0.001, 0.8, puff(1300, 0.02, 1)), (0, 0.6, arcs(0.5, 2)), (0.03, 0.5, motors), (0.62, 0.7, thump(130, 50, 0.04)),
               (0.62, 0.8, scrap(9, 0.4, 220, 900, 3)))


@sound(loudness=-16, quality=3)
def structure_death():
    """It bursts, its girders groan, and it comes down in pieces."""
    burst = driven(mix((0, 1.6, full(blast(1.8, 0.16, 6000, 140, 4))), (0, 0.5, thump(110, 30, 0.15)), crack(2000, 0.012, 5)), 1.4)
    groan = throat(1.3, (95, 120, 72, 48), (520, 610, 330), 6, rough=0.02, breath=0.05)
    return high(mix((0.006, 1, burst), (0.05, 0.3, rolling(0.4, 900, 7)), (0.1, 0.15, arcs(0.9, 8)), (0.35, 0.3, groan),
                    (1.15, 0.35, thump(90, 34, 0.09)), (1.15, 0.45, scrap(34, 1.1, 130, 950, 9)), (1.15, 0.4, rolling(0.2, 2200, 16))), 30)


def player_hurt(seed):
    """A blow on the armour, and the breath that it drives out."""
    dice = random.Random(seed)
    pitch, mouth = dice.uniform(125, 160), dice.uniform(520, 680)
    grunt = low(throat(dice.uniform(0.2, 0.28), (pitch, pitch * 1.1, pitch * 0.7), (mouth, mouth * 0.8), seed, 0.04, 0.6), 3000)
    return mix((0.001, 0.55, thump(140, 50, 0.035)), (0.001, 0.6, puff(330, 0.02, seed)), (0.001, 0.3, latch(480, seed)),
               (0.04, 0.7, grunt))


for number in (1, 2, 3):
    add(f"player-hurt-{number}", lambda seed=number: player_hurt(seed), -18, quality=3)


@sound(loudness=-20, quality=3)
def low_health():
    """A heart that pounds, a breath in the helmet; the suit's warning comes from far away."""
    def beat(seed, weight):
        return mix(fading(tone(0.3, glide(112 * weight, 58, 0.1), WARM), 0.03, attack=0.01),
                   (0, 0.9, full(fading(band(noise(0.25, seed), 170 * weight, 1), 0.024, attack=0.008))), (0, 0.12, puff(420, 0.012, seed)))

    def breath(seconds, mouth, seed):
        air = noise(seconds, seed)
        return full(swell(mix(band(air, mouth, 2), (0, 0.6, band(air, mouth * 2.3, 3)), (0, 0.25, band(air, mouth * 4.1, 3))), 0.45))
    warning = low(mix(tone(0.16, note("b4"), HOLLOW), (0.18, 1, tone(0.2, note("f4"), HOLLOW))), 650)
    warning = shaped(warning, (0, 0), (0.02, 1), (0.3, 1), (0.38, 0))
    return mix(*((0.003 + i * 0.62, 1 - i * 0.12, mix(beat(30 + i, 1), (0.2, 0.65, beat(40 + i, 1.15)))) for i in range(4)),
               (0.1, 0.16, breath(0.8, 820, 50)), (1.15, 0.2, breath(1.1, 560, 51)), (0.3, 0.1, warning), (1.54, 0.07, warning))


@sound(loudness=-16, quality=3)
def player_death():
    """The last blow, the fall, and the suit goes dark."""
    suit = shaped(low(tone(1.4, glide(440, 40, 1.4), BRIGHT), glide(3000, 200, 1.4)), (0, 0), (0.05, 1), (1.4, 0))
    groan = low(throat(0.6, (150, 135, 75), (680, 420), 17, 0.05, 0.8), 2600)
    return mix((0.004, 0.8, puff(330, 0.03, 18)), (0.004, 0.6, thump(140, 40, 0.07)), (0.03, 0.7, groan), (0.1, 0.3, suit),
               (0.6, 0.6, thump(110, 45, 0.05)), (0.6, 0.5, scrap(5, 0.25, 200, 520, 19)))


@sound(loudness=-19, quality=3)
def jet_start():
    return mix((0.001, 0.4, latch(1500, 10, 0.004)), (0.03, 0.8, thump(130, 48, 0.05)), (0.03, 0.7, puff(350, 0.05, 11)),
               (0.02, 0.8, rush(0.8, 500, 2600, 12, 0.8, 0.15)),
               (0.02, 0.08, shaped(tone(0.7, glide(600, 2100, 0.45), (1, 0.3)), (0, 0), (0.3, 1), (0.7, 0))))


@sound(loudness=-23, loops=True, quality=3)
def jet():
    flame = mix(full(unsteady(band(noise(2.4, 13), 260, 0.7), 0.5, 40, 14)), (0, 0.55, full(band(noise(2.4, 15), 1900, 0.9))))
    return mix(looped(flame, 2), (0, 0.05, tone(2, 2100, (1, 0.3))), (0, 0.03, tone(2, 2106)))


if __name__ == "__main__":
    write_all()
