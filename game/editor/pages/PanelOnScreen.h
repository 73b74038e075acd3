#pragma once

#include <vector>

#include "engine/panels/Atlas.h"

/// Finds the place over the window for a panel that belongs to something on the table: where it hides the
/// fewest other things, and near to that. It stays there while it can, so that hands find it again.
/// All is in units of one canvas, from its middle.
class PanelOnScreen {
public:
    struct Subject {
        Area place;
        /// Where other things are seen.
        std::vector<Vector2> others;
    };

    /// The panel's middle. A fresh one may go elsewhere than it was, and so does one whose subject has moved
    /// far.
    Vector2 Find(const Subject& subject, Vector2 size, const Area& room, bool isFresh);

private:
    Vector2 middle;
    /// Of the subject, when that was found.
    Vector2 foundFor;
};
