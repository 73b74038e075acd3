#pragma once

#include <vector>

#include "engine/objects/Component.h"

class WorldLine;

/// A beam that the gates of a level feed, made of the lines below its object. Each gate that is captured
/// leaves it thinner, and the last one puts it out. In modes without capturing it stays as it is.
class GateBeam : public Component {
public:
    static void Describe(ClassOf<GateBeam>&) {}

private:
    struct Strand {
        Ref<WorldLine> line;
        float width = 0;
    };

    void OnFirstFrame() override;
    void OnFrame() override;
    /// 1 with all that feed it at first, 0 with none.
    static float Fed();

    std::vector<Strand> strands;
    float strength = 1;
};
