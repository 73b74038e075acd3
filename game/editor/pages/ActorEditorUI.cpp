/*
 * Shows the thing that was chosen last and passes on what its maker changes. A control makes a
 * wanted thing or scale and hands it to the actor or its group; Show then reads the page back from
 * there. Show lets Follow take up the present selection first, and runs again when the selection,
 * the options or that thing change. Door times and sizes are also refreshed from OnFrame, since
 * they depend on other things than the chosen one. Title, size, lock and deletion concern its
 * group, and door times the selected doors.
 */
#include "game/editor/pages/ActorEditorUI.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "engine/network/Network.h"
#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "engine/text/NumberText.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/pages/ThingParameters.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/ObjectScaler.h"
#include "game/editor/things/WayBeside.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedTip.h"

namespace {

// An axis of 0, 1 or 2 picks its side here. Throughout this page -1 stands for all sides together,
// and must not be used as an index.
constexpr float Vector3::* Sides[] = {&Vector3::x, &Vector3::y, &Vector3::z};
// SetRewardType takes its index from this order, which is also that of the titles. The words
// themselves are written into the crate and serve as keys for the titles.
constexpr const char* CrateKinds[] = {"Minerals", "Health", "Weapon", "PowerUp", "Unit"};

// Below 10 it keeps two decimals, from there on one: 3.14159 becomes 3.14, and 12.34 becomes 12.3.
std::string ShownSize(float size) {
    // Three digits fit.
    const float steps = size < 10 ? 100 : 10;
    return Plain(std::round(size * steps) / steps);
}

/// What may be typed for that side, or for the first when -1 changes all in proportion.
std::string RangeOfSizes(const EditorActor& thing, int axis) {
    const Vector3 now = thing.ThingAsSeen().actor.Scale;
    // The limits are found by asking for far too little and far too much, and looking at what is
    // left of it.
    const Vector3 low = thing.WithinLimits(Vector3::Zero), high = thing.WithinLimits(Vector3::One * 1e6f);
    float least = 0, most = 1e6f;
    for (int side = 0; side < std::ssize(Sides); ++side) {
        if (axis >= 0 && axis != side)
            continue;
        // In proportion, the typed number is that of x, so the limits of the other sides are
        // converted to it. At a scale of {2, 1, 4} with 10 as the most for each side, x may reach
        // 10, 20 and 5 by the three of them. The smallest, 5, counts, for z is then at 10.
        const float share = axis < 0 ? std::abs(now.x / now.*Sides[side]) : 1;
        least = std::max(least, low.*Sides[side] * share);
        most = std::min(most, high.*Sides[side] * share);
    }
    // Neither end is rounded beyond the limits.
    constexpr float Steps = 100, Noise = 0.001f;
    // The least is rounded up and the most down: 0.254 becomes 0.26, and 5.128 becomes 5.12. The
    // noise keeps a limit of 0.25 that is stored as a trifle more from turning into 0.26.
    return Plain(std::ceil(least * Steps - Noise) / Steps) + "–" +
           Plain(std::floor(most * Steps + Noise) / Steps);
}

/// Nothing where that differs, such as for a group of two kinds of doors.
std::string AboutAllOf(const ThingGroup& group) {
    std::set<std::string> texts;
    for (const Ref<EditorActor>& one : group)
        if (const Catalogue::Entry* entry = Catalogue::instance->EntryOf(one->Thing()))
            texts.insert(Catalogue::AboutOf(*entry));
    // Entries without a text do not count as different, so one text among them is still shown.
    texts.erase("");
    return texts.size() == 1 ? LocalizationManager::GetText(*texts.begin()) : "";
}

// A door keeps its time as a bare number in `SpawnParams`. What cannot be read as one counts as 0.
float OpeningTimeOf(const EditorActor& door) {
    return ReadFloat(door.Thing().actor.SpawnParams).value_or(0);
}

/// The whole line, with its label.
void ShowRow(const Component& control, bool isShown) {
    control.object.Parent()->SetActive(isShown);
}

}  // namespace

