"""How much of a bridge of ice is road, and how much snow that the wind has left along its edges."""

import numpy as np
from PIL import Image

from noise import smooth, tiling
from output import output

WIDE, LONG = 32, 128

# At both ends it is as wide as the road that it joins.
at_ends = smooth(.55, .78, np.abs(np.linspace(-1, 1, LONG)))[:, None]
aside = np.abs(np.linspace(-1, 1, WIDE))[None] + tiling(LONG, 9, 7, seed=1)[:, :WIDE] * .05 * (1 - at_ends)
road = smooth(.8 + .17 * at_ends, .42 + .28 * at_ends, aside)
picture = np.dstack([1 - road, road, 0 * road, 0 * road])
Image.fromarray(np.round(picture * 255).astype(np.uint8)).save(output("weights.png"), optimize=True)
