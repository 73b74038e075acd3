"""The music of the hangar, and of a match: calm while there is time to build, driving in a fight, and an end.

Each world has its own players: flute and lute in the desert, ice and voices in the snow, bronze and pulses on Zephyr.
The frontier has open strings and a horn that never rests; the derelict ship has a heart.
"""

from files import sound, write_all
from score import *


@sound(loudness=-24.5, effects="reverb 70 30 100", loops=True)
def hangar():
    score = Score(tempo=56, bars=16)
    chords = ("d2 a2 f#3 e4", "b1 f#2 d3 a3 e4", "g2 d3 b3 f#4", "a2 e3 b3 d4",
              "f#2 d3 a3 e4", "g2 d3 a3 b3", "e2 b2 g3 d4 f#4", "a1 e3 a3 c#4")
    dice = random.Random(11)
    for i, chord in enumerate(chords):
        score.chord(i * 8, chord, pad, 8, 0.4)
        strings = [name[:-1] + str(int(name[-1]) + 1) for name in chord.split() if name[-1] in "34"]
        for step in (0, 1.5, 3, 4, 5.5, 7):
            if dice.random() < 0.7:
                score.play(i * 8 + step, lute(dice.choice(strings), 2), dice.uniform(0.12, 0.24), dice.uniform(-0.6, 0.6))
    score.melody(32, "d4:3 e4:1 f#4:3 a4:1 b4:2 a4:2 f#4:4 g4:3 f#4:1 e4:3 d4:1 e4:6", horn, 0.12, 0.15)
    return score.sides


@sound(loudness=-22, effects="reverb 55 40 100", loops=True)
def desert():
    score = Score(tempo=66, bars=16)
    chords = ("d2 a2 d3 f3 e4", "bb1 f2 d3 a3", "g2 d3 bb3 a4", "a2 e3 a3 d4",
              "d2 a2 f3 c4", "eb2 bb2 g3 d4", "g2 d3 f3 bb3", "a1 e3 g3 c#4")
    for i, chord in enumerate(chords):
        score.chord(i * 8, chord, pad, 8, 0.4)

    score.melody(8, "a4:3 bb4:0.5 a4:0.5 g4:1 f4:1 e4:2", reed, 0.42, 0.2)
    score.melody(24, "d4:1 e4:0.5 f4:0.5 a4:3 g4:1 e4:2", reed, 0.42, 0.2)
    score.melody(36, "d5:3 c5:0.5 bb4:0.5 a4:2 bb4:1 g4:1 eb4:0.5 f4:0.5 g4:3", reed, 0.42, 0.2)
    score.melody(56, "a4:1 bb4:0.5 c#5:0.5 bb4:0.5 a4:0.5 g4:1 a4:3", reed, 0.42, 0.2)

    dice = random.Random(7)
    for i, chord in enumerate(chords):
        strings = [name for name in chord.split() if name[-1] in "34"]
        for step in (0, 1.5, 2, 3.5, 4.5, 6, 6.5, 7):
            if dice.random() < 0.75:
                score.play(i * 8 + step, lute(dice.choice(strings), 1), dice.uniform(0.2, 0.36), -0.4)

    deep, slap = drum(95, 62, 0.12, 0.2), drum(260, 210, 0.03, 0.6)
    for bar in range(16):
        for step, hit, level in ((0, deep, 0.5), (1.5, slap, 0.25), (2.5, deep, 0.3), (3, slap, 0.4), (3.75, slap, 0.16)):
            score.play(bar * 4 + step, hit, level, 0.1)
        for step in range(8):
            score.play(bar * 4 + step / 2, rattle(0.02, 4500), 0.14 if step % 2 else 0.07, 0.5)
    return score.sides


