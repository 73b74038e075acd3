#include "game/editor/pages/EditorMenu.h"

#include "engine/objects/Create.h"
#include "engine/panels/Button.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/pages/EditorMenuPage.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

void EditorMenu::Describe(ClassOf<EditorMenu>& it) {
    it.Field("pages", &EditorMenu::pages);
    it.Field("tabs", &EditorMenu::tabs);
    it.Field("tab", &EditorMenu::tab);
    it.Field("thingPage", &EditorMenu::thingPage);
}

void EditorMenu::OnCreated() {
    instance = *this;
    frame = object.Get<ContextualUIController>();
    for (const Ref<SceneObject>& page : pages->Children()) {
        const Ref<EditorMenuPage> described = page->Get<EditorMenuPage>();
        if (!described || described->sign.name.empty())
            continue;
        const Ref<SceneObject> button = Create(*tab, {.parent = tabs});
        button->SetName(described->title);
        button->Get<Text>()->SetIcon(described->sign.name);
        frame->AddTab({.button = button->Get<Button>(), .page = page, .title = ""});
        if (!frame->inventoryPanel || page->Name() == editorMemory->page)
            frame->inventoryPanel = page;
    }
}

void EditorMenu::OnFrame() {
    // At a screen the small panel beside the thing has the same.
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    const bool isHeld = thing && thing->IsCarried() && !AppSettings::instance->FPSMode;
    if (frame->IsShown() && isHeld != thingPage->IsActive())
        isHeld ? Open(thingPage) : Back();
}

void EditorMenu::Show(const std::string& page) {
    const Ref<SceneObject> whole = pages->FindChild(page.substr(0, page.find('/')));
    Open(whole);
    if (const Ref<SceneObject> part = pages->FindChild(page); part && part != whole)
        whole->Get<Tabs>()->OpenPageWith(part);
}

void EditorMenu::Back() {
    Open(previous);
}

void EditorMenu::Open(Ref<SceneObject> page) {
    if (!page)
        return;
    if (!frame->IsShown())
        ZelvorPlayerController::instance->OpenContextualUI(false, true);
    frame->ShowPanel(page);
}

bool EditorMenu::Shows(const std::string& page) const {
    const Ref<SceneObject> wanted = pages->FindChild(page);
    return wanted && wanted->IsActive();
}

std::string EditorMenu::TitleOfNext() const {
    return frame->inventoryPanel->Get<EditorMenuPage>()->title;
}

void EditorMenu::NoteOpened(Ref<SceneObject> page) {
    if (page == current)
        return;
    previous = current;
    current = page;
    // The other pages have nothing to do with what was chosen there.
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    if (thing && !thing->IsCarried() && previous && previous->Name() == "Things")
        EditorSelection::instance->Clear();
    // Who comes from the ground and clicks or drags a thing must not dig. That one's page goes by itself.
    if (previous && page->Name() != "Ground" && page != thingPage)
        GroundTool::instance->Rest();
    // After the game's own pages, the menu opens with this one again. The page of the map has a key of its
    // own.
    if (page != frame->gamePanel)
        frame->inventoryPanel = page;
    editorMemory->page = frame->inventoryPanel->Name();
}
