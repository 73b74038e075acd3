"""The ground of a level: its heights, and the paint on it. What is done later lies over what was done before."""

import math

import numpy as np

from blur import blurred
from noise import smooth
from regions import EVERYWHERE, NOWHERE, Region, Way, disc, ripple, turned
from triangles import height_between

FAR_CELL, FAR_REACH = 18, 630
# Metres that a pixel of paint covers, near and far.
FINE, FAR_FINE = .5, 6


class Sheet:
    """One grid of heights with its pictures. Rows run from south to north."""

    def __init__(self, half, cell, fine, height):
        self.half, self.cell, self.fine = half, cell, fine
        self.x, self.z = self._grid([np.linspace(-side, side, round(2 * side / cell) + 1) for side in half])
        self.paint_x, self.paint_z = self._grid([np.arange(-side + fine / 2, side, fine) for side in half])
        self.heights = np.full(self.x.shape, float(height))
        self.weights = np.zeros(self.paint_x.shape + (4,))
        self.weights[..., 0] = 1
        self.shade = np.ones(self.paint_x.shape + (3,))

    @staticmethod
    def _grid(ways):
        return [way.astype(np.float32) for way in np.meshgrid(*ways)]

    def holds(self, x, z):
        return (np.abs(x) <= self.half[0]) & (np.abs(z) <= self.half[1])

    def height(self, x, z):
        return height_between(self.heights, (np.asarray(x, float) + self.half[0]) / self.cell,
                              (np.asarray(z, float) + self.half[1]) / self.cell)

    def pixel_of(self, x, z):
        rows, columns = self.paint_x.shape
        return (np.clip((np.asarray(z) + self.half[1]) // self.fine, 0, rows - 1).astype(int),
                np.clip((np.asarray(x) + self.half[0]) // self.fine, 0, columns - 1).astype(int))

    def around(self, at, radius):
        """The part of its pictures around a place, and how far each pixel of that part is from it."""
        (south, west), (north, east) = (self.pixel_of(at[0] + way, at[1] + way) for way in (-radius, radius))
        part = np.s_[south:north + 1, west:east + 1]
        return part, np.hypot(self.paint_x[part] - at[0], self.paint_z[part] - at[1])

    def coat(self, layer, cover, part=np.s_[:, :]):
        self.weights[part] *= 1 - cover[..., None]
        self.weights[part + (layer,)] += cover


class Ground:
    """A fine sheet where the level is played, in a coarse one that reaches to the horizon. All shaping goes to
    both. An `edge` is the width of the slope around a region: units climb up to 45 degrees, so a step of 6 m
    is a cliff with an edge of 3 and a gentle bank with one of 20."""

    def __init__(self, half, layers, cell, height):
        with_margin = [math.ceil(side / FAR_CELL + 1) * FAR_CELL for side in half]
        self.near = Sheet(with_margin, cell, FINE, height)
        self.far = Sheet((FAR_REACH, FAR_REACH), FAR_CELL, FAR_FINE, height)
        self.sheets, self.layers = (self.near, self.far), layers
        # No scattered rock stands in the one, and the wind moves no sand in the other.
        self.clear = self.firm = NOWHERE

    # ---- Questions

    def height(self, x, z):
        return np.where(self.near.holds(x, z), self.near.height(x, z), self.far.height(x, z))

    def rise(self, x, z, over=1.0):
        """Metres for each metre to the east, and to the north."""
        return ((self.height(x + over, z) - self.height(x - over, z)) / (2 * over),
                (self.height(x, z + over) - self.height(x, z - over)) / (2 * over))

    def slope(self, x, z):
        return np.degrees(np.arctan(np.hypot(*self.rise(x, z))))

    def above(self, height):
        """The region that lies higher; like the next two, it asks the ground as that is when it is used."""
        return Region(lambda x, z: (height - self.height(x, z)) * 2)

    def steeper(self, degrees):
        return Region(lambda x, z: (degrees - self.slope(x, z)) / 8)

    def hollows(self, depth=.3, size=5):
        """What lies deeper than the ground around it: the feet of cliffs, the beds of gullies."""
        def distance(x, z):
            around = sum(self.height(x + a, z + b) for a, b in (turned(size, 0, turn) for turn in range(0, 360, 60)))
            return (1 - (around / 6 - self.height(x, z)) / depth) * 2
        return Region(distance)

    def painted(self, layer):
        def distance(x, z):
            near, far = (sheet.weights[sheet.pixel_of(x, z) + (self.layers.index(layer),)] for sheet in self.sheets)
            return 1 - 2 * np.where(self.near.holds(x, z), near, far)
        return Region(distance)

    # ---- Shaping

    def reshape(self, heights, where=EVERYWHERE, edge=8):
        """`heights(x, z, before)` gives the new ones, for arrays. All that follows is made of this."""
        shaped = [sheet.heights + (heights(sheet.x, sheet.z, sheet.heights) - sheet.heights)
                  * where.cover(sheet.x, sheet.z, edge) for sheet in self.sheets]
        self.near.heights, self.far.heights = shaped

    def plateau(self, region, height, edge=3, bumps=0):
        """Level ground at that height, above or below what is around. It keeps `bumps` metres of unevenness."""
        self.reshape(lambda x, z, _: height + ripple(x, z, 16, 1) * bumps, region, edge)

    def flatten(self, at, radius, edge=4):
        self.plateau(disc(at, radius), float(self.height(*at)), edge)

    def lift(self, region, by, edge=20):
        """A hill, or below 0 a dip, that keeps the forms on it."""
        self.reshape(lambda x, z, before: before + by, region, edge)

    def lane(self, points, width, height, edge=3, paint=None, rough=0, winds=True):
        """A way for units, cut in or heaped up, and kept free of rocks. Width and height are one number, or one for
        each point. Its sides stray by `rough` metres. Returns the `Way`."""
        way = Way(points, width, height, winds)
        self.reshape(lambda x, z, _: way.measure(x, z)[2], way.grown(rough).rough(rough, 11, len(points)), edge)
        self.keep_clear(way)
        if paint:
            self.paint(paint, way.grown(-2).rough(1, 5), 2.5)
        return way

    def ramp(self, start, end, width=6, edge=2, paint=None):
        """A straight lane from the ground at one place to that at another."""
        heights = [float(self.height(*place)) for place in (start, end)]
        if abs(heights[0] - heights[1]) > math.dist(start, end) * math.tan(math.radians(30)):
            raise ValueError(f"The ramp from {start} to {end} is steeper than 30 degrees: make it longer.")
        return self.lane([start, end], width, heights, edge, paint)

    def ridge(self, points, width, height, jagged=.3, seed=0):
        """A sharp crest, so high above the ground; below 0, a cleft."""
        way = Way(points, width, height)

        def heights(x, z, before):
            outside, aside, crest = way.measure(x + ripple(x, z, 20, seed) * jagged * 8, z)
            share = np.clip(-outside / np.maximum(aside - outside, 1e-3), 0, 1)
            return before + crest * share ** 1.3 * (1 + jagged * (.5 - np.abs(ripple(x, z, 17, seed + 1))))
        self.reshape(heights)
        return way

    def gully(self, points, width, depth, edge=4, seed=0):
        """A bed that follows the ground, so much below it."""
        way = Way(points, width)
        self.lift(way.rough(edge / 3, 9, seed), -depth, edge)
        return way

    def crater(self, at, radius, depth, rim=None):
        rim = depth / 3 if rim is None else rim

        def heights(x, z, before):
            far = np.hypot(x - at[0], z - at[1]) / radius * (1 + .06 * ripple(x, z, radius, 2))
            return before - depth * (1 - smooth(.25, 1, far)) + rim * np.exp(-((far - 1.05) / .25) ** 2)
        self.reshape(heights)

    def terraces(self, step, where=EVERYWHERE, steep=.3, edge=6):
        """Turns slopes into level steps so high; `steep` is the share of each slope that becomes wall."""
        self.reshape(lambda x, z, before: step * (before // step + smooth(.5 - steep / 2, .5 + steep / 2, before / step % 1)),
                     where, edge)

    def roughen(self, metres, size, where=EVERYWHERE, edge=8, crests=False, seed=0):
        """Hills and dips of that size; with `crests`, sharp mountains."""
        def heights(x, z, before):
            noise = ripple(x, z, size, seed + 10, 4)
            return before + metres * (np.maximum(1 - np.abs(noise), 0) ** 2 if crests else noise)
        self.reshape(heights, where, edge)

    def dunes(self, height, length, wind=90, where=EVERYWHERE, edge=15, seed=0):
        """They rise slowly with the wind and break off behind a winding crest. Drifts of snow are the same."""
        def heights(x, z, before):
            share = (turned(x, z, -wind)[1] / length + ripple(x, z, length * 1.5, seed + 20, 2) * .6) % 1
            crest = np.minimum(share / .68, (1 - share) / .32) ** 1.5
            return before + height * crest * (.7 + .4 * ripple(x, z, length * 2, seed + 21, 1))
        self.reshape(heights, where, edge)

    def soften(self, metres, where=EVERYWHERE, edge=4):
        self.reshape(lambda x, z, before: blurred(before, metres / self.near.cell / 2) if x is self.near.x else before,
                     where, edge)

    def wear(self, metres, where=EVERYWHERE, edge=4):
        """Takes away crests and tips narrower than that, on which no cliff has room."""
        def heights(x, z, before):
            if x is not self.near.x:
                return before
            for pick in (np.minimum, np.maximum):
                for _ in range(round(metres / 2 / self.near.cell)):
                    padded = np.pad(before, 1, "edge")
                    across = pick(pick(padded[:, :-2], padded[:, 1:-1]), padded[:, 2:])
                    before = pick(pick(across[:-2], across[1:-1]), across[2:])
            return before
        self.reshape(heights, where, edge)

    def keep_clear(self, region):
        self.clear |= region

    def keep_firm(self, region):
        """For ledges and what leads onto them, if cliffs of the desert stand around: before those, sand is levelled
        and heaped up."""
        self.firm |= region

    # ---- Painting

    def paint(self, layer, region, edge=2, strength=1):
        """With one of the biome's layers, by its name."""
        covers = [region.cover(sheet.paint_x, sheet.paint_z, edge) * strength for sheet in self.sheets]
        for sheet, cover in zip(self.sheets, covers):
            sheet.coat(self.layers.index(layer), cover)

    def stain(self, colour, region, edge=3, strength=1):
        """Multiplies whatever lies there: soot, damp, the glow of a deposit."""
        for sheet in self.sheets:
            cover = region.cover(sheet.paint_x, sheet.paint_z, edge)[..., None] * strength
            sheet.shade *= 1 - cover * (1 - np.asarray(colour))

    def tracks(self, way, gauge=2.6, colour=(.86, .84, .82)):
        """Two ruts along the middle of a way, which fade and come again."""
        ruts = Region(lambda x, z: np.abs(way.measure(x, z)[1] - gauge / 2) - .1)
        self.stain(colour, ruts.rough(.35, 9), .5)

    # ---- For the level

    def finish(self):
        """Joins the sheets without a crack, and shades what lies deep."""
        near = self.near
        inside = np.minimum(near.half[0] - np.abs(near.x), near.half[1] - np.abs(near.z))
        near.heights += (self.far.height(near.x, near.z) - near.heights) * smooth(FAR_CELL * .8, 0, inside)
        for sheet in self.sheets:
            heights = sheet.height(sheet.paint_x, sheet.paint_z)
            sunken = blurred(heights, 3 / sheet.fine) - heights
            sheet.shade *= 1 - .22 * smooth(0, 2.5, sunken)[..., None]
        self._fade_paint()

    def _fade_paint(self):
        near, far = self.sheets
        inside = np.minimum(near.half[0] - np.abs(near.paint_x), near.half[1] - np.abs(near.paint_z))
        share, pixel = smooth(FAR_CELL * .8, 0, inside)[..., None], far.pixel_of(near.paint_x, near.paint_z)
        near.weights += (blurred(far.weights[pixel], far.fine / near.fine / 3) - near.weights) * share
        near.shade += (blurred(far.shade[pixel], far.fine / near.fine / 3) - near.shade) * share
