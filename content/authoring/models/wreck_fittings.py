"""What stands and hangs around in the derelict ship, and the pod that leaves it."""

import math
import random

from mathutils import Euler, Matrix, Vector

from framing import DEEP_TEAL_LIGHT, cut_corners
from hard_export import export
from interior import Interior, SCREEN_LIGHT


class Screen:
    """Dark glass that is drawn on with light, in metres from its middle, as who sits before it sees it."""

    def __init__(self, model, size, at, turn):
        self.model, self.at, self.place = model, Vector(at), Euler([math.radians(angle) for angle in turn]).to_matrix()
        model.box((size[0], .02, size[1]), at, "scorched", 0, turn)

    def stroke(self, start, end, width=.012):
        start, end = Vector(start), Vector(end)
        (x, z), way = (start + end) / 2, end - start
        turn = (self.place @ Matrix.Rotation(-math.atan2(way.y, way.x), 3, "Y")).to_euler()
        self.model.box((way.length + width * .6, .006, width), self.at + self.place @ Vector((x, -.012, z)), "glow", 0, [math.degrees(angle) for angle in turn])

    def outline(self, points, width=.012):
        for start, end in zip(points, points[1:] + points[:1]):
            self.stroke(start, end, width)

    def dot(self, at, size=.02):
        self.stroke((at[0] - size * .3, at[1]), (at[0] + size * .3, at[1]), size)


def draw_hull(screen):
    """The ship from the side, its decks, and where it is torn."""
    screen.outline([(-.44, .0), (-.36, .09), (-.1, .13), (.2, .12), (.3, .06), (.44, .02), (.44, -.05), (.24, -.1), (-.3, -.1)])
    for x in (-.26, -.12, .02, .16):
        screen.stroke((x, -.08), (x, .08), .006)
    screen.stroke((-.36, .0), (.3, .0), .006)
    screen.outline([(.03, .02), (.15, .02), (.15, .07), (.03, .07)], .02)
    for x, long in ((-.44, .2), (-.18, .12), (0, .3)):
        screen.stroke((x, -.18), (x + long, -.18), .016)


def draw_course(screen):
    """Orbits around a planet, stars, and the way that the ship no longer takes."""
    for radius, sides in ((.05, 8), (.12, 12), (.2, 16)):
        screen.outline([(math.cos(side * math.tau / sides) * radius * 1.5 - .1, math.sin(side * math.tau / sides) * radius) for side in range(sides)], .008)
    for at in ((-.1, 0), (.05, .07), (-.36, .09), (.3, .17), (.42, -.14), (-.46, -.16)):
        screen.dot(at, .03)
    for start, end in (((-.46, -.16), (-.3, -.15)), ((-.26, -.145), (-.1, -.12)), ((-.06, -.11), (.09, -.05)), ((.13, -.03), (.27, .09))):
        screen.stroke(start, end, .014)


def draw_power(screen):
    """What the reactors still give, deck by deck, beside a list."""
    for number, high in enumerate((.3, .26, .31, .08, .05, .17, .04, .11)):
        x = -.44 + number * .065
        screen.stroke((x, -.18), (x, -.18 + high), .04)
    screen.stroke((-.47, -.21), (.06, -.21), .008)
    for number, long in enumerate((.3, .2, .26, .12, .3, .17, .23)):
        screen.stroke((.14, .18 - number * .06), (.14 + long, .18 - number * .06), .018)


def draw_keys(screen):
    for row in range(4):
        for column in range(5):
            if (row * 5 + column) % 7 != 3:
                screen.stroke((column * .085 - .195, row * .1 - .16), (column * .085 - .145, row * .1 - .16), .05)


def bridge_desk():
    """An arc of screens before a seat."""
    m = Interior("bridge_desk", .014, light=SCREEN_LIGHT)
    pictures = {-1: draw_hull, 0: draw_course, 1: draw_power}
    for side in (-1, 0, 1):
        turn = side * 38
        way = Vector((math.sin(math.radians(-turn)), math.cos(math.radians(turn)), 0))
        at = way * 1.9 - Vector((0, 1.9, 0))
        m.plate([(-.5, 0), (-.42, .8), (-.62, .95), (.2, 1.32), (.36, 1.2), (.3, 0)], 1.34, at, "bulkhead pale", turn=(0, 0, turn), slope=.06, rim=.04)
        for x, wide in ((-.3, .5), (.3, .5)):
            place = at + Vector((x * math.cos(math.radians(turn)), x * math.sin(math.radians(turn)), 0)) + way * -.2 + Vector((0, 0, 1.17))
            draw_keys(Screen(m, (wide, .5), place, (24 - 90, 0, turn)))
        m.box((1.2, .06, .62), at + way * .3 + Vector((0, 0, 1.72)), "bulkhead dark", .02, (-12, 0, turn))
        pictures[side](Screen(m, (1.06, .5), at + way * .262 + Vector((0, 0, 1.72)), (-12, 0, turn)))
    m.drum([(.4, 0), (.34, .1), (.1, .16), (.1, .5)], (0, -1.5, 0), "bulkhead dark", 10)
    m.box((.7, .7, .18), (0, -1.5, .58), "scorched", .05)
    m.box((.7, .2, 1.1), (0, -1.86, 1.2), "scorched", .06, (-10, 0, 0), top=(.7, 1))
    m.mirrored()
    m.box((.14, .6, .1), (.42, -1.5, .86), "bulkhead dark", .02)
    m.mirrored(False)
    return m


