"""A level: what stands on its ground and how it is played. README.md, one folder up, shows how to write one."""

import collections
import itertools
import math
import os
import re

import charts
import templates
from dressing import Dresser
from landform import Ground
from output import output
from regions import disc, heading, turned
from things import Thing, as_text
from waves import write_waves

# Each has a range of view ids by its place here, so new ones go to the end.
NAMES = ("DesertIntro", "DesertProtect", "Desert", "DesertProtectVuxo", "SnowCaves", "SnowHill", "SnowProtect",
         "SnowRescue", "ZephyrShield", "PerovskiteMountains", "ZephyrTemple", "ZephyrCore", "Quarry", "Icefield", "FirstBattle",
         "Tutorial")
FIRST_ID, IDS_EACH = 10000, 500
# What every player may take over has its id so much higher.
FREE_IDS = 32768
# Half of what is played, along x and z.
SIZES = {1: (45, 90), 2: (90, 90), 3: (90, 180), 4: (180, 180), 5: (180, 360)}
WALKED_LAYERS = ["Default", "Ground", "Minerals", "Alive"]
# A tank has room wherever the ways for these lead.
LARGE = {"name": "Large", "radius": 1.8, "height": 3.2, "step": 0.6}
EYES = 1.7
# Unlike buildings, whose foundations reach into uneven ground, these are tilted to the slope on which they stand.
LYING = {"Barrier", "Crate", "Hauler", "Burnt tank", "Glow pipes"}


def file_for(name):
    os.makedirs(os.path.dirname(output(name)), exist_ok=True)
    return output(name)


