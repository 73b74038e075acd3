"""The weapons that are no guns: bow, blade, axe, gravity, fire, ice, and what explodes."""

from files import add, sound, write_all
from hardware import *

CRISP = 3


# ---- Bow

@sound(loudness=-23)
def bow_draw():
    """The limbs creak while the string gathers its charge."""
    creak = band(tone(0.6, glide(22, 70, 0.6), (1,) * 40), glide(500, 1500, 0.6), 4)
    return mix(swell(unsteady(creak, 0.5, 30, 1), 0.6), (0.05, 0.3, whine(0.7, (330, 660, 880), 0.85, BELL)))


@sound(loudness=-16, quality=CRISP)
def bow_shot():
    string = fading(low(tone(0.6, glide(190, 131, 0.04), BRIGHT), glide(5000, 500, 0.3), 2), 0.07)
    return mix((0.006, 1, full(string)), (0.006, 0.6, puff(1400, 0.008, 2)), (0.006, 0.4, zap(2600, 880, 0.04, BELL)),
               (0.02, 0.5, rush(0.4, 4200, 1200, 3, 3, 0.1)))


@sound(loudness=-26)
def bow_nock():
    return mix((0.004, 0.8, latch(2400, 4, 0.004)), (0.02, 0.5, whine(0.22, (880, 1320, 1320), 0.2, BELL)))


@sound(loudness=-21)
def plasma_hit():
    return mix((0.004, 1, puff(650, 0.018, 5)), (0.004, 0.7, zap(1700, 180, 0.025, HOLLOW)), (0.02, 0.45, arcs(0.4, 6)),
               (0.02, 0.25, rush(0.45, 6500, 3500, 7, 2, 0.1)))


# ---- Blade and axe

def field(seconds, pitches, brights, top):
    """The blade's own note: two tones that beat."""
    pair = mix(*(tone(seconds, contour(seconds, *(pitch * by for pitch in pitches)), BRIGHT) for by in (1, 1.016)))
    return swell(low(pair, contour(seconds, *brights), 2.5), top)


@sound(loudness=-19)
def blade_on():
    return mix((0.004, 0.7, latch(1900, 10, 0.005)), (0.02, 1, field(0.6, (50, 150, 102, 96), (400, 5000, 1600, 700), 0.2)),
               (0.02, 0.4, arcs(0.3, 11)), (0.1, 0.2, full(metal(2100, 0.09, 12))))


@sound(loudness=-21)
def blade_off():
    return mix(field(0.42, (110, 96, 34), (3200, 1200, 200), 0.1), (0, 0.3, rush(0.3, 5000, 900, 13, 3, 0.15)),
               (0.34, 0.5, latch(1400, 14, 0.005)))


@sound(loudness=-21, loops=True)
def blade_hum():
    """Played half as high again."""
    return mix(hum(2, (64, 1, WARM), (65, 0.6, WARM), (192.5, 0.3, HOLLOW), (1400, 0.02, SINE)), (0, 0.18, crackle(40, 2, 15)))


def swoosh(seed, by):
    seconds = 0.36 / by
    return mix(field(seconds, (96 * by, 165 * by, 80 * by), (500, 3000, 400), 0.4), (0, 0.8, rush(seconds, 2600 * by, 600, seed, 2, 0.35)))


for number, by in enumerate((1, 0.85, 1.2), 1):
    add(f"blade-swoosh-{number}", lambda seed=15 + number, by=by: swoosh(seed, by), -20)


@sound(loudness=-18, quality=CRISP)
def blade_hit():
    return mix((0.005, 0.8, crack(2500, 0.006, 20)), (0.005, 0.7, field(0.22, (220, 90), (6000, 800), 0.03)),
               (0.005, 0.7, arcs(0.35, 21)), (0.005, 0.5, thump(190, 70, 0.025)), (0.005, 0.3, full(metal(1650, 0.06, 22))))


@sound(loudness=-18)
def sliver_throw():
    return mix(swoosh(23, 1.4), (0.06, 0.7, pulsed(whine(0.5, (2300, 1500, 800), 0.08, BELL), 34, 0.7)))


@sound(loudness=-21)
def axe_throw():
    return mix(rush(0.34, 900, 260, 24, 2.5, 0.4), (0.04, 0.25, rush(0.25, 3400, 1800, 25, 8, 0.4)))


