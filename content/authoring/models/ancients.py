"""What the ancients of Zephyr built: cleft blades, rings that float, and script of light."""

import math

import numpy as np

from forms import circle, cut, inset, write_form

STONE, PALE, DARK = np.array((.075, .19, .24)), np.array((.21, .31, .34)), np.array((.025, .06, .085))
GOLD, BLACK, FLOOR = (.85, .5, .1), (0, 0, 0), np.array((.46, .55, .5))
SIGNS = [[circle(.3, 9, -90, 269.9), [(0, .3), (0, .5)], [(0, -.3), (0, -.5)], [(0, -.03), (0, .03)]],
         [[(0, -.5), (0, -.3), (.28, 0), (0, .3), (0, .5)], [(0, -.3), (-.28, 0), (0, .3)]],
         [[(0, -.5), (0, .5)], *([(0, up), (.3, up + .2)] for up in (-.3, -.05, .2))],
         [[(0, -.5), (0, .5)], circle(.3, 5, 200, 340) + (0, .15)]]


def script(form, x, z, size, count, y):
    """A column of signs, upwards from that place."""
    for number, sign in enumerate(form.dice.choices(SIGNS, k=count)):
        for stroke in sign if form.is_fine else sign[:1]:
            form.line(np.array(stroke) * size + (x, z + (number + .5) * size), size * .075, y)


def gem(form, at, radius, tall):
    """No two neighbouring faces shine alike, or it would be one white patch."""
    girdle = np.insert(circle(radius, 6), 2, 0, 1)
    with form.placed(at):
        for side, shine in enumerate((.92, .66, .8, .6, .86, .7)):
            left, right = girdle[side], girdle[(side + 1) % 6]
            form.face("Light", [left, right, (0, 0, tall)], BLACK, [shine, shine, shine - .08])
            form.face("Light", [right, left, (0, 0, -tall)], BLACK, [shine - .1, shine - .1, shine - .2])


def amber(form, foot, top, half):
    """A long cut stone in a golden setting, on a face that looks towards +x. As no two of its facets shine alike, it
    has a shape from near."""
    up, aside, out = top - foot, np.array((0, half, 0)), np.array((.1, 0, 0))
    low, high, ridge_low, ridge_high = foot + up * .14, top - up * .14, foot + up * .24 + out, top - up * .24 + out
    foot, top, setting = foot + up * .05, top - up * .05, out * .06
    if not form.is_seen:
        return
    form.face("Stone", [foot - aside * 1.25, foot + aside * 1.25, top + aside * 1.25, top - aside * 1.25] + setting, GOLD)
    for way, dim in ((-1, 0), (1, .1)):
        edge, facets = aside * way, [([low, high, ridge_high, ridge_low], (.6, .66, .88, .8)), ([foot, low, ridge_low], (.5, .54, .7)),
                                     ([high, top, ridge_high], (.74, .7, .95))]
        for corners, shine in facets:
            points = [corner + edge * (corner is low or corner is high) + setting * 1.5 for corner in corners]
            form.face("Light", points[::way], BLACK, (np.array(shine) - dim)[::way])


def narrowing(by):
    """Thinner by that share for each metre of height."""
    return lambda points: points * np.column_stack([np.ones(len(points)), 1 - points[:, 2] * by, np.ones(len(points))])


def cleft_blade(form, courses, outer, gap, eye, tips, depth, bevel):
    """Two halves around an eye, which is (height, radius). `outer` gives the half width at a height."""
    def inner(z):
        return max(gap, math.sqrt(max(eye[1] ** 2 - (z - eye[0]) ** 2, 0)))
    for side, tip in zip((-1, 1), tips):
        with form.placed(scale=(side, 1, 1)):
            for low, high in zip(courses, courses[1:]):
                is_cut = high > eye[0] - eye[1] and low < eye[0] + eye[1]
                steps = 2 + is_cut * round((high - low) / eye[1] * (3 if form.is_fine else 1))
                form.slab([(outer(low), low), (outer(high), high)] + [(inner(z), z) for z in np.linspace(high, low, steps)], depth, STONE, bevel)
            top = courses[-1]
            form.slab([(gap, top), (outer(top), top), (outer(top) * .82, top + (tip - top) * .4), (gap, tip)], depth, STONE, bevel)


