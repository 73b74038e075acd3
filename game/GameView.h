#pragma once

#include <memory>

#include "engine/look/SceneView.h"

/// Shows the current game with all that it draws beside its models. The renderer must outlive it.
std::unique_ptr<SceneView> ViewGame(Renderer& renderer);
