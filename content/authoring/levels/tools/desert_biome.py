"""Ochre sand between walls of layered sandstone."""

import numpy as np

from biomes import Biome, Cliffs, Horizon, Scatter
from regions import box, patches


def weathering(ground):
    ground.paint("clay", patches(22, .22, 1) - ground.steeper(8), 4)
    ground.paint("gravel", patches(14, .14, 2), 3, .7)
    ground.paint("gravel", ground.hollows(.9, 4).rough(1, 4), 2, .8)
    ground.stain((.88, .84, .82), patches(37, .35, 3), 14)


CRAGS = ["Crag 1", "Crag 2", "Crag 3"]

DESERT = Biome(
    material="desert-ground",
    layers=("sand", "track", "gravel", "clay"),
    light={"sun": (24, 132), "colour": [1, .84, .66], "strength": 10, "weather": ["Wind", "Sand gusts"],
           "planet": (20, 27, {"size": 15, "colourMap": "planets/pale.jpg", "haze": .8}),
           "air": {"sky": "desert", "sunHaze": .7, "skyLight": 1.15, "ambientLight": 1.25, "fog": .003,
                   "fogThinning": .05, "saturation": 1.08}},
    music=("music/desert", "music/combat"),
    weathering=weathering,
    cliffs=[Cliffs(CRAGS, stands=.6, width=(1, 1.45)),
            Cliffs(CRAGS, stands=.18, reaches=(.3, .7), width=(.55, .9), spacing=1.05, higher=3.5)],
    scatter=[Scatter(["Rock stack"], .25, (.9, 1.6), (0, 14), leans=0, sinks=.15, drift="gravel"),
             Scatter(["Boulder"], .7, (.6, 1.4), company=2, drift="gravel"),
             Scatter(["Stone 1", "Stone 2"], 22, (.5, 1.5), (0, 40), in_hollows=True, company=3, leans=1),
             Scatter(["Stone 1", "Stone 2"], 7, (.4, 1), on=("gravel",), company=3, leans=1)],
    horizon=[Horizon(["Butte", "Mesa"], 13)])


def raise_tiers(ground, floor, *tiers):
    """Steps the land up, away from where the level is played. Each tier is (its distance, its height)."""
    for number, (distance, height) in enumerate(tiers):
        islands = patches(60, .72 - .14 * number, 30 + number) - floor.grown(distance).rough(distance / 3 + 2, 19, number)
        ground.lift(islands.rough(2, 9, number) & box((0, 0), np.multiply(ground.near.half, 2) - 24, corner=30), height, 2.5)
