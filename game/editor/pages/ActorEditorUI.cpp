#include "game/editor/pages/ActorEditorUI.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "engine/network/Network.h"
#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/editor/MapDraft.h"
#include "game/editor/PropBounds.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/ThingParameters.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedTip.h"

namespace {

constexpr float Vector3::*Sides[] = {&Vector3::x, &Vector3::y, &Vector3::z};
constexpr const char* CrateKinds[] = {"Minerals", "Health", "Weapon", "PowerUp", "Unit"};

/// The whole line, with its label.
void ShowRow(const Component& control, bool isShown) {
    control.object.Parent()->SetActive(isShown);
}

}  // namespace

void ActorEditorUI::Describe(ClassOf<ActorEditorUI>& it) {
    using Self = ActorEditorUI;
    it.Field("type", &Self::type);
    it.Field("polys", &Self::polys);
    it.Field("teamButtons", &Self::teamButtons);
    it.Field("stageButtons", &Self::stageButtons);
    it.Field("restrictionsSel", &Self::restrictionsSel);
    it.Field("rewardTypeSelector", &Self::rewardTypeSelector);
    it.Field("rewardDetailSelector", &Self::rewardDetailSelector);
    it.Field("rewardPanel", &Self::rewardPanel);
    it.Field("rewardList", &Self::rewardList);
    it.Field("gravityDisable", &Self::gravityDisable);
    it.Field("openingTime", &Self::openingTime);
    it.Field("sizes", &Self::sizes);
    it.Field("btnClone", &Self::btnClone);
    it.Field("btnLock", &Self::btnLock);
    it.Field("btnUndo", &Self::btnUndo);
    it.Field("breakPrefabBtn", &Self::breakPrefabBtn);
    it.Field("btnDelete", &Self::btnDelete);
    it.Method("ChangeDoorTime", &Self::ChangeDoorTime);
}

void ActorEditorUI::OnCreated() {
    for (int place = 0; place < std::ssize(teamButtons); ++place)
        teamButtons[std::size_t(place)]->Pressed.Add(*this, [this, place] { SetActorTeam(place - 1); });
    for (int stage = 0; stage < std::ssize(stageButtons); ++stage)
        stageButtons[std::size_t(stage)]->Pressed.Add(*this, [this, stage] { SetActorStage(stage); });
    restrictionsSel->Changed.Add(*this, [this](int place) {
        Change([&](MapThing& thing) { thing.restriction = AlienRestrictions.at(std::size_t(place)); });
    });
    rewardTypeSelector->Changed.Add(*this, &ActorEditorUI::SetRewardType);
    rewardDetailSelector->Changed.Add(*this, &ActorEditorUI::SetRewardDetail);
    rewardDetailSelector->WordPressed.Add(*this, &ActorEditorUI::OpenRewards);
    rewardList->Pressed.Add(*this, &ActorEditorUI::SetRewardDetail);
    gravityDisable->Changed.Add(*this, [this](bool floats) {
        Change([&](MapThing& thing) {
            CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
            crate.floats = floats;
            thing.actor.SpawnParams = crate.Text();
        });
    });
    for (int axis = -1; axis < std::ssize(Sides); ++axis) {
        const auto button = [&](const char* name) {
            return sizes[std::size_t(axis + 1)]->FindChild(name)->Get<Button>();
        };
        button("Larger")->Pressed.Add(*this, [this, axis] { MultiplyScale(axis); });
        button("Smaller")->Pressed.Add(*this, [this, axis] { DivideScale(axis); });
        button("Value")->Pressed.Add(*this, [this, axis] { RestoreScale(axis); });
    }
    btnClone->Pressed.Add(*this, &ActorEditorUI::CloneActor);
    btnLock->Pressed.Add(*this, &ActorEditorUI::ToggleLock);
    btnUndo->Pressed.Add(*this, &ActorEditorUI::Undo);
    breakPrefabBtn->Pressed.Add(*this, &ActorEditorUI::BreakPrefab);
    btnDelete->Pressed.Add(*this, &ActorEditorUI::DestroyActor);
}

void ActorEditorUI::OnFirstFrame() {
    EditorSelection::instance->Changed.Add(*this, &ActorEditorUI::Show);
    EditorOptions::instance->Changed.Add(*this, &ActorEditorUI::Show);
}

// ---- Showing

void ActorEditorUI::Follow() {
    const Ref<EditorActor> chosen = EditorSelection::instance->Last();
    if (chosen == selActor)
        return;
    rewardPanel->SetActive(false);
    if (selActor)
        selActor->Changed.Remove(*this, &ActorEditorUI::Show);
    selActor = chosen;
    if (!selActor)
        return;
    selActor->Changed.Add(*this, &ActorEditorUI::Show);
    before = known = selActor->Thing();
}

