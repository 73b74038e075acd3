/*
 * Registers the components that the rest of the game builds on with the class list that the caller
 * hands in: settings, user, languages, logs, sound, travel between scenes and the rules of a
 * place. It keeps nothing itself, and passes the same list on to the scripts.
 */
#include "game/foundation/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/language/LocalizedHint.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/log/Broadcaster.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/log/PerformanceManager.h"
#include "game/foundation/scripts/Classes.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/travel/TitleScreen.h"
#include "game/foundation/user/CoreUser.h"

void AddFoundationClasses(ClassList& classes) {
    classes.Add<AppSettings>();
    classes.Add<Broadcaster>();
    classes.Add<CoreSceneLoader>();
    classes.Add<CoreUser>();
    classes.Add<LevelMusicManager>();
    classes.Add<LoadingCompositorManager>();
    classes.Add<TitleScreen>();
    classes.Add<LocalizationManager>();
    classes.Add<LocalizationUIText>();
    classes.Add<LocalizedHint>();
    classes.Add<LocalizedTip>();
    classes.Add<LogWriter>();
    classes.Add<PerformanceManager>();
    classes.Add<PlaceRules>();
    classes.Add<SoundManager>();
    // The scripts have a function of their own for their classes, so a new script is registered
    // there and needs no line here.
    AddScripts(classes);
}
