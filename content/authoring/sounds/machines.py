"""The machines of the players: units, vehicles, and the guns of a base."""

from files import add, sound, write_all
from hardware import *

CRISP = 3


# ---- Units. Their guns are rounder than those of players, and each has its own pitch.

@sound(loudness=-21, quality=CRISP, takes=3)
def droid_shot(take):
    by, seed = varied(take)
    return shot((0, 0.6, crack(2600, 0.004, seed)), puff(520 * by, 0.02, seed + 1, 0.7), (0, 0.35, puff(1500 * by, 0.009, seed + 2)),
                (0, 0.6, zap(1900 * by, 420, 0.022)), (0, 0.3, thump(230, 85, 0.016)), (0.045, 0.15, latch(1300 * by, seed, 0.005)),
                tail=(0.2, 0.06, 2200), drive=2.2)


@sound(loudness=-19, quality=CRISP)
def repeater_shot():
    return shot(puff(560, 0.02, 3), (0, 0.7, zap(760, 130, 0.025, HOLLOW)), (0, 0.5, thump(190, 70, 0.025)), (0.07, 0.25, latch(760, 4)),
                tail=(0.18, 0.08, 1500), drive=2.2)


@sound(loudness=-23, quality=CRISP, takes=3)
def drone_shot(take):
    """A light gun on a light hull."""
    by, seed = varied(take)
    return shot((0, 0.6, crack(4200, 0.003, seed + 5)), puff(1050 * by, 0.012, seed + 6, 0.7), (0, 0.3, puff(2900 * by, 0.006, seed + 7)),
                (0, 0.6, zap(3600 * by, 1000, 0.015, (1, 0.3))), (0, 0.3, thump(420, 170, 0.009)), tail=(0.16, 0.045, 3200), drive=2)


@sound(loudness=-18, quality=CRISP)
def mech_shot():
    return shot((0, 0.5, crack(1800, 0.005, 6)), puff(360, 0.028, 7, 0.7), (0, 0.6, thump(150, 48, 0.035)), (0, 0.3, metal(290, 0.03, 8)),
                (0.09, 0.25, latch(520, 9, 0.012)), tail=(0.22, 0.12, 1300), drive=3)


@sound(loudness=-21, quality=CRISP, takes=3)
def renegade_shot(take):
    """A droid's gun that was never cleaned: it spits, and something in it is loose."""
    by, seed = varied(take, 0.09)
    return shot((0, 0.6, crack(1900, 0.006, seed + 10)), puff(430 * by, 0.024, seed + 11, 0.6), (0, 0.5, times(puff(900 * by, 0.03, seed + 12), tone(0.3, 173 * by, HOLLOW))),
                (0, 0.6, times(zap(1450 * by, 300, 0.035, HOLLOW), tone(0.25, 131))), (0, 0.3, thump(210, 75, 0.018)), (0.01, 0.5, arcs(0.16, seed + 13)),
                (0.05, 0.16, plate(760 * by, 0.012, seed + 14)), tail=(0.2, 0.07, 1700), drive=3.4)


@sound(loudness=-26, loops=True)
def rotors():
    return mix(hum(2, *((pitch, 1, BRIGHT[:10]) for pitch in (187, 189.5, 193, 196.5))), (0, 0.3, pulsed(steady(2, 2400, 1, 12), 47, 0.6)))


@sound(loudness=-21)
def drone_death():
    blades = pulsed(whine(1, (390, 520, 210, 60), 0.1, BRIGHT[:10]), glide(40, 8, 1), 0.8)
    return mix((0.004, 0.8, puff(1800, 0.015, 13)), (0, 0.5, arcs(0.4, 14)), (0.02, 0.7, blades), (0.75, 0.7, scrap(8, 0.3, 600, 1900, 15)))


@sound(loudness=-19)
def repeater_death():
    return mix((0.004, 1, puff(520, 0.035, 16)), (0, 0.5, arcs(0.7, 17)), (0.03, 0.5, pulsed(whine(1, (420, 150, 36), 0.04, HOLLOW), glide(22, 6, 1), 0.7)),
               (0.6, 0.8, clunk(240, 18)), (0.85, 1, clunk(170, 19, 0.045)), (0.85, 0.5, scrap(8, 0.4, 180, 700, 20)))


def mech_step(seed, by):
    return mix((0.004, 1, clunk(150 * by, seed, 0.05)), (0.004, 0.4, puff(260, 0.04, seed)), (0.06, 0.16, rush(0.2, 4500, 2600, seed, 1.5, 0.1)),
               (0.14, 0.2, servo(0.3, 105 * by, 165 * by)))