def monolith(form):
    form.lathe("Stone", [(1.9, -1), (1.9, .2), (1.75, .3), (1.55, .3), (1.5, .5), (0, .5)], 14 if form.is_fine else 6, [DARK, STONE, STONE])
    with form.warped(narrowing(.055)):
        cleft_blade(form, [.4, 2.2, 6.1, 7.9], lambda z: 1.25 - .055 * z, .07, (7, .56), (10.2, 9.1), 1.2, .05)
        form.box((0, 0, .5), (.13, 1.1, 5.9), BLACK, paint="Light", glow=.85)
        for side in (-1, 1):
            form.box((side * .63, 0, 2.1), (1.1, 1.27, .18), GOLD)
            script(form, side * .52, 2.7, .72, 4, .615)
    gem(form, (0, 0, 7), .3, .42)


def arc(inner, outer, start, end, steps=3):
    return np.vstack([circle(outer, steps, start, end), circle(inner, steps, start, end)[::-1]])


def gate(form):
    """10 m between its feet."""
    for side in (-1, 1):
        with form.placed((0, 0, 3), scale=(side, 1, 1)):
            form.box((6.5, 0, -5), (3.4, 2.6, 3.2), STONE, .1)
            for start, outer in ((-22, 7.9), (4, 7.5), (30, 7.3)):
                form.slab(arc(5.3, outer, start, start + 26), 2, STONE, .09)
            form.slab([*circle(7.3, 2, 56, 68), (.7, 9.8 + side * .6), *circle(5.3, 3, 56, 83)[::-1]], 2, STONE, .09)
            form.slab(arc(5.2, 5.32, -18, 80, 10), .5, BLACK, paint="Light", glow=.85)
            form.slab(arc(5.6, 5.85, -18, 42, 7), 2.12, GOLD)
            script(form, 6.65, -1.2, .8, 3, 1.02)
    gem(form, (0, 0, 9.3), .42, 1)


def pylon(form):
    """A claw that bends towards +x."""
    def edges(z):
        middle, wide = .034 * (z - 3.2) ** 2 - .35, .95 * (1 - (z / 10.05) ** 2.4)
        return middle - wide, middle + wide
    form.box((0, 0, -1), (2.7, 1.6, 1.35), STONE * .8, .08)
    courses = np.linspace(.3, 10, 8)
    with form.warped(narrowing(.08)):
        for low, high in zip(courses, courses[1:]):
            (a, b), (c, d) = edges(low), edges(high)
            form.slab([(a, low), (b, low), (d, high), (c, high)], 1, STONE * 1.25, .04)
            amber(form, np.array((b, 0, low)), np.array((d, 0, high)), .19)
            form.slab([(a - .05, low + .1), (a, low + .1), (c, high - .1), (c - .05, high - .1)], .35, GOLD)
    script(form, -.25, 1.8, .55, 2, .44)


