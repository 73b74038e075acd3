"""The gate of a depot, 3 m wide. Its wings swing inward."""

from glb import write_glb
from hard_export import skinned
from machinery import Machine
from puppet import Puppet

WIDTH, HEIGHT = 3, 2.8


def door():
    m = Machine("depot_door", fine=.014, texture=512)
    m.part("Frame")
    m.mirrored()
    m.plate([(-.3, -.2), (-.3, HEIGHT + .5), (.2, HEIGHT + .5), (.3, HEIGHT + .1), (.3, .5), (.45, .2), (.45, -.2)], .4,
            (WIDTH / 2 + .22, 0, 0), "shell", slope=.07, rim=.04)
    m.box((.08, .07, 1.9), (WIDTH / 2 + .22, .3, 1.55), "graphite", .01)
    m.box((.035, .05, 1.7), (WIDTH / 2 + .22, .325, 1.55), "glow", 0)
    m.mirrored(False)
    m.plate([(-.3, HEIGHT + .04), (-.3, HEIGHT + .5), (.22, HEIGHT + .5), (.34, HEIGHT + .3), (.26, HEIGHT + .04)], WIDTH + .1,
            paint="shell", slope=.06, rim=.035)
    m.box((1.1, .1, .2), (0, .3, HEIGHT + .28), "accent", .01)
    m.box((WIDTH, .5, .2), (0, 0, -.1), "graphite", .02)
    for side, letter in ((-1, "L"), (1, "R")):
        m.part(f"Wing.{letter}", (side * WIDTH / 2, .1, 0), "Frame")
        middle = side * WIDTH / 4
        m.box((WIDTH / 2 - .03, .1, HEIGHT - .03), (middle, .05, HEIGHT / 2 + .015), "graphite", .01)
        for z, tall in ((.55, .86), (1.48, .86), (2.4, .72)):
            m.box((WIDTH / 2 - .22, .09, tall), (middle, .1, z), "grey", .03, top=(.97, .97))
        m.box((.1, .2, HEIGHT - .1), (side * .07, .06, HEIGHT / 2), "shell", .015)
        m.box((.07, .12, .5), (side * .24, .2, 1.3), "steel", .015)
        for z in (.5, 2.3):
            m.tube(.05, .3, (side * (WIDTH / 2 - .02), .13, z), "steel", "z", 8)
    return m


def swing(puppet, angle):
    puppet.turn("Wing.L", "z", angle)
    puppet.turn("Wing.R", "z", -angle)


puppet = Puppet(skinned(door()))
puppet.record("open", 40, lambda t: swing(puppet, -105 * t * t * (3 - 2 * t)))
write_glb("depot_door")
