"""The tall things by which the desert's levels are known."""

from mathutils import Vector

from framing import around, cut_corners, girder, storeys
from hard_export import export
from quarters import Quarters
from stencils import Stencils
from works import Works


def watchtower():
    m = Quarters("watchtower", .06)

    def plan(width):
        return cut_corners(width, width, width * .26)
    storeys(m, [(plan(9.4), -2), (plan(9), 1), (plan(8.4), 1.2)], "graphite")
    storeys(m, [(plan(8.2), 1), (plan(7), 4.6), (plan(4.6), 5.8), (plan(3.8), 15), (plan(7.6), 17)], "shell")
    storeys(m, [(plan(4.3), 11.4), (plan(4.1), 13.4)], "petrol")
    storeys(m, [(plan(7.4), 17), (plan(8.4), 19)], "graphite")
    storeys(m, [(plan(9.2), 19), (plan(9), 19.5), (plan(5), 20.4)], "shell")
    m.gallery(6.5, 16.9)
    for angle in range(0, 360, 90):
        m.plate([(3.6, 0), (1.9, 10.5), (2.5, 10), (4.2, 4.6), (6, .6), (6, -2), (3.6, -2)], .8, paint="grey", slope=.15, rim=.1, turn=(0, 0, angle + 45))
        m.windows(around(4.08, angle, 18.1), 3, (.95, .8), 1.2, angle)
        m.box((.16, .1, 4), around(2.22, angle, 8.6), "glow", 0, (2.4, 0, angle))
    m.box((2.4, 1.2, 3), (0, 3.9, 1.5), "graphite", .15)
    m.door((0, 4.5, .12), (1.2, 2.2), "petrol")
    m.lamp((1.2, .1, .12), (0, 4.56, 2.7))
    m.truss((-1.4, -1, 20), (-1.4, -1, 29), 1, .3, 6, .1, "oxide")
    m.strut((-1.4, -1, 29), (-1.4, -1, 33), .06)
    m.beacon((-1.4, -1, 29))
    m.drum([(.8, 20), (.5, 22.4)], (1.2, .6, 0), "graphite", 8)
    m.lathe([(.3, -.3), (1.6, .1), (2.7, .9), (2.6, .95), (1.5, .3), (.1, .05)], (1.2, .9, 23.2), "shell", sides=16, turn=(32, 0, -35))
    m.lathe([(.06, 0), (.06, 2), (.2, 2.1), (.05, 2.5)], (1.2, .9, 23.2), "oxide", sides=6, turn=(32, 0, -35))
    return m


def great_rocket():
    """It stands on the launch tower's pad, and has the same origin."""
    m = Works("great_rocket", .13)
    m.drum([(2.2, 5), (3, 7), (3, 33), (3.7, 36), (3.7, 44), (3.1, 48), (1.7, 52), (.2, 54.5)], sides=20)
    for radius, low, high, paint in ((3.04, 18, 20, "graphite"), (3.04, 30, 33, "oxide"), (3.74, 41, 43, "petrol"), (3.74, 39.8, 40.3, "petrol")):
        m.band(radius, low, high, paint=paint, sides=20)
    m.number("front", (0, 25.5), 2.6, "7")
    for angle in (0, 120, 240):
        at = around(4.1, angle + 180, 0)
        m.drum([(1.1, 5), (1.35, 6), (1.35, 20)], at, sides=12)
        m.drum([(1.36, 20), (1, 22.5), (.1, 24.5)], at, "oxide", 12)
        m.drum([(1.2, 3), (.6, 5.2)], at, "graphite", 10)
        m.plate([(5.2, 5.5), (5.2, 12), (8, 6.5), (8, 2.6)], .3, paint="petrol", turn=(0, 0, angle + 180))
    return m


def pad_block(m, left, right, back, front):
    """A footing that reaches deep into a slope, a wall set back between ribs, and a deck with a kerb."""
    middle, wide, deep = ((left + right) / 2, (back + front) / 2), right - left, front - back

    def plan(more):
        return cut_corners(wide + more, deep + more, 1.2, middle)
    storeys(m, [(plan(1.8), -6), (plan(.9), .3), (plan(.6), .5)], "concrete")
    storeys(m, [(plan(-.5), .4), (plan(-.5), 2.2)], "grey", 0)
    storeys(m, [(plan(.2), 2.1), (plan(.2), 2.5), (plan(-.1), 2.6)], "concrete")


