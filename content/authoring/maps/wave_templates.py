"""Waves that players begin with when they write their own. They suit any land, so they come by all its ways."""

import json

from level import file_for
from swarm import BOMB, BRUTE, CLUSTER, DRAKE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION, STRIDER
from waves import Wave, write_waves

WAVES = [Wave("Scouts", [RUNNER], 10, 1),
         Wave("The pack", [RUNNER, RUNNER, LEAPER], 18, .8),
         Wave("Wings", [FLYER, FLYER, RUNNER], 22, .7),
         Wave("Stings", [RUNNER, LEAPER, FORKTAIL], 28, .6),
         Wave("Bombs", [LEAPER, RUNNER, BOMB, CLUSTER], 32, .5),
         Wave("The reaver", [RUNNER, LEAPER, BRUTE], 36, .5, bosses=[REAVER]),
         Wave("Long legs", [LEAPER, FORKTAIL, STRIDER, MANTIS], 40, .5),
         Wave("The scorpion", [LEAPER, FLYER, FORKTAIL, BRUTE], 46, .5, bosses=[SCORPION])]
write_waves(WAVES, "template", file_for)


def again(wave, turn):
    return Wave(wave.name, wave.kinds, wave.count + 8 * turn, wave.gap, bosses=wave.bosses * (1 + turn // 2), health=.25 * turn, damage=.25 * turn)


# Nobody should see the last of them.
ENDLESS = [again(wave, turn) for turn in range(4) for wave in (*WAVES[:6], Wave("The drake", [FLYER, LEAPER, MANTIS], 34, .5, bosses=[DRAKE]))]
with open(file_for("texts/waves/template-endless.json"), "w") as file:
    lines = [json.dumps(wave.data("Normal", 1)) for wave in ENDLESS]
    file.write('{"Difficulty": "Normal", "waves": [\n    ' + ",\n    ".join(lines) + "\n]}\n")
