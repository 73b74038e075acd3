/*
 * Puts together the view that Main.cpp draws its pictures with: a SceneView to which four layers
 * are appended, panels last, all made with the same renderer as the view.
 */
#include "game/GameView.h"

#include "engine/look/effects/EffectsView.h"
#include "engine/look/effects/GalaxyView.h"
#include "engine/look/effects/VistasView.h"
#include "engine/look/panels/PanelView.h"

std::unique_ptr<SceneView> ViewGame(Renderer& renderer) {
    auto view = std::make_unique<SceneView>(renderer);
    view->layers.push_back(std::make_unique<EffectsView>(renderer));
    view->layers.push_back(std::make_unique<GalaxyView>(renderer));
    view->layers.push_back(std::make_unique<VistasView>(renderer));
    view->layers.push_back(std::make_unique<PanelView>(renderer));
    return view;
}
