"""What the ship tells a lone player as a level begins: where they are, and what is to be done."""

from files import add, write_all
from radio import SPEECH_PEAK, radio, ship

INTRODUCTIONS = {
    "desert-intro": "Commander, the enemy is coming over the ledges, and down the canyon. Build your defenses. Hold the base.",
    "desert-protect": "They have built nests along the dry river. Put up turrets first. Then take the tank, and drive up to every nest.",
    "desert": "The siege has begun. Hold the three ramps of the fort. Our bombers are on the way.",
    "desert-protect-vuxo": "Carry the payload up the mountain to the launch tower. The bridge and the lift will save you time.",
    "snow-caves": "Five tunnels lead into this cave, and one of them is behind you. Each main attack takes another one. Hold the base.",
    "snow-hill": "The swarm has taken the bases on this hill. Capture all of them, and hold them.",
    "snow-protect": "Escort the collector along the glacier road. Expect an attack at the ice bridges.",
    "snow-rescue": "Our people are trapped in the storm. Fight your way down to the landing pads, and protect the ships.",
    "zephyr-shield": "Several bases power this shield. Capture all of them. The short roads have no cover.",
    "perovskite-mountains": "The enemy holds the valley behind the mountains. Take the ship beside your base across the ridge, and destroy every nest.",
    "zephyr-temple": "Follow the beacons through the temple, and stay alive. A ship will meet you on the roof.",
    "zephyr-core": "This is the heart of the swarm. Lead your army down into the crater, and destroy every nest.",
    "quarry": "Welcome to the quarry. The middle is open ground. There is cover on both sides.",
    "icefield": "Welcome to the ice field. The lake is open. There is cover on the island, and along the shores.",
    "frontier": "We have no maps of this land. Build your base, find the nests, and destroy them.",
    "derelict": "This ship is lost, and you are not alone. Clear every room, and reach the escape pod.",
}

for name, text in INTRODUCTIONS.items():
    add(name, lambda text=text: radio(ship(text, pace=0.95)), loudness=-14, quality=0, highest_peak=SPEECH_PEAK)

if __name__ == "__main__":
    write_all()
