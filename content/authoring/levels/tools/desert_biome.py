"""Ochre sand between walls of layered stone, and what its levels have in common."""

import math

import numpy as np

from biomes import Biome, Cliffs, Horizon, Scatter
from regions import EVERYWHERE, box, heading, patches, turned

CATWALK_LENGTH = 12
WARM = [1, .76, .48]


def weathering(ground):
    ground.paint("clay", patches(22, .16, 1) - ground.steeper(8), 4)
    ground.paint("gravel", patches(14, .14, 2), 3, .7)
    ground.paint("gravel", ground.hollows(.9, 4).rough(1, 4) - ground.steeper(25), 2, .8)
    ground.stain((.92, .87, .85), patches(37, .35, 3), 14)


def walls_of(stone, near=EVERYWHERE, where=EVERYWHERE, reaches=(.92, 1.22)):
    """Long walls where there is room, pillars in the gaps, and lower ledges before them, of "Crag", "Bluff" or "Fin".
    What is not `near` the players gets fewer and larger ones."""
    long, stepped, pillar = (f"{stone} {number}" for number in (1, 2, 3))
    return [Cliffs([long, long, stepped], .66, reaches, (.85, 1.4), .78, turns=14, where=where & near),
            Cliffs([pillar, stepped], .3, (.35, .85), (.5, .95), 1.05, higher=3, turns=40, where=where & near),
            Cliffs([long, stepped], .55, (1, 1.35), (1.4, 2.3), .72, turns=20, where=where - near)]


def growth(near):
    """Plants gather at the feet of walls, where the dew runs down."""
    return [Scatter(["Quiver tree"], .55, (.8, 1.35), (0, 16), company=1, leans=0, drift="gravel", where=near),
            Scatter(["Organ cactus"], 1.5, (.7, 1.25), (0, 20), company=2, leans=0, drift="gravel", where=near),
            Scatter(["Agave"], 9, (.7, 1.4), patches=16, company=2, where=near),
            Scatter(["Thorn bush"], 14, (.8, 1.5), in_hollows=True, company=2, where=near),
            Scatter(["Needle grass"], 34, (.8, 1.5), patches=11, company=4, where=near)]


def bedrock(stone, where):
    """Ties the rocks of a cliff into the land behind them."""
    return Scatter([f"{stone} slabs"], 9, (.7, 1.5), (0, 25), leans=0, sinks=.3, drift="gravel", where=where)


def debris(stone, near):
    return [Scatter([f"{stone} rubble"], 5, (.5, 1.3), (0, 35), in_hollows=True, company=2, drift="gravel", where=near),
            Scatter(["Stone 1", "Stone 2"], 22, (.5, 1.6), (0, 40), in_hollows=True, company=3, leans=1, where=near),
            Scatter(["Stone 1", "Stone 2"], 14, (.4, 1), on=("gravel",), company=3, leans=1, where=near)]


HOODOOS = Scatter(["Hoodoo"], .35, (.8, 1.7), (0, 14), company=2, leans=0, drift="gravel")

DESERT = Biome(
    material="desert-ground",
    layers=("sand", "track", "gravel", "clay"),
    light={"sun": (30, 250), "colour": [1, .88, .72], "strength": 7.5, "weather": ["Wind", "Sand gusts"],
           "planet": (20, 27, {"size": 15, "colourMap": "planets/pale.jpg", "haze": .8}),
           "air": {"sky": "titan", "sunHaze": .6, "skyLight": 1.2, "ambientLight": 2.1, "fog": .003,
                   "fogThinning": .04, "exposure": -.2, "saturation": 1.05, "contrast": 1.12}},
    music=("music/desert", "music/combat"),
    weathering=weathering,
    cliffs=walls_of("Crag"),
    scatter=[HOODOOS, *debris("Crag", EVERYWHERE), *growth(EVERYWHERE)],
    horizon=[Horizon(["Butte", "Mesa"], 13)],
    banks=1.3)


def raise_tiers(ground, floor, *tiers):
    """Steps the land up, away from where the level is played. Each tier is (its distance, its height)."""
    within = box((0, 0), np.multiply(ground.near.half, 2) - 34, corner=45).rough(7, 40)
    for number, (distance, height) in enumerate(tiers):
        islands = patches(55, .6 - .14 * number, 30 + number) - floor.grown(distance).rough(distance / 4 + 1, 19, number)
        ground.lift(islands.rough(2, 11, number) & within.grown(-12 * number), height, 2.5)


def wear_down(ground, height):
    """Removes the spikes that shaping has left above that height: no rock would fit around them."""
    def extreme(heights, pick):
        padded = np.pad(heights, 1, "edge")
        return pick([padded[row:row + len(heights), column:column + heights.shape[1]] for row, column in np.ndindex(3, 3)], axis=0)
    heights = ground.near.heights
    ground.near.heights = np.maximum(extreme(extreme(heights, np.min), np.max), np.minimum(heights, height))


def darken_above(ground, height, near):
    """The high ground is redder than the lanes, which can then be read from above."""
    ground.stain((.84, .68, .62), (ground.above(height) & near).rough(1.5, 9), 7)


def catwalk(level, start, end, height, width=1):
    """From one rim to another."""
    length = math.dist(start, end)
    count = max(1, round(length / CATWALK_LENGTH))
    for number in range(count):
        x, z = np.add(start, np.subtract(end, start) * (number + .5) / count)
        level.piece("Catwalk", (x, height + .08, z), heading(start, end), scale=(width, 1, length / count / CATWALK_LENGTH))


def floodlight(level, at, toward, strength=0):
    """With a strength it lights the ground before it."""
    level.piece("Floodlight", at, heading(at, toward))
    if strength:
        level.lamp(tuple(np.add(at, turned(0, 2, heading(at, toward)))), WARM, strength, 26, lift=5.5)


def stores(level, at, turn=0):
    """A heap of crates."""
    for aside, twist in [((0, 0), 0), ((1.3, .2), 12), ((.4, -1.1), 85)]:
        level.piece("Crate", tuple(np.add(at, turned(*aside, turn))), turn + twist)
    level.piece("Crate", tuple(np.add(at, turned(.6, .1, turn))), turn + 25, lift=.72)


def barricade(level, at, turn):
    for side in (-1, 1):
        level.piece("Barrier", tuple(np.add(at, turned(side * 1.2, 0, turn))), turn + side * 9)
