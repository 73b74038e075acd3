/*
 * Runs the panel that stands in a level until the match starts. Until then OnFrame places the
 * panel for the viewer and counts down to Refresh, which fills the mission or the lists from
 * PlayerRowData. Changes of team are written as network properties and read back from there, so
 * the cards hold no state that counts. Players may move themselves, while the master moves bots
 * and evens out the sides. OnGameStarted ends all this by setting gameStarted, which stops later
 * frames and property changes from doing anything.
 */
#include "game/command_ui/boards/InGameMenuUIController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/boards/PlayerScoreController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/settings/Saved.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/tutorials/OnBoardingManager.h"

namespace {

// Any team but 0 counts as side 1, so the result can always serve as an index into the two
// columns, and 1 minus it is the other side.
int SideOf(const PlayerRowData& row) {
    return row.teamID == 0 ? 0 : 1;
}

// A player's team is only a property, and one who has left the room meanwhile is passed over. A
// bot's is a property too, but its characters in the scene, hidden ones included, must also be
// told, or they would keep the old side. The row itself is not changed.
void PutOnSide(const PlayerRowData& row, int team) {
    if (!row.IsBot()) {
        if (const RoomPlayer* player = network->Room().FindPlayer(row.playerID))
            PlayerKeys::Team.Write(*player, team);
        return;
    }
    BotKeys::Team.Write(row.botID, team);
    for (const Ref<ZelvorCharacter>& bot : FindAll<ZelvorCharacter>(Inactive::Include))
        if (bot->isBot && bot->BotID == row.botID)
            GameControllerBase::instance->SetBotZelvorCharacter(bot->actorName, team, *bot, row.botID);
}

/// More than this match depends on who fights whom.
bool AreSidesFixed() {
    return GalaxyGameController::IsFoughtForPlanet() || MatchMakerController::IsDuel();
}

}  // namespace

void InGameMenuUIController::Describe(ClassOf<InGameMenuUIController>& it) {
    it.Field("UICanvas", &InGameMenuUIController::UICanvas);
    it.Field("HoloProjector", &InGameMenuUIController::HoloProjector);
    it.Field("farSign", &InGameMenuUIController::farSign);
    it.Field("startButton", &InGameMenuUIController::startButton);
    it.Field("title", &InGameMenuUIController::title);
    it.Field("rules", &InGameMenuUIController::rules);
    it.Field("briefing", &InGameMenuUIController::briefing);
    it.Field("missionPanel", &InGameMenuUIController::missionPanel);
    it.Field("playersCanvas", &InGameMenuUIController::playersCanvas);
    it.Field("teamsPanel", &InGameMenuUIController::teamsPanel);
    it.Field("buttonHints", &InGameMenuUIController::buttonHints);
    it.Field("botButtons", &InGameMenuUIController::botButtons);
    it.Field("addBot", &InGameMenuUIController::addBot);
    it.Field("removeBot", &InGameMenuUIController::removeBot);
    it.Field("showLevelTipObject", &InGameMenuUIController::showLevelTipObject);
    it.Method("StartGame", &InGameMenuUIController::StartGame);
    it.Method("AddBot", &InGameMenuUIController::AddBot);
    it.Method("RemoveBot", &InGameMenuUIController::RemoveBot);
    it.Method("SetShowLevelTip", &InGameMenuUIController::SetShowLevelTip);
    // From its first frame on this menu uses GameControllerBase::instance, so that class has to
    // come first.
    it.RunsAfter<GameControllerBase>();
}

void InGameMenuUIController::OnFirstFrame() {
    // Hidden cards are gathered too, since Fill switches cards on and off and can only show those
    // in these lists.
    scoreBoards = playersCanvas->GetAllBelow<PlayerScoreController>(Inactive::Include);
    for (int team : {0, 1}) {
        teamScoreBoards[team] =
            teamsPanel->Child(team)->GetAllBelow<PlayerScoreController>(Inactive::Include);
        for (const Ref<PlayerScoreController>& card : teamScoreBoards[team])
            card->changeTeamBtn->Pressed.Add(*this, [this, card] { ChangeTeam(*card); });
    }
    const Transform& panel = UICanvas->transform;
    // Taken before TurnToViewer first moves the panel, because it works out each placing from
    // these two values.
    panelPlace = panel.LocalPosition();
    panelScale = panel.LocalScale();
    GameControllerBase::instance->GameStarted.Add(*this, &InGameMenuUIController::OnGameStarted);
    network->PropertiesChanged.Add(*this, &InGameMenuUIController::OnPropertiesChanged);
    OfferTips();
}

void InGameMenuUIController::OnFrame() {
    if (gameStarted)
        return;
    // The state is asked as well as the event, so a menu that finds the match already under way
    // closes too.
    if (AppSettings::instance->gameState != GameState::WaitingToStart) {
        OnGameStarted();
        return;
    }
    // This comes before MoveGunAside, which asks whether the panel is active.
    UICanvas->SetActive(!IsInTheWay());
    TurnToViewer();
    ShowFarSign();
    MoveGunAside();
    timer -= FrameTime();
    if (timer <= 0)
        Refresh();
}

