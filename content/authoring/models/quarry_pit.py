"""The open pit around the level "Quarry", in beds of coloured stone, and the lake at its bottom."""

import math

import bpy
import numpy as np

import pit_plan
from glb import clear_scene, write_glb
from land import add_land, ring_faces
from noise import clouds

PLUM, RUST, OCHRE, CREAM, VERDIGRIS, ROSE, SLATE = ((.36, .2, .27), (.66, .25, .14), (.93, .6, .27), (1, .88, .68),
                                                    (.3, .62, .53), (.86, .44, .34), (.42, .38, .46))
ASH = (.66, .62, .72)
BEDS = [PLUM, RUST, CREAM, VERDIGRIS, CREAM, RUST, ROSE, CREAM, PLUM, SLATE, VERDIGRIS, CREAM, RUST, OCHRE, CREAM, PLUM,
        ROSE, CREAM, SLATE, CREAM, RUST, OCHRE, PLUM, ASH]
ROAD, FOOT, CRUST, RAMP_SIDE = (1, .9, .82), (.36, .3, .36), (.82, 1, .92), (.62, .36, .3)
# What the terraces are made of shows beside their roads.
TREADS = [(.44, .42, .52), (.5, .38, .44), (.52, .5, .58), (.34, .46, .5), (.5, .4, .46), (.4, .36, .48), (.56, .5, .54),
          (.46, .4, .5), (.5, .47, .58)]
# Above it, terraces are too far away for one to see their roads.
HIGHEST_ROAD = 3


def border():
    """Places around the level, clockwise from the north, and the ways that they face; and where its corners and its
    sides end."""
    (wide, long), places, ends = pit_plan.HALF, [], [0]
    corners = [((wide, long), 0), ((wide, -long), 90), ((-wide, -long), 180), ((-wide, long), 270)]
    for ((x, z), turn), ((next_x, next_z), _) in zip(corners, corners[1:] + corners[:1]):
        for angle in np.linspace(turn, turn + 90, 16):
            places.append((x, z, math.sin(math.radians(angle)), math.cos(math.radians(angle))))
        ends.append(len(places) - 1)
        count = round(math.hypot(next_x - x, next_z - z) / 7)
        for share in np.arange(1, count) / count:
            places.append((x + (next_x - x) * share, z + (next_z - z) * share, *places[-1][2:]))
        ends.append(len(places))
    return np.array(places).T, ends


def pit():
    """Four corners and four sides, so that only those in view are drawn."""
    (x, z, east, north), ends = border()
    rings, shades = [], []

    # Where a terrace falls away to the lake, its tread is a slope, on which warm beds come to light.
    lake = pit_plan.outline(east, north)[0]
    falls = np.clip(8 * lake * (1 - lake), 0, 1)[:, None]

    def tread(tone, bed):
        return np.multiply(tone, 1 - falls) + np.multiply(bed, falls)

    def ring(far, high, tone, seed=0, rough=0.):
        # Saws leave notches in the outline; the further out, the deeper.
        reach = np.clip(far / 14, 0, 1)
        at_x, at_z = x + east * far, z + north * far
        strays = np.round((clouds(at_x / 34, at_z / 34, 0 * x, seed, 1) - .5) * 5) * 2.2
        strays += (clouds(at_x / 90, at_z / 90, 0 * x, 5, 1) - .5) * 9 * np.clip(far / 60, 0, 1)
        out = far + strays * reach
        dust = .86 + .28 * clouds(at_x / 12, at_z / 12, 0 * x + seed, 9, 2)
        bumps = (clouds(at_x / 6, at_z / 6, 0 * x, seed + 3, 1) - .5) * rough
        rings.append(np.column_stack([x + east * out, z + north * out, high + bumps]))
        crust = np.exp(-((rings[-1][:, 2] - pit_plan.WATER - 1) / 1.6) ** 2)[:, None] * .8
        shades.append(np.asarray(tone) * dust[:, None] * (1 - crust) + np.asarray(CRUST) * crust)

    plan = list(pit_plan.steps(east, north))
    ring(plan[0][0] * 0 - .2, pit_plan.RIM - .5 + 0 * x, TREADS[0])
    for number, (far, before, after) in enumerate(plan):
        rise = (after - before) / pit_plan.BANDS
        if number:
            ring(far - 1.6, before, tread(FOOT, ROSE), number, .3)
        for band in range(pit_plan.BANDS):
            out = far + band * (pit_plan.BATTER + pit_plan.LEDGE)
            tone = BEDS[number * pit_plan.BANDS + band]
            ring(out, before + rise * band, np.multiply(tone, .86), number)
            ring(out + pit_plan.BATTER, before + rise * (band + 1), tone, number)
        end = plan[number + 1][0] if number + 1 < len(plan) else far + 40
        ring(out + .9, after + .1, np.multiply(TREADS[number], .8), number)
        ring(out + 1.5, after + 1, (1, .93, .8), number)
        ring(out + 2.3, after, tread(FOOT, ROSE), number)
        if number > HIGHEST_ROAD:
            continue
        # The road has sharp edges, like all that wheels have made.
        road = [out + 2.3 + (end - out - 2.3) * share for share in (.16, .6)]
        ring(road[0], after, tread(TREADS[number], RUST), number, .2)
        ring(road[0] + .4, after, tread(ROAD, OCHRE), number, .2)
        ring(road[1], after, tread(ROAD, OCHRE), number, .2)
        ring(road[1] + .4, after, tread(TREADS[number], RUST), number, .4)
    ring(far + 60, after - 1, TREADS[8], 8, 4)
    ring(far + 100, after - 26, TREADS[8], 8, 2)
    for number, (start, end) in enumerate(zip(ends, ends[1:]), 1):
        part = np.arange(start, end + 1) % len(x)
        faces = ring_faces(len(rings), len(part)).reshape(-1, len(part), 4)[:, :-1].reshape(-1, 4)
        clear_scene()
        add_land("Pit", np.stack(rings)[:, part], faces, np.stack(shades)[:, part], "Rock", (.8, .6, .5), 28)
        write_glb(f"quarry_pit{number}")


