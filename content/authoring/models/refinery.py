"""Tanks, pipes and the stills of a refinery."""

from framing import around
from hard_export import export
from quarters import Quarters
from stencils import Stencils
from works import Works


def storage_tank():
    m = Works("storage_tank", .05)
    m.drum([(4.9, -1), (4.9, .35), (4.6, .55)], paint="concrete", sides=24)
    m.drum([(4.4, .4), (4.4, 7.4), (4.1, 8.1), (2.6, 8.9), (.9, 9.2)], sides=24)
    m.band(4.44, 5.2, 6.5, sides=24)
    m.band(4.44, 4.75, 4.95, paint="yellow", sides=24)
    for height in (.5, 7.2):
        m.band(4.52, height, height + .3, paint="graphite", sides=24)
    for angle in range(30, 390, 60):
        m.plate([(4.35, .4), (4.35, 7.4), (4.62, 7.2), (4.62, 2.6), (5.05, 1.2), (5.05, .3)], .4, paint="grey", turn=(0, 0, angle))
    m.drum([(1, 9), (1, 9.6), (.7, 9.8)], paint="graphite", sides=10)
    m.beacon((0, 0, 9.8), .16)
    m.pipe([(0, 0, 9.4), (0, -5, 9.4), (0, -5, -.5)], .26, "oxide")
    m.pipe([(1.2, 4.2, 1.5), (1.2, 5.4, 1.5), (1.2, 5.4, -.6)], .3)
    m.box((1.2, .5, 1.5), (-.8, 4.45, 1.5), "graphite")
    m.lamp((.7, .1, .14), (-.8, 4.72, 1.95))
    steps = [around(4.95, 75 + step * 11, .6 + step * .72) for step in range(10)]
    m.railing([around(5.3, 75 + step * 11, .6 + step * .72) for step in range(10)])
    for a, b in zip(steps, steps[1:]):
        m.bar(a, b, .42)
    stencils = Stencils(m)
    stencils.number("front", (0, 3.6), 1.3, "04")
    return stencils


def still(m, at, radius, height, galleries):
    m.drum([(radius * 1.35, -1), (radius * 1.3, 1.2), (radius, 2.6)], at, "grey")
    m.drum([(radius, 2), (radius, height * .62), (radius * .78, height * .68), (radius * .78, height - 1), (radius * .3, height)], at)
    m.band(radius * .8, height * .8, height * .9, at)
    m.band(radius * 1.02, height * .2, height * .24, at, "yellow")
    for share in galleries:
        m.gallery(radius + 1, height * share, at)
        m.box((.5, .3, .3), (at[0], at[1] + radius * .9, height * share + 2), "glow", 0)
    m.pipe([(at[0], at[1], height - .5), (at[0], at[1], height + 1.2), (at[0] + radius + 1.3, at[1], height + 1.2),
            (at[0] + radius + 1.3, at[1], 0)], .3, "oxide")


def stills():
    m = Quarters("stills", .08)
    still(m, (-4.5, -1, 0), 2.3, 27, (.36, .58, .76))
    still(m, (3, -2, 0), 1.7, 19, (.45, .72))
    m.box((13, 5, 5.6), (-.5, 4.2, 1.8), "shell", .25, top=(.95, .8))
    m.box((13.3, 5.3, 1.8), (-.5, 4.2, -.1), "graphite")
    m.box((11, 3.4, .4), (-.5, 4.2, 4.7), "petrol")
    m.windows((-2.5, 6.38, 3.1), 5, (.9, .6), 1.25)
    m.box((2, .9, 3.4), (3.6, 6.5, 1.7), "grey")
    m.door((3.6, 6.95, .82), (1.1, 2.05))
    m.lamp((1.3, .1, .14), (3.6, 7, 3.14))
    for step in (0, 1):
        m.box((1.7, .4, 1.2), (3.6, 7.5 - step * .4, -.2 + step * .36), "concrete")
    for x in (-4, -1, 2):
        m.drum([(.8, 4.8), (.8, 5.6), (.6, 5.7)], (x, 4.2, 0), "grey", 10)
    for height in (8, 10.6):
        m.pipe([(-4.5, 0, height), (-4.5, 2.4, height), (3, 2.4, height), (3, -1, height)], .36)
    m.truss((9.5, -2, -1), (9.5, -2, 30), 3.4, 1.2, 10, .22, "oxide")
    for number in range(6):
        m.band(.42, number * 5.7, number * 5.7 + 5.7, (9.5, -2, 0), ("shell", "oxide")[number % 2], 8)
    m.drum([(.45, 34), (.75, 34.5), (.7, 35.2)], (9.5, -2, 0), "graphite", 8)
    return m


def pipe_rack():
    """8 m long, along y."""
    m = Works("pipe_rack", .025, 512)
    for x, radius, paint in ((-.62, .36, "shell"), (.15, .24, "oxide"), (.7, .2, "petrol")):
        m.lathe([(radius, -4), (radius, 4)], (x, 0, 1.05 + radius), paint, sides=10)
        m.lathe([(radius * 1.25, -4), (radius * 1.25, -3.8)], (x, 0, 1.05 + radius), sides=10)
    for y in (-2, 2):
        m.box((2.3, .24, .2), (0, y, .95), "graphite")
        m.box((1.9, .5, 1.9), (0, y, -.1), "concrete", top=(.7, .7))
    return m


storage_tank().export(has_levels=True)
stills().export()
export(pipe_rack(), has_levels=True)