class Level:
    """Its middle is the origin. The ground starts flat, at `height`; `cell` is 1.5, 2 or 3 metres. `scene` is for
    one whose scene has another name."""

    # What is not there as the match begins leaves no shade on the ground.
    to_come = ()

    def __init__(self, name, biome, size, height=0, cell=2, seed=0, scene=None):
        if name not in NAMES:
            raise ValueError(f"Add {name} to NAMES in tools/level.py.")
        self.name, self.biome, self.half, self.seed = name, biome, SIZES[size], seed
        self.scene = scene or name
        self.stem = re.sub(r"(?<!^)(?=[A-Z])", "-", name).lower()
        self.ground = Ground(self.half, biome.layers, cell, height)
        # The biome's, to be changed or added to.
        self.cliffs, self.scatter, self.horizon = list(biome.cliffs), list(biome.scatter), list(biome.horizon)
        self.stages = []
        self.match = Thing("Match", "Match")
        self._top, self._groups, self._counts = [], {}, collections.Counter()
        self._light, self._stage_waves, self._sides = dict(biome.light), [], None

    # ---- Things

    def group(self, name):
        """The holder of that name, at the top of the scene."""
        if name not in self._groups:
            self._groups[name] = Thing(name)
            self._top.append(self._groups[name])
        return self._groups[name]

    def put(self, template, at, turn=0, name=None, group=None, **more):
        """Any template, or with none an empty object; `Thing` tells the rest. Its views get ids. Actors must
        stand in no group."""
        thing = Thing(name or self._numbered(template), template, at, turn, **more)
        if group:
            return self.group(group).add(thing)
        self._top.append(thing)
        return thing

    def piece(self, template, at, turn=0, **more):
        """A building, a rock, a landmark. At (x, z) it is seated in the ground, and the test sees to it that it
        touches it; at (x, y, z) or with a `lift` it may hang in the air."""
        is_aloft = len(at) == 3 or more.get("lift", 0) > 0
        lies = template in LYING and len(at) == 2
        return self.put(template, at, turn, group="Aloft" if is_aloft else "Pieces", **{"seated": not is_aloft, "lies": lies, **more})

    def row(self, template, way, every, aside=0, turn=0, between=(0, 1), **more):
        """Pieces along a `Way`, one every so many metres, that face along it."""
        count = max(1, round(way.length * (between[1] - between[0]) / every))
        shares = [between[0] + (between[1] - between[0]) * (number + .5) / count for number in range(count)]
        return [self.piece(template, way.at(share, aside), way.heading(share) + turn, **more) for share in shares]

    def mark(self, name, at, turn=0, room=1.5, **more):
        """A named place for a mode, with so much room around it."""
        if len(at) == 2:
            self.ground.keep_clear(disc(at, room))
        return self.put(None, at, turn, name, "Places", **more)

    def marks(self, name, places, turn=0, **more):
        return [self.mark(self._numbered(name), at, turn, **more) for at in places]

    def lamp(self, at, colour, strength, reach, lift=0):
        return self.put(None, at, name=self._numbered("Lamp"), group="Lamps", lift=lift).set(
            "Lamp", colour=colour, strength=strength, range=reach)

    def _numbered(self, name):
        self._counts[name] += 1
        return f"{name} {self._counts[name]}"

    # ---- The match

    def base(self, at, turn=0, template="WarpGate", name=None, room=7, **more):
        """On level ground of that radius."""
        self._make_room(at, room)
        is_first = not any(thing.name == template for thing in self._top)
        return self.put(template, at, turn, name or (template if is_first else None), **more)

    def deposit(self, at, scale=1.1, minerals=None):
        """With level ground for an extractor."""
        self._make_room(at, 3.5)
        thing = self.put("Minerals", at, (at[0] * 37 + at[-1] * 71) % 360, group="Deposits", scale=scale, lift=-.1)
        return thing.set("MineralSource", currentResources=minerals) if minerals else thing

    def _make_room(self, at, radius):
        if len(at) == 2:
            self.ground.flatten(at, radius)
            self.ground.keep_clear(disc(at, radius + 1))

    def starts(self, at, turn=0):
        """Eight starting places: the first at that place, the others within 5 m beside and 4 m behind it."""
        ranks = [(0, 0), (2, -1), (-2, -1), (0, -2.2), (4, -2), (-4, -2), (2, -3.4), (-2, -3.4)]
        return self.marks("Start", [self._beside(at, *turned(*rank, turn)) for rank in ranks], turn)

    def attack_group(self, name, at, target=None, spread=2.5, only=None):
        """Four points around a place; a list of places is taken as it is. `only` names the kinds that may come
        there, for a lane that is too narrow for the large ones."""
        places = at if isinstance(at, list) else [self._beside(at, *turned(0, spread, turn)) for turn in (45, 135, 225, 315)]
        group = {"name": name, "spawnPoint": self.marks(name, places, room=3)}
        if target:
            group["preferredTarget"] = target
        if only:
            group["hasSpawnPointRestrictions"] = True
            for point in group["spawnPoint"]:
                point.set("SpawnPointRestrictions", AllowedEnemies=only)
        return group

    @staticmethod
    def _beside(at, east, north):
        return (at[0] + east, *at[1:-1], at[-1] + north)

    def stage(self, base, starts, groups=(), waves=(), drops=(), nests=(), deposits=(), **fields):
        """What is fought for, from where, against what; without a base, nothing attacks. `drops` and `nests` are
        places. The match begins with the first stage; a level that is played in one piece has only that. Returns
        the object with its `StageConfig`, which takes any further fields."""
        stage = self.put(None, None, name=self._numbered("Stage"), group="Stages")
        self.stages.append(stage)
        self._stage_waves.append(list(waves))
        return stage.set("StageConfig", **({"mainBase": base} if base else {}), playerSpawnPoints=starts, attackGroups=list(groups),
                         dropPoints=self.marks("Drop", drops), possibleSpawnerLocations=self.marks("Nest", nests, room=5),
                         mineralSpots=list(deposits), **fields)

    def sides(self, first, second):
        """The starting places of two sides that fight each other. Without this, both have those of the first stage."""
        self._sides = first, second

    def hub(self, component, **fields):
        """Fields of a component of the hub, which gets that component if it lacks it. They count more than what
        the first stage gives it."""
        self.match.set(component, "Hub", **fields)

    def as_map(self, **rules):
        """Gives the level a record and a `WorldBuilder`, for what needs those; the rules are the record's
        `gameplayParameters`. Call it after the stages."""
        record = {"UID": self.name, "title": self.name, "isLocalLevel": True, "leaderBoardId": self.name, "leaderBoardKey": self.name,
                  "stages": [{"StageName": "Stage 0"}], "gameplayParameters": rules}
        with open(file_for(f"texts/maps/{self.stem}.json"), "w") as file:
            file.write(as_text(record) + "\n")
        start = self.stages[0].written["components"]["StageConfig"]["playerSpawnPoints"][0]
        menu = self.mark("Menu", self._beside(start.at, *turned(0, 3, start.turn)), start.turn + 180)
        self.match.set("BeforeThePlayer", "In-game menu", remove=True)
        self.put(None, None, name="Map").set("NetworkView").set(
            "WorldBuilder", loadOnStart=True, localLevel=True, UID=self.name, currentWorldJsonFileOverride=f"maps/{self.stem}.json",
            gameUI=self.match / "In-game menu", defaultStartPoint=menu, defaultStages=self.stages[:1])

    # ---- The look

    def light(self, **changes):
        """sun: (degrees above the horizon, the way it shines: 0 is to the north), colour, strength: of the sun;
        air: fields of `Surroundings`, over those of the biome; second_sun: (height, way, colour, strength);
        planet: (height, way, fields of `Planet`); weather: templates such as "Wind" and "Snow weather"."""
        self._light.update(changes, air={**self._light["air"], **changes.get("air", {})})

    def weather_ground(self):
        """Paints it as the biome does. Call it when the ground has its shape, and paint lanes over that."""
        self.biome.weathering(self.ground)

    def view(self, name, start, toward):
        """A camera of the level's sheet. Places on the ground are taken at the height of the eyes."""
        self._camera("Views", name, start, toward)

    def card(self, start, toward, field=50):
        """The camera for the level's picture in the menus."""
        self._camera(None, "Card", start, toward, field)

    def _camera(self, group, name, start, toward, field=60):
        start, toward = (at if len(at) == 3 else (at[0], float(self.ground.height(*at)) + EYES, at[1]) for at in (start, toward))
        pitch = math.degrees(math.atan2(start[1] - toward[1], math.hypot(toward[0] - start[0], toward[2] - start[2])))
        self.put(None, start, (pitch, heading(start, toward), 0), name, group).set(
            "Camera", enabled=False, output="Nowhere", hiddenLayers=["Signs"], fieldOfView=field)

    # ---- Writing

    def write(self):
        if not self.stages:
            raise ValueError("A level needs a stage.")
        self.ground.finish()
        self._dress()
        self._wire()
        self._look_from_above()
        # The ground stands before the ways, which are laid on it as the scene loads.
        things = [self.match, *self._land(), *self._lights(), *self._top, self._border(), self._ways()]
        self._give_ids(things)
        self._draw_minimap(file_for(f"panels/pictures/minimap-{self.stem}.jpg"))
        with open(file_for(f"scenes/{self.scene}.json"), "w") as file:
            file.write(as_text({"objects": [thing.data(self.ground) for thing in things]}) + "\n")

    def _draw_minimap(self, file):
        solids = [thing for thing in self._standing() if templates.is_solid(thing.template) and thing.parent]
        charts.write_minimap(file, self.ground, self.half, self.biome.material, solids)

    def _standing(self):
        return [thing for top in self._top if top.name not in ("Aloft", "Horizon") for thing in top.all()
                if thing.template and thing.at is not None]

    def _aloft(self):
        return self._groups["Aloft"].children if "Aloft" in self._groups else []

    def _dress(self):
        dresser = Dresser(self.ground, self.half, self.seed, self._standing(), self._aloft())
        for thing in self._standing():
            if thing not in self.to_come:
                dresser.shade_below(thing)
        rocks = list(itertools.chain(*map(dresser.cliffs, self.cliffs)))
        if self.biome.banks and rocks:
            dresser.seat_walls(self.biome.banks)
            rocks += dresser.fill_gaps()
        # What is solid comes first, or it would be set over small plants.
        rules = sorted(self.scatter, key=lambda rule: not templates.is_solid(rule.props[0]))
        for prop in itertools.chain(rocks, *map(dresser.scatter, rules)):
            # A batch shows all its members, however far away.
            self.group("Props" if templates.is_solid(prop.template) else "Litter").add(prop)
        self.group("Props").set("StaticBatch")
        dresser.finish()
        for mountain in itertools.chain(*map(dresser.horizon, self.horizon)):
            self.group("Horizon").add(mountain)

    def _wire(self):
        for number, (stage, waves) in enumerate(zip(self.stages, self._stage_waves), 1):
            if waves:
                stage.set("StageConfig", **write_waves(waves, self.stem + (f"-{number}" if number > 1 else ""), file_for))
        first = self.stages[0].written["components"]["StageConfig"]
        base, (ours, theirs) = first.get("mainBase"), self._sides or [first["playerSpawnPoints"]] * 2
        for start in ours:
            start.written["tag"] = "Respawn"
        approach = self.mark("Approach", (0, float(self.ground.near.heights.max()) + 30, 700))
        given = {
            "GameControllerBase": {"leaderBoardId": self.name, "leaderBoardKey": self.name, "MainObjective": base,
                                   "tacticalViewMaxDistance": max(self.half), "playerSpawnLocationsA": ours,
                                   "playerSpawnLocationsB": theirs},
            "WaveManager": {"target": base, **{key: first[key] for key in first if key.startswith(("waveConfig", "attackGroups"))}},
            "DropshipCaller": {"dropShipSpawnPoint": approach, "dropshipDropPoints": first["dropPoints"]},
            "GameControllerCTF": {"TeamABase": base}}
        own = self.match.written.get("change", {}).get("Hub", {}).get("components", {})
        for component, fields in given.items():
            self.hub(component, **{**{key: value for key, value in fields.items() if value}, **own.get(component, {})})

        start = ours[0].data(self.ground)
        self.match.written["change"].setdefault("Player", {}).update({key: start[key] for key in ("position", "rotation") if key in start})
        self.match.set("LevelPlan", "WorldOrigin", size=[2 * side for side in self.half], minimap=f"minimap-{self.stem}.jpg")
        self.match.set("LevelMusicManager", "Music", audioTracks=[
            {"key": "desert", "track": self.biome.music[0], "loop": True, "volume": .6},
            {"key": "combat", "track": self.biome.music[1], "loop": True, "volume": .5},
            {"key": "victory", "track": "music/victory"}])

    def _look_from_above(self):
        """From the south or, where the level is long, from the east."""
        wide, long = self.half
        far, floor = max(long * 1.2, wide * 1.75), float(self.ground.height(0, 0))
        east, north = (far * .5, 0) if long > wide else (0, -far * .55)
        self._camera("Views", "Above", (east, floor + far, north), (east * .12, floor, north * .22))
        views = self.group("Views").children
        views.insert(0, views.pop())

    def _land(self):
        near, far = (charts.write_sheet(sheet, name, f"levels/{self.stem}{ending}", self.biome.material, file_for)
                     for sheet, name, ending in zip(self.ground.sheets, ("Ground", "Far ground"), ("", "-far")))
        far.set("TerrainGenerator", holesIndex=charts.cells_under(self.ground.far, self.ground.near))
        return near.set("MeshCollider"), far.set("BuiltMesh", castsShadows=False)

    def _lights(self):
        light = self._light
        yield Thing("Air").set("Surroundings", **light["air"])
        yield Thing("Lighting", "Lighting", turn=(*light["sun"], 0)).set("Sun", "Shadows", colour=light["colour"], strength=light["strength"])
        if light.get("second_sun"):
            height, way, colour, strength = light["second_sun"]
            yield Thing("Second sun", turn=(height, way, 0)).set("Sun", colour=colour, strength=strength, shadows=False)
        if light.get("planet"):
            height, way, fields = light["planet"]
            yield Thing("Planet", turn=(-height, way, 0)).set("Planet", **fields)
        for weather in light.get("weather", ()):
            yield Thing(weather, weather)

    def _border(self):
        border, (wide, long) = Thing("Border", layer="Ignore Raycast"), self.half
        walls = [([2, 400, 2 * long + 4], [side * (wide + 1), 0, 0]) for side in (-1, 1)]
        walls += [([2 * wide + 4, 400, 2], [0, 0, side * (long + 1)]) for side in (-1, 1)]
        for ending, (size, centre) in zip(("", "#2", "#3", "#4"), walls):
            border.set("BoxCollider" + ending, size=size, centre=centre)
        return border

    def _ways(self):
        low, high = math.floor(self.ground.near.heights.min()) - 2, math.ceil(self.ground.near.heights.max()) + 25
        area = {"centre": [0, (low + high) / 2, 0], "size": [2 * self.half[0], high - low, 2 * self.half[1]],
                "usesColliders": True, "layers": WALKED_LAYERS}
        return Thing("Ways").set("WalkArea", **area, baked=self.stem).set("WalkArea#2", **area, baked=f"{self.stem}-large", kind=LARGE)

    def _give_ids(self, things):
        first = FIRST_ID + NAMES.index(self.name) * IDS_EACH
        ids = iter(range(first, first + IDS_EACH))
        for below in ("Players", "Hub"):
            self.match.set("NetworkView", below, id=next(ids))
        for thing in (thing for top in things[1:] for thing in top.all()):
            paths = list(templates.paths_with("NetworkView", templates.template(thing.template))) if thing.template else []
            if "NetworkView" in thing.written.get("components", {}) and "" not in paths:
                paths.append("")
            for path in paths:
                is_free = thing.template and not path and templates.template(thing.template)["components"].get("NetworkView", {}).get("isFree")
                thing.set("NetworkView", path, id=next(ids) + (FREE_IDS if is_free else 0))
