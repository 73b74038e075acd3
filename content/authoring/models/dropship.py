"""The ship that brings troops down and fetches them. It rests as it stands: fans up, gear down, ramp shut.

About x, an engine tilts 90 degrees to fly, the ramp opens by -114, the front leg folds by -90 and the others by 90.
"dropship_hold" furnishes it for passengers. They see out through windows that are dark from outside.
"""

import math

import bmesh

from framing import arc, girder
from glb import write_glb
from machinery import SIDES, Machine, glazed, gun_pod, hull, hull_mesh, missile_pod, moved, surface
from pod import STATIONS, pod
from puppet import Puppet
from shapes import bevel_sharp
from stencils import Stencils

FLOOR, STERN, BULKHEAD = 1.0, -4.6, 2.2
OUTSIDE = [(1.2, .72), (1.78, 1.3), (1.8, 2.3), (1.72, 2.95), (1.1, 3.72)]
INSIDE = [(1.2, FLOOR), (1.58, 1.4), (1.6, 2.3), (1.54, 2.95), (1.05, 3.42)]
NECK = [(.7, .9), (1.08, 1.6), (1.08, 2.4), (1.0, 2.9), (.66, 3.68)]
WINDOWS = (-3.0, 1.5)
COCKPIT, ENGINE = (0, 4.0, 1.5), (4.5, -.5, 3.35)
SEAT_ROWS = (.75, -.75, -2.25)


def is_window(face):
    corners = [corner.co for corner in face.verts]
    return abs(face.normal.x) > .9 and all(2.29 < p.z < 2.96 and WINDOWS[0] - .01 < p.y < WINDOWS[1] + .01
                                           for p in corners)


def fuselage(m):
    """A cup that opens to the stern."""
    stations = [(3.1, NECK), *((y, OUTSIDE) for y in (1.9, WINDOWS[1], WINDOWS[0], STERN)),
                *((y, INSIDE) for y in (STERN, *WINDOWS, BULKHEAD))]
    bm = hull_mesh(stations)
    inner = [face for face in bm.faces if is_window(face) and abs(face.calc_center_median().x) < 1.65]
    for face in bm.faces:
        face.material_index = 1 if is_window(face) else 2 if face.calc_center_median().z < 1.3 else 0
    bmesh.ops.delete(bm, geom=inner, context="FACES_ONLY")
    bevel_sharp(bm, .04, above=.5)
    m.put(bm, lambda face: ("shell", "canopy", "grey")[face.material_index])
    m.mirrored()
    for y in (WINDOWS[0], -1.5, 0, WINDOWS[1]):
        m.plate([(1.56, 2.26), (1.83, 2.26), (1.75, 2.99), (1.5, 2.99)], .3, (0, y, 0), axis="y", bevel=0)
    for x, z in ((1.7, 2.28), (1.63, 2.97)):
        m.box((.26, 4.5, .07), (x, -.75, z), "graphite", 0)
    for y in (STERN + .5, 1.78):
        m.plate([(1.76, 1.3), (1.82, 1.3), (1.84, 2.3), (1.76, 2.97), (1.12, 3.76), (0, 3.76), (0, 3.7), (1.08, 3.7),
                 (1.7, 2.95),
                 (1.76, 2.3)], .42, (0, y, 0), "accent", "y", 0)
    m.box((.07, .05, 1.2), (1.69, STERN - .01, 2.0), "glow", 0)
    m.mirrored(False)


def cradle(half, bottom):
    """The section of the chin, which closes around the pod's lower half."""
    (keel, low), (chine, high) = ((x, z + COCKPIT[2]) for x, z in half[:2])
    return [(keel * .85, bottom), (chine + .16, bottom + .5), (chine + .07, high), (chine - .01, high), (keel, low)]


