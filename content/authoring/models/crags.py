"""Pillars of layered sandstone that line cliffs, and the stones that have fallen from them. They stand by the
hundred and are solid, so they have few triangles."""

import math

import numpy as np

from glb import clear_scene, write_glb
from land import add_land, ring_faces
from noise import mixed


def pillar(at, radius, tall, seed, sides=7, beds=5):
    dice = np.random.default_rng(seed)
    angles = (np.arange(sides) + dice.uniform(-.3, .3, sides)) * math.tau / sides
    outline = dice.uniform(.85, 1.12, sides)
    tops = np.cumsum(dice.uniform(.5, 1.5, beds))
    tops, reach = np.concatenate([[0], tops / tops[-1]]), np.linspace(1.08, .9, beds) + dice.uniform(-.06, .06, beds)
    profile = [(tops[bed + end] - .012 * end, reach[bed] - .015 * end, bed) for bed in range(beds) for end in (0, 1)]
    profile += [(1, reach[-1] - .1, beds), (1.005, 0, beds)]
    up, out, bed = (np.array(column)[:, None] for column in zip(*profile))
    far = out * outline * radius * (1 + dice.uniform(-.04, .04, (beds + 1, sides))[bed[:, 0]])
    points = np.dstack([at[0] + np.sin(angles) * far, at[1] + np.cos(angles) * far, up * tall + 0 * far])
    tones = np.append(dice.uniform(0, 1, beds), .55)[bed] + 0 * far
    shades = mixed((.58, .44, .4), (1, .95, .88), tones) * (.75 + .25 * up)[..., None]
    add_land("Pillar", points[::-1], ring_faces(len(profile), sides), shades[::-1], "Rock", (.56, .25, .105), 24)


def stone(seed):
    dice, sides = np.random.default_rng(seed), 5
    angles = (np.arange(sides) + dice.uniform(-.3, .3, sides)) * math.tau / sides
    up, out = np.array([[-.12], [.1], [.26], [.3]]), np.array([[.3], [.38], [.22], [0]])
    far = out * dice.uniform(.7, 1.25, (4, sides))
    points = np.dstack([np.sin(angles) * far * 1.25, np.cos(angles) * far, up + far * dice.uniform(-.15, .15, sides)])
    add_land("Stone", points[::-1], ring_faces(4, sides), np.full(points.shape, .8), "Rock", (.56, .25, .105), 20)


for number in (1, 2, 3):
    clear_scene()
    pillar((0, 0), 2, 8, number * 7)
    if number > 1:
        pillar((1.3, .7), 1.2, 8 - number * .9, number * 11, 6, 4)
    write_glb(f"crag{number}")
for number in (1, 2):
    clear_scene()
    stone(number)
    write_glb(f"stone{number}")
