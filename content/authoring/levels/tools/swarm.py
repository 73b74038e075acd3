"""The enemies of waves, by what they look like."""

RUNNER, LEAPER, FLYER = "BugModel2AI", "BugModel2AIL2", "Insect"
BOMB, CLUSTER = "BugBomb", "BugBombL2"
MANTIS, FORKTAIL, STRIDER, CORRUPTOR = "Arthromahre", "SmallScorpion", "Arack", "Corruptor"
BRUTE, SCORPION, REAVER, DRAKE = "ArthromahreBoss", "Scorpion_Big", "Reaver", "Drackmahre"
# Machines that have been turned.
DROID, DRONE, TANK, MECH = "Droid-01_Desert", "Drone", "TankDroid", "Mech"
