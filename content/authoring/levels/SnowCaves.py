"""A drill stands under the skylight of a dome of ice. Four tunnels open before the players, the Rift behind their gate,
and only the Maw is wide enough for what is large."""

from dataclasses import replace

from biomes import Scatter
from cave_plan import DEN_RADIUS, DOME_HEIGHT, DOME_RADIUS, SKYLIGHT, TUNNELS
from level import Level
from regions import Way, box, disc, patches
from returning import returns
from snow_biome import BLUE, COMBED, GLACIER, RED, SERACS, STRATA, YELLOW, put_cargo, undergrowth
from swarm import BOMB, BRUTE, CLUSTER, CORRUPTOR, DROID, DRONE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION, STRIDER, TANK
from waves import Wave, tuned

GLACIER_TOP, LEDGE, LAKE = 9, 3.2, -.7
GATE = (0, -24)
# Before the players, so that they see them from where they begin.
HOME_DEPOSITS = [(-8, -3), (8, -3)]
LAMPS = [(-14, 3), (23, 3), (-6, -20.5), (6, -20.5), (-31, -1), (31, 0), (-15, 25), (-13.5, -9), (18.5, -6), (11, 17)]
SMALL = [RUNNER, LEAPER, FLYER, BOMB, CLUSTER, MANTIS, FORKTAIL, CORRUPTOR, DROID]

level = Level("SnowCaves", replace(GLACIER, material="cave-ground"), size=2, height=GLACIER_TOP, cell=1.5)
ground = level.ground

# ---- The land

ground.roughen(1, 24)
floor = disc((0, 0), DOME_RADIUS)
tunnels = [Way(tunnel.points, tunnel.widths) for tunnel in TUNNELS.values()]
for way, tunnel in zip(tunnels, TUNNELS.values()):
    floor |= way | disc(tunnel.points[-1], DEN_RADIUS)
    ground.keep_clear(way.grown(-.5) | disc(tunnel.points[-1], 6))
ground.plateau(floor.grown(1.8), 0, edge=1.5, bumps=.25)
lake = Way([(-13, -7), (-2, -5), (10, -3), (17, 8)], [7, 13, 15, 7]).rough(1.5, 9)
ground.plateau(lake, LAKE, edge=4)
islets = (disc(HOME_DEPOSITS[0], 3.4) | disc(HOME_DEPOSITS[1], 3.4)).rough(.6, 5)
ground.plateau(islets, -.2, edge=2)
lake -= islets.grown(.7)
ground.plateau(disc(SKYLIGHT, 8), .4, edge=3)
for at, size, turn, foot in [((-29, 12), (11, 17), 25, (-18, 2)), ((-3, 32), (15, 10), 0, (-9, 19))]:
    ground.plateau(box(at, size, turn, 4).rough(.7, 7), LEDGE, edge=2.5)
    ground.ramp(foot, at, 4.5)
    ground.keep_clear(disc(at, 5))
ground.plateau(box((0, -28), (30, 16), corner=7), .9, edge=5)
# Over a horn of the skull that still lies in the ice.
ground.lift(disc((36.5, 30.5), 5) - floor.grown(1.8), 2.6, edge=5)
# Level, where the players begin.
ground.plateau(disc((0, -15.5), 5.5), .4, edge=3)
ground.keep_clear(disc((0, -4), 29))

trail = Way([(27, -22), (16, -15.5), (6, -12.5), (-6, -13.5), (-15, -7), (-15, 6), (-7, 15)], 2.6)
ground.paint("ice", lake.grown(.5) - ground.above(LAKE + .12), 1)
ground.paint("ice", (floor.grown(-2) & patches(7, .2, 3)) - disc((0, 0), DOME_RADIUS), 1)
ground.stain((.66, .74, .84), ~floor.grown(-.5), 2.5)
ground.stain((.5, .56, .66), ~floor.grown(3), 1)
ground.paint("road", trail, 1)
# Painted light costs nothing: daylight below the shaft, warm pools around the lamps, and dusk between them.
# The light from above is blue already, so this is nearly grey.
pools = disc(LAMPS[0], 2)
for at in LAMPS[1:]:
    pools |= disc(at, 2)
