"""A refinery at the closed end of a canyon. The swarm comes down the canyon, later through a side gully too."""

from desert_biome import DESERT
from level import Level
from regions import Way, box, disc, outline
from waves import Wave

TABLELAND, YARD, LOOKOUT = 9, 1.5, 5

level = Level("DesertIntro", DESERT, size=1, height=TABLELAND)
ground = level.ground

ground.roughen(1.2, 30)
ground.dunes(7, 70, where=~box((0, 0), (170, 260)), edge=60)
basin = outline((-30, -74), (24, -76), (34, -48), (30, -12), (12, 2), (-18, 0), (-33, -24)).rough(2.5, 14)
ground.plateau(basin, 0, bumps=.35)
ground.plateau(box((-2, -60), (46, 26), corner=8), YARD, edge=9)
canyon = ground.lane([(-6, -10), (-12, 12), (-4, 32), (-16, 54), (-10, 74)], [20, 8, 18, 9, 16], [0, .3, 1, 2, 2.5], rough=1)
gully = ground.lane([(22, -16), (30, 6), (24, 28), (31, 50), (24, 70)], [12, 7, 12, 7, 13], [0, .8, 2, 3, 3.5], rough=.8)
ground.plateau(disc((9, -8), 7.5).rough(1, 8), LOOKOUT, edge=2.5)
climb = ground.ramp((4, -30), (8.5, -12), 5)

level.weather_ground()
road = Way([(0, -52), (-5, -32), (-7, -10), (-12, 12), (-4, 32), (-16, 54), (-10, 74)], 5)
for way in (road, gully.grown(-2.5), climb.grown(-1)):
    ground.paint("track", way.rough(.8, 5), 2)
ground.tracks(road)
ground.keep_clear(box((0, -40), (44, 44)) | disc((9, -8), 5))

for at, turn in [((-9, -40), -20), ((-11.2, -41.1), -32), ((9, -40), 20), ((11.2, -41.1), 32), ((-14, -16), -10), ((2, -20), 15)]:
    level.piece("Barrier", at, turn)
for at, turn in [((7, -60), 15), ((8.2, -61.2), 100), ((-7.5, -62), -20)]:
    level.piece("Crate", at, turn)
level.piece("Boulder", (-1, 33), 40, scale=1.7)

deposits = [level.deposit(at) for at in [(-17, -56), (16, -54), (-24, -22), (-8, 36), (23, 28)]]
RUNNER, LEAPER, FLYER = "BugModel2AI", "BugModel2AIL2", "Insect"
level.stage(
    level.base((0, -58)), level.starts((0, -46)), deposits=deposits, drops=[(-5, -51), (5, -51), (-9, -47)],
    groups=[level.attack_group("Canyon", (-10, 73)), level.attack_group("Gully", (24, 69))],
    waves=[Wave("Scouts", [RUNNER], 7, 1.3, group=0, share=1),
           Wave("The pack", [RUNNER], 14, .8, group=0, share=1),
           Wave("Leapers", [RUNNER, RUNNER, LEAPER], 18, .7, group=0, share=1),
           Wave("The gully", [RUNNER, FLYER], 20, .6, group=1, share=.8, damage=.1),
           Wave("Both ways", [RUNNER, LEAPER, FLYER], 28, .5, group=0, share=.5, damage=.2),
           Wave("The brute", [RUNNER, LEAPER], 26, .55, group=0, share=.7, bosses=["ArthromahreBoss"], damage=.3)])
level.hub("Comentator", initialExplanation="voices/introduction-defense")

level.view("Start", (0, -46), (-4, 0))
level.view("Lookout", (9, -8), (-4, -50))
level.view("Canyon", (-4, 30), (-14, 8))
level.card((-20, 9, -30), (4, 3, -56))
level.write()
