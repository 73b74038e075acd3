"""The observation deck of the ready room: a dome of twelve sectors. Each model is one sector as it is seen
from the middle of the room, which is its origin."""

import math

from mathutils import Vector

from framing import arc
from hard_export import export
from kit import Model
from paints import WARM_LIGHT
from stencils import Stencils

HALF_SECTOR = math.radians(15)
# The line of the dome, from the sill up: how far from the middle, and how high.
SILL, EAVES, CROWN = (8.5, .75), (8.8, 3.7), (5.4, 6.6)


def ring(m, outline, paint, share=1.0, bevel=None):
    """A profile that runs around the room; `share` is how much of the sector it covers."""
    m.plate(outline, 2, paint=paint, bevel=bevel,
            shape=lambda p: Vector((p.x * p.y * math.tan(HALF_SECTOR) * share, p.y, p.z)))


def slab(m, near, far, low, high, paint, share=1.0, bevel=None):
    ring(m, [(near, low), (far, low), (far, high), (near, high)], paint, share, bevel)


def deck_floor():
    m = Model("deck_floor", fine=.014)
    slab(m, .01, 9, -.2, -.03, "rubber", bevel=0)
    slab(m, .01, 1.5, -.05, 0, "deck", bevel=0)
    slab(m, 1.53, 1.57, -.05, -.004, "glow", bevel=0)
    for near, far, paint in ((1.6, 3.4, "deck"), (3.43, 5.2, "deck"), (5.42, 5.9, "shell dim"), (5.93, 7.7, "grey")):
        slab(m, near, far, -.05, 0, paint, 1 - .06 / near)
    slab(m, 5.28, 5.34, -.05, -.004, "glow", .8, 0)
    for i in range(21):
        m.box((.07, .5, .03), (-2 + i * .2, 8.0, -.02), "steel", 0)
    stencils = Stencils(m)
    stencils.line("top", [(0, 3.5), (0, 5.1)], .01, "hole")
    stencils.frame("top", (0, 6.8), (2.5, 1.3), .01, cut=.2)
    m.bolts("top", [(side * (y * .268 - .14), y) for side in (-1, 1) for y in (1.8, 3.25, 3.6, 5.05, 6.1, 7.55)], .022,
            "steel")
    for i in range(3):
        stencils.patch("top", (-.3 + i * .3, 5.66), (.14, .2), "graphite", .05)
    return stencils


def deck_frame():
    """What all sectors have: a rib on their left, sill, eaves and ceiling."""
    m = Model("deck_frame", fine=.02, light=WARM_LIGHT)

    def rib(outline, width, paint, **more):
        m.plate([(far / math.cos(HALF_SECTOR), z) for far, z in outline], width, paint=paint, turn=(0, 0, 15), **more)
    rib([(7.75, 0), (7.85, .5), (8.3, 1.3), (8.45, 3.5), (5.2, 6.25), (3.0, 6.45), (3.0, 6.9), (5.6, 6.9), (9.1, 3.9),
         (8.9, 0)],
        .34, "shell", slope=.07, rim=.05)
    rib([(7.66, 0), (7.78, .5), (8.0, .9), (8.9, .9), (8.9, 0)], .42, "graphite")
    rib([(8.29, 1.5), (8.41, 3.2), (8.5, 3.2), (8.4, 1.5)], .07, "glow", bevel=0)
    rib([(8.3, 3.3), (8.3, 3.55), (7.85, 3.93), (8.3, 4.3), (9.0, 3.8), (9.0, 3.3)], .42, "graphite")
    rib([(7.7, 4.11), (7.2, 4.53), (7.4, 4.8), (7.9, 4.4)], .36, "accent", bevel=.01)
    ring(m, [(8.35, 0), (8.2, .55), (8.25, .72), SILL, (8.9, .75), (8.9, 0)], "shell dim")
    ring(m, [(8.3, .1), (8.29, .14), (8.4, .14), (8.4, .1)], "glow", .8, 0)
    ring(m, [(8.62, 3.58), (8.55, 3.76), (8.8, 3.9), (8.9, 3.58)], "graphite")
    ring(m, [(5.5, 6.3), (5.1, 6.3), (4.9, 6.55), (4.9, 6.9), (5.7, 6.7)], "graphite")
    slab(m, 5.24, 5.36, 6.28, 6.35, "cool glow", .8, 0)
    slab(m, 3.1, 4.85, 6.55, 6.8, "shell", .9)
    slab(m, .01, 5.0, 6.75, 6.95, "graphite", bevel=0)
    ring(m, [(3.1, 6.8), (3.1, 6.3), (2.8, 6.15), (2.3, 6.15), (2.1, 6.8)], "grey")
    slab(m, 2.42, 2.68, 6.13, 6.2, "glow", .86, 0)
    slab(m, .5, 1.95, 6.6, 6.8, "shell dim", .85)
    m.frame("bottom", (0, 4.0), (1.2, 1.2), cut=.15)
    m.line("back", [(-1.9, .36), (1.9, .36)])
    return m