ground.stain((.66, .69, .75), ~(disc(SKYLIGHT, 8) | pools | lake), 9)
ground.stain((1, .74, .44), pools, 3.5)

# ---- What stands there

# Makers of maps may put one on a mountain, so only this one is hidden from eyes high above.
cave = level.piece("Ice cave", (0, 0, 0)).set("Model", material="cave-ice-below").set("Model", "Icicles", material="cave-ice-below")
level.piece("Drill rig", SKYLIGHT, seated=False)
put_cargo(level, (-24, -20), 35, RED, YELLOW, BLUE)
put_cargo(level, (24, -19), -30, YELLOW)
for at, turn in [((-19, -12), -70), ((23, -11.5), 70), ((14, 23), 25), ((-16, 17), -30), ((-26, 17), -10), ((2, 31), 70)]:
    level.piece("Barrier", at, turn)
for at in LAMPS:
    lamp = level.piece("Road lamp", at).set("Lamp", "Light", colour=[1, .6, .22], strength=60, range=11)
    for halo in ("Halo", "Halo across"):
        lamp.set("DoomGlow", halo, quadColor=[1, .8, .4, .32])
    # Brighter, it would turn red before the blue walls.
    level.put(None, at, name="Lamplight", group="Lamps").set("Model", name="lamp_light", material="veil", values={"colour": [.88, .72, .34, .85]}, castsShadows=False)
for at in [(-17, -13), (-12, -15.5), (18.6, -14.2), (17, 5), (-17.5, 4.5), (9, -14.6)]:
    for aside, ahead, scale in ((0, 0, 1.7), (.9, .6, 1.2), (-.7, .9, 1.4)):
        level.piece("Lantern pod", (at[0] + aside, at[1] + ahead), at[0] * 40 + aside * 90, scale=scale).set("Model", paints=[{"paint": "Pod", "material": "amber-lamp"}])
    level.put(None, at, name="Podlight", group="Lamps").set("Lamp", colour=[1, .5, .14], strength=16, range=6)
for at, turn, scale in [((21.5, -13.6), 105, .42), ((-21, -13), 100, .45)]:
    level.piece("Strata 2", at, turn, scale=scale)
# It lay in the ice before the drill came.
level.piece("Leviathan skull", (26.5, 24.6), 172, scale=.95, seated=False)
for at, turn in [((-20, -25), 10), ((-19, -26.4), 70), ((20, -23), -20), ((2, 1), 40)]:
    level.piece("Crate", at, turn)

level.put(None, (SKYLIGHT[0], DOME_HEIGHT + 5, SKYLIGHT[1] - 2), (90, 0, 0), "Daylight").set(
    "Lamp", colour=[.78, .92, 1], strength=11000, range=70, angle=58, shadows=True)
for way, colour in zip(tunnels, ([.6, .52, 1], [.3, .95, 1], [.2, 1, .65], [1, .66, .3], [1, .16, .24])):
    for share in (.22, .45, .68, .92):
        level.lamp(way.at(share), colour, 110, 18, lift=4.5)
    # The mouths shine into the dome, so that one knows from where the swarm comes.
    level.lamp(way.at(.05), colour, 300, 21, lift=3.5)

# From above, one sees the floor and the land around; from within, and in flight, only the roof. Its ice is hidden from the same
# height.
inside = level.put(None, (0, 0, 0), name="Inside", scale=(180, 30, 180))
culling = level.put(None, None, name="Culling").set(
    "OcclusionGroup", PlayerStartsOutside=False, occlusionVolumes=[inside], OutsideGameObjects=[level.group("Horizon")],
    InsideGameObjects=[cave / "Opening"])
inside.set("OcclusionManager", masterGroup=culling)

walls = disc((0, 0), DOME_RADIUS) - disc((0, 0), 30)
level.cliffs = []
level.scatter = [Scatter(SERACS, 26, (.7, 1.6), company=1, leans=0, where=walls),
                 Scatter(STRATA, 16, (.35, .65), leans=0, drift="scree", turns=COMBED, where=walls),
                 Scatter(["Ice blades"], 30, (.6, 1.4), company=1, where=walls),
                 Scatter(["Ice splinters"], 70, (.8, 2.6), company=2, where=floor.grown(-.5) - floor.grown(-2.5)), *undergrowth(floor.grown(-1), 2, built_on=disc((0, -12), 27))]
