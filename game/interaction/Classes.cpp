#include "game/interaction/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/SnapDropZone.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractor.h"

void AddInteractionClasses(ClassList& classes) {
    classes.Add<Grabbable>();
    classes.Add<SnapDropZone>();
    classes.Add<VRInput>();
    classes.Add<VRInteractor>();
}
