#pragma once

#include <string>
#include <vector>

#include "engine/maths/Colour.h"
#include "engine/models/ModelAsset.h"
#include "engine/objects/SceneObject.h"

class Model;

/// Chooses among the heads and the skins that an avatar's template has; it wears the first ones until then. A
/// name that it lacks leaves the look, since it may be another player's word.
class AvatarSkinController : public Component {
public:
    static void Describe(ClassOf<AvatarSkinController>& it);

    struct Head {
        std::string name;
        ModelAsset model;

        static void Describe(ClassOf<Head>& it);
    };
    struct Skin {
        std::string name;
        /// Of the paint "Plate", on body, arms and head.
        Colour plate;

        static void Describe(ClassOf<Skin>& it);
    };

    // Set by the template.
    std::vector<Head> avatarHeads;
    std::vector<Skin> bodySkins;
    /// Shows the head.
    Ref<Model> head;

    void SetHeadSkin(const std::string& name);
    void SetBodyMaterialSkin(const std::string& name);

private:
    void OnCreated() override;
};
