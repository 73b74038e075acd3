/*
 * Runs the map of the galaxy in the menu: the board, the dashboard beside it, the next goal and
 * the page of a chosen planet. Each time it is enabled, `Follow` sets everything up, then updates
 * goal and online games every second and asks the service at intervals. An answer comes back
 * through `Asked` to `SetupGalaxy`, which shows the whole state anew. `changes` is given the
 * campaign as the player last saw it, and the dashboard takes its numbers through it. Dashboard
 * and planet page take turns: `SelectPlanet` opens the page, `BackToGalaxy` closes it.
 */
#include "game/galaxy/GalaxyMapBrowserController.h"

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Dialog.h"
#include "engine/text/Strings.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/CreateCoopGalaxyConquest.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyBoard.h"
#include "game/galaxy/GalaxyEndedPanel.h"
#include "game/galaxy/GalaxyRewardsUIController.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/campaign/AssistantController.h"
#include "game/menu/campaign/LevelProgress.h"

namespace {

constexpr int SecondsBetweenReplies = 10;
// Saved once the greeting has been given, so that it isn't repeated in later sessions.
constexpr const char* SwarmIsBackKey = "SwarmIsBack";

}  // namespace

void GalaxyMapBrowserController::RewardImage::Describe(ClassOf<RewardImage>& it) {
    it.Field("achievementId", &RewardImage::achievementId);
    it.Field("picture", &RewardImage::picture);
}

void GalaxyMapBrowserController::Describe(ClassOf<GalaxyMapBrowserController>& it) {
    it.Field("board", &GalaxyMapBrowserController::board);
    it.Field("planetPage", &GalaxyMapBrowserController::planetPage);
    it.Field("galaxyDashboard", &GalaxyMapBrowserController::galaxyDashboard);
    it.Field("progress", &GalaxyMapBrowserController::progress);
    it.Field("day", &GalaxyMapBrowserController::day);
    it.Field("keltarPlanets", &GalaxyMapBrowserController::keltarPlanets);
    it.Field("contestedPlanets", &GalaxyMapBrowserController::contestedPlanets);
    it.Field("bugPlanets", &GalaxyMapBrowserController::bugPlanets);
    it.Field("bugsKilled", &GalaxyMapBrowserController::bugsKilled);
    it.Field("keltarsLost", &GalaxyMapBrowserController::keltarsLost);
    it.Field("contributionTotal", &GalaxyMapBrowserController::contributionTotal);
    it.Field("contribution", &GalaxyMapBrowserController::contribution);
    it.Field("contestedPanelList", &GalaxyMapBrowserController::contestedPanelList);
    it.Field("limitContestPlanets", &GalaxyMapBrowserController::limitContestPlanets);
    it.Field("nextGoal", &GalaxyMapBrowserController::nextGoal);
    it.Field("goalName", &GalaxyMapBrowserController::goalName);
    it.Field("attackCounter", &GalaxyMapBrowserController::attackCounter);
    it.Field("introduction", &GalaxyMapBrowserController::introduction);
    it.Field("losses", &GalaxyMapBrowserController::losses);
    it.Field("connectionErrorPanel", &GalaxyMapBrowserController::connectionErrorPanel);
    it.Field("galaxyEndedPanel", &GalaxyMapBrowserController::galaxyEndedPanel);
    it.Field("rewardImages", &GalaxyMapBrowserController::rewardImages);
    it.Field("reward", &GalaxyMapBrowserController::reward);
    it.Field("galaxyRewardCompleted", &GalaxyMapBrowserController::galaxyRewardCompleted);
    it.Field("welcome", &GalaxyMapBrowserController::welcome);
    it.Field("swarmIsBack", &GalaxyMapBrowserController::swarmIsBack);
    it.Field("assistant", &GalaxyMapBrowserController::assistant);
    it.Method("BackToGalaxy", &GalaxyMapBrowserController::BackToGalaxy);
}

void GalaxyMapBrowserController::OnFirstFrame() {
    board->PlanetClicked.Add(*this, &GalaxyMapBrowserController::SelectPlanet);
    // The row's number is a place in `contested`, so that list and the panel must be filled
    // together and in the same order, as `ShowContested` does.
    contestedPanelList->Pressed.Add(
        *this, [this](int row) { SelectPlanet(contested.at(static_cast<std::size_t>(row)).planetId); });
    // The goal is worked out anew when pressed, as it may have changed or gone since it was last
    // shown.
    nextGoal->Pressed.Add(*this, [this] {
        if (const GalaxyPlanet* planet = NextGoal())
            SelectPlanet(planet->planetId);
    });
    galaxyEndedPanel->Joined.Add(*this, &GalaxyMapBrowserController::SetupGalaxy);
    // Answers also come while the map is closed. They can be passed over then, because `Follow`
    // sets it up at the next opening.
    GalaxyGameController::instance->Asked.Add(*this, [this] {
        if (object.IsActive())
            SetupGalaxy();
    });
}

