"""What is said to the player: by the ship that watches over the match, and by the units."""

from files import add, write_all
from radio import radio, spoken

SHIP = ("slt", 165)
SOLDIER = ("rms", 95)
PILOT = ("awb", 125)

LINES = {
    "defeat": (SHIP, "We have been defeated."),
    "base-under-attack": (SHIP, "Your base is under attack."),
    "miner-under-attack": (SHIP, "A miner is under attack."),
    "forces-under-attack": (SHIP, "Your forces are under attack."),
    "forces-under-attack-secondary": (SHIP, "Under attack."),
    "not-enough-minerals": (SHIP, "Not enough minerals."),
    "not-enough-supply": (SHIP, "Not enough supply."),
    "attack-group-created": (SHIP, "Attack group created."),
    **{f"base-{letter}-captured": (SHIP, f"Base {name} captured.") for letter, name in
       zip("abcd", ("Alpha", "Bravo", "Charlie", "Delta"))},
    **{f"base-{letter}-under-attack": (SHIP, f"Base {name} is under attack.") for letter, name in
       zip("abcd", ("Alpha", "Bravo", "Charlie", "Delta"))},
    "soldier-selected-1": (SOLDIER, "Ready."),
    "soldier-selected-2": (SOLDIER, "Awaiting orders."),
    "soldier-selected-3": (SOLDIER, "Standing by."),
    "soldier-ordered-1": (SOLDIER, "On my way."),
    "soldier-ordered-2": (SOLDIER, "Moving out."),
    "soldier-ordered-3": (SOLDIER, "Understood."),
    "pilot-selected-1": (PILOT, "Engines are hot."),
    "pilot-selected-2": (PILOT, "I hear you, commander."),
    "pilot-ordered-1": (PILOT, "Course is set."),
    "pilot-ordered-2": (PILOT, "We are rolling."),
}

for name, ((speaker, pitch), text) in LINES.items():
    add(name, lambda text=text, speaker=speaker, pitch=pitch: radio(spoken(text, speaker, pitch)), loudness=-13)

if __name__ == "__main__":
    write_all()
