"""Waves are written once, for one player on Normal; the other difficulties follow from that."""

import json
from dataclasses import dataclass, field

from swarm import STRIDER

# Times the number of enemies; added to their health and damage as the last wave has it; times the bosses.
DIFFICULTIES = {"Easy": (.45, -.3, -.5, .34), "Normal": (1, 0, 0, 1), "Hard": (1.12, .05, .1, 1.25), "Insane": (1.35, .15, .25, 1.5)}


@dataclass
class Wave:
    name: str
    # Names of templates among the `enemyKinds` of "Match"; what is listed twice comes twice as often.
    kinds: list
    count: int
    # Seconds between two of them.
    gap: float = .6
    # The number of the attack group by which `share` of them come; -1 is any.
    group: int = -1
    share: float = .8
    bosses: list = field(default_factory=list)
    # Shares that are added.
    health: float = 0
    damage: float = 0
    # What takes the place of a row of `DIFFICULTIES`.
    rows: dict = field(default_factory=dict)
    # Difficulties without striders: those outrange turrets, so who stays at the base would never see what brings it down.
    spares: tuple = ("Easy",)

    def data(self, difficulty, progress):
        more, health, damage, more_bosses = self.rows.get(difficulty, DIFFICULTIES[difficulty])
        kinds = self.kinds
        if difficulty in self.spares:
            kinds = [kind for kind in kinds if kind != STRIDER] or kinds
        data = {"name": self.name, "enemyTypes": kinds, "enemiesToSpawn": max(1, round(self.count * more)),
                "secondsBetweenEnemies": round(self.gap / more ** .7, 2), "mainAttackOverride": True,
                "mainAttackIndex": self.group, "mainAttackRatio": self.share,
                "hpBonus": round(self.health + health * progress, 2), "damageBonus": round(self.damage + damage * progress, 2)}
        if self.bosses:
            data.update(bossTypes=[{"enemyType": kind} for kind in self.bosses],
                        bossesToSpawn=max(1, int(len(self.bosses) * more_bosses)))
        return data


def tuned(waves, spares=("Easy",), **rows):
    """The same waves, with rows of their own for some difficulties: `tuned([...], Normal=(.6, -.2, -.4, .67))`."""
    for wave in waves:
        wave.rows, wave.spares = rows, spares
    return waves


def write_waves(waves, stem, file_for):
    """Returns the fields that name the files."""
    fields = {}
    for difficulty in DIFFICULTIES:
        lines = [json.dumps(wave.data(difficulty, (number + 1) / len(waves))) for number, wave in enumerate(waves)]
        fields[f"waveConfigJson{difficulty}"] = name = f"waves/{stem}-{difficulty.lower()}.json"
        with open(file_for(f"texts/{name}"), "w") as file:
            file.write(f'{{"Difficulty": "{difficulty}", "waves": [\n    ' + ",\n    ".join(lines) + "\n]}\n")
    return fields


def waves_of_map(waves):
    """The fields of a stage of a map's record."""
    lists = {difficulty: {"waves": [wave.data(difficulty, (number + 1) / len(waves)) for number, wave in enumerate(waves)],
                          "Difficulty": difficulty} for difficulty in DIFFICULTIES}
    return {"Waves": lists.pop("Normal"), "OtherDifficulties": list(lists.values())}
