/*
 * Keeps a panel of the training hall in step with the hall's lessons, and passes presses of its
 * buttons on to the hall or the scene loader. The state is read afresh every frame, so nothing has
 * to tell the panel of a change. It remembers just the section it last showed, and uses that to
 * notice when the player has moved on. Turning to the clips picks one for the player, while
 * turning back stops the video. The panel also turns or hides itself according to where the
 * player's eyes are.
 */
#include "game/tutorials/hall/TutorialIndexController.h"

#include <algorithm>
#include <utility>

#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "engine/panels/Tooltip.h"
#include "game/effects/screens/AddressablesVideoLoader.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/player/ControlSign.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/tutorials/hall/TutorialTipButton.h"

namespace {

// ShowPage takes every other number as the page of clips.
constexpr int SectionsPage = 0;

}  // namespace

void TutorialIndexController::Describe(ClassOf<TutorialIndexController>& it) {
    it.Field("basicPanel", &TutorialIndexController::basicPanel);
    it.Field("basicPanelText", &TutorialIndexController::basicPanelText);
    it.Field("lentGuns", &TutorialIndexController::lentGuns);
    it.Field("progressBar", &TutorialIndexController::progressBar);
    it.Field("advancedPanel", &TutorialIndexController::advancedPanel);
    it.Field("pages", &TutorialIndexController::pages);
    it.Field("videoLoader", &TutorialIndexController::videoLoader);
    it.Field("clipControl", &TutorialIndexController::clipControl);
    it.Field("foot", &TutorialIndexController::foot);
    it.Field("startButton", &TutorialIndexController::startButton);
    it.Field("rangeButton", &TutorialIndexController::rangeButton);
    it.Field("leaveButton", &TutorialIndexController::leaveButton);
    it.Method("OpenSection", &TutorialIndexController::OpenSection);
    it.Method("Begin", &TutorialIndexController::Begin);
    it.Method("OpenRange", &TutorialIndexController::OpenRange);
    it.Method("Leave", &TutorialIndexController::Leave);
    it.Method("LoadTip", &TutorialIndexController::LoadTip);
    it.Method("ShowPage", &TutorialIndexController::ShowPage);
}

void TutorialIndexController::OpenSection(const std::string& section) {
    // Who is placing a building has only missed the ground.
    if (!ZelvorPlayerController::instance->IsPlacing())
        GameControllerTutorial::instance->OpenSection(section);
}

void TutorialIndexController::Begin() {
    GameControllerTutorial::instance->Begin();
}

// Either the button or the lid is active, not both. Both must be children of the object found as
// "Index", which is looked up afresh at each call.
void TutorialIndexController::OfferButton(bool offers) {
    const Ref<SceneObject> post = FindByName("Index");
    post->FindChild("Button")->SetActive(offers);
    post->FindChild("Lid")->SetActive(!offers);
}

void TutorialIndexController::OpenRange() {
    GameControllerTutorial::instance->SetPracticeRangeMode();
}

void TutorialIndexController::Leave() {
    CoreSceneLoader::instance->LoadMainMenu();
}

// ---- The clips

void TutorialIndexController::LoadTip(const std::string& name) {
    // Goes on past the chosen button, because the others have to lose their selection too.
    for (const Ref<TutorialTipButton>& tip : advancedPanel->GetAllBelow<TutorialTipButton>()) {
        const bool isChosen = tip->object.Name() == name;
        tip->object.Get<Button>()->SetSelected(isChosen);
        if (!isChosen)
            continue;
        videoLoader->ChangeVideo(tip->subtittlesText, tip->videoClipRef);
        clipControl->deed = tip->deed;
        // A tip without a deed has nothing to press, so its sign is hidden rather than left
        // showing the deed of the clip before.
        clipControl->object.SetActive(tip->deed != Controls::Deed::None);
    }
}

void TutorialIndexController::ShowPage(int page) {
    // Leaving the clips must stop the video, as nothing else here does.
    if (page == SectionsPage)
        return videoLoader->StopVideo();
    // Who has come here knows how to press.
    if (GameControllerTutorial::instance->IsWelcoming())
        ControlHint::Hide();
    // What the player hasn't done yet says most.
    const std::vector<Ref<TutorialTipButton>> tips = advancedPanel->GetAllBelow<TutorialTipButton>();
    // Takes the first tip not yet done in the order the panel holds them. With three tips of which
    // the first is done, the second plays; when all are done, it is the first again. The panel
    // must hold at least one tip.
    const auto next =
        std::ranges::find_if(tips, [](const Ref<TutorialTipButton>& tip) { return !tip->IsDone(); });
    // Goes by name through LoadTip, so that the selection, the clip and the sign change together
    // as they do for a press.
    LoadTip((next == tips.end() ? tips.front() : *next)->object.Name());
}

