"""Parts of a level as seen from above. Places are (x, z) in metres: x to the east, z to the north."""

import math

import numpy as np

from noise import smooth


def ripple(x, z, size, seed=0, octaves=3):
    """Noise from about -1 to 1 whose largest forms are `size` metres wide."""
    table = np.random.default_rng(seed).uniform(-1, 1, (64, 64)).astype(np.float32)
    x, z, total = x / size + 31.7, z / size + 17.3, 0
    for octave in range(octaves):
        left, near = np.floor(x), np.floor(z)
        across, along = smooth(0, 1, x - left), smooth(0, 1, z - near)
        i, j = left.astype(np.int32), near.astype(np.int32)
        rows = [table[i & 63, k & 63] * (1 - across) + table[(i + 1) & 63, k & 63] * across for k in (j, j + 1)]
        total = total + (rows[0] * (1 - along) + rows[1] * along) * .5 ** octave
        x, z = (x * 1.6 + z * 1.2) + 5.1, (z * 1.6 - x * 1.2) + 9.4
    return total


def turned(x, z, degrees):
    """To the right, as things turn."""
    sine, cosine = math.sin(math.radians(degrees)), math.cos(math.radians(degrees))
    return x * cosine + z * sine, z * cosine - x * sine


class Region:
    """`distance(x, z)` tells for arrays of places how far each lies outside; inside it is below 0.
    `a | b` is both, `a & b` what they share, `a - b` the first without the second, `~a` all else."""

    def __init__(self, distance):
        self.distance = distance

    def __or__(self, other):
        return Region(lambda x, z: np.minimum(self.distance(x, z), other.distance(x, z)))

    def __and__(self, other):
        return Region(lambda x, z: np.maximum(self.distance(x, z), other.distance(x, z)))

    def __invert__(self):
        return Region(lambda x, z: -self.distance(x, z))

    def __sub__(self, other):
        return self & ~other

    def grown(self, metres):
        return Region(lambda x, z: self.distance(x, z) - metres)

    def rim(self, width):
        """A band along its outline."""
        return Region(lambda x, z: np.abs(self.distance(x, z)) - width / 2)

    def rough(self, metres=2, size=12, seed=0):
        """With an outline that strays by so much, in bays of that size."""
        return Region(lambda x, z: self.distance(x, z) + ripple(x, z, size, seed + 100) * metres)

    def mirrored(self):
        """It and its image in the south or north."""
        return self | Region(lambda x, z: self.distance(x, -z))

    def opposed(self):
        """It and its copy turned half around the middle."""
        return self | Region(lambda x, z: self.distance(-x, -z))

    def cover(self, x, z, edge):
        """1 inside, falling softly to 0 within `edge` metres outside."""
        return 1 - smooth(0, max(edge, 1e-3), self.distance(x, z))


EVERYWHERE = Region(lambda x, z: np.full(np.broadcast(x, z).shape, -1e4, np.float32))
NOWHERE = ~EVERYWHERE


def disc(at, radius):
    return Region(lambda x, z: np.hypot(x - at[0], z - at[1]) - radius)


def box(at, size, turn=0, corner=0):
    """`corner` is the radius by which its corners are rounded."""
    def distance(x, z):
        across, along = (np.abs(way) - side / 2 + corner for way, side in zip(turned(x - at[0], z - at[1], -turn), size))
        outside = np.hypot(np.maximum(across, 0), np.maximum(along, 0))
        return outside + np.minimum(np.maximum(across, along), 0) - corner
    return Region(distance)


def patches(size, share=.5, seed=0):
    """Blotches of about that width, which cover about that share of all ground."""
    return Region(lambda x, z: (ripple(x, z, size, seed + 200) + (.5 - share) * 1.5) * size / 2)


def to_segment(x, z, start, end):
    """The squares of the distances to it, and the shares of the way along it."""
    across, along = float(end[0] - start[0]), float(end[1] - start[1])
    x, z = x - float(start[0]), z - float(start[1])
    share = np.clip((x * across + z * along) / max(across ** 2 + along ** 2, 1e-9), 0, 1)
    return (x - share * across) ** 2 + (z - share * along) ** 2, share


def outline(*corners):
    """What lies within these corners."""
    def distance(x, z):
        nearest, is_inside = np.inf, False
        for start, end in zip(corners, corners[1:] + corners[:1]):
            nearest = np.minimum(nearest, to_segment(x, z, start, end)[0])
            if start[1] != end[1]:
                crossing = start[0] + (z - start[1]) / (end[1] - start[1]) * (end[0] - start[0])
                is_inside = is_inside ^ (((start[1] > z) != (end[1] > z)) & (x < crossing))
        return np.where(is_inside, -1, 1) * np.sqrt(nearest)
    return Region(distance)


class Way(Region):
    """A band that winds through points. Width and height are one number, or one for each point."""

    STEPS = 5

    def __init__(self, points, width, height=0, winds=True):
        count = len(points)
        knots = np.column_stack([points, np.broadcast_to(width, count), np.broadcast_to(height, count)]).astype(float)
        self.knots = self._wound(knots) if winds and count > 2 else knots
        self.reached = np.concatenate([[0], np.cumsum(np.hypot(*np.diff(self.knots[:, :2], axis=0).T))])
        self.length = float(self.reached[-1])
        self._known = {}
        super().__init__(lambda x, z: self.measure(x, z)[0])

    @classmethod
    def _wound(cls, knots):
        padded = np.vstack([2 * knots[0] - knots[1], knots, 2 * knots[-1] - knots[-2]])
        t = np.arange(cls.STEPS)[:, None] / cls.STEPS
        spans = []
        for a, b, c, d in zip(padded, padded[1:], padded[2:], padded[3:]):
            curve = b + t * ((c - a) + t * ((2 * a - 5 * b + 4 * c - d) + t * (3 * (b - c) + d - a))) / 2
            spans.append(np.column_stack([curve[:, :2], (b + (c - b) * t)[:, 2:]]))
        return np.vstack([*spans, knots[-1]])

    def measure(self, x, z):
        """For each place: how far outside it lies, how far from the middle line, and the way's height there."""
        key = (np.shape(x), np.shape(z), hash(np.asarray(x).tobytes()), hash(np.asarray(z).tobytes()))
        if key not in self._known:
            nearest, knot = np.inf, 0
            for number, (start, end) in enumerate(zip(self.knots, self.knots[1:])):
                square, share = to_segment(x, z, start, end)
                nearest, knot = np.minimum(square, nearest), np.where(square < nearest, number + share, knot)
            width, height = (np.interp(knot, np.arange(len(self.knots)), column) for column in self.knots.T[2:])
            self._known[key] = np.sqrt(nearest) - width / 2, np.sqrt(nearest), height
        return self._known[key]

    def at(self, share, aside=0):
        """The place at that share of its length, so many metres to the right of its middle."""
        x, z = (float(np.interp(share * self.length, self.reached, column)) for column in self.knots.T[:2])
        right = turned(aside, 0, self.heading(share)) if aside else (0, 0)
        return x + right[0], z + right[1]

    def heading(self, share):
        return heading(self.at(max(share - .01, 0)), self.at(min(share + .01, 1)))


def heading(start, end):
    """The turn of what stands at one place and faces another."""
    return math.degrees(math.atan2(end[0] - start[0], end[-1] - start[-1]))
