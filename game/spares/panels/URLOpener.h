#pragma once

#include <string>

#include "engine/objects/Component.h"

/// Lets buttons open a page in the player's browser. Kept for links to the makers' pages.
class URLOpener : public Component {
public:
    static void Describe(ClassOf<URLOpener>& it);

    /// Only pages of the web: other addresses would start other programs.
    void OpenURL(const std::string& url);
};
