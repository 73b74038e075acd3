"""Waves that players begin with when they write their own. They suit any land, so they come by all its ways."""

import json

from level import file_for
from swarm import BOMB, BRUTE, CLUSTER, DRAKE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION, STRIDER
from waves import Wave

WAVES = [Wave("Scouts", [RUNNER], 10, 1),
         Wave("The pack", [RUNNER, RUNNER, LEAPER], 18, .8),
         Wave("Wings", [FLYER, FLYER, RUNNER], 22, .7),
         Wave("Stings", [RUNNER, LEAPER, FORKTAIL], 28, .6),
         Wave("Bombs", [LEAPER, RUNNER, BOMB, CLUSTER], 32, .5),
         Wave("The reaver", [RUNNER, LEAPER, BRUTE], 36, .5, bosses=[REAVER]),
         Wave("Long legs", [LEAPER, FORKTAIL, STRIDER, MANTIS], 40, .5),
         Wave("The scorpion", [LEAPER, FLYER, FORKTAIL, BRUTE], 46, .5, bosses=[SCORPION])]
# Times the number of enemies, and of bosses; added to their health and damage when the last wave comes.
HARD, INSANE = (1.5, 1, .3, .5), (2, 2, .6, 1)


def twentieths(share):
    return round(share * 20) / 20


def stronger(wave, strength, progress=1):
    more, bosses, health, damage = strength
    return Wave(wave.name, wave.kinds, round(wave.count * more), round(wave.gap / more ** .7, 1), bosses=wave.bosses * bosses,
                health=twentieths(health * progress), damage=twentieths(damage * progress))


def write(name, waves, difficulty="Normal"):
    with open(file_for(f"texts/waves/template-{name}.json"), "w") as file:
        lines = [json.dumps(wave.data(difficulty, .5)) for wave in waves]
        file.write('{"Difficulty": "Normal", "waves": [\n    ' + ",\n    ".join(lines) + "\n]}\n")


write("easy", WAVES, "Easy")
write("normal", WAVES)
for name, strength in (("hard", HARD), ("insane", INSANE)):
    write(name, [stronger(wave, strength, (number + 1) / len(WAVES)) for number, wave in enumerate(WAVES)])

# Nobody should see the last of them.
TURN = (*WAVES[:6], Wave("The drake", [FLYER, LEAPER, MANTIS], 34, .5, bosses=[DRAKE]))
write("endless", [stronger(wave, (1 + .4 * turn, 1 + turn, .3 * turn, .5 * turn)) for turn in range(4) for wave in TURN])
