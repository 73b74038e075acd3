"""What panels, menus and the game itself tell the player. Good news rises, bad news falls."""

from files import sound, write_all
from synth import *

ROOM = "pad 0 0.7 reverb 35 60 40"
HALL = "pad 0 1.5 reverb 55 40 80"


def glass(name, half=0.12):
    """The note that most signals are made of."""
    pitch = note(name)
    return mix(fading(tone(half * 7, pitch, BELL), half),
               (0, 0.35, fading(tone(half * 4, pitch * 2.76), half / 3)),
               (0, 0.15, fading(high(noise(0.03, 3), 3000), 0.004)))


def tune(names, step, half=0.12):
    return mix(*((i * step, 1, glass(name, half)) for i, name in enumerate(names.split())))


def rush(seconds, start, end, seed=5):
    """Air that moves, from one brightness to another."""
    air = band(noise(seconds, seed), glide(start, end, seconds), 1.5)
    return shaped(air, (0, 0), (seconds * 0.6, 1), (seconds, 0))


@sound(loudness=-24)
def shutter():
    """The blades of a camera open and close."""
    def blade(pitch, seed):
        return mix(fading(band(noise(0.05, seed), pitch, 4), 0.006), (0, 0.3, fading(tone(0.05, pitch / 2), 0.006)))
    return mix(blade(3200, 6), (0.07, 0.8, blade(2400, 9)))


@sound(loudness=-30)
def mouse_over():
    """A fingernail on glass."""
    return mix((0.002, 0.8, fading(band(noise(0.04, 4), 3000, 1.5), 0.0035, attack=0.001)), (0.002, 0.25, fading(tone(0.05, glide(1700, 1400, 0.02)), 0.005)),
               (0.002, 0.25, fading(band(noise(0.05, 5), 800, 2), 0.006)))


@sound(loudness=-26)
def mouse_click():
    return mix(fading(tone(0.12, glide(1100, 700, 0.06), BELL), 0.02), (0, 0.5, fading(high(noise(0.02), 2500), 0.003)))


@sound(loudness=-30, effects="reverb 55 40 80", loops=True)
def loading():
    """A ship under way. Every tone fits into the four seconds whole, so that the loop has no seam."""
    drone = mix(*((0, level, tone(4, pitch)) for pitch, level in ((73.5, 1), (110, 0.7), (110.5, 0.5), (147, 0.5),
                                                                  (220, 0.25), (220.25, 0.25), (330, 0.1))))
    return mix(gain(drone, 0.2), (0, 0.25, rush(2.4, 400, 1800)), (0.05, 0.2, tune("d5 a5 e6", 0.16)),
               (2.05, 0.12, tune("a5 e6", 0.16)))


@sound(loudness=-25, effects=ROOM)
def open_menu():
    return mix(rush(0.3, 500, 4000), (0.04, 0.5, glass("d5", 0.07)), (0.11, 0.5, glass("a5", 0.1)))


@sound(loudness=-25, effects=ROOM)
def close_menu():
    return mix(rush(0.25, 4000, 500), (0, 0.5, glass("a5", 0.05)), (0.08, 0.5, glass("d5", 0.08)))


@sound(loudness=-24, effects=HALL)
def planet_approached():
    """From the whole galaxy to one of its planets."""
    return mix(rush(0.9, 250, 5000), (0.1, 0.35, fading(tone(1, glide(note("d3"), note("d4"), 0.7), BRIGHT), 0.35)),
               (0.55, 0.5, glass("a5", 0.2)))


@sound(loudness=-24, effects=HALL)
def planet_left():
    return mix(rush(0.8, 5000, 250), (0, 0.35, fading(tone(1, glide(note("d4"), note("d3"), 0.7), BRIGHT), 0.35)))


@sound(loudness=-19, effects=HALL)
def level_complete():
    return mix(tune("d4 f#4 a4 d5 f#5 a5", 0.11, 0.25), (0.66, 1, tune("d5 f#5 a5 d6", 0.0, 0.5)),
               (0.5, 0.4, rush(0.9, 800, 7000)))


@sound(loudness=-19, effects=HALL)
def level_failed():
    low_note = shaped(low(tone(2.2, glide(note("d3"), note("c#3"), 2), BRIGHT), glide(1500, 200, 2)), (0, 1), (2.2, 0))
    return mix(tune("a4 f4 d4", 0.25, 0.25), (0.75, 0.9, low_note))


@sound(loudness=-24)
def instantiation_failed():
    """It doesn't snap in: two dull knocks."""
    def knock(pitch, seed):
        return mix((0, 0.25, fading(band(noise(0.1, seed), 2200, 6), 0.006)), (0, 0.8, fading(band(noise(0.15, seed + 1), pitch * 2.3, 4), 0.011)),
                   fading(band(noise(0.2, seed + 2), pitch, 4), 0.018), (0, 0.25, fading(tone(0.2, glide(pitch * 1.1, pitch * 0.8, 0.05), WARM), 0.016)))
    return mix((0.002, 1, knock(270, 10)), (0.15, 0.9, knock(222, 13)))


@sound(loudness=-20, effects=HALL)
def wave_cleared():
    return mix(tune("a4 d5 e5 a5", 0.1, 0.2), (0, 0.5, fading(low(tone(1, 73, WARM), 400), 0.25)))


@sound(loudness=-22, effects=ROOM)
def task_complete():
    return tune("d5 a5 d6", 0.09, 0.14)


@sound(loudness=-23, effects=ROOM)
def connection_established():
    return mix(tune("d4 a4 e5", 0.12, 0.15), (0.36, 0.5, shaped(tone(0.2, note("e5")), (0, 0), (0.05, 1), (0.2, 0))))


