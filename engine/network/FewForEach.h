#pragma once

#include <string>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// In a template beside its `NetworkView`: each player but the master has no more than `most` of it in a
/// room. It belongs on what is dear to all who see it, such as a player's body, of which an honest game makes
/// one.
class FewForEach : public Component {
public:
    static void Describe(ClassOf<FewForEach>& it) { it.Field("most", &FewForEach::most); }

    int most = 1;
    /// Of the object that it is on.
    std::string templateName;
};
