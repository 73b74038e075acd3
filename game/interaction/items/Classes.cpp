#include "game/interaction/items/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/items/RigidbodyMarker.h"
#include "game/interaction/items/VRItemCollider.h"

void AddItemClasses(ClassList& classes) {
    classes.Add<RigidbodyMarker>();
    classes.Add<VRItemCollider>();
}
