"""The music of the hangar, and of a match: calm while there is time to build, driving in a fight, and an end."""

from files import sound, write_all
from score import *


@sound(loudness=-26, effects="reverb 70 30 100", loops=True)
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