def nose(m):
    pod(m, COCKPIT, "Hull")
    hull(m, [(COCKPIT[1] + y, cradle(half, bottom)) for (y, half),
             bottom in zip(STATIONS, (.74, .76, .85, 1.15, 1.32))], "grey")
    hull(m, [(5.85, [(.24, 1.32), (.6, 1.8), (.52, 2.3), (.34, 2.48)]),
             (6.6, [(.16, 1.62), (.34, 1.8), (.3, 2.04), (.2, 2.1)]),
             (6.95, [(.08, 1.76), (.16, 1.8), (.15, 1.88), (.1, 1.9)])])
    m.box((.34, .7, .04), (0, 6.24, 2.3), "accent", .012, (-27, 0, 0))
    m.mirrored()
    m.plate([(2.25, 1.15), (2.25, 2.25), (3.4, 2.2), (4.9, 1.85), (5.1, 1.55), (4.2, 1.15)], .56, (1.3, 0, 0),
            slope=.16, rim=.1)
    m.box((.2, .9, .04), (1.3, 4.1, 2.04), "accent", .01, (-13, 0, 0))
    m.lamp((.2, .08, .1), (1.3, 5.0, 1.7), (33, 0, 0))
    m.mirrored(False)


def back(m):
    hull(m, [(2.9, [(.4, 3.6), (.42, 3.7), (.3, 3.74)]), (1.2, [(.7, 3.6), (.72, 3.95), (.45, 4.25)]),
             (-3.2, [(.7, 3.6), (.72, 3.95), (.45, 4.25)]), (STERN, [(.95, 3.5), (1.05, 3.8), (.6, 4.15)]),
             (-6.9, [(.5, 3.85), (.7, 3.98), (.45, 4.12)])], "grey")
    m.box((.6, 2.2, .06), (0, -.1, 4.26), "accent")
    m.vent((.6, .1, 1.4), (0, -2.3, 4.26), (90, 0, 0), 6)
    m.box((1.3, .08, .05), (0, STERN - .3, 3.52), "glow", 0)

    def splayed(point):
        point.x += max(0, point.z - 3.8) * .6
        return point
    m.mirrored()
    m.plate([(-6.6, 3.85), (-7.4, 5.7), (-6.65, 5.8), (-4.5, 3.85)], .2, (.6, 0, 0), slope=.06, rim=.08, shape=splayed)
    m.plate([(-7.12, 5.0), (-7.44, 5.74), (-6.63, 5.85), (-5.78, 5.06)], .22, (.6, 0, 0), "accent", bevel=.02,
            shape=splayed)
    m.plate([(1.42, -2.7), (1.42, 1.6), (3.0, .35), (3.0, -1.6)], .44, (0, 0, 3.38), axis="z", slope=.15, rim=.12)
    m.plate([(1.8, -1.9), (1.8, .7), (2.75, .0), (2.75, -1.3)], .04, (0, 0, 3.6), "accent", "z", .012)
    m.plate([(-3.9, .85), (-4.4, 1.6), (-3.6, 2.15), (.9, 2.15), (1.9, 1.55), (1.3, .85)], .84, (2.04, 0, 0), slope=.2,
            rim=.14)
    m.box((.05, 2.4, .24), (2.46, -.6, 1.62), "accent", .015)
    m.mirrored(False)


