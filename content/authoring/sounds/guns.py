"""Shots, the handling of guns, and what bullets strike.

A shot is a crack, a body and a tail. Guns that fire fast have short tails, which would otherwise pile up and
crowd other sounds out.
"""

from files import add, sound, write_all
from hardware import *

# Sharp beginnings smear in smaller files.
CRISP = 5


@sound(loudness=-14, quality=CRISP)
def carbine_shot():
    """A dry crack, and its coils ring."""
    return shot(crack(2500, 0.007, 1), (0, 0.9, puff(1500, 0.02, 2)), (0, 0.35, thump(260, 75, 0.022)),
                (0, 0.25, zap(3400, 520, 0.022)), (0.02, 0.06, fading(tone(0.5, 2350, (1, 0.3)), 0.07)),
                tail=(0.2, 0.11, 3600), drive=3.2)


@sound(loudness=-17.5, quality=CRISP, takes=4)
def machine_pistol_shot(take):
    """Short and dry; its bolt is heard apart from the shot."""
    by, seed = varied(take, 0.05)
    return shot((0, 0.8, crack(3600, 0.004, seed + 3)), puff(430 * by, 0.018, seed + 4, 0.6), (0, 0.6, puff(1500 * by, 0.01, seed + 5, 0.8)),
                (0, 0.32, thump(290 * by, 110, 0.013)), (0.04, 0.34, latch(1900 * by, seed, 0.005)), (0.056, 0.2, latch(1150 * by, seed + 1, 0.006)),
                tail=(0.18, 0.06, 3400), drive=2.8)


@sound(loudness=-15.5, quality=CRISP)
def assault_rifle_shot():
    return shot((0, 0.8, crack(3000, 0.005, 6)), puff(950, 0.02, 7, 0.7), (0, 0.4, thump(230, 80, 0.02)),
                (0.052, 0.2, latch(1250, 8, 0.006)), tail=(0.22, 0.09, 2800), drive=3)


@sound(loudness=-17, quality=CRISP)
def machine_gun_shot():
    return shot((0, 0.6, crack(2000, 0.004, 9)), puff(520, 0.02, 10, 0.6), (0, 0.5, thump(165, 58, 0.019)),
                (0, 0.3, metal(410, 0.014, 11)), (0.03, 0.16, latch(820, 12, 0.006)), tail=(0.2, 0.08, 1700), drive=3)


@sound(loudness=-13, quality=CRISP)
def shotgun_shot():
    return shot((0, 0.7, crack(1500, 0.01, 13)), full(blast(0.6, 0.06, 5000, 250, 14)), (0, 0.8, puff(300, 0.055, 15)),
                (0, 0.45, thump(140, 42, 0.06)), (0.008, 0.3, grit(12, 0.05, 2000, 6000, 16)), tail=(0.3, 0.22, 1500), drive=3)


