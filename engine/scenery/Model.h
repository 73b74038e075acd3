#pragma once

#include "engine/models/ModelAsset.h"
#include "engine/scenery/Drawn.h"

/// When a mesh gives way to its coarser levels, and when it is not drawn at all: by the share of the
/// picture's height that it takes.
struct Detail {
    Vector3 coarserBelow{0.2f, 0.07f, 0.025f};
    float hiddenBelow = 0.002f;  // but a static batch shows all its members

    bool operator==(const Detail&) const = default;
};

struct ModelLook : Detail {
    ModelAsset name;
    Colour accent{0, 0.636f, 0.611f};  // of the paint "Accent": tells whose side it is on

    bool operator==(const ModelLook&) const = default;
};

/// Shows a model. A `Skeleton` that is on its object when it is first drawn poses it; where that has another
/// model, bones and blend shapes are matched by their names.
class Model : public Drawn, public ModelLook {
public:
    // Of a posed model, by bones: these and all below them are left out; or all but this one and those below.
    std::vector<std::string> hiddenBones;
    std::string onlyBone;

    static void Describe(ClassOf<Model>& it) {
        it.Inherits<Drawn>();
        it.Field("name", &Model::name);
        it.Field("accent", &Model::accent);
        it.Field("coarserBelow", &Model::coarserBelow);
        it.Field("hiddenBelow", &Model::hiddenBelow);
        it.Field("hiddenBones", &Model::hiddenBones);
        it.Field("onlyBone", &Model::onlyBone);
    }
};