@sound(loudness=-22, loops=True)
def axe_whirl():
    return pulsed(mix(steady(1, 420, 2, 26), (0, 0.3, steady(1, 1700, 7, 27)), (0, 0.2, tone(1, 147, WARM))), 7, 0.95)


@sound(loudness=-21)
def axe_catch():
    return mix((0.004, 1, puff(520, 0.013, 28)), (0.004, 0.7, thump(180, 80, 0.022)), (0.006, 0.2, full(metal(930, 0.07, 29))))


@sound(loudness=-18, quality=CRISP)
def axe_hit():
    return mix((0.005, 0.8, crack(1800, 0.005, 30)), (0.005, 1, puff(380, 0.028, 31)), (0.005, 0.8, thump(160, 55, 0.035)),
               (0.005, 0.45, full(metal(930, 0.06, 32))), (0.015, 0.45, grit(10, 0.12, 900, 3500, 33)))


# ---- Force

@sound(loudness=-20)
def gravity_start():
    return mix((0.004, 0.5, latch(900, 40)), pulsed(whine(0.55, (55, 130, 220), 0.7, HOLLOW), glide(8, 30, 0.55), 0.6),
               (0, 0.4, rush(0.5, 300, 2400, 41, 5, 0.85)))


@sound(loudness=-22, loops=True)
def gravity_hold():
    """Played backwards: each drop is then drawn in."""
    drops = wrapped(mix(*((i * 0.25, 1, zap(720 + 90 * (i % 3), 240, 0.05)) for i in range(8))), 2)
    return mix(pulsed(hum(2, (90, 1, HOLLOW), (135.5, 0.6, WARM), (181, 0.5, SINE)), 8, 0.5), (0, 0.35, drops),
               (0, 0.15, steady(2, 1100, 6, 42)))


@sound(loudness=-22)
def gravity_end():
    return mix(pulsed(whine(0.45, (220, 110, 45), 0.06, HOLLOW), glide(28, 7, 0.45), 0.6), (0.3, 0.4, latch(700, 43)))


@sound(loudness=-15, quality=CRISP)
def gravity_shot():
    return shot(thump(240, 38, 0.07), (0, 0.8, pulsed(zap(620, 70, 0.08, HOLLOW), glide(60, 14, 0.4), 0.7)),
                (0, 0.6, puff(480, 0.04, 44)), (0, 0.3, crack(2000, 0.005, 45)), tail=(0.25, 0.16, 1100), drive=2.4)


@sound(loudness=-18)
def pulse():
    """A wall of air that leaves the hand."""
    return mix((0.005, 0.8, thump(150, 48, 0.06)), (0.005, 0.8, rush(0.6, 2400, 220, 46, 3, 0.06)),
               (0.005, 0.5, pulsed(whine(0.6, (520, 390, 260), 0.05, BELL), 21, 0.6)))


# ---- The carbine's charge

@sound(loudness=-21)
def coil_charge():
    """As long as a full charge takes."""
    coils = mix(tone(2.6, glide(150, 1500, 2.5), WARM), (0, 0.5, tone(2.6, glide(226, 2262, 2.5))))
    return shaped(mix(pulsed(coils, glide(5, 38, 2.5), 0.65), (0, 0.7, crackle(120, 2.6, 50))), (0, 0), (0.05, 0.3), (2.5, 1), (2.6, 0))


@sound(loudness=-13.5, quality=CRISP)
def coil_discharge():
    return mix(shot(crack(2000, 0.012, 51), (0, 0.7, zap(3000, 110, 0.06, HOLLOW)), (0, 0.6, thump(210, 42, 0.06)),
                    (0, 0.6, puff(900, 0.04, 52)), tail=(0.22, 0.2, 3000), drive=3), (0.06, 0.4, arcs(0.7, 53)))


@sound(loudness=-17)
def stun_burst():
    return mix((0.005, 0.8, crack(1500, 0.02, 54)), (0.005, 0.6, thump(170, 50, 0.05)), (0.01, 1, arcs(1.3, 55)),
               (0.01, 0.45, pulsed(whine(1.1, (1250, 930, 880), 0.02, BELL), glide(40, 12, 1.1), 0.9)))


# ---- Fire and ice

@sound(loudness=-18)
def flame_ignition():
    return mix((0.004, 0.4, latch(2600, 60, 0.003)), (0.03, 0.7, thump(110, 45, 0.06)), (0.02, 1, flame(0.6, (300, 2600, 700), 61, 0.2)))