void GalaxyMapBrowserController::OnEnabled() {
    Start(Follow());
}

Routine GalaxyMapBrowserController::Follow() {
    co_await NextFrame();
    SetupGalaxy();
    // The count starts at 0, so opening the map asks at once, then after 10 and 20 seconds. If an
    // answer is still on its way at 10, the next chance is at 20.
    for (int second = 0;; ++second) {
        // A slow service would never get to answer.
        if (second % SecondsBetweenReplies == 0 && !GalaxyGameController::instance->IsAsking())
            GalaxyGameController::instance->Refresh();
        board->ShowOnlineGames();
        ShowNextGoal();
        if (planetPage->object.IsActive())
            planetPage->ShowOnlineGames();
        co_await Seconds(1);
    }
}

// ---- What is seen

void GalaxyMapBrowserController::SetupGalaxy() {
    GalaxyGameController& galaxy = *GalaxyGameController::instance;
    // A campaign is kept as the player's only if it is the joined one or the player has none yet.
    // Looking at another service's campaign must not overwrite what was joined.
    if (galaxy.IsLive() && (galaxy.HasJoined() || !galaxy.joined.Last())) {
        // Must come before the campaign is saved below, since after that there is a last one and
        // the player no longer counts as new.
        if (!galaxy.joined.Last() && !isGreeted)
            Greet("GalaxyIntroduction", welcome);
        // The state of the last visit is handed over before `SaveCurrentGalaxyProgress` replaces
        // it with the present one; the other way round, there would be no change to show.
        // `firstTime` is cleared even if there was no earlier campaign.
        if (std::exchange(firstTime, false) && galaxy.joined.Last())
            changes.BuildPreviousGalaxy(*galaxy.joined.Last());
        galaxy.SaveCurrentGalaxyProgress();
    }
    board->ShowCampaign();
    // Asked after the saving above, which may just have made this the player's campaign.
    const bool hasEnded = GalaxyEndedPanel::IsNeeded();
    if (!hasEnded && HasWonCampaign() && !Saved::Has(SwarmIsBackKey)) {
        Saved::Write(SwarmIsBackKey, true);
        Greet("GalaxySwarmIsBack", swarmIsBack);
    }
    // Has to be set before `ShowDashboard`, as the contested list hides while this panel is
    // active. Its `Show` may be called only when `IsNeeded` holds.
    galaxyEndedPanel->object.SetActive(hasEnded);
    if (hasEnded)
        galaxyEndedPanel->Show();
    ShowReward();
    galaxyRewardCompleted->SetRewardState();
    connectionErrorPanel->SetActive(galaxy.networkError);
    // New is who was greeted since this map was made or has no influence yet. The introduction
    // then stands where the losses would, and neither shows together with the other.
    const bool isNew = !hasEnded && (isGreeted || AppSettings::instance->totalInfluencePoints == 0);
    introduction->object.SetActive(isNew);
    losses->SetActive(!isNew);
    ShowDashboard();
    // An answer may have changed the campaign under an open page. If the page reports that it
    // can't show its planet, the view returns to the galaxy.
    if (planetPage->object.IsActive() && !planetPage->Show())
        BackToGalaxy();
}

// The text gets its key before it is translated, and the voice is left out where there is no
// assistant. `isGreeted` also keeps the introduction from being started again at the next answer.
void GalaxyMapBrowserController::Greet(const std::string& words, const Sound& voice) {
    isGreeted = true;
    introduction->key = words;
    introduction->TranslateText();
    if (assistant)
        assistant->Explain(voice);
}

// While the ended panel is needed, reward and losses belong to the joined campaign, not to the one
// now in `config`. `IsNeeded` implies that there is a last one, so it can be dereferenced.
const GalaxyConfiguration& GalaxyMapBrowserController::PlayersCampaign() {
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    return GalaxyEndedPanel::IsNeeded() ? *galaxy.joined.Last() : galaxy.config;
}

