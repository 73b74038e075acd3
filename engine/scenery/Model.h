#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/maths/Colour.h"
#include "engine/models/ModelAsset.h"
#include "engine/scenery/Visible.h"

struct ModelLook {
    ModelAsset name;
    Colour accent{0, 0.636f, 0.611f};  // tells whose side it is on

    bool operator==(const ModelLook&) const = default;
};

/// Shows a model.
class Model : public Visible, public ModelLook {
public:
    static void Describe(ClassOf<Model>& it) {
        it.Field("name", &Model::name);
        it.Field("accent", &Model::accent);
    }
};
