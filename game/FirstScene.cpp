/*
 * Tells whether a name can begin a game, and begins it: a scene is loaded as it is, a map is
 * played in an offline room.
 */
#include "game/FirstScene.h"

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"

bool IsFirstScene(const std::string& name) {
    const Game& game = *Game::Current();
    // A template wins over a map id, so that Main.cpp can exhibit it.
    return game.scenes.Exists(name) || (IsNamedByMapId(name) && !game.content.Templates().contains(name));
}

bool LoadFirstScene(const std::string& name) {
    Scenes& scenes = Game::Current()->scenes;
    if (scenes.Exists(name) || !IsFirstScene(name))
        return scenes.Load(name);
    network->PlayOffline({.properties = {RoomKeys::MapUID.Is(name)}});
    return scenes.Load(BuiltLevel);
}
