#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class Overmind;
class Text;

/// Shows developers what the `Overmind` thinks. Its panel is up in god mode, in Conquer and Protect.
class DebugCanvasController : public Component {
public:
    static void Describe(ClassOf<DebugCanvasController>& it);

    static inline Instance<DebugCanvasController> instance;

    // Set by the template.
    Ref<SceneObject> panel;
    Ref<Text> txtFPS, txtMessages, txtOvermindState, txtStrategyCounter, txtTheatLevel, txtCyclesToAttack,
        txtMinerals, txtEnemies;

    /// Above the earlier ones.
    void ShowDebugText(const std::string& message);

private:
    void OnCreated() override;
    void OnFrame() override;

    void ShowOvermindState(const Overmind& overmind) const;

    std::string messages;
};
