"""The rarer aliens, and their hive. As in `aliens.py`, an attack rises, a hurt is short, and a death sinks.

Leapers yelp, clusters boil in three voices, mantises saw, forktails click, striders hoot through long pipes,
corruptors sing, drakes scream, reavers bellow under their plates, and grubs squeal.
"""

from beasts import *
from files import sound, write_all
from hardware import flame, shards, steady, swell, whine, wrapped


def squelch(seconds, pitch, seed):
    return full(mix(unsteady(rush(seconds, pitch * 2.5, pitch, seed, 4, 0.2), 0.9, 45, seed), bubbles(int(seconds * 40), seconds, pitch * 0.5, pitch * 1.6, seed)))


def yelp(seconds, pitch, seed):
    return throat(seconds, (pitch * 0.6, pitch * 1.2, pitch), (650, 1150, 800), seed, rough=0.03, growl=0.7)


def leaper_attack(seed, by):
    return mix(*((i * 0.15, 0.7 + i * 0.15, yelp(0.13, (300 + 60 * i) * by, seed + i)) for i in range(3)))


def leaper_hurt(seed, by):
    return yelp(0.2, 560 * by, seed)


def leaper_death(seed, by):
    return mix(*((i * 0.19, 1 - i * 0.2, yelp(0.17 + i * 0.04, 520 * by * 0.76**i, seed + i)) for i in range(4)), (0.3, 0.6, collapse(seed, 1.2)))


def leaper_leap(seed, by):
    return mix((0.003, 0.7, thump(170, 70, 0.025)), (0.02, 1, throat(0.65, (240, 620, 760, 700), (600, 1300, 1500), seed, rough=0.03, growl=0.6)),
               (0.05, 0.4, rush(0.5, 700, 2400, seed, 2, 0.5)))


def cluster_attack(seed, by):
    return mix(*((i * 0.05, 1, pulsed(throat(0.42, (pitch, pitch * 2, pitch * 2.6), (800, 1900), seed + i, rough=0.1), 13 + i * 5, 0.7))
                 for i, pitch in enumerate((330, 420, 530))))


def cluster_hurt(seed, by):
    return mix(*((i * 0.07, 1, squelch(0.16, pitch * by, seed + i)) for i, pitch in enumerate((210, 290, 380))))


def cluster_death(seed, by):
    """One sac sets off the next."""
    return mix(*((0.006 + i * 0.13, 1, driven(mix(full(blast(0.9, 0.08, 4000, 150, seed + i)), (0, 0.5, thump(170 - 35 * i, 36, 0.07))), 2))
                 for i in range(3)), (0.2, 0.9, bubbles(60, 1.2, 140, 700, seed)))


def saw(seconds, speeds, pitches, seed):
    """One leg drawn over the teeth of another."""
    return swell(pulsed(band(noise(seconds, seed), contour(seconds, *pitches), 9), contour(seconds, *speeds), 1), 0.35)


def mantis_attack(seed, by):
    """It spits."""
    return mix((0, 0.7, saw(0.16, (70, 120), bent((1800, 2900), by), seed)), (0.1, 0.9, puff(750 * by, 0.014, seed, 3)),
               (0.11, 0.9, squelch(0.25, 800 * by, seed)))


def mantis_hurt(seed, by):
    return mix(saw(0.11, (130, 110), bent((3200, 2700), by), seed), (0.12, 0.8, saw(0.13, (120, 80), bent((3000, 2100), by), seed)))


def mantis_death(seed, by):
    return mix(*((i * 0.24, 1 - i * 0.2, saw(0.24, (120 * 0.65**i, 85 * 0.65**i), bent((3000, 2300), by * 0.78**i), seed + i)) for i in range(4)),
               (0.3, 0.6, collapse(seed)))


def forktail_attack(seed, by):
    """Two stings, two snaps."""
    return mix((0, 0.6, rattle(0.14, (60, 95), 2600 * by, seed)),
               *((start, 1, mix(puff(1500 * by, 0.005, seed, 4), (0, 0.6, rush(0.1, 6500, 3200, seed, 6, 0.1)))) for start in (0.14, 0.22)))


def forktail_hurt(seed, by):
    return mix(rattle(0.16, (90, 55), 3100 * by, seed), (0, 0.35, whine(0.12, bent((3300, 4100, 2900), by), 0.2)))


