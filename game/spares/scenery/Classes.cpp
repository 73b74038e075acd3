/*
 * Registers the fifteen spare scenery components with the class list, one Add for each. Content
 * can then name them by class, as in a template's list of components.
 */
#include "game/spares/scenery/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/scenery/CargoShpController.h"
#include "game/spares/scenery/ConfigureLightByPlatform.h"
#include "game/spares/scenery/CreateDecalMesh.h"
#include "game/spares/scenery/LODMaterial.h"
#include "game/spares/scenery/LODPCSwitcher.h"
#include "game/spares/scenery/LODProxy.h"
#include "game/spares/scenery/LightFlicker.h"
#include "game/spares/scenery/LightSource.h"
#include "game/spares/scenery/LootDrop_AudioCurves.h"
#include "game/spares/scenery/PlayParticleOnEnable.h"
#include "game/spares/scenery/PulsateColor.h"
#include "game/spares/scenery/RandomClipPlayer.h"
#include "game/spares/scenery/ScaleThisObject.h"
#include "game/spares/scenery/ShadowController.h"
#include "game/spares/scenery/SpaceShipCinematicController.h"

// Each class needs its header above and its own line here. The header of this function only
// forward declares ClassList, so its callers pull in none of the component headers.
void AddSpareSceneryClasses(ClassList& classes) {
    classes.Add<CargoShpController>();
    classes.Add<ConfigureLightByPlatform>();
    classes.Add<CreateDecalMesh>();
    classes.Add<LODMaterial>();
    classes.Add<LODPCSwitcher>();
    classes.Add<LODProxy>();
    classes.Add<LightFlicker>();
    classes.Add<LightSource>();
    classes.Add<LootDrop_AudioCurves>();
    classes.Add<PlayParticleOnEnable>();
    classes.Add<PulsateColor>();
    classes.Add<RandomClipPlayer>();
    classes.Add<ScaleThisObject>();
    classes.Add<ShadowController>();
    classes.Add<SpaceShipCinematicController>();
}
