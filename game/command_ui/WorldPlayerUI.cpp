/*
 * Keeps the tag over a character readable. Name, rank and a first colour come in through the
 * setters. In team matches SetPlayerColorMidGame takes over the colours, called by GameStarted,
 * ShowAllSides or ShowSideOf, and an enabled backPanel marks that this has happened. Apart from
 * that, OnLateFrame lifts the tag by one step for each nearer tag that CountBefore finds in its
 * way.
 */
#include "game/command_ui/WorldPlayerUI.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Box.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/VisualStatus.h"

namespace {

constexpr float UnitsInAPoint = 7;
/// In characters; more would make the tag wider than its player.
constexpr std::size_t LongestName = 24;

float PointsFor(std::size_t characters) {
    return characters <= 10 ? 14 : characters <= 14 ? 10 : characters <= 18 ? 8 : 6;
}

}  // namespace

void WorldPlayerUI::Describe(ClassOf<WorldPlayerUI>& it) {
    it.Field("playerName", &WorldPlayerUI::playerName);
    it.Field("healthBarFill", &WorldPlayerUI::healthBarFill);
    it.Field("icon", &WorldPlayerUI::icon);
    it.Field("backPanel", &WorldPlayerUI::backPanel);
}

void WorldPlayerUI::OnFirstFrame() {
    if (GameControllerBase::instance)
        GameControllerBase::instance->GameStarted.Add(*this, &WorldPlayerUI::SetPlayerColorMidGame);
}

void WorldPlayerUI::OnLateFrame() {
    constexpr float Gap = 1.1f;
    Transform& tag = backPanel->object.Parent()->transform;
    const Ref<SceneObject> viewer = Viewer();
    // One step is the panel's height and a tenth more, so two nearer tags lift this one by 2.2
    // heights. The count is taken anew each time, so the tag sinks back once the way is free.
    const float height = backPanel->object.Get<Box>()->Extent().y * tag.LocalScale().y * Gap;
    tag.SetLocalPosition(Vector3::Up * (viewer ? height * float(CountBefore(*viewer)) : 0));
}

int WorldPlayerUI::CountBefore(const SceneObject& viewer) const {
    const auto place = [&](const WorldPlayerUI& tag) {
        return viewer.transform.PointToLocal(tag.transform.Position());
    };
    // In metres, a metre ahead.
    const auto halfWidth = [&](const WorldPlayerUI& tag) {
        const SceneObject& frame = tag.backPanel->object;
        // Divided by the distance, a panel 1 m wide has a half width of 0.25 at 2 m and of 0.125
        // at 4 m.
        return frame.Get<Box>()->Extent().x * frame.transform.WorldScale().x / 2 / place(tag).z;
    };
    const Vector3 own = place(*this);
    return int(std::ranges::count_if(FindAll<WorldPlayerUI>(), [&](const Ref<WorldPlayerUI>& other) {
        const Vector3 seen = place(*other);
        // With such panels at x 0.3 and 0, the gap is 0.15 against 0.375, so the far one rises.
        // The strict comparison of depth leaves out the tag itself; z above 0 leaves out what is
        // behind the viewer and keeps the division from zero.
        return seen.z > 0 && seen.z < own.z &&
               std::abs(seen.x / seen.z - own.x / own.z) < halfWidth(*other) + halfWidth(*this);
    }));
}

void WorldPlayerUI::SetPlayerName(const std::string& name) {
    const std::size_t length = CountCharacters(name);
    // The dots take the place of one character: a name of 30 keeps 23 of them. The size still
    // follows the uncut length, here 6 points or 42 units.
    playerName->SetPlainText(length > LongestName ? FirstCharacters(name, LongestName - 1) + "…" : name);
    playerName->SetSize(PointsFor(length) * UnitsInAPoint);
}

void WorldPlayerUI::SetPlayerColor(Colour colour) {
    // Once the sides are shown, a colour that comes late must not paint over them.
    if (!backPanel->IsEnabled())
        Paint(colour);
}

void WorldPlayerUI::SetPlayerIcon(int points) {
    icon->SetIcon(AppSettings::instance->GetRank(points).icon.name);
    icon->object.SetActive(true);
}

void WorldPlayerUI::SetPlayerColorMidGame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const AppSettings& settings = *AppSettings::instance;
    // Without a character of one's own there is no side to compare with; the tag then keeps its
    // colours until the next call.
    if (!settings.IsPlayingInTeams() || !rig || !rig->myCharacter)
        return;
    const ZelvorCharacter& character = *object.GetAbove<ZelvorCharacter>(Inactive::Include);
    const bool isAlly = character.teamId == rig->myCharacter->teamId;
    const Colour side = isAlly ? settings.allyColor : settings.enemyColor;
    backPanel->SetColour(side);
    backPanel->SetEnabled(true);
    Paint(Colour());
    if (const Ref<SceneObject> body = character.object.Get<VisualStatus>()->avatar)
        body->Get<AvatarModel>()->ShowSide(side);
}

void WorldPlayerUI::ShowAllSides() {
    for (const Ref<WorldPlayerUI>& tag : FindAll<WorldPlayerUI>(Inactive::Include))
        tag->SetPlayerColorMidGame();
}

void WorldPlayerUI::ShowSideOf(int viewId) {
    if (const Ref<ZelvorCharacter> character = ZelvorCharacter::Find(viewId))
        character->object.GetBelow<WorldPlayerUI>(Inactive::Include)->SetPlayerColorMidGame();
}

void WorldPlayerUI::Paint(Colour colour) const {
    playerName->SetColour(colour);
    healthBarFill->SetColour(colour);
}
