#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Bar;
class Doors;
class Text;

/// A crossing that a button opens for a few seconds: a bridge that comes out, or a pair of doors. Every peer
/// has its own, for its own player.
class ZelvorBridge : public Component {
public:
    static void Describe(ClassOf<ZelvorBridge>& it);

    // ---- Set by the template; what it lacks is none

    /// It has a sound source, and comes out by `-Direction * reach` along its z.
    Ref<SceneObject> BridgeElement;
    int Direction = 1;
    float reach = 2;
    Ref<Doors> Door1, Door2;
    /// One of each at either end.
    std::vector<Ref<Text>> indicationTexts;
    std::vector<Ref<Bar>> indicationSliders;
    float TimeToCross = 5;

    /// It is out or open, and takes no further press.
    bool isActive = false;

    void ActivateBridge();
    void ActivateDoor();

private:
    void OnFirstFrame() override { Close(); }
    void OnFrame() override;

    /// False when it is locked, which it then says.
    bool Open();
    void Close();
    void Indicate(const std::string& text) const;

    float counter = 0, lockedUntil = 0;
    bool isOut = false;
    /// How far the bridge has come out, from 0 to 1.
    float share = 0;
};
