/*
 * Adds the body marker, the item collider and the network grab to the class list that the caller
 * passes.
 */
#include "game/interaction/items/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/items/RigidbodyMarker.h"
#include "game/interaction/items/VRItemCollider.h"
#include "game/interaction/items/VRNetworkGrab.h"

void AddItemClasses(ClassList& classes) {
    classes.Add<RigidbodyMarker>();
    classes.Add<VRItemCollider>();
    classes.Add<VRNetworkGrab>();
}
