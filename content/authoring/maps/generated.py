"""The records of what is generated: two levels, and six missions of the galaxy. A wreck has a wave for each room."""

from dataclasses import replace

import map_folder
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
write_record("Frontier", mainGameMode="Conquer", isProcedural=True, terrain={"size": 2}, environment={"biome": "Snow", "land": "Frontier", "skyBoxName": ",".join(SKIES)},
             gameplayParameters={"initialMinerals": 800, "extraInitialSpawners": 10, "larvaSpawnTime": 150, "minAttackPeriodRange": 8, "maxAttackPeriodRange": 14, "playerHealth": 180}, calmMusic="FrontierCalm", combatMusic="FrontierCombat")
write_record("Derelict", mainGameMode="Roguelite", dungeonProcedural=True, autoDifficulties=False,
             stages=[{"StageName": "Stage 0", **waves_of_map(ROOMS)}], gameplayParameters={"jetpackDisabled": 1, "playerHealth": 250}, calmMusic="WreckCalm", combatMusic="WreckCombat",
             environment={"biome": "Space", "skyBoxName": "Sky_Orbit1", "sunNoShadows": True, "sunLightIntensity": 0})


def write_mission(planet, number, title, description, mode, **fields):
    map_folder.write_record(f"GAL{planet:05}-0000-4000-8000-{number:012}", title, description, mode, **fields)


def write_land(planet, number, title, description, biome, land, sky, size, nests, music, **rules):
    write_mission(planet, number, title, description, "Conquer", isProcedural=True, environment={"biome": biome, "land": land, "skyBoxName": sky},
                  terrain={"size": size, "thumbnailFileName": "thumbnail.jpg"}, calmMusic=f"{music}Calm", combatMusic=f"{music}Combat",
                  gameplayParameters={"initialMinerals": 800, "extraInitialSpawners": nests, "larvaSpawnTime": 150, "minAttackPeriodRange": 8,
                                      "maxAttackPeriodRange": 14, "playerHealth": 180, **rules})


def write_wreck(planet, number, title, description, sky, rooms):
    write_mission(planet, number, title, description, "Roguelite", dungeonProcedural=True, stages=[{"StageName": "Stage 0", **waves_of_map(rooms)}],
                  environment={"biome": "Space", "skyBoxName": sky, "sunNoShadows": True, "sunLightIntensity": 0},
                  terrain={"size": 1, "thumbnailFileName": "thumbnail.jpg"}, calmMusic="WreckCalm", combatMusic="WreckCombat",
                  gameplayParameters={"jetpackDisabled": 1, "playerHealth": 250})


write_land(5, 3, "The dry maze", "Red canyons that are never the same twice. Find the nests before they find you.", "Desert", "Dry maze", "Sky_Titan", 2, 9, "Frontier")
write_land(6, 3, "Silent snow", "Nobody has walked here before. Look for the nests between the terraces.", "Snow", "Silent snow", "Sky_Boreal", 2, 9, "Boreal")
write_wreck(7, 3, "The cinder", "A freighter has drifted too near to the sun. What it carried is awake, and so is what ate the crew.", "Sky_Cinder",
            [replace(wave, name=name) for wave, name in zip(ROOMS, ["Warm hull", "Smoke", "Sparks", "Draught", "Coolant", "Pressure", "Cables", "The last shift", "Meltdown", "The stoker"])])
write_wreck(8, 2, "The lost watch", "The first ship that ever reached the home of the swarm. It is still there, and it isn't empty.", "Sky_Orbit2",
            [replace(wave, kinds=wave.kinds + [RUNNER, LEAPER], name=name, count=round(wave.count * .85), damage=wave.damage - .1)
             for wave, name in zip(ROOMS, ["Knocking", "Roll call", "Moths", "First watch", "Bitter water", "Powder", "Needles", "Middle watch", "Dead reckoning", "The captain"])])
write_land(7, 2, "Ash gardens", "What grows on Ember glows, and so does what hunts there.", "Zephyr", "Ash gardens", "Sky_Fire", 2, 10, "Zephyr")
write_land(8, 3, "The brood lands", "The home of the swarm, with more room for nests than any other land.", "Zephyr", "Brood lands", "Epic_Night_Turbulent", 3, 14, "Zephyr")
