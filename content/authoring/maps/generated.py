"""The records of the two levels that are generated. The wreck has a wave for each room after its first."""

from level import file_for
from things import as_text
from waves import Wave, waves_of_map

RUNNER, LEAPER, FLYER, SPITTER = "BugModel2AI", "BugModel2AIL2", "Insect", "Arthromahre"
ROOMS = [Wave("Stirrings", [RUNNER], 2, 1.5, damage=-.4),
         Wave("The pack", [RUNNER], 3, 1.5, damage=-.4),
         Wave("Wings", [RUNNER, FLYER], 3, 1.5, damage=-.4),
         Wave("Leapers", [RUNNER, LEAPER], 3, 1.5, damage=-.4),
         Wave("Spit", [RUNNER, RUNNER, SPITTER], 4, 1.5, damage=-.4),
         Wave("Bombs", [RUNNER, LEAPER, "BugBomb"], 4, 1.5, damage=-.4),
         Wave("Stings", ["SmallScorpion", FLYER, RUNNER], 5, 1.5, damage=-.4),
         Wave("The crew's end", [LEAPER, SPITTER, FLYER], 5, 1.5, damage=-.4),
         Wave("The keeper", [RUNNER, LEAPER], 4, 2, bosses=["ArthromahreBoss"], damage=-.4)]


def write_record(name, **fields):
    record = {"UID": name, "title": name, "mainDifficulty": "Normal", "leaderBoardId": name, "leaderBoardKey": name, **fields}
    with open(file_for(f"texts/maps/{name.lower()}.json"), "w") as file:
        file.write(as_text(record) + "\n")


write_record("Frontier", mainGameMode="Conquer", isProcedural=True, calmMusic="FrontierCalm", combatMusic="FrontierCombat")
write_record("Derelict", mainGameMode="Roguelite", dungeonProcedural=True, autoDifficulties=False,
             stages=[{"StageName": "Stage 0", **waves_of_map(ROOMS)}], gameplayParameters={"jetpackDisabled": 1}, calmMusic="WreckCalm", combatMusic="WreckCombat",
             environment={"biome": "Space", "skyBoxName": "Sky_Orbit1", "sunNoShadows": True, "sunLightIntensity": 0})
