/*
 * Fills a class list with what hands need to grab, hover and give input. The components of this
 * folder are added one by one, then the same list goes on to four functions that add those of the
 * subfolders. One call therefore covers them all.
 */
#include "game/interaction/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/DistanceGrabLine.h"
#include "game/interaction/DontHide.h"
#include "game/interaction/ForceGrabToggle.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/Pico_InputForwarder.h"
#include "game/interaction/SnapDropZone.h"
#include "game/interaction/VRContextualMenu.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/interaction/buttons/Classes.h"
#include "game/interaction/haptics/Classes.h"
#include "game/interaction/items/Classes.h"
#include "game/interaction/pool/Classes.h"

void AddInteractionClasses(ClassList& classes) {
    classes.Add<DistanceGrabLine>();
    classes.Add<DontHide>();
    classes.Add<ForceGrabToggle>();
    classes.Add<Grabbable>();
    classes.Add<Pico_InputForwarder>();
    classes.Add<SnapDropZone>();
    classes.Add<VRContextualMenu>();
    classes.Add<VREvent>();
    classes.Add<VRInput>();
    classes.Add<VRInteractableItem>();
    classes.Add<VRInteractor>();
    // A new button, haptic, item or pool class belongs in its own folder's function, not in the
    // list above.
    AddPhysicalButtonClasses(classes);
    AddHapticClasses(classes);
    AddItemClasses(classes);
    AddItemPoolClasses(classes);
}
