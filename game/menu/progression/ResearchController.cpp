/*
 * Draws the research page and begins research from it, while the rules and the saved state are in
 * `ResearchTree`. A press on a button of the tree or a change of tab sets `currentButton`, from
 * which `Show` redraws the page. `Research` passes the chosen technology to `ResearchTree::Begin`,
 * and each frame then moves the progress on and redraws when a run has begun or ended. A short
 * research is unlocked as soon as it begins: `shortResearch` only plays out its time here, and
 * `Running` reports it like a long one.
 */
#include "game/menu/progression/ResearchController.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/text/TimeSpan.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/menu/AlertManager.h"
#include "game/menu/progression/TechUpgrade.h"
#include "game/online/opponents/SalesController.h"
#include "game/player/Controls.h"

namespace {

// 3725 seconds give 1, 2 and 5. Hours are not cut at 24.
std::string HoursMinutesSeconds(int seconds) {
    return ClockText({seconds / 3600, seconds / 60 % 60, seconds % 60});
}

/// What the research is good for. Some need to be told the control that they take.
std::string About(const ResearchTree::Tech& tech) {
    const std::string& key = tech.description;
    const Controls::Control control = Controls::For(Controls::Deed::Fly);
    const std::string side = control.hand == Side::Left ? "Left" : "Right";
    const std::string name = (control.icon.empty() ? "" : "<icon=" + control.icon + ">") +
                             (control.isPaired ? LocalizationManager::GetText(side) + " " : "") +
                             control.name;
    using Part = Controls::Control::Part;
    // Only the jump thrusters have a second text, for a stick or a pad. Any other technology or
    // control keeps the text of its own key.
    const bool isFlick =
        key == "JumpThrustersDescription" && (control.part == Part::Stick || control.part == Part::Pad);
    return Filled(isFlick ? "JumpThrustersByStick" : key, name);
}

/// The first that can begin, or else the first for which only points or time are missing.
Ref<TechUpgrade> MostUseful(const std::vector<Ref<TechUpgrade>>& buttons) {
    // The first of equals wins, so scores of 0, 1, 2 and 2 give the third button. There must be at
    // least one button, as the result is dereferenced.
    return *std::ranges::max_element(buttons, {}, [](const Ref<TechUpgrade>& button) {
        const ResearchTree::Tech& tech = ResearchTree::WithId(button->upgradeId);
        return ResearchTree::IsWorthwhile(tech) ? 2 : ResearchTree::IsUseful(tech) ? 1 : 0;
    });
}

}  // namespace

void ResearchController::Describe(ClassOf<ResearchController>& it) {
    it.Field("tabs", &ResearchController::tabs);
    it.Field("currentButton", &ResearchController::currentButton);
    it.Field("sign", &ResearchController::sign);
    it.Field("titleTxt", &ResearchController::titleTxt);
    it.Field("infoTxt", &ResearchController::infoTxt);
    it.Field("costTxt", &ResearchController::costTxt);
    it.Field("timeTxt", &ResearchController::timeTxt);
    it.Field("totalResearchPoints", &ResearchController::totalResearchPoints);
    it.Field("missingTxt", &ResearchController::missingTxt);
    it.Field("statusTxt", &ResearchController::statusTxt);
    it.Field("researchButton", &ResearchController::researchButton);
    it.Field("timeCounter", &ResearchController::timeCounter);
    it.Field("remainingTimeTxt", &ResearchController::remainingTimeTxt);
    it.Field("progress", &ResearchController::progress);
    it.Event("Changed", &ResearchController::Changed);
}

void ResearchController::OnFirstFrame() {
    researchButton->Pressed.Add(*this, &ResearchController::Research);
    tabs->Changed.Add(*this, &ResearchController::ChooseOnOpenPage);
    const std::optional<ResearchTree::Running> running = Running();
    // Buttons on closed tabs are inactive, and without `Inactive::Include` they would get no
    // handler.
    const std::vector<Ref<TechUpgrade>> buttons = object.GetAllBelow<TechUpgrade>(Inactive::Include);
    for (const Ref<TechUpgrade>& button : buttons)
        button->object.Get<Button>()->Pressed.Add(*this, [this, button] { SetResearchInfo(button); });
    const auto run = std::ranges::find_if(buttons, [&](const Ref<TechUpgrade>& button) {
        return running && running->tech->id == button->upgradeId;
    });
    // What runs already goes before what could begin.
    const Ref<TechUpgrade> first = run == buttons.end() ? MostUseful(buttons) : *run;
    // The page is opened before the choice is made, so the choice has the last word over one that
    // `ChooseOnOpenPage` makes when the tab changes.
    tabs->OpenPageWith(first->object);
    SetResearchInfo(first);
}

void ResearchController::ChooseOnOpenPage() {
    if (currentButton->object.IsActive())
        return;
    // Inactive buttons are left out here, which limits the choice to the open page.
    SetResearchInfo(MostUseful(object.GetAllBelow<TechUpgrade>()));
}

