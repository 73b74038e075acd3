"""What the robot says that leads a new player through lessons. It never names a button."""

from files import add, through_sox, write_all
from radio import spoken

# A small case with a loudspeaker in it: little bass, a metallic ring, and hardly any room.
CASE = "highpass 180 equalizer 950 1.2q 4 equalizer 2600 2q 4 flanger 0.6 1.2 25 45 0.2 sine reverb 8 40 20"

LINES = {
    "welcome": "Welcome to Titan. Stay close. I know the way.",
    "take-gun": "Take a gun from your belt. We are not alone here.",
    "first-beacon": "Aliens stand in our way. Fight through to the beacon.",
    "crate": "Shoot the crate open. There is help inside.",
    "multitool": "Take the multi tool. With it, you command your army.",
    "droid": "Select the droid. Then tell it, follow me.",
    "second-beacon": "It fights beside you now. On to the next beacon.",
    "jump": "The bridge is gone. Aim high, and jump across.",
    "third-beacon": "Good jump. The last beacon is at the top.",
    "build": "We need more help here. Build a combat droid.",
    "wave": "Here they come. Beat them back.",
    "tower": "More will come. Get up on one of the towers.",
    "hold-out": "Hold out until the ship comes for you.",
    "try-again": "Too low. Aim higher, and try again.",
    "army": "Look. Our friends are here. Hold on, the ship is close.",
}


def robot(text):
    return through_sox([spoken(text, "rms", 120, stretch=1.05)], CASE.split())[0]


for name, line in LINES.items():
    add(name, lambda line=line: robot(line), loudness=-14.5, quality=0)

if __name__ == "__main__":
    write_all()
