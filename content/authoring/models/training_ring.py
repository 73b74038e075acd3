"""The training hall: a round room of twelve sectors around a garden. Each model is one sector as it is seen from the
middle, which is its origin; its bay lies behind an arch."""

import math

from mathutils import Vector

import baking
from frost import Sculpture
from hall_plan import BACK, CROWN, LEDGE, RAIL, RANGE, SPRING, TURN, WALL, WIDE
from hard_export import export
from kit import Model
from nodes import maths
from paints import WARM_LIGHT

# Rooms that are looked after have no streaks, which would look like wood in warm light.
baking.dirt = lambda t, place, blotch, fine: maths(t, "ADD", maths(t, "MULTIPLY", blotch, .1), .92)

SLOPE = math.tan(math.radians(TURN))


def ring(m, outline, paint, share=1.0, bevel=None):
    """A profile that runs around the room; `share` is how much of the sector it covers."""
    m.plate(outline, 2, paint=paint, bevel=bevel, shape=lambda p: Vector((p.x * p.y * SLOPE * share, p.y, p.z)))


def slab(m, near, far, low, high, paint, share=1.0, bevel=None):
    ring(m, [(near, low), (far, low), (far, high), (near, high)], paint, share, bevel)


def hall_floor():
    m = Model("hall_floor", fine=.0221, light=WARM_LIGHT)
    slab(m, RAIL - .6, WALL + 1.3, -.25, -.035, "rubber", bevel=0)
    slab(m, 10.7, 12.9, -.1, 0, "deck", .988)
    # The way: one calm band that runs around the room.
    for number in range(3):
        m.plate([(13.14, -.1), (17.86, -.1), (17.86, 0), (13.14, 0)], 2, paint="shell dim", bevel=.03,
                shape=lambda p: Vector((((number - 1) * 2 + p.x * .988) / 3 * p.y * SLOPE, p.y, p.z)))
    slab(m, 18.1, 19.8, -.1, 0, "deck", .99)
    slab(m, 19.86, 22.4, -.1, 0, "deck", .99)
    for x in (-3.3, 0, 3.3):
        m.line("top", [(x, 18.2), (x, 21.4)])
    m.line("top", [(0, 10.8), (0, 12.8)])
    for x in (-2.2, 2.2):
        m.frame("top", (x * 1.05, 20.9), (3.2, 1.5), cut=.25)
    m.bolts("top", [(side * (y * SLOPE - .2), y) for side in (-1, 1) for y in (10.9, 12.7, 13.4, 15.1, 15.9, 17.6, 18.3, 21.2)], .035, "steel")
    return m


def hall_arch():
    """What all sectors have: a pier on their left that goes up into the roof, the arch, and the roof itself."""
    m = Model("hall_arch", fine=.03, light=WARM_LIGHT)
    far = 1 / math.cos(math.radians(TURN))

    def pier(outline, width, paint, **more):
        m.plate([(out * far, z) for out, z in outline], width, paint=paint, turn=(0, 0, TURN), **more)
    pier([(20.7, 0), (20.9, .9), (21.05, 7.8), (20.0, 9.7), (10.9, 13.9), (10.1, 14.9), (10.1, 15.7), (23, 15.7), (23, 0)], 1.15, "shell", slope=.16, rim=.14)
    pier([(20.45, 0), (20.62, 1.15), (21.6, 1.15), (21.6, 0)], 1.45, "graphite", slope=.1, rim=.08)
    pier([(20.8, 1.7), (20.97, 7.3), (21.3, 7.3), (21.3, 1.7)], .16, "graphite", bevel=0)
    pier([(20.9, 7.75), (19.9, 9.55), (18.6, 10.2), (18.8, 10.6), (20.4, 9.9), (21.5, 7.9)], 1.32, "graphite", slope=.06, rim=.05)

    def cut(p):
        return Vector((min(p.x, (p.y + WALL + .55) * SLOPE), p.y, p.z))
    m.mirrored()
    m.plate([(WIDE, 0), (WIDE, SPRING), (WIDE - 1.7, CROWN), (0, CROWN), (0, 9.3), (7, 9.3), (7, 0)], 1.1, (0, WALL + .55, 0), "shell", "y", bevel=.07, shape=cut)
    m.mirrored(False)
    ring(m, [(21.5, 8.55), (21.3, 8.7), (21.3, 9.5), (22, 9.6), (22, 8.5)], "graphite", .97)
    ring(m, [(21.28, 8.95), (21.28, 9.05), (21.6, 9.05), (21.6, 8.95)], "cool glow", .9, 0)
    ring(m, [(21.9, 9.4), (10.5, 14.6), (10.5, 15.1), (21.9, 9.9)], "grey", 1, 0)
    for near, out in ((11.3, 13.9), (14.3, 17.2), (17.6, 20.5)):
        low, high = (14.6 - (r - 10.5) * 5.2 / 11.4 for r in (out, near))
        ring(m, [(out, low - .16), (near, high - .16), (near, high + .1), (out, low + .1)], "shell dim", .84, .05)
    ring(m, [(10.7, 14.1), (9.7, 14.1), (9.3, 14.7), (9.3, 15.9), (10.7, 15.9)], "shell", 1)
    ring(m, [(9.62, 14.08), (9.62, 14.2), (10.3, 14.2), (10.3, 14.05)], "cool glow", .94, 0)
    m.plate([(9.6, 15.2), (.4, 16.6), (.4, 16.9), (9.6, 15.6)], .2, paint="graphite", turn=(0, 0, TURN))
    ring(m, [(5.1, 15.85), (4.9, 15.88), (4.9, 16.1), (5.1, 16.08)], "graphite", 1, 0)
    pier([(20.74, 1.42), (20.76, 1.6), (21.3, 1.6), (21.3, 1.42)], .9, "accent", bevel=.01)
    for x in (-4.35, 4.35):
        m.box((1.5, .12, .62), (x, WALL - .01, 8.0), "shell dim", .03)
    for x in (-1.9, 1.9):
        m.box((2.9, .1, .5), (x, WALL - .01, 8.06), "shell", .03)
    return m