bool InGameMenuUIController::IsInTheWay() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Only for the view from the ground on a flat screen; seen from above, the panel stays.
    return AppSettings::instance->FPSMode && !RTSViewController::instance &&
           (rig.contextualUIOpen || rig.IsPlacing());
}

void InGameMenuUIController::TurnToViewer() const {
    // Clear of the ground, and of the units around the start.
    constexpr float Growth = 4, Rise = 4, Aside = 7;
    // Nearer, it would spin about with each step.
    constexpr float LeastDistance = 0.7f;
    Transform& panel = UICanvas->transform;
    const Ref<Camera> above = RTSViewController::instance ? Pointing::View() : nullptr;
    // Place and scale start from the stored values each frame. If they started from the current
    // ones, the view from above would make the panel 4 times as large, then 16, then 64, and push
    // it 7 further aside each time.
    panel.SetLocalPosition(above ? panelPlace + Vector3::Up * Rise : panelPlace);
    panel.SetLocalScale(above ? panelScale * Growth : panelScale);
    if (above) {
        // This is added to the position just reset, along the camera's own up direction, so the
        // panel shifts towards the upper edge of the view whichever way the camera is turned.
        panel.SetPosition(panel.Position() + above->transform.Up() * Aside);
        panel.SetRotation(above->transform.Rotation());
        return;
    }
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    // The direction runs from the eyes to the panel, so its forward axis points away from the
    // reader. Within the least distance it keeps its last rotation, which also spares Look a
    // direction of no length.
    if (const Vector3 way = (panel.Position() - eyes).Flat(); way.Length() > LeastDistance)
        panel.SetRotation(Quaternion::Look(way));
}

void InGameMenuUIController::ShowFarSign() const {
    constexpr float OutOfReading = 16;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    farSign->SetActive(Distance(eyes, UICanvas->transform.Position()) > OutOfReading);
}

void InGameMenuUIController::MoveGunAside() const {
    constexpr float Reading = 8, LeastCosine = 0.7f;
    const Ref<FPSController> flat = *FPSController::active;
    if (!flat)
        return;
    const Transform& eyes = flat->playerCamera->transform;
    const Vector3 way = UICanvas->transform.Position() - eyes.Position();
    // Written in every frame, so that it also goes back to false. The panel must be active, nearer
    // than 8, and within about 45 degrees of the line of sight: at a distance of 5 but 60 degrees
    // off, the cosine is 0.5 and the flag stays false.
    flat->hasPanelAhead =
        UICanvas->IsActive() && way.Length() < Reading && Dot(way.Normalized(), eyes.Forward()) > LeastCosine;
}

void InGameMenuUIController::OnGameStarted() {
    gameStarted = true;
    farSign->SetActive(false);
    UICanvas->SetActive(false);
    // Must follow the hiding of the panel. No later frame gets as far as this call, so the flag
    // would otherwise stay as it was.
    MoveGunAside();
    HoloProjector->SetActive(false);
}

void InGameMenuUIController::Refresh() {
    // Set first, so that the early returns below also wait a second for the next round.
    timer = 1;
    const AppSettings& settings = *AppSettings::instance;
    // A versus match without other people still needs the lists, for its bots.
    const bool isAlone = IsSinglePlayerMode() && !settings.IsPlayingInVersusMode();
    missionPanel->object.SetActive(isAlone);
    playersCanvas->SetActive(!isAlone && !settings.IsPlayingInTeams());
    teamsPanel->SetActive(!isAlone && settings.IsPlayingInTeams());
    buttonHints->SetActive(!settings.FPSMode);
    // Needs missionPanel to be switched already, as it picks the text of the briefing by that.
    ShowMission();
    ActivateBotButtons();
    if (isAlone)
        return;

    // Both updates come before the rows are read, so that the lists show what they change.
    GameControllerBase::instance->UpdatePlayerList();
    if (settings.IsPlayingInVersusMode())
        GameControllerBase::instance->RefreshPlayersTeams();
    if (!settings.IsPlayingInTeams())
        return Fill(scoreBoards, PlayerRowData::OfRoom());
    for (int team : {0, 1})
        Fill(teamScoreBoards[team], MembersOf(team));
}

void InGameMenuUIController::ShowMission() const {
    const AppSettings& settings = *AppSettings::instance;
    title->SetPlainText(PlayedLevelTitle());
    rules->SetText(PlayedModeName() + " · " +
                   LocalizationManager::GetText(std::string(NameOf(settings.difficulty))));
    missionPanel->SetPlainText(PlayedMission());
    // Beside the players there is room for a line.
    briefing->SetPlainText(missionPanel->object.IsActiveSelf() ? PlayedBriefing() : PlayedMission());
    // Without text the object is hidden as well.
    briefing->object.SetActive(!briefing->Get().empty());
}

