"""A root of the swarm that heaves out of open ground and dives back, on finer ones that hold on to it. It is 9 m long, along x."""

import numpy as np
from mathutils import Matrix

from chitin import BONE, INK, PLUM, Body, grow
from chitin_skin import SKIN
from curves import crag, curve, frames
from levels import coarser_copies, size_of

GROUND = .12    # so high above its origin, but a slope may be far lower at its ends
RIPE = np.array((.5, .15, .72))


def root(body, path, radius, rows, sides=12):
    """Three strands that wind around each other, thick where they enter the ground, with a few thorns along their back."""
    line = curve(path, rows)
    above = np.clip((line[:, 2] - GROUND) / .5, -1, 1)
    rings = radius * (1.3 - .5 * above) * (.82 + .36 * crag(line, .7))
    side, up = frames(line, (0, 0, 1))
    turns, strands = np.linspace(0, 2 * np.pi, sides, endpoint=False)[None], np.linspace(0, rows * .3, rows)[:, None]
    lobes = np.abs(np.cos(1.5 * (turns + strands)))
    wide = rings[:, None] * (.68 + .46 * lobes ** .7)
    points = line[:, None] + (np.cos(turns) * wide)[..., None] * side[:, None] + (np.sin(turns) * wide)[..., None] * up[:, None]
    there_and_back = 1 - np.abs(1 - np.linspace(0, rows / 6, rows) % 2)
    tints = INK + (RIPE - INK) * (np.clip(above + .45, 0, 1) * (.6 + .4 * crag(line, .45)))[:, None]
    body.grid(points, SKIN, tints, "body", wrap=True, u=there_and_back, v=np.abs(np.linspace(-1, 1, sides + 1)))
    for step in range(4, rows - 3, 4):
        if above[step] > .25:
            at, along = line[step], line[step + 1] - line[step]
            body.horn(at, at + along * .9 + (0, 0, radius * 1.9), radius * .26, "body", tint=(INK, INK, PLUM, BONE), sides=4, rows=4)


def rootlets(body, dice, path, radius, count):
    """They leave its flanks and creep away, until the ground hides them."""
    line = curve(path, 60)
    for number in range(count):
        start = line[int(dice.uniform(.08, .92) * 59)]
        side = 1 if number % 2 else -1
        reach, turn = dice.uniform(.9, 2), dice.uniform(-.8, .8)
        if start[2] < GROUND - .25:
            continue
        way = np.array((np.sin(turn), np.cos(turn) * side, 0))
        bend = np.array((way[1], -way[0], 0)) * dice.uniform(-.35, .35)
        foot = np.array((start[0], start[1], GROUND)) + way * radius * 1.7
        keys = [start + way * radius * .4, foot, foot + way * reach * .45 + bend + (0, 0, -.02), foot + way * reach + bend * .3 + (0, 0, -.3), foot + way * (reach + .3) + (0, 0, -1.3)]
        body.tube(keys, np.array([.46, .34, .24, .16, .06]) * radius * dice.uniform(.8, 1.3), "body", SKIN, (RIPE * .6, INK), 5, 11, repeat=(3, 1))


def swarm_root():
    dice, body = np.random.default_rng(5), Body("swarm_root")
    # No higher than one can step over, since nothing here stops anybody.
    for path, radius, rows, small in (
            ([(-4.4, .5, -2.2), (-4.2, .4, -.8), (-3.8, .3, .25), (-2.8, -.1, .62), (-1.6, 0, .5), (-.7, .4, 0), (-.2, .7, -.9), (0, .8, -2)], .34, 30, 13),
            ([(.5, -.2, -2), (.7, -.1, -.8), (1.1, .1, .2), (1.9, .5, .55), (2.9, .6, .4), (3.7, .3, 0), (4.1, 0, -.9), (4.2, -.1, -2.2)], .27, 28, 11),
            ([(-2, -1.7, -1.8), (-1.8, -1.4, -.5), (-1.5, -1.1, .2), (-.8, -.7, .5), (0, -.7, .3), (.6, -1.1, -.2), (.9, -1.4, -1.6)], .19, 22, 6)):
        root(body, path, radius, rows)
        rootlets(body, dice, path, radius, small)
    thing = body.build(ground=True)
    thing.data.transform(Matrix.Diagonal((-1, -1, 1, 1)))
    for coarse in coarser_copies(thing, size_of(thing.data.vertices)):
        coarse.parent = thing
    return [thing]


grow(swarm_root)
