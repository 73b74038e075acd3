/*
 * Decides when the shadows of the table's ground are baked, and leaves the baking to the
 * `TextureGenerator` beside it. Shadows are old when the draft's count of changes differs from
 * `changesBaked`, which is noted as a baking starts. `Look` checks this twice a second,
 * `FollowCarried` handles things in the hand in each frame, and opening or resizing a map clears
 * the shadows first. `isNew` then tells `AddPictures` that there is something to save.
 */
#include "game/editor/ground/GroundShadows.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/world/terrain/TerrainGenerator.h"
#include "game/world/terrain/TextureGenerator.h"

void GroundShadows::Describe(ClassOf<GroundShadows>& it) {
    it.Field("table", &GroundShadows::table);
    it.Method("Bake", &GroundShadows::Bake);
}

void GroundShadows::OnFirstFrame() {
    constexpr float Pause = 0.5f;
    MapDraft::instance->Opened.Add(*this, &GroundShadows::Open);
    MapDraft::instance->Changed.Add(*this, &GroundShadows::FollowRecord);
    Repeat(Pause, Pause, &GroundShadows::Look);
    // Things in the hand let the light through, so a baking during the carrying leaves no shadow
    // of them.
    object.Get<TextureGenerator>()->isClear = [](const Collider& collider) {
        const Ref<EditorActor> thing = collider.object.GetAbove<EditorActor>();
        return thing && thing->IsCarried();
    };
}

void GroundShadows::OnFrame() {
    if (AppSettings::instance->GodMode && input->Get(Key::L).wentDown)
        Bake();
    FollowCarried();
}

/// The shadows of what is carried would stay behind until it is put down.
void GroundShadows::FollowCarried() {
    // More would take too long for one frame.
    constexpr std::size_t Most = 12;
    constexpr float JustPressed = 0.002f;
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    // Once nothing is carried any more, -1 stands for no state of the draft, so `AreOld` holds and
    // the next `Look` bakes the shadows where the things now are.
    if (!thing || !thing->IsCarried()) {
        // Where it was put back, nothing has changed.
        if (std::exchange(areCarried, false))
            changesBaked = -1;
        return;
    }
    // How far a thing has come from the place in its record, which is kept in the table's own
    // space.
    const auto wayOf = [&](const EditorActor& one) {
        return one.transform.Position() - table->transform.PointToWorld(one.Thing().actor.Position);
    };
    if (areCarried || wayOf(*thing).Length() < JustPressed)
        return;
    // Noted before the option is asked, so that the end of the carrying is noticed in any case.
    areCarried = true;
    const ThingGroup group = thing->Group();
    if (!EditorOptions::instance->Now().autoBakeLights)
        return;
    if (group.size() <= Most)
        for (const Ref<EditorActor>& one : group) {
            // The shadow lies where the thing was: a box that now begins at 5 and has moved by 2
            // is cleared from 3.
            const Bounds now = one->Reach();
            object.Get<TextureGenerator>()->TakeShadowOf({now.low - wayOf(*one), now.high - wayOf(*one)});
        }
    // What is being baked may have them still.
    if (group.size() > Most || !baking.IsDone()) {
        // `Bake` does nothing while a baking runs, so that one has to be stopped first.
        baking.Stop();
        Bake();
    }
}

void GroundShadows::Open() {
    Clear();
    isNew = false;
    // Saved shadows count as fitting the map as it was opened.
    changesBaked = MapDraft::instance->Changes();
    const MapRecords::World& map = MapDraft::instance->Map();
    if (!network->Room().IsMaster() || map.terrain.shadowMapFileNameL.empty())
        return Bake();
    table->left->LoadShadowMap(map.UID, map.terrain.shadowMapFileNameL);
    table->right->LoadShadowMap(map.UID, map.terrain.shadowMapFileNameR);
    // Whoever lost the room had no land any more to bake them on. By then the things are there.
    constexpr float Soon = 1;
    Delay(Soon, &GroundShadows::Bake);
}

void GroundShadows::Clear() {
    // First the baking stops, or it could go on writing to the shadows that are cleared here.
    baking.Stop();
    for (const Ref<TerrainGenerator>& half : {table->left, table->right})
        half->SetShadowMap({});
}

void GroundShadows::FollowRecord(const std::string& part) {
    if (part != "terrain/size")
        return;
    // They lay on another land. By then the things have followed.
    constexpr float Soon = 1;
    Clear();
    // Several new sizes within a second lead to one baking, a second after the last.
    CancelDelays(&GroundShadows::Bake);
    Delay(Soon, &GroundShadows::Bake);
}

bool GroundShadows::AreOld() const {
    return changesBaked != MapDraft::instance->Changes() || !baking.IsDone();
}

void GroundShadows::Look() {
    // Whoever goes on shaping sees new ones now and then, and the last ones at once.
    constexpr int MostLooks = 6;
    const int changes = MapDraft::instance->Changes();
    // Changes that go on are baked at the sixth look, after about three seconds; once two looks
    // find the same count, at once. The count is stored before anything can return, so it keeps up
    // while the option is off.
    const bool rests = std::exchange(changesSeen, changes) == changes;
    if (!EditorOptions::instance->Now().autoBakeLights || !AreOld() || (!rests && ++looks < MostLooks))
        return;
    looks = 0;
    Bake();
}

void GroundShadows::Bake() {
    if (baking.IsDone())
        baking = Start(BakeNow());
}

void GroundShadows::CatchUp() {
    if (!AreOld())
        return;
    baking.Stop();
    changesBaked = MapDraft::instance->Changes();
    object.Get<TextureGenerator>()->BakeLights();
    isNew = true;
    Baked.Raise();
}

Routine GroundShadows::BakeNow() {
    // Noted before the work, not after it: what changes meanwhile leaves the shadows old, and a
    // later `Look` bakes again.
    changesBaked = MapDraft::instance->Changes();
    co_await object.Get<TextureGenerator>()->BakeInTurns();
    isNew = true;
    Baked.Raise();
}

void GroundShadows::AddPictures(SavedPictures& pictures) const {
    // The mark stays until another map is opened, so each later saving gets the pictures too.
    if (!isNew)
        return;
    for (const bool isLeft : {true, false})
        if (const TextureAsset& shade = (isLeft ? table->left : table->right)->shadowTex; !shade.IsNone())
            pictures.Add(isLeft ? "terrain/shadowMapFileNameL" : "terrain/shadowMapFileNameR", shade.Read());
}
