/*
 * Remembers one choice per game, so a new choice replaces the last one, and a question about
 * another uid gets nothing.
 */
#include "game/world/map/VersionToPlay.h"

#include "engine/PerGame.h"

namespace {

struct Choice {
    std::string uid;
    std::optional<MapVersion> version;
};
PerGame<Choice> chosen;

}  // namespace

void ChooseVersionToPlay(const std::string& uid, const std::optional<MapVersion>& version) {
    *chosen = {uid, version};
}

std::optional<MapVersion> VersionToPlay(const std::string& uid) {
    return chosen->uid == uid ? chosen->version : std::nullopt;
}
