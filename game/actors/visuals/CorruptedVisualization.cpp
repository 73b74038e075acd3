/*
 * Makes a coloured marker from a template and paints the drawn parts below it. The template needs
 * a CorruptedVisualization on its top object, since Put uses it without a check.
 */
#include "game/actors/visuals/CorruptedVisualization.h"

#include "engine/objects/Create.h"
#include "engine/scenery/Drawn.h"

Ref<SceneObject> CorruptedVisualization::Put(const SceneObject& original, SceneObject& parent, Vector3 place,
                                             Colour colour) {
    const Ref<SceneObject> marker = Create(original, {.parent = parent, .position = place});
    marker->Get<CorruptedVisualization>()->SetColor(colour);
    return marker;
}

void CorruptedVisualization::SetColor(Colour colour) {
    for (const Ref<Drawn>& part : object.GetAllBelow<Drawn>())
        part->SetColour("colour", colour);
}
