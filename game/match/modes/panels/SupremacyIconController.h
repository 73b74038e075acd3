#pragma once

#include <optional>
#include <tuple>

#include "engine/objects/SceneObject.h"

class Picture;
class Text;

/// The sign of one gate, on a panel or above the gate: its letter, and whose it is by colour and by shape.
class SupremacyIconController : public Component {
public:
    static void Describe(ClassOf<SupremacyIconController>& it);

    enum class Status { Ally, Rival, Neutral };
    /// Names of an icon and of a colour.
    struct StatusLook {
        const char *shape, *colour;
    };
    /// One's own gate that is attacked calls for help.
    static StatusLook LookOf(Status status, bool isAttacked);

    // ---- Set by the template

    /// The letter, behind the shape.
    Ref<Text> icon;
    Ref<Picture> border;
    /// Says "Capture" or "Defend"; may be none.
    Ref<Text> action;

    /// Costs nothing while it stays the same.
    void SetState(int gate, Status status, bool isAttacked = false);

private:
    std::optional<std::tuple<int, Status, bool>> shown;
};
