"""The flying gun: an eye and a barrel in a ring of six rotors. Its origin is in its middle."""

from framing import arc, around, girder
from glb import write_glb
from hard_export import skinned
from machinery import Machine, hull, rotary_barrels
from puppet import Puppet, keyed, wave

ROTORS = range(30, 360, 60)
REACH, DUCT = .82, .39


def body(m):
    m.part("Body")
    hull(m, [(-.52, [(.06, -.04), (.12, .04), (.06, .12)]), (-.28, [(.16, -.2), (.32, .02), (.18, .25)]),
             (.2, [(.18, -.22), (.34, .0), (.19, .25)]), (.5, [(.11, -.16), (.2, -.03), (.11, .1)])])
    m.box((.26, .42, .03), (0, -.04, .255), "accent")
    m.lathe([(.13, .46), (.125, .56), (.09, .56)], (0, 0, -.04), sides=12)
    m.lathe([(.085, .55), (.06, .59), (.01, .6)], (0, 0, -.04), "glow", sides=10)
    m.plate([(-.2, .22), (-.46, .56), (-.58, .56), (-.5, .08)], .04, paint="accent", slope=.012, rim=.012)
    m.mirrored()
    m.plate([(-.05, -.15), (-.28, -.52), (-.38, -.52), (-.3, -.12)], .03, (.12, 0, 0), "grey", turn=(0, -22, 0))
    m.mirrored(False)
    for angle in ROTORS:
        at = around(REACH, angle, .08)
        girder(m, around(.2, angle, -.02), around(REACH, angle, .0), (.06, .06), "graphite", 0)
        arc(m, [(DUCT - .05, -.08), (DUCT, -.06), (DUCT + .015, .03), (DUCT - .06, .03)], 0, 360, 14, at, "shell",
            turn=(90, 0, 0))
        arc(m, [(DUCT - .06, .03), (DUCT + .015, .03), (DUCT - .005, .075), (DUCT - .075, .075)], 0, 360, 14, at,
            "accent", turn=(90, 0, 0))
        m.lathe([(.05, -.14), (.085, -.08), (.085, -.01)], at, "graphite", "z", 8)
        m.lathe([(.01, -.17), (.05, -.14)], at, "glow", "z", 6)
        m.box((.12, .03, .025), around(REACH + DUCT, angle, .07), "glow", 0, (0, 0, angle))


def drone():
    m = Machine("drone", fine=.01, texture=512)
    body(m)
    for number, angle in enumerate(ROTORS, 1):
        at = around(REACH, angle, .1)
        m.part(f"Rotor{number}", at, "Body")
        m.lathe([(.06, -.03), (.055, .02), (.015, .06)], at, "shell", "z", 8)
        for blade in (0, 120, 240):
            m.plate([(-.02, .03), (-.07, .3), (.05, .32), (.025, .03)], .01, at, "graphite", "z", 0,
                    (0, 18, blade + angle))
    m.part("Gun", (0, .05, -.3), "Body")
    m.joint(.09, .2, (0, .05, -.26))
    m.box((.17, .44, .14), (0, .08, -.36), "grey", .025)
    rotary_barrels(m, (0, .28, -.36), .06, .52)
    m.spot("Muzzle", (0, .84, -.36), "Gun")
    m.number("top", (0, .33), .09, "5")
    return m


def spin(flyer, turns):
    for number in range(1, len(ROTORS) + 1):
        flyer.turn(f"Rotor{number}", "z", 360 * turns * (-1) ** number)


def hover(flyer, t, tilt):
    flyer.shift("Body", (.03 * wave(t), 0, .06 * wave(t + .2)))
    flyer.turn("Body", "x", tilt + 1.5 * wave(t + .4))
    flyer.turn("Body", "y", 2.5 * wave(t + .25))
    flyer.turn("Gun", "x", 12 - tilt)
    spin(flyer, 7 * t)


def attack(flyer, t):
    kick = keyed(t, (0, 0), (.2, 1), (1, 0))
    flyer.turn("Gun", "x", 20 - 4 * kick)
    flyer.shift("Gun", (0, .08 * kick, 0))


def hit(flyer, t):
    blow = keyed(t, (0, 0), (.15, 1), (.55, -.35), (1, 0))
    flyer.shift("Body", (0, .15 * blow, -.08 * blow))
    flyer.turn("Body", "y", 16 * blow)
    flyer.turn("Body", "x", -10 * blow)
    spin(flyer, 2 * t)


def death(flyer, t):
    flyer.turn("Body", "z", 400 * t * (2 - t))
    flyer.turn("Body", "y", keyed(t, (0, 0), (.5, 48), (1, 25)))
    flyer.turn("Gun", "x", 30 * t)
    spin(flyer, 2 * t * (2 - t))


puppet = Puppet(skinned(drone()))
puppet.record("idle", 48, lambda t: hover(puppet, t, 0))
puppet.record("fly", 48, lambda t: hover(puppet, t, 14))
puppet.record("attack", 5, lambda t: attack(puppet, t))
puppet.record("hit", 12, lambda t: hit(puppet, t))
puppet.record("death", 30, lambda t: death(puppet, t))
write_glb("drone")
