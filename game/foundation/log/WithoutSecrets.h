#pragma once

#include <string>
#include <string_view>

/// A text as logs may have it: web addresses in it keep the names of what gives access or says who somebody
/// is, but not the values. "load?hash=3fa9&t=1" becomes "load?hash=...&t=1".
std::string WithoutSecrets(std::string_view text);
