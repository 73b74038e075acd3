/*
 * Tells the game's viewers when something visible is switched on or off; a viewer is on the list
 * for as long as it lives.
 */
#include "engine/scenery/Visible.h"

#include <vector>

#include "engine/PerGame.h"

namespace {

const PerGame<std::vector<Visible::Viewer*>> viewers;

}  // namespace

Visible::Viewer::Viewer() {
    viewers->push_back(this);
}

Visible::Viewer::~Viewer() {
    std::erase(*viewers, this);
}

void Visible::OnEnabled() {
    for (Viewer* viewer : *viewers)
        viewer->Appear(*this);
}

void Visible::OnDisabled() {
    for (Viewer* viewer : *viewers)
        viewer->Vanish(*this);
}