void ActorEditorUI::NoteMove() {
    const auto placeOf = [](const MapThing& thing) {
        return std::tuple(thing.actor.Position, thing.actor.Rotation, thing.actor.Scale);
    };
    if (placeOf(selActor->Thing()) != placeOf(known))
        before = std::exchange(known, selActor->Thing());
}

void ActorEditorUI::Show() {
    Follow();
    if (!selActor)
        return;
    NoteMove();
    const MapThing& thing = selActor->Thing();
    const bool isMaster = network->Room().IsMaster();
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
    type->SetText(LocalizationManager::GetText(entry ? entry->title : selActor->Kind()));
    polys->SetText(Grouped(entry ? entry->triangles : 0));
    ShowTeamAndStage(thing);

    ShowRow(*restrictionsSel, thing.list == MapThing::List::EnemySpawns);
    std::vector<std::string> titles;
    for (const std::string& restriction : AlienRestrictions)
        titles.push_back(LocalizationManager::GetText(restriction.empty() ? "AllAliens" : restriction));
    restrictionsSel->SetTitles(titles);
    const auto restriction = std::ranges::find(AlienRestrictions, thing.restriction);
    restrictionsSel->ShowIndex(
        restriction == AlienRestrictions.end() ? 0 : int(restriction - AlienRestrictions.begin()));
    restrictionsSel->SetUsable(isMaster);

    ShowCrate(thing);
    ShowRow(*openingTime, thing.actor.Type == "AnimatedDoor");
    openingTime->SetText(Plain(ReadFloat(thing.actor.SpawnParams).value_or(0)) + " s");
    ShowSizes(thing);
    breakPrefabBtn->SetUsable(selActor->Group().size() > 1);
    btnLock->SetSelected(selActor->IsLocked());
    const std::string obstacle = selActor->DeletableOfGroup().empty() ? selActor->WhyItStays() : "";
    btnDelete->SetUsable(obstacle.empty());
    btnDelete->object.Get<LocalizedTip>()->Explain(obstacle.empty() ? "DeleteThing" : obstacle);
}

void ActorEditorUI::ShowTeamAndStage(const MapThing& thing) const {
    const std::string& mode = MapDraft::instance->Map().mainGameMode;
    const bool isMaster = network->Room().IsMaster();
    const int team =
        thing.actor.isNeutral && thing.list != MapThing::List::PlayerSpawns ? -1 : thing.actor.Team;
    ShowRow(*teamButtons.front(), HasTeam(thing, mode));
    // A player always starts for somebody.
    teamButtons.front()->object.SetActive(thing.list != MapThing::List::PlayerSpawns);
    for (int place = 0; place < std::ssize(teamButtons); ++place) {
        teamButtons[std::size_t(place)]->SetSelected(place - 1 == team);
        teamButtons[std::size_t(place)]->SetUsable(isMaster);
    }
    ShowRow(*stageButtons.front(), HasStage(thing, mode));
    for (int stage = 0; stage < std::ssize(stageButtons); ++stage) {
        stageButtons[std::size_t(stage)]->SetSelected(stage == thing.stage);
        // Each stage keeps what it needs.
        stageButtons[std::size_t(stage)]->SetUsable(isMaster && selActor->WhyItStays().empty());
    }
}

void ActorEditorUI::ShowCrate(const MapThing& thing) const {
    const bool isCrate = thing.actor.Type == "LootBox", isMaster = network->Room().IsMaster();
    const CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
    std::vector<std::string> kinds;
    for (const char* kind : CrateKinds)
        kinds.push_back(LocalizationManager::GetText(kind));
    rewardTypeSelector->SetTitles(kinds);
    const auto known = std::ranges::find(CrateKinds, crate.kind);
    rewardTypeSelector->ShowIndex(known == std::end(CrateKinds) ? 0 : int(known - CrateKinds));

    const std::vector<CrateWords::Choice> choices = CrateWords::ChoicesOf(crate.kind);
    std::vector<std::string> details;
    for (const CrateWords::Choice& choice : choices)
        details.push_back(choice.title);
    rewardDetailSelector->SetTitles(details);
    const auto chosen = std::ranges::find(choices, crate.detail, &CrateWords::Choice::detail);
    rewardDetailSelector->ShowIndex(chosen == choices.end() ? 0 : int(chosen - choices.begin()));
    gravityDisable->SetOn(crate.floats);

    ShowRow(*rewardTypeSelector, isCrate);
    ShowRow(*rewardDetailSelector, isCrate && !choices.empty());
    ShowRow(*gravityDisable, isCrate);
    rewardTypeSelector->SetUsable(isMaster);
    rewardDetailSelector->SetUsable(isMaster);
    gravityDisable->SetUsable(isMaster);
}

// ---- Changing

