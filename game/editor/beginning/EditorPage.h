#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Panels.h"

class List;
class ModeChoice;
class Switch;
class TextField;

/// What one chooses for a new map, on the menu's page of the editor. The maps that are there already are the
/// business of `EditCommunityMapsListController`, beside this.
class EditorPage : public Component {
public:
    static void Describe(ClassOf<EditorPage>& it);

    // ---- Set by the template
    Ref<TextField> name;
    Ref<ModeChoice> mode;
    struct Biome {
        /// As maps name it, and the key of what players read.
        std::string name, title;
        PictureAsset picture;

        static void Describe(ClassOf<Biome>& it);
    };
    std::vector<Biome> biomes;
    /// Their pictures, one of which is chosen.
    Ref<List> biomeCards;

    /// Then it is a room that others can join; with a password, only those who know it.
    Ref<Switch> onlineEditSession;
    Ref<TextField> password;
    /// The same for a map that is there already. It may be private, so nothing but a press turns this on.
    Ref<Switch> othersMayEdit;
    Ref<TextField> passwordToEdit;

    void Create();
    /// While a map is chosen that is there already.
    bool MayOthersEdit() const;

private:
    void OnCreated() override;
    void OnEnabled() override { ShowChoices(); }
    void OnFrame() override;

    void ShowChoices();
};
