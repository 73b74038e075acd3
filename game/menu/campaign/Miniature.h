#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/models/Mesh.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Model.h"

/// What the miniature of a level is made of. To gather it takes long, and needs nothing of the game that
/// runs: it reads the level's own scene, its ground, and the models that stand on that.
struct Miniature {
    struct Wish {
        std::string sceneName, contentFolder;
        /// The most that it takes, in metres, with its long side to the player.
        float length = 1, width = 1;
        /// How far its object is above the glass on which it stands, and how that is turned.
        float aboveTable = 0;
        Quaternion turn;
        /// See `LandCut::Top`.
        float sawnAt = 0;
        /// What all waters wear.
        MaterialAsset water;
    };
    /// Best beside the game, as a `SideTask`. Empty for a level without a ground of its own.
    static Miniature Of(const Wish& wish);

    struct Piece {
        std::string name;
        /// The number of the piece that it belongs to; none for the first.
        std::optional<std::size_t> above;
        Vector3 position;
        Quaternion rotation;
        Vector3 scale;
        Dress dress;
        /// One of these, or none.
        std::optional<ModelLook> model;
        std::optional<Mesh> mesh;
    };
    /// Each comes after the one that it belongs to.
    std::vector<Piece> pieces;

private:
    void Take(const SceneObject& object, std::optional<std::size_t> above);
};
