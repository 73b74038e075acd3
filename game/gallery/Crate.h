#pragma once

#include "engine/objects/Component.h"

class Porter;

/// Goods that wait to be carried to the store.
class Crate : public Component {
public:
    static void Describe(ClassOf<Crate>&) {}

    /// Who is on the way to it, or has it.
    Ref<Porter> porter;
};