def launch_tower():
    """The rocket stands on a table above a trench, which leads its flames away to the front."""
    m = Works("launch_tower", .13)
    for sides in ((-10.4, -3.3), (3.3, 17.4)):
        pad_block(m, *sides, -9.4, 9.4)
    m.box((6.8, 5.4, 8.4), (0, -6.4, -1.7), "concrete")
    # What turns the flames, the trench's floor, and the table's legs.
    m.plate([(-4, 2.5), (-1.2, 1), (2.4, .24), (9.9, .16), (9.9, -6), (-4, -6)], 7, paint="graphite", bevel=0)
    for y in range(2, 10, 2):
        m.box((6.8, .3, .2), (0, y, .26), "oxide", 0)
    m.drum([(6, 2.5), (6, 3), (5.6, 3.2), (3.2, 3.2), (3, 2.4)], paint="graphite", sides=12)
    for angle in range(45, 405, 90):
        m.box((1.3, 1.9, 1.9), around(5.7, angle, 3.2), "yellow", .1, (0, 0, angle), top=(.7, .4), lean=(0, -.4))
    # Ribs, and between them lamps, a door with its steps, and vents.
    for x in (-9.6, -7.4, -5.2, 4.4, 6.6, 8.8, 11, 13.2, 15.4):
        m.box((.5, .6, 2.1), (x, 9.3, 1.3), "concrete", .05, top=(1, .5), lean=(0, .1))
    for x in (-8.5, 5.5, 9.9, 14.3):
        m.box((1.3, .16, .2), (x, 9.25, 1.85), "glow", 0)
    for x in (-8.5, 9.9, 14.3):
        m.vent((1.3, .16, .9), (x, 9.2, 1), slats=4)
    m.box((1.3, .2, 1.75), (7.7, 9.2, 1.3), "yellow", .04)
    m.box((.5, .1, .3), (7.7, 9.32, 1.75), "glow", 0)
    m.box((1.8, 1.2, 1.6), (7.7, 9.9, -.45), "graphite", .04)
    # Fuel comes over the left block, and climbs the tower.
    for side, paint in ((0, "shell"), (.75, "petrol"), (1.3, "yellow")):
        m.pipe([(-12, 6.4 - side, -1), (-12, 6.4 - side, 3), (-5.2, 6.4 - side, 3), (-5.2, 2 - side, 3), (-4, 2 - side, 3)], .26 - side * .08, paint)
    for x in (-10, -7.6):
        m.box((.3, 2.4, .6), (x, 5.7, 2.8), "graphite", 0)
    for y in (-1, 1):
        m.railing([(x, y * 9.1, 2.6) for x in (3.8, 7.2, 10.6, 14, 16.4)], width=.09)
        m.railing([(x, y * 9.1, 2.6) for x in (-9.6, -6.6, -3.8)], width=.09)
    m.railing([(17.1, y, 2.6) for y in (-8, -4, 0, 4, 8)], width=.09)

    m.truss((11.5, 0, 2), (11.5, 0, 56), 5.4, 4.6, 12, .42, "oxide")
    m.box((1.8, 1.8, 52), (11.5, 0, 28), "grey")
    for height in (11, 20, 29, 38, 47, 56):
        m.box((6.6, 6.6, .4), (11.5, 0, height), "graphite")
        for x, y in ((8.4, 3.1), (14.6, 3.1), (8.4, -3.1), (14.6, -3.1)):
            m.beacon((x, y, height + .2), .3)
    for height in (28, 37, 46):
        m.truss((9, 0, height), (3, 0, height), 1.6, 1.6, 4, .2, "shell")
    # It leaves the rocket's way free.
    m.truss((16, 0, 57.5), (5, 0, 57.5), 1.8, 1, 6, .22, "yellow")
    m.strut((11.5, 0, 56), (11.5, 0, 66), .14)
    m.beacon((11.5, 0, 66), .45)
    stencils = Stencils(m)
    for x in (-3.9, 3.9):
        stencils.hazard("top", (x, 4.2), (.7, 9), ("graphite", "yellow"), 1)
    stencils.hazard("front", (-6.9, 2.3), (5.4, .26), ("graphite", "yellow"), 12)
    stencils.hazard("front", (10.4, 2.3), (12.4, .26), ("graphite", "yellow"), 26)
    return stencils


