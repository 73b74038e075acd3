"""What has grown through the derelict ship: vines along its walls and floors, lanterns below its ceilings, and the
heart that they all come from. Those of walls have the
same origin as the wall."""

import math

import numpy as np
from mathutils import Matrix

from chitin import Body, INK, PLUM, VIOLET, WHITE, grow
from chitin_skin import GLOW_LIME, GLOW_MAGENTA, HORN, LIMB, SKIN
from curves import crag, curve
from levels import coarser_copies, size_of

RIPE = np.array((.52, .16, .8))


def vine(body, dice, path, radius, lights=GLOW_MAGENTA, rows=None, sides=7):
    """A ringed root that thins out, with thorns and a few lit blisters on its outer side."""
    path = np.array(path, float)
    long = np.linalg.norm(np.diff(path, axis=0), axis=1).sum()
    rows = rows or max(9, int(long * 3.6))
    line, left, is_ring = curve(path, rows), np.linspace(1, 0, rows) ** .6, np.arange(rows) % 2
    rings = radius * (.14 + .86 * left) * (.88 + .26 * is_ring)
    rings[-1] = 0
    tints = np.where(is_ring[:, None], RIPE * (.35 + .65 * left[:, None]), np.array(INK) * .8)
    body.tube(line, rings, "body", LIMB, tints, sides, rows, repeat=(max(1, int(long)), 1))
    for step in range(3, rows - 3, 3):
        ray = dice.normal(size=3)
        ray[1] = abs(ray[1]) + .6
        ray /= np.linalg.norm(ray)
        at = line[step] + ray * rings[step] * .8
        if lights and dice.random() < .42:
            body.orb(at, rings[step] * dice.uniform(.3, .6), "body", lights, look=ray, sides=8, rows=4)
        elif rings[step] > .07 and dice.random() < .5:
            body.horn(at, at + ray * rings[step] * 2.2 + (0, 0, rings[step] * .7), rings[step] * .34, "body", sides=4, rows=3)


def turned(body, **how):
    """As the steel that it grows on, which looks along y."""
    thing = body.build(**how)
    thing.data.transform(Matrix.Diagonal((-1, -1, 1, 1)))
    for coarse in coarser_copies(thing, size_of(thing.data.vertices)):
        coarse.parent = thing
    return [thing]


def creep(dice, start, heading, long, depth):
    """A path up a wall that sways, and hugs the cornice."""
    x, z, path = *start, []
    sway, phase = dice.uniform(.3, .6), dice.uniform(0, 7)
    for step in range(int(long / .7) + 2):
        way = heading + sway * math.sin(step * .55 + phase)
        x, z = x + math.sin(way) * .7, z + math.cos(way) * .7
        path.append((x, depth + .1 * math.sin(step * 1.1) + max(0, z - 5) * 1.02, max(z, .1)))
    return path


def climbing(name, seed, roots):
    """Over a wall and its cornice, out of the floor."""
    dice, body = np.random.default_rng(seed), Body(name)
    for x, lean, long, radius in roots:
        path = creep(dice, (x, -.2), lean, long, .5 + radius)
        vine(body, dice, [(x - lean, 2.2, -.3), (x - lean * .4, 1.5, .12), *path], radius)
        for step in range(1, len(path) - 3, 2):
            side = dice.choice((-1, 1))
            twig = creep(dice, (path[step][0], path[step][2]), lean + side * dice.uniform(.6, 1.3), long * dice.uniform(.2, .42), .5 + radius * .5)
            vine(body, dice, twig, radius * .46, rows=10, sides=5)
    return turned(body)


def crawling():
    """Along the floor at the foot of a wall, 9 m long."""
    dice, body = np.random.default_rng(8), Body("wreck_crawler")
    vine(body, dice, [(-4.6, .5, .3), (-3, 1.0, .3), (-1.4, .8, .26), (0, 1.3, .24), (1.6, 1.0, .2), (3, 1.6, .14), (4.4, 1.5, .08)], .36, rows=34, sides=8)
    for start, end, radius in (((-2.4, .9, .2), (-1.2, 2.2, .06), .16), ((.2, 1.3, .2), (1.3, 2.6, .05), .13), ((-3.8, .7, .3), (-4.2, .7, 2.4), .15)):
        middle = np.add(start, end) / 2 + dice.normal(0, .2, 3) * (1, 1, 0)
        vine(body, dice, [start, middle, end], radius, rows=10, sides=5)
    return turned(body, ground=True)


def lanterns():
    """Loops that hang from a ceiling, and lit seeds on strings; the ceiling is at the origin."""
    dice, body = np.random.default_rng(5), Body("wreck_lanterns")
    for a, b, sag, radius in (((-3, -1.4), (2.6, 1.2), 1.5, .3), ((-1.8, 2.2), (1.4, -2.2), 1.1, .2), ((.4, 2.6), (3, -.8), .8, .14)):
        middle = [(a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share + dice.uniform(-.5, .5), -sag * dice.uniform(.7, 1.1)) for share in (.3, .7)]
        vine(body, dice, [(*a, .3), *middle, (*b, .3)], radius, rows=18, sides=7)
    for number in range(8):
        x, y, long = *dice.uniform(-2.2, 2.2, 2), dice.uniform(.9, 2.6)
        body.tube([(x, y, .1), (x + .05, y, -long * .5), (x, y, -long)], [.05, .018, .03], "body", HORN, (INK, INK), 4, 4)
        body.tube([(x, y, -long + .06), (x, y, -long - .02), (x, y, -long - .12)], [.03, .13, .12], "body", HORN, (INK, VIOLET), 6, 3)
        body.tube([(x, y, -long - .06), (x, y, -long - .2), (x, y, -long - .36)], [.09, .13, 0], "body", GLOW_LIME, WHITE, 7, 5)
    return turned(body)


