#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// The mark above a thing of the map: whose it is, and to which stage it belongs. Things that are nobody's
/// and of no stage have none. It faces the viewer.
class TeamVisualizer : public Component {
public:
    static void Describe(ClassOf<TeamVisualizer>& it);

    // ---- Set by the template

    /// The panel with both.
    Ref<SceneObject> teamVisualizerObject;
    Ref<Text> team, stage;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void RefreshTeamVisualizer();
};
