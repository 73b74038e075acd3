#pragma once

#include <memory>
#include <string>

#include "engine/objects/SceneObject.h"
#include "game/online/maps/MapList.h"
#include "game/online/maps/MapPictures.h"

class Picture;

// How a map looks in lists. The signs are icons.

/// Fills a "Map tile". Its picture comes with `MapPictures::Arrived`: then show it anew.
void ShowMapTile(SceneObject& tile, const wsMapInfo& map, MapPictures& pictures);
/// Its frame has a sign while the picture is on its way, and if there is none.
void ShowMapPicture(Picture& picture, const std::shared_ptr<const Image>& image);

// As much of its words as pages about one map have room for: two lines, and five.
std::string TitleOnPage(const wsMapInfo& map);
std::string DescriptionOnPage(const wsMapInfo& map);

/// What players call the mode that it is made for, as well as this device knows.
std::string ModeOnPage(const wsMapInfo& map);
/// Of that mode.
std::string SignOfMode(const wsMapInfo& map);
/// Empty for most maps.
std::string SignOfAward(const wsMapInfo& map);
