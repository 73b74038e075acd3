#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/GameModes.h"

class Selector;
class Text;

/// Lets the selector on its object choose the mode of a map, and tells what one does in it.
class ModeChoice : public Component {
public:
    static void Describe(ClassOf<ModeChoice>& it);

    // ---- Set by the template
    Ref<Text> about;

    GameType Chosen() const;
    /// Also one for which no new maps are made.
    void Choose(GameType mode);

private:
    void OnCreated() override;
    void OnEnabled() override { Show(); }
    void Show();

    Ref<Selector> selector;
    std::vector<GameType> modes;
};
