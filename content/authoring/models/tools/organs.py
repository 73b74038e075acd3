"""Parts that several aliens share."""

import math

import numpy as np

from chitin import CLAW, WHITE
from chitin_skin import HORN, LIMB
from curves import unit


def pincer(body, name, wrist, length, radius, tint, glow, fingers=CLAW):
    """A crab-like claw, pointing forwards: a broad hand, a fixed finger and a thumb that bites."""
    w, s = np.array(wrist, float), length
    hand, thumb = f"{name} hand.L", f"{name} thumb.L"
    body.tube([w, w + (0.10 * s, -0.16 * s, 0.02 * s), w + (0.07 * s, -0.42 * s, 0),
               w + (-.01 * s, -0.62 * s, 0)],
              [radius * .5, radius * 1.25, radius * 1.5, radius * 1.0, radius * .45], hand, LIMB, tint,
              sides=10, rows=7, flat=0.62, keel=0.14)
    body.tube([w + (0.10 * s, -0.40 * s, 0), w + (0.20 * s, -0.72 * s, 0.02 * s),
               w + (-0.04 * s, -1.06 * s, 0)],
              [radius * .95, radius * .72, radius * .38, 0], hand, HORN, fingers, 6, 6, 0.75, 0.2)
    hinge = w + (-0.07 * s, -0.44 * s, 0)
    body.tube([hinge, w + (-0.20 * s, -0.66 * s, 0), w + (-0.09 * s, -0.96 * s, 0)],
              [radius * .62, radius * .55, radius * .3, 0], thumb, HORN, fingers, 6, 5, 0.75, 0.2)
    body.orb(w + (0.05 * s, -0.34 * s, radius * .78), radius * .42, hand, glow, look=(0.1, 0, 1), squash=0.5,
             rows=4)
    for reach in (0.62, 0.80):
        body.horn(w + (0.13 * s, -reach * s, 0), w + (0.0, -(reach + 0.04) * s, 0), radius * .2, hand,
                  sides=4, rows=3)
    return {hand: (wrist, tuple(w + (0, -0.9 * s, 0)), None),
            thumb: (tuple(hinge), tuple(w + (-0.09 * s, -0.96 * s, 0)), hand)}


def stinger(body, points, radius, tint, glow, prefix="tail"):
    """A tail of armoured beads over a glowing cord; the last bead is a lantern in a cage of horns."""
    bones, parent = {}, "body"
    points = [np.array(p, float) for p in points]
    for i, (a, b) in enumerate(zip(points, points[1:-1])):
        name, r = f"{prefix}{i + 1}", radius * (1 - 0.07 * i)
        out = unit(np.cross(b - a, (1, 0, 0))) * -1
        body.tube([a, b], [r * .5, r * .5], name, glow, WHITE, 6, 2, up=out)
        start, end = a + (b - a) * .06, a + (b - a) * .97
        body.tube([start, end], [r * .45, r * .82, r * .95, r * 1.12, r * .5], name, LIMB, tint, 8, 6,
                  keel=0.3, up=out)
        body.horn(a + (b - a) * .72 + out * r * .9, b + out * r * 2.0, r * .34, name, sides=4, rows=3, up=out)
        bones[name], parent = (tuple(a), tuple(b), parent), name
    a, b = points[-2:]
    axis, name = b - a, "sting"
    long = np.linalg.norm(axis)
    out = unit(np.cross(axis, (1, 0, 0))) * -1
    r = radius * 1.25
    body.tube([a, a + axis * .5], [r * .3, r * .95, r * 1.05, r * .75, r * .25], name, glow, WHITE, 8, 7,
              up=out)
    for turn in range(5):
        angle = turn * 2 * math.pi / 5 + math.pi / 2
        ray = math.cos(angle) * np.array((1, 0, 0)) + math.sin(angle) * out
        body.tube([a + ray * r * .3, a + axis * .22 + ray * r * 1.22, a + axis * .52 + ray * r * .3],
                  [r * .22, r * .26, r * .2, r * .1], name, LIMB, tint, 4, 5, up=ray)
    body.horn(a + axis * .44, b, r * .5, name, bend=out * long * .16, sides=6, rows=6, up=out)
    bones[name] = (tuple(a), tuple(b), parent)
    return bones


def clutch(body, at, size, glow, tint, seed=0, bone="body"):
    """One egg: a lit sac held by four leathery petals."""
    at = np.array(at, float)
    height = np.array((0, 0, size))
    body.tube([at, at + height * .5, at + height * .98], [size * .18, size * .34, size * .33, size * .20, 0],
              bone, glow,
              WHITE, 9, 6, up=(0, 1, 0))
    for i in range(4):
        angle = seed * 1.7 + i * math.pi / 2
        ray = np.array((math.cos(angle), math.sin(angle), 0))
        body.plate([at + ray * size * .16, at + ray * size * .26 + height * .32,
                    at + ray * size * .15 + height * .74],
                   [size * .26, size * .27, size * .06], [size * .16, size * .15, size * .07], bone,
                   tint=tint, up=ray,
                   chevron=size * .14, keel=.25, across=4, rows=5, thick=.2)
