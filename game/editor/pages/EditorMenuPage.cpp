/*
 * Gives a page of the editor's menu its heading, tells the menu when the page opens, and passes on
 * the wish to play.
 */
#include "game/editor/pages/EditorMenuPage.h"

#include "engine/network/Network.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/foundation/language/LocalizationUIText.h"

void EditorMenuPage::Describe(ClassOf<EditorMenuPage>& it) {
    it.Field("sign", &EditorMenuPage::sign);
    it.Field("title", &EditorMenuPage::title);
    it.Field("heading", &EditorMenuPage::heading);
    it.Field("playButton", &EditorMenuPage::playButton);
    it.Method("Play", &EditorMenuPage::Play);
}

void EditorMenuPage::OnCreated() {
    heading->autoRecoverKey = false;
    heading->key = title;
    heading->TranslateText();
}

void EditorMenuPage::OnEnabled() {
    // The menu learns from this which page is current, whichever way it was opened.
    EditorMenu::instance->NoteOpened(object);
    // Asked at each opening, so a new master sees the button when a page is next enabled.
    playButton->SetActive(network->Room().IsMaster());
}

void EditorMenuPage::Play() {
    WorldEditor::instance->Play();
}
