"""Boreal's dark rock, whose slabs lean downwind, along y; its boulders; and the peaks on its horizon."""

import math

import numpy as np

from frost import SNOW, Sculpture, placed, ramp
from glb import clear_scene, write_glb
from land import add_land, ring_faces
from noise import clouds, mixed, smooth

LEAN = 38
TONES = [(.5, .52, .62), (.95, .95, 1), (.7, .72, .8), (1, .88, .82)]


def strata(name, slabs):
    """Each slab is (x, y of its foot, width, length)."""
    s = Sculpture(name)
    for x, y, wide, long in slabs:
        place = placed((x, y, -1), (-LEAN + s.any(-3, 3), s.any(-4, 4), s.any(-7, 7)))
        tone = ramp(TONES, s.any(0, 1))
        s.facets("Slate", s.block((wide, s.any(1.4, 2.1), long), place, .74, 6, .9), lambda point: tone * (.7 + .04 * point.z))
    s.write()


def stones(name, *sizes):
    s = Sculpture(name)
    for number, size in enumerate(sizes):
        place = placed((number * sizes[0][0] * .55, number * .3, -size[2] * .2), (s.any(-10, 10), s.any(-10, 10), s.any(0, 180)))
        s.facets("Slate", s.block(size, place, .7, 8), lambda _: np.array((.8, .8, .88)), .02 * size[2] if size[2] > 1 else 0)
    s.write()


def peak(name, seed, high, radius, rings=30, around=66):
    share, turn = np.meshgrid(np.linspace(.002, 1, rings) ** 1.15, np.arange(around) * math.tau / around, indexing="ij")
    x, y = np.sin(turn) * share, np.cos(turn) * share

    def crests(fine, number):
        return 1 - np.abs(clouds(x * fine + 9, y * fine + 9, seed=seed + number, octaves=2) * 2 - 1) * 2.4
    spurs = np.abs(np.sin(turn * 2.5 + seed + 3 * clouds(x * 2, y * 2, seed=seed, octaves=2)))
    z = (1.03 - np.hypot(share, .07)).clip(0) ** 1.15 * (1 - np.minimum(share * 2.2, .6) * spurs * .75)
    z += (crests(3.5, 1) * .17 + crests(9, 2) * .085 - .12) * np.sin(np.pi * share ** .6)
    points = np.dstack([x * radius, y * radius, z * high - 6])
    facets = points.reshape(-1, 3)[ring_faces(rings, around)[:, [0, 1, 2, 0, 2, 3]].reshape(-1, 3)]
    normals = np.cross(facets[:, 1] - facets[:, 0], facets[:, 2] - facets[:, 0])
    level = np.abs(normals[:, 2]) / np.linalg.norm(normals, axis=1) + (clouds(*(facets.mean(1).T * .07 + 20), seed, 2) - .5) * .45
    colours = np.repeat(mixed((.08, .09, .135), np.multiply(SNOW, .88), smooth(.44, .5, level)), 3, 0)
    clear_scene()
    add_land("Peak", facets, np.arange(len(colours)).reshape(-1, 3), colours, "Slate", (1, 1, 1))
    write_glb(name)


strata("strata1", [(-.3, -4.2, 3.6, 4.5), (.5, -3.4, 4.2, 7.4), (-.6, -2.5, 4, 10), (.8, -1.6, 3.2, 8.4), (-.2, -.5, 3.8, 6), (.4, .7, 3, 3.6)])
strata("strata2", [(.9, -3.8, 3, 6), (-1.2, -3.2, 3, 8.4), (.9, -2.2, 3.4, 10), (-1.1, -1.4, 3.2, 7), (.2, 0, 4.4, 4.6)])
strata("strata3", [(0, -4, 4.8, 7), (.3, -2.8, 5.4, 9), (-.4, -1.6, 4.6, 9.6), (.6, -.3, 4.4, 6.4), (-.8, .8, 3, 4)])
stones("slate_boulder", (2.6, 2, 1.9), (1.1, .9, .9))
stones("slate_stone", (.7, .5, .45))
peak("snow_peak1", 3, 150, 135)
peak("snow_peak2", 8, 115, 140)
