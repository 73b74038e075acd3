#pragma once

#include <optional>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"
#include "game/editor/things/Company.h"

class EditorActor;
class WorldLine;

/// How the `EditorActor` beside it looks on the table: as in a match, but small. Hands and pointers meet it
/// where it is seen.
class ThingLook : public Component {
public:
    static void Describe(ClassOf<ThingLook>& it);

    /// Once it is known what the thing is.
    void Show();
    /// A white line goes around what this player has chosen, and another one around what the next press would
    /// choose.
    void ShowSelected(bool on);
    void ShowPointedAt(bool on);

    /// Of a zone, while nothing above is shown around it. Without a colour they have that of its card.
    void ColourEdges(std::optional<Colour> colour);

    /// It is seen there, while the thing itself is in a hand elsewhere.
    void MoveTo(const Company::Place& place);
    void MoveBack();

private:
    void OnFirstFrame() override;

    const EditorActor& Actor() const;
    /// Only makers see it, not who plays on the map.
    bool IsSign() const;
    void MakeSmall(SceneObject& copy) const;
    void FitCollider();
    void GiveSurface();
    void ShowOutline();

    /// Holds all that is seen.
    Ref<SceneObject> look;
    /// Of a zone. One sees through that, and an outline would look like a white wall behind it.
    Ref<WorldLine> edges;
    Colour edgeColour;
    bool isSelected = false, isPointedAt = false;
};