void ActorEditorUI::Describe(ClassOf<ActorEditorUI>& it) {
    using Self = ActorEditorUI;
    it.Field("type", &Self::type);
    it.Field("polys", &Self::polys);
    it.Field("about", &Self::about);
    it.Field("onlyMasterTxt", &Self::onlyMasterTxt);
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
    it.Field("btnOwnSize", &Self::btnOwnSize);
    it.Field("btnUndo", &Self::btnUndo);
    it.Field("breakPrefabBtn", &Self::breakPrefabBtn);
    it.Field("btnDelete", &Self::btnDelete);
    it.Method("ChangeDoorTime", &Self::ChangeDoorTime);
    it.Method("Close", &Self::Close);
}

void ActorEditorUI::OnCreated() {
    // The first button is for neutral, so places 0, 1 and 2 stand for the teams -1, 0 and 1.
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
            // Kind, detail and floating share one text. It is taken apart and put together again,
            // so that the other two stay as they are.
            CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
            crate.floats = floats;
            thing.actor.SpawnParams = crate.Text();
        });
    });
    for (int axis = -1; axis < std::ssize(Sides); ++axis) {
        const SceneObject& line = *sizes[std::size_t(axis + 1)];
        line.FindChild("Larger")->Get<Button>()->Pressed.Add(*this, [this, axis] { MultiplyScale(axis); });
        line.FindChild("Smaller")->Get<Button>()->Pressed.Add(*this, [this, axis] { DivideScale(axis); });
        const Ref<TextField> value = line.FindChild("Value")->Get<TextField>();
        value->Begun.Add(*this, [value] {
            // The old size stays readable as a hint while the field is empty. Whoever leaves it
            // empty changes nothing, and SetActorScaleAxis shows the size again.
            value->SetHint(value->Get());
            value->SetText("");
        });
        value->Ended.Add(*this, [this, axis](const std::string& size) { SetActorScaleAxis(axis, size); });
    }
    btnClone->Pressed.Add(*this, &ActorEditorUI::CloneActor);
    btnLock->Pressed.Add(*this, &ActorEditorUI::ToggleLock);
    btnOwnSize->Pressed.Add(*this, &ActorEditorUI::RestoreScale);
    btnUndo->Pressed.Add(*this, &ActorEditorUI::Undo);
    breakPrefabBtn->Pressed.Add(*this, &ActorEditorUI::BreakPrefab);
    btnDelete->Pressed.Add(*this, &ActorEditorUI::DestroyActor);
}

void ActorEditorUI::OnFirstFrame() {
    EditorSelection::instance->Changed.Add(*this, &ActorEditorUI::Show);
    EditorOptions::instance->Changed.Add(*this, &ActorEditorUI::Show);
}

void ActorEditorUI::OnFrame() {
    const bool isCarried = selActor && selActor->IsCarried();
    btnUndo->SetUsable(isCarried || Deeds::instance->HasAny());
    if (!selActor)
        return;
    ShowDoorTime();
    // The largest of its group may have changed after it.
    if (const int now = MapDraft::instance->Changes(); std::exchange(changes, now) != now || isCarried)
        ShowSizes();
}

// ---- Showing

void ActorEditorUI::Follow() {
    const Ref<EditorActor> chosen = EditorSelection::instance->Last();
    // Show runs often for the same thing, which must not be listened to twice.
    if (chosen == selActor)
        return;
    // The open list holds the rewards of the crate before.
    rewardPanel->SetActive(false);
    if (selActor)
        selActor->Changed.Remove(*this, &ActorEditorUI::Show);
    selActor = chosen;
    if (!selActor)
        return;
    selActor->Changed.Add(*this, &ActorEditorUI::Show);
}

