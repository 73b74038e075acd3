"""Two pits face each other across an open floor under a crane. A covered cut runs along each flank."""

from desert_biome import DESERT
from level import Level
from regions import Way, box, disc

PIT, BENCH, RIM = -4, 5, 10

level = Level("Quarry", DESERT, size=1, height=RIM + 10, cell=1.5)
ground = level.ground


def both(x, z):
    return (x, z), (-x, -z)


# ---- The land

ground.roughen(30, 150, where=~box((0, 0), (260, 340)), edge=80, crests=True)
for size, height in [((108, 196), RIM + 5), ((92, 180), RIM), ((76, 162), BENCH)]:
    ground.plateau(box((0, 0), size, corner=8), height, edge=1.5)
ground.plateau(box((0, 0), (36, 60), corner=3), 0, edge=1.5)
ground.plateau(box((0, -62), (62, 30), corner=3).opposed(), PIT, edge=1.5)
ways = []
for side in (-1, 1):
    ways.append(ground.lane([(0, 50 * side), (0, 28 * side)], 9, [PIT, 0], edge=1.5))
    ways.append(ground.lane([(28 * side, z) for z in (-52, -30, 30, 52)], 7.5, [PIT, -1, -1, PIT], edge=1.5, winds=False))
    ways.append(ground.lane([(28 * side, 0), (15 * side, 0)], 6, [-1, 0], edge=1.5))
    ground.lane([(14 * side, 14 * side), (14 * side, 33 * side)], 4, [0, BENCH], edge=1.5)
    ground.keep_clear(box((14 * side, 39 * side), (12, 10)))
ground.keep_clear(box((0, -62), (50, 24)).opposed() | box((0, 0), (30, 54)))

level.weather_ground()
for way in ways:
    ground.paint("track", way.grown(-1).rough(.6, 5), 2)
ground.tracks(Way([(0, -60), (0, -28), (-6, -10), (6, 10), (0, 28), (0, 60)], 4))

# ---- The match

gates = [level.base(at, turn) for at, turn in zip(both(0, -69), (0, 180))]
starts = [level.starts(at, turn) for at, turn in zip(both(0, -57), (0, 180))]
deposits = [level.deposit(at) for place in [(-20, -70), (20, -70), (-11, -19)] for at in both(*place)]
level.stage(gates[0], starts[0], deposits=deposits, drops=both(0, -12))
level.sides(*starts)
level.hub("GameControllerCTF", TeamABase=gates[0], TeamBBase=gates[1])

level.view("Pit", (-8, -60), (2, 6, 0))
level.view("Bench", (-14, -36), (4, 5, 10))
level.view("Flank", (28, -36), (28, 0))
level.card((-26, 16, -44), (2, 7, 4))
level.write()
