"""What places sound like while nothing happens there. Loops are heard all around; what is named with a number comes now
and then from somewhere near. `PlaceSounds` says which place has what."""

from air import around, gusts
from files import add, sound, write_all
from hardware import *

SECONDS = 24
QUIET = dict(loudness=-30, loops=True, quality=0)


def gust(*settings):
    return gusts(SECONDS, *settings)


def now_and_then(count, seed, piece):
    """Small sounds within a loop; `piece` makes one from dice."""
    dice = random.Random(seed)
    return wrapped(mix(*((dice.random() * SECONDS, dice.uniform(0.3, 1), piece(dice)) for _ in range(count))), SECONDS)


def drop(dice):
    """Into shallow water, with the ring of the bubble that it leaves."""
    pitch = dice.uniform(700, 1500)
    return mix((0, 0.4, puff(pitch * 3, 0.002, dice.randrange(999))),
               (0.012, 1, fading(tone(0.3, glide(pitch, pitch * 1.5, 0.09)), 0.02)))


@sound(**QUIET)
def dunes():
    """Dry wind over open ground; grains of sand run with it."""
    return around(lambda seed: mix(gust(170, 0.7, 0.35, 0.25, seed + 1), (0, 0.3, gust(620, 2.5, 0.3, 0.35, seed + 2)),
                                   (0, 0.12, gust(5200, 0.8, 0.15, 0.5, seed + 3))))


@sound(**QUIET)
def canyon():
    """The same wind between walls: it blows as over the neck of a bottle."""
    return around(lambda seed: mix(gust(115, 1.2, 0.25, 0.22, seed + 11), (0, 0.4, gust(236, 12, 0.05, 0.3, seed + 12)),
                                   (0, 0.2, gust(354, 16, 0.05, 0.4, seed + 13)), (0, 0.06, gust(4200, 0.8, 0.2, 0.4, seed + 14))))


@sound(**QUIET)
def night():
    """The desert cools down, and what hides by day sings."""
    def chirp(dice):
        pitch, beats = dice.choice((2900, 3150, 3600)), dice.randint(3, 7)
        return pulsed(shaped(tone(beats / 16, pitch), (0, 0), (0.05, 1), (beats / 16, 0)), 16, 1)
    return around(lambda seed: mix(gust(140, 0.7, 0.3, 0.2, seed + 21), (0, 0.08, now_and_then(34, seed + 22, chirp)),
                                   (0, 0.1, gust(480, 4, 0.25, 0.3, seed + 23))))


@sound(**QUIET)
def works():
    """Pipes and pumps behind the wind."""
    motor = hum(SECONDS, (50, 1, WARM), (75, 0.5, SINE), (100.5, 0.4, WARM))
    return around(lambda seed: mix((0, 0.8, gust(180, 0.7, 0.3, 0.25, seed + 31)), (0, 0.2, motor),
                                   (0, 0.12, steady(SECONDS, 1700, 1.5, seed + 32, 0.3))))


@sound(**QUIET)
def pit():
    """A quarry at work out of sight: engines, and the rollers of a belt."""
    engines = looped(unsteady(low(noise(SECONDS + 1, 41), 95, 1.5), 0.5, 9, 41), SECONDS)
    rollers = wrapped(mix(*((beat * 0.75 + 0.02 * (beat % 3), 0.5 + 0.1 * (beat * 7 % 5), puff(900, 0.012, beat, 3))
                            for beat in range(32))), SECONDS)
    return around(lambda seed: mix((0, 0.8, gust(190, 0.7, 0.3, 0.25, seed + 42)), (0, 0.5, full(engines)), (0, 0.07, rollers),
                                   (0, 0.1, gust(5000, 0.8, 0.15, 0.5, seed + 43))))


@sound(**QUIET, effects="reverb 75 40 100")
def cave():
    """Air that hardly moves, and water far within the ice."""
    return around(lambda seed: mix(gust(82, 6, 0.06, 0.15, seed + 51), (0, 0.5, gust(137, 9, 0.05, 0.2, seed + 52)),
                                   (0, 0.1, gust(900, 1, 0.3, 0.2, seed + 53)), (0, 0.12, now_and_then(9, seed + 54, drop))))


@sound(**QUIET)
def floes():
    """Wind over sea ice, and the swell that lifts it."""
    return around(lambda seed: mix(gust(260, 0.8, 0.25, 0.3, seed + 61), (0, 0.7, gust(58, 2, 0.2, 0.16, seed + 62)),
                                   (0, 0.25, gust(720, 14, 0.2, 0.4, seed + 63)), (0, 0.1, gust(5600, 1, 0.1, 0.5, seed + 64))))


@sound(**QUIET)
def heart():
    """Night on Zephyr, near what beats within it."""
    beat = wrapped(mix(*((3 * i + late, level, fading(tone(2, glide(62, 48, 1)), 0.28, 0.08))
                         for i in range(8) for late, level in ((0, 1), (0.45, 0.6)))), SECONDS)
    return around(lambda seed: mix((0, 0.8, gust(165, 1, 0.3, 0.22, seed + 71)), (0, 0.5, beat),
                                   *((0, 0.25, gust(note(name), 70, 0.004, 0.3, seed + 72 + i)) for i, name in enumerate(("d4", "a4", "e5")))))


