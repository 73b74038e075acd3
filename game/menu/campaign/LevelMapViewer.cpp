/*
 * Shows the miniature of one level at a time and makes each when it is first needed. `ShowMap` and
 * the opened page choose it through `Raise`, which sets `activeMap`. `OnFrame` then starts `Make`
 * if the miniature isn't whole, and lets it rise once it is. Hidden miniatures stay in
 * `miniatures` and can return without being made again. Whether one is whole is read from its last
 * child, which `Make` activates at its very end.
 */
#include "game/menu/campaign/LevelMapViewer.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/log/Log.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/GameScreen.h"
#include "engine/time/SideTask.h"
#include "engine/time/WorkShare.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/campaign/AssistantController.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/campaign/SinglePlayerMenuController.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

constexpr float SecondsToRise = 0.6f;

}  // namespace

void LevelMapViewer::Briefing::Describe(ClassOf<Briefing>& it) {
    it.Field("sceneName", &Briefing::sceneName);
    it.Field("clip", &Briefing::clip);
    it.Field("sawnAt", &Briefing::sawnAt);
}

void LevelMapViewer::Describe(ClassOf<LevelMapViewer>& it) {
    it.Field("briefings", &LevelMapViewer::briefings);
    it.Field("assistant", &LevelMapViewer::assistant);
    it.Field("length", &LevelMapViewer::length);
    it.Field("width", &LevelMapViewer::width);
    it.Field("aboveTable", &LevelMapViewer::aboveTable);
    it.Field("water", &LevelMapViewer::water);
    it.Method("ShowMap", &LevelMapViewer::ShowMap);
    it.Method("HideAllMaps", &LevelMapViewer::HideAllMaps);
}

void LevelMapViewer::OnFirstFrame() {
    // Nobody would see it.
    if (!gameScreen->photographer)
        return;
    // A map may have been chosen before the first frame, and must not be replaced.
    if (!activeMap)
        RaiseNextMission();
    MainMenuController::instance->SectionOpened.Add(*this, &LevelMapViewer::FollowPage);
    // Once by hand, for the section that was open before the line above listened.
    FollowPage();
}

void LevelMapViewer::RaiseNextMission() {
    if (const MatchSettings::LevelsData* next = MissionToWin())
        Raise(next->sceneName);
}

void LevelMapViewer::FollowPage() {
    const bool isAtHome = MainMenuController::instance->currentSection == MainMenuController::Section::Home;
    // At home a map that is already up stays. Elsewhere it stays only while a
    // `SinglePlayerMenuController` is found.
    if (isAtHome && !activeMap)
        RaiseNextMission();
    else if (activeMap && !isAtHome && !FindFirst<SinglePlayerMenuController>())
        HideAllMaps();
}

void LevelMapViewer::OnFrame() {
    if (!activeMap)
        return;
    // What was being made when the table was put away begins again.
    if (!IsWhole(*activeMap) && making.IsDone())
        making = Start(Make(activeMap));
    // The rise waits until all pieces are laid, so the player sees it from its start.
    if (!IsWhole(*activeMap) || risen >= 1)
        return;
    risen = std::min(1.0f, risen + Game::Current()->clock.RealFrameTime() / SecondsToRise);
    PlaceActiveMap();
}

void LevelMapViewer::PlaceActiveMap() {
    // Fast at first and slow at the end: halfway through, `eased` is 0.75, which gives a height of
    // -0.025 and a size of 0.825.
    const float eased = 1 - (1 - risen) * (1 - risen);
    activeMap->transform.SetLocalPlace({0, std::lerp(-0.1f, 0.0f, eased), 0}, {},
                                       Vector3::One * std::lerp(0.3f, 1.0f, eased));
}

void LevelMapViewer::ShowMap(const std::string& sceneName) {
    // Comes first because it also ends the old briefing, and after `Explain` it would cut off the
    // new one.
    HideAllMaps();
    Raise(sceneName);
    if (const Briefing* briefing = FindIn(briefings, &Briefing::sceneName, sceneName))
        assistant->Explain(briefing->clip);
}

