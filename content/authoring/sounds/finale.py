"""What is heard as the war ends. Its beats fall where `levels/ZephyrCore.py` lets light break out, and the ship leave."""

from files import sound, write_all
from score import *

FLARE, CROWN, HOME = 2, 7, 14.5


def swell(seconds, start, end):
    """Air that is drawn in, or driven ahead of something."""
    return shaped(low(noise(seconds + .3, 9), glide(start, end, seconds / 2)), (0, 0), (seconds, 1), (seconds + .3, 0))


@sound(loudness=-18, effects="pad 0 2 reverb 65 40 100")
def sunrise():
    """The chords of Zephyr come home at last; its gongs still go round in fives."""
    score = Score(tempo=72, bars=6, loops=False)
    deep, kettle = drum(80, 28, .5, .3), drum(110, 70, .2, .3)
    score.play(0, swell(FLARE * score.beat, 250, 3000), .5)
    score.chord(0, "f1 c2", pad, FLARE, .5)

    score.play(FLARE, deep, 1.2)
    score.play(FLARE, gong("f2", 1), .8, -.2)
    score.play(FLARE, swell((CROWN - FLARE) * score.beat, 300, 2400), .3, .2)
    score.chord(FLARE, "f2 c3 g3 b3", choir, 3, .3)
    score.chord(FLARE + 2.5, "g2 d3 b3 e4", choir, 2.5, .4)
    for step, name in enumerate("f3 c4 g3 b3 e4 c4 g4 b4 e4 g4 b4 e5 c5 g5 b5 e5 g5 b5 c6 e6".split()):
        score.play(FLARE + step / 4, gong(name, 1), .1 + step * .008, math.sin(step) * .7)

    for beat, chord, beats in ((CROWN, "f2 c3 a3 c4 f4", 3), (CROWN + 3, "bb1 f3 bb3 d4", 2), (CROWN + 5, "c2 g3 c4 e4", 2.5),
                               (HOME, "f2 c3 f3 a3 c4", 5)):
        score.chord(beat, chord, horn, beats, .34)
        score.chord(beat, chord, choir, beats, .3)
        score.play(beat, kettle, 1)
        score.play(beat, deep, .8)
        score.play(beat, rattle(.6, 2800, 3), .3)
    for step in range(6):
        score.play(HOME - 1.5 + step / 4, kettle, .3 + step * .1)
    score.melody(CROWN, "c5:1 f5:2 a5:1.5 g5:.5 f5:1 d5:1.5 e5:1 c5:.5 f5:4", horn, .4, .1)

    score.chord(HOME + 4, "f2 c3 g3 a3 c4", pad, 5, .5)
    for step in range(20):
        score.play(HOME + step / 2, gong("f4 c5 a4 g4 f5".split()[step % 5], 1), .14 * (1 - step / 22), math.sin(step) * .7)
    return score.sides


if __name__ == "__main__":
    write_all()
