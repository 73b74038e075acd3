#include "game/match/waves/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/waves/EasyPace.h"
#include "game/match/waves/SpawnPointRestrictions.h"
#include "game/match/waves/WaveEnemy.h"

void AddWaveClasses(ClassList& classes) {
    classes.Add<EasyPace>();
    classes.Add<SpawnPointRestrictions>();
    classes.Add<WaveEnemy>();
}
