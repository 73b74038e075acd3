"""Where sun and planet stand in each of Zephyr's skies. The skies paint the planet's rings and the levels add its
disc, so both read this."""

from collections import namedtuple

# sun: its height and the way it shines. planet: its height, its bearing and its width. All are degrees.
Hour = namedtuple("Hour", "sun planet")
HOURS = {"day": Hour((27, 62), (23, -27, 20)), "dawn": Hour((24, 322), (27, -42, 26)),
         "dusk": Hour((19, 68), (27, 31, 18)), "night": Hour((42, 215), (23, 28, 32))}
# Degrees by which the rings and the planet's bands rise to the right.
TILT = 20
