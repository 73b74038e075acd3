/*
 * Tells the engine's list of classes about the six network components.
 */
#include "engine/network/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/network/FewForEach.h"
#include "engine/network/MadeByMaster.h"
#include "engine/network/NetworkAnimator.h"
#include "engine/network/NetworkBody.h"
#include "engine/network/NetworkTransform.h"
#include "engine/network/NetworkView.h"

// They become known in one call, so a network component left out here stays unknown to whoever
// relies on this call to add them.
void AddNetworkClasses(ClassList& classes) {
    classes.Add<MadeByMaster>();
    classes.Add<FewForEach>();
    classes.Add<NetworkAnimator>();
    classes.Add<NetworkBody>();
    classes.Add<NetworkTransform>();
    classes.Add<NetworkView>();
}
