"""The aliens that burst: one with a sac, and one with three."""

from beast import STRIKE, Mood
from chitin import Body, INK, RUST, grow
from chitin_parts import point, sac, skull
from chitin_skin import FUSE, SKIN, VENT_LIME
from puppet import keyed, rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, work_jaws

TINT = (INK, INK, RUST)


def carry(beast, mood):
    """The sacs slosh behind the steps, throb the faster it runs, and are empty when it is dead."""
    for number, bone in enumerate(name for name in beast.rest if name.startswith("sac")):
        t = mood.t + number / 3
        beast.turn(bone, "y", (2 + 6 * mood.effort) * wave(t - .2))
        beast.turn(bone, "x", 3 * wave(2 * t - .3) - 8 * mood.effort)
        beast.swell(bone, 1 + .035 * wave(2 * t) + .12 * mood.rear + .5 * mood.strike - .55 * mood.limp)
    beast.turn("head", "x", -18 * mood.rear)
    work_jaws(beast, mood)


def add_burst(beast):
    def burst(t):
        """It squats and shudders, and is fullest at 0.72."""
        full = keyed(t, (0, 0), (.45, .4), (.72, 1), (.8, 1), (1, 0))
        beast.pose(Mood(rear=full, strike=full * (1 + .12 * wave(t * 6))), up=-.3 * full, roll=5 * full * wave(t * 5))
    beast.clip("attack", 20, burst, [(.72, STRIKE)])


def bomb(name, size, sacs, legs):
    """A tick under its load. `legs` are names, each with where it joins the body and how far it spreads."""
    body = Body(name, FUSE)
    back = point((0, -.42, .4), (0, 0, .42), (0, .45, .4)) * size
    body.tube(back, point(.14, .27, .26, .08) * size, "body", SKIN, INK, 8, 5, flat=.7)
    body.carapace(back, point(.28, .4, .26) * size, point(.2, .22, .16) * size, 3, "body", (VENT_LIME,), tint=TINT,
                  chevron=.08, barbs=.1, flare=.3, across=6)
    bones = {"body": (tuple(back[1]), tuple(back[0]), None)}
    bones |= skull(body, back[0], .36 * size, .22 * size, TINT, eyes=1.2)
    for number, (root, top, radius) in enumerate(sacs, 1):
        bones |= sac(body, root, top, radius, f"sac{number}", shell=TINT, ribs=6 if len(sacs) == 1 else 5)
    with body.both_sides():
        for leg, y, spread in legs:
            bones |= body.leg(leg, *point((.22, y, .38), (.6, y + spread * .6, .64), (.76, y + spread, 0)) * size,
                              .07 * size, TINT, .07 * size)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), [leg[0] for leg in legs], carry)
    beast.live(.5 * size, .14 * size, 16)
    add_burst(beast)
    write_unit_moves(name, beast, 2.8)
    return [thing]


grow(bomb, "bomb", 1, [((0, .06, .46), (0, .3, 1.62), .58)], [("front", -.2, -.32), ("back", .2, .34)])
grow(bomb, "bomb_cluster", 1.35,
     [((.14, -.02, .62), (1.12, -.12, 1.5), .54), ((-.14, -.02, .62), (-1.12, -.12, 1.5), .54),
      ((0, .32, .7), (0, 1.1, 2.3), .64)],
     [("front", -.25, -.42), ("middle", 0, 0), ("back", .25, .45)])