def forktail_death(seed, by):
    return mix(rattle(0.7, (85, 35, 10), 2500 * by, seed), (0, 0.3, whine(0.4, bent((3900, 3000, 1300), by), 0.1)), (0.1, 0.6, collapse(seed, 0.7)))


def hoot(seconds, pitches, seed):
    pipe = contour(seconds, *pitches)
    return swell(mix(unsteady(tone(seconds, pipe, (1, 0, 0.5, 0, 0.25)), 0.4, 25, seed),
                     (0, 2, band(noise(seconds, seed), lambda time: pipe(time) * 3, 10))), 0.25)


def strider_attack(seed, by):
    """A spine is blown from it."""
    return mix(hoot(0.22, bent((230, 400), by), seed), (0.14, 0.9, puff(900, 0.008, seed, 5)), (0.15, 0.5, whine(0.35, bent((4200, 2100), by), 0.05)))


def strider_hurt(seed, by):
    return pulsed(hoot(0.3, bent((470, 520, 340), by), seed), 17, 0.6)


def strider_death(seed, by):
    return mix(pulsed(hoot(1.3, bent((440, 490, 300, 130), by), seed), glide(16, 5, 1.3), 0.6),
               (0.45, 0.9, rattle(0.7, (9, 20), 620, seed)), (0.95, 0.7, collapse(seed, 1.3)))


def strider_step(seed, by):
    return mix((0.003, 1, puff(1150 * by, 0.006, seed, 8)), (0.003, 0.4, puff(380 * by, 0.01, seed, 5)), (0.01, 0.15, grit(4, 0.06, 2000, 4500, seed)))


def claw(dice):
    """It taps the ground with its tip, and drags a little grit along."""
    pitch = dice.uniform(650, 1500)
    return mix(puff(pitch, 0.005, dice.randrange(999), 3), (0, 0.5, puff(pitch * dice.uniform(2.2, 3.1), 0.0025, dice.randrange(999), 3)),
               (0.003, dice.uniform(0.4, 0.8), grit(dice.randint(8, 16), dice.uniform(0.04, 0.09), 1800, 6500, dice.randrange(999))))


def scuttle_step(seed, by):
    """The legs of one side come down one after the other, soft enough for dozens at once."""
    dice = random.Random(seed)
    time, claws = 0.003, []
    for _ in range(dice.randint(3, 4)):
        claws.append((time, dice.uniform(0.4, 1), claw(dice)))
        time += dice.uniform(0.03, 0.07)
    return mix(*claws)


def strider_mending(seed, by):
    return mix(*((i * 0.2, 0.7, hoot(0.45, (pitch, pitch * 1.03), seed + i)) for i, pitch in enumerate((262, 330, 415, 524))),
               (0, 0.5, bubbles(30, 1, 500, 1400, seed)[::-1]))


def song(seconds, pitches, seed, top=0.3):
    """Two glassy voices, a little more than a fourth apart."""
    line = contour(seconds, *pitches)
    voices = (tone(seconds, lambda time, by=by, speed=speed: line(time) * by * (1 + 0.025 * math.sin(time * speed)), BELL)
              for by, speed in ((1, 41), (1.41, 33)))
    return swell(unsteady(mix(*voices), 0.5, 12, seed), top)


def corruptor_attack(seed, by):
    return mix((0, 0.7, song(0.7, bent((280, 330, 560), by), seed, 0.6)), (0.05, 0.8, thump(90, 260, 0.035)), (0.08, 0.6, squelch(0.25, 330, seed)))


def corruptor_hurt(seed, by):
    return song(0.32, bent((700, 780, 520), by), seed, 0.1)


def corruptor_death(seed, by):
    return mix(pulsed(song(1.6, bent((720, 600, 300, 110), by), seed, 0.08), glide(14, 4, 1.6), 0.6), (0.1, 0.3, hiss(1.2, 2600, 700, seed, 0.2)),
               (0.9, 0.6, squelch(0.5, 260, seed)))


def corruptor_turning(seed, by):
    """Its song takes hold of a unit."""
    return mix((0.004, 0.9, squelch(0.3, 420, seed)), (0.004, 0.6, thump(160, 50, 0.05)), pulsed(song(1.3, (560, 400, 396), seed, 0.15), glide(30, 6, 1.3), 0.8))


