#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Leads to another scene: by a button, and by the menu key if it has a way back.
class Door : public Component {
public:
    static void Describe(ClassOf<Door>& it);

    std::string back;

    void Open(const std::string& scene);
    void GoBack() { Open(back); }

private:
    void OnFrame() override;

    bool isOpen = false;
};
