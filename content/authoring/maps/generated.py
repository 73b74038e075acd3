"""The records of the two levels that are generated. The wreck has a wave for each room."""

from level import file_for
from things import as_text
from waves import Wave, waves_of_map

RUNNER, LEAPER, FLYER, SPITTER = "BugModel2AI", "BugModel2AIL2", "Insect", "Arthromahre"
ROOMS = [Wave("Stirrings", [RUNNER], 6, 3, damage=-.4),
         Wave("The pack", [RUNNER], 15, 3, damage=-.4),
         Wave("Wings", [RUNNER, FLYER], 16, 3, damage=-.4),
         Wave("Leapers", [RUNNER, LEAPER], 17, 3, damage=-.4),
         Wave("Spit", [RUNNER, RUNNER, SPITTER], 17, 3, damage=-.4),
         Wave("Bombs", [RUNNER, LEAPER, "BugBomb"], 18, 3, damage=-.4),
         Wave("Stings", ["SmallScorpion", FLYER, RUNNER], 18, 3, damage=-.4),
         Wave("The crew's end", [LEAPER, SPITTER, FLYER], 19, 3, damage=-.4),
         Wave("The last watch", [RUNNER, RUNNER, FLYER], 20, 2.5, damage=-.4),
         Wave("The keeper", [RUNNER, LEAPER], 10, 3, bosses=["ArthromahreBoss"], damage=-.4)]


def write_record(name, **fields):
    record = {"UID": name, "title": name, "mainDifficulty": "Normal", "leaderBoardId": name, "leaderBoardKey": name, **fields}
    with open(file_for(f"texts/maps/{name.lower()}.json"), "w") as file:
        file.write(as_text(record) + "\n")


write_record("Frontier", mainGameMode="Conquer", isProcedural=True, terrain={"size": 2}, gameplayParameters={"extraInitialSpawners": 4, "larvaSpawnTime": 90}, calmMusic="FrontierCalm", combatMusic="FrontierCombat")
write_record("Derelict", mainGameMode="Roguelite", dungeonProcedural=True, autoDifficulties=False,
             stages=[{"StageName": "Stage 0", **waves_of_map(ROOMS)}], gameplayParameters={"jetpackDisabled": 1, "playerHealth": 250}, calmMusic="WreckCalm", combatMusic="WreckCombat",
             environment={"biome": "Space", "skyBoxName": "Sky_Orbit1", "sunNoShadows": True, "sunLightIntensity": 0})