for number, by in enumerate((1, 0.9, 1.1), 1):
    add(f"mech-step-{number}", lambda seed=20 + number, by=by: mech_step(seed, by), -20)


@sound(loudness=-17)
def mech_death():
    """Its turbine runs down, its knees give way."""
    return mix((0, 0.5, arcs(0.9, 25)), (0, 0.5, whine(1.8, (1500, 500, 70), 0.04, WARM)), (0.2, 0.4, servo(0.9, 150, 45)),
               (0.7, 0.8, clunk(160, 26, 0.05)), (1.2, 1, clunk(105, 27, 0.09)), (1.2, 0.6, scrap(20, 0.8, 120, 800, 28)))


@sound(loudness=-14, quality=CRISP)
def tank_shot():
    return mix(boom(0.09, 5500, 30), (0.01, 0.25, full(metal(190, 0.1, 31))), (0.5, 0.18, clunk(330, 32)), (0.72, 0.12, full(metal(640, 0.06, 33))))


@sound(loudness=-20)
def tank_digging_in():
    return mix((0.004, 0.6, clunk(380, 34, 0.015)), (0.03, 0.5, servo(0.7, 58, 84)), (0.03, 0.2, rush(0.6, 4500, 2500, 35, 1, 0.1)),
               (0.68, 1, clunk(135, 36, 0.05)), (0.8, 0.9, clunk(120, 37, 0.05)), (0.72, 0.3, grit(24, 0.5, 700, 3000, 38)))


# ---- The guns of vehicles and bases

@sound(loudness=-14, quality=CRISP)
def cannon_shot():
    return mix(shot(crack(1600, 0.01, 40), full(blast(0.6, 0.055, 6000, 220, 41)), (0, 0.6, thump(170, 40, 0.06)), (0, 0.3, metal(260, 0.07, 42)),
                    tail=(0.3, 0.24, 1700), drive=3), (0.26, 0.22, clunk(420, 43, 0.018)))


@sound(loudness=-20, quality=CRISP)
def vulcan_shot():
    return shot((0, 0.6, crack(2200, 0.003, 44)), puff(480, 0.012, 45, 0.7), (0, 0.6, thump(200, 80, 0.012)), (0, 0.25, metal(700, 0.008, 46)),
                tail=(0.1, 0.035, 1600), drive=2.8)


@sound(loudness=-23)
def vulcan_spin_down():
    return mix(pulsed(rush(1, 1500, 600, 47, 4, 0.02), glide(42, 7, 1), 1), (0, 0.4, whine(1, (760, 380, 110), 0.02, WARM)), (0.95, 0.4, latch(600, 48)))


@sound(loudness=-22)
def vulcan_reload():
    """The drum drops, a belt is drawn in, the cover shuts."""
    belt = mix(*((i * 0.065, 0.6 + i % 2 * 0.3, latch(1100 + i % 3 * 130, i, 0.005)) for i in range(22)))
    return mix((0.004, 0.9, clunk(360, 49)), (0.2, 0.2, rush(0.35, 4200, 2000, 50, 1, 0.1)), (0.6, 0.45, belt), (0.55, 0.2, servo(1.55, 90, 120)),
               (2.3, 1, clunk(270, 51)), (2.55, 0.7, latch(900, 52, 0.014)))


@sound(loudness=-25)
def barrel_not_ready():
    return mix((0.004, 1, clunk(480, 53, 0.01)), (0.05, 0.3, whine(0.14, (165, 155), 0.1, HOLLOW)))


@sound(loudness=-26)
def handle_grab():
    return mix((0.004, 1, puff(420, 0.011, 54)), (0.03, 0.5, latch(1050, 55, 0.006)), (0.04, 0.12, servo(0.14, 170, 240)))


@sound(loudness=-15)
def battery_volley():
    """Three barrels as long as houses."""
    return mix(*((i * 0.09, 1, boom(0.16, 2600, 56 + i * 2)) for i in range(3)), (0.1, 0.8, rolling(0.55, 500, 62)))


@sound(loudness=-19)
def battery_laser():
    beam = mix(*(tone(1.6, contour(1.6, pitch * 4, pitch * 1.1, pitch, pitch, pitch * 0.8), BRIGHT) for pitch in (110, 111.5, 166)))
    return mix(swell(low(beam, glide(6000, 900, 1.6), 3), 0.04), (0.004, 0.5, thump(160, 45, 0.07)), (0, 0.25, arcs(1.2, 63)))


# ---- Vehicles. Their drives bend the pitch of the loops.

def strokes(seconds, count, stroke):
    return wrapped(mix(*((i * seconds / count, 1, stroke(i)) for i in range(count))), seconds)


