"""The five plants of Boreal. The wind has combed the first two along y."""

import math

import bpy
import numpy as np
from mathutils import Vector

from frost import SNOW, Sculpture
from glb import clear_scene, write_glb
from shapes import smooth_path
from trunks import add_trunk, trunk

UP, DOWNWIND = Vector((0, 0, 1)), Vector((0, 1, 0))


def outward(turn):
    return Vector((math.cos(turn), math.sin(turn), 0))


def bough(s, far, root, way, long, droop):
    """A fan of three twigs, dark below and frosted at their tips; on most lies snow. From afar it is a leaf."""
    side, green = UP.cross(way) * long, np.array((.012, .085, .075)) * s.any(.7, 1.4)
    crest, hollow = root + way * long * .45 - UP * long * .02, root - UP * long * .4 * droop
    tips = [root + way * long * far + side * aside - UP * long * drop * droop for far, aside, drop in ((.62, -.46, .42), (1, 0, .5), (.62, .46, .42))]
    notches = [root + way * long * .6 + side * aside - UP * long * .27 * droop for aside in (-.17, .17)]
    edge = [root, tips[0], notches[0], tips[1], notches[1], tips[2]]
    frost = green * .5 + np.array((.2, .27, .3))
    s.add("Plant", [*edge, crest, hollow], [*((number, (number + 1) % 6, 6) for number in range(6)), (7, 3, 1), (7, 5, 3)],
          [green, frost, green, frost, green, frost, green * 1.4, green * .35])
    is_white = s.any(0, 1) < .75
    far.add("Plant", [root, *tips, crest + UP * long * .06 * is_white, hollow], [(0, 1, 4), (1, 2, 4), (2, 3, 4), (3, 0, 4), (5, 2, 1), (5, 3, 2)],
            [green, frost, frost, frost, SNOW if is_white else green * 1.4, green * .35])
    if is_white:
        top = crest + UP * long * .06
        s.add("Plant", [top.lerp(corner, share) for corner, share in zip(edge, (.75, .66, .6, .7, .6, .66))] + [top],
              [(number, (number + 1) % 6, 6) for number in range(6)], SNOW)


def pine(name, high, tiers, lowest):
    """The boughs begin at that share of its height. The lowest droop less, so as to stay above the eyes of whoever passes."""
    s, far = Sculpture(name), Sculpture(name, 180)

    def middle(share):
        return UP * (high * share - .4) + DOWNWIND * high * .1 * share ** 2.2
    bark = [(.26, .2, .18), (.38, .29, .25), (.15, .11, .1)]
    wood = trunk([middle(share) for share in (0, .05, .08, .13, .25, .4, .6, .8, 1.04)],
                 [high * share for share in (.056, .046, .035, .029, .027, .024, .02, .012, .002)], np.multiply(bark, 1.5), 6, .06, SNOW)
    far.tube("Plant", [middle(share) for share in (0, .5, 1.04)], [high * .034, high * .003], bark)
    # Where boughs have died, stubs are left.
    for share in np.linspace(.17, lowest, 6):
        way, root = outward(share * 61), middle(share)
        s.tube("Plant", [root, root + way * high * .05 - UP * .03, root + way * high * s.any(.06, .1) - UP * s.any(.02, .12)],
               [high * .006, high * .0015], [(.17, .13, .11), (.3, .25, .22)])
    for tier in range(tiers):
        share = lowest + (1 - lowest) * tier / (tiers - 1)
        for turn in np.arange(5) * math.tau / 5 + tier * 2.1:
            way = outward(turn)
            bough(s, far, middle(share), way, high * .33 * (1.16 - share) * (1 + .4 * way.y) * s.any(.85, 1.15), min(1, .35 + tier * .3))
    clear_scene()
    s.stand()
    far.stand("_LOD1")
    add_trunk(bpy.data.objects["Plant"], *wood)
    write_glb(name)


def flame_reed():
    s = Sculpture("flame_reed", 130)
    for _ in range(24):
        way, long = outward(s.any(0, 7)) * s.any(.1, .7), s.any(.5, 1.05)
        path = [way * .16 + (way * t ** 1.6 + DOWNWIND * .35 * t * t + UP * t) * long - UP * .06 for t in (0, .55, 1)]
        s.tube("Plant", path, [.018, .018, .002], [(.05, .008, .014), (.34, .03, .02), (.8, .16 * s.any(.5, 1.4), .03)])
    s.write()


def lantern_pod():
    s = Sculpture("lantern_pod", 80)
    for number, long in enumerate((1.4, 1.1, .85, .6)):
        way = outward(number * 1.9)
        path = smooth_path([way * .05 - UP * .1, (way * .1 + UP * .6) * long, (way * .24 + UP) * long, (way * .42 + UP * .92) * long], 2)
        s.tube("Plant", path, [.03, .012], [(.03, .014, .028), (.09, .02, .03)])
        s.tube("Plant", [path[-1] - UP * .08, path[-1] - UP * .02, path[-1] + UP * .02], [.085, .06, .01], [(.12, .015, .03)], 6)
        s.tube("Pod", [path[-1] - UP * down for down in (.05, .14, .22, .26)], [.06, .08, .055, .015], [(1, 1, 1)], 6)
    for turn in np.arange(7) * .9:
        way = outward(turn)
        s.tube("Plant", [UP * -.08, way * .2 + UP * .13, way * .42 + UP * .3], [.02, .07, .004], [(.03, .008, .02), (.13, .018, .04)])
    s.write()


def rime_fan():
    s = Sculpture("rime_fan", 130)

    def twig(root, turn, long, age):
        end = root + Vector((math.sin(turn), s.any(-.4, .4), math.cos(turn))) * long
        s.tube("Plant", [root, end], [.04 * .68 ** age, .028 * .68 ** age],
               [np.array((.02, .03, .11)) + np.array((.7, .8, .85)) * (step / 4) ** 2.5 for step in (age, age + 1)])
        for side in (-1, 1) if age < 3 else ():
            twig(end, turn + side * s.any(.22, .5), long * s.any(.65, .85), age + 1)
    for turn in (-.55, .03, .55):
        twig(UP * -.08, turn, .5, 0)
    s.write()


def cushion():
    """Moss that blossoms white. In brown or yellow it looks like dung on the snow."""
    s = Sculpture("snow_cushion", 100)
    for at, radius, buds in (((0, 0, 0), .26, 30), ((.34, .14, 0), .15, 10)):
        s.tube("Plant", [Vector(at) + UP * radius * up for up in (-.3, .4, .7)], [radius * 1.1, radius * .85, radius * .3], [(.015, .07, .045)], 6)
        for bud in range(buds):
            up = (bud + .5) / buds
            way = outward(bud * 2.4) * math.sqrt(1 - up * up) + UP * up * .7
            tip = np.array(SNOW if bud % 4 == 1 else (.06, .19, .13)) * s.any(.7, 1.1)
            s.tube("Plant", [Vector(at) + way * (radius + far) for far in (-.02, .035)], [.075, .04], [(.015, .07, .05), tip], 4)
    s.write()


pine("flag_pine1", 7.5, 9, .42)
pine("flag_pine2", 5, 7, .52)
for grow in (flame_reed, lantern_pod, rime_fan, cushion):
    grow()
