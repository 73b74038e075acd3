#pragma once

#include "engine/objects/Component.h"
#include "engine/panels/List.h"
#include "game/foundation/language/LocalizationUIText.h"

/// The tab "Open now" on the menu's page of the editor: rooms in which others make a map, and can be helped.
class OpenEditors : public Component {
public:
    static void Describe(ClassOf<OpenEditors>& it) {
        it.Field("list", &OpenEditors::list);
        it.Field("unreached", &OpenEditors::unreached);
    }

    // ---- Set by the template
    /// Of "Room row"s.
    Ref<List> list;
    /// Says why there is no list.
    Ref<LocalizationUIText> unreached;

private:
    void OnEnabled() override { nextLook = 0; }
    void OnFrame() override;

    double nextLook = 0;
};
