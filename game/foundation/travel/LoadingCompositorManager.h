#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/maths/Quaternion.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

class Camera;
class TitleScreen;

/// The loading screen: a backdrop all around the player's head, a panel with a tip, and a sound. It is drawn
/// over whatever scene there is, and lives from the first scene to the end. While it hides the scene, a
/// headset's own software draws it.
class LoadingCompositorManager : public Component {
public:
    static void Describe(ClassOf<LoadingCompositorManager>& it);

    static inline Instance<LoadingCompositorManager> instance;

    // ---- Set by the template

    Ref<SceneObject> cubemapLayer;
    /// Its parts: the side ahead, and the five that only a headset needs.
    Ref<SceneObject> front, around;
    /// They fill themselves; the custom one is for levels that are built from a map.
    Ref<SceneObject> textLayer, textLayerCustom;
    /// Takes their place as long as it is there.
    Ref<TitleScreen> title;
    /// Seconds in which the scene disappears, and in which it comes back.
    float fadeOutTime = 0.25f;
    float fadeInTime = 0.5f;
    /// It stays where it was put, and doesn't follow the head.
    bool fixedTextPosition = false;

    /// While it is shown already, tip and sound go on as they are.
    void ShowLoadingScreen();
    /// Without fading in, to hide what must not be seen.
    void ShowAtOnce();
    void HideLoadingScreen();
    /// Also while it fades.
    bool IsVisible() const { return isShown || cover > 0; }
    /// Without a break; 0 while it is hidden.
    float SecondsShown() const;
    /// Also for the next hop of a way, when it is clearer where that leads.
    Event<> Shown;
    Event<> Hidden;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void ChoosePanel() const;
    void Fade();
    void FollowHead();
    void StandInRoom(const Camera& camera);
    void HandToHeadset() const;
    void FitBackdrop(const Camera& camera) const;

    bool isShown = false;
    /// How much it hides the scene, from 0 to 1.
    float cover = 0;
    /// When it was last shown or hidden, in real time.
    double changed = 0;
    struct Place {
        Vector3 position;
        Quaternion rotation;
    };
    /// In a headset: where the head was when it came up, on the player's floor. That is the same in every
    /// scene.
    std::optional<Place> placeInRoom;
};
