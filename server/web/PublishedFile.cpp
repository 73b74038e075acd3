/*
 * Rereads a JSON file when its time or size has changed, and replaces the content only once the
 * new text has been parsed and checked.
 */
#include "server/web/PublishedFile.h"

#include <cstdio>
#include <fstream>

PublishedFile::PublishedFile(std::string path, Check check)
    : path(std::move(path)), check(std::move(check)) {}

const nlohmann::json& PublishedFile::Get() {
    std::error_code missing;
    const Stamp now{std::filesystem::last_write_time(path, missing),
                    std::filesystem::file_size(path, missing)};
    if (missing || now == stamp)
        return content;
    // Set before parsing, so that a faulty version is not read and reported again at each call.
    stamp = now;
    try {
        std::ifstream file(path);
        nlohmann::json fresh = nlohmann::json::parse(file);
        if (check)
            check(fresh);
        content = std::move(fresh);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s is faulty, so what it said before still holds: %s\n", path.c_str(),
                     error.what());
    }
    return content;
}
