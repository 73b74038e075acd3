"""The armour and flamer of a droid. Each is a second model on its body, and follows the bones of the same names."""

from glb import write_glb
from hard_export import skinned
from machinery import SIDES, Machine

GRIP = (.262, .05, .84)


def armour():
    m = Machine("droid_armour", fine=.007, texture=512)
    m.part("Torso", (0, 0, 1.05))
    m.plate([(.09, 1.19), (.17, 1.25), (.2, 1.38), (.16, 1.5), (.09, 1.56), (.06, 1.5)], .34, paint="grey", slope=.07,
            rim=.025)
    m.box((.16, .02, .07), (0, .185, 1.44), "accent", turn=(18, 0, 0))
    m.box((.1, .01, .014), (0, .193, 1.33), "glow", 0, (-13, 0, 0))
    m.plate([(.09, 1.53), (.12, 1.63), (.145, 1.63), (.14, 1.5)], .2, paint="graphite")
    for side, flip in SIDES:
        m.part("UpperArm" + side, (.262, 0, 1.465), "Torso", flip)
        m.plate([(-.12, 1.42), (-.13, 1.54), (-.07, 1.62), (.07, 1.62), (.13, 1.54), (.12, 1.42)], .2, (.31, 0, 0),
                "accent",
                slope=.05, rim=.03)
        m.plate([(-.1, 1.31), (-.11, 1.44), (.11, 1.44), (.1, 1.31), (0, 1.28)], .06, (.37, 0, 0), "grey", slope=.02,
                rim=.015)
        m.part("Thigh" + side, (.108, 0, .93), None, flip)
        m.plate([(-.08, .7), (-.1, .95), (.1, .95), (.12, .72), (.05, .64)], .1, (.18, 0, 0), "grey", slope=.03,
                rim=.02)
        m.part("Shin" + side, (.116, 0, .51), "Thigh" + side, flip)
        m.plate([(.02, .16), (.03, .58), (.09, .61), (.125, .52), (.1, .3), (.07, .16)], .15, (.118, 0, 0), "grey",
                slope=.035, rim=.015)
    return m


def flamer():
    m = Machine("droid_flamer", fine=.007, texture=512)
    m.light = (1.0, .36, .04)
    m.part("Torso", (0, 0, 1.05))
    m.mirrored()
    m.lathe([(.03, 1.1), (.085, 1.15), (.085, 1.6), (.03, 1.66)], (.095, -.3, 0), "caution", "z", 10)
    for z in (1.24, 1.52):
        m.tube(.092, .04, (.095, -.3, z), "graphite", "z", 10)
    m.tube(.022, .06, (.095, -.3, 1.68), "steel", "z", 6)
    m.mirrored(False)
    m.box((.03, .02, .2), (0, -.36, 1.38), "glow", 0)
    m.hose([(.095, -.3, 1.11), (.16, -.22, 1.03), (.19, -.05, 1.1), (.14, .08, 1.22)], .018, steps=4)
    m.part("Rifle", GRIP)
    x, y, z = GRIP
    m.lathe([(.05, -.22), (.058, -.26), (.058, -.5), (.04, -.53), (.07, -.64), (.055, -.64), (.03, -.56)],
            (x, y + .045, z),
            "graphite", "z", 10)
    for down in (.3, .36, .42):
        m.tube(.061, .014, (x, y + .045, z - down), "glow", "z", 10, .002)
    m.tube(.042, .2, (x, y - .05, z - .36), "caution", "z", 8)
    m.lathe([(.014, -.6), (.002, -.68)], (x, y - .03, z), "glow", "z", 6)
    return m


for gear in (armour, flamer):
    model = gear()
    skinned(model)
    write_glb(model.name)
