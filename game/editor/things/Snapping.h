#pragma once

#include <optional>

#include "engine/scenery/Camera.h"
#include "game/editor/things/Company.h"

class SceneObject;

/// Where a piece that is carried to a place joins another one; none when none is near, or the player doesn't
/// want that, or it would draw those that it leads into the ground or off it.
std::optional<Company::Place> Joined(const SceneObject& piece, const Company::Place& wanted);
std::optional<Company::Place> Joined(const Company& company, const Company::Place& wanted);
/// Where a thing stands that somebody points there with, in the played world. Pieces of a building go behind
/// its walls, not up their sides, and walls stand beside each other.
std::optional<Vector3> StandAlong(const SceneObject& thing, const Camera::Ray& way);
/// Where a roof lies on walls or beside other roofs that is carried along there, however high these are.
std::optional<Company::Place> OnWalls(const SceneObject& roof, const Camera::Ray& way,
                                      const Company::Place& wanted);
std::optional<Company::Place> OnWalls(const Company& company, const Camera::Ray& way,
                                      const Company::Place& wanted);
/// Where a thing that is carried to a place belongs: joined to another piece if one is near, else `OnGrid`.
Company::Place Snapped(const Company& company, const Company::Place& wanted);
/// The nearest place that this player's options allow: on the grid of the table, and turned in whole steps.
/// While things fall, the grid counts along the ground only.
Company::Place OnGrid(Company::Place place);