void InGameMenuUIController::Fill(const Cards& cards, const std::vector<PlayerRowData>& rows) const {
    const bool maySwap = AppSettings::instance->IsPlayingInTeams() && !AreSidesFixed();
    for (std::size_t i = 0; i < cards.size(); ++i) {
        // With 8 cards and 3 rows, cards 0 to 2 show and the others hide. Rows beyond the last
        // card are not shown.
        cards[i]->object.SetActive(i < rows.size());
        if (i >= rows.size())
            continue;
        const PlayerRowData& row = rows[i];
        cards[i]->SetPlayerParams(row);
        // The master moves bots; players move only themselves, and not before they have joined. In
        // the list without teams maySwap is false, so its cards show no such button.
        const bool isMineToMove = row.IsBot() ? network->Room().IsMaster() : row.IsMe() && !row.isJoining;
        cards[i]->changeTeamBtn->object.SetActive(maySwap && isMineToMove);
    }
}

std::vector<PlayerRowData> InGameMenuUIController::MembersOf(int team) const {
    std::vector<PlayerRowData> rows = PlayerRowData::OfRoom();
    // The order of OfRoom is kept, and MakeRoomFor relies on it: the bots stand at the end.
    std::erase_if(rows, [&](const PlayerRowData& row) { return SideOf(row) != team; });
    return rows;
}

void InGameMenuUIController::ChangeTeam(const PlayerScoreController& score) {
    // A copy, because Refresh fills the cards again and may put another row on this one. Its team
    // is changed by hand, as MakeRoomFor reads the new side from it.
    PlayerRowData mover = score.player;
    mover.teamID = 1 - SideOf(mover);
    PutOnSide(mover, mover.teamID);
    // Does nothing for a guest. There the master answers the written property in
    // OnPropertiesChanged.
    MakeRoomFor(mover);
    GameControllerBase::instance->DisableStartButtonDelay();
    Refresh();
}

void InGameMenuUIController::OnPropertiesChanged(int player, const ValueTable& changes) {
    if (gameStarted)
        return;
    // The next frame refreshes, so several changes within one frame cost a single round.
    timer = 0;
    if (!PlayerKeys::Team.IsIn(changes))
        return;
    for (const PlayerRowData& row : PlayerRowData::OfRoom())
        if (row.playerID == player)
            MakeRoomFor(row);
}

void InGameMenuUIController::MakeRoomFor(const PlayerRowData& newcomer) const {
    if (!network->Room().IsMaster() || !AppSettings::instance->IsPlayingInTeams())
        return;
    const int team = SideOf(newcomer);
    std::vector<PlayerRowData> others = MembersOf(team);
    // Both numbers are compared, because all bots share the playerID -1 and all players the botID
    // 0.
    std::erase_if(others, [&](const PlayerRowData& row) {
        return row.playerID == newcomer.playerID && row.botID == newcomer.botID;
    });
    // Nor does one side begin with two more than the other. Bots go first.
    std::size_t rivals = MembersOf(1 - team).size();
    // The newcomer is not counted among the others. Say they are 3 and the rivals 2: the last one
    // goes over, which leaves 2 and 3, and with the newcomer it is 3 against 3. With 2 others and
    // 2 rivals nobody moves, and 3 against 2 stands. Each turn shortens one side and lengthens the
    // other, so the loop ends.
    for (; !others.empty() && others.size() > rivals; ++rivals) {
        PutOnSide(others.back(), 1 - team);
        others.pop_back();
    }
}

void InGameMenuUIController::ActivateBotButtons() {
    // Others than the master do not see the buttons at all; the master sees them greyed by the
    // limits below.
    const bool mayAdd =
        AppSettings::instance->IsPlayingInVersusMode() && network->Room().IsMaster() && !AreSidesFixed();
    for (const Ref<SceneObject>& button : botButtons)
        button->SetActive(mayAdd);
    addBot->SetUsable(MatchRoster::HasRoomForBot());
    removeBot->SetUsable(MatchRoster::BotCount() > 0);
}

void InGameMenuUIController::StartGame() {
    GameControllerBase::instance->StartGameBase();
    // With a mouse, one has looked down at the button.
    if (const Ref<FPSController> flat = *FPSController::active)
        flat->LookAhead();
}

void InGameMenuUIController::AddBot() {
    GameControllerBase::instance->AddBot();
}

void InGameMenuUIController::RemoveBot() {
    GameControllerBase::instance->DestroyBot();
}

void InGameMenuUIController::OfferTips() {
    const AppSettings& settings = *AppSettings::instance;
    // The level is tested before its field is read, as there may be none.
    const bool hasTips = OnBoardingManager::instance && PlayedLevel() && PlayedLevel()->hasLevelTips;
    showLevelTipObject->SetActive(hasTips);
    if (hasTips)
        showLevelTipObject->Get<Switch>()->SetOn(settings.showLevelTips);
}

void InGameMenuUIController::SetShowLevelTip(bool enabled) {
    // The setting serves this session and the saved value the next. The last step relies on
    // OfferTips, which shows the switch only where there is an OnBoardingManager.
    AppSettings::instance->showLevelTips = enabled;
    Saved::Write(AppSettings::showLevelTipsPrefKey, enabled);
    OnBoardingManager::instance->OfferLessons(enabled);
}
