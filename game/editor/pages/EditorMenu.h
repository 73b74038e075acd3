#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class ContextualUIController;

/// What the hand menu is in the editor. It opens and closes like that of a match, and is docked beside the
/// view from above.
///
/// To add a page, write a template that begins with `"template": "Editor menu page"`, and name it below
/// "Pages" in the template "Editor menu". It says how it is called; its content goes into "Body", and
/// "Head/Tools" has room for some buttons beside its title, to the left of those that have one place on all
/// pages:
///
///     "components": { "EditorMenuPage": { "sign": "ground", "title": "Ground" } },
///     "change": { "Body": { "children": [...] } }
class EditorMenu : public Component {
public:
    static void Describe(ClassOf<EditorMenu>& it);

    /// None outside of the editor.
    static inline Instance<EditorMenu> instance;

    // ---- Set by the template
    /// What holds the pages and the tabs.
    Ref<SceneObject> pages, tabs;
    /// A template.
    Ref<SceneObject> tab;
    /// Open while a hand holds a thing of the map.
    Ref<SceneObject> thingPage;

    /// By the name of its object, or a path on to one of its own pages. The menu opens if need be.
    void Show(const std::string& page);
    /// To the page that was open before this one.
    void Back();
    /// Whether the player sees that page.
    bool Shows(const std::string& page) const;

    /// The key of what the menu opens with.
    std::string TitleOfNext() const;

    // ---- For pages
    void NoteOpened(Ref<SceneObject> page);

private:
    void OnCreated() override;
    void OnFrame() override;

    void Open(Ref<SceneObject> page);

    Ref<ContextualUIController> frame;
    Ref<SceneObject> current, previous;
};
