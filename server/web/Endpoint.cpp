/*
 * Writes JSON compactly on one line, without throwing at invalid UTF-8.
 */
#include "server/web/Endpoint.h"

#include <nlohmann/json.hpp>

Answer Answer::Of(const nlohmann::json& json) {
    return {Good, json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)};
}