def crane():
    """It straddles 42 m, from benches 5 m above its origin."""
    m = Works("crane", .09)
    m.mirrored()
    for y in (-1, 1):
        girder(m, (21, y * 5.2, 6), (21, y * 1.1, 21), (1.1, 1.3), "yellow")
        truck(m, 21, y * 5.2)
        m.bar((21, y * 2.6, 15), (16, y * 1.1, 20.6), .4, "yellow")
    m.box((.9, 10, .9), (21, 0, 7.4), "yellow")
    m.box((.7, 5.4, .7), (21, 0, 14), "graphite")
    m.box((2.6, 3.8, 3.8), (21, 0, 22), "graphite", .2)
    m.beacon((21, 0, 23.9))
    for x in (8, 15):
        m.box((1.2, .8, .3), (x, 0, 20.4), "glow", 0)
    m.mirrored(False)
    m.truss((-27, 0, 22), (27, 0, 22), 2.8, 2.8, 18, .36, "yellow")
    m.box((7, 3.3, 2), (-11, 0, 22), "shell")
    for side in ("front", "back"):
        m.number(side, (-11, 22), 1.4, "2-08")
    m.box((4.6, 4, 1.4), (0, 0, 20.2), "graphite", .2)
    m.box((3.6, 3, 1.8), (0, 0, 24.3), "shell", .25)
    m.box((2.8, 2.8, 2.6), (4, 0, 19.2), "shell", .3, top=(1.1, 1.1))
    for y in (-1.46, 1.46):
        m.windows((4, y, 19.3), 2, (.9, .8), 1.1)
    hook = Vector((0, 0, 13.4))
    m.box((1.4, .7, 1.2), hook, "oxide", .2)
    for x in (-1, 1):
        m.bar((x * .9, 0, 20), hook + Vector((x * .4, 0, 0)), .09)
        for y in (-1, 1):
            m.bar(hook, (x * 1.5, y * 1.25, 10.9), .07)
        m.box((.2, 2.6, 2.5), (x * 1.5, 0, 9.7), "graphite", 0)
    m.box((4.6, 2.5, 2.4), (0, 0, 9.7), "canvas", .12)
    return m


def truck(m, x, y):
    """It runs on a rail that lies 5 m up."""
    m.box((.34, 4.6, .12), (x, y, 5.04), "steel", .02)
    m.box((.9, 4.6, .1), (x, y, 4.98), "concrete", .02)
    for wheel in (-.95, .95):
        m.tube(.5, .3, (x, y + wheel, 5.58), "steel", "x", 16, .04)
        m.tube(.6, .08, (x - .19, y + wheel, 5.58), "graphite", "x", 16, .02)
        m.tube(.16, 1.5, (x, y + wheel, 5.58), "graphite", "x", 8, .03)
    for side in (-.6, .6):
        m.plate([(y - 1.58, 5.5), (y - 1.58, 6.1), (y - 1.1, 6.5), (y + 1.1, 6.5), (y + 1.58, 6.1), (y + 1.58, 5.5), (y + .4, 5.3), (y - .4, 5.3)],
                .16, (x + side, 0, 0), "yellow", bevel=.03)
        m.box((.04, .8, .34), (x + side * 1.15, y, 5.92), "graphite", .01)
    m.box((1.1, 2.2, .5), (x, y, 6.2), "graphite", .04)
    for end in (-1, 1):
        m.tube(.13, .3, (x, y + end * 1.66, 5.8), "graphite", "y", 8, .02)
        m.tube(.2, .06, (x, y + end * 1.8, 5.8), "rubber", "y", 10, .01)