void ActorEditorUI::Show() {
    // This comes first, since all below is about `selActor`, and it may become none here.
    Follow();
    if (!selActor)
        return;
    const MapThing& thing = selActor->Thing();
    const bool isMaster = network->Room().IsMaster();
    const ThingGroup group = selActor->Group();
    std::vector<MapThing> things;
    for (const Ref<EditorActor>& one : group)
        things.push_back(one->Thing());
    // Title, text and triangles are about the whole group, whereas the rows for team, stage and
    // crate show the chosen thing alone.
    type->SetText(Catalogue::instance->TitleOf(things));
    const std::string text = AboutAllOf(group);
    about->object.SetActive(!text.empty());
    about->SetText(text);
    // Things that the catalogue does not know add nothing. If no triangles are known at all, the
    // line disappears instead of showing 0.
    int triangles = 0;
    for (const Ref<EditorActor>& one : group)
        if (const Catalogue::Entry* each = Catalogue::instance->EntryOf(one->Thing()))
            triangles += each->triangles;
    polys->object.SetActive(triangles > 0);
    polys->SetText(Grouped(triangles));
    ShowTeamAndStage(thing);

    ShowRow(*restrictionsSel, thing.list == MapThing::List::EnemySpawns);
    std::vector<std::string> titles;
    for (const std::string& restriction : AlienRestrictions)
        titles.push_back(LocalizationManager::GetText(restriction.empty() ? "AllAliens" : restriction));
    restrictionsSel->SetTitles(titles);
    // The titles above have the same order as `AlienRestrictions`, so the place in one is the
    // place in the other. An unknown restriction shows the first.
    const auto restriction = std::ranges::find(AlienRestrictions, thing.restriction);
    restrictionsSel->ShowIndex(
        restriction == AlienRestrictions.end() ? 0 : int(restriction - AlienRestrictions.begin()));
    restrictionsSel->SetUsable(isMaster);

    ShowCrate(thing);
    ShowDoorTime();
    ShowSizes();
    // It asks which rows are visible, so it has to come after the rows of team, stage, restriction
    // and crate have been set.
    onlyMasterTxt->SetActive(!isMaster && HasRowsForMaster());
    // The others keep their places, so that a second click on it does nothing.
    breakPrefabBtn->SetUsable(group.size() > 1);
    // ToggleLock reads its next state from this button, so it has to tell the truth about the
    // chosen thing.
    btnLock->SetSelected(selActor->IsLocked());
    btnOwnSize->SetUsable(!selActor->IsLocked());
    const std::string obstacle = selActor->Group().WhyItStays();
    btnDelete->SetUsable(obstacle.empty());
    // The tip gives the reason while deleting is impossible, and the usual explanation otherwise.
    btnDelete->object.Get<LocalizedTip>()->Explain(obstacle.empty() ? "DeleteThing" : obstacle);
}

bool ActorEditorUI::HasRowsForMaster() const {
    // One control stands for each row, as the row is its parent. The other two rows of a crate
    // need no check, for they are not shown without that of its type.
    const std::initializer_list<const Component*> controls{teamButtons.front().Get(),
                                                           stageButtons.front().Get(), restrictionsSel.Get(),
                                                           rewardTypeSelector.Get()};
    return std::ranges::any_of(
        controls, [](const Component* control) { return control->object.Parent()->IsActiveSelf(); });
}

void ActorEditorUI::ShowTeamAndStage(const MapThing& thing) const {
    const std::string& mode = MapDraft::instance->Map().mainGameMode;
    const bool isMaster = network->Room().IsMaster();
    // Neutral is shown as -1, which selects the first button. Player starts have no such button,
    // so their team number counts even if the record calls them neutral.
    const int team =
        thing.actor.isNeutral && thing.list != MapThing::List::PlayerSpawns ? -1 : thing.actor.Team;
    ShowRow(*teamButtons.front(), HasTeam(thing, mode));
    // A player always starts for somebody.
    teamButtons.front()->object.SetActive(thing.list != MapThing::List::PlayerSpawns);
    for (int place = 0; place < std::ssize(teamButtons); ++place) {
        teamButtons[std::size_t(place)]->SetSelected(place - 1 == team);
        // Grey, its own would look like the others.
        teamButtons[std::size_t(place)]->SetUsable(isMaster || place - 1 == team);
    }
    ShowRow(*stageButtons.front(), HasStage(thing, mode));
    for (int stage = 0; stage < std::ssize(stageButtons); ++stage) {
        stageButtons[std::size_t(stage)]->SetSelected(stage == thing.stage);
        // Each stage keeps what it needs.
        stageButtons[std::size_t(stage)]->SetUsable(stage == thing.stage ||
                                                    (isMaster && selActor->WhyItStays().empty()));
    }
}

