#pragma once

#include "engine/classes/Ref.h"
#include "engine/maths/Colour.h"

class Model;

/// A model's paint turns into soot, from the colours that another one, or the same, has now.
class Charring {
public:
    Charring(Model& charred, const Model& whole, Colour soot);

    /// From 0 to 1. Nothing happens once the model is gone.
    void Show(float progress) const;

private:
    Ref<Model> charred;
    Colour paint, accent, soot;
};
