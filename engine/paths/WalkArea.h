#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/paths/WalkGround.h"

/// Ground on which agents of one kind find their way: all surfaces within a box, as they were when it was baked.
/// Where several areas for a kind meet, ways lead from one to the next.
class WalkArea : public Component {
public:
    static void Describe(ClassOf<WalkArea>& it);

    WalkKind kind;
    /// The box lies along the axes of the world, whichever way the object is turned.
    Vector3 center;
    Vector3 size{200, 100, 200};
    /// Only what lies in these layers counts; everything when there are none.
    std::vector<std::string> layers;
    /// A baked ground to start with, beside the file of the scene. Without one the area bakes when it is first on,
    /// unless somebody else is to say when.
    std::string file;
    bool bakesAtStart = true;

    /// Takes the place of what was baked before. It is there when this returns.
    void Bake();
    bool IsBaked() const { return ground != nullptr; }

    /// What was baked, to be kept, and taken back. Damaged or foreign bytes throw and change nothing.
    std::string Save() const;
    void Load(std::string_view bytes);
    /// Bakes and writes the file, for makers of scenes.
    void BakeFile();

private:
    void OnEnabled() override;
    void OnDisabled() override;

    Box FindBox() const;
    WalkTriangles Collect() const;
    void Use(std::shared_ptr<const WalkGround> next);
    std::string FilePath() const;
    bool LoadFile();

    std::shared_ptr<const WalkGround> ground;
};
