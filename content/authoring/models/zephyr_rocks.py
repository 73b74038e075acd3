"""Zephyr's rocks have grown: basalt in columns under moss, and perovskite in stepped cubes that all lean one way."""

import math
import random

import numpy as np

from basalt_plan import CLUSTERS, PITCH, PLACES, TALL
from forms import around, circle, cut, write_form

BASALT, BARE, MOSS = np.array((.075, .1, .16)), np.array((.15, .195, .27)), np.array((.25, .075, .1))
LEAN = (0, 17, 0)


def column(form, at, radius, height, mossy=.45, foot=-.4):
    """A whole one collides. What is seen of it is uneven, and has broken off at the top."""
    tone, has_moss = form.any(.75, 1.3), form.any(0, 1) < mossy
    cap, side = (MOSS if has_moss else BARE) * form.any(.8, 1.2), BASALT * tone
    drips, joint = np.array([form.any(.08, .3) for _ in range(6)]), form.any(.35, .75)
    if not form.is_seen:
        low, high = (np.column_stack([circle(radius, 6) + at, np.full(6, up)]) for up in (foot, height))
        form.skin("Stone", [low, high], [side])
        return form.face("Stone", high, side)

    any = random.Random(joint).uniform
    angles = np.radians([60 * corner + any(-8, 8) for corner in range(6)])
    corners = np.column_stack([np.cos(angles), np.sin(angles)])
    outline = corners * [[any(.9, 1.02)] for _ in corners]
    is_near, is_slim = form.is_fine and radius < 3, radius < 3 and height > 5.6 * radius

    def ring(share, up, aside=0):
        """Those that stand alone and high have worn thin, and bend a little."""
        thin = np.broadcast_to(np.clip(up / height, 0, 1) * is_slim, 6)[:, None]
        return np.column_stack([(outline * (share - .34 * thin) + aside + bend * thin ** 2) * radius + at, np.broadcast_to(up, 6)])

    bend, small = np.array([any(-.2, .2), any(-.2, .2)]), min(radius, 1)

    # Blocks lie on each other, and have shifted a little. Moss creeps up from the ground.
    low, blocks = foot, max(2, round((height - foot) / radius / 3)) if is_near else 1
    for block in range(1, blocks):
        high, share, aside = foot + (height - foot) * (block + joint - .55) / blocks, any(.95, 1), np.array([any(-.03, .03), any(-.03, .03)])
        if block == 1 and high > .6 * small:
            creeping = ring(share, (drips * 2.2 - .1) * small, aside)
            form.skin("Stone", [ring(share, low, aside), creeping], [MOSS * .8, MOSS * .25 + side * .7])
            form.skin("Stone", [creeping, ring(share, high - .04 * small, aside)], [MOSS * .25 + side * .7, side * 1.1])
        else:
            form.skin("Stone", [ring(share, low, aside), ring(share, high - .04 * small, aside)], [side * .7, side * 1.1])
        form.skin("Stone", [ring(share, high - .04 * small, aside), ring(.93, high), ring(.99, high + .05 * small)], [side * 1.1, side * .35, side * .8])
        low = high + .05 * small

    lower, upper = ring(.99 if is_near else 1, low), ring(1, height + radius)
    body = [("side", np.array([lower[one], lower[one - 5], upper[one - 5], upper[one]])) for one in range(6)]
    slope = np.array([any(-1, 1), any(-1, 1)]) * (.7 if is_slim else .34 if any(0, 1) < .3 else .12)
    middle, thin = at + bend * radius * is_slim, 1 - .34 * is_slim
    top = np.array([*middle, height - np.abs(slope).sum() * radius * .4])
    body, _ = cut(body, np.array([*slope, 1]), top, "top")
    for toward, reach in zip(corners, outline * radius * thin):
        # How far down its edge, and how far in along its top a corner has broken off.
        is_broken, down, inward = any(0, 1) < (.45 if is_near else .2), min(any(.15, 1.2) * radius, (height - low) * .8), any(.1, .38) * radius
        if is_broken:
            body, _ = cut(body, np.array([*toward * down, inward]), np.array([*reach + middle, top[2] - slope @ reach - down]), "break")
    if is_near:
        for angle in angles + math.pi / 6:
            out = np.array([math.cos(angle), math.sin(angle)])
            rim = out * .87 * radius * thin * any(.93, .98)
            body, _ = cut(body, np.array([*out, any(.7, 1.3)]), np.array([*rim + middle, top[2] - slope @ rim]), "rim")
    crown, lip, hem = [], np.array([any(-.12, .12), any(-.12, .12), 1]), top - (0, 0, (.16 + drips[0]) * small)
    if has_moss and is_near:
        body, crown = cut(body, lip, hem, "", False)
    for face, places in body:
        up = np.clip((places[:, 2:] - low) / (height - low), 0, 1)
        # Where a corner has broken off, it is hardly paler than the side: from afar it would else be a single bright triangle.
        stone = BARE * tone * 1.2 if face in ("top", "rim") else side * ((.7 if face == "side" else .82) + .6 * up)
        if has_moss and not is_near:
            stone = cap if face == "top" else stone * (1 - up * .12) + cap * up * .12
        form.face("Stone", places, stone * [[any(.88, 1.12)] for _ in places])
    for face, places in crown:
        thick = np.clip((places - hem) @ lip / (.16 * small), 0, 1)[:, None]
        form.face("Stone", places, (side * 1.2 * (1 - thick) + cap * (.75 if face == "side" else 1.15) * thick) * [[any(.85, 1.15)] for _ in places])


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
    """What has fallen off the columns: a piece that still shows its six sides, half sunk, and its splinters."""
    for number, size in enumerate((.52, .3, .22, .17, .13, .1)):
        any = random.Random(number).uniform
        outline = circle(1, 6) * [[any(.8, 1.05)] for _ in range(6)]
        low, high = (np.insert(outline, 2, up, 1) for up in (-.8, any(.5, .95)))
        body = [("side", np.array([low[one], low[one - 5], high[one - 5], high[one]])) for one in range(6)] + [("end", high), ("end", low[::-1])]
        for _ in range((5 if number < 3 else 2) if form.is_fine else 1):
            out = np.array([any(-1, 1), any(-1, 1), any(-.3, 1.2)])
            body, _ = cut(body, out, out / np.linalg.norm(out) * any(.62, .85), "break")
        if form.is_fine or number < 2:
            with form.placed(around(.55 + number * .16 if number else 0, number * 137, size * .1), (any(40, 75) * (number % 3 < 2), any(-20, 20), any(0, 360)), size):
                for face, places in body:
                    tone = (BASALT * 1.5 if face == "side" else BARE * 1.15) * any(.85, 1.2)
                    form.face("Stone", places, tone * np.clip(.8 + places[:, 2:] * .4, .5, 1.2))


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
