"""The guns that a standing player takes by two handles: the cannon of towers, and the heavier manned turret."""

from framing import around, cut_corners
from hard_export import export
from machinery import SIDES, Machine, dial, grips, gun_pod, missile_pod, moved, ring, screen, sight, surface, switches

AXLE = 1.25
EYES = 1.7


def pedestal(m):
    m.lathe([(.44, -.05), (.44, .06), (.38, .09)], paint="graphite", axis="z", sides=8)
    m.lathe([(.3, .08), (.2, .42), (.19, .6), (.15, .62)], paint="shell", axis="z", sides=8)
    for angle in (45, 135, 225, 315):
        m.plate([(.15, .05), (.15, .5), (.22, .5), (.42, .12), (.42, .05)], .06, paint="grey", turn=(0, 0, angle))
        m.tube(.022, .03, around(.35, angle + 45, .095), "steel", "z", 6)
    m.tube(.165, .025, (0, 0, .63), "glow", "z", 16, .002)
    m.part("Yaw", (0, 0, AXLE))
    m.tube(.23, .12, (0, 0, .7), "graphite", "z", 16)
    m.mirrored()
    m.plate([(-.14, .72), (-.11, AXLE + .06), (.11, AXLE + .06), (.18, .9), (.14, .72)], .07, (.17, 0, 0), "grey",
            slope=.015, rim=.012)
    m.mirrored(False)
    m.piston((0, .16, .74), (0, .2, AXLE - .08), .03)


def breech(m):
    """What the gunner has before the eyes."""
    m.part("Pitch", (0, 0, AXLE), "Yaw")
    m.plate([(-.34, -.1), (-.34, .02), (-.16, .16), (.34, .16), (.56, .04), (.5, -.12)], .27, (0, 0, AXLE), slope=.03,
            rim=.015)
    m.box((.15, .42, .02), (0, .1, AXLE + .163), "accent", .005)
    m.joint(.08, .5, (0, 0, AXLE))
    slope = surface((0, -.25, AXLE + .09), (-52.1, 0, 0))
    m.box((.2, .012, .19), slope.translation, "graphite", .003, (-52.1, 0, 0))
    slope = slope @ surface((0, -.006, 0))
    for u, degrees in ((-.048, -50), (.048, 35)):
        dial(m, slope, (u, .04), .04, degrees)
    switches(m, slope, (0, -.05), 5)
    m.vent((.14, .02, .06), (0, -.34, AXLE - .04), (0, 0, 180), 3)
    grips(m, (.2, -.5, AXLE), (.11, -.32, AXLE - .03), "Pitch")
    sight(m, (0, .1, EYES), (0, .2, AXLE + .16), "Pitch")
    for side, x in ((".L", -.3), (".R", .3)):
        screen(m, "Gauge" + side, (.16, .03), (x, -.2, AXLE + .2), (-35, 0, 0), "Pitch")
        m.box((.05, .04, .1), (x, -.17, AXLE + .14), "graphite")
    m.spot("Seat", (0, -.85, 0))


