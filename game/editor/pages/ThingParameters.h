#pragma once

#include <string>
#include <vector>

#include "game/editor/draft/MapThings.h"

class SceneObject;

// What can be set of a thing of the map, besides its place.

/// Whose it is counts in this mode.
bool HasTeam(const MapThing& thing, const std::string& mode);
/// It belongs to one of the map's stages.
bool HasStage(const MapThing& thing, const std::string& mode);

/// Which aliens may come from a place, as its `restriction` names them; the first are all.
extern const std::vector<std::string> AlienRestrictions;

/// The words of a supply crate: "Weapon,AK6,True".
struct CrateWords {
    /// A `Loot::Kind`.
    std::string kind = "Minerals";
    /// Which weapon, power-up or unit; else empty.
    std::string detail;
    /// It hangs in the air where it was put.
    bool floats = false;

    static CrateWords FromText(const std::string& text);
    std::string Text() const;
    /// What `detail` can be, with its name for players.
    struct Choice {
        std::string detail, title;
        // How it looks on a card; a weapon has the first, a unit the second.
        std::string sign = "", picture = "";
    };
    static std::vector<Choice> ChoicesOf(const std::string& kind);
};

/// On a copy of the template "Choice row".
void ShowChoice(SceneObject& row, const CrateWords::Choice& choice);
