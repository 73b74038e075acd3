"""Levels that become maps: folders in content/maps, as players' maps have them. They are made like any `Level`, but
only with what stands in content/templates/world, and things keep the fields of their templates."""

import collections
import json

import numpy as np

import images
import templates
from charts import write_minimap, write_png
from landform import Ground
from level import SIZES, Level, file_for
from modes import bases
from noise import smooth
from regions import heading, ripple, turned
from things import Thing, rounded
from waves import waves_of_map

# The ground of a map of size 1: two halves of 30 cells, which reach up to 30 m in 255 steps.
SIZE, CELL, HIGHEST = 1, 3, 30
STEP = HIGHEST / 255
# From the points of the ground at which a wall is high to what is kept clear.
WALL_ROOM = 3.3
MOST_PROPS = 2000
# Beyond the rim, so that it isn't one even belt before the sky. Only who flies sees their feet.
SKYLINE = [(-84, -142), (66, -176), (128, -70), (-118, -38), (-134, 74), (112, 52), (82, 158), (-62, 174)]
MUSIC = {"Desert": "Frontier", "Snow": "Boreal", "Zephyr": "Zephyr"}


def write_record(uid, title, description, mode, **fields):
    """Of a map that comes with the game, in a folder of its own. With status 2, players may build on it."""
    record = {"UID": uid, "title": title, "description": description, "mainGameMode": mode, "mainDifficulty": "Normal",
              "autoDifficulties": False, "status": 1, "createdBy": "Keltars", "version": 1, "worldScale": 50,
              "leaderBoardId": uid, "leaderBoardKey": uid[:10], **fields}
    with open(file_for(f"maps/{uid}/{uid}.txt"), "w") as file:
        file.write(json.dumps(record, separators=(",", ":")) + "\n")


def vector(x, y, z):
    return {way: rounded(value, 2) for way, value in zip("xyz", (x, y, z))}


def turned_around(places):
    """The same in the other half of a valley that is fair to two sides."""
    return [(-x, -z) for x, z in places]


class Camp:
    """Where a gate stands, and the way it faces. Called, it tells the place so many metres to its right and ahead."""

    def __init__(self, at, turn):
        self.at, self.turn = at, turn

    def __call__(self, right, ahead):
        east, north = turned(right, ahead, self.turn)
        return self.at[0] + east, self.at[1] + north


