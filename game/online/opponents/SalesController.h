#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"

/// Lowers the prices of what the makers offer for less, for the rest of the run: all shops read the tables
/// that it changes.
class SalesController : public Component {
public:
    static void Describe(ClassOf<SalesController>&) {}

    static inline Instance<SalesController> instance;

    struct salesInfo {
        /// "Weapon", "Tech" or "Armory".
        std::string type;
        std::string itemId;
        int cost = 0;
        /// Of a technology: it needs no achievement.
        bool skipAchievement = false;

        static void Describe(ClassOf<salesInfo>& it);
    };
    struct salesList {
        std::vector<salesInfo> items;

        static void Describe(ClassOf<salesList>& it);
    };

    static bool IsOffered(const std::string& type, const std::string& itemId);
    /// A sign for the price of what is on offer; else empty.
    static std::string SignOf(const std::string& type, const std::string& itemId);
    void ManageSales(const salesList& sales);

private:
    void OnCreated() override;

    Routine GetSales();

    /// The usual prices of what is on offer, by type and id.
    std::map<std::string, int> usualCosts;
    bool hasAnswer = false;
    RoutineHandle asking;
};
