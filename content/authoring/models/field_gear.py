"""Small things that players set on the ground: the beacon, the mine and the barrel that is shot to explode."""

from framing import arc, around
from glb import write_glb
from hard_export import export, skinned
from machinery import Machine, circle
from puppet import Puppet
from shapes import rings_to_mesh

AMBER_LIGHT = (1.0, .36, .04)


def beacon():
    m = Machine("beacon", fine=.012, texture=512)
    m.lathe([(.42, -.2), (.38, .12), (.3, .16)], paint="graphite", axis="z", sides=6, turn=(0, 0, 30))
    m.lathe([(.3, .14), (.24, .6), (.13, .8)], paint="shell", axis="z", sides=6, turn=(0, 0, 30))
    m.tube(.06, 2.6, (0, 0, 2.1), "glow", "z", 8)
    for angle in (0, 120, 240):
        turn = (0, 0, angle)
        m.plate([(.2, .05), (.18, .55), (.32, .55), (.85, .16), (.85, .04)], .16, slope=.03, rim=.02, turn=turn)
        m.plate([(.36, .5), (.38, .54), (.76, .26), (.74, .22)], .1, paint="accent", bevel=.005, turn=turn)
        m.lathe([(.17, -.15), (.15, .05), (.07, .09)], around(.86, angle, 0), "graphite", "z", 8)
        m.plate([(.1, .7), (.1, 3.0), (.15, 3.0), (.2, 1.2), (.2, .7)], .05, paint="graphite", bevel=0, turn=turn)
        m.plate([(.1, 2.7), (.12, 3.05), (.3, 3.35), (.3, 3.9), (.44, 3.3), (.24, 2.85)], .08, paint="accent",
                slope=.02, rim=.015, turn=turn)
    for z in (1.3, 1.95, 2.6):
        m.tube(.2, .09, (0, 0, z), "shell", "z", 6, turn=(0, 0, 30))
    m.lathe([(.01, 3.3), (.17, 3.6), (.01, 4.05)], paint="glow", axis="z", sides=6)
    m.spot("Light", (0, 0, 3.6))
    return m


def mine():
    m = Machine("mine", fine=.004, texture=512)
    m.light = AMBER_LIGHT
    m.part("Case")
    m.lathe([(.27, -.04), (.3, .02), (.3, .055), (.27, .07)], paint="graphite", axis="z", sides=18)
    for angle in range(0, 360, 60):
        arc(m, [(.12, .06), (.28, .06), (.275, .085), (.21, .125), (.12, .135)], angle + 3, angle + 57, 3, (0, 0, 0),
            "accent" if angle % 180 == 0 else "shell", .004, (90, 0, 0))
        m.tube(.009, .01, around(.17, angle + 30, .13), "steel", "z", 6)
    for angle in (0, 120, 240):
        m.plate([(.22, .0), (.22, .125), (.29, .11), (.4, .02), (.4, -.03)], .06, paint="grey", slope=.01, rim=.008,
                turn=(0, 0, angle))
        m.box((.03, .07, .006), around(.34, angle, .07), "caution", 0, (-39, 0, angle))
    m.lathe([(.115, .06), (.11, .15), (.08, .155)], paint="graphite", axis="z", sides=12)
    m.lathe([(.066, .15), (.056, .177), (.018, .19)], paint="glass", axis="z", sides=12)
    m.part("Lamp", parent="Case")
    m.lathe([(.07, .15), (.06, .18), (.02, .195)], paint="glow", axis="z", sides=12)
    return m


def blink(puppet, t):
    """The light hides under its dark cap."""
    puppet.shift("Lamp", (0, 0, 0 if t < .25 else -.05))


def booby_trap():
    m = Machine("booby_trap", fine=.008, texture=512)
    m.light = AMBER_LIGHT
    m.tube(.35, 1.05, (0, 0, .52), "shell", "z", 16)
    for z in (.04, .3, .8, 1.04):
        m.tube(.385, .07, (0, 0, z), "graphite", "z", 16)
    stripes = rings_to_mesh([[(x, y, .3 + i * .125) for x, y in circle(.368, 16, i * .16)] for i in range(5)],
                            closed_ends=False)
    stripes.faces.index_update()
    m.put(stripes, lambda face: "caution" if face.index % 2 else "graphite")
    m.tube(.3, .03, (0, 0, 1.075), "accent", "z", 16)
    m.box((.26, .2, .12), (0, 0, 1.14), "graphite", .015, top=(.85, .85))
    m.tube(.05, .05, (0, 0, 1.22), "glow", "z", 8)
    for angle in (0, 180):
        m.hose([around(.09, angle, 1.14), around(.36, angle, 1.14), around(.42, angle, 1.0), around(.39, angle, .9)],
               .015, steps=3)
        m.lamp((.14, .04, .04), around(.355, angle + 90, .92), (0, 0, angle + 90))
    for side in ("front", "back"):
        m.number(side, (0, .17), .11, "66")
    return m


export(beacon(), has_levels=True)
export(booby_trap(), has_levels=True)
disc = Puppet(skinned(mine()))
disc.record("blink", 28, lambda t: blink(disc, t))
write_glb("mine")
