/*
 * Registers the wave components with the class list, among them the SpawnPointRestrictions that
 * attack groups add to their points while a match runs.
 */
#include "game/match/waves/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/waves/Onslaught.h"
#include "game/match/waves/SpawnPointRestrictions.h"
#include "game/match/waves/Stragglers.h"
#include "game/match/waves/WaveEnemy.h"
#include "game/match/waves/WaveOmens.h"
#include "game/match/waves/WavePace.h"

void AddWaveClasses(ClassList& classes) {
    classes.Add<Onslaught>();
    classes.Add<SpawnPointRestrictions>();
    classes.Add<Stragglers>();
    classes.Add<WaveEnemy>();
    classes.Add<WaveOmens>();
    classes.Add<WavePace>();
}
