/*
 * Fills `waveGroup` from the attack group of a map, with a child object for each enemy spawn that
 * carries the rules for who may appear there.
 */
#include "game/world/map/AttackGroupEditor.h"

#include "engine/objects/Create.h"
#include "game/match/waves/SpawnPointRestrictions.h"

void AttackGroupEditor::LoadAttackGroup(const MapRecords::WorldAttackGroup& group) {
    waveGroup = {.name = group.Name, .hasSpawnPointRestrictions = !group.EnemySpawns.empty()};
    for (const MapRecords::WorldSpawnPoint& spawn : group.EnemySpawns) {
        const Ref<SceneObject> point = CreateEmpty(
            "Enemy Spawn " + std::to_string(waveGroup.spawnPoint.size()), {object, spawn.Position});
        const Ref<SpawnPointRestrictions> rules = point->Add<SpawnPointRestrictions>();
        // Without a tag the point is open to all; otherwise the list built from the tag decides.
        rules->allValid = spawn.Tag.empty();
        rules->BuildEnemyList(spawn.Tag);
        // Any other tag would let the point pass for a player, or a starting place.
        if (!rules->AllowedEnemies.empty())
            point->SetTag(spawn.Tag);
        waveGroup.spawnPoint.push_back(point);
    }
}
