#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Material.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"
#include "game/menu/campaign/Miniature.h"

class AssistantController;

/// Lets a miniature of the chosen mission rise below its object, and the assistant speak of it. A `Miniature`
/// is made when it is first wanted, and rises a moment later. The first page shows the next mission's.
class LevelMapViewer : public Component {
public:
    static void Describe(ClassOf<LevelMapViewer>& it);

    struct Briefing {
        std::string sceneName;
        Sound clip;
        /// Of a level in caves: see `LandCut::Top`.
        float sawnAt = 0;

        static void Describe(ClassOf<Briefing>& it);
    };
    std::vector<Briefing> briefings;
    Ref<AssistantController> assistant;
    /// The most that a miniature takes, in metres; its long side faces the player.
    float length = 1.08f, width = 0.8f;
    /// How far its object is above the glass on which the miniature stands.
    float aboveTable = 0.2f;
    /// What all waters wear, each in its own colour: real ones would be too shallow to be seen.
    MaterialAsset water;

    void ShowMap(const std::string& sceneName);
    void HideAllMaps();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    /// The first page has the next mission's, the campaign the chosen one, and all others none.
    void FollowPage();
    void RaiseNextMission();
    void Raise(const std::string& sceneName);
    /// As far as it has risen.
    void PlaceActiveMap();
    /// Gathers it beside the game, and lays a little of it in each frame.
    Routine Make(Ref<SceneObject> miniature);
    static bool IsWhole(const SceneObject& miniature);
    static Ref<SceneObject> Lay(Miniature::Piece& piece, const Ref<SceneObject>& above);

    /// By the name of their scene.
    std::map<std::string, Ref<SceneObject>> miniatures;
    Ref<SceneObject> activeMap;
    RoutineHandle making;
    /// From 0 to 1.
    float risen = 1;
};
