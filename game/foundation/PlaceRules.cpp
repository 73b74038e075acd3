/*
 * Answers what the current place allows, from the scene's component if there is one and else from
 * the defaults of PlaceRecord. Callers get the same type either way and need not check for null.
 */
#include "game/foundation/PlaceRules.h"

#include "engine/classes/ClassOf.h"

void PlaceRules::Describe(ClassOf<PlaceRules>& it) {
    it.Field("hasMatch", &PlaceRules::hasMatch);
    it.Field("needsStart", &PlaceRules::needsStart);
    it.Field("hasGoal", &PlaceRules::hasGoal);
    it.Field("allowsBots", &PlaceRules::allowsBots);
    it.Field("outlastsMaster", &PlaceRules::outlastsMaster);
    it.Field("hasLessons", &PlaceRules::hasLessons);
    it.Field("isFirstVisit", &PlaceRules::isFirstVisit);
    it.Field("newUnitsGuard", &PlaceRules::newUnitsGuard);
    it.Field("handsAreFree", &PlaceRules::handsAreFree);
    it.Field("allowsWeapons", &PlaceRules::allowsWeapons);
    it.Field("limitsJetPack", &PlaceRules::limitsJetPack);
    it.Field("hasViewFromAbove", &PlaceRules::hasViewFromAbove);
    it.Field("isOnTable", &PlaceRules::isOnTable);
    it.Field("thingsWork", &PlaceRules::thingsWork);
    it.Field("hasIntercom", &PlaceRules::hasIntercom);
    it.Field("hasTips", &PlaceRules::hasTips);
}

const PlaceRecord& PlaceRules::Here() {
    // Static, because a reference to it is returned and must outlast the call.
    static const PlaceRecord battle;
    const Ref<PlaceRules> rules = instance;
    // Refers to the component itself, not to a copy, so later changes to its fields show through.
    return rules ? *rules : battle;
}
