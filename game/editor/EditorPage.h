#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class Selector;
class TextField;

/// What one chooses for a new map, on the menu's page of the editor. The maps that are there already are the
/// business of `EditCommunityMapsListController`, beside this.
class EditorPage : public Component {
public:
    static void Describe(ClassOf<EditorPage>& it);

    // ---- Set by the template
    Ref<TextField> name;
    Ref<Selector> mode, biome;
    /// As maps name them.
    std::vector<std::string> biomes;

    void Create();

private:
    void OnCreated() override;
    void OnEnabled() override { ShowChoices(); }

    void ShowChoices();
};
