#pragma once

#include <optional>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Camera.h"
#include "game/editor/ground/GroundJob.h"

class WorldLine;

/// What this player does to the ground with the trigger of the multitool, or with the mouse over the table:
///
///     if (!GroundTool::instance->IsResting()) {
///         GroundTool::instance->Point(ray);   // in every frame
///         GroundTool::instance->Press(ray);   // in every frame in which it is held, and then
///         GroundTool::instance->Release();
///     }
class GroundTool : public Component {
public:
    static void Describe(ClassOf<GroundTool>& it);

    /// None outside of the editor.
    static inline Instance<GroundTool> instance;

    /// By the name of a `GroundJob`.
    void Choose(std::string_view name, int newLayer = 0);
    Event<> Chosen;
    const GroundJob& GetJob() const { return *job; }
    /// A press is for the things that lie in the land.
    void Rest() { Choose("Select"); }
    bool IsResting() const { return job->kind == GroundJob::Kind::Select; }
    /// With which "Paint" paints, from 0 on.
    int layer = 0;

    /// Half the brush, as a share of the land's width.
    float size = 0.12f;
    /// From 0 to 1, and its own for shaping and for painting.
    float shapeForce = 0.4f, paintForce = 0.8f;
    /// To which "Level" brings the ground, as a share of the highest.
    float height = 0.2f;
    /// The one of the last three that counts for the tool in use.
    float& Force();

    /// Shows where it would work. False when that isn't on the ground.
    bool Point(const Camera::Ray& ray);
    void Press(const Camera::Ray& ray);
    void Release();

    /// Closes the holes of all players.
    void MendAll();

    // ---- Set by the scene
    /// Goes around what the brush would touch.
    Ref<WorldLine> rim;

private:
    void OnCreated() override { instance = *this; }
    void OnFrame() override;
    void OnLateFrame() override;

    void ShowRim(Vector2 place);
    void Cut(const Camera::Ray& ray, Vector2 place);

    const GroundJob* job = &GroundJob::Named("Select");
    bool isPressed = false;
    /// In this frame.
    bool isPointing = false;
    /// Seconds of pressing that have not reached the ground yet.
    float saved = 0;
    /// Holes, since it was pressed.
    std::vector<Vector2> cut;
};