@sound(loudness=-18, effects="reverb 25 50 70", loops=True)
def combat():
    score = Score(tempo=132, bars=32)
    roots = "d d bb c d d f a".split()
    chords = {"d": "d3 a3 d4 f4", "bb": "bb2 f3 d4 f4", "c": "c3 g3 c4 e4", "f": "f3 a3 c4 f4", "a": "a2 e3 a3 c#4"}
    runs = {"d": "d4 a4 f4 a4", "bb": "d4 bb4 f4 bb4", "c": "c4 g4 e4 g4", "f": "c4 a4 f4 a4", "a": "c#4 a4 e4 a4"}
    deep, tom = drum(150, 45, 0.07, 0.5), drum(130, 75, 0.09, 0.4)
    snare = mix(drum(220, 170, 0.03, 0.3), (0, 0.9, rattle(0.035, 1200, 2)))
    for bar in range(32):
        at, root = bar * 4, roots[bar // 2 % 8]
        is_high = bar % 16 >= 8
        for step in range(16):
            octave = "2" if step % 8 in (3, 6) else "1"
            score.play(at + step / 4, bass(root + octave, 0.11), 0.36 if step % 4 == 0 else 0.25)
            score.play(at + step / 4, bow(runs[root].split()[step % 4], 0.13), 0.34 if step % 4 == 0 else 0.22, -0.45)
            score.play(at + step / 4, rattle(0.012, 7000), 0.3 if step % 4 == 2 else 0.12, 0.4)
        for step in (0, 1.5, 2.5) if bar % 2 else (0, 0.75, 2, 2.75):
            score.play(at + step, deep, 0.7)
        for step in (1, 3):
            score.play(at + step, snare, 0.5)
        if bar % 4 == 3:
            for i, step in enumerate((2, 2.25, 2.5, 3, 3.25, 3.5, 3.75)):
                score.play(at + step, tom, 0.4 + i * 0.05, (i / 3 - 1) * 0.6)
        if is_high and bar % 2 == 0:
            score.chord(at, chords[root], horn, 7, 0.2)
        if bar % 8 == 0:
            score.play(at, rattle(0.5, 3000, 3), 0.25, 0.2)
    theme = "d4:3 e4:1 f4:3 a4:1 g4:2 f4:2 e4:4 d4:3 f4:1 a4:3 d5:1 d5:4 c#5:4"
    score.melody(32, theme, horn, 0.4, 0.15)
    score.melody(96, theme, horn, 0.4, 0.15)
    score.melody(96, theme.replace("5", "6").replace("4:", "5:"), bow, 0.12, -0.2)
    return score.sides


@sound(loudness=-23, effects="reverb 85 20 100", loops=True, quality=0)
def snow():
    """No drums: single notes fall into a wide hall."""
    score = Score(tempo=60, bars=16)
    chords = ("e2 b2 g3 f#4", "c2 g2 e3 b3", "a1 e3 b3 c4", "b1 f#2 d3 a3", "e2 b2 g3 d4", "g2 d3 a3 b3", "c2 g3 b3 f#4", "b1 f#3 b3 e4")
    falls = ("b5 f#5 g5 e5", "b5 g5 e5 d5", "c6 b5 e5 a5", "a5 f#5 d5 b4", "d6 b5 g5 f#5", "b5 a5 d5 g5", "f#5 g5 b5 e5", "e5 f#5 b4 b5")
    for i, (chord, fall) in enumerate(zip(chords, falls)):
        score.chord(i * 8, chord, pad, 8, 0.3)
        for step, name, side in zip((0, 1.5, 3, 5) if i % 2 else (0.5, 2, 3, 6), fall.split(), (-0.5, 0.4, -0.2, 0.6)):
            score.play(i * 8 + step, glass(name, 1), 0.15, side)
            score.play(i * 8 + step + 0.75, glass(name, 1), 0.045, -side)
    score.melody(16, "e4:3 g4:1 a4:2 b4:2 a4:3 f#4:5", choir, 0.3, -0.15)
    score.melody(32, "g4:3 b4:1 d5:4 b4:3 a4:1 g4:4 e4:2 g4:2 f#4:4 e4:3 f#4:4", choir, 0.3, 0.15)
    return score.sides


@sound(loudness=-18, effects="reverb 45 35 90", loops=True, quality=0)
def snow_combat():
    """A gallop in threes, on great drums."""
    score = Score(tempo=112, bars=24)
    roots = "e e c d e e c b a c e b".split()
    chords = {"e": "e3 b3 g4", "c": "c3 g3 e4", "d": "d3 a3 f#4", "b": "b2 f#3 d#4", "a": "a2 e3 c4"}
    runs = {"e": "e4 e4 b3 e4 g4 f#4", "c": "e4 e4 c4 e4 g4 e4", "d": "d4 d4 a3 d4 f#4 e4", "b": "d#4 d#4 b3 d#4 f#4 d#4",
            "a": "e4 e4 a3 c4 e4 c4"}
    great, rim = drum(105, 48, 0.13, 0.6), drum(330, 250, 0.02, 1)
    for bar in range(24):
        at, root = bar * 4, roots[bar // 2]
        run = runs[root].split()
        for step in range(12):
            score.play(at + step / 3, bow(run[step % 6], 0.16), 0.24 if step % 3 else 0.38, -0.4)
            score.play(at + step / 3, rattle(0.025, 8000, 5), 0.07 if step % 3 else 0.18, 0.5)
            if step % 3 != 1:
                score.play(at + step / 3, bass(root + "2", 0.16), 0.22 if step % 3 else 0.32)
        for step, level in ((0, 0.85), (2 / 3, 0.4), (1, 0.55), (2, 0.8), (11 / 3, 0.45)):
            score.play(at + step, great, level)
        for step in (3, 10 / 3, 11 / 3) if bar % 4 == 3 else (1, 3):
            score.play(at + step, rim, 0.5, 0.25)
        if bar % 2 == 0:
            score.play(at, glass(run[4][:-1] + "5", 1), 0.25, 0.5)
            score.chord(at, chords[root], choir, 7, 0.3 if bar >= 8 else 0.12)
    score.melody(32, "e4:3 g4:1 b4:4 a4:1 g4:1 f#4:2 e4:4 g4:3 a4:1 g4:2 e4:2 f#4:4 d#4:4 "
                     "e4:3 a4:1 c5:4 b4:2 g4:2 e4:4 g4:3 f#4:1 e4:4 f#4:4 b3:4", horn, 0.4, 0.15)
    return score.sides


@sound(loudness=-23, effects="reverb 75 45 100", loops=True, quality=0)
def zephyr():
    """Its chords never come home, and its gongs go round in fives against the bar."""
    score = Score(tempo=75, bars=20)
    chords = ("f2 c3 g3 b3", "f2 d3 a3 b3", "db2 ab2 f3 g3", "eb2 bb2 g3 a3", "c2 g2 e3 f#3")
    rounds = ("f4 c5 b4 g4 e5", "f4 d5 b4 a4 g4", "db4 ab4 g4 f4 c5", "eb4 bb4 a4 g4 d5", "c4 g4 f#4 e4 b4")
    for i, (chord, names) in enumerate(zip(chords, rounds)):
        for half in (0, 8):
            score.chord(i * 16 + half, chord, pad, 8, 0.3)
        names = names.split()
        score.play(i * 16, gong(names[0][:-1] + "3", 1), 0.35)
        for step in range(21):
            if step % 7 != 6:
                score.play(i * 16 + step * 0.75, gong(names[step % 5], 1), 0.08 if step % 5 else 0.14, math.sin(step) * 0.7)
        for step in range(32):
            score.play(i * 16 + step / 2, pulse(names[step % 2][:-1] + "3", 0.2), 0.1 * math.sin(step / 32 * math.pi) ** 2, 0.3)
    score.melody(18, "a4:3 b4:2 e5:4 d5:4 -:3 c5:3 g5:4 f5:2 ab4:4 -:3 bb4:2 d5:3 a5:5 g5:3", siren, 0.13, -0.2)
    return score.sides


@sound(loudness=-18, effects="reverb 30 50 80", loops=True, quality=0)
def zephyr_combat():
    """Seven beats to the round, so that it always comes a step too soon."""
    score = Score(tempo=144, bars=28)
    runs = {"f": "f3 c4 f4 gb4 c4 ab4 f4", "db": "db3 ab3 f4 g4 db4 ab4 f4", "eb": "eb3 bb3 eb4 gb4 bb3 a4 gb4", "c": "c3 g3 e4 gb4 c4 g4 db4"}
    kick, clap = drum(170, 42, 0.06, 0.3), mix(rattle(0.008, 900, 6), (0.012, 1, rattle(0.03, 1400, 7)))
    for turn, root in enumerate("f f db c f f eb c f f db eb f db eb c".split()):
        at, run = turn * 7, runs[root].split()
        for step in range(28):
            score.play(at + step / 4, pulse(run[step % 7], 0.1), 0.2 if step % 7 else 0.32, 0.5 if step % 2 else -0.5)
            score.play(at + step / 4, rattle(0.008, 9000), 0.26 if step % 4 == 2 else 0.1, 0.3)
        for step, beats in ((0, 1.25), (1.5, 0.4), (2, 0.9), (3.5, 1.25), (5, 0.4), (5.5, 0.4), (6, 0.9)):
            score.play(at + step, bass(root + ("2" if beats < 0.5 else "1"), beats * score.beat), 0.36)
        for step in (0, 1.5, 3.5, 5, 6):
            score.play(at + step, kick, 0.75)
        for step in (2, 5.5, 6.25, 6.5, 6.75) if turn % 4 == 3 else (2, 5.5):
            score.play(at + step, clap, 0.45)
        for step, name in zip((0, 2, 3.5, 5.5), (run[0], run[5], run[3], run[2])):
            score.play(at + step, gong(name, 1), 0.28 if turn >= 4 else 0.12, -0.2)
    score.melody(56, "c5:3.5 f5:3.5 gb5:2 f5:1.5 c5:3.5 db5:3.5 g5:3.5 gb5:3.5 eb5:3.5 "
                     "f5:3.5 ab5:3.5 g5:3.5 f5:3.5 gb5:3.5 a5:3.5 g5:3.5 e5:3", siren, 0.24, 0.15)
    return score.sides


@sound(loudness=-23, effects="reverb 45 40 100", loops=True, quality=0)
def frontier():
    """Open fifths, and strings that travel in threes and twos."""
    score = Score(tempo=88, bars=24)
    chords = ("a1 e2 b3 e4", "g1 d2 a3 d4", "d2 a2 e4 f#4", "e2 b2 a3 b3", "c2 g2 d4 e4", "b1 f#2 a3 d4")
    strings = ("a3 e4 b4 e4 a4", "g3 d4 a4 d4 b4", "d3 a3 f#4 a4 e4", "e3 b3 a4 b4 e4", "c3 g3 d4 g4 e4", "b3 f#4 a4 d4 f#4")
    dice = random.Random(21)
    for part in range(12):
        at, chord, names = part * 8, chords[part % 6], strings[part % 6].split()
        score.chord(at, chord, pad, 8, 0.34)
        for number, step in enumerate((0, 0.75, 1.5, 2, 2.75, 3.5, 4, 4.75, 5.5, 6, 6.75, 7.5)):
            if part > 1 or number % 3 == 0:
                score.play(at + step, lute(names[number % 5], 1), 0.34 if number % 3 == 0 else dice.uniform(0.12, 0.24), -0.35)
        for step in (0, 1.5, 3, 4, 5.5, 7) if part > 3 else ():
            score.play(at + step, drum(120, 74, 0.1, 0.15), 0.34 if step % 4 == 0 else 0.16, 0.15)
        for step in range(16) if part > 1 else ():
            score.play(at + step / 2, rattle(0.018, 6000, 3), 0.11 if step % 3 == 0 else 0.045, 0.5)
    score.melody(16, "e4:3 a4:3 b4:2 d5:5 b4:1 a4:2 f#4:3 a4:3 e4:2 b4:8", horn, 0.22, 0.2)
    score.melody(56, "e5:3 d5:1 b4:4 a4:3 d5:3 e5:2 f#5:5 e5:1 d5:2 b4:6 a4:2 e4:8", reed, 0.3, -0.2)
    return score.sides


@sound(loudness=-18, effects="reverb 25 50 80", loops=True, quality=0)
def frontier_combat():
    """The same road at a gallop."""
    score = Score(tempo=138, bars=32)
    roots = "a a g g d d e e a a c c b b e e".split()
    runs = {"a": "a3 e4 a4 b4 e4 a4 e4 b4", "g": "g3 d4 g4 a4 d4 g4 d4 a4", "d": "d3 a3 d4 f#4 a3 d4 a3 f#4", "e": "e3 b3 e4 f#4 b3 e4 b3 a4",
            "c": "c3 g3 c4 e4 g3 d4 g3 e4", "b": "b3 f#4 b4 d5 f#4 a4 f#4 d5"}
    deep, slap = drum(140, 52, 0.09, 0.4), drum(290, 220, 0.025, 0.9)
    for bar in range(32):
        at, root = bar * 4, roots[bar // 2]
        run = runs[root].split()
        for step in range(16):
            strong = step % 8 in (0, 3, 6)
            score.play(at + step / 4, bow(run[step % 8], 0.12), 0.32 if strong else 0.16, -0.35)
            score.play(at + step / 4, rattle(0.02, 7000, 2), 0.17 if strong else 0.06, 0.45)
            if strong:
                score.play(at + step / 4, bass(root + "2", 0.2), 0.34)
                score.play(at + step / 4, deep, 0.75 if step % 8 == 0 else 0.45)
        for step in (1, 3) if bar % 4 < 3 else (1, 2.5, 3, 3.25, 3.5, 3.75):
            score.play(at + step, slap, 0.42, 0.2)
        if bar % 2 == 0:
            score.chord(at, f"{root}2 {run[1]} {run[2]}", pad, 8, 0.22)
    score.melody(32, "e4:3 a4:3 b4:2 d5:5 b4:1 a4:2 f#4:3 a4:3 e4:2 b4:6 -:2 e5:3 d5:3 b4:2 c5:5 b4:1 g4:2 f#4:3 b4:3 d5:2 e5:8", horn, 0.4, 0.15)
    return score.sides


@sound(loudness=-24, effects="reverb 90 30 100", loops=True, quality=0)
def wreck():
    """Something breathes behind the walls, and steel gives way now and then."""
    score, dice = Score(tempo=54, bars=18), random.Random(13)
    for part, chord in enumerate(("e1 b1 f2 c3", "e1 bb1 f2 b2", "eb1 bb1 e2 a2", "e1 b1 f2 ab2", "d1 ab1 eb2 a2", "e1 b1 f2 c3")):
        at = part * 12
        score.chord(at, chord, pad, 12, 0.42)
        score.chord(at + 5, " ".join(name[:-1] + str(int(name[-1]) + 1) for name in chord.split()[1:]), choir, 5, 0.13)
        for beat in (0, 0.42, 4, 4.42, 8, 8.42):
            score.play(at + beat, drum(62, 38, 0.16, 0.05), 0.55 if beat % 4 == 0 else 0.3)
        for _ in range(3):
            score.play(at + dice.uniform(0, 12), gong(dice.choice(("b2", "c3", "f3", "e2")), 1), dice.uniform(0.08, 0.2), dice.uniform(-0.8, 0.8))
            score.play(at + dice.uniform(0, 12), rattle(0.05, 2600, dice.randrange(9)), dice.uniform(0.02, 0.06), dice.uniform(-0.8, 0.8))
        for step, name in zip((2, 3.5, 5), ("b5", "f5", "e5") if part % 2 else ("c6", "b5", "f5")):
            score.play(at + step, glass(name, 1), 0.09, 0.5)
            score.play(at + step + 1, glass(name, 1), 0.03, -0.6)
    score.melody(26, "e5:5 f5:7 -:12 eb5:4 e5:8", siren, 0.05, -0.4)
    return score.sides


@sound(loudness=-18, effects="reverb 45 35 90", loops=True, quality=0)
def wreck_combat():
    """The heart runs, five beats to the round."""
    score = Score(tempo=150, bars=30)
    runs = {"e": "e3 f3 e3 bb3 b3", "d": "eb3 e3 eb3 a3 bb3", "f": "f3 gb3 f3 b3 c4"}
    beat, plate = drum(96, 40, 0.1, 0.25), mix(rattle(0.03, 1800, 4), (0, 0.6, drum(420, 380, 0.05, 0.8)))
    for turn, root in enumerate("e e e d e e f d e e f f d d f e e e d f e e f d".split()):
        at, run = turn * 5, runs[root].split()
        for step in range(20):
            score.play(at + step / 4, bow(run[step % 5], 0.09), 0.3 if step % 5 == 0 else 0.15, -0.4)
            score.play(at + step / 4, rattle(0.01, 8500, 6), 0.16 if step % 4 == 2 else 0.06, 0.4)
        for step, level in ((0, 0.9), (0.5, 0.55), (2, 0.8), (2.5, 0.45), (4, 0.5)):
            score.play(at + step, beat, level)
            score.play(at + step, bass(run[0][:-1] + "1", 0.24), 0.42)
        for step in (1.5, 3.5) if turn % 4 < 3 else (1.5, 3, 3.5, 4.5):
            score.play(at + step, plate, 0.36, 0.25)
        if turn % 2 == 0:
            score.chord(at, f"{run[0]} {run[3]} {run[4][:-1]}4", choir, 9, 0.3 if turn >= 4 else 0.14)
        if turn % 4 == 0:
            score.play(at, gong(run[0][:-1] + "2", 1), 0.5, -0.3)
    score.melody(40, "e4:5 f4:5 bb4:5 b4:5 c5:5 b4:5 f4:5 e4:5 eb4:5 e4:5 a4:5 bb4:5", horn, 0.34, 0.1)
    return score.sides


@sound(loudness=-16, effects="pad 0 2 reverb 55 40 100")
def victory():
    score = Score(tempo=104, bars=5, loops=False)
    for beat, chord, beats in ((0, "d3 a3 d4 f#4", 1.5), (2, "d3 a3 d4 f#4", 0.6), (3, "e3 b3 e4 g#4", 0.8),
                               (4, "f#3 a3 d4 a4", 3), (8, "g3 b3 d4 b4", 1.8), (10, "a3 c#4 e4 a4", 1.8),
                               (12, "d2 d3 a3 d4 f#4 a4 d5", 6)):
        score.chord(beat, chord, horn, beats, 0.35)
    score.melody(4, "a4:2 d5:1 e5:1 d5:1 b4:1 c#5:1 e5:1 f#5:5", horn, 0.4)
    score.chord(0, "d2 a2 d3", pad, 8, 0.5)
    score.chord(12, "d3 f#3 a3 d4", pad, 5, 0.6)
    kettle = drum(110, 72, 0.2, 0.3)
    for beat, level in ((0, 0.8), (2, 0.5), (3, 0.6), (4, 0.9), (8, 0.6), (10, 0.6), (11, 0.4), (11.25, 0.5), (11.5, 0.6),
                        (11.75, 0.8), (12, 1.1)):
        score.play(beat, kettle, level)
    for beat in (0, 4, 12):
        score.play(beat, rattle(0.6, 2800, 3), 0.3)
    return score.sides


if __name__ == "__main__":
    write_all()