void GalaxyMapBrowserController::ShowReward() {
    const GalaxyConfiguration& campaign = PlayersCampaign();
    // Without a picture for this achievement, the one shown before stays.
    if (const RewardImage* image = FindIn(rewardImages, &RewardImage::achievementId, campaign.achievementId))
        reward->SetPicture(image->picture.name);
    // With a minimum of 100 and 50 points, the text is "50 / 101" and the bar is about half full.
    // The added 1 also keeps the division below from having a zero divisor.
    const int points = AppSettings::instance->totalInfluencePoints,
              // More than that is asked for, and this is the first number that is enough.
        wanted = std::max(0, campaign.minContribution) + 1;
    contributionTotal->SetText(std::to_string(points) + " / " + std::to_string(wanted));
    contribution->SetValue(static_cast<float>(points) / static_cast<float>(wanted));
    contribution->SetColour(points < wanted ? "own" : "rival");
}

void GalaxyMapBrowserController::ShowDashboard() {
    using Status = GalaxyGameController::GalaxyStatus;
    // `now` is how things stand; `shown` is what `changes` makes of it for display.
    const Status now = GalaxyGameController::instance->GetGalaxyStatus(), shown = changes.Status(now);
    day->SetText(LocalizationManager::GetText("Day") + " " + std::to_string(shown.DayNumber));
    // The percentage is cut off, not rounded: 2 of 3 missions show 66, and 100 appears only when
    // all are won.
    progress->SetText(
        Filled("Percent", std::to_string(static_cast<int>(GalaxyGameController::instance->progress * 100))));
    bool hasChanged = false;
    // Pointers to the members let one loop serve the three counts, for the number as well as for
    // its change.
    for (const auto& [text, count] : {std::pair(keltarPlanets, &Status::KeltarPlanets),
                                      std::pair(contestedPlanets, &Status::ContestedPlanets),
                                      std::pair(bugPlanets, &Status::BugPlanets)}) {
        const std::string change = changes.Change(count, now);
        text->SetText(std::to_string(shown.*count) + change);
        hasChanged |= !change.empty();
    }
    // The line has no room for all of it.
    progress->object.SetActive(!hasChanged);
    // These losses are those of the player's campaign, which after its end may be another than the
    // one whose planets are counted above.
    const Status fallen = changes.Status(GalaxyGameController::StatusOf(PlayersCampaign()));
    bugsKilled->SetText(LocalizationManager::GetNumber(fallen.KilledBugs));
    keltarsLost->SetText(LocalizationManager::GetNumber(fallen.KilledKeltars));
    ShowContested();
}

void GalaxyMapBrowserController::ShowContested() {
    // A copy, so that rows, presses and highlights still agree with each other after an answer has
    // replaced `config`.
    contested = GalaxyGameController::instance->config.planets;
    // Planets that were contested at the last visit stay in the list, so that the player sees how
    // the fight for them went.
    std::erase_if(contested, [&](const GalaxyPlanet& planet) {
        return planet.controlledBy != GalaxyPlanet::Contested && !changes.WasContested(planet.planetId);
    });
    // `std::min` keeps `resize` from adding empty planets when there are fewer than the limit.
    contested.resize(std::min(contested.size(), static_cast<std::size_t>(limitContestPlanets)));
    contestedPanelList->object.SetActive(!contested.empty() && !galaxyEndedPanel->object.IsActive());
    contestedPanelList->Fill(contested, [this](SceneObject& row, const GalaxyPlanet& planet) {
        row.SetName(planet.name);
        row.FindChild("Name")->Get<Text>()->SetText(WithoutTags(LocalizationManager::GetText(planet.name)));
        row.FindChild("Share")->Get<Bar>()->SetValue(changes.Share(planet));
    });
}

// A battle under way goes first, provided that its planet is in the campaign. Otherwise the best
// planet at the front is taken, or none. The pointer leads into the controller's `config`, so use
// it before the next answer.
const GalaxyPlanet* GalaxyMapBrowserController::NextGoal() {
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    if (const GalaxyBattle* battle = GalaxyBattlesController::instance->FirstToEnd())
        if (const GalaxyPlanet* planet = galaxy.GetPlanetNameById(battle->planetId))
            return planet;
    // Rather something new, and of that what is nearly ours.
    const auto worth = [&](const GalaxyPlanet& planet) {
        // Front planets with something left to win get 1 to 2, those already won 0 to 1, all
        // others -1. So an unfinished planet with a share of 0.1 has 1.1 and goes before a
        // finished one with 0.9.
        return !galaxy.config.IsAtFront(planet)     ? -1
               : planet.CheckAllMissionsCompleted() ? planet.Share()
                                                    : 1 + planet.Share();
    };
    const auto best = std::ranges::max_element(galaxy.config.planets, {}, worth);
    // The end is checked first, since an empty campaign has no planet to look at. A negative best
    // means that none is at the front.
    return best == galaxy.config.planets.end() || worth(*best) < 0 ? nullptr : &*best;
}

