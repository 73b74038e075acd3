"""Heads, sacs, spines and chains of bones, for aliens of any size."""

import math

import numpy as np

from chitin import INK, TUSK, WHITE
from chitin_skin import EYE_LIME, GLOW_LIME, HORN, SKIN
from curves import curve, frames, unit


def point(*numbers):
    return np.array(numbers, float)


def chain(names, path, parent):
    """Bones of equal length along a curve."""
    joints = curve(path, len(names) + 1)
    return {name: (tuple(joints[i]), tuple(joints[i + 1]), ([parent] + names)[i]) for i, name in enumerate(names)}


def glare(body, inner, outer, radius, bone, eye=EYE_LIME):
    """A slanted slit of an eye under a sharp brow, from its inner corner to its outer one."""
    left, bottom, right, top = eye
    iris = (left + .17 * (right - left), bottom, left + .5 * (right - left), top)
    body.tube([inner, outer], [0, radius * .8, radius, radius * .7, 0], bone, iris, WHITE, 6, 5)
    above = point(radius * .25, -radius * .35, radius * .85)
    body.horn(inner + above - (outer - inner) * .1, outer + above + (outer - inner) * .9, radius * .8, bone, sides=4,
              rows=4)


def skull(body, neck, length, width, tint, parent="body", eye=EYE_LIME, eyes=1.0, jaws=1.0):
    """A helmet over four eyes and two jaws, ahead of the neck. Returns its bones."""
    def at(x, y, z):
        return neck + point(x * width, -y * length, z * width)
    body.plate([at(0, 1, -.42), at(0, .6, -.05), at(0, -.05, .18)], point(.36, .78, 1) * width,
               point(.28, .6, .74) * width, "head", tint=tint, chevron=.25 * length, barbs=.25 * length, keel=.32)
    body.tube([at(0, .92, -.45), at(0, .45, -.25), at(0, -.15, -.1)], point(.2, .66, .7) * width, "head", SKIN, INK,
              8, 4)
    root, tip = at(.34, .74, -.5), at(.08, .74 + .62 * jaws, -.5 - .4 * jaws)
    with body.both_sides():
        glare(body, at(.34, .9, -.3), at(.8, .48, .1), width * .17 * eyes, "head", eye)
        glare(body, at(.74, .56, -.3), at(1.0, .26, -.04), width * .1 * eyes, "head", eye)
        body.mandible(root, tip, width * .19, "jaw.L", spread=width * .36 * jaws)
    return {"head": (tuple(neck), tuple(at(0, 1, 0)), parent), "jaw.L": (tuple(root), tuple(tip), "head")}


def sac(body, root, top, radius, bone, glow=GLOW_LIME, tint=TUSK, ribs=6, shell=None):
    """A lit bladder in a cage of ribs, and with a `shell` in a cup of plates. Returns its bone."""
    root, top = point(*root), point(*top)
    axis = top - root
    side = unit(np.cross(axis, (.13, 1, .21)))
    other = unit(np.cross(axis, side))

    def on(angle, far, out=1.0):
        ray = math.cos(angle) * side + math.sin(angle) * other
        return root + axis * (.5 - .5 * math.cos(far) * out) + ray * radius * math.sin(far) * out, ray
    around = np.linspace(0, math.tau, 2 * ribs, endpoint=False)
    body.grid([[on(-angle, far, 1 + .05 * (i % 2) * math.sin(far))[0] for i, angle in enumerate(around)]
               for far in np.linspace(0, math.pi, 9)], glow, WHITE, bone, wrap=True,
              v=1 - np.abs(1 - np.linspace(0, 4, 2 * ribs + 1) % 2))
    for angle in around[::2]:
        ray = on(angle, 1)[1]
        body.tube([on(angle, far, 1.03)[0] for far in (.4, 1, 1.6, 2.2)] + [on(angle, 2.7, 1.24)[0]],
                  point(.1, .11, .09, .07, 0) * radius, bone, HORN, tint, 4, 8, keel=.5, up=ray)
        if shell:
            body.plate([on(angle, far)[0] for far in (.3, .8, 1.25)], point(.25, .46, .3) * radius,
                       point(.1, .2, .15) * radius, bone, tint=shell, up=ray - unit(axis), rows=4, across=4,
                       chevron=.25 * radius)
    return {bone: (tuple(root), tuple(top), "body")}


def spines(body, path, lengths, radius, bones, count, up=(0, 0, 1), rake=.6, **style):
    """A row of horns that stand on a path and lean towards its end."""
    line, lengths = curve(path, count), curve(lengths, count)
    along = unit(np.gradient(line, axis=0))
    for i, out in enumerate(frames(line, up)[1]):
        bone = bones if isinstance(bones, str) else bones[i * len(bones) // count]
        body.horn(line[i], line[i] + (out + along[i] * rake) * lengths[i], radius, bone,
                  bend=-along[i] * lengths[i] * .12, rows=4, up=along[i], **style)


def web(body, rib, next_rib, bone, patch, scallop=.2, rows=7, across=4):
    """Skin between two ribs, its free edge drawn in between their tips."""
    share = np.linspace(0, 1, across + 1)
    columns = [curve(curve(rib, 24) * (1 - s) + curve(next_rib, 24) * s, 100)
               [np.linspace(0, 99 * (1 - scallop * math.sin(math.pi * s)), rows).astype(int)] for s in share]
    body.grid(np.stack(columns, 1), patch, WHITE, bone)
