"""Zephyr's plants are stalks that carry light."""

import numpy as np

from forms import around, bow, circle, spread, write_form
from trunks import trunk

TEAL, WINE, CORAL, CREAM = (.02, .2, .2), (.16, .02, .035), (.62, .1, .08), (.8, .56, .34)


def cap(form, radius):
    """Gills that glow below, and a scalloped roof."""
    sides = 40 if form.is_fine else 20
    ribs = np.arange(sides) % 2
    # Its radius, its height, how deep the ribs are, its colour and its glow.
    profile = [(.05, -.26, 0, CREAM, .55), (.22, -.1, .03, (.5, .2, .05), .74), (.7, -.02, .05, (.5, .1, .02), .56), (1, .02, .03, CORAL, .36),
               (.8, .1, .012, CORAL, .25), (.4, .15, 0, (.75, .2, .08), .28), (0, .16, 0, (.8, .36, .14), .3)]
    profile = profile if form.is_fine else [profile[ring] for ring in (0, 1, 3, 6)]
    points = [np.column_stack([circle(wide * radius, sides) * (1 - ribs * deep)[:, None], (up + ribs * deep) * radius]) for wide, up, deep, _, _ in profile]
    faces = [(first + step, first + (step + 1) % sides, first + sides + (step + 1) % sides, first + sides + step)
             for first in range(0, sides * (len(profile) - 1), sides) for step in range(sides)]
    form.add("Light", np.concatenate(points), faces, np.repeat([row[3] for row in profile], sides, 0),
             np.concatenate([glow - ribs * deep * 5 for _, _, deep, _, glow in profile]), is_round=True)


def stem(form, path, wide, radius):
    """Barked from its ribbed foot up to its cap, whose light makes it ever paler. There it is round and widens into the gills."""
    path = np.concatenate([path[:1], path[:1] * .75 + path[1:2] * .25, path[1:14], path[14:21:2], path[-1:] + (0, 0, radius * .03)])
    radii = np.append(spread([wide[0] * 1.5, *wide[:3], wide[3] * 1.1], len(path) - 1), radius * .12)
    colours = [(.05, .1, .12), (.2, .2, .17), (.5, .38, .24), (.95, .68, .42), (1, .8, .5)]
    points, faces, tones, places = trunk(path, radii, colours, 6, [.11, .11, .11, .08, 0])
    form.add("Bark", points, faces, tones, places=places, is_round=True)


def parasols(*members):
    def build(form):
        for top, radius in members:
            path = bow(top, .45, 22 if form.is_fine else 3) - (0, 0, .3)
            wide, colours = np.multiply((.13, .07, .05, .05, .07), radius), [(.03, .06, .07), (.2, .14, .11), CREAM]
            if form.is_fine:
                stem(form, path, wide, radius)
            else:
                form.stalk(path, wide, colours, [0, 0, .1, .4])
            with form.placed(path[-1] + (0, 0, radius * .2), (-top[1] * 5, top[0] * 5, 0)):
                cap(form, radius)
    return build


def rosette(form, long):
    for turn in range(0, 360, 45 if form.is_fine else 120):
        tip = np.array(around(long, turn + form.any(-15, 15), long * form.any(.4, .9)))
        form.face("Light", [(0, 0, -.1), tip * .5 + around(long * .13, turn - 90), tip, tip * .5 + around(long * .13, turn + 90)],
                  [TEAL, TEAL, (.1, .42, .36), TEAL])


def bulb(form, at, size, colours, glow):
    profile = [(0, -1.3), (.5, -.8), (.95, -.1), (1, .35), (.6, .85), (0, 1)] if form.is_fine else [(0, -1.3), (.95, -.1), (.75, .7), (0, 1)]
    with form.placed(at, scale=size):
        form.lathe("Light", profile, 8 if form.is_fine else 6, colours, glow, True)


def kite_pods(form):
    rosette(form, .8)
    for top, size in (((.9, .2, 5.6), .33), ((.3, -.4, 4.5), .28), ((-.3, .3, 3.3), .36)):
        form.stalk(bow(top, .6, 6 if form.is_fine else 3), [.03, .014], [TEAL, WINE])
        bulb(form, np.add(top, (0, 0, size)), size, [CREAM, CORAL, WINE], [.85, .5, .25, .1])


def lantern_reed(form):
    rosette(form, .6)
    for turn, far, high in ((10, .7, 2.1), (140, .5, 1.6), (250, .45, 1.1), (70, .4, .8)):
        path = bow(around(far, turn, high), 1.5, 8 if form.is_fine else 4)
        form.stalk(path, [.024, .01], [WINE, CORAL])
        bulb(form, path[-1] - (0, 0, .1), (.075, .075, -.11), [CREAM], [.6, .85, .9])


def glow_pipes(form):
    for number in range(9 if form.is_fine else 4):
        high, far = 1 - number * .075, number ** .5 * .15
        with form.placed(around(far, number * 137, -.05), (0, far * 45, number * 137), high):
            profile = [(.085, 0), (.1, .3), (.065, .65), (.08, .85), (.135, 1), (0, .93)] if form.is_fine else [(.1, 0), (.07, .7), (.13, 1), (0, 1)]
            form.lathe("Light", profile, 7 if form.is_fine else 4, [(.01, .07, .09), TEAL, (.08, .4, .36), CREAM, CREAM], [0, 0, 0, .15, .62, .9], True)


def coral_grass(form):
    """A whole bed of it, in tufts."""
    for tuft in range(46):
        middle, high = np.array(around(tuft ** .5 * .26, tuft * 137.5 + form.any(-25, 25), -.04)), form.any(.3, .62) * (1 - tuft / 130)
        for blade in range(9):
            turn, tone = form.any(0, 360), form.any(.75, 1.25)
            foot, aside = middle + around(form.any(0, .16), turn), np.array(around(.02 if form.is_fine else .04, form.any(0, 360)))
            tip = foot + around(high * form.any(.2, .7), turn, high * form.any(.7, 1.1)) + (.1, 0, 0)
            if form.is_fine or blade < 3:
                form.face("Light", [foot - aside, foot + aside, tip], np.multiply([(.34, .04, .06)] * 2 + [(.85, .27, .2)], tone), [.08, .08, .27])


write_form("parasol1", parasols(((-.9, .3, 6), 2.1), ((1.7, -.4, 4.7), 1.7), ((-1.2, -1.1, 2.6), 1)))
write_form("parasol2", parasols(((1, .4, 7.2), 2.7), ((-1.2, .6, 3.8), 1.2)))
for plant in (kite_pods, lantern_reed, glow_pipes, coral_grass):
    write_form(plant.__name__, plant)
