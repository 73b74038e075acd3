"""Zephyr's rocks have grown: basalt in columns under moss, and perovskite in stepped cubes that all lean one way."""

import math

import numpy as np

from basalt_plan import CLUSTERS, PITCH, PLACES, TALL
from forms import around, circle, write_form

BASALT, BARE, MOSS = np.array((.075, .1, .16)), np.array((.15, .195, .27)), np.array((.25, .075, .1))
LEAN = (0, 17, 0)


def column(form, at, radius, height, mossy=.45, foot=-.4):
    tone, has_moss = form.any(.75, 1.3), form.any(0, 1) < mossy
    cap, side = (MOSS if has_moss else BARE) * form.any(.8, 1.2), BASALT * tone
    drips, joint = np.array([form.any(.08, .3) for _ in range(6)]), form.any(.35, .75)

    def ring(share, up):
        return np.column_stack([circle(radius * share, 6) + at, np.broadcast_to(up, 6)])
    if not form.is_fine:
        lip = height - (drips + .07) * min(radius, 3) * (has_moss and form.is_seen)
        form.skin("Stone", [ring(1, foot), ring(1, lip)], [side * .6, side * 1.25])
        if has_moss and form.is_seen:
            form.skin("Stone", [ring(1, lip), ring(1, height)], [cap * .6, cap])
        return form.face("Stone", ring(1, height), cap)
    worn, joint = .07 * min(radius, 1), foot + (height - foot) * joint
    lip = height - worn - drips * min(radius, 1) * (1 if has_moss else .2)
    form.skin("Stone", [ring(.99, foot), ring(.99, joint - .03), ring(.94, joint)], [side * .55, side * .95, side * .5])
    form.skin("Stone", [ring(.94, joint), ring(.97, joint + .03), ring(.97, lip)], [side * .5, side * 1.1, side * 1.3])
    form.skin("Stone", [ring(.97, lip), ring(.97, height - worn), ring(.88, height)], [cap * .6, cap, cap * 1.25])
    form.face("Stone", ring(.88, height), cap)


def cluster(shares):
    def build(form):
        for at, share in zip(PLACES, shares):
            if share:
                column(form, at, PITCH / math.sqrt(3), share * TALL)
    return build


def mound(pitch, reach, height_at, mossy=.45, foot=-.4):
    """Columns out to that reach, as high as `height_at` says for the share of it."""
    def build(form):
        for row, step in np.ndindex(15, 15):
            at = np.array([(row - 7) * math.sqrt(3) / 2, step - 7 + (row - 7) / 2]) * pitch
            far = math.hypot(at[0], at[1] * 1.2) / reach
            if far < form.any(.85, 1.05):
                column(form, at, pitch / math.sqrt(3), height_at(far) * form.any(.72, 1.15), mossy, foot)
    return build


def cube(form, at, size, hoppers=.6):
    """A hopper is a face that sinks in by steps."""
    square = np.array([(-1, -1), (1, -1), (1, 1), (-1, 1)])
    for turn in [(0, 0, 0), (180, 0, 0)] + [(90, 0, quarter) for quarter in range(0, 360, 90)]:
        is_hopper = form.any(0, 1) < hoppers
        steps = [(1, 1), (.9, 1), (.7, .93), (.62, .93), (.4, .68)] if is_hopper and form.is_fine and turn[0] < 180 else [(1, 1)]
        points = [(*corner * wide, out) for wide, out in steps for corner in square]
        faces = [(ring + side, ring + (side + 1) % 4, ring + 4 + (side + 1) % 4, ring + 4 + side)
                 for ring in range(0, len(points) - 4, 4) for side in range(4)] + [range(len(points) - 4, len(points))]
        with form.placed(at, turn, size / 2):
            form.add("Crystal", points, faces, (1, 1, 1),
                     places=[(x * .247 + (.25 if is_hopper else .75), y * .495 + .5) for x, y, _ in points])


def spire(form, at, size, count, buds=2):
    place = np.array(at, float)
    for number in range(count):
        cube(form, place, size, .35)
        for _ in range(buds if number < count - 3 else 0):
            cube(form, place + around(size * .56, form.any(0, 360), size * form.any(-.15, .4)), size * form.any(.36, .55), .6)
        place += (form.any(-.08, .08) * size, form.any(-.08, .08) * size, size * .72)
        size *= form.any(.72, .8)


def spires(*members):
    def build(form):
        for x, y, size, count in members:
            with form.placed((x, y, 0), LEAN), form.placed(turn=(0, 0, 28)):
                spire(form, (0, 0, size * .25), size, count)
    return build


def hoppers(form):
    for far, size in [(0, 1.5), (1.05, .85), (1, .7), (1.2, .55), (1.3, .45), (1.45, .35)]:
        with form.placed(around(far, size * 900, size * .3), LEAN), form.placed(turn=(0, 0, 28)):
            cube(form, (0, 0, 0), size, 1)


def heart(form):
    with form.placed(turn=(45, -35.26, 0)):
        cube(form, (0, 0, 0), 13, 1)
        for corner in np.ndindex(2, 2, 2):
            for far, size in ((6.2, 5), (9, 2.6)):
                cube(form, (np.array(corner) * 2 - 1) * far, size, 1)


def rubble(form):
    for number, size in enumerate((.5, .28, .22, .16, .13, .1)):
        with form.placed(around(.55 + number * .14 if number else 0, number * 137), (form.any(-25, 25), form.any(-25, 25), form.any(0, 60)), size):
            profile = [(.9, -.6), (1, .3), (.75, .62), (0, .68)] if form.is_fine else [(1, -.5), (.8, .6), (0, .68)]
            if form.is_fine or number < 2:
                form.lathe("Stone", profile, 6, [BASALT, BARE, BARE * 1.3])


for number, shares in enumerate(CLUSTERS, 1):
    write_form(f"basalt{number}", cluster(shares), "Stone")
write_form("basalt_stack", mound(1.35, 2.3, lambda far: 8 - 7 * far), "Stone")
write_form("basalt_terrace", mound(1.15, 3.3, lambda far: 3.2 - 2.8 * far), "Stone")
write_form("basalt_mesa", mound(9, 48, lambda far: 44 * min(1, 1.75 - 1.6 * far), .9, -12), has_levels=False)
write_form("basalt_rubble", rubble)
write_form("crystal_spire1", spires((0, 0, 4.6, 6), (-3.4, 1, 2.4, 4), (3, -1.4, 2.8, 4)), "Crystal")
write_form("crystal_spire2", spires((0, 0, 3.8, 7), (1.2, 2.8, 2.6, 3)), "Crystal")
write_form("crystal_range", spires((0, 0, 26, 7), (-27, 8, 18, 6), (26, -8, 20, 5), (-48, -4, 12, 4), (48, 6, 13, 5)))
write_form("crystal_hoppers", hoppers, "Crystal")
write_form("crystal_heart", heart, has_levels=False)
