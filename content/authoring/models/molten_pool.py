"""A pool of molten stone between broken columns, and the crust that drifts on it. Both have a radius of 1, but are as
high as they are in a pool of 7 m."""

import math

import numpy as np

from forms import circle, inset, write_form

# TILE is the width of the crust's picture.
RADIUS, TILE = 7, 3
SKIN, STONE = np.array((.13, .11, .12)), np.array((.13, .12, .15))


def flattened(build):
    def drawn(form):
        with form.warped(lambda points: points / (RADIUS, RADIUS, 1)):
            build(form)
    return drawn


def cut(outline, middle, normal):
    """The part of an outline that lies before a line."""
    before = (outline - middle) @ normal
    kept = []
    for here, there, near, far in zip(outline, np.roll(outline, -1, 0), before, np.roll(before, -1)):
        if near >= 0:
            kept.append(here)
        if (near >= 0) != (far >= 0):
            kept.append(here + (there - here) * near / (near - far))
    return np.array(kept).reshape(-1, 2)


def floes(form, count, apart):
    """The outlines of plates that fill the pool."""
    seeds = []
    while len(seeds) < count:
        at = np.array((form.any(-1, 1), form.any(-1, 1))) * RADIUS
        room = apart * (.55 + .6 * np.hypot(*at) / RADIUS)
        if np.hypot(*at) < RADIUS and all(np.hypot(*(at - other)) > room for other in seeds):
            seeds.append(at)
        elif form.any(0, 1) < .004:
            apart *= .97
    for at in seeds:
        outline = circle(RADIUS * 1.02, 36)
        for other in seeds:
            if other is not at:
                outline = cut(outline, (at + other) / 2, at - other)
        yield at, torn(outline) if form.is_fine else outline


def torn(outline):
    """With bends in its edges, at which a neighbour has the same ones."""
    middles = (outline + np.roll(outline, -1, 0)) / 2
    bends = np.column_stack([np.sin(middles @ (7.3, 11.9)), np.sin(middles @ (13.1, -5.7))])
    spans = np.linalg.norm(np.roll(outline, -1, 0) - outline, axis=1, keepdims=True)
    return np.stack([outline, middles + bends * np.minimum(spans, 1) * .13], 1).reshape(-1, 2)


def pool(form):
    """Hottest in the middle, and with broken columns all around."""
    rings, sides = (9, 40) if form.is_fine else (4, 20)
    glows = []
    for far in np.linspace(1.05, 0, rings):
        swell = np.sin(np.linspace(0, 2 * math.pi, sides, endpoint=False)[:, None] * (3, 5, 8) + (far * 9, far * 5, 2)).sum(1)
        glows.append(np.clip(.78 - .16 * far + swell * .03, 0, 1))
    points = np.concatenate([np.column_stack([circle(RADIUS * far, sides), np.zeros(sides)]) for far in np.linspace(1.05, 0, rings)])
    faces = [(ring * sides + step, ring * sides + (step + 1) % sides, (ring + 1) * sides + (step + 1) % sides, (ring + 1) * sides + step)
             for ring in range(rings - 1) for step in range(sides)]
    form.add("Light", points, faces, (0, 0, 0), np.concatenate(glows), is_round=True)
    for far, size, high, count in ((RADIUS + .12, .42, .2, 52), (RADIUS + .62, .5, .3, 50)):
        for number in range(count):
            turn, out = 360 * (number + form.any(-.25, .25)) / count, form.any(-.14, .16)
            wide, tall, tone = size * form.any(.75, 1.25), high * form.any(.1, 1.5), form.any(.7, 1.35)
            if form.any(0, 1) < (.03 if high < .25 else .14):
                continue
            at = circle(far + out, 2, turn, turn + 1)[0]
            with form.placed((*at, 0), (form.any(-9, 9), form.any(-9, 9), form.any(0, 60))):
                form.lathe("Stone", [(wide, -.5), (wide, tall - .04), (wide - .05, tall), (0, tall + .01)] if form.is_fine else [(wide, -.5), (wide, tall), (0, tall)],
                           6, [STONE * (1.5, .6, .4) * tone, STONE * tone, STONE * 1.5 * tone, STONE * 1.2 * tone])


def crust(form):
    """Thick plates near the rim, thin and torn ones in the middle."""
    for at, outline in floes(form, 104, 1.5):
        far = np.hypot(*at) / RADIUS
        if form.any(0, 1) > .5 + far * 1.2 or len(outline) < 3:
            continue
        gap, thick = .02 + .2 * (1.15 - far) * form.any(0, 1) ** 2, .05 + .07 * far
        shore, top = inset(outline, gap), inset(outline, gap + .05 + .05 * (1 - far))
        span = np.linalg.norm(outline - at, axis=1).min()
        if span < gap + .2:
            continue
        tone = SKIN * form.any(.6, 1.5)
        form.skin("Light", [np.insert(shore, 2, .01, 1), np.insert(top, 2, thick, 1)], [(0, 0, 0)], [.62, .1])
        points = np.vstack([np.insert(top, 2, thick, 1), (*at, thick + form.any(-.01, .07))])
        count = len(top)
        colours = np.repeat([tone * (1.7, .8, .6), tone * 1.2], [count, 1], 0)
        form.add("Stone", points, [(step, (step + 1) % count, count) for step in range(count)], colours, places=points[:, :2] / TILE + at)


write_form("molten_pool", flattened(pool))
write_form("molten_crust", flattened(crust))
