#pragma once

#include <optional>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"
#include "game/editor/pages/Catalogue.h"

class EditorActor;
class List;
class Selector;
class Text;

/// The page from which players put things into the land: the cards of one theme, and below them some rocks
/// and plants of the land, which are always at hand. A press adds one; the mouse can also pull a card to
/// where its thing shall stand.
class InventoryEditorUI : public Component {
public:
    static void Describe(ClassOf<InventoryEditorUI>& it);

    // ---- Set by the template

    Ref<List> things, atHand;
    /// Goes from theme to theme; its word opens all of them as pictures.
    Ref<Selector> themeSelector;
    Ref<List> themes;
    /// What is seen of the two lists: only one at a time.
    Ref<SceneObject> thingsPanel, themesPanel;
    /// Name and triangles of what the pointer is at.
    Ref<Text> about;

    void ChangeItemsTheme(int number);
    void ShowAllThemes();

private:
    using Entries = std::vector<const Catalogue::Entry*>;

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    void ShowThemes();
    void ShowAllItems();
    void Show(List& list, const Entries& entries) const;
    /// How to go on, while no pointer is at a card.
    void ShowHint();
    void Explain(const Catalogue::Entry& entry);
    Ref<EditorActor> SpawnItem(const Catalogue::Entry& entry);
    void FollowPull();
    const Catalogue::Entry* CardUnderMouse() const;

    std::vector<Catalogue::Theme> offered;
    Entries shown, shownAtHand;
    /// In real time.
    double nextRefresh = 0, nextSpawn = 0;
    /// Of the `MapDraft`.
    int changesShown = 0;

    /// The player has read so, while nothing else stands there.
    std::optional<bool> canPull;
    /// On which the mouse went down, until it has left the page.
    const Catalogue::Entry* pulled = nullptr;
    Vector2 pulledFrom;
    /// What comes of that button is no press.
    bool hasPulled = false;
};
