#pragma once

#include "game/menu/MainMenuController.h"

/// The row of tabs at the top of a `MenuPage`: a button for each page of its section. Where there is only
/// one, the row isn't there.
class MenuTabs : public Component {
public:
    static void Describe(ClassOf<MenuTabs>& it);

    /// The template of a button for up to two of them, and of one for more.
    Ref<SceneObject> wide, narrow;
    /// May be missing. It gives way to the tabs, of which the open one says the same.
    Ref<SceneObject> title;

private:
    void OnCreated() override;
};