def escape_pod():
    """3.4 m wide; its hatch looks forward."""
    m = Interior("escape_pod", .02, light=DEEP_TEAL_LIGHT)
    m.drum([(1.5, 0), (1.75, .12), (1.75, .42), (1.3, .6)], paint="bulkhead dark", sides=12)
    m.drum([(1.1, .5), (1.6, .9), (1.72, 1.5), (1.72, 2.5), (1.45, 3.3), (.9, 3.9), (.4, 4.1), (.01, 4.12)], paint="shell", sides=16)
    m.band(1.745, 2.62, 2.86, paint="signal")
    m.band(1.735, 1.2, 1.3, paint="bulkhead dark")
    m.plate(cut_corners(1.7, 2.3, .4, (0, 1.75)), .5, (0, 1.56, 0), "bulkhead pale", "y", slope=.1, rim=.06)
    m.plate(cut_corners(1.36, 1.96, .32, (0, 1.75)), .1, (0, 1.8, 0), "scorched", "y", bevel=0)
    m.plate(cut_corners(1.22, 1.8, .3, (0, 1.75)), .06, (0, 1.84, 0), "glow", "y", bevel=0)
    m.bar((0, 1.88, .88), (0, 1.88, 2.62), .05, "scorched")
    for turn in (60, 120, 180, 240, 300):
        way = Vector((math.sin(math.radians(turn)), math.cos(math.radians(turn)), 0))
        m.box((.34, .3, 2.2), way * 1.72 + Vector((0, 0, 1.8)), "bulkhead pale", .04, (0, 0, -turn), top=(.6, .4))
        m.drum([(.2, -.2), (.26, .1)], way * 1.5 + Vector((0, 0, .6)), "scorched", 8)
    for side in (-1, 1):
        m.hose([(side * 1.3, .9, .8), (side * 2.0, .6, .5), (side * 2.3, -.4, .1)], .08, steps=4, sides=7)
    return m


def catwalk():
    """4 m of gallery that hangs from a wall, at the height of its origin."""
    m = Interior("wreck_catwalk", .02, 512)
    m.box((4, 2.2, .06), (0, 1.1, 0), "bulkhead dark", 0)
    for x in range(-9, 10):
        m.box((.06, 2.0, .05), (x * .21, 1.1, -.05), "bulkhead", 0)
    m.box((4, .12, .34), (0, 2.24, -.08), "bulkhead", .02)
    m.railing([(-2, 2.2, 0), (0, 2.2, 0), (2, 2.2, 0)], "signal")
    m.bar((0, .1, -1.2), (0, 2.1, -.1), .14, "bulkhead dark")
    m.box((1.9, .16, .08), (0, 1.3, -.12), "bulkhead dark", 0)
    m.box((1.7, .1, .04), (0, 1.3, -.17), "glow", 0)
    return m


def debris():
    """Torn plates and cables, 3 m wide."""
    m, dice = Interior("wreck_debris", .018, 512), random.Random(9)
    for number in range(17):
        far, turn = dice.uniform(0, 1.5), dice.uniform(0, 7)
        wide = dice.uniform(.25, .9) * (1.4 - far * .5)
        m.plate([(-wide, -wide * .5), (wide * .7, -wide * .6), (wide, wide * .3), (-wide * .4, wide * .6)], dice.uniform(.03, .08),
                (math.cos(turn) * far, math.sin(turn) * far, .05 + (1.5 - far) * dice.uniform(0, .3)), dice.choice(("bulkhead", "bulkhead pale", "scorched", "oxide")),
                "z", bevel=0, turn=(dice.uniform(-35, 35), dice.uniform(-35, 35), dice.uniform(0, 360)))
    m.bar((-1.6, .3, .05), (.9, -.5, .75), .2, "bulkhead")
    for _ in range(4):
        a, b = (Vector((dice.uniform(-1.7, 1.7), dice.uniform(-1.5, 1.5), .05)) for _ in range(2))
        m.hose([a, (a + b) / 2 + Vector((.3, .2, .35)), b], .04, steps=4, sides=5)
    return m


def ducts():
    """8 m of pipes along x that hang from a ceiling."""
    m = Interior("wreck_ducts", .025, 512)
    for y, z, radius, paint in ((-.55, -.5, .32, "bulkhead"), (.1, -.34, .16, "oxide"), (.48, -.3, .1, "signal"), (.75, -.3, .08, "rubber")):
        m.tube(radius, 8, (0, y, z), paint, "x", 10, bevel=0)
    for x in (-3, -1, 1, 3):
        m.tube(.36, .14, (x, -.55, -.5), "bulkhead dark", "x", 10, bevel=0)
        m.box((.12, 1.8, .1), (x, .1, -.08), "bulkhead dark", 0)
        m.box((.1, .1, .5), (x, -.98, -.3), "bulkhead dark", 0)
    # At both ends they go up through the ceiling.
    for x in (-4.1, 4.1):
        m.box((.7, 1.96, .94), (x, .02, -.47), "bulkhead", .06)
        m.box((.78, 1.6, .3), (x, .02, -.5), "bulkhead dark", .02)
    return m.open_back((0, 0, 1))


for make in (bridge_desk, escape_pod, catwalk, debris, ducts):
    export(make(), has_levels=True)
