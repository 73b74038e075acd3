#include "engine/web/WebRequest.h"

#include <strings.h>

std::string WebReply::Header(std::string_view wanted) const {
    for (const auto& [name, value] : headers)
        if (name.size() == wanted.size() && strncasecmp(name.data(), wanted.data(), wanted.size()) == 0)
            return value;
    return {};
}