def lake():
    around = np.linspace(0, math.tau, 48, endpoint=False)
    outs = (.0005, .3, .5, .66, .8, 1)
    # It is nearly square, and ends below the shore.
    points = [[(math.copysign(abs(east) ** .4, east) * out * 61, math.copysign(abs(north) ** .4, north) * out * 165, 0)
               for east, north in zip(np.sin(around), np.cos(around))] for out in outs]
    tones = (.1, .3, .55), (.14, .42, .62), (.3, .66, .76), (.62, .95, .92), (1, 1, .95), (1, 1, .95)
    shades = [[tone] * 48 for tone in tones]
    add_land("Lake", np.array(points), ring_faces(len(outs), 48), np.array(shades), "Water", (.1, .6, .6), 180)


def ramp():
    """On which haulers climb a terrace: 1 m high at its far end, and to be stretched."""
    side = [(3.5, -.4, FOOT), (3.5, 1, RAMP_SIDE), (3, 1, ROAD), (0, 1, ROAD), (-3, 1, ROAD), (-3.5, 1, RAMP_SIDE),
            (-3.5, -.4, FOOT)]
    side.reverse()
    points = [[(x, y, high if up > 0 else up) for x, up, _ in side] for y, high in ((-30, 0), (30, 1))]
    shades = np.array([[tone for *_, tone in side]] * 2)
    add_land("Ramp", np.array(points), ring_faces(2, 7), shades, "Rock", (.8, .6, .5), 20)
    end = np.array([(-3.5, 30, -.4), (3.5, 30, -.4), (3.5, 30, 1), (-3.5, 30, 1)])
    add_land("End", end, [(0, 1, 2, 3)], np.array([RAMP_SIDE] * 4), "Rock", (.8, .6, .5), 20)


def gate_ring():
    """Painted around a gate, so that it is found from above."""
    points, shades = [], []
    for number in range(40):
        angles = [(number + share) * math.tau / 40 for share in (0, 1)]
        points += [(math.sin(a) * out, math.cos(a) * out, up) for out, up in ((5.7, .05), (6.5, .05)) for a in angles]
        shades += [(1, .74, .2) if number % 4 < 2 else (.16, .16, .19)] * 4
    faces = [(4 * n, 4 * n + 1, 4 * n + 3, 4 * n + 2) for n in range(40)]
    faces += [face[::-1] for face in faces]
    add_land("Ring", np.array(points), faces, np.array(shades), "Paint", (.8, .6, .5), 20)


def sump():
    """A puddle over a hollow of the floor, 5 m wide to each side. Its soft edge is thin water, so it lies a little above
    the floor."""
    around = np.linspace(0, math.tau, 40, endpoint=False)
    reach = 5 + .45 * np.sin(around * 2 + .6) + .35 * np.sin(around * 3 + 2) + .2 * np.sin(around * 7)
    outs, covers = (.01, .5, .8, .93, 1), (1, 1, .9, .55, 0)
    points = [np.column_stack([np.sin(around) * reach * out, np.cos(around) * reach * out, around * 0]) for out in outs]
    add_land("Sump", np.array(points), ring_faces(len(outs), 40), np.ones((len(outs), 40, 3)), "Water", (.1, .6, .6), 180)
    shade = bpy.data.objects["Sump"].data.color_attributes["shade"].data
    for corner, cover in zip(shade, np.repeat(covers, 40)):
        corner.color = (*corner.color[:3], cover)


pit()
for make in (lake, sump, ramp, gate_ring):
    clear_scene()
    make()
    write_glb(f"quarry_{make.__name__}")
