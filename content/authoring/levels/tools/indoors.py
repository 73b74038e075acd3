"""A level without land: rooms in which everything stands where it is put, at (x, y, z)."""

import numpy as np

import charts
import images
from biomes import Biome
from level import Level
from noise import smooth
from regions import Region
from things import Thing

INDOORS = Biome(material=None, layers=("floor",), light={"sun": (60, 0), "colour": [1, 1, 1], "strength": 8, "air": {}},
                music=("music/hangar", "music/combat"))


class Indoors(Level):
    """`rooms` is the region of all floors, for the minimap."""

    def __init__(self, name, size, rooms: Region, **more):
        super().__init__(name, INDOORS, size, cell=3, **more)
        self.rooms = rooms

    def _dress(self):
        pass

    def _wire(self):
        super()._wire()
        # Without a base there is nothing to stage.
        self._top = [thing for thing in self._top if thing.name != "Stages" or self.stages[0].written["components"]["StageConfig"].get("mainBase")]

    def _land(self):
        return ()

    def _ways(self):
        """They end at unseen walls too, which keep all heads out of what is seen."""
        ways = super()._ways()
        for area in ways.written["components"].values():
            area["layers"] = [*area["layers"], "Ignore Raycast"]
            if "kind" in area:
                # Nobody drives a tank there.
                area["kind"] = {**area["kind"], "radius": 1.3}
        return ways

    def _lights(self):
        """No sun: without a graphics card there may be no shadows, and it would shine through the roof."""
        yield from (thing for thing in super()._lights() if thing.name != "Lighting")
        yield Thing("Glows").set("BuiltMesh", material="glow", castsShadows=False, values={"glow": .3}).set("DoomGlowManager", takesStrays=True)

    def _draw_minimap(self, file):
        across = (np.arange(charts.MINIMAP) + .5) / charts.MINIMAP * 2 - 1
        x, z = np.meshgrid(*[across * max(self.half)] * 2)
        inside = self.rooms.distance(x, z)[..., None]
        picture = np.where(inside < 0, (.1, .13, .15), (.012, .016, .02)) + smooth(.9, .3, np.abs(inside)) * (.1, .16, .17)
        images.write(file, images.to_screen(picture[::-1]), 84)