// `Follow` calls this every second, which keeps the time left in `attackCounter` running.
void GalaxyMapBrowserController::ShowNextGoal() {
    const GalaxyPlanet* planet = NextGoal();
    // One thing to press at a time.
    nextGoal->object.SetActive(planet && !galaxyEndedPanel->object.IsActive() &&
                               !galaxyRewardCompleted->object.IsActive());
    if (!planet)
        return;
    // The battle is looked up by planet, since `NextGoal` returns only that. Without one, the
    // words, the icon and the empty counter are those of an attack by the player.
    const GalaxyBattle* battle = GalaxyBattlesController::instance->AttackOn(planet->planetId);
    goalName->SetText(Replaced(LocalizationManager::GetText(battle ? "DefendPlanet" : "FightForPlanet"),
                               "{0}", WithoutTags(LocalizationManager::GetText(planet->name))));
    goalName->SetIcon(battle ? "assault" : "attack");
    attackCounter->SetText(battle ? battle->TimeLeft() : "");
}

// ---- Planets

int GalaxyMapBrowserController::PointedPlanet() const {
    // Rows correspond to `contested` by their place. The loop ends with the shorter of both, so a
    // surplus row is never looked up. The list goes before the goal, and the goal before the
    // board.
    const std::vector<Ref<SceneObject>> rows = contestedPanelList->object.Children();
    for (std::size_t row = 0; row < std::min(rows.size(), contested.size()); ++row)
        if (const Ref<Button> button = rows[row]->Get<Button>(); button && button->IsHovered())
            return contested[row].planetId;
    if (const GalaxyPlanet* goal = nextGoal->IsHovered() ? NextGoal() : nullptr)
        return goal->planetId;
    return board->PointedPlanet();
}

void GalaxyMapBrowserController::OnFrame() {
    // For makers, who don't want to win three missions first.
    if (AppSettings::instance->GodMode && input->Get(Key::U).wentDown)
        galaxyRewardCompleted->ObtainReward();
    // It hangs before them.
    board->object.SetActive(!FindFirst<Dialog>());
    // While `Pass` returns true, the numbers are written again with what `changes` now gives for
    // them.
    if (changes.Pass(FrameTime()))
        ShowDashboard();
    // A planet and its row light up together.
    if (const int pointed = PointedPlanet(); std::exchange(lit, pointed) != pointed) {
        // Reached only when the pointed planet differs from that of the last frame, as
        // `std::exchange` stores the new id and returns the old one.
        board->Highlight(pointed);
        // A planet on the board need not be in the list; -1 then stands for no row.
        const auto row = std::ranges::find(contested, pointed, &GalaxyPlanet::planetId);
        contestedPanelList->Choose(row == contested.end() ? -1 : static_cast<int>(row - contested.begin()));
    }
}

// Used by the board, the list and the goal alike. An id that the campaign doesn't have, perhaps
// from before an answer, does nothing. A planet without missions gets a message, and the view
// stays as it is.
void GalaxyMapBrowserController::SelectPlanet(int planetId) {
    const GalaxyPlanet* planet = GalaxyGameController::instance->GetPlanetNameById(planetId);
    if (!planet)
        return;
    if (planet->missions.empty())
        return MainMenuController::instance->ShowMessage(
            WithoutTags(LocalizationManager::GetText(planet->name)),
            LocalizationManager::GetText("GalaxyNoMissions"));
    board->SelectPlanet(planetId);
    galaxyDashboard->SetActive(false);
    planetPage->object.SetActive(true);
    planetPage->SelectPlanet(planetId);
}

// Undoes what `SelectPlanet` has switched. `SetupGalaxy` calls it as well, when the open page has
// lost its planet.
void GalaxyMapBrowserController::BackToGalaxy() {
    planetPage->object.SetActive(false);
    galaxyDashboard->SetActive(true);
    board->SelectGalaxy();
}