void ActorEditorUI::ShowCrate(const MapThing& thing) const {
    const bool isCrate = thing.actor.Type == "LootBox", isMaster = network->Room().IsMaster();
    // The controls are filled for things of other types too, which does no harm, because their
    // rows are hidden at the end.
    const CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
    std::vector<std::string> kinds;
    for (const char* kind : CrateKinds)
        kinds.push_back(LocalizationManager::GetText(kind));
    rewardTypeSelector->SetTitles(kinds);
    const auto known = std::ranges::find(CrateKinds, crate.kind);
    rewardTypeSelector->ShowIndex(known == std::end(CrateKinds) ? 0 : int(known - CrateKinds));

    // The details depend on the kind in the crate itself. A kind that is not in the list above
    // shows the first title there, but its details are still asked for by its own name.
    const std::vector<CrateWords::Choice> choices = CrateWords::ChoicesOf(crate.kind);
    std::vector<std::string> details;
    for (const CrateWords::Choice& choice : choices)
        details.push_back(choice.title);
    rewardDetailSelector->SetTitles(details);
    const auto chosen = std::ranges::find(choices, crate.detail, &CrateWords::Choice::detail);
    rewardDetailSelector->ShowIndex(chosen == choices.end() ? 0 : int(chosen - choices.begin()));
    gravityDisable->SetOn(crate.floats);

    ShowRow(*rewardTypeSelector, isCrate);
    // A kind without details has nothing to select, so that row goes away while the others stay.
    ShowRow(*rewardDetailSelector, isCrate && !choices.empty());
    ShowRow(*gravityDisable, isCrate);
    rewardTypeSelector->SetUsable(isMaster);
    rewardDetailSelector->SetUsable(isMaster);
    gravityDisable->SetUsable(isMaster);
}

void ActorEditorUI::ShowDoorTime() const {
    const std::vector<Ref<EditorActor>> doors = Doors();
    ShowRow(*openingTime, !doors.empty());
    if (doors.empty())
        return;
    const float time = OpeningTimeOf(*doors.front());
    // Doors with different times show a dash, because a single number would be wrong for some of
    // them.
    const bool areAlike = std::ranges::all_of(
        doors, [time](const Ref<EditorActor>& door) { return OpeningTimeOf(*door) == time; });
    openingTime->SetText(areAlike ? Filled("Seconds", Plain(time)) : "–");
}

// ---- Changing

void ActorEditorUI::Change(const std::function<void(MapThing&)>& change) const {
    if (!selActor)
        return;
    // The change is made on a copy and handed over as a whole, so that the actor gets one complete
    // wish and can compare it with what it has.
    MapThing wanted = selActor->Thing();
    change(wanted);
    selActor->Change(wanted);
}

void ActorEditorUI::SetActorTeam(int teamId) {
    Change([&](MapThing& thing) {
        // The team is never stored as negative: -1 becomes neutral with team 0, and 1 becomes team
        // 1 and not neutral.
        thing.actor.isNeutral = teamId < 0;
        thing.actor.Team = std::max(teamId, 0);
    });
}

void ActorEditorUI::SetActorStage(int stage) {
    Change([&](MapThing& thing) { thing.stage = stage; });
}

std::vector<Ref<EditorActor>> ActorEditorUI::Doors() const {
    // These come from the entire selection, not from the group of the chosen thing, and things of
    // other types are dropped.
    std::vector<Ref<EditorActor>> doors = EditorSelection::instance->Things();
    std::erase_if(doors,
                  [](const Ref<EditorActor>& one) { return one->Thing().actor.Type != "AnimatedDoor"; });
    // The one that was chosen is the last of its group.
    std::ranges::reverse(doors);
    return doors;
}