def engine(m, side, flip):
    m.part("Engine" + side, ENGINE, "Hull", flip)
    m.joint(.3, .9, moved(ENGINE, -1.5))
    upright = (90, 0, 0)
    arc(m, [(1.0, -.9), (1.12, -.92), (1.26, -.42), (1.02, -.42)], 0, 360, 20, ENGINE, "graphite", turn=upright)
    arc(m, [(1.02, -.42), (1.31, -.42), (1.36, .1), (1.05, .1)], 0, 360, 20, ENGINE, "shell", turn=upright)
    arc(m, [(1.05, .1), (1.38, .1), (1.38, .42), (1.05, .42)], 0, 360, 20, ENGINE, "accent", turn=upright)
    arc(m, [(1.05, .42), (1.36, .42), (1.3, .75), (1.2, .84), (1.1, .76)], 0, 360, 20, ENGINE, "shell", turn=upright)
    m.lathe([(.42, .2), (.55, -.3), (.56, -1.1), (.42, -1.5), (.36, -1.5), (.34, -1.3)], ENGINE, "graphite", "z", 14)
    m.lathe([(.36, -1.36), (.05, -1.5)], ENGINE, "glow", "z", 12)
    arc(m, [(.95, -.86), (1.02, -.86), (1.02, -.76)], 0, 360, 20, ENGINE, "glow", turn=upright)
    for angle in (0, 90):
        m.box((2.1, .06, .5), moved(ENGINE, z=-.45), "grey", 0, (0, 0, angle))
    m.plate([(-.25, -.7), (-.34, .3), (0, .7), (.34, .3), (.25, -.7)], .3, moved(ENGINE, 1.34), "grey", slope=.08,
            rim=.06)
    m.box((.04, .08, .5), moved(ENGINE, 1.5), "glow", 0)
    m.side_spot("Exhaust" + side, moved(ENGINE, z=-1.6), "Engine" + side, upright)
    m.part("Fan" + side, ENGINE, "Engine" + side, flip)
    m.lathe([(.38, .2), (.36, .55), (.22, .85), (.04, 1.0)], ENGINE, "shell", "z", 12)
    for blade in range(12):
        m.plate([(-.08, .3), (-.22, 1.02), (.2, 1.02), (.08, .3)], .03, moved(ENGINE, z=.4), "steel", "z", 0,
                (0, 28, blade * 30))


def leg(m, name, at, flip=False):
    m.part(name, at, "Hull", flip)
    foot = (at[0], at[1], 0)
    m.joint(.16, .4, at)
    m.piston(at, moved(foot, z=.15), .13)
    girder(m, moved(at, y=-.12, z=-.3), moved(foot, y=-.34, z=.45), (.14, .06), "shell", 0)
    girder(m, moved(foot, y=-.34, z=.45), moved(foot, y=-.08, z=.18), (.14, .06), "grey", 0)
    m.lathe([(.3, 0), (.32, .07), (.15, .2)], foot, "graphite", "z", 8)


def ramp(m):
    m.part("Ramp", (0, STERN, FLOOR), "Hull")
    outline = [(x - .01, z) for x, z in INSIDE]
    m.plate(outline + [(-x, z) for x, z in outline[::-1]], .14, (0, STERN - .02, 0), "grey", "y", .02)
    m.mirrored()
    m.box((1.05, .08, 1.7), (.62, STERN - .1, 2.2))
    m.box((.05, .02, 2.1), (.98, STERN + .055, 2.2), "glow", 0)
    m.mirrored(False)
    tread = surface((0, STERN + .05, 2.2), (0, 0, 180))
    for i in range(8):
        m.patch(tread, (0, -.95 + i * .25), (1.7, .1), "graphite")
    m.hazard(tread, (0, 1.08), (1.8, .16), ("graphite", "caution"), 9)
    m.hazard("back", (0, 1.2), (2.0, .14), stripes=10)


def dropship():
    m = Machine("dropship", fine=.034)
    m.part("Hull")
    for build in (fuselage, nose, back, ramp):
        build(m)
    leg(m, "Gear.F", (0, 2.75, 1.05))
    for side, flip in SIDES:
        engine(m, side, flip)
        leg(m, "Gear" + side, (2.06, -2.4, 1.25), flip)
        gun_pod(m, side, (1.85, 3.3, 1.45), "Hull", .8)
        m.part("Missile" + side, (2.75, .5, 2.95), "Hull", flip)
        missile_pod(m, (2.6, -.3, 3.02), (.8, 1.7, .36), 3, 1)
        for row, y in enumerate(SEAT_ROWS):
            m.side_spot(f"Seat.{2 * row + 1 + flip}", (.7, y, FLOOR), "Hull", (0, 0, -90 if flip else 90))
    stencils = Stencils(m)
    for side in ("left", "right"):
        stencils.number(side, (-3.5, 2.62), .36, "12")
        stencils.number(side, (-2.6, 1.62), .4, "12")
        m.hazard(side, (-1.0, 1.15), (2.0, .14), stripes=12)
        m.line(side, [(-3.4, 1.95), (-3.4, 1.05)])
        m.line(side, [(.85, 1.95), (.85, 1.05)])
    for x in (-1, 1):
        m.hazard("top", (x * 2.05, -2.0), (.7, .12), stripes=5)
        m.line("top", [(x * .9, 1.4), (x * .9, -3.8)])
    return stencils


