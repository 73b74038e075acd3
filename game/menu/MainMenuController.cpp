/*
 * Keeps one section of the menu open and decides which one greets the player. OnFirstFrame hooks
 * up the name, asks FirstSection for a page and shows a message left by the scene loader; after
 * that, page changes go through OpenSection. What has to outlast a change of scene, such as the
 * last section in the hangar and the last tab of each section, lives in the per-game statics.
 */
#include "game/menu/MainMenuController.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Typing.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/OwnName.h"
#include "game/foundation/user/ShortName.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/menu/MenuPage.h"
#include "game/menu/NameField.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/progression/ResearchTree.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"

void MainMenuController::Describe(ClassOf<MainMenuController>& it) {
    it.Field("currentSection", &MainMenuController::currentSection);
    it.Field("genericPanel", &MainMenuController::genericPanel);
    it.Field("exitPanel", &MainMenuController::exitPanel);
    it.Field("playerName", &MainMenuController::playerName);
    it.Field("places", &MainMenuController::places);
    it.Event("SectionOpened", &MainMenuController::SectionOpened);
    it.Method("OpenSection", &MainMenuController::OpenSection);
    it.Method("SetCampaign", &MainMenuController::SetCampaign);
    it.Method("Visit", &MainMenuController::Visit);
    it.Method("ExitGame", &MainMenuController::ExitGame);
    it.Method("Quit", &MainMenuController::Quit);
}

bool MainMenuController::IsInLobby() {
    return Game::Current()->scenes.Active().Name() == LobbyLevel;
}

void MainMenuController::OnCreated() {
    instance = *this;
    height = transform.LocalPosition().y;
}

void MainMenuController::OnFirstFrame() {
    SetCompletedAndUnlockedLevels();
    CoreUser::instance->userNameChangedEvent.Add(*this, &MainMenuController::RefreshUserName);
    network->PropertiesChanged.Add(*this, &MainMenuController::RefreshUserName);
    LocalizationManager::OnLanguageChanged->Add(*this, &MainMenuController::RefreshUserName);
    // The events report later changes, so the name is filled in once by hand.
    RefreshUserName();
    if (!IsInLobby()) {
        ResearchTree::CheckPossibleResearchUpdates();
        // Who comes back from a battle with a headset may have turned right around.
        if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance)
            RigTravel::StandFacing(*rig, rig->transform.Position(), rig->transform.Rotation());
    }
    // The first page shows guests what the host has chosen.
    if (IsInLobby() && !network->Room().IsMaster())
        (*lastTabs)[currentSection].clear();
    // Comes after the tab has been cleared, as OpenSection reads lastTabs to choose the page.
    OpenSection(FirstSection());

    // The message is emptied as it is taken, so the next menu doesn't repeat it.
    if (const std::string message = std::exchange(*CoreSceneLoader::MenuMessage, ""); !message.empty())
        ShowMessage(LocalizationManager::GetText("ERROR"), LocalizationManager::GetText(message));
}

MainMenuController::Section MainMenuController::FirstSection() const {
    // The checks go by precedence: the lobby keeps the scene's section, then come a first start,
    // the victory and the page of the last match.
    if (IsInLobby())
        return currentSection;
    if (DefaultSettingsPanel::IsNeeded())
        return Section::FirstStart;
    // The flag is touched only once the campaign is won. The first menu after that returns Home,
    // later ones fall through.
    if (HasWonCampaign() && !std::exchange(*knowsOfVictory, true))
        return Section::Home;
    // Who left from Campaign finds Campaign again; who left from Weapons gets the section set by
    // the scene.
    const bool startsMatches = *lastInHangar == Section::Campaign || *lastInHangar == Section::CreateCustom;
    return startsMatches ? *lastInHangar : currentSection;
}