def deck_window():
    """A hand rail and a desk with screens before the view."""
    m = Model("deck_window", fine=.014, texture=512)
    m.strut((-2.15, 8.0, 1.05), (2.15, 8.0, 1.05), .028, "steel", 8)
    m.mirrored()
    m.strut((1.4, 8.0, 1.05), (1.4, 8.3, .7), .02, "graphite", 6)
    m.mirrored(False)
    m.plate([(7.72, .86), (7.7, .93), (8.2, 1.2), (8.35, 1.1), (8.35, .6), (8.2, .6)], 1.3, paint="graphite", slope=.05,
            rim=.02)
    tilt = math.radians(28.4)

    def lit(x, up, wide, high, paint="glow", lift=.008):
        m.box((wide, high, .004), (x, 7.95 + up * math.cos(tilt), 1.065 + up * math.sin(tilt) + lift), paint, 0,
              (28.4, 0, 0))
    lit(0, 0, 1.1, .44, "glass", .003)
    for i, high in enumerate((.08, .16, .12, .26, .2, .3, .14)):
        lit(-.48 + i * .06, -.16 + high / 2, .03, high)
    for i, wide in enumerate((.44, .3, .38, .2)):
        lit(.05 + wide / 2, .14 - i * .09, wide, .014)
    return m


def closed_sector(m):
    ring(m, [SILL, EAVES, CROWN, (5.6, 6.8), (9.0, 3.8), (8.9, .75)], "graphite", bevel=0)
    ring(m, [(8.4, 3.9), (7.1, 5.0), (7.2, 5.15), (8.5, 4.05)], "shell", .86)
    ring(m, [(7.0, 5.09), (5.65, 6.24), (5.75, 6.39), (7.1, 5.24)], "shell dim", .86)
    m.lamp((2.2, .08, .07), (0, 7.04, 5.03), (50, 0, 0))
    m.mirrored()
    m.vent((1.0, .1, .6), (.85, 7.85, 4.34), (-50, 0, 180), 5)
    m.strut((.5, 6.9, 5.1), (.5, 5.6, 6.2), .05, "graphite", 6)
    m.mirrored(False)
    m.frame("back", (0, 4.42), (3.1, .86), cut=.14)
    m.bolts("back", [(x, z) for x in (-1.2, 1.2) for z in (5.25, 5.65, 6.05)], .03)


