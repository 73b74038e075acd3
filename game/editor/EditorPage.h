#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class List;
class Selector;
class TextField;

/// The menu's page from which one goes to the editor: with a new map, or with one of one's own.
class EditorPage : public Component {
public:
    static void Describe(ClassOf<EditorPage>& it);

    // ---- Set by the template
    Ref<List> maps;
    Ref<TextField> name;
    Ref<Selector> mode, biome;
    /// As maps name them.
    std::vector<std::string> biomes;

    void Create();

private:
    void OnCreated() override;
    void OnEnabled() override;

    void ShowChoices();
    void Edit(int map);

    /// The ids of those in the list.
    std::vector<std::string> shown;
};