def passenger_seat(m, y):
    m.box((.46, .56, .1), (1.3, y, FLOOR + .5), "rubber", .035)
    m.box((.3, .4, .42), (1.3, y, FLOOR + .24), "graphite")
    m.box((.06, .64, .8), (1.53, y, FLOOR + .88), "shell", .02, top=(1, .8))
    for i in range(3):
        m.box((.09, .46 - i * .03, .2), (1.47, y, FLOOR + .7 + i * .21), "accent", .03)
    for arm in (y - .29, y + .29):
        m.rail([(1.52, arm, 1.8), (1.2, arm, 1.78), (1.12, arm, 1.68), (1.2, arm, 1.5)], .018, "steel")


def hold():
    m = Machine("dropship_hold", fine=.012)
    length, middle = BULKHEAD - STERN - .1, (BULKHEAD + STERN + .1) / 2
    m.box((2.4, length, .03), (0, middle, FLOOR), "deck", 0)
    m.mirrored()
    for y in SEAT_ROWS:
        passenger_seat(m, y)
    for y in (-4.3, WINDOWS[0], -1.5, 0, WINDOWS[1]):
        m.plate([*INSIDE, (0, 3.42), (0, 3.3), (1.0, 3.3), (1.42, 2.9), (1.48, 2.3), (1.46, 1.45), (1.08, FLOOR)], .16,
                (0, y, 0),
                "graphite", "y")
    m.box((.04, length, .012), (.55, middle, FLOOR + .016), "glow", 0)
    m.box((.06, length, .03), (.8, middle, 3.39), "glow", 0)
    m.strut((.45, STERN + .3, 3.15), (.45, BULKHEAD, 3.15), .018, "caution")
    m.strut((1.25, STERN + .2, 3.16), (1.25, BULKHEAD, 3.16), .045, "grey")
    m.box((.2, .9, 1.3), (1.5, -3.65, 2.1), "shell", .03)
    m.vent((.6, .05, .3), (1.4, -3.65, 2.45), (0, 0, 90))
    m.box((.04, .6, .4), (1.4, -3.65, 1.85), "accent")
    m.vent((.4, .05, .5), (1.0, BULKHEAD - .03, 2.5), (0, 0, 180), 5)
    m.mirrored(False)
    m.box((1.1, .08, 2.05), (0, BULKHEAD - .03, FLOOR + 1.03), "graphite", .02)
    m.box((.92, .08, 1.86), (0, BULKHEAD - .06, FLOOR + 1.0), "shell", .02)
    m.lamp((.5, .05, .05), (0, BULKHEAD - .04, 3.18))
    stencils = Stencils(m)
    stencils.number("back", (0, 2.45), .24, "12")
    stencils.hazard("back", (0, 1.18), (.8, .08), ("graphite", "caution"), 8)
    m.frame(surface((0, BULKHEAD - .1, 2.0)), (0, -.3), (.6, .8), cut=.08)
    floor = surface((0, 0, FLOOR + .015), (-90, 0, 0))
    for i in range(13):
        m.patch(floor, (0, STERN + .5 + i * .5), (.9, .42), "grey")
    return stencils


def spin(ship, t):
    ship.turn("Fan.L", "z", 720 * t)
    ship.turn("Fan.R", "z", -720 * t)


def cruise(ship, t):
    for side, _ in SIDES:
        ship.turn("Engine" + side, "x", 80 + 2 * math.sin(math.tau * t))
        ship.turn("Gear" + side, "x", 90)
    ship.turn("Gear.F", "x", -90)
    spin(ship, 4 * t)


puppet = Puppet(glazed(dropship()))
puppet.record("spin", 18, lambda t: spin(puppet, t))
puppet.record("cruise", 72, lambda t: cruise(puppet, t))
write_glb("dropship")
hold().export()
