"""Zephyr: teal silt between verges of coral moss, walls of basalt columns, leaning crystals, and plants that glow."""

from dataclasses import replace

import numpy as np

from biomes import Biome, Horizon, Scatter
from regions import EVERYWHERE, box, disc, patches, turned
from zephyr_hours import HOURS

GOLD = [1, .74, .42]
PARASOLS, SPIRES = ["Parasol 1", "Parasol 1", "Parasol 2"], ["Crystal spire 1", "Crystal spire 2"]


def weathering(ground):
    near = box((0, 0), [2 * side - 50 for side in ground.near.half], corner=80).rough(14, 60)
    ground.paint("moss", EVERYWHERE)
    ground.paint("basalt", (patches(17, .16, 2) & near).rough(1, 4), 1.5)
    ground.paint("basalt", ground.steeper(22) - near, 1, .8)
    ground.stain((.74, .78, .9), patches(33, .4, 3), 14)
    ground.stain((.7, .8, .9), ~near, 40)


GIANT_AIR, GIANT_RINGS = [.42, .36, .46], [.84, .78, .74, .85]


def at_hour(hour, colour, strength, second=2, **air):
    """Arguments for `level.light`. A blue second sun keeps the shade readable."""
    sun, (height, bearing, size) = HOURS[hour]
    return {"sun": sun, "colour": colour, "strength": strength, "second_sun": (38, sun[1] + 215, [.68, .8, 1], second),
            "planet": (height, bearing, {"size": size, "colourMap": "giants/rose.jpg", "haze": .62, "air": GIANT_AIR, "rings": GIANT_RINGS,
                                         "lightFrom": [-1 if (sun[1] - bearing) % 360 < 180 else 1, .35, -.85]}),
            "air": {"sky": f"zephyr-{hour}", "sunHaze": .1, "saturation": 1.08, **air}, "weather": ["Wind", "Motes of light"]}


ZEPHYR = Biome(
    material="zephyr-ground",
    layers=("silt", "moss", "basalt", "paving"),
    light=at_hour("day", [1, .87, .7], 10, skyLight=1.35, ambientLight=1.7, fog=.0022, fogThinning=.026, bloom=.16),
    music=("music/zephyr", "music/zephyr-combat"),
    weathering=weathering,
    horizon=[Horizon(["Basalt mesa"], 11, (30, 170), (.7, 1.4))])

# Near the core, light wells up between the columns of the floor.
CORE = replace(ZEPHYR, material="zephyr-core-ground", layers=("silt", "moss", "basalt", "embers"))


def around(bearing, far):
    return turned(0, far, bearing)


def overgrow(level, floor, lush=1):
    """Small plants grow only on the floor, where they are seen; the heights around it carry the skyline."""
    heights = floor.grown(26) - floor.grown(4)
    level.scatter += [
        Scatter(["Basalt stack", "Basalt terrace"], .55 * lush, (.8, 1.3), leans=0, where=floor, drift="basalt"),
        Scatter(["Basalt stack"], .7 * lush, (.8, 1.4), leans=0, where=heights),
        Scatter(["Hopper crystals"], .7 * lush, (.6, 1.3), leans=0, turns=(0, 0), where=floor),
        Scatter(PARASOLS, 3.2 * lush, (1, 2.1), company=1, leans=0, where=heights),
        Scatter(PARASOLS, 1.8 * lush, (.8, 1.5), on=("moss",), leans=0, where=floor - level.ground.clear),
        Scatter(["Kite pods", "Lantern reed", "Lantern reed"], 8 * lush, on=("moss",), leans=0, where=floor),
        Scatter(["Glow pipes", "Basalt rubble"], 10 * lush, (.7, 1.3), where=floor - level.ground.clear.grown(-2)),
        Scatter(["Coral grass"], 75 * lush, (1, 1.5), (0, 22), on=("moss",), leans=1, sinks=0, where=floor)]


def raise_tiers(level, floor, *tiers):
    """Steps the land up, away from the floor. Each tier is (its distance, its height)."""
    inside = box((0, 0), [2 * side - 8 for side in level.half], corner=20)
    for number, (distance, height) in enumerate(tiers):
        level.ground.lift((patches(70, .6, 30 + number) & inside) - floor.grown(distance).rough(4, 19, number), height, 4.5)


def tread(ground, *ways):
    for way in ways:
        ground.paint("silt", way.grown(-2.6).rough(1.2, 7), 1.5)


def spires(level, *members):
    """Each is (place, scale). They are never turned, since all crystals lean the same way."""
    for number, (at, scale) in enumerate(members):
        level.piece(SPIRES[number % 2], at, scale=scale)


def far_ranges(level, *members):
    """The same, as mountains beyond the border."""
    for at, scale in members:
        level.put("Crystal range", at, group="Horizon", scale=scale, seated=True)


def light_well(level, at, strength=0):
    level.ground.keep_clear(disc(at, 1.9))
    level.piece("Light well", at)
    if strength:
        level.lamp(at, GOLD, strength, 16, lift=3.1)


def stair(level, foot, turn, low, high, width=10, slope=.3):
    """Over a ramp of the ground, which must be shaped already at both ends. Returns the place of its head."""
    east, north = turned(0, (high - low) / slope, turn)
    head = foot[0] + east, foot[1] + north
    bed = level.ground.lane([foot, head], width + 2, [low, high], edge=2)
    sink_below(level.ground, bed, low, slope, width)
    flights = round((high - low) / 3)
    for flight in range(flights):
        share = flight / flights
        level.piece("Ancient stair", (foot[0] + east * share, low + (high - low) * share, foot[1] + north * share), turn, scale=(width / 10, 1, .3 / slope))
    return head


def sink_below(ground, bed, low, slope, width):
    """The ground is coarser than steps, and would come through them. So it lies deeper below those, up to the first of its
    points beside them; the first one after their foot stays level, since the ground before that has to."""
    cell, depth = ground.near.cell, .35
    (east, north), length = (bed.knots[1] - bed.knots[0])[:2] / bed.length, bed.length

    def heights(x, z, before):
        along = (x - bed.knots[0, 0]) * east + (z - bed.knots[0, 1]) * north
        is_below = (along > .01) & (along < length - .01)
        return np.where(is_below, np.minimum(before, np.where(along < cell, low, low + along * slope - depth)), before)
    ground.reshape(heights, bed.grown(width / 2 + cell - bed.knots[0, 2] / 2), edge=.5)