def stair(form):
    """It rises 3 m in 10 m, from its origin on, and is 10 m wide."""
    # Low steps hardly leave the slope on which one walks, and on which marks lie.
    count = 32
    with form.placed(turn=(0, 0, 90)):
        if form.is_seen:
            # From above, only their tones tell them apart.
            joined = 1 if form.is_fine else 2
            deep, high = 10 / count * joined, 3 / count * joined
            for number in range(count // joined):
                foot = number * high - .07 * (joined - 1)
                form.box(((number + .5) * deep, 0, foot - .5), (deep, 10, high + .51), PALE * (1.12, .8)[number % 2], .025)
                if number * joined % 4 == 4 - joined:
                    form.box((number * deep, 0, foot + .05), (.02, .5, .09), BLACK, paint="Light", glow=.8)
        else:
            form.slab([(-.4, -.5), (10, -.5), (10, 3.02), (9.7, 3.02), (-.4, 0)], 10, PALE)
        for side in (-1, 1):
            with form.placed((0, side * 5.6, 0)):
                # Where one flight follows another, their sides are one.
                foot = 1 if form.is_seen else .5
                form.slab([(-.4, -3), (10, -3), (10, 4), (8.8, 4.3), (.4, 1.3), (-.4, foot)], 1.3, STONE, .08)
                form.line([(.6, .9), (8.8, 3.8)], .08, .665, .75)


def tooth_wall(form):
    for x, high in ((-1.5, 1.5), (0, 2.1), (1.5, 1.7)):
        with form.placed((x, 0, 0)), form.warped(narrowing(.16)):
            form.slab([(-.75, -.6), (.75, -.6), (.72, high - .5), (0, high), (-.72, high - .5)], .8, STONE, .05)
            script(form, 0, high - 1.05, .5, 1, .415)
    form.box((0, 0, .2), (4.56, .82, .11), GOLD)


def light_well(form):
    sides = 12 if form.is_fine else 6
    form.lathe("Stone", [(.9, -.4), (.9, .15), (.5, .3), (.32, .7), (.8, 1.15), (.85, 1.3), (.68, 1.3), (.66, 1.2)], sides, [STONE * .7, STONE, STONE * 1.4])
    form.lathe("Light", [(.68, 1.24), (0, 1.24)], sides, [BLACK], [.7, 1])
    gem(form, (0, 0, 2), .2, .5)
    with form.placed((0, 0, 1.95), (12, 0, 0)):
        form.lathe("Light", [(.52, 0), (.56, -.03), (.6, 0), (.56, .03), (.52, 0)], sides * 2, [GOLD], [.55])


def ring(form):
    """It lies level, 20 m across."""
    with form.placed(turn=(90, 0, 0)):
        for start in range(0, 360, 30):
            is_clasp = start % 90 == 0
            form.slab(arc(8.6, 10.5 if is_clasp else 10, start, start + 30, 4), 1.9 if is_clasp else 1.3, STONE * 1.2, .1)
            form.slab(arc(8.45, 8.62, start + 2, start + 28, 4), .6, BLACK, paint="Light", glow=.95)
            if not is_clasp:
                form.slab(arc(9.98, 10.08, start + 1, start + 29, 4), .3, GOLD)


def flag(form, outline, height, colour, chipped=.3):
    """A stone of a floor. Feet have rounded its edges, and some have cracked."""
    colour = np.multiply(colour, form.any(.82, 1.15))
    pieces = [np.insert(outline, 2, height, 1)]
    if form.any(0, 1) < chipped:
        turn, middle = form.any(0, math.tau), pieces[0].mean(0) + (form.any(-.2, .2), form.any(-.2, .2), 0)
        pieces = [corners for part in cut([("", pieces[0])], np.array((math.cos(turn), math.sin(turn), 0)), middle, "", False) for _, corners in part]
    for piece in pieces:
        worn = np.insert(inset(piece[:, :2], .03), 2, height - form.any(0, .008), 1)
        form.skin("Stone", [piece - (0, 0, .03), worn], [colour * .35, colour * 1.15])
        form.face("Stone", worn, colour * [[form.any(.9, 1.1)] for _ in worn])


def seal(form):
    """An inlay in a floor, 9 m across."""
    form.lathe("Stone", [(4.6, -.3), (4.5, .05), (4.15, .05), (4.15, .03), (0, .03)], 40, [STONE, STONE, STONE, DARK, DARK])
    form.lathe("Stone", [(4.1, .06), (3.86, .06)], 40, [GOLD])
    for inner, outer, count, first in ((2.78, 3.8, 18, 0), (1.22, 2.5, 12, 7)):
        for number in range(count):
            start = first + number * 360 / count
            flag(form, arc(inner, outer, start + 14 / outer / 4, start + 360 / count - 14 / outer / 4, 3), .06, FLOOR if outer < 3 else FLOOR * .8)
    flag(form, circle(.98, 12), .06, FLOOR * .8, 0)
    with form.placed(turn=(90, 0, 0)):
        form.line(circle(1.1, 25, 0, 359.9), .12, .055, .72)
        for start in range(0, 360, 60):
            form.line(circle(2.64, 7, start, start + 52), .13, .055, .72)
            with form.placed(turn=(0, start + 30, 0)):
                for stroke in SIGNS[start // 60 % 2]:
                    form.line(np.array(stroke) * .62 + (0, 3.28), .05, .064, .6)


def filling(form, outline, depth):
    """For a wall below a roof. The view from above leaves out what is near it, and would look into a hollow wall.
    It begins above the floor, which goes on inside."""
    if form.is_seen:
        with form.warped(lambda points: points, flips=True):
            form.slab(outline, depth, BLACK)


def temple(form):
    """Its door is 9 m wide and 12 m high; its eye is at 44 m."""
    def outer(z):
        return 36 - .33 * z
    with form.warped(narrowing(.007)):
        cleft_blade(form, [-8, *range(4, 69, 4)], outer, 4.5, (44, 14), (92, 82), 10, .22)
        form.box((0, 0, 12), (9, 7, 3), STONE, .2)
        form.box((0, 0, 15), (9, 5, 14), DARK)
        for x in (-3, 0, 3):
            form.line([(x, 15.5), (x, 28.5)], 2.5, 2.55, .7)
        for side in (-1, 1):
            with form.placed(scale=(side, 1, 1)):
                filling(form, [(4.6, .1), (outer(0) - .1, .1), (outer(12) - .1, 12), (4.6, 12)], 9.8)
                form.line(circle(16, 22, -66, 66) + (0, 44), .7, 5.06)
                form.slab(arc(13.7, 14.6, -70, 70, 18) + (0, 44), 10.5, GOLD)
                form.line([(5.1, 0), (5.1, 28)], .4, 5.06)
                for inside in (1.6, 3.4):
                    form.slab([(outer(0) - inside - .8, 0), (outer(0) - inside, 0), (outer(67) - inside * .6, 67), (outer(67) - inside * .6 - .5, 67)], 10.5, GOLD)
                script(form, 12, 6, 5, 4, 5.06)
                script(form, 8, 60.5, 3.6, 3, 5.06)
    gem(form, (0, 0, 44), 2.4, 4.6)


def hall(form):
    """36 m by 64 inside and 11 high, with a door in the middle of each side and of the far end. The temple closes
    the near end. Its roof is at 12 m."""
    for side in (-1, 1):
        with form.placed(scale=(side, 1, 1)):
            for y in (-18.5, 18.5):
                form.box((20.5, y, -1), (5, 27, 12), DARK, .2)
                with form.placed((0, y, 0)):
                    filling(form, [(18.1, .1), (22.9, .1), (22.9, 10.5), (18.1, 10.5)], 26.8)
            form.box((14.5, 34, -1), (17, 4, 12), DARK, .2)
            with form.placed((0, 34, 0)):
                filling(form, [(6.1, .1), (22.9, .1), (22.9, 10.5), (6.1, 10.5)], 3.8)
            form.box((12.2, 2, 10.6), (22.4, 68, .5), DARK * .7)
            for y in range(-32, 36, 8):
                form.box((12.6, y, 11.1), (23.2, 8, .95), PALE, .08)
            for y in (-26, -17.5, -8.5, 8.5, 17.5, 26):
                with form.placed((0, y, 0)):
                    form.slab([(9.6, -1), (12.4, -1), (11.8, 7), (14, 10.6), (5.5, 10.6), (10, 7)], 1.8, DARK * 1.7, .1)
                    filling(form, [(9.7, .1), (12.3, .1), (11.7, 7), (10.1, 7)], 1.7)
                    form.line([(9.95, .4), (10.3, 7.1), (6.6, 10.2)], .12, .92)
                    script(form, 11.1, 1.8, .9, 4, .92)
                    form.box((0, 0, 9.9), (11, 1.2, 2.1), DARK * 1.5, .1)
                with form.placed((18, y, 0), (0, 0, 90)):
                    script(form, 0, 2.5, 1.9, 3, .04)
            form.box((.5, 2, 11.6), (1, 68, .45), PALE)
            form.box((.3, 2, 11.5), (.6, 68, .1), BLACK, paint="Light", glow=.7)


def pool(form):
    """Its radius is 1."""
    form.lathe("Water", [(1, 0), (.6, 0), (0, 0)], 24, [(1, 1, 1)], [.52, .72, .86])


for piece in (monolith, gate, pylon, stair, tooth_wall, light_well):
    write_form(f"ancient_{piece.__name__}", piece, "Stone")
for piece in (temple, hall):
    write_form(f"ancient_{piece.__name__}", piece, "Stone", has_levels=False)
for piece in (ring, seal):
    write_form(f"ancient_{piece.__name__}", piece, has_levels=False)
write_form("pool", pool, has_levels=False)
