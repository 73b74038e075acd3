"""What the garden of the derelict ship grew: crops for the beds of its planters, and what some of them became."""

import math

import numpy as np
from mathutils import Vector

from frost import Sculpture
from shapes import smooth_path

UP = Vector((0, 0, 1))
GREENS = [np.array(green) for green in ((.05, .34, .07), (.14, .42, .04), (.02, .24, .17))]


def outward(turn):
    return Vector((math.cos(turn), math.sin(turn), 0))


def leaf(s, root, way, long, wide, green, droop=.16):
    side = UP.cross(way).normalized() * wide
    middle, tip = root + way * long * .5 + UP * long * .42, root + way * long + UP * long * droop
    points = [root, middle - side, middle + UP * -wide * .25, middle + side, tip]
    s.add("Plant", points, [(0, 2, 1), (0, 3, 2), (1, 2, 4), (2, 3, 4), (0, 1, 2), (0, 2, 3), (1, 4, 2), (2, 4, 3)],
          [green * .2, green, green * .6, green * 1.25, green * 1.9])


def crop():
    """3.6 m long, 1 m wide."""
    s = Sculpture("wreck_crop", 100)
    for plant in range(30):
        at = Vector((-1.7 + 3.4 * plant / 29, s.any(-.38, .38), -.02))
        green = GREENS[int(plant / 29 * 5) % 3] * s.any(.6, 1.3)
        for number in range(5):
            leaf(s, at, outward(number * 2.4 + plant), s.any(.26, .5), s.any(.06, .12), green)
        if plant % 5 == 2:
            top = at + UP * s.any(.4, .6) + outward(plant) * .1
            s.tube("Plant", [at, at.lerp(top, .6), top], [.02, .008], [green * .4, green], 3)
            s.tube("Bud", [top - UP * .05, top, top + UP * .07], [.03, .055, .01], [(.9, 1, .3)], 5)
    s.write()


def bloom():
    """3.4 m high, on leaves that cover 4 m of floor."""
    s = Sculpture("wreck_bloom", 100)
    for number in range(16):
        green = GREENS[2] * s.any(.5, 1.2) if number % 3 else np.array((.24, .03, .22))
        leaf(s, outward(number) * .16 - UP * .05, outward(number * 2.4), s.any(1.1, 2.1), s.any(.22, .42), green, s.any(-.04, .5))
    for turn, high in ((.3, 3.1), (2.4, 2.3), (4.5, 1.7)):
        way = outward(turn)
        path = smooth_path([-UP * .1, way * .25 + UP * high * .5, way * .5 + UP * high, way * .95 + UP * high * .96], 3)
        s.tube("Plant", path, [.09, .05, .03], [(.02, .09, .05), (.06, .24, .06)], 6)
        for petal in range(6):
            leaf(s, path[-1] + UP * .06, (outward(petal * 1.05) - UP * .7).normalized(), .55, .15, np.array((.5, .04, .3)), -.35)
        s.tube("Bud", [path[-1] - UP * down for down in (-.02, .14, .3, .44)], [.08, .17, .13, .01], [(.8, 1, .2)], 8)
    for number in range(9):
        green = GREENS[number % 3] * s.any(.5, 1)
        end = outward(number * .7 + .2) * s.any(1.6, 2.9)
        s.tube("Plant", smooth_path([Vector((0, 0, 0)), end * .4 + UP * .2, end], 2), [.05, .012], [green * .5, green], 4)
        leaf(s, end, outward(number * 2.), .5, .14, green)
    s.write()


crop()
bloom()
