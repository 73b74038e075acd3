"""The gas and dust of a spiral galaxy, seen from above; `SpiralGalaxy` puts its stars where its arms are."""

import numpy as np

import images
from noise import clouds, mixed, smooth
from output import output

SIZE = 1024
WINDING, OVALITY = np.radians(258), .18    # as in the game

x, y = np.meshgrid(np.linspace(-1, 1, SIZE), np.linspace(1, -1, SIZE))
out = np.hypot(x, y)
twist = np.arctan2(y, x) - WINDING * np.sqrt(out)


def arms(shift=0.0):
    """How much orbits crowd, from 0 to 1."""
    crowd = 1 / (1 + OVALITY * WINDING * np.sqrt(np.clip(out, 0, 1)) * np.sin(2 * (twist + shift)))
    return np.clip((crowd - .55) / 2.2, 0, 1)


# Wisps are drawn out along the arms, since noise is read from where they would lie unwound.
u, v = np.cos(twist * 2), np.sin(twist * 2)
wisps = clouds(u * .9 + 7, v * .9 + 7, out * 7, 5, 7, .62)
puffs = clouds(x * 5, y * 5, 0 * x + 3, 9, 7, .6)
gas = arms() ** 1.2 * (.25 + smooth(.34, .64, wisps * .6 + puffs * .4)) * smooth(1, .66, out)
core = np.exp(-(out / .10) ** 1.3)
haze = np.exp(-(out / .36) ** 2) * .22 * (.55 + .9 * puffs)

colour = mixed((.98, .86, .72), (.42, .50, 1.0), smooth(.05, .34, out))
colour = mixed(colour, (.26, .36, .98), smooth(.45, .95, out))
colour = mixed(colour, (.95, .34, .72), smooth(.56, .70, clouds(x * 4, y * 4, 0 * x + 8, 21, 5, .6)) * smooth(.12, .35, out) * .75)
light = np.clip(gas * 1.05 + core + haze, 0, 1)

# Dust makes night behind the stars, and lies darkest along the inner edge of the arms.
dust = smooth(1, .55, out) * (.72 + .16 * puffs) + .25 * arms(.42) * smooth(1, .7, out) * wisps
cover = np.clip(light * .9 + dust * (1 - light), 0, .96)
shown = mixed((.012, .014, .045), colour, np.clip(light / np.maximum(cover, .05), 0, 1) ** .9)
images.write(output("gas.png"), np.dstack([shown, cover]))
