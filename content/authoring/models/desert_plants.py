"""What grows in the desert. Their colours are those of their corners."""

import math

import numpy as np

from glb import clear_scene, write_glb
from land import add_land, ring_faces
from noise import mixed


class Growth:
    """Limbs that become one mesh for each paint."""

    def __init__(self, seed):
        self.dice, self.paints = np.random.default_rng(seed), {}

    def limb(self, path, radii, colours, sides=3, flat=1, ribs=0, paint="Plant"):
        """A tube along a path, from its first colour to its second; `flat` below 1 makes it a leaf."""
        path = np.array(path, float)
        along = np.gradient(path, axis=0)
        across = np.cross((0, 0, 1), path[-1] - path[0] + (1e-3, 0, 0))
        across /= np.linalg.norm(across)
        other = np.cross(along / np.linalg.norm(along, axis=1)[:, None], across)
        angles, groove = np.arange(sides) * math.tau / sides, np.arange(sides) % 2 * ribs
        ring = np.sin(angles)[:, None] * across + np.cos(angles)[:, None] * other[:, None] * flat
        corners = path[:, None] + ring * (np.array(radii)[:, None] * (1 - groove))[..., None]
        shades = mixed(*colours, np.linspace(0, 1, len(path))[:, None] ** 1.5 + 0 * angles) * (1 - groove * 1.6)[:, None]
        points, faces, tones = self.paints.setdefault(paint, ([], [], []))
        faces += (ring_faces(len(path), sides)[:, ::-1] + len(points)).tolist()
        points += corners.reshape(-1, 3).tolist()
        tones += shades.reshape(-1, 3).tolist()

    def rosette(self, at, count, length, radii, colours, leans=(10, 75), droop=25, flat=.35):
        for leaf in range(count):
            lean = leans[0] + (leans[1] - leans[0]) * leaf / count
            self.limb(bent(at, leaf * 137.5, lean, lean + droop, length * self.dice.uniform(.75, 1.1), len(radii)), radii, colours, flat=flat)

    def write(self, name):
        clear_scene()
        for paint, (points, faces, tones) in self.paints.items():
            add_land(paint, np.array(points), faces, tones, paint, (1, 1, 1), 70)
        write_glb(name)


def bent(start, heading, first, last, length, count):
    """A path that leans from the upright by so many degrees at its start, and so many at its end."""
    leans, heading = np.radians(np.linspace(first, last, count - 1)), math.radians(heading)
    steps = np.column_stack([np.sin(leans) * math.sin(heading), np.sin(leans) * math.cos(heading), np.cos(leans)])
    return np.vstack([start, start + np.cumsum(steps, 0) * length / (count - 1)])


FOOT = np.array((0, 0, -.05))


def needle_grass(g):
    g.rosette(FOOT, 15, .95, (.022, .022, 0), ((.3, .22, .07), (.85, .72, .34)), (4, 48), 35, .6)


def agave(g):
    g.rosette(FOOT, 15, 1.25, (.08, .19, .13, 0), ((.05, .19, .15), (.3, .5, .38)), (24, 76), 10)
    # Slender, since one looks down on them: broad ones would be a dark square from there.
    g.rosette(FOOT, 5, 1.1, (.05, .075, 0), ((.16, .34, .26), (.42, .6, .42)), (3, 17), 4)


def organ_cactus(g):
    for number, length in enumerate((3.9, 3.1, 2.5, 1.8, 1.1)):
        path = bent(FOOT, number * 100, 62 if number else 3, 0, .9, 3)
        top = path[-1] + (0, 0, length - .8)
        g.limb([*path, top, top + (0, 0, .2), top + (0, 0, .27)], (.16, .22, .25, .25, .16, 0), ((.05, .12, .07), (.2, .34, .15)), 10, ribs=.22)
        if number % 2 == 0:
            g.rosette(top + (0, 0, .22), 5, .3, (.09, 0), ((.7, .05, .1), (1, .3, .25)), (35, 60))


def quiver_tree(g):
    """Its bark peels in plates, each of which hangs over the one below."""
    def bark(path, radii, sides, pale):
        for lower, upper, wide, narrow in zip(path, path[1:], radii, radii[1:]):
            tone = mixed((.34, .17, .08), (.6, .46, .29), pale + g.dice.uniform(-.25, .25))
            g.limb((lower - (upper - lower) * .2, lower, upper), (wide * .7, wide * g.dice.uniform(1.05, 1.16), narrow), (tone * .35, tone), sides)

    trunk = bent(FOOT - (0, 0, .2), 0, 8, -6, 2.8, 9)
    bark(trunk, np.interp(np.linspace(0, 1, 9), (0, .33, .67, 1), (.52, .34, .27, .3)), 8, .3)
    for number in range(6):
        bough = bent(trunk[-1] - (0, 0, .2), number * 72, 68 if number else 5, 18, g.dice.uniform(1.6, 2.2), 4)
        bark(bough, (.2, .14, .11, .09), 5, .75)
        g.rosette(bough[-1], 12, .85, (.06, .1, 0), ((.04, .14, .09), (.3, .44, .2)), (5, 110), 12)


def thorn_bush(g):
    for number in range(9):
        twig = bent(FOOT, number * 137, 15 + number * 6, 10 + number * 4, g.dice.uniform(.7, 1.15), 3)
        g.limb(twig, (.03, .02, .012), ((.1, .05, .035), (.24, .1, .06)))
        g.rosette(twig[-1], 4, .36, (.07, 0), ((.3, .05, .03), (.72, .22, .07)), (15, 95))


def ember_reed(g):
    g.rosette(FOOT, 7, .7, (.05, .08, 0), ((.06, .07, .08), (.2, .2, .16)), (35, 70))
    for number in range(4):
        stalk = bent(FOOT, number * 100, 4, 38, 1.9 - number * .3, 4)
        g.limb(stalk, (.025, .02, .016, .014), ((.08, .06, .06), (.4, .16, .05)))
        g.limb(bent(stalk[-1], number * 100, 45, 70, .3, 3), (.015, .075, 0), ((1, 1, 1), (1, 1, 1)), 4, paint="Ember")


for seed, grow in enumerate((needle_grass, agave, organ_cactus, quiver_tree, thorn_bush, ember_reed)):
    growth = Growth(seed)
    grow(growth)
    growth.write(grow.__name__)
