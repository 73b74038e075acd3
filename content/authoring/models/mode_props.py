"""What the modes put into levels: the payload, the console with the large button, a bridge's deck and a lift."""

from framing import around, girder
from hard_export import export
from machinery import Machine

AMBER_LIGHT = (1.0, .36, .04)
DECK_WIDTH, DECK_LENGTH = 3.6, 8.6
CABIN, CABIN_HEIGHT, DOORWAY = 3.4, 3.0, 1.68


def payload():
    """It hangs below its handle, which is the origin."""
    m = Machine("payload", fine=.004, texture=512)
    m.light = AMBER_LIGHT
    middle = (0, 0, -.2)
    m.tube(.095, .3, middle, "glow", "y", 16)
    for end in (-1, 1):
        m.lathe([(.14, end * .1), (.14, end * .2), (.115, end * .25), (.06, end * .26)][::end], middle, "shell")
        m.tube(.146, .035, (0, end * .115, -.2), "caution", "y", 16)
        m.tube(.05, .02, (0, end * .262, -.2), "graphite", "y", 12)
        m.box((.04, .03, .085), (0, end * .085, -.035), "graphite", .006)
        m.box((.26, .05, .04), (0, end * .17, -.32), "graphite", .008)
    for angle in range(30, 390, 60):
        x, z, _ = around(.122, angle, 0)
        m.strut((x, -.11, z - .2), (x, .11, z - .2), .013, "graphite")
    m.tube(.016, .19, (0, 0, 0), "rubber", "y", 10)
    # The clock stands before it, above its bearer's fingers.
    m.box((.15, .095, .02), (0, .2, .056), "graphite", .005, (40, 0, 0))
    m.box((.06, .03, .14), (0, .222, -.02), "accent", .003)
    return m


def console():
    """The game adds its button, on the desk that slopes to the front."""
    m = Machine("console", fine=.008, texture=512)
    m.box((.62, .56, .3), (0, 0, -.07), "graphite", .03, top=(.85, .85))
    m.box((.34, .28, .9), (0, -.02, .5), "shell", .025, top=(.85, .85))
    m.box((.36, .3, .12), (0, -.02, .3), "accent", .01)
    m.box((.46, .42, .12), (0, .01, 1.0), "graphite", .025, (-30, 0, 0))
    m.tube(.15, .03, (0, .04, 1.06), "caution", "z", 20, turn=(-30, 0, 0))
    m.lamp((.05, .03, .34), (0, .115, .62))
    m.mirrored()
    m.hose([(.15, -.12, .85), (.24, -.18, .5), (.22, -.2, .08)], .02, steps=3)
    return m


def bridge_deck():
    """Its floor is at the height of the origin."""
    m = Machine("bridge_deck", fine=.02, texture=1024)
    m.box((DECK_WIDTH - .3, DECK_LENGTH, .2), (0, 0, -.1), "deck", .02)
    posts = [DECK_LENGTH * (step / 4 - .5) * .96 for step in range(5)]
    m.mirrored()
    side = DECK_WIDTH / 2 - .1
    m.box((.2, DECK_LENGTH, .6), (side, 0, -.2), "shell", .03)
    m.strut((side, posts[0], 1.05), (side, posts[-1], 1.05), .04, "caution")
    for y in posts:
        girder(m, (side, y, .1), (side, y, 1.05), (.07, .09), "graphite")
    for a, b in zip(posts, posts[1:]):
        m.strut((side, a, .15), (side, b, 1.0), .02, "grey")
        m.box((.03, .5, .04), (side - .11, (a + b) / 2, .05), "glow", 0)
    m.mirrored(False)
    for y in posts:
        m.box((DECK_WIDTH - .3, .2, .3), (0, y, -.35), "graphite", .02)
    return m


def lift_cabin():
    """Open to the front; its floor is 8 cm above the origin."""
    m = Machine("lift_cabin", fine=.02, texture=1024)
    half = CABIN / 2 - .1
    m.box((CABIN + .1, CABIN + .1, .5), (0, 0, -.17), "deck", .03)
    m.box((CABIN + .2, CABIN + .2, .3), (0, 0, CABIN_HEIGHT), "shell", .06, top=(.9, .9))
    m.box((1.2, 1.2, .04), (0, 0, CABIN_HEIGHT - .17), "cool glow", 0)
    m.box((CABIN, .12, 1.1), (0, -half, .63), "shell", .02)
    m.box((CABIN, .2, .3), (0, half + .05, 2.72), "accent", .02)
    m.lamp((1.0, .05, .1), (0, half + .16, 2.72))
    m.mirrored()
    m.box((.12, CABIN, 1.1), (half, 0, .63), "shell", .02)
    m.box((.16, CABIN, .1), (half, 0, 1.22), "caution", .01)
    m.box((half - DOORWAY / 2, .12, 2.5), ((half + DOORWAY / 2) / 2, half + .05, 1.33), "shell", .02)
    for y in (-half, half):
        m.box((.26, .26, CABIN_HEIGHT), (half, y, CABIN_HEIGHT / 2), "graphite", .03)
    m.strut((half, -half, 1.25), (half, half, 2.85), .03, "grey")
    return m


def door_leaf():
    m = Machine("door_leaf", fine=.012, texture=512)
    m.box((DOORWAY / 2, .07, 2.5), (0, 0, 1.25), "grey", .015)
    m.box((.08, .09, 2.5), (DOORWAY / 4 - .04, 0, 1.25), "caution", .01)
    m.box((.4, .09, .7), (-.04, 0, 1.7), "glass", .02)
    m.box((.6, .09, .3), (-.04, 0, .4), "graphite", .01)
    return m


for model in (payload, console, bridge_deck, lift_cabin, door_leaf):
    export(model())