void MainMenuController::OnFrame() {
    const bool isWorn = input->headset.isShowing;
    // Remembers the change from worn to not worn until the headset is put on again. Worn, off, on
    // opens Home in the third step, while the very first putting on does nothing, as wasWorn was
    // false before it.
    wasTakenOff |= std::exchange(wasWorn, isWorn) && !isWorn;
    // It may be on another head now.
    if (isWorn && std::exchange(wasTakenOff, false) && !IsInLobby() && currentSection != Section::FirstStart)
        OpenSection(Section::Home);
}

void MainMenuController::OpenSection(Section section) {
    currentSection = section;
    // Home is spared because AskForName goes there with needsName set. Going anywhere else gives
    // up the way back.
    if (section != Section::Home)
        needsName.reset();
    if (!IsInLobby())
        *lastInHangar = section;
    places->SetActive(section != Section::FirstStart);
    const std::vector<Ref<MenuPage>> pages = PagesOf(section);
    // A section without a remembered tab yields an empty one here. If no page has that tab, the
    // first page opens, and a section without pages hides them all.
    const auto last = std::ranges::find(pages, (*lastTabs)[section], &MenuPage::tab);
    const Ref<MenuPage> open = last != pages.end() ? *last : pages.empty() ? nullptr : pages.front();
    for (const Ref<MenuPage>& page : FindAll<MenuPage>(Inactive::Include))
        page->object.SetActive(page == open);
    // Comes last, so that listeners find the new page already switched on.
    SectionOpened.Raise();
}

void MainMenuController::OpenTab(Section section, const std::string& tab) {
    // Must come first, since OpenSection picks the page by the remembered tab.
    PrepareTab(section, tab);
    OpenSection(section);
}

void MainMenuController::AskForName() {
    // Has to be noted before OpenSection overwrites currentSection with Home.
    needsName = currentSection;
    OpenSection(Section::Home);
    if (const Ref<NameField> field = FindFirst<NameField>())
        Typing::Current().Edit(field->userName);
}

void MainMenuController::CallPlayer() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Taking the height off leads from the panels' middle down to the floor: a middle 1.4 above it
    // puts the player 1.4 lower, at the menu's own spot and facing its way.
    RigTravel::StandFacing(rig, transform.Position() - Vector3::Up * height, transform.Rotation());
    if (const Ref<FPSController> flat = *FPSController::active)
        flat->LookAhead();
}

void MainMenuController::NoteNewName() {
    RefreshUserName();
    // The section is passed by value, so it survives OpenSection clearing needsName.
    if (needsName)
        OpenSection(*needsName);
}

std::vector<Ref<MenuPage>> MainMenuController::PagesOf(Section section) {
    std::vector<Ref<MenuPage>> pages = FindAll<MenuPage>(Inactive::Include);
    std::erase_if(pages, [&](const Ref<MenuPage>& page) { return page->section != section; });
    return pages;
}

void MainMenuController::ShowMessage(const std::string& title, const std::string& description) {
    genericPanel->SetTitle(title);
    genericPanel->SetText(description);
    genericPanel->Open();
}

void MainMenuController::RefreshUserName() {
    constexpr int LongestInTitle = 10;
    constexpr float SmallestText = 60;

    const std::string shown = ShownName(OwnName());
    playerName->SetPlainText(shown);
    // ShortName serves as a test of length here; the name itself is shown whole. One that it would
    // cut at 10 gets size 60, others get 0.
    playerName->SetSize(ShortName(shown, LongestInTitle) != shown ? SmallestText : 0);
}

void MainMenuController::SetCampaign() {
    // The first call uses up the chance even if another page is open then, as the flag is
    // exchanged before the section is compared.
    if (!std::exchange(hasLedToCampaign, true) && currentSection == Section::Home)
        OpenSection(Section::Campaign);
}

void MainMenuController::Visit(const std::string& sceneName) {
    AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::SinglePlayer;
    // A room that is already offline is kept. Being online, or in no room at all, leads to a new
    // offline one before the scene is loaded.
    if (network->Client().IsOnline() || !network->Client().IsInRoom())
        network->PlayOffline();
    CoreSceneLoader::instance->LoadSceneLoader(sceneName);
}

void MainMenuController::Quit() {
    CoreUtils::Quit();
}