@sound(loudness=-23, effects=ROOM)
def disconnected():
    return mix(tune("e5 a4 d4", 0.12, 0.12), (0.35, 0.4, rush(0.4, 2500, 200)))


@sound(loudness=-20, effects=HALL)
def teleported():
    sweep = shaped(tone(0.5, glide(200, 2400, 0.45), WARM), (0, 0), (0.35, 0.7), (0.5, 0))
    return mix(rush(0.5, 300, 8000), (0, 0.5, sweep), (0.45, 0.8, fading(tone(0.5, glide(130, 50, 0.2)), 0.08)),
               (0.45, 0.5, glass("a5", 0.15)))


@sound(loudness=-20, effects=HALL)
def respawn():
    choir = low(mix(*(tone(1.4, wobble(note(name) * detune, 0.003, 5), BRIGHT)
                      for name in ("d3", "a3", "d4", "f#4") for detune in (0.997, 1.004))), glide(300, 3500, 1.1))
    return mix(shaped(choir, (0, 0), (1.0, 1), (1.4, 0)), (1.0, 4, tune("d5 a5", 0.07, 0.25)))


@sound(loudness=-21, effects=ROOM)
def materialize():
    dice = random.Random(2)
    names = "d5 e5 f#5 a5 b5 d6 e6 f#6".split()
    sparks = mix(*((i * 0.045, 0.3 + i / 30, glass(dice.choice(names[i // 4:i // 4 + 4]), 0.04)) for i in range(18)))
    return mix(sparks, (0, 0.6, rush(0.9, 400, 6000)))


@sound(loudness=-21, effects=ROOM)
def force_pull():
    hum = driven(tone(0.55, wobble(95, 0.12, 22), WARM), 2)
    return mix(shaped(hum, (0, 0), (0.4, 1), (0.55, 0)), (0, 1.2, rush(0.55, 250, 3000)))


def cocking():
    def latch(pitch, seed):
        return mix(fading(band(noise(0.12, seed), pitch, 5), 0.012), (0, 0.4, fading(tone(0.08, pitch / 2), 0.01)))
    slide = shaped(band(noise(0.16, 8), glide(1500, 3800, 0.16), 3), (0, 0), (0.1, 0.5), (0.16, 0))
    return mix(latch(1800, 4), (0.14, 1, slide), (0.31, 1.3, latch(1300, 5)), (0.36, 0.7, latch(3200, 6)))


@sound(loudness=-20)
def jump():
    return mix(rush(0.45, 3000, 350), (0, 0.7, fading(tone(0.4, glide(240, 60, 0.25)), 0.08)))


@sound(loudness=-23)
def jump_activating():
    rise = tone(0.6, glide(160, 640, 0.6), WARM)
    return shaped(times(rise, tone(0.6, glide(8, 30, 0.6))), (0, 0), (0.5, 1), (0.6, 0))


@sound(loudness=-22, effects=ROOM)
def error():
    return mix(tune("d#4 a3", 0.13, 0.09), (0, 0.5, shaped(low(tone(0.3, 110, HOLLOW), 900), (0, 1), (0.3, 0))))


@sound(loudness=-25)
def structure_selected():
    return mix(glass("a4", 0.06), (0.05, 0.6, glass("e5", 0.06)), (0, 0.8, fading(tone(0.2, 110, WARM), 0.04)))


@sound(loudness=-20, effects=HALL)
def armory_research_completed():
    return mix(tune("d4 e4 a4 b4 e5", 0.08, 0.2), (0.45, 0.5, rush(0.6, 1000, 8000)), (0.42, 0.9, glass("a5", 0.4)))


@sound(loudness=-24)
def item_snapped():
    return mix(fading(band(noise(0.1), 2200, 6), 0.01), (0.02, 1, fading(tone(0.12, glide(500, 760, 0.05), BELL), 0.025)))


@sound(loudness=-22, effects=ROOM)
def loot_minerals():
    notes = ("f#6", 0, 1), ("a6", 0.05, 0.7), ("d6", 0.09, 0.9), ("b6", 0.16, 0.8), ("f#6", 0.2, 1), ("d7", 0.29, 0.6)
    return mix(*((start, level, glass(name, 0.07)) for name, start, level in notes))


@sound(loudness=-22, effects=ROOM)
def loot_health():
    warm = shaped(low(tone(0.7, wobble(note("f#4"), 0.006, 6), BRIGHT), 1400), (0, 0), (0.15, 1), (0.7, 0))
    return mix(warm, (0.1, 0.9, tune("f#5 a5", 0.1, 0.12)))


@sound(loudness=-21, effects=ROOM)
def loot_weapons():
    return mix(cocking(), (0.35, 0.5, tune("d4 a4", 0.07, 0.15)))


@sound(loudness=-20, effects=HALL)
def loot_artefact():
    def far(pitch):
        """A bell that no hand has cast."""
        return fading(times(tone(1.6, pitch), tone(1.6, pitch * 1.41)), 0.35, attack=0.05)
    return mix(far(330), (0.25, 0.8, far(494)), (0.5, 0.7, far(740)), (0, 0.4, rush(1.2, 200, 2500)))


@sound(loudness=-27, effects="reverb 60 50 90", loops=True)
def loading():
    """Soft pulses of a machine at work; they repeat every four seconds."""
    hum = [value * (0.5 - 0.5 * math.cos(math.pi * i / RATE)) for i, value in
           enumerate(low(mix(tone(4, 73.5, WARM), tone(4, 110.25, WARM)), 500))]
    pings = mix(*((i * 0.5 + 0.25, 0.25, glass(name, 0.08)) for i, name in enumerate("d5 a5 e5 a5 d5 a5 f5".split())))
    return mix(hum, pings)[:4 * RATE]


if __name__ == "__main__":
    write_all()