def room(m, end):
    """Behind an arch, without its far wall."""
    deep, middle = end - WALL - 1, (end + WALL + 1) / 2
    m.mirrored()
    m.plate([(WIDE, -.1), (WIDE, SPRING), (WIDE - 1.7, CROWN), (0, CROWN), (0, CROWN + .3), (WIDE - 1.5, CROWN + .3), (WIDE + .4, SPRING + .2), (WIDE + .4, -.1)],
            deep, (0, middle, 0), "grey", "y", bevel=0)
    for y in (WALL + 2.7, WALL + 5.1, WALL + 7.5):
        m.box((.18, 2.1, 2.1), (WIDE - .02, y, 1.5), "shell dim", .05)
        m.box((.18, 2.1, 2.2), (WIDE - .02, y, 3.85), "shell", .05)
    for y in (WALL + 3.9, WALL + 6.3):
        m.box((.3, .24, SPRING), (WIDE - .05, y, SPRING / 2), "shell", .04)
        m.box((.3, .24, 2.5), (WIDE - .88, y, (SPRING + CROWN) / 2 - .03), "shell", .04, (0, -45, 0))
        m.box((WIDE - 1.6, .24, .3), ((WIDE - 1.6) / 2, y, CROWN - .04), "shell", .04)
    m.box((.3, deep, .28), (WIDE - .1, middle, .14), "graphite", .04)
    m.mirrored(False)
    m.box((WIDE * 2 + .4, deep, .2), (0, middle, -.1), "deck", 0)
    for x in (-3.2, 0, 3.2):
        for y in (WALL + 2.6, WALL + 5.4, WALL + 8):
            m.box((3.1, 2.7, .06), (x, y, .005), "deck" if x else "grey", .02)


def hall_bay():
    """Its back wall has a round frame for the light that tells where to go."""
    m = Model("hall_bay", fine=.0241, light=WARM_LIGHT)
    room(m, BACK)
    m.box((WIDE * 2, .4, CROWN + .2), (0, BACK, CROWN / 2), "graphite", 0)
    for x in (-3.75, 3.75):
        m.box((1.3, .2, SPRING - .2), (x, BACK - .2, SPRING / 2), "shell dim", .05)
        m.vent((.8, .1, .9), (x, BACK - .32, 1.0), (0, 0, 180), 5)
    m.lathe([(2.62, 0), (2.62, -.42), (2.8, -.5), (3.1, -.36), (3.16, 0)], (0, BACK - .15, 3.5), "shell", "y", 48)
    m.lathe([(2.6, 0), (2.6, -.1)], (0, BACK - .18, 3.5), "grey", "y", 48)
    m.box((6, .24, .5), (0, BACK - .25, .35), "graphite", .05)
    m.hazard("back", (0, .35), (5.6, .16), ("graphite", "caution"), 24)
    return m


def hall_passage():
    """It leads to the range."""
    m = Model("hall_passage", fine=.0241, light=WARM_LIGHT)
    room(m, RANGE)
    return m


def hall_way():
    """The lines on the floor. No arrows: those are for the trail that leads a learner."""
    m = Model("hall_way")
    for near in (12.98, 17.94):
        slab(m, near, near + .08, -.1, -.012, "glow", 1, 0)
    return m


def hall_frame():
    """The lights around an arch, and on the pier to its left."""
    m = Model("hall_frame")
    far = 1 / math.cos(math.radians(TURN))
    m.plate([(out * far, z) for out, z in [(20.77, 1.9), (20.93, 7.1), (21.2, 7.1), (21.2, 1.9)]], .08, paint="glow", turn=(0, 0, TURN), bevel=0)
    m.mirrored()
    m.plate([(WIDE + .1, .1), (WIDE + .1, SPRING + .04), (WIDE - 1.66, CROWN + .1), (0, CROWN + .1), (0, CROWN + .22), (WIDE - 1.6, CROWN + .22), (WIDE + .22, SPRING + .1), (WIDE + .22, .1)],
            .05, (0, WALL - .01, 0), "glow", "y", bevel=0)
    return m