def scream(seconds, pitches, mouths, seed):
    return full(mix(throat(seconds, pitches, mouths, seed, rough=0.05, breath=0.5, growl=0.8),
                    (0, 0.7, roar(seconds, bent(pitches, 0.26), bent(mouths, 0.4), seed))))


def drake_attack(seed, by):
    return scream(1.4, bent((240, 470, 520, 490, 330), by), (700, 1350, 1400, 900), seed)


def drake_hurt(seed, by):
    return scream(0.5, bent((560, 600, 340), by), (1400, 900), seed)


def drake_death(seed, by):
    return mix(pulsed(scream(2.6, (480, 620, 500, 300, 130), (1300, 1500, 1000, 500), seed), glide(26, 6, 2.6), 0.45), (1.7, 0.6, collapse(seed, 2.6)))


def drake_fire(seed, by):
    return mix(flame(2.2, (350, 2400, 1700, 1200, 400), seed, 0.15), (0, 0.35, throat(1.8, (70, 85, 60), (400, 600, 350), seed, 0.15, 1, 1)))


def bellow(seconds, pitches, seed):
    """Heard through a shell that rings with it."""
    voice = throat(seconds, pitches, (210, 330, 240), seed, rough=0.025, breath=0.15, growl=0.5)
    return full(mix(low(voice, 1100), (0.011, 0.7, low(voice, 1100)), (0, 0.8, band(voice, 415, 12))))


def reaver_attack(seed, by):
    return mix(bellow(1, bent((82, 138, 146, 130), by), seed), (0, 0.5, rattle(0.5, (14, 24), 480, seed)))


def reaver_hurt(seed, by):
    return mix(bellow(0.36, bent((165, 110), by), seed), (0, 0.7, rattle(0.2, (30, 18), 560, seed)))


def reaver_death(seed, by):
    return mix(bellow(2, (150, 170, 110, 70, 44), seed), (0.6, 0.6, rattle(1.2, (20, 5), 420, seed)), (1.3, 0.7, collapse(seed, 2.4)),
               (1.3, 0.3, shards(25, 0.6, 1500, 5000, seed)))


def reaver_roll(seed, by):
    """Plate after plate strikes the ground."""
    plates = mix(*((2.2 * (i / 26) ** 0.75, 1, mix(thump(150, 60, 0.02), puff(380 + i % 3 * 70, 0.014, seed + i, 3))) for i in range(26)))
    return swell(mix(full(plates), (0, 0.6, full(unsteady(low(noise(2.4, seed), 260), 0.6, 20, seed))), (0.3, 0.3, grit(50, 2, 900, 3000, seed))), 0.45)


def reaver_ice(seed, by):
    return mix(unsteady(hiss(2, 3600, 1700, seed, 0.15), 0.3, 20, seed), (0, 0.6, rush(2, 700, 400, seed, 1, 0.2)), (0.15, 0.5, shards(70, 1.7, 2800, 7500, seed)))


def grub_hurt(seed, by):
    return mix(throat(0.34, bent((820, 1250, 1100, 1300), by), (1100, 1900), seed, rough=0.02, breath=0.1), (0, 0.6, squelch(0.2, 350, seed)))


def grub_death(seed, by):
    return mix(pulsed(throat(0.8, (1350, 1200, 600, 260), (1900, 1300, 600), seed, rough=0.03, breath=0.1), 11, 0.6), (0.3, 0.9, squelch(0.6, 240, seed)))


def grub_burrow(seed, by):
    return mix(pulsed(rush(1.3, 700, 170, seed, 1, 0.2), 6, 0.85), (0, 0.5, grit(50, 1.2, 700, 3200, seed)), (0, 0.4, squelch(0.5, 280, seed)))


def block(seed, by):
    """A blow on a guard of thick shell."""
    return mix((0.003, 1, thump(150 * by, 70, 0.03)), (0.003, 1, puff(310 * by, 0.022, seed, 5)), (0.003, 0.5, puff(1200 * by, 0.005, seed, 3)))


def acid_burst(seed, by):
    return mix((0.005, 1, full(blast(0.5, 0.05, 3500, 200, seed))), (0.005, 0.6, thump(140, 45, 0.05)), (0.02, 0.8, squelch(0.5, 380, seed)),
               (0.1, 0.25, unsteady(hiss(1.1, 6000, 4200, seed, 0.15), 0.7, 50, seed)))