void ActorEditorUI::ChangeDoorTime(int seconds) {
    constexpr float Longest = 120;
    const std::vector<Ref<EditorActor>> doors = Doors();
    if (doors.empty())
        return;
    // The first door sets the time for all, so they are alike afterwards: 5 and 9 seconds with a
    // step of 1 both become 6 if the 5 is in front. At the ends it stops, so 118 and 5 more give
    // 120.
    const std::string time = Plain(std::clamp(OpeningTimeOf(*doors.front()) + float(seconds), 0.0f, Longest));
    for (const Ref<EditorActor>& door : doors) {
        MapThing wanted = door->Thing();
        wanted.actor.SpawnParams = time;
        door->Change(wanted);
    }
}

void ActorEditorUI::SetRewardType(int kind) {
    rewardPanel->SetActive(false);
    Change([&](MapThing& thing) {
        CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
        crate.kind = CrateKinds[kind];
        // A detail of the old kind would mean nothing for the new one, so the first of the new
        // kind takes its place, or none if it has no details.
        const std::vector<CrateWords::Choice> choices = CrateWords::ChoicesOf(crate.kind);
        crate.detail = choices.empty() ? "" : choices.front().detail;
        thing.actor.SpawnParams = crate.Text();
    });
}

void ActorEditorUI::OpenRewards() {
    if (!selActor)
        return;
    // The same press opens and closes the panel.
    rewardPanel->SetActive(!rewardPanel->IsActiveSelf());
    rewardList->Fill(CrateWords::ChoicesOf(CrateWords::FromText(selActor->Thing().actor.SpawnParams).kind),
                     ShowChoice);
    // List and selector are both filled from `ChoicesOf` for the crate's kind, so an index means
    // the same reward in either.
    rewardList->Choose(rewardDetailSelector->Index());
}

void ActorEditorUI::SetRewardDetail(int detail) {
    rewardPanel->SetActive(false);
    Change([&](MapThing& thing) {
        CrateWords crate = CrateWords::FromText(thing.actor.SpawnParams);
        // The index belongs to the kind that the crate has now. One outside its choices makes `at`
        // throw before anything is written.
        crate.detail = CrateWords::ChoicesOf(crate.kind).at(std::size_t(detail)).detail;
        thing.actor.SpawnParams = crate.Text();
    });
}

// ---- Its size

void ActorEditorUI::ShowSizes() const {
    // The largest speaks for the group here as it does in Resize, so the numbers shown are those
    // that the limits are checked against.
    const MapThing thing = selActor->Group().Largest()->ThingAsSeen();
    // Zones are no bodies, which would look wrong.
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
    const bool isEven = EditorOptions::instance->Now().uniformScaling && !(entry && entry->IsZone());
    for (std::size_t line = 0; line < sizes.size(); ++line) {
        sizes[line]->SetActive(isEven == (line == 0));
        for (const char* button : {"Smaller", "Value", "Larger"})
            sizes[line]->FindChild(button)->Get<Control>()->SetUsable(!selActor->IsLocked());
        const Ref<TextField> value = sizes[line]->FindChild("Value")->Get<TextField>();
        if (Typing::Current().Field() != value)
            value->SetText(ShownSize(thing.actor.Scale.*Sides[std::max<std::size_t>(line, 1) - 1]));
    }
}

void ActorEditorUI::Resize(Vector3 scale) {
    if (!selActor)
        return;
    const Ref<EditorActor> largest = selActor->Group().Largest();
    // At the limits all sides keep their proportions.
    constexpr float SameSize = 0.0001f;
    // Now `wanted` is what was asked for, and `scale` what the limits leave of it. If they differ,
    // nothing is resized: {10, 5, 5} under a limit of 9 would become {9, 5, 5}, which is another
    // shape.
    const Vector3 wanted = std::exchange(scale, largest->WithinLimits(scale));
    if (Distance(wanted, scale) > SameSize)
        return;
    if (selActor->IsCarried()) {
        // The new scale is meant for the largest, so the carried thing gets the same ratio for its
        // own. If the largest goes from 2 to 2.5, one of 1 goes to 1.25.
        const Vector3 own = selActor->ThingAsSeen().actor.Scale, now = largest->ThingAsSeen().actor.Scale;
        return selActor->object.Get<ObjectScaler>()->SetScale(
            own.Scaled({scale.x / now.x, scale.y / now.y, scale.z / now.z}));
    }
    Company all(largest);
    all.Resize(scale);
    all.LetGo();
}

