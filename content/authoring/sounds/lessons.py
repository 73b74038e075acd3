"""What the robot says that leads a new player through lessons. It never names a button."""

from files import add, through_sox, write_all
from radio import SPEECH_PEAK, spoken

# A small case with a loudspeaker in it: little bass, a metallic ring, and hardly any room.
CASE = "highpass 220 treble 4 1500 equalizer 950 1.2q 4 equalizer 2600 2q 4 flanger 0.6 1.2 25 45 0.2 sine reverb 8 40 20"

LINES = {
    "welcome": "Welcome to Titan. Stay close. I know the way.",
    "take-gun": "Take a gun from your belt. We are not alone here.",
    "first-beacon": "Aliens stand in our way. Fight through to the beacon.",
    "crate": "Shoot the crate open. There is help inside.",
    "multitool": "Take the multi tool. With it, you command your army.",
    "droid": "Select the droid. Then tell it, follow me.",
    "second-beacon": "It fights beside you now. On to the next beacon.",
    "jump": "The bridge is gone. Aim high, and jump across.",
    "third-beacon": "We are across. The last beacon is at the top.",
    "build": "We need more help here. Build a combat droid.",
    "wave": "Here they come. Beat them back.",
    "tower": "More will come. Get up on one of the towers.",
    "hold-out": "Hold out until the ship comes for you.",
    "try-again": "Too low. Aim higher, and try again.",
    "army": "Our friends are coming. Hold on, the ship is close.",
    "board": "The ship is here. Get on board.",

    "dock-welcome": "Welcome aboard, and well done. Follow the lights to the command panels. Beside them, you can train.",
    "dock-training": "The training hall is open, whenever you like. Look for the amber light.",

    "hall-welcome": "Welcome to the training hall. Tell me when you are ready.",
    "hall-walk": "First, we walk. Follow the trail to the light.",
    "hall-turn": "Good. Now turn around, and come over to me.",
    "hall-selector": "You carry more than one weapon. Have a look at them.",
    "hall-take-gun": "Take a gun in your hand.",
    "hall-alien": "Here is an alien. This one is tame. Shoot it anyway.",
    "hall-crystal": "Aliens leave minerals behind. Walk up, and take them.",
    "hall-reload": "A full gun wins fights. Reload yours.",
    "hall-targets": "Now hit the targets, and reload after each one.",
    "hall-reload-now": "Good shot. Now reload.",
    "hall-shield": "It comes too close. Shove it back with your shield.",
    "hall-turret": "You also build. Take the multi tool, and put up a turret.",
    "hall-shelter": "Now build a shelter.",
    "hall-enter-shelter": "Go inside. Few shots reach you there.",
    "hall-extractor": "All that costs minerals. Build an extractor, right on the crystals.",
    "hall-upgrade": "Your turret can do better. Select it, and buy an upgrade.",
    "hall-droid": "You need not fight alone. Build a combat droid.",
    "hall-order": "It does as you say. Select it, and send it somewhere.",
    "hall-crate": "Ships drop supplies for you. Shoot the crate open.",
    "hall-gifts": "Take all that was in it.",
    "hall-jet-pack": "You can fly. Aim high, and jump up there.",
    "hall-maps": "Last, the maps. They show where the enemy is, and where you are needed.",
    "hall-farewell": "That was all. The firing range is open. Good luck out there.",
}


def robot(text):
    return through_sox([spoken(text, "rms", 120, stretch=1.05)], CASE.split())[0]


for name, line in LINES.items():
    add(name, lambda line=line: robot(line), loudness=-13.2, quality=0, highest_peak=SPEECH_PEAK)

if __name__ == "__main__":
    write_all()