class Map(Level):
    """A valley of 90 by 180 m, whose ground lies between 0 and 30 m. Its name is its id."""

    def __init__(self, uid, biome, height=0, seed=0):
        self.name, self.biome, self.half, self.seed = uid, biome, SIZES[SIZE], seed
        self.ground = Ground(self.half, biome.layers, CELL, height)
        # The game adds the land around it.
        self.cliffs, self.scatter, self.horizon = list(biome.cliffs), list(biome.scatter), []
        self.match, self.stages = Thing("Match", "Match"), []
        self._top, self._groups, self._counts = [], {}, collections.Counter()
        self._stage_waves, self._sides = [], None
        # Places off the way. In each match an artifact lies at one of them.
        self.hideouts = []

    def raise_walls(self, low, high):
        """Makes all that lies between these heights wall, so steep that nobody climbs out, or floor. Walls keep so far from
        what is kept clear that the rocks before them have room."""
        def heights(x, z, before):
            is_wall = (before > low + (high - low) * .4) & (self.ground.clear.distance(x, z) > WALL_ROOM)
            floor = np.where(before > low, np.inf, before)
            for _ in range(3):
                padded = np.pad(floor, 1, constant_values=np.inf)
                beside = np.minimum.reduce([padded[1:-1, :-2], padded[1:-1, 2:], padded[:-2, 1:-1], padded[2:, 1:-1]])
                floor = np.where(np.isinf(floor), beside, floor)
            return np.where(is_wall, np.maximum(before, high), np.where(np.isinf(floor), low, floor))
        self.ground.reshape(heights)
        # No rock would fit around what is no wider than one point.
        self.ground.wear(2 * CELL, ~self.ground.clear, edge=.1)

    def skyline(self, *kinds, height=10):
        """What towers far away, where nobody gets to."""
        for number, (x, z) in enumerate(SKYLINE):
            self.piece(kinds[number % len(kinds)], (x, height, z), number * 77, scale=(1, 1.35, .8)[number % 3])

    def hold(self, camp, deposits=(), groups=(), waves=(), start=None, returns=()):
        """A stage around a camp. Its deposits are as seen from there, `groups` are names and places, and players begin
        before it, or at another `Camp`. While the swarm is there, the fallen come back at the places `returns`, which lie
        20 m and more away."""
        start = start or Camp(camp(0, 9), camp.turn)
        places = self.starts(start.at, start.turn) + [self.mark(self._numbered("Return"), at, heading(at, camp.at)) for at in returns]
        return self.stage(self.base(camp.at, camp.turn), places, waves=waves,
                          deposits=[self.deposit(camp(*place)) for place in deposits], drops=[camp(side, 5) for side in (-5, 5)],
                          groups=[self.attack_group(name, at) for name, at in groups])

    def duel(self, camps, gates, deposits, others=()):
        """The first stage of two sides, which begin at their camps. `deposits` are as seen from each camp."""
        starts = [self.starts(camp(0, 9), camp.turn) for camp in camps]
        places = [camp(*place) for camp in camps for place in deposits] + list(others)
        self.stage([self.base(gate.at, gate.turn) for gate in gates], starts[0], drops=[camp(0, 6) for camp in camps],
                   deposits=[self.deposit(place) for place in places])
        self.sides(*starts)

    def write(self, title, description, mode, environment, rules=None):
        """`environment` and `rules` are parts of the record: how it looks, and its `gameplayParameters`."""
        self.ground.finish()
        if mode in ("Protect", "Survival"):
            # Only in Protect does the first one stand there from the start.
            self.to_come = bases(self)[1 if mode == "Protect" else 0:]
        self._dress()
        self.ground.near.heights = np.clip(np.round(self.ground.near.heights / STEP), 0, 255) * STEP
        self._fade_paint_to_border()
        props = [thing for thing in self._standing() if templates.files()[thing.template].parts[-3] == "world" and self._is_inside(thing)]
        props += self._aloft()
        if len(props) > MOST_PROPS:
            raise ValueError(f"{title} has {len(props)} props, but {MOST_PROPS} is the most that a map can have.")
        stages = [self._stage(number) for number in range(len(self.stages))]
        # One walks below the largest.
        solids = [thing for thing in props if templates.is_solid(thing.template) and thing.radius() < 12]
        biome = self.biome.material.split("-")[0].capitalize()
        write_minimap(file_for(f"maps/{self.name}/minimap.jpg"), self.ground, self.half, self.biome.material, solids)
        write_record(
            self.name, title, description, mode, status=2, startPoint=self._menu(), stages=stages, terrain=self._write_ground(),
            standardActors=[self._actor("Prop", thing, AddressableId=thing.template, isAddressable=True) for thing in props],
            networkActors=[self._actor("AlienArtifact", Thing("Artifact", None, at, lift=1)) for at in self.hideouts],
            environment={"biome": biome, "sunShadows": True, **environment},
            gameplayParameters={"artifactsEnabled": bool(self.hideouts), **(rules or {})},
            calmMusic=f"{MUSIC[biome]}Calm", combatMusic=f"{MUSIC[biome]}Combat")

    def _fade_paint_to_border(self):
        """The land around a map is bare, and one sees from above where it begins."""
        near, bare = self.ground.near, np.eye(4)[0]
        inside = np.minimum(self.half[0] - np.abs(near.paint_x), self.half[1] - np.abs(near.paint_z))
        share = smooth(9, 1, inside + ripple(near.paint_x, near.paint_z, 9) * 2)[..., None]
        near.weights += (bare - near.weights) * share
        near.shade += (1 - near.shade) * share

    def _is_inside(self, thing):
        return all(abs(way) < side - 1 for way, side in zip(thing.place(), self.half))

    # ---- The record

    def _point(self, thing, **fields):
        return {"Position": vector(*thing.position(self.ground)), "Rotation": vector(*thing.rotation(self.ground)), **fields}

    def _actor(self, kind, thing, **fields):
        self._counts[kind] += 1
        return {"UID": f"{kind}-{self._counts[kind]}", "Type": kind, **self._point(thing),
                "Scale": vector(*np.broadcast_to(thing.scale, 3)), **fields}

    def _menu(self):
        """It faces who begins."""
        start = self._config(0)["playerSpawnPoints"][0]
        return self._point(Thing("Menu", None, self._beside(start.at, *turned(0, 3, start.turn)), start.turn + 180))

    def _config(self, number):
        return self.stages[number].written["components"]["StageConfig"]

    def _stage(self, number):
        config = self._config(number)
        base = config.get("mainBase")
        bases = [] if base is None else base if isinstance(base, list) else [base]
        sides = self._sides if self._sides and number == 0 else [config["playerSpawnPoints"]]
        return {"StageName": f"Stage {number}",
                "PlayerSpawns": [self._point(start, Team=team) for team, starts in enumerate(sides) for start in starts],
                "DropPoints": [self._point(drop) for drop in config["dropPoints"]],
                "AttackGroups": [{"Name": group["name"], "EnemySpawns": [self._point(at) for at in group["spawnPoint"]]}
                                 for group in config["attackGroups"]],
                "MineralSpots": [self._actor("Minerals", spot) for spot in config["mineralSpots"]],
                "Targets": [self._actor("WarpGate", gate, Team=team) for team, gate in enumerate(bases)],
                **waves_of_map(self._stage_waves[number])}

    # ---- The ground

    def _write_ground(self):
        """Each half is turned around, so its pictures begin in the north-east."""
        names = {"size": SIZE, "miniMapFileName": "minimap.jpg", "thumbnailFileName": "thumbnail.jpg"}
        near = self.ground.near
        for side, north in (("L", self.half[1]), ("R", 0)):
            def half(pixels, metres, points=0):
                south, west = (round((edge + full) / metres) for edge, full in zip((north - self.half[1], -self.half[0]), near.half[::-1]))
                count = round(self.half[1] / metres) + points
                return pixels[south:south + count, west:west + count][::-1, ::-1]
            heights = np.round(half(near.heights, CELL, 1) / STEP)
            pictures = {"heights": np.dstack([heights] * 3), "weights": np.round(half(near.weights, near.fine) * 15) * 17}
            for picture, pixels in pictures.items():
                write_png(file_for(f"maps/{self.name}/{picture}-{side}.png"), pixels)
            images.write(file_for(f"maps/{self.name}/shade-{side}.jpg"), images.to_screen(half(near.shade, near.fine)[::-1]), 80)
            names.update({f"heightMapFileName{side}": f"heights-{side}.png", f"splatMapFileName{side}": f"weights-{side}.png",
                          f"shadowMapFileName{side}": f"shade-{side}.jpg"})
        return names
