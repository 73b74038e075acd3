"""Where sun and planet stand in each of Zephyr's skies. The levels put them there, and the skies leave
no stars before the planet, so both read this."""

from collections import namedtuple

# sun: its height and the way it shines. planet: its height, its bearing and its width. All are degrees.
Hour = namedtuple("Hour", "sun planet")
HOURS = {"day": Hour((27, 62), (23, -27, 20)), "dawn": Hour((24, 322), (27, -42, 26)),
         "dusk": Hour((19, 68), (27, 31, 18)), "night": Hour((42, 215), (23, 28, 32))}
# Degrees by which the planet's bands rise to the right, as its rings do (`ringTilt`).
TILT = 20
