/*
 * Adds the component types of a match to the class list: first those of this folder, then, through
 * one function each, those of its modes, volumes, waves, strategist and results. A new component
 * of this folder is added here by name, one of a subfolder in that folder's own function.
 */
#include "game/match/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/BattleMusic.h"
#include "game/match/Comentator.h"
#include "game/match/Companions.h"
#include "game/match/GameControllerBase.h"
#include "game/match/MatchMemory.h"
#include "game/match/Unpacked.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/Classes.h"
#include "game/match/results/Classes.h"
#include "game/match/strategist/Classes.h"
#include "game/match/volumes/Classes.h"
#include "game/match/waves/Classes.h"

void AddMatchClasses(ClassList& classes) {
    classes.Add<BattleMusic>();
    classes.Add<Comentator>();
    classes.Add<Companions>();
    classes.Add<GameControllerBase>();
    classes.Add<MatchMemory>();
    classes.Add<Unpacked>();
    classes.Add<WaveManager>();
    AddModeClasses(classes);
    AddVolumeClasses(classes);
    AddWaveClasses(classes);
    AddStrategistClasses(classes);
    AddResultClasses(classes);
}
