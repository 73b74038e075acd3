"""The air of the worlds beyond the desert. Each loop is long enough that its gusts aren't known again."""

from air import gusts
from files import sound, write_all
from hardware import *

SECONDS = 16


def gust(*settings):
    return gusts(SECONDS, *settings)


@sound(loudness=-28, loops=True, quality=0)
def snow():
    """It howls around edges of ice, and drives grains before it."""
    return mix((0, 0.6, gust(240, 0.8, 0.2, 0.4, 1)), gust(620, 22, 0.3, 0.5, 2), (0, 0.55, gust(1050, 28, 0.25, 0.7, 3)),
               (0, 0.16, gust(5500, 1, 0.1, 0.5, 2)))


@sound(loudness=-26, loops=True, quality=0)
def storm():
    """A blizzard: it leans on everything, and howls on two notes that never agree."""
    return mix((0, 1, gust(95, 0.7, 0.35, 0.5, 11)), (0, 0.7, gust(330, 1, 0.35, 0.8, 12)), (0, 0.8, gust(480, 16, 0.4, 0.55, 13)),
               (0, 0.5, gust(810, 24, 0.35, 0.9, 14)), (0, 0.3, gust(6200, 0.8, 0.15, 1.1, 13)))


@sound(loudness=-29, loops=True, quality=0)
def zephyr():
    """A slow breath, in which the crystals sound."""
    dice = random.Random(4)
    chimes = mix(*((dice.random() * SECONDS, dice.uniform(0.3, 1), fading(tone(2.4, note(dice.choice(("f6", "g6", "b6", "c7")))), 0.3, 0.05))
                   for _ in range(11)))
    return mix(gust(170, 1, 0.3, 0.25, 5), (0, 0.2, gust(1300, 1.2, 0.4, 0.3, 6)), (0, 0.05, wrapped(chimes, SECONDS)),
               *((0, 0.4, gust(note(name), 70, 0.004, 0.35, 7 + i)) for i, name in enumerate(("f4", "c5", "g5"))))


if __name__ == "__main__":
    write_all()
