#pragma once

#include <string>
#include <vector>

#include "engine/panels/Picture.h"
#include "engine/panels/Selector.h"

/// Chooses the menu's level. In the lobby all players see what the master chooses.
class MapPicker : public Component {
public:
    static void Describe(ClassOf<MapPicker>& it);

    Ref<Picture> picture;
    Ref<Selector> maps;

private:
    void OnFirstFrame() override;

    void Choose(int index);
    void Follow();
    void Show();

    /// All of the menu's but the one that the player stands in.
    std::vector<std::string> levels;
};