def deck_lockers():
    m = Model("deck_lockers", fine=.016)
    closed_sector(m)
    stencils = Stencils(m)
    for i in range(4):
        x = -1.35 + i * .9
        m.box((.86, .5, 1.9), (x, 8.35, 1.6), "shell", .035)
        m.box((.86, .04, .12), (x, 8.09, 2.2), "accent", .008)
        m.lamp((.03, .04, .2), (x + .29, 8.07, 1.5))
        m.vent((.5, .05, .2), (x, 8.07, .95), (0, 0, 180), 4)
        # A door with its hinges, in a gap; what stands on it is read from near.
        m.plate([(x - .37, .78), (x - .37, 1.97), (x - .3, 2.04), (x + .3, 2.04), (x + .37, 1.97), (x + .37, .78), (x + .3, .71), (x - .3, .71)],
                .03, (0, 8.095, 0), "shell", "y", bevel=.008)
        for height in (1, 1.8):
            m.tube(.016, .12, (x - .38, 8.08, height), "graphite", "z", 6, 0)
        stencils.number("back", (x - .12, 1.85), .2, f"0{i + 1}")
        stencils.patch("back", (x - .12, 1.69), (.36, .014), "caution")
        for row, wide in enumerate((.3, .22, .26)):
            stencils.patch("back", (x - .3 + wide / 2, 1.645 - row * .028), (wide, .009))
        m.box((.84, .56, .12), (x, 7.75, .46), "rubber", .04)
    m.box((3.7, .75, .12), (0, 7.85, .36), "shell dim", .03)
    m.box((3.3, .5, .3), (0, 7.95, .15), "graphite")
    m.plate([(8.6, 2.6), (8.0, 2.62), (7.9, 2.8), (8.6, 3.0)], 3.8, paint="grey", slope=.08, rim=.03)
    m.box((3.3, .06, .03), (0, 8.04, 2.61), "glow", 0)
    for z in (3.15, 3.35):
        m.strut((-2.3, 8.6, z), (2.3, 8.6, z), .06, "shell dim", 8)
    return stencils


def deck_door():
    m = Model("deck_door", fine=.016)
    closed_sector(m)
    m.mirrored()
    m.plate([(1.2, 0), (1.2, 2.3), (.85, 2.7), (0, 2.7), (0, 3.25), (1.3, 3.25), (1.9, 2.6), (1.9, 0)], .9, (0, 8.3, 0),
            "shell", "y", bevel=.05)
    m.box((1.22, .12, 2.7), (.62, 8.08, 1.35), "grey", .03)
    m.box((.3, .04, 1.0), (.35, 8.01, 1.75), "glass", .01)
    m.box((1.1, .04, .16), (.62, 8.01, 1.0), "accent", .008)
    m.lamp((.05, .05, 1.7), (1.36, 7.85, 1.3))
    m.mirrored(False)
    m.lamp((1.2, .06, .1), (0, 7.85, 2.98))
    m.bolts("back", [(x, z) for x in (-1.7, 1.7) for z in (.3, 1.3, 2.3)], .03)
    stencils = Stencils(m)
    for x in (-.62, .62):
        stencils.hazard("back", (x, .25), (1.12, .2), ("graphite", "caution"), 7)
    return stencils


def map_table():
    """A round table that shows a planet."""
    m = Model("map_table", fine=.012, texture=512)
    m.lathe([(.85, 0), (.85, .08), (.55, .2), (.5, .6), (.95, .78)], paint="graphite", axis="z", sides=12)
    m.lathe([(.9, .72), (1.21, .79), (1.25, .82), (1.25, .88), (1.22, .915), (1.1, .965), (.98, .965), (.95, .9)], paint="shell dim", axis="z", sides=48)
    # A dark rail to lean on: a closed band, which a lathe would fill.
    arc(m, [(1.02, .95), (1.03, .978), (1.1, .978), (1.145, .958), (1.13, .93)], 0, 360, 48, (0, 0, 0), "graphite", turn=(90, 0, 0))
    for radius, z, paint in ((.95, .915, "glass"), (.8, .918, "glow"), (.78, .921, "glass"), (.3, .924, "glow"),
                             (.24, .94, "graphite")):
        m.lathe([(radius, .88), (radius, z)], paint=paint, axis="z", sides=36)
    for angle in range(0, 360, 60):
        m.plate([(.5, .1), (.45, .7), (.95, .76), (.66, .5), (.8, .08)], .16, paint="shell dim", turn=(0, 0, angle))
        arc(m, [(1.24, .83), (1.257, .83), (1.257, .87), (1.24, .87)], angle - 10, angle + 10, 6, (0, 0, 0), "accent", turn=(90, 0, 0))
    return m


for make in (deck_frame, deck_window, map_table):
    export(make())
for make in (deck_floor, deck_lockers, deck_door):
    make().export()