@sound(loudness=-20, loops=True)
def tank_engine():
    """Played at half of this at rest."""
    pistons = strokes(2, 112, lambda i: mix(thump(260, 150, 0.007), (0, (0.9, 0.5, 0.7, 0.4)[i % 4], puff(620, 0.007, i))))
    return mix(pistons, (0, 0.3, strokes(2, 26, lambda i: latch(1300 + i * 37 % 300, i, 0.006))), (0, 0.25, hum(2, (112, 1, WARM), (1850, 0.08, SINE))))


@sound(loudness=-23, loops=True)
def walker_servos():
    return mix(pulsed(hum(2, (220, 1, HOLLOW), (331.5, 0.5, WARM), (1326, 0.2, SINE)), 1.5, 0.45), (0, 0.5, hum(2, (110, 1, WARM))),
               (0, 0.3, pulsed(steady(2, 2600, 2, 64), 3, 0.8)))


@sound(loudness=-24, loops=True)
def collector_engine():
    motor = strokes(2, 44, lambda i: mix(thump(190, 105, 0.01), (0, 0.5, puff(480, 0.008, i))))
    drum = strokes(2, 6, lambda i: mix(full(metal(230 + i % 2 * 25, 0.04, i)), (0.03, 0.7, grit(12, 0.25, 900, 3600, i))))
    return mix(motor, (0, 0.5, drum), (0, 0.12, hum(2, (495, 1, WARM))))


@sound(loudness=-22, loops=True)
def ship_idle():
    return mix(pulsed(steady(3, 240, 0.8, 65), 19, 0.5), (0, 0.25, steady(3, 1700, 1, 66)),
               (0, 0.3, hum(3, (76, 1, WARM), (912, 0.25, SINE), (917, 0.2, SINE), (2280, 0.08, SINE))))


@sound(loudness=-22, loops=True)
def ship_flying():
    return mix(driven(steady(3, 170, 0.7, 67, 0.4), 1.6), (0, 0.7, steady(3, 900, 0.7, 68, 0.2)), (0, 0.22, steady(3, 3300, 1.5, 69)),
               (0, 0.14, hum(3, (114, 1, WARM), (1368, 0.5, SINE), (1375, 0.4, SINE))))


@sound(loudness=-17)
def ship_afterburner():
    return mix((0, 0.16, whine(1.6, (900, 2300, 2700), 0.4)), (0.2, 0.6, thump(100, 36, 0.12)), (0.15, 1, flame(2.6, (300, 3000, 1500, 400), 70, 0.14)))


@sound(loudness=-21)
def gear_out():
    return mix((0.004, 0.6, clunk(420, 71, 0.015)), (0.03, 0.25, rush(0.5, 4200, 2200, 72, 1, 0.1)), (0.08, 0.45, servo(1, 125, 88)),
               (1.05, 1, clunk(190, 73, 0.04)), (1.17, 0.7, clunk(220, 74)))


@sound(loudness=-21)
def gear_in():
    return mix((0.004, 0.7, clunk(240, 75)), (0.08, 0.45, servo(1.05, 80, 135)), (1.1, 0.9, clunk(300, 76)), (1.2, 0.2, rush(0.3, 2500, 4500, 77, 1, 0.15)))


@sound(loudness=-19, effects="pad 0 0.25 reverb 25 70 15")
def eject_alarm():
    """A horn of two notes; the cockpit repeats it."""
    def blow(pitch, seconds):
        reed = driven(tone(seconds, lambda time: pitch * (1 - 0.05 * math.exp(-time * 60)), BRIGHT), 1.5)
        rough = unsteady(mix(reed, (0, 0.25, noise(seconds, 83))), 0.3, 70, 84)
        bell = mix(band(rough, 900, 2), (0, 0.7, band(rough, 2100, 3)), (0, 0.35, low(rough, 700)))
        return full(shaped(bell, (0, 0), (0.018, 1), (seconds - 0.05, 0.85), (seconds, 0)))
    return mix(*((start, 1, blow(pitch, 0.21)) for start, pitch in ((0, 466), (0.22, 349), (0.44, 466), (0.66, 349))))


@sound(loudness=-13)
def crash():
    """The hull tears along the ground, and its tanks go up."""
    tearing = throat(1.4, (210, 150, 170, 80), (1300, 900, 500), 78, rough=0.12, breath=0.8)
    return mix((0.006, 0.8, clunk(120, 79, 0.08)), (0.02, 0.4, tearing), (0.1, 1, boom(0.22, 5000, 80)), (0.1, 0.5, scrap(50, 2.2, 110, 1400, 82)))


if __name__ == "__main__":
    write_all()
