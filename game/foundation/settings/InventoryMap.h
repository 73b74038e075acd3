#pragma once

#include <string>

#include "engine/classes/ClassOf.h"

/// The places on the body where weapons hang. Saved progress knows them by name.
enum class SlotPositions { LeftTop, LeftBottom, RightTop, RightBottom, Back, Empty, Special };

/// A weapon that a player brings into a match.
struct InventoryMap {
    /// Of the weapon.
    std::string itemId;
    SlotPositions position{};
    int number = 1;
    std::string itemUID;

    bool operator==(const InventoryMap&) const = default;

    static void Describe(ClassOf<InventoryMap>& it) {
        it.Field("itemId", &InventoryMap::itemId);
        it.Field("position", &InventoryMap::position);
        it.Field("number", &InventoryMap::number);
        it.Field("itemUID", &InventoryMap::itemUID);
    }
};