@sound(loudness=-13.5, quality=CRISP)
def sniper_shot():
    """The rail lets go, the cliffs answer twice, and it charges for the next."""
    report = shot(crack(2000, 0.012, 17), (0, 0.8, puff(700, 0.04, 18, 0.6)), (0, 0.45, thump(190, 38, 0.06)),
                  (0, 0.3, zap(5200, 190, 0.05, (1, 0.5, 0.3))), (0, 0.2, metal(1180, 0.1, 19)), tail=(0.22, 0.3, 2600), drive=3)
    charge = shaped(tone(0.65, glide(700, 3100, 0.65), (1, 0.3)), (0, 0), (0.6, 1), (0.65, 0))
    echo = low(report[:RATE // 2], 1300)
    return mix(report, (0.31, 0.2, fading(echo, 0.1, 0.01)), (0.68, 0.09, fading(echo, 0.1, 0.02)), (0.52, 0.025, charge))


@sound(loudness=-20, quality=CRISP)
def sidearm_shot():
    """Carried by droids: rounder than any gun of a player, so that one's own are told from it."""
    return shot((0, 0.3, crack(2500, 0.003, 20)), puff(1100, 0.014, 21), (0, 0.45, zap(1300, 260, 0.016, HOLLOW)),
                tail=(0.16, 0.06, 2000))


@sound(loudness=-21, quality=CRISP)
def turret_burst_shot():
    """One of thirty a second."""
    return shot((0, 0.5, crack(2500, 0.003, 22)), puff(750, 0.009, 23), (0, 0.45, thump(240, 110, 0.009)),
                tail=(0.08, 0.025, 1800))


def handling(name, loudness, *parts):
    add(name, lambda: mix((0.004, 1, mix(*parts))), loudness, quality=CRISP)


handling("dry-fire", -29, latch(2100, 30, 0.005), (0.045, 0.45, latch(2900, 31, 0.003)))
handling("magazine-out", -26, (0, 0.8, latch(1700, 32, 0.005)), (0.02, 0.4, rush(0.2, 2600, 1100, 33, 3)),
         (0.17, 0.3, latch(700, 34)))
handling("magazine-in", -23, (0, 0.3, rush(0.08, 1100, 2400, 35, 3, 0.8)), (0.07, 1, latch(620, 36, 0.013)),
         (0.07, 0.5, thump(210, 110, 0.014)), (0.115, 0.6, latch(1800, 37, 0.005)))
handling("slide-back", -26, (0, 0.4, latch(1500, 38, 0.004)), (0.005, 0.45, pulsed(rush(0.1, 1800, 3600, 39, 3, 0.7), 140, 0.6)),
         (0.095, 0.9, latch(1300, 40, 0.007)))
handling("slide-forward", -24, (0, 0.3, rush(0.04, 3400, 2000, 41, 3, 0.8)), (0.035, 1, latch(980, 42, 0.014)),
         (0.035, 0.4, thump(260, 140, 0.01)))
handling("pump-back", -23, (0, 0.5, latch(760, 43, 0.006)), (0.005, 0.6, pulsed(rush(0.12, 700, 1600, 44, 2, 0.7), 85, 0.7)),
         (0.11, 1, latch(520, 45, 0.013)))
handling("pump-forward", -21, (0, 0.5, pulsed(rush(0.08, 1500, 750, 46, 2, 0.7), 95, 0.7)), (0.075, 1, latch(400, 47, 0.018)),
         (0.075, 0.6, thump(180, 85, 0.018)), (0.1, 0.4, latch(1400, 48, 0.005)))
handling("bolt-back", -24, (0, 0.7, latch(1150, 49, 0.007)), (0.07, 0.4, rush(0.17, 1500, 3000, 50, 7, 0.6)),
         (0.23, 1, latch(860, 51, 0.016)))
handling("bolt-forward", -23, (0, 0.4, rush(0.13, 3000, 1400, 52, 7, 0.6)), (0.12, 0.8, latch(700, 53, 0.012)),
         (0.22, 1, latch(1050, 54, 0.02)), (0.22, 0.4, thump(220, 120, 0.012)))
handling("auto-reload", -22, (0, 0.6, latch(1700, 55, 0.005)), (0.02, 0.3, rush(0.14, 2600, 1100, 56, 3)),
         (0.22, 1, latch(620, 57, 0.013)), (0.22, 0.5, thump(210, 110, 0.014)), (0.33, 0.3, rush(0.08, 1800, 3600, 58, 3, 0.7)),
         (0.4, 0.6, latch(1300, 59, 0.006)), (0.48, 0.9, latch(980, 60, 0.014)))
handling("impact-ground", -26, puff(420, 0.014, 61), (0, 0.6, thump(150, 70, 0.014)), (0.005, 0.25, rush(0.2, 3200, 1500, 62, 0.7, 0.1)),
         (0.04, 0.16, grit(14, 0.22, 1500, 5000, 63)))


@sound(loudness=-26, quality=CRISP, takes=3)
def impact_metal(take):
    """A bullet on armour, and the splinters of both."""
    by, seed = varied(take, 0.16)
    return mix((0.004, 0.7, crack(2500, 0.002, seed + 64)), (0.004, 1, plate(780 * by, 0.015, seed + 65, 8)), (0.004, 0.3, puff(330 * by, 0.01, seed + 66)),
               (0.01, 0.13, grit(12, 0.13, 2200, 7000, seed + 67)))


@sound(loudness=-23, quality=CRISP, takes=3)
def impact_chitin(take):
    by, seed = varied(take, 0.1)
    return mix((0.004, 1, puff(1900 * by, 0.005, seed + 26, 3)), (0.012, 0.6, grit(6, 0.035, 1500, 4000, seed + 27)),
               (0.004, 0.7, puff(620 * by, 0.014, seed + 28, 4)), (0.024, 0.4, bubbles(5, 0.09, 300 * by, 750, seed + 29)))


if __name__ == "__main__":
    write_all()