def reaching():
    """An arm 10 m long that comes out of a wall 5 m up, and gropes through the room."""
    dice, body = np.random.default_rng(12), Body("wreck_arm")
    vine(body, dice, [(-4.6, -.2, 1.4), (-3, 1.2, 1.5), (-1, 2.4, .6), (1, 2.6, -.4), (2.8, 2.2, .2), (4.2, 2.6, .9), (5.2, 3.1, .1), (5, 3.3, -1.1)], .46, rows=38, sides=9)
    vine(body, dice, [(-1.4, 2.2, .8), (-1, 3.2, .1), (-.2, 3.5, -1.2), (.3, 3.2, -2.2)], .2, rows=14, sides=6)
    vine(body, dice, [(1.8, 2.4, -.1), (2.4, 1.4, .8), (3.6, .6, 1.2)], .18, rows=12, sides=6)
    return turned(body)


def heart():
    """A lit sac 7 m high, held by roots that spread over the floor and reach up to the ceiling."""
    dice, body = np.random.default_rng(3), Body("wreck_heart")
    body.tube([(0, 0, 1.2), (0, 0, 2.4), (0, 0, 4.6), (0, 0, 6.6), (0, 0, 7.9)], [.5, 1.9, 2.35, 1.7, 0], "body", GLOW_MAGENTA, WHITE, 24, 20, up=(0, 1, 0), repeat=(3, 7))

    def at(turn, far, z):
        return math.cos(turn) * far, math.sin(turn) * far, z
    for number in range(7):
        turn = number * math.tau / 7
        vine(body, dice, [at(turn - .2, 2.2, 9.9), at(turn, 2.5, 8.4), at(turn + .3, 2.75, 6.8), at(turn + .65, 2.75, 5.2), at(turn + .8, 2.4, 4)], .42, rows=15)
        vine(body, dice, [at(turn - .1, 2.6, .2), at(turn, 2.7, 1.5), at(turn - .3, 2.7, 2.8), at(turn - .55, 2.3, 3.9)], .34, rows=12)
    for number in range(9):
        turn = number * math.tau / 9 + .3
        bend = turn + dice.normal(0, .14, 6).cumsum()
        reach = dice.uniform(.85, 1.3)
        vine(body, dice, [at(b, far * reach if far > 4 else far, z) for b, far, z in zip(bend, (2.3, 3.3, 4.4, 5.8, 7.2, 8.4), (1.7, .9, .3, .22, .12, .02))], .42, rows=20)
    for number in range(5):
        turn = number * math.tau / 5
        vine(body, dice, [at(turn, 2.4, 9.4), at(turn + .1, 4.4, 9.9), at(turn + .3, 6.6, 9.7), at(turn + .35, 9, 10.7)], .4, rows=17)
    return turned(body, ground=True)


def flesh():
    """A crust over the floor along a wall."""
    dice, body = np.random.default_rng(2), Body("wreck_flesh")
    x, y = np.meshgrid(np.linspace(-4, 4, 30), np.linspace(0, 3.4, 14), indexing="ij")
    points = np.dstack([x, y, x * 0])
    far = np.hypot(x / 4, y / 3.1)
    swell = crag(points.reshape(-1, 3), .9).reshape(x.shape)
    points[..., 2] = np.clip(1.04 - far + swell * .25, -.15, 1) * .42 + np.abs(swell) * .16 * (far < .9)
    body.grid(points, SKIN, (VIOLET, PLUM, VIOLET), "body")
    for _ in range(26):
        at = dice.integers(4, 26), dice.integers(1, 10)
        if points[at][2] > .1:
            body.orb(points[at] - (0, 0, .03), dice.uniform(.05, .17), "body", GLOW_MAGENTA, look=(0, .2, 1), sides=8, rows=4)
    for path, radius in (([(-3.6, .4, .2), (-1.5, 1.1, .42), (.6, .9, .42), (2.6, 1.7, .2), (3.6, 2.6, 0)], .2), ([(2.8, .3, .3), (1, 1.6, .35), (-1.4, 2.2, .15), (-2.6, 3, 0)], .16)):
        vine(body, dice, path, radius, rows=18)
    return turned(body, ground=True)


grow(climbing, "wreck_vines1", 1, [(-1.9, .3, 9.5, .42), (1.7, -.35, 7.5, .3)])
grow(climbing, "wreck_vines2", 6, [(0, .15, 9, .36)])
for each in (crawling, lanterns, reaching, heart, flesh):
    grow(each)