def nest_birth(seed, by):
    return mix((0, 0.6, throat(0.5, bent((55, 80, 95), by), (220, 380), seed, growl=0.8)), (0.2, 1, squelch(0.5, 300 * by, seed)),
               (0.3, 0.7, thump(80, 220, 0.03)))


def nest_growth(seed, by):
    sinews = band(tone(2, glide(11, 48, 2), (1,) * 40), glide(260, 800, 2), 5)
    return mix(swell(unsteady(sinews, 0.6, 14, seed), 0.7), (0, 0.6, throat(2, (42, 55, 74), (180, 330), seed, growl=0.8)),
               (0, 0.6, bubbles(50, 1.9, 130, 480, seed)[::-1]))


def nest_death(seed, by):
    return mix(acid_burst(seed, by), *((0.1 + i * 0.15, 0.45, throat(2.1, bent((190, 220, 120, 50), share), (600, 700, 260), seed + i, growl=0.7))
                                       for i, share in enumerate((1, 0.62, 1.5))), (0.9, 0.7, collapse(seed, 2.6)), (1, 0.5, squelch(1.2, 200, seed)))


def sentinel_rise(seed, by):
    return mix(unsteady(rush(1.2, 140, 600, seed, 1.5, 0.4), 0.7, 24, seed), (0, 0.5, grit(40, 1.1, 700, 3000, seed)),
               (0.3, 0.5, pulsed(whine(1, (110, 210, 420), 0.8, BRIGHT[:8]), 19, 0.7)), (1.1, 0.6, squelch(0.18, 700, seed)))


def sentinel_death(seed, by):
    return mix((0.004, 1, squelch(0.35, 600, seed)), (0.004, 0.8, puff(900, 0.015, seed, 3)),
               (0.02, 0.7, pulsed(whine(1.2, (840, 420, 60), 0.05, BRIGHT[:8]), glide(42, 4, 1.2), 0.8)), (0.7, 0.7, collapse(seed, 1.7)))


add_cries({
    leaper_attack: (-22, 2), leaper_hurt: (-23, 2), leaper_death: (-20, 2), leaper_leap: (-19, 1),
    cluster_attack: (-20, 1), cluster_hurt: (-22, 2), cluster_death: (-17, 1),
    mantis_attack: (-23, 2), mantis_hurt: (-25, 2), mantis_death: (-22, 2),
    forktail_attack: (-25, 2), forktail_hurt: (-26, 2), forktail_death: (-23, 2),
    strider_attack: (-22, 2), strider_hurt: (-23, 2), strider_death: (-21, 1), strider_step: (-32, 3), strider_mending: (-23, 1),
    corruptor_attack: (-21, 2), corruptor_hurt: (-23, 2), corruptor_death: (-20, 1), corruptor_turning: (-19, 1),
    drake_attack: (-17, 2), drake_hurt: (-19, 2), drake_death: (-16, 1), drake_fire: (-18, 1),
    reaver_attack: (-17, 2), reaver_hurt: (-20, 2), reaver_death: (-16, 1), reaver_roll: (-18, 1), reaver_ice: (-20, 1),
    grub_hurt: (-23, 2), grub_death: (-21, 1), grub_burrow: (-22, 1), block: (-22, 1), acid_burst: (-19, 1),
    nest_birth: (-22, 1), nest_growth: (-20, 1), nest_death: (-16, 1), sentinel_rise: (-20, 1), sentinel_death: (-19, 1),
    scuttle_step: (-35, 6),
})


@sound(loudness=-37, loops=True)
def swarm_rustle():
    """Hundreds of claws far away, none of them to be told apart; at times there are more of them."""
    dice, seconds = random.Random(7), 5
    claws = []
    for time in (dice.random() * seconds for _ in range(1200)):
        claws.append((time + 0.15 * (1 + math.sin(time * 4 * math.pi / seconds)), dice.uniform(0.3, 1), claw(dice)))
    return low(mix(wrapped(mix(*claws), seconds), (0, 0.25, steady(seconds, 1500, 0.6, 8, 0.5))), 3000)


@sound(loudness=-22, loops=True)
def drake_wings():
    """Two beats of leather."""
    def beat(seed):
        return mix(rush(0.6, 420, 110, seed, 1.2, 0.45), (0.27, 0.6, thump(95, 45, 0.05)), (0.25, 0.25, puff(650, 0.03, seed)))
    return wrapped(mix(beat(1), (1, 0.9, beat(2))), 2)


if __name__ == "__main__":
    write_all()
