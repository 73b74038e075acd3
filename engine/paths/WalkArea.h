#pragma once

#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/objects/Component.h"
#include "engine/paths/WalkGround.h"

struct MeasuredGround;

struct WalkGroundKind {
    static constexpr const char* Folder = "paths";
    static constexpr const char* Ending = ".walk";
};
/// A ground that was baked before and kept in the content.
using WalkGroundAsset = Asset<WalkGroundKind>;

/// Ground on which agents of one kind find their way: all surfaces within a box, as they were when it was
/// baked. Where several areas for a kind meet, ways lead from one to the next.
class WalkArea : public Component {
public:
    static void Describe(ClassOf<WalkArea>& it);

    WalkKind kind;
    /// The box lies along the axes of the world, whichever way the object is turned.
    Vector3 centre;
    Vector3 size{200, 100, 200};
    /// Only what lies in these layers counts; everything when there are none.
    std::vector<std::string> layers;
    /// Colliders count too, but for triggers and those that a body moves.
    bool usesColliders = false;
    /// What it starts with. Without that the area bakes when it is first on, unless somebody else is to say
    /// when.
    WalkGroundAsset baked;
    bool bakesAtStart = true;

    /// Takes the place of what was baked before. It is there when this returns.
    void Bake();
    /// The same in many frames, a little in each, so that a loading screen keeps moving.
    Routine BakeInTurns();
    /// Bakes anew only where something solid has come or gone since; nothing if it was never baked.
    void Mend();

    /// What was baked, to be kept, and taken back: only where the ground has changed since is it baked anew.
    /// Damaged or foreign bytes throw and change nothing.
    std::string Save() const;
    void Load(std::string_view bytes);
    /// How many tiles no file has spared. After the start: those around what has changed since it was written.
    std::size_t CountBaked() const;
    /// Bakes, and writes the file that it starts with the next time, for makers of scenes.
    void BakeFile();

    /// For `Paths`: what was found out with the help of the file.
    void Receive(std::future<MeasuredGround> measured);

private:
    void OnEnabled() override;
    void OnDisabled() override;

    /// All that is there, not cut into tiles yet.
    std::shared_ptr<WalkGround> Survey() const;
    std::shared_ptr<WalkGround> Cut() const;
    WalkBox FindBox() const;
    std::uint32_t FindLayers() const;
    WalkTriangles Collect(std::uint32_t mask) const;
    void Use(std::shared_ptr<const WalkGround> next);
    bool BeginWithFile();

    std::shared_ptr<const WalkGround> ground;
};
