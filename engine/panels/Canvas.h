#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Painter.h"

/// A panel in the world or on the screen: the outermost element, with all others below it. Its scale says how
/// large a unit is in the world; it is read from behind, looking along its forward axis.
class Canvas : public Component {
public:
    static void Describe(ClassOf<Canvas>& it);

    /// In units. On the screen it grows in one direction so that the window is full.
    Vector2 size{1500, 1000};
    /// Drawn over the window instead of in the world.
    bool onScreen = false;
    /// From 1 to 3: it has its place in the world, but only hands, their things and a higher number hide it.
    /// 4 and 5 are for a curtain and what is on it, which hide hands too, and all of 2 and 3.
    int overWorld = 0;

    Vector2 Extent() const;

    /// Lays out and draws the elements if anything has changed since the last time.
    void Update();
    const PanelMesh& Mesh() const { return mesh; }
    /// Another number for every mesh.
    int Version() const { return version; }
    void Touch() { isOutdated = true; }

    /// What a pointer meets at this point; none when it goes through.
    const Painter::Target* Pick(Vector2 point) const;
    /// Back to front.
    const std::vector<Painter::Target>& Targets() const { return targets; }

private:
    struct Later {
        Ref<SceneObject> object;
        Painter::Ground ground;
    };

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Draw();
    void Draw(SceneObject& element, Painter& painter, std::vector<Later>& later) const;

    bool isOutdated = true;
    /// See `Painter`.
    double redrawAt = 0;
    int drawnFrame = 0;
    PanelMesh mesh;
    std::vector<Painter::Target> targets;
    int version = 0;
    // As they were when it was drawn.
    std::uint64_t fingerprint = 0;
    Vector2 drawnExtent;
    int edition = 0;
};
