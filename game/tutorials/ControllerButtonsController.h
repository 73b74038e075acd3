#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"

class Text;
class VRInteractor;
class WorldLine;

/// The model of a hand's controller, of which one button is lit, with a line from there to a label. A hand
/// that holds something has it beside that. The label floats before the eyes while they look elsewhere.
class ControllerButtonsController : public Component {
public:
    static void Describe(ClassOf<ControllerButtonsController>& it);

    // ---- Set by the template

    struct Button {
        Controls::Control::Part part = Controls::Control::Part::None;
        Ref<SceneObject> light;

        static void Describe(ClassOf<Button>& it);
    };
    /// What each control lights; several may share one light.
    std::vector<Button> standardButtons;
    Ref<Text> infoText;
    /// The label's panel, and the line to it.
    Ref<SceneObject> infoGO;
    Ref<WorldLine> infoLine;
    /// Where the label rests, seen from the model of the right hand.
    Vector3 restingPlace{-0.12f, 0.02f, 0.02f};

    // ---- To be called in each frame in which it is shown

    void Hold(VRInteractor& hand);
    void HighlightButton(Controls::Control::Part part);
    /// In the player's language; empty for no label. The button's icon stands before it where the light
    /// doesn't show it.
    void SetInfoText(const std::string& info, const std::string& icon);

private:
    void StandOutside(const VRInteractor& hand, float side);
    bool IsSeen() const;
    void PlaceLabel();

    Ref<SceneObject> lit;
    bool isLeft = false, isOutside = false;
};
