#include "game/world/WorldBuilder.h"

#include "engine/data/Records.h"

void WorldBuilder::WorldTerrain::Describe(ClassOf<WorldTerrain>& it) {
    it.Field("thumbnailFileName", &WorldTerrain::thumbnailFileName);
}

void WorldBuilder::World::Describe(ClassOf<World>& it) {
    it.Field("UID", &World::UID);
    it.Field("title", &World::title);
    it.Field("createdBy", &World::createdBy);
    it.Field("status", &World::status);
    it.Field("terrain", &World::terrain);
    it.Field("isLocalLevel", &World::isLocalLevel);
    it.Field("allowedWeapons", &World::allowedWeapons);
}

WorldBuilder::World WorldBuilder::World::LoadFromJSON(const std::string& text) {
    World world;
    for (const std::string& problem : FromJson(world, text, "The record of a map"))
        LogWarning(problem);
    return world;
}
