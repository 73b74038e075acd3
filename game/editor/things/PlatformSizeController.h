#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class MapTable;
class WalkArea;

/// The platform on which the makers of a map stand around the table: wide lands need a larger one. It also
/// says from where all see the land around them.
class PlatformSizeController : public Component {
public:
    static void Describe(ClassOf<PlatformSizeController>& it);

    /// None outside of the editor.
    static inline Instance<PlatformSizeController> instance;

    // ---- Set by the scene
    Ref<MapTable> table;
    /// One of them is there at a time.
    Ref<SceneObject> smallPlatform, largePlatform;
    /// Where one can walk on them.
    Ref<WalkArea> ways;
    /// On the table: where the platform hangs over the land.
    Ref<SceneObject> editorPlatformViewer;

    /// Brings this player down to the near side of the table, from wherever it flies or looks.
    void BackToPlatform() const;
    /// On the platform, within a few steps of the table.
    bool IsAtTable() const;
    /// For this map from now on: twice so many metres north of its middle. Nothing is loaded again.
    void ChangePlatformInitialPosition(int position) const;
    /// -1 while the platform hangs over the south of the land, 0 over its middle, and 1 over its north.
    int Side() const;
    void ChangeSide(int side) const;

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;

    void Follow(const std::string& part);
    /// Another one is there a moment after the record names it.
    void FollowSize();
    /// A smaller table would be out of reach for who stands beside it.
    void FollowEdges();
    void ChangePlatform() const;
    void StandBeforeTable(float across) const;
    void PlaceLand();
    void ShowViewer();
    void LiftPlayer() const;
    /// To its nearest side, for who has pulled the land over themselves.
    void StepOutOfTable() const;
    bool IsInTable(Vector3 place, float margin) const;
    /// From its middle to its edges, in metres of the room.
    Vector2 HalfOfTable() const;

    /// Before the land changes its size.
    Vector2 halfOfTable;
    bool isPrecise = false;
    /// As precision mode began.
    Vector3 stoodAt;
};
