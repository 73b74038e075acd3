#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/input/Input.h"

/// Fingers, mouse, head and hands of somebody who isn't there. The game learns of them as it does of real
/// devices, with the next frame. Head and hands glide to where they are sent, and have speed on their way.
class ScriptedBody : public InputSource {
public:
    enum class Gear { Mouse, Headset };

    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };

    /// The headset's controllers go by the name that OpenXR has for them.
    ScriptedBody(Gear gear, std::string controllers);

    /// May change: a headset comes and is put on, or it is gone.
    Gear gear;

    /// From 0, let go, to 1.
    void Push(Key key, float pressure) { pushes.push_back({key, pressure}); }
    void PushStick(Side side, Vector2 place) { sticks[std::size_t(side)] = place; }
    /// In pixels to the right and up.
    void MoveMouse(Vector2 way) { mouseMotion += way; }
    void PlaceMouse(Vector2 pixel) { mousePlace = pixel; }
    void TurnWheel(float notches) { wheel += notches; }
    void Type(const std::string& text) { typed += text; }

    /// The head as seen from the middle of the floor, a hand as seen from `Chest`. Without a time it takes as
    /// long as a brisk person does.
    void Glide(BodyPart part, const Pose& goal, float seconds = 0);
    /// Lets a hand hang before the hip again.
    void Rest(Side side);
    bool HasArrived(BodyPart part) const { return limbs[std::size_t(part)].secondsLeft <= 0; }
    const Pose& Goal(BodyPart part) const { return limbs[std::size_t(part)].goal; }
    /// Where the eyes are, but level: hands go along when the head turns, and stay when it nods.
    Pose Chest() const;

    static BodyPart HandOn(Side side) {
        return side == Side::Left ? BodyPart::LeftHand : BodyPart::RightHand;
    }

    void Read(Input& input) override;

private:
    struct Limb {
        Pose now, goal;
        float secondsLeft = 0;
    };

    void ReadMouse(Input& input);
    void ReadHeadset(Input& input);
    static void LoseHeadset(Input& input);

    const std::string controllers;

    std::vector<std::pair<Key, float>> pushes;
    std::array<std::optional<Vector2>, 2> sticks;
    Vector2 mouseMotion;
    std::optional<Vector2> mousePlace;
    float wheel = 0;
    std::string typed;
    std::array<Limb, 3> limbs;
};
