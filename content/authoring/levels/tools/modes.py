"""Gives a level its mode: one call, after its stages and before `level.write()`.

A stage's `nests` get their nests here. Gates face along their turn, and need 7 m of free ground before them."""

from regions import disc, turned

NEST = "SK_ScaramarSpawner"
# Where players stand in the hold of a dropship, ahead of its middle and aside.
HOLD = [(1.4, 0), (.4, .5), (.4, -.5), (-.6, .5), (-.6, -.5), (-1.6, .5), (-1.6, -.5), (-2.6, 0)]


def config(stage):
    return stage.written["components"]["StageConfig"]


def bases(level):
    return [config(stage)["mainBase"] for stage in level.stages]


def before(base, ahead, aside=0):
    east, north = turned(aside, ahead, base.yaw())
    return base.at[0] + east, *base.at[1:-1], base.at[-1] + north


def put_nests(level, stage):
    return [level.put(NEST, place.at, place.at[0] * 37 % 360) for place in config(stage)["possibleSpawnerLocations"]]


# ---- From base to base

def protect(level, collector=True, **fields):
    """Base after base. A stage ends with its waves, or with the last of the nests that have woken."""
    level.to_come = bases(level)[1:]
    for number, stage in enumerate(level.stages):
        if nests := put_nests(level, stage):
            stage.set("SpawnerController", spawners=nests, stage=number)
    if collector:
        fields["actorToProtect"] = level.put("Collector", before(bases(level)[0], 4, -6.5), bases(level)[0].yaw(), "Collector")
    level.hub("GameControllerProtect", stages=level.stages, **fields)


def escort(level, legs=(), speed=1, rest=30):
    """The collector drives from base to base; `legs` may name, for each leg, the places that it passes."""
    for number, places in enumerate(legs):
        for point in level.marks("Way point", places, room=3):
            point.set("MinerWayPoints", stage=number)
    protect(level, isEscort=True, escortMinerSpeed=speed, escortCheckpointTime=rest)


def payload(level, seconds=120, rest=30):
    """The players carry it, and have so many seconds for each leg."""
    bomb = level.put("PayloadBaseObject", before(bases(level)[0], 6.5), name="Payload", lift=.5)
    protect(level, False, isEscort=True, actorToProtect=bomb, payloadBombTimer=seconds, escortCheckpointTime=rest)


def rescue(level, arrival, pads, **fields):
    """`arrival` and each of the `pads` is (place, turn) of a ship, which needs 8 m around it; those who wait for
    it shelter 11 m behind. The players begin in the first one's hold, and come back at the first stage's starts.
    The last stage wants one wave more than there are pads. Further fields are those of `SnowRescueController`."""
    def ship(at, turn, template="Landed dropship"):
        level.ground.keep_clear(disc((at[0], at[-1]), 8))
        return level.put(template, at, turn).set("LandedDropship", goBackToSpace=False, landed=False)

    ships = [ship(*pad) for pad in pads]
    posts = [level.base(before(one, -11), one.yaw(), "Rescue post", room=4) for one in ships]
    # It comes with the match, so the ways that are baked for the level know nothing of it.
    first = ship(*arrival, "Arrival dropship").set("Obstacle", size=[3.6, 4, 10.6], centre=[0, 1.8, .6])
    hold = level.marks("Hold", [before(first, ahead, aside) for ahead, aside in HOLD], first.yaw() + 180, lift=1.05)
    level.sides(hold, hold)
    wind = level.put(None, None, name="Storm").set("SoundSource", group="Sound Effects", clip="winds/storm", loop=True, volume=.5)
    protect(level, False)
    level.to_come += ships + posts
    level.hub("SnowRescueController", dropship=first, wind=wind, stage4Targets=posts, stage4Dropships=ships, **fields)


def survival(level, extraction=60):
    """Its bases are `level.base(at, template="Beacon")`. The ship lands at the last, which needs 12 m around it."""
    level.to_come = bases(level)
    level.ground.keep_clear(disc(bases(level)[-1].place(), 12))
    level.hub("GameControllerSurvival", stages=level.stages, extractionShipTimer=extraction)


# ---- Gates to capture

def domination(level, intervals=(90, 75, 60, 45), on_easy=2, on_normal=3, all_gates=False):
    """Each stage is a gate, with its own attack groups; the waves are those of the first, where the players begin.
    A lone player gets only the first so many gates on the easy difficulties."""
    for number, gate in enumerate(bases(level)):
        gate.set("BaseDifficultyActivator", Easy=number < on_easy, Normal=number < on_normal)
    level.hub("GameControllerDomination", stages=level.stages, waveIntervals=list(intervals), attackAllGates=all_gates)


def paint_side(thing, team):
    """Gives it the colour of the team in whose half it stands: teal for one's own, orange for the rivals'."""
    thing.set("Model", accent=[[0, .636, .611], [1, .4, .08]][team]).set("SideColours", team=team)


def supremacy(level):
    """Each stage is a gate. The sides begin where `level.sides` says."""
    level.hub("GameControllerSupremacy", stages=level.stages)


# ---- The others

def conquer(level, **hive):
    """The hive begins in one of the first stage's nests, which lie at least 100 m from the start. Further fields
    are those of `Overmind`."""
    put_nests(level, level.stages[0])
    level.hub("GameControllerConquer", targets=bases(level)[:1])
    level.hub("WaveManager", waveInterval=120)
    level.hub("Overmind", **hive)


def versus(level, gates, returns=()):
    """Both deathmatches and Capture the flag, with the gates of the two sides. In the deathmatches the fallen of
    either side also come back at the `returns`."""
    gates[1].set("ZelvorStructure", teamId=1)
    for team, gate in enumerate(gates):
        gate.set("SideColours", team=team)
    level.hub("GameControllerCTF", TeamABase=gates[0], TeamBBase=gates[1])
    level.hub("GameControllerDeathMatch", playerSpawns=level.marks("Return", returns))


# ---- Shortcuts

def bridge(level, at, turn=0):
    """25 m long, with its floor at (x, y, z). Its middle third comes out for five seconds at the press of a button."""
    return level.piece("Sliding bridge", at, turn)


def lift(level, at, height, turn=0):
    """Two cabins of 3.5 m, the lower at (x, y, z). One walks in along `turn`, and out the same way over a gangway
    that ends 7.5 m on."""
    cabins = level.piece("Lift", at, turn)
    cabins.written["change"] = {"Top": {"position": [0, height, 0]}}
    return cabins
