"""Boreal: snow that the wind has carved, upright blue ice, and dark slate that leans with the wind."""

from dataclasses import replace

from biomes import Biome
from regions import patches


def weathering(ground):
    ground.paint("scree", (ground.steeper(30) & patches(13, .45, 2)).rough(.6, 4), 2, .8)
    ground.stain((.88, .92, .98), patches(31, .35, 3), 12)


SNOW = Biome(
    material="snow-ground",
    layers=("snow", "road", "ice", "scree"),
    light={"sun": (20, 110), "colour": [1, .86, .7], "strength": 6, "weather": ["Wind", "Snow cover", "Snow weather"],
           "air": {"skyTop": [.16, .32, .6], "skyHorizon": [.62, .72, .85], "fog": .003, "fogThinning": .017, "bloom": .16,
                   "contrast": 1.1, "saturation": 1.05}},
    music=("music/desert", "music/combat"),
    weathering=weathering)

# The same, with walls of ice.
GLACIER = replace(SNOW, material="glacier-ground")
