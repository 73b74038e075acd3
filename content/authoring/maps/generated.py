"""The records of the two levels that are generated. The wreck has a wave for each room."""

from level import file_for
from things import as_text
from waves import Wave, waves_of_map

RUNNER, LEAPER, FLYER, SPITTER = "BugModel2AI", "BugModel2AIL2", "Insect", "Arthromahre"
ROOMS = [Wave("Stirrings", [RUNNER], 14, 1, damage=-.6),
         Wave("The pack", [RUNNER], 34, 1, damage=-.4),
         Wave("Wings", [RUNNER, FLYER], 32, 1.1, damage=-.4),
         Wave("Leapers", [RUNNER, LEAPER], 32, 1.2, damage=-.5),
         Wave("Spit", [RUNNER, RUNNER, SPITTER], 32, 1.3, damage=-.5),
         # What bursts hurts too much to come often.
         Wave("Bombs", [RUNNER, RUNNER, RUNNER, LEAPER, LEAPER, "BugBomb"], 32, 1.3, damage=-.5),
         Wave("Stings", ["SmallScorpion", FLYER, RUNNER], 32, 1.4, damage=-.6),
         Wave("The crew's end", [LEAPER, SPITTER, FLYER], 32, 1.4, damage=-.6),
         Wave("The last watch", [RUNNER, RUNNER, FLYER], 34, 1.4, damage=-.6),
         Wave("The keeper", [RUNNER, LEAPER, FLYER], 26, 1.4, bosses=["ArthromahreBoss"], health=.4, damage=-.75)]


def write_record(name, **fields):
    record = {"UID": name, "title": name, "mainDifficulty": "Normal", "leaderBoardId": name, "leaderBoardKey": name, **fields}
    with open(file_for(f"texts/maps/{name.lower()}.json"), "w") as file:
        file.write(as_text(record) + "\n")


SKIES = ["Sky_Boreal", "Sky_Titan", "Sky_QuantumArid", "Epic_Night_Turbulent", "Sky_Fire", "Circus_Maximus", "Sky_Cedar"]
write_record("Frontier", mainGameMode="Conquer", isProcedural=True, terrain={"size": 2}, environment={"skyBoxName": ",".join(SKIES)},
             gameplayParameters={"initialMinerals": 800, "extraInitialSpawners": 10, "larvaSpawnTime": 150, "minAttackPeriodRange": 8, "maxAttackPeriodRange": 14, "playerHealth": 180}, calmMusic="FrontierCalm", combatMusic="FrontierCombat")
write_record("Derelict", mainGameMode="Roguelite", dungeonProcedural=True, autoDifficulties=False,
             stages=[{"StageName": "Stage 0", **waves_of_map(ROOMS)}], gameplayParameters={"jetpackDisabled": 1, "playerHealth": 250}, calmMusic="WreckCalm", combatMusic="WreckCombat",
             environment={"biome": "Space", "skyBoxName": "Sky_Orbit1", "sunNoShadows": True, "sunLightIntensity": 0})