// ---- The sections

bool TutorialIndexController::IsInView() const {
    // Both limits are exclusive: at a distance of exactly 5 the panel no longer counts as in view,
    // however straight the player looks at it.
    constexpr float Readable = 5, Aside = 24;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const Vector3 way = transform.Position() - eyes.Position();
    return pages->object.IsActive() && way.Length() < Readable && Angle(eyes.Forward(), way) < Aside;
}

// The panel's forward points away from its reader, so a positive dot product means that the eyes
// are on the readable side. The component's own transform is turned, but it is the parent of the
// pages that is hidden.
void TutorialIndexController::GiveWay() const {
    constexpr float Near = 1.1f, Margin = 0.3f;
    const Ref<SceneObject> panel = pages->object.Parent();
    const Vector3 way =
        transform.Position() - ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    // Whoever has walked past it hasn't chosen yet.
    const GameControllerTutorial& hall = *GameControllerTutorial::instance;
    // During a lesson the panel keeps its direction, and someone behind it sees nothing. Before
    // and after the lessons it turns round to face them. This has to come before the visibility
    // check below, which uses the new forward.
    if ((hall.IsWelcoming() || hall.IsThrough()) && Dot(transform.Forward(), way) < 0)
        transform.TurnInWorld(180, Vector3::Up);
    // Two limits keep it from flickering at the edge. A visible panel goes at 1.1, and a hidden
    // one comes back beyond 1.4, so at 1.2 it stays as it was.
    const float enough = panel->IsActiveSelf() ? Near : Near + Margin;
    panel->SetActive(way.Length() > enough && Dot(transform.Forward(), way) > 0);
}

void TutorialIndexController::OnFrame() {
    // Does nothing until both the hall and the player exist, since everything below, GiveWay
    // included, reads them unchecked.
    const Ref<GameControllerTutorial> hall = GameControllerTutorial::instance;
    if (!hall || !ZelvorPlayerController::instance)
        return;
    // Who goes on needs the words of the next lesson.
    if (std::exchange(section, hall->Section()) != hall->Section()) {
        // Runs only in the frame in which the section changes, as the exchange has already stored
        // the new one. Opening the page every frame would throw the player out of the clips. The
        // post offers its button when no section is running.
        pages->Open(SectionsPage);
        OfferButton(section.empty());
    }
    const std::string words = hall->Words();
    // Between lessons the hall may have no words of its own, and then a general text stands in.
    basicPanelText->SetText(words.empty() ? LocalizationManager::GetText("HallFree") : words);
    lentGuns->object.SetActive(!PersonalInventoryController::lentLoadout->empty());
    foot->SetActive(hall->Section().empty());
    progressBar->object.SetActive(!hall->Section().empty());
    // Divides by the last index, so that the last step gives a full 1: with 5 steps, step 2 gives
    // 2 / 4 = 0.5.
    progressBar->SetValue(float(hall->currentStep) / float(hall->steps.size() - 1));
    // Below a clip it would seem to begin a lesson on that.
    startButton->object.SetActive(pages->Index() == SectionsPage);
    startButton->SetText(LocalizationManager::GetText(hall->IsWelcoming() ? "Start" : "Restart Tutorial"));
    // Who has learned all goes on from here.
    startButton->object.Get<Button>()->SetMain(!hall->IsThrough());
    // Takes over as main button in the frame the start button gives it up, so exactly one of the
    // two is main.
    leaveButton->SetMain(hall->IsThrough());
    rangeButton->SetActive(GameControllerTutorial::IsRangeOpen());
    ShowSections();
    GiveWay();
}

// A section's name is also the name of its button below the panel, and a section without such a
// button is skipped. An untaught section is hidden, while one that is taught but not yet open
// stays visible, locked and with the reason in its tooltip.
void TutorialIndexController::ShowSections() const {
    const GameControllerTutorial& hall = *GameControllerTutorial::instance;
    for (const std::string& section : hall.Sections())
        if (const Ref<SceneObject> entry = basicPanel->FindChild(section)) {
            entry->SetActive(hall.IsTaught(section));
            Button& button = *entry->Get<Button>();
            const bool isOpen = hall.IsOpen(section);
            button.SetLocked(!isOpen);
            entry->Get<Tooltip>()->SetText(isOpen ? "" : LocalizationManager::GetText("HallLocked"));
            button.SetSelected(section == hall.Section());
        }
}