void LevelMapViewer::Raise(const std::string& sceneName) {
    // A reference into the map, so the object created below is kept there for the next time.
    Ref<SceneObject>& miniature = miniatures[sceneName];
    if (!miniature)
        miniature = CreateEmpty(sceneName, {.parent = object});
    activeMap = miniature;
    activeMap->SetActive(true);
    // A miniature that was shown before rises anew too.
    risen = 0;
    PlaceActiveMap();
}

bool LevelMapViewer::IsWhole(const SceneObject& miniature) {
    // False for one that is still empty or is being laid.
    return !miniature.Children().empty() && miniature.Children().back()->IsActiveSelf();
}

Routine LevelMapViewer::Make(Ref<SceneObject> miniature) {
    // `Raise` names each miniature after its scene, so the name is enough to find the briefing.
    const std::string sceneName = miniature->Name();
    const Briefing* briefing = FindIn(briefings, &Briefing::sceneName, sceneName);
    const Miniature::Wish wish{.sceneName = sceneName,
                               .contentFolder = Game::Current()->content.PathOf(""),
                               .length = length,
                               .width = width,
                               .aboveTable = aboveTable,
                               .turn = object.transform.LocalRotation(),
                               .sawnAt = briefing ? briefing->sawnAt : 0,
                               .water = water};
    // All games of a program share the ranks of classes, which must not be found by two at once.
    std::ignore = TableOf<TerrainGenerator>().Rank();
    // The wish is captured by value, so the task doesn't depend on this routine's variables. The
    // task itself is shared because the condition below holds it too.
    const auto gathering = std::make_shared<SideTask<Miniature>>([wish] { return Miniature::Of(wish); });
    if (gameScreen->spreadsLoading)
        co_await Until([gathering] { return gathering->IsDone(); });
    Miniature made;
    try {
        made = gathering->Take();
    } catch (const std::exception& error) {
        // It stays empty, or each frame would begin it again.
        LogWarning("No miniature of " + sceneName + ": " + error.what());
    }

    // An earlier attempt may have stopped halfway, and its pieces would otherwise remain beside
    // the new ones.
    for (const Ref<SceneObject>& unfinished : miniature->Children())
        unfinished->Destroy();
    const Ref<SceneObject> hidden = CreateEmpty("Whole", {.parent = miniature});
    hidden->SetActive(false);
    // About 2 ms of laying in a frame; then the routine waits for the next one and begins a new
    // share.
    WorkShare share(std::chrono::milliseconds(2));
    std::vector<Ref<SceneObject>> objects;
    for (Miniature::Piece& piece : made.pieces) {
        // `above` is the index of an earlier piece, so parents must come before their children in
        // the list, and each piece must add exactly one object. Pieces without one hang under the
        // hidden root.
        objects.push_back(Lay(piece, piece.above ? objects[*piece.above] : hidden));
        if (gameScreen->spreadsLoading && share.IsUsed()) {
            co_await NextFrame();
            share.Renew();
        }
    }
    // This has to stay the last step: it shows all pieces at once and makes `IsWhole` true.
    hidden->SetActive(true);
}

Ref<SceneObject> LevelMapViewer::Lay(Miniature::Piece& piece, const Ref<SceneObject>& above) {
    const Ref<SceneObject> laid = CreateEmpty(piece.name, {.parent = above});
    laid->transform.SetLocalPlace(piece.position, piece.rotation, piece.scale);
    // A piece with neither model nor mesh still gets its object, which can place the pieces below
    // it.
    if (piece.model) {
        Model& model = *laid->Add<Model>();
        static_cast<ModelLook&>(model) = *piece.model;
        static_cast<Dress&>(model) = piece.dress;
    } else if (piece.mesh) {
        BuiltMesh& built = *laid->Add<BuiltMesh>();
        // The mesh is moved out, so a piece can be laid only once.
        built.Edit() = std::move(*piece.mesh);
        static_cast<Dress&>(built) = piece.dress;
    }
    return laid;
}

void LevelMapViewer::HideAllMaps() {
    // Only deactivated, not destroyed. `activeMap` is emptied in the same step, so `OnFrame` has
    // nothing left to do.
    if (const Ref<SceneObject> shown = std::exchange(activeMap, nullptr))
        shown->SetActive(false);
    assistant->EndBriefing();
}
