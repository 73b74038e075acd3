#include "engine/network/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/network/NetworkView.h"

void AddNetworkClasses(ClassList& classes) {
    classes.Add<NetworkView>();
}