void ActorEditorUI::Change(const std::function<void(MapThing&)>& change) const {
    if (!selActor)
        return;
    MapThing wanted = selActor->Thing();
    change(wanted);
    selActor->Change(wanted);
}

void ActorEditorUI::SetActorTeam(int teamId) {
    Change([&](MapThing& thing) {
        thing.actor.isNeutral = teamId < 0;
        thing.actor.Team = std::max(teamId, 0);
    });
}

void ActorEditorUI::SetActorStage(int stage) {
    Change([&](MapThing& thing) { thing.stage = stage; });
}

void ActorEditorUI::ChangeDoorTime(int seconds) {
    constexpr float Longest = 120;
    Change([&](MapThing& thing) {
        const float before = ReadFloat(thing.actor.SpawnParams).value_or(0);
        thing.actor.SpawnParams = Plain(std::clamp(before + float(seconds), 0.0f, Longest));
    });
}

void ActorEditorUI::SetRewardType(int kind) {
    rewardPanel->SetActive(false);
    Change([&](MapThing& thing) {
        CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
        crate.kind = CrateKinds[kind];
        const std::vector<CrateWords::Choice> choices = CrateWords::ChoicesOf(crate.kind);
        crate.detail = choices.empty() ? "" : choices.front().detail;
        thing.actor.SpawnParams = crate.Text();
    });
}

void ActorEditorUI::OpenRewards() {
    if (!selActor)
        return;
    rewardPanel->SetActive(!rewardPanel->IsActiveSelf());
    rewardList->Fill(CrateWords::ChoicesOf(CrateWords::FromText(selActor->Thing().actor.SpawnParams).kind),
                     ShowChoice);
    rewardList->Choose(rewardDetailSelector->Index());
}

void ActorEditorUI::SetRewardDetail(int detail) {
    rewardPanel->SetActive(false);
    Change([&](MapThing& thing) {
        CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
        crate.detail = CrateWords::ChoicesOf(crate.kind).at(std::size_t(detail)).detail;
        thing.actor.SpawnParams = crate.Text();
    });
}

// ---- Its size

void ActorEditorUI::ShowSizes(const MapThing& thing) const {
    // Zones are no bodies, which would look wrong.
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
    const bool isEven = EditorOptions::instance->Now().uniformScaling && !(entry && entry->IsZone());
    for (std::size_t line = 0; line < sizes.size(); ++line) {
        const float size = thing.actor.Scale.*Sides[std::max<std::size_t>(line, 1) - 1];
        sizes[line]->SetActive(isEven == (line == 0));
        // Three digits fit.
        const float steps = size < 10 ? 100 : 10;
        sizes[line]->FindChild("Value")->Get<Text>()->SetText(Plain(std::round(size * steps) / steps));
    }
}

void ActorEditorUI::Scale(int axis, const std::function<Vector3(const MapThing&)>& sizes) {
    Change([&](MapThing& thing) {
        Vector3 to = thing.actor.Scale;
        for (int side = 0; side < std::ssize(Sides); ++side)
            if (axis < 0 || axis == side)
                to.*Sides[side] = sizes(thing).*Sides[side];
        // At the limits all sides keep their proportions.
        if (EditorActor::WithinLimits(to) != to)
            return;
        const float feet = FeetOf(thing.actor);
        thing.actor.Scale = to;
        thing.actor.Position.y += FeetOf(thing.actor) - feet;
    });
}

void ActorEditorUI::MultiplyScale(int axis) {
    Scale(axis, [](const MapThing& thing) { return thing.actor.Scale * 1.25f; });
}

void ActorEditorUI::DivideScale(int axis) {
    Scale(axis, [](const MapThing& thing) { return thing.actor.Scale / 1.25f; });
}

void ActorEditorUI::RestoreScale(int axis) {
    Scale(axis, [](const MapThing& thing) {
        const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
        return entry ? entry->thing.actor.Scale : Vector3::One;
    });
}

// ---- Actions

void ActorEditorUI::CloneActor() {
    if (const Ref<EditorActor> copy = selActor ? selActor->Clone() : nullptr)
        EditorSelection::instance->Select(copy);
}

void ActorEditorUI::ToggleLock() {
    if (!selActor)
        return;
    const bool locks = !btnLock->IsSelected();
    for (const Ref<EditorActor>& one : selActor->Group())
        one->SetActorLocked(locks);
    Show();
}

void ActorEditorUI::Undo() {
    Change([this](MapThing& thing) {
        thing.actor.Position = before.actor.Position;
        thing.actor.Rotation = before.actor.Rotation;
        thing.actor.Scale = before.actor.Scale;
    });
}

void ActorEditorUI::BreakPrefab() {
    if (selActor)
        selActor->BreakGroup();
}

void ActorEditorUI::DestroyActor() {
    if (selActor)
        selActor->Delete();
}