@sound(loudness=-18, loops=True)
def flame_roar():
    return mix(driven(steady(3, 190, 0.8, 62, 0.7), 2), (0, 0.7, steady(3, 750, 0.8, 63, 0.6)), (0, 0.16, steady(3, 4200, 1.2, 64)),
               (0, 0.6, crackle(110, 3, 65)))


@sound(loudness=-28, loops=True)
def fire_crackle():
    return mix(crackle(90, 3, 66), (0, 0.22, steady(3, 260, 0.7, 67, 0.8)), (0, 0.04, steady(3, 3600, 1, 68, 0.8)))


@sound(loudness=-22)
def ice_forming():
    return mix(shards(70, 0.7, 2200, 7000, 70)[::-1], (0.1, 0.4, rush(0.8, 2500, 7000, 71, 3, 0.8)),
               (0.2, 0.5, pulsed(rush(0.6, 500, 1300, 72, 9, 0.8), glide(18, 60, 0.6), 1)), (0.82, 0.7, puff(1300, 0.01, 73, 4)))


@sound(loudness=-19, quality=CRISP)
def ice_breaking():
    return mix((0.005, 1, crack(1600, 0.012, 74)), (0.005, 0.6, thump(220, 90, 0.025)), (0.01, 0.9, shards(60, 0.8, 1400, 6500, 75)))


# ---- Explosives

@sound(loudness=-14, quality=CRISP)
def rocket_launch():
    """Thrown from the tube; then its motor catches."""
    return mix(shot(puff(330, 0.03, 80, 2), (0, 0.7, thump(200, 60, 0.04)), (0, 0.4, crack(1800, 0.006, 81)), tail=(0.2, 0.15, 1500), drive=2.5),
               (0.07, 0.8, flame(1.1, (5000, 2200, 500), 82, 0.06)), (0.07, 0.12, whine(0.9, (2600, 1500, 1100), 0.1)))


@sound(loudness=-23, quality=CRISP)
def grenade_ring():
    return mix((0.004, 0.4, rush(0.06, 2500, 5000, 83, 5, 0.8)), (0.05, 0.8, latch(2300, 84, 0.004)), (0.055, 0.5, full(metal(3100, 0.06, 85))))


def countdown(pitch, harmonics, level):
    """Clockwork that runs ever faster for a second and a half, until its catch falls."""
    time, step, ticks = 0, 0.2, []
    while time < 1.47:
        ticks.append((time, 0.6 + 0.3 * time, latch((2100, 1650)[len(ticks) % 2], len(ticks), 0.005)))
        time, step = time + step, max(step * 0.88, 0.026)
    wheels = mix(full(band(noise(1.5, 91), contour(1.5, 1800, 3600), 3)), (0, level, whine(1.5, (pitch, pitch * 1.1, pitch * 1.5), 0.95, harmonics)))
    return mix((0.004, 0.8, latch(900, 86, 0.012)), (0.03, 0.8, mix(*ticks)),
               (0.03, 0.15, swell(pulsed(wheels, glide(30, 160, 1.5), 0.9), 0.95)), (1.54, 1, latch(1100, 92, 0.012)))


add("grenade-arming", lambda: countdown(950, (1, 0, 0.2), 0.3), -22)
add("control-arming", lambda: countdown(465, BELL, 0.6), -22)


@sound(loudness=-14, quality=CRISP)
def grenade_burst():
    return mix(boom(0.11, 8000, 87), (0.03, 0.3, scrap(12, 0.35, 1300, 3200, 88)), (0.3, 0.14, grit(40, 1.2, 900, 4500, 89)))


@sound(loudness=-17, effects="pad 0 0.6 reverb 50 50 80")
def control_burst():
    """A quarrel of notes that comes to agree."""
    notes = (pulsed(whine(1.4, (start, end, end), 0.12, BELL), 9 + i * 2, 0.5) for i, (start, end) in
             enumerate(((190, 262), (450, 392), (480, 524), (830, 660))))
    return gain(mix((0.005, 1.6, thump(170, 45, 0.08)), (0.005, 1.2, rush(0.9, 5000, 500, 90, 4, 0.05)), *((0.02, 0.6, part) for part in notes)), 0.25)


if __name__ == "__main__":
    write_all()
