#include "game/match/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/Comentator.h"
#include "game/match/Companions.h"
#include "game/match/GameControllerBase.h"
#include "game/match/GameControllerCTF.h"
#include "game/match/GameControllerProtect.h"
#include "game/match/GameControllerSupremacy.h"
#include "game/match/GameControllerSurvival.h"
#include "game/match/StageConfig.h"
#include "game/match/Unpacked.h"
#include "game/match/WaveManager.h"
#include "game/match/results/Classes.h"
#include "game/match/waves/Classes.h"

void AddMatchClasses(ClassList& classes) {
    classes.Add<Comentator>();
    classes.Add<Companions>();
    classes.Add<GameControllerBase>();
    classes.Add<GameControllerCTF>();
    classes.Add<GameControllerProtect>();
    classes.Add<GameControllerSupremacy>();
    classes.Add<GameControllerSurvival>();
    classes.Add<StageConfig>();
    classes.Add<Unpacked>();
    classes.Add<WaveManager>();
    AddWaveClasses(classes);
    AddResultClasses(classes);
}