@sound(**QUIET)
def wreck():
    """A ship that is not quite dead: current, and air that finds its way out."""
    current = hum(SECONDS, (50, 1, WARM), (50.25, 0.8, WARM), (150, 0.12, SINE))
    return around(lambda seed: mix((0, 0.22, current), gust(130, 3, 0.12, 0.2, seed + 81), (0, 0.2, gust(410, 20, 0.03, 0.25, seed + 82)),
                                   (0, 0.08, steady(SECONDS, 3200, 1, seed + 83, 0.4))))


@sound(**QUIET)
def hangar():
    """A great hall with the air turned on."""
    fans = hum(SECONDS, (60, 1, WARM), (90, 0.3, SINE), (120.5, 0.2, SINE))
    return around(lambda seed: mix((0, 0.35, fans), steady(SECONDS, 210, 0.8, seed + 91, 0.1), (0, 0.25, steady(SECONDS, 900, 0.8, seed + 92, 0.1))))


@sound(**QUIET)
def cabin():
    """A small room of a ship that flies."""
    engines = hum(SECONDS, (40, 1, WARM), (80.25, 0.4, SINE), (121, 0.15, SINE))
    return around(lambda seed: mix((0, 0.25, engines), steady(SECONDS, 150, 0.8, seed + 96, 0.1), (0, 0.12, steady(SECONDS, 1300, 0.7, seed + 97, 0.1))))


@sound(loudness=-26, loops=True, quality=0)
def waterfall():
    """A thin fall that breaks on rock, heard from where it is."""
    return mix(steady(12, 320, 0.6, 101, 0.3), (0, 0.7, steady(12, 1300, 0.6, 102, 0.35)), (0, 0.3, steady(12, 4200, 0.8, 103, 0.4)))


# ---- Now and then

def several(name, count, make, effects, loudness):
    for number in range(1, count + 1):
        add(f"{name}-{number}", lambda number=number: make(random.Random(f"{name}{number}")), loudness, effects)


def sand(dice):
    return rush(dice.uniform(2.5, 4), dice.uniform(300, 500), dice.uniform(200, 300), dice.randrange(999), 1, 0.45)


def pebbles(dice):
    return scattered(dice.randint(6, 14), dice.uniform(0.8, 1.6), dice.randrange(999),
                     lambda dice: mix(puff(dice.uniform(900, 2600), 0.004, dice.randrange(999), 3), (0, 0.4, puff(400, 0.008, dice.randrange(999)))))


def groan(dice, lowest, highest):
    """Something long and heavy bends: it sticks and slips, many times a second."""
    seconds, pitch = dice.uniform(1.2, 2.2), dice.uniform(lowest, highest)
    line = contour(seconds, pitch, pitch * dice.uniform(1.1, 1.5), pitch * dice.uniform(0.8, 1.1))
    stray = wandering(seconds, 25, dice.randrange(999))
    rubbed = tone(seconds, lambda time: line(time) * (1 + 0.07 * stray(time)), BRIGHT)
    return swell(mix(*((0, level, band(rubbed, pitch * ratio, 9)) for ratio, level in ((2.7, 1), (5.1, 0.7), (8.3, 0.4)))), 0.35)


def cracking_ice(dice):
    """It sings through the sheet before and after it cracks."""
    seed, pitch = dice.randrange(999), dice.uniform(500, 900)
    return mix((0, 1, crack(1500, 0.01, seed)), (0.01, 0.8, fading(tone(0.9, glide(pitch * 3, pitch, 0.12)), 0.07)),
               (0.05, 0.3, shards(8, 0.6, 1800, 5200, seed)))


def chime(dice):
    names = dice.sample(("f5", "g5", "b5", "c6", "e6"), 3)
    return mix(*((i * dice.uniform(0.15, 0.4), 1 - 0.25 * i, fading(tone(2.5, note(name), BELL), 0.35, 0.02)) for i, name in enumerate(names)))


def clank(dice):
    return full(mix(clunk(dice.uniform(160, 320), dice.randrange(999), 0.06), (dice.uniform(0.2, 0.6), 0.4, latch(dice.uniform(500, 900), 3, 0.02))))


def steam(dice):
    return shaped(high(noise(1.6, dice.randrange(999)), 1800), (0, 0), (0.04, 1), (0.5, 0.5), (1.6, 0))


# The echo is that of the place: halls of ice and steel answer for long, open land hardly. They are louder here than
# they are played, since a file ends where it can't be heard any more.
several("drip", 3, drop, "reverb 60 30 100", -16)
several("sand", 2, sand, "", -24)
several("pebbles", 3, pebbles, "reverb 25 50 60", -22)
several("steel", 3, lambda dice: groan(dice, 110, 190), "reverb 60 40 100", -18)
several("ice", 3, cracking_ice, "reverb 55 40 100", -20)
several("floe", 2, lambda dice: groan(dice, 70, 110), "reverb 45 40 100", -18)
several("chime", 3, chime, "reverb 60 30 100", -20)
several("clank", 3, clank, "reverb 70 40 100", -20)
several("steam", 2, steam, "reverb 30 50 60", -24)

if __name__ == "__main__":
    write_all()
