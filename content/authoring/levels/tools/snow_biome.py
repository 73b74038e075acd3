"""Boreal: snow that the wind has carved, upright blue ice, and dark slate in level beds."""

from dataclasses import replace

from biomes import Biome, Cliffs, Horizon, Scatter
from regions import EVERYWHERE, NOWHERE, patches, turned

DOWNWIND = 100
COMBED = (DOWNWIND - 16, DOWNWIND + 16)
SERACS, STRATA = ["Serac 1", "Serac 2", "Serac 3"], ["Strata 1", "Strata 2", "Strata 3"]
WALLS = ["Slate wall 1", "Slate wall 2", "Slate wall 3"]
# The leaning column of the other would stick out of its neighbours in a wall.
UPRIGHT = ["Serac 1", "Serac 3"]
PINES, PEAKS = ["Flag pine 1", "Flag pine 2"], ["Snow peak 1", "Snow peak 2"]
RED, YELLOW, BLUE = [.68, .22, .15], [.9, .62, .12], [.2, .45, .66]
WARM = [1, .7, .34]


def weathering(ground):
    ground.stain((.88, .93, .99), patches(31, .35, 3), 12)


def heap_drifts(ground, floor):
    """Snow lies in waves on a valley's floor, and banks up along its walls."""
    ground.dunes(1.1, 11, DOWNWIND, floor.grown(-2), 3)
    ground.lift(floor.grown(-.5).rim(1) & patches(17, .55, 7), 1.5, 5)


def ice_walls(where=EVERYWHERE):
    return [Cliffs(UPRIGHT, stands=.7, reaches=(1.1, 1.7), width=(1.4, 2.3), spacing=1.25, higher=4, where=where),
            Cliffs(UPRIGHT, stands=.42, reaches=(.65, 1.2), width=(1, 1.6), spacing=1, higher=3, where=where),
            Cliffs(UPRIGHT, stands=.1, reaches=(.2, .55), width=(.45, .85), spacing=2.8, higher=4, where=where)]


def slate_walls(where=EVERYWHERE):
    """Only their highest pillars hide the top of a wall, so these stand close together."""
    return [Cliffs(WALLS, stands=.7, reaches=(1.05, 1.3), width=(1.5, 2.2), spacing=.42, higher=4, turns=12, where=where),
            Cliffs(WALLS, stands=.35, reaches=(.55, .9), width=(.9, 1.4), spacing=1, turns=14, where=where),
            Cliffs(WALLS, stands=.08, reaches=(.2, .4), width=(.45, .75), spacing=1.5, higher=4, turns=20, where=where)]


def undergrowth(where=EVERYWHERE, times=1, built_on=NOWHERE):
    """Without stones where players build, since those would show through the feet of turrets."""
    growing = {"on": ("snow", "scree"), "where": where}
    return [Scatter(["Flame reed"], 17 * times, (.8, 1.5), patches=11, company=3, turns=COMBED, **growing),
            Scatter(["Lantern pod", "Lantern pod", "Rime fan"], 7 * times, (.9, 1.4), patches=9, company=1, leans=0, **growing),
            Scatter(["Slate stone", "Slate stone", "Snow cushion"], 4 * times, (.7, 1.6), company=2, leans=1, **{**growing, "where": where - built_on})]


def pines(density, where=EVERYWHERE):
    return Scatter(PINES, density, (.8, 1.5), (0, 36), ("snow",), patches=26, company=2, leans=0, turns=COMBED, where=where)


def before(at, turn, aside, ahead):
    east, north = turned(aside, ahead, turn)
    return at[0] + east, at[1] + north


def put_station(level, at, turn):
    level.ground.flatten(at, 6, 3)
    return level.piece("Polar station", at, turn, seated=False)


def put_cargo(level, at, turn, *colours):
    """Two stand side by side, and a third lies on them."""
    level.ground.flatten(at, 4.3, 2.5)
    for colour, (aside, ahead, lift, askew) in zip(colours, [(-1.3, 0, -.1, 0), (1.6, .7, -.15, 5), (0, .3, 2.48, -12)]):
        level.piece("Cargo", before(at, turn, aside, ahead), turn + askew, lift=lift, seated=False).set("Model", accent=colour)


def let_it_snow(level, storm):
    """`storm` is "Light", "Heavy" or "Blizzard"."""
    level.put("Snow weather", None, name="Snow weather", change={name: {"active": name == storm} for name in ("Light", storm)})


SNOW = Biome(
    material="snow-ground",
    layers=("snow", "road", "ice", "scree"),
    light={"sun": (19, 56), "colour": [1, .83, .6], "strength": 7, "weather": ["Wind", "Boreal snow"],
           "air": {"sky": "boreal", "lightFrom": "boreal-light", "sunHaze": .5, "skyLight": 1.3, "ambientLight": .85, "fog": .003,
                   "fogThinning": .017, "bloom": .16, "contrast": 1.1, "saturation": 1.05}},
    music=("music/snow", "music/snow-combat"),
    weathering=weathering,
    cliffs=slate_walls(),
    scatter=[Scatter(STRATA, .5, (.3, .8), company=1, leans=0, drift="scree", turns=COMBED),
             Scatter(["Slate boulder"], .6, (.6, 1.3), company=1, drift="scree"),
             Scatter(["Ice blades"], .3, (.6, 1.2), company=1)],
    horizon=[Horizon(PEAKS, 12, (5, 150), (.75, 1.2))])

# The same, with walls of ice.
GLACIER = replace(
    SNOW, material="glacier-ground", cliffs=ice_walls(),
    scatter=[Scatter(["Ice blades", "Ice block"], 1.1, (.7, 1.4), company=2),
             Scatter(STRATA + ["Slate boulder"], .4, (.35, .7), company=1, leans=0, drift="scree", turns=COMBED),
             Scatter(["Ice splinters"], 9, (.7, 1.8), (0, 40), in_hollows=True, company=2)])