def long_barrel(m, side, flip):
    at = (.33, 0, AXLE)
    m.part("Pitch", flip=flip)
    m.plate([(-.3, -.08), (-.3, .07), (-.22, .125), (.6, .125), (.82, .06), (.82, -.06), (.6, -.12), (-.2, -.12)], .22,
            at,
            slope=.04, rim=.025)
    m.box((.11, .56, .02), moved(at, 0, .24, .127), "accent", .005)
    m.vent((.12, .03, .09), moved(at, 0, -.3), (0, 0, 180), 3)
    m.tube(.17, .18, moved(at, .08, .05, -.25), "graphite", "x", 14)
    m.tube(.12, .2, moved(at, .08, .05, -.25), "shell", "x", 14)
    m.rail([moved(at, .1, -.1, -.2), moved(at, .17, -.17, -.08), moved(at, .1, -.12, .02)], .025, "rubber")
    # a shield, bent back at its outer edge
    m.plate([(.46, -.34), (.46, .2), (.72, .16), (.92, -.02), (.92, -.24), (.76, -.36)], .05, (0, .52, AXLE), axis="y",
            slope=.015, rim=.015, shape=swept)
    m.plate([(.76, -.28), (.76, .07), (.87, -.04), (.87, -.21)], .064, (0, .52, AXLE), "accent", "y", .004, shape=swept)
    for z in (-.22, .06):
        m.plate([(.44, z - .018), (.44, z + .018), (.73, z + .018), (.73, z - .018)], .085, (0, .52, AXLE), "graphite",
                "y", .004, shape=swept)
    m.part("Barrel" + side, moved(at, y=.8), "Pitch", flip)
    m.tube(.058, 1.9, moved(at, y=1.5), "steel", sides=10)
    for z in (-.072, .072):
        m.plate([(.84, -.022), (.84, .022), (1.95, .02), (2.08, 0), (1.95, -.02)], .15, moved(at, z=z), slope=.02,
                rim=.008)
    m.box((.126, 1.05, .025), moved(at, y=1.4), "glow", 0)
    for i in range(6):
        m.box((.15, .07, .12), moved(at, y=.9 + i * .2), "graphite", 0)
    m.muzzle(.09, .32, moved(at, y=2.45), sides=10)
    m.box((.26, .14, .1), moved(at, y=2.43), "graphite")
    m.side_spot("Muzzle" + side, moved(at, y=2.62), "Barrel" + side)


def swept(point):
    point.y -= (point.x - .46) * .55
    return point


def cannon():
    m = Machine("cannon", fine=.008)
    pedestal(m)
    breech(m)
    for side, flip in SIDES:
        long_barrel(m, side, flip)
    for side in ("left", "right"):
        m.number(side, (.1, AXLE + .02), .07, "09")
    return m


def gun_turret():
    m = Machine("gun_turret", fine=.01)
    m.plate(cut_corners(3, 3, .88), .4, (0, 0, -.16), "grey", "z", .03, slope=.1, rim=.08)
    ring(m, 1.3, .08, .03, (0, 0, .04), "accent", 24, (90, 0, 0))
    for angle in (0, 45, 90, 270, 315):
        m.plate([(1.3, -.1), (1.3, .55), (1.42, .58), (1.75, -.1)], 1.04, slope=.1, rim=.04, bevel=.02,
                turn=(0, 0, angle))
        m.box((.12, .4, .5), around(1.53, angle + 22.5, .15), "graphite", turn=(0, 0, angle + 22.5), top=(1, .5),
              lean=(0, -.06))
        m.hazard(surface(around(1.585, angle, .24), (-25.9, 0, angle + 180)), (0, .1), (.66, .1), stripes=6)
        m.box((.7, .15, .04), around(1.36, angle, .57), "accent", turn=(0, 0, angle))
    pedestal(m)
    breech(m)
    m.tube(.06, 1.2, (0, 0, AXLE), "steel", "x", 10)
    screen(m, "Panel", (.36, .22), (-.5, -.5, AXLE + .22), (-25, 0, 35), "Pitch")
    m.strut((-.3, -.1, AXLE), (-.52, -.46, AXLE + .18), .016, "graphite")
    for side, flip in SIDES:
        gun_pod(m, side, (.46, .2, AXLE - .04), "Pitch", .6)
        m.part("Gun" + side, flip=flip)
        m.vent((.16, .04, .12), (.46, -.275, AXLE - .05), (-12, 0, 180), 3)
        m.part("Missile" + side, (.95, .7, AXLE + .14), "Pitch", flip)
        missile_pod(m, (.95, .25, AXLE + .14), (.42, .8, .5), 2, 3)
        m.joint(.09, .2, (.7, .2, AXLE))
    return m


export(cannon(), has_levels=True)
export(gun_turret(), has_levels=True)
