"""Ground below clear water."""

import numpy as np


def sink(ground, height, region, keeps=(.3, .62, .68)):
    """Under water that stands so high, the ground keeps this much of its colour with each half metre of depth.
    So one sees how deep it is, though the water itself is clear."""
    for sheet in ground.sheets:
        depth = np.maximum(height - sheet.height(sheet.paint_x, sheet.paint_z), 0)
        depth *= region.cover(sheet.paint_x, sheet.paint_z, 1)
        sheet.shade *= np.asarray(keeps) ** (np.minimum(depth, 1.5) * 2)[..., None]