level.light(sun=(72, 160), colour=[.6, .8, 1], strength=.6, air={
    "sky": "", "lightFrom": "", "skyTop": [.78, .88, .98], "skyHorizon": [.3, .42, .56], "ground": [.4, .46, .56], "clouds": 0, "ambientLight": .68,
    "fog": .0034, "fogThinning": 0, "bloom": .3, "contrast": 1.18, "saturation": 1.08})

# ---- The match

# What lies across the lake and in the tunnels is worth the risk.
deposits = [level.deposit(at, minerals=900) for at in HOME_DEPOSITS]
FAR_DEPOSITS = [(30, 13), (36, 58), (-62, -25)]
deposits += [level.deposit(at, minerals=1500) for at in FAR_DEPOSITS]
# Little light reaches the ground between their crystals.
for at in HOME_DEPOSITS + FAR_DEPOSITS:
    ground.stain((.4, .44, .56), disc(at, 1.5).rough(.25, 2), 1.6)
# A crate comes down 17 m before the point that its ship makes for, which is to the north of it: here, before the players
# and beside their crystals, where a little further on it would lie on the drill.
drops = [(x, z - 17) for x, z in [(-11.5, -9.5), (11.5, -9.5), (3.5, -9)]]
starts = level.starts((0, -13.5))
level.stage(
    level.base(GATE), starts, deposits=deposits, drops=drops,
    # They wake before the dens, behind the last bend, so that nobody waits long for them. Turrets at the tunnels' mouths don't stop
    # drones, which rise behind the drill, nor striders, which outrange them: so even who builds fast has to fight.
    groups=[level.attack_group("Drill", [(-7, 19), (7, 19)], only=[DRONE, FLYER]),
            *(level.attack_group(name, tunnel.points[-2], only=None if name == "Maw" else SMALL) for name, tunnel in TUNNELS.items())],
    # All striders come through the Maw: of more than ten at once one would see only a tangle of legs.
    # On Normal, newcomers who build slowly win three times in five.
    waves=tuned([Wave("The old shaft", [RUNNER, RUNNER, LEAPER] * 2 + [DRONE], 18, .6, group=4, share=.8, damage=-.3),
                 Wave("Bats", [FLYER, FLYER, LEAPER] * 6 + [DRONE, DRONE], 32, .35, group=3, share=.5, health=.5, damage=.1),
                 Wave("Lights in the rift", [RUNNER, BOMB, BOMB] * 8 + [DRONE, DRONE, DRONE], 46, .3, group=5, share=.6, health=.7, damage=.2),
                 Wave("Something knocks", [RUNNER, MANTIS] * 10 + [DRONE, DRONE, DRONE, DRONE, STRIDER], 46, .35, group=1, bosses=[BRUTE, BRUTE], share=.5, health=.7, damage=.35),
                 Wave("The lost shift", [DROID, DROID, DRONE, CORRUPTOR] * 3 + [STRIDER], 30, .5, group=5, share=.7, health=.9, damage=.6),
                 Wave("From all sides", [MANTIS, LEAPER, FORKTAIL, FLYER] * 3 + [STRIDER, DRONE], 72, .3, share=.25, health=.85, damage=.65),
                 Wave("What the drill woke", [LEAPER, MANTIS, FORKTAIL, CLUSTER, FLYER, STRIDER], 66, .34, group=1, share=.4,
                      bosses=[REAVER, BRUTE, SCORPION, TANK], health=.9, damage=.8)], Normal=(.65, -.3, -.5, .67)))

returns(level, starts, [(-29, 12), (-3, 31), (27, 9)], GATE)
level.hub("WaveManager", gameStartCoolDown=20)
level.hub("WavePace", start=20)
level.hub("WaveOmens", omens=[None, *(level.put("Wave omen", tunnel.at(.05), group="Omens", lift=3.5) for tunnel in tunnels)])

level.view("Drill", (-8, -12), (3, 10, 10))
level.view("Ledge", (26, 12), (-6, 4, -16))
level.view("Maw", (30, 55), (12, 4, 26))
level.card((5, 2.1, -10.8), (8.4, 10, 9), 70)
level.write()
