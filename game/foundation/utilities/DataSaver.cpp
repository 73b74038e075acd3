/*
 * Writes a record's JSON text to "data/<name>.txt" in the player's folder.
 */
#include "game/foundation/utilities/DataSaver.h"

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"

void DataSaver::Write(const std::string& json, const std::string& name) {
    DataFolder& files = Game::Current()->files;
    const std::string file = "data/" + name + ".txt";
    try {
        files.Write(file, ToAscii(json));
    } catch (const std::exception& error) {
        // Failures end here as warnings, so the caller goes on without learning of them.
        LogWarning("Failed To PlayerInfo Data to: " + Replaced(files.PathOf(file), "/", "\\"));
        LogWarning(std::string("Error: ") + error.what());
    }
}
