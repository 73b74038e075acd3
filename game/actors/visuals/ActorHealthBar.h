#pragma once

#include <optional>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/TextureAsset.h"

class Drawn;
class ZelvorActor;

/// The bar above the actor that its object belongs to, in the colour of that one's side or, among friends, of
/// its owner. Its object is on only while it is seen.
class ActorHealthBar : public Component {
public:
    static void Describe(ClassOf<ActorHealthBar>& it);

    // Set by the template.
    /// Wears a material of the look "Bar".
    Ref<Drawn> fill;
    Colour ownColour, rivalColour, alienColour, progressColour;

    /// For a few seconds from now.
    void Flash();
    /// Stays while it is held. Letting go hides it at once.
    void Hold(bool holds);
    /// Shows how far some work has come in place of the health, until it is given none.
    void ShowProgress(std::optional<float> share);
    /// Swells for a moment.
    void Pulse();
    /// Whatever it was showing.
    void Hide();

private:
    void OnCreated() override;
    void OnLateFrame() override;

    Colour SideColour() const;
    /// None where the side counts, and not who of it owns the actor.
    TextureAsset OwnersPicture() const;
    void Paint();

    Ref<ZelvorActor> actor;
    Vector3 size;
    std::optional<float> progress;
    bool isHeld = false;
    // In seconds.
    float shownFor = 0, pulseLeft = 0;
};