def hall_strips():
    """The lights along the walls of a bay."""
    m = Model("hall_strips")
    m.mirrored()
    for y in (WALL + 2.7, WALL + 5.1, WALL + 7.5):
        m.box((.1, 1.7, .05), (WIDE - .09, y, 2.66), "glow", 0)
    return m


def export_light(m):
    """Bare surfaces, which wear the lamp that the scene gives them."""
    s = Sculpture(m.name)
    s.add("Light", m.solid.points, m.solid.faces, (1, 1, 1))
    s.write()


def hall_kerb():
    """The garden's edge, on which one may sit."""
    m = Model("hall_kerb", fine=.0201, texture=512, light=WARM_LIGHT)
    ring(m, [(10.6, 0), (10.5, .34), (10.62, .42), (10.62, .52), (9.6, .58), (9.3, .4), (9.2, -.3), (10.6, -.3)], "shell", .985)
    ring(m, [(10.56, .12), (10.55, .2), (10.4, .2), (10.4, .12)], "glow", .9, 0)
    for x in (-1.3, 0, 1.3):
        m.box((1.1, .7, .05), (x, 10.1, .565), "rubber", .02)
    return m


def hall_plinth():
    """On it stands what a lesson is about."""
    m = Model("hall_plinth", fine=.016, texture=512, light=WARM_LIGHT)
    m.lathe([(2.45, -.05), (2.45, .12), (2.38, .17), (2.0, .17)], paint="graphite", axis="z", sides=32)
    m.lathe([(2.24, .15), (2.24, .22), (2.0, .22)], paint="glow", axis="z", sides=32)
    m.lathe([(2.2, .2), (2.2, .38), (2.1, .45), (.1, .45)], paint="shell", axis="z", sides=32)
    m.lathe([(1.7, .43), (1.7, .462), (.1, .462)], paint="deck", axis="z", sides=32)
    for angle in range(0, 360, 45):
        m.box((.5, .16, .1), (math.sin(math.radians(angle)) * 1.93, math.cos(math.radians(angle)) * 1.93, .43), "shell dim", .02, (0, 0, -angle))
    return m


def hall_ledge():
    """It fills the back half of a bay. Only a jump leads onto it, so it has no railing in front."""
    m = Model("hall_ledge", fine=.016, texture=512, light=WARM_LIGHT)
    near, middle, wide = BACK - 5.4, BACK - 2.8, WIDE * 2 - .1
    m.box((wide, 5.2, .2), (0, middle, LEDGE - .12), "deck", .02)
    m.box((wide, .16, .46), (0, near - .06, LEDGE - .22), "accent", .03)
    m.box((wide, .3, .07), (0, near, LEDGE - .01), "shell", .02)
    m.box((wide - .6, .06, .05), (0, near - .13, LEDGE - .06), "glow", 0)
    for x in (-2.9, 0, 2.9):
        m.box((2.7, 4.2, .03), (x, middle + .35, LEDGE - .01), "grey", .015)
    low = LEDGE - .95
    for y in (near + .1, near + 2.6):
        m.strut((-wide / 2, y, low), (wide / 2, y, low), .06, "graphite")
        for number in range(8):
            x = -wide / 2 + wide * number / 8
            for start, end in ((LEDGE - .3, low), (low, LEDGE - .3)):
                m.strut((x, y, start), (x + wide / 16, y, end), .035, "graphite", 6)
                x += wide / 16
    posts = [(side * (WIDE - .16), near + far) for side in (-1, 1) for far in (.5, 2.6, 4.7)]
    for x, y in posts:
        m.strut((x, y, LEDGE), (x, y, LEDGE + 1), .03, "caution", 6)
    for height in (.55, 1):
        for side in (-1, 1):
            m.strut((side * (WIDE - .16), near + .5, LEDGE + height), (side * (WIDE - .16), near + 4.7, LEDGE + height), .03, "caution", 6)
        m.strut((-WIDE + .16, near + 4.7, LEDGE + height), (WIDE - .16, near + 4.7, LEDGE + height), .03, "caution", 6)
    m.hazard("top", (0, near + .34), (wide - 1, .2), ("graphite", "caution"), 26)
    return m


def hall_hoop():
    """One flies through it."""
    m = Model("hall_hoop", fine=.012, texture=256)
    for radius, thick, paint in ((1.45, .065, "shell"), (1.375, .028, "glow")):
        ends = [(math.cos(turn * math.tau / 32) * radius, 0, math.sin(turn * math.tau / 32) * radius) for turn in range(33)]
        for start, end in zip(ends, ends[1:]):
            m.strut(start, end, thick, paint, 6)
    for angle in range(0, 360, 90):
        m.box((.34, .22, .2), (math.cos(math.radians(angle)) * 1.47, 0, math.sin(math.radians(angle)) * 1.47), "graphite", .02, (0, 90 - angle, 0))
    return m


for make in (hall_floor, hall_arch, hall_bay, hall_passage, hall_kerb, hall_plinth, hall_ledge, hall_hoop):
    export(make(), has_levels=make in (hall_bay, hall_plinth))
for make in (hall_way, hall_frame, hall_strips):
    export_light(make())
