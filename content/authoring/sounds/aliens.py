"""The cries of the aliens. Each family has its own register and its own way to sound, so that ears tell what comes:
runners chatter, flyers shriek over their wings, brutes roar, scorpions hiss and rattle, and bombs boil.

An attack rises, a hurt is short, and a death sinks.
"""

from beasts import *
from files import add, sound, write_all


def runner_attack(seed, by):
    snarl = pulsed(throat(0.42 / by, bent((330, 520, 640, 500), by), (900, 1500, 1300), seed, growl=0.5), 27 * by, 0.85)
    return mix(snarl, (0.3 / by, 0.6, puff(2200, 0.005, seed, 3)), (0.35 / by, 0.5, puff(1700, 0.005, seed, 3)))


def runner_hurt(seed, by):
    return pulsed(throat(0.2, bent((640, 900, 560), by), (1500, 1200), seed), 38, 0.5)


def runner_death(seed, by):
    squeal = pulsed(throat(0.7, bent((700, 820, 480, 290, 170), by), (1500, 1200, 650), seed, growl=0.4), glide(36, 11, 0.7), 0.8)
    return mix(squeal, (0, 0.6, collapse(seed)))


def flyer_attack(seed, by):
    return mix((0, 0.8, wings(0.6, bent((150, 230, 190), by), seed)),
               (0.14, 0.7, throat(0.38, bent((1300, 2000, 2300), by), (2000, 2600), seed, rough=0.03, breath=0.15)))


def flyer_hurt(seed, by):
    chirp = throat(0.09, bent((2400, 1700), by), (2500, 2000), seed, rough=0.02, breath=0.15)
    return mix((0, 0.6, wings(0.28, bent((240, 170), by), seed)), chirp, (0.11, 0.6, chirp))


def flyer_death(seed, by):
    return mix((0, 0.8, pulsed(wings(0.9, bent((230, 150, 55), by), seed), glide(22, 7, 0.9), 0.7)),
               (0, 0.7, throat(0.55, bent((2400, 1900, 850), by), (2600, 1400), seed, rough=0.04, breath=0.15)),
               (0, 0.4, grit(8, 0.1, 1500, 4500, seed)))


def brute_attack(seed, by):
    return roar(1.1, bent((62, 104, 112, 78), by), (260, 520, 560, 340), seed)


def brute_hurt(seed, by):
    return roar(0.42, bent((118, 96, 66), by), (480, 290), seed)


def brute_death(seed, by):
    return mix(pulsed(roar(2, bent((105, 128, 88, 58, 36), by), (520, 580, 400, 280, 190), seed), glide(30, 7, 2), 0.5),
               (1.1, 0.6, collapse(seed, 2.2)))


def scorpion_attack(seed, by):
    return mix((0, 0.7, rattle(0.35, (22, 55), 1100 * by, seed)), (0.1, 1, hiss(0.45, 2400 * by, 4600 * by, seed, 0.7)),
               (0.48, 0.9, puff(800, 0.012, seed, 3)))


def scorpion_hurt(seed, by):
    return mix(hiss(0.26, 4600 * by, 3300 * by, seed, 0.08), (0, 0.8, rattle(0.15, (50, 35), 1300 * by, seed)))


def scorpion_death(seed, by):
    return mix(unsteady(hiss(0.9, 4600 * by, 1300 * by, seed, 0.08), 0.5, 18, seed), (0, 0.8, rattle(1, (48, 22, 7), 1000 * by, seed)),
               (0.25, 0.7, collapse(seed, 1.3)))


def bomb_attack(seed, by):
    """Heard together with its burst, so it is shrill."""
    return pulsed(throat(0.4, bent((700, 1500, 1900), by), (1200, 2400), seed, rough=0.1), glide(14, 30, 0.4), 0.7)


def bomb_hurt(seed, by):
    return mix(bubbles(10, 0.2, 240 * by, 620 * by, seed), (0, 0.5, pulsed(throat(0.22, bent((190, 280), by), (350, 650), seed), 20, 0.9)))


def bomb_death(seed, by):
    """The sac bursts, and what it held rains down."""
    return mix((0.006, 0.7, full(driven(mix((0, 1.5, full(blast(1.2, 0.11, 4500, 160, seed))), (0, 0.4, thump(150, 36, 0.1))), 1.8))),
               (0.06, 0.7, bubbles(45, 1, 200 * by, 900 * by, seed)), (0.1, 0.12, hiss(1.2, 5000, 3000, seed, 0.2)))


# Loudness, and how many there are of it: most of what is heard most.
CRIES = {
    runner_attack: (-22, 3), runner_hurt: (-23, 3), runner_death: (-20, 3),
    flyer_attack: (-23, 2), flyer_hurt: (-25, 2), flyer_death: (-22, 2),
    brute_attack: (-17, 2), brute_hurt: (-20, 2), brute_death: (-16, 1),
    scorpion_attack: (-23, 2), scorpion_hurt: (-25, 2), scorpion_death: (-22, 2),
    bomb_attack: (-20, 1), bomb_hurt: (-22, 2), bomb_death: (-18, 1),
}

add_cries(CRIES)


@sound(loudness=-24, loops=True, quality=3)
def bomb_boiling():
    """Gives a bomb away in the crowd, for as long as it lives."""
    kettle = fading(tone(0.25, glide(620, 1250, 0.2), (1, 0.3)), 0.05, attack=0.06)
    kettle = shaped(kettle, (0, 1), (0.2, 1), (0.25, 0))
    boiling = mix(*((i * 0.2, 1, bubbles(7, 0.3, 170, 520, i)) for i in range(11)))
    return mix(looped(boiling, 2), *((0.1 + i * 0.5, 1.2, kettle) for i in range(4)))


@sound(loudness=-18, effects="pad 0 1.2 reverb 70 60 100", quality=3)
def swarm_call():
    """Beyond the dunes one calls, and many answer: a wave begins."""
    call = shaped(throat(1.7, (98, 147, 147, 139, 104), (330, 600, 420), 1, rough=0.015, breath=0.15, growl=0.6), (0, 0), (0.3, 1))
    answers = mix(*((0.8 + i * 0.13, 0.3 - i * 0.025, runner_attack(i, 0.7 + i * 0.37 % 0.5)) for i in range(8)))
    return gain(full(low(mix(call, answers), 2400)), 0.5)


def bite(seed):
    """A blow that lands."""
    return mix((0.001, 1, puff(500 + 90 * seed, 0.018, seed)), (0.001, 0.8, thump(170, 65, 0.022)),
               (0.004, 0.5, grit(7, 0.07, 1200, 3500, seed)), (0.01, 0.25, rush(0.13, 3000, 1200, seed, 3, 0.1)))


for number in (1, 2):
    add(f"bite-{number}", lambda seed=number: bite(seed), -24, quality=3)

if __name__ == "__main__":
    write_all()