def derrick():
    m = Works("derrick", .04)
    stencils = Stencils(m)
    # A plinth of concrete with a steel floor, and a foot for each leg.
    m.box((5, 5, 1.8), (0, 0, -.12), "concrete", .06, top=(.94, .94))
    for side in ("left", "right", "front", "back"):
        for at in (-.85, .85):
            m.line(side, [(at, -.9), (at, .8)], .03)
        stencils.hazard(side, (0, .6), (1.3, .16), ("graphite", "yellow"), 7)
    m.box((2.7, 4.4, .06), (0, 0, .79), "graphite", .01)
    m.box((4.4, 2.7, .06), (0, 0, .785), "graphite", .01)
    for y in (.7, .95, 1.2, 1.45, 1.7, 1.95):
        m.box((2.3, .05, .03), (0, y, .825), "steel", 0)
    for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
        m.box((.66, .66, .12), (x * 1.79, y * 1.79, .84), "graphite", .015)
        for aside, along in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
            m.tube(.04, .08, (x * 1.79 + aside * .25, y * 1.79 + along * .25, .94), "steel", "z", 6, .01)
    m.truss((0, 0, .7), (0, 0, 15), 3.6, 1, 8, .16, "yellow")
    m.box((1.7, 1.7, 1), (0, 0, 15.3), "oxide", .12)
    m.beacon((0, 0, 15.8), .18)
    # The pipe goes down through a wellhead with its valves.
    m.strut((0, 0, 0), (0, 0, 15), .12)
    m.drum([(.6, .8), (.6, .88), (.36, .92), (.36, 1.15), (.46, 1.15), (.46, 1.26), (.3, 1.3), (.3, 1.65), (.42, 1.65), (.42, 1.77), (.16, 1.82)],
           paint="oxide", sides=12)
    for turn in range(0, 360, 60):
        m.tube(.035, .2, around(.39, turn + 30, 1.2), "steel", "z", 6, 0)
    for x in (-1, 1):
        m.tube(.13, .9, (x * .7, 0, 1.47), "oxide", "x", 10)
        m.tube(.21, .08, (x * .5, 0, 1.47), "graphite", "x", 12)
        m.tube(.04, .34, (x * .8, .2, 1.47), "steel", "y", 6)
        m.lathe([(.2, -.02), (.2, .02), (.15, .02), (.15, -.02)], (x * .8, .38, 1.47), "yellow", "y", 12)
        m.box((.34, .03, .03), (x * .8, .38, 1.47), "yellow", 0)
        m.pipe([(x * 1.1, 0, 1.47), (x * 1.4, 0, 1.47), (x * 1.4, 0, .6)], .13, "oxide")
    m.drum([(.3, 4), (.6, 4.4), (.6, 6), (.3, 6.4)], paint="shell", sides=8)
    m.gallery(1.9, 9.6, sides=4)
    pump_house(m)
    return stencils


def pump_house(m):
    """An engine under a hood, which turns a winch."""
    m.box((2.7, 1.5, .2), (0, -2, .88), "graphite", .03)
    m.plate([(-.66, .95), (-.72, 1.75), (-.5, 2.1), (.5, 2.1), (.66, 1.75), (.66, .95)], 1.5, (-.5, -2, 0), "shell", bevel=.04)
    m.box((.1, 1.46, 1), (-.5, -2, 1.46), "petrol", .01)
    for x in (-.88, -.12):
        m.vent((.56, .1, .6), (x, -2.7, 1.4), (0, 0, 180), 6)
        m.vent((.56, .1, .6), (x, -1.33, 1.4), slats=6)
    m.tube(.08, .5, (-.95, -2, 2.3), "graphite", "z", 8)
    m.tube(.12, .3, (-.95, -2, 2.3), "oxide", "z", 8)
    m.lathe([(.46, -.36), (.46, -.3), (.26, -.28), (.26, .28), (.46, .3), (.46, .36)], (.82, -2, 1.5), "yellow", "x", 14)
    m.tube(.34, .5, (.82, -2, 1.5), "graphite", "x", 14, 0)
    for x in (.36, 1.28):
        m.plate([(-.4, .95), (-.14, 1.64), (.14, 1.64), (.4, .95)], .08, (x, -2, 0), "graphite", bevel=.01)
    m.bar((.82, -1.72, 1.7), (.1, -.3, 14.8), .03, "steel")
    m.lamp((.6, .08, .1), (.82, -2.76, .9), (0, 0, 180))


def cut_roof():
    """It covers 8 m of a cut that is 10 m wide, and carries a belt. Its origin is on the floor."""
    m = Works("cut_roof", .04, 512)
    m.mirrored()
    for y in (-3, 3):
        m.plate([(4.3, -1), (4.3, 4.4), (3.2, 5.6), (0, 5.6), (0, 6.1), (3.6, 6.1), (4.8, 4.7), (4.8, -1)], .4, (0, y, 0), "oxide", "y")
    m.box((3.1, 7.2, .14), (2.9, 0, 6.25), "shell dim", turn=(0, 6, 0))
    for y in (-2.4, -.8, .8, 2.4):
        m.box((3.1, .14, .14), (2.9, y, 6.36), "grey", 0, (0, 6, 0))
    m.box((.2, 8, .6), (1, 0, 6.5), "yellow")
    m.box((.2, 1.4, .1), (2.2, 0, 6.15), "glow", 0)
    m.mirrored(False)
    m.box((1.9, 8, .3), (0, 0, 6.4), "rubber")
    for number, y in enumerate((-2.8, -.6, 1.1, 2.9)):
        m.rock((1.1, 1.2, .8), (0, y, 6.75), number, "canvas", 12, 0)
    return m


watchtower().export(has_levels=False)
launch_tower().export()
for make in (great_rocket, crane, cut_roof):
    export(make())
derrick().export()