void ActorEditorUI::Scale(int axis, float by) {
    if (!selActor)
        return;
    Vector3 scale = selActor->Group().Largest()->ThingAsSeen().actor.Scale;
    // With -1 each side gets the factor, which keeps the proportions.
    for (int side = 0; side < std::ssize(Sides); ++side)
        if (axis < 0 || axis == side)
            scale.*Sides[side] *= by;
    Resize(scale);
}

void ActorEditorUI::MultiplyScale(int axis) {
    Scale(axis, 1.25f);
}

void ActorEditorUI::DivideScale(int axis) {
    // The exact inverse of the step up, so that one of each leads back: 2, 2.5, 2.
    Scale(axis, 1 / 1.25f);
}

void ActorEditorUI::SetActorScaleAxis(int axis, const std::string& size) {
    // The end of the scene ends the typing, too.
    if (!selActor || !Catalogue::instance)
        return;
    const Ref<EditorActor> largest = selActor->Group().Largest();
    // For all sides together x is the measure, the same one that ShowSizes and RangeOfSizes use.
    const auto side = Sides[std::max(axis, 0)];
    const auto now = [&] { return largest->ThingAsSeen().actor.Scale.*side; };
    const std::optional<float> wanted = ReadTyped(size);
    // Scale wants a factor, so the typed size is brought within the limits and divided by the
    // present one. At a size of 2, typing 3 gives 1.5, by which the other sides grow as well if
    // the axis is -1.
    if (wanted)
        Scale(axis, largest->WithinLimits(Vector3::One * *wanted).*side / now());
    // `now` reads the size again after scaling, so the typed number is compared with what really
    // came of it. Input that is no number gets here as well, but an empty field means that nothing
    // was asked.
    if (!size.empty())
        SayIfOther(wanted, now(), ShownSize(now()), RangeOfSizes(*largest, axis));
    // The field was emptied when typing began and needs its size back, whether or not anything has
    // changed.
    Show();
}

void ActorEditorUI::RestoreScale() {
    if (!selActor)
        return;
    // Its own size is the one in the catalogue. A thing without an entry goes back to 1 on each
    // side.
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(selActor->Group().Largest()->Thing());
    Resize(entry ? entry->thing.actor.Scale : Vector3::One);
}

// ---- Actions

void ActorEditorUI::CloneActor() {
    const Ref<EditorActor> copy = selActor ? selActor->Clone(WayBeside(*selActor)) : nullptr;
    // While the thing is carried the selection stays with it, and the copy is left where it was
    // put.
    if (copy && !selActor->IsCarried())
        EditorSelection::instance->Select(copy);
}

void ActorEditorUI::ToggleLock() {
    if (!selActor)
        return;
    // The chosen thing decides for the group. If it is unlocked, the others are locked with it,
    // including those that were locked before, so they do not swap states.
    const bool locks = !btnLock->IsSelected();
    for (const Ref<EditorActor>& one : selActor->Group())
        one->SetActorLocked(locks);
    Show();
}

void ActorEditorUI::Undo() {
    // A thing in the hand goes back first, and the deeds before it stay untouched. OnFrame
    // therefore keeps the button usable while something is carried, even without deeds.
    if (selActor && selActor->IsCarried())
        selActor->PutBack();
    else
        Deeds::instance->TakeBackLast();
}

void ActorEditorUI::BreakPrefab() {
    if (selActor)
        selActor->Group().Break();
}

void ActorEditorUI::DestroyActor() {
    if (selActor)
        selActor->Group().Delete();
}

void ActorEditorUI::Close() {
    // The page has no state of its own for being open: what it shows depends on the selection, so
    // closing it means choosing nothing.
    EditorSelection::instance->Clear();
}