void ResearchController::OnFrame() {
    // A long research gets its elapsed time from the saved date. The short one has only this
    // clock, so it is brought up to date before `Running` is read.
    if (shortResearch)
        shortResearch->elapsed = Game::Current()->clock.RealNow() - shortSince;
    // Comes before `Running`, so that a long research that ends in this frame is gone already and
    // the page is redrawn at once.
    ResearchTree::CheckPossibleResearchUpdates();

    const std::optional<ResearchTree::Running> running = Running();
    // `Show` sets `wasRunning`, so this holds once for each start or end and not in every frame.
    if (running.has_value() != wasRunning)
        Show();
    if (!running)
        return;
    progress->SetValue(static_cast<float>(running->elapsed / running->duration));
    // The elapsed time can pass the duration before a short research is ended, hence the clamp.
    // Rounding up shows 1 while 0.2 seconds are left, and 0 only at the end.
    const double left = std::clamp(running->duration - running->elapsed, 0.0, running->duration);
    remainingTimeTxt->SetText(HoursMinutesSeconds(static_cast<int>(std::ceil(left))));
}

void ResearchController::SetResearchInfo(const Ref<TechUpgrade>& thisButton) {
    currentButton = thisButton;
    Show();
}

void ResearchController::Research() {
    const ResearchTree::Tech& tech = ResearchTree::WithId(currentButton->upgradeId);
    // `ResearchTree` knows nothing of a short research that is still playing: it is unlocked and
    // `InProgress` is empty, so `Begin` would accept another one. That is why it is tested here.
    if (shortResearch || !ResearchTree::Begin(tech))
        return SoundManager::instance->PlayError();
    if (tech.time <= ResearchTree::LongestShortResearch) {
        shortResearch = {&tech, 0, static_cast<double>(tech.time)};
        shortSince = Game::Current()->clock.RealNow();
        // Also while the player is on another page.
        Delay(float(tech.time), &ResearchController::EndShortResearch);
    }
    Show();
    Changed.Raise();
    // The badge for research counts what can begin now, which the payment and the new run have
    // just changed.
    AlertManager::instance->AlertsUpdated.Raise();
}

void ResearchController::EndShortResearch() {
    // `shortResearch` is emptied before the notice goes out, so whoever asks `Running` because of
    // it finds this one finished.
    AlertManager::instance->NewResearchUnlocked(std::exchange(shortResearch, {})->tech->id);
}

std::optional<ResearchTree::Running> ResearchController::Running() const {
    // Through this page at most one of the two exists: `Research` refuses while a short one plays,
    // and `Begin` while a long one runs.
    return shortResearch ? shortResearch : ResearchTree::InProgress();
}

// The first reason that applies is the one told. An empty text is what lets `Show` offer the
// button.
std::string ResearchController::Status() const {
    using namespace ResearchTree;
    const auto words = &LocalizationManager::GetText;
    const Tech& tech = WithId(currentButton->upgradeId);
    const auto running = this->Running();
    // A short research counts as researched from its start. While it plays it must pass this by,
    // to reach the text for a running one below.
    if (IsResearched(tech) && !(running && running->tech == &tech))
        return "<icon=check>" + words("Researched");
    // The running one is passed along so that what builds on a short research stays locked until
    // its time has played out.
    if (const Tech* before = MissingBefore(tech, running ? running->tech : nullptr))
        return "<icon=lock>" + words("Research first:") + " " + words(before->name);
    if (LacksAchievement(tech)) {
        const auto* achievement = AppSettings::instance->achievementsConfig.FindById(tech.reqAchievement);
        return "<icon=lock>" + (achievement ? words(achievement->description) : "");
    }
    if (running) {
        const bool isLong = running->tech->time > LongestShortResearch;
        return words("RESEARCHING:") + " " + words(running->tech->name) +
               (isLong ? "<br>" + words("ResearchGoesOn") : "");
    }
    if (const int missing = PointsMissing(tech))
        return "<color=#FFCF40>" + words("Points missing:") + " " + std::to_string(missing) + "</color>";
    return "";
}

void ResearchController::Show() {
    const std::optional<ResearchTree::Running> running = Running();
    wasRunning = running.has_value();
    timeCounter->SetActive(wasRunning);
    for (const Ref<TechUpgrade>& button : object.GetAllBelow<TechUpgrade>(Inactive::Include))
        button->Show(button == currentButton, running ? running->tech : nullptr);
    totalResearchPoints->SetText(LocalizationManager::GetNumber(AppSettings::instance->totalResearchPoints));

    const ResearchTree::Tech& tech = ResearchTree::WithId(currentButton->upgradeId);
    sign->SetIcon(currentButton->upgradeImage.name);
    titleTxt->SetText(LocalizationManager::GetText(tech.name));
    infoTxt->SetText(About(tech));
    const std::string missing = ResearchTree::MissingForUse(tech);
    // While another runs, what that is takes its place: nothing can be begun then.
    missingTxt->object.SetActive(!missing.empty() && ResearchTree::IsOpen(tech) && !running);
    missingTxt->SetText(Filled("NoUseWithout", missing));
    // Without what it needs, the technology can still be researched, so the button stays and only
    // loses its emphasis.
    researchButton->SetMain(missing.empty());
    costTxt->SetText(SalesController::SignOf("Tech", std::to_string(tech.id)) + std::to_string(tech.cost));
    // 60 is still told in seconds, while 61 becomes 0, 1 and 1 on the clock.
    timeTxt->SetText(tech.time > 60 ? HoursMinutesSeconds(tech.time)
                                    : Filled("SecondsOfResearch", std::to_string(tech.time)));
    statusTxt->SetText(Status());
    statusTxt->object.SetActive(!statusTxt->Get().empty());
    // The opposite of the line before: either the status or the button is in view.
    researchButton->object.SetActive(statusTxt->Get().empty());
}
