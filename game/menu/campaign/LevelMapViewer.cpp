#include "game/menu/campaign/LevelMapViewer.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/GameScreen.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/campaign/AssistantController.h"
#include "game/menu/campaign/LandCut.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/campaign/ModelsOnLand.h"
#include "game/menu/campaign/SinglePlayerMenuController.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

constexpr float SecondsToRise = 0.6f;
/// How wide the picture of rock lies on the sides.
constexpr float RockSize = 0.3f;

/// What is far away, too small to be seen, or no part of the place.
bool IsLeftOutOfMiniatures(const SceneObject& group) {
    return std::ranges::count(std::initializer_list<std::string_view>{"Match", "Horizon", "Litter"},
                              group.Name());
}

/// A copy of all of it, already built, since `LandCut` reads its heights.
TerrainGenerator& CopyGround(const SceneObject& ground, const Ref<SceneObject>& parent) {
    const TerrainGenerator& original = *ground.Get<TerrainGenerator>();
    SceneObject& copy = *CreateEmpty("Ground", {.parent = parent});
    copy.transform.SetLocalPlace(ground.transform.Position(), {}, Vector3::One);
    copy.Add<BuiltMesh>()->material = ground.Get<BuiltMesh>()->material;
    TerrainGenerator& terrain = *copy.Add<TerrainGenerator>();
    terrain.xSize = original.xSize;
    terrain.zSize = original.zSize;
    terrain.size = original.size;
    terrain.amplitude = original.amplitude;
    terrain.hasFineHeights = original.hasFineHeights;
    terrain.noiseTex = original.noiseTex;
    terrain.splatTex = original.splatTex;
    terrain.shadowTex = original.shadowTex;
    terrain.InitTerrain();
    return terrain;
}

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
    // Making it halts the game, which nobody sees behind the loading screen.
    if (!gameScreen->photographer)
        return;
    if (!activeMap)
        RaiseNextMission();
    MainMenuController::instance->SectionOpened.Add(*this, &LevelMapViewer::FollowPage);
    FollowPage();
}

void LevelMapViewer::RaiseNextMission() {
    if (const MatchSettings::LevelsData* next = MissionToWin())
        Raise(next->sceneName);
}

void LevelMapViewer::FollowPage() {
    const bool isAtHome = MainMenuController::instance->currentSection == MainMenuController::Section::Home;
    if (isAtHome && !activeMap)
        RaiseNextMission();
    else if (activeMap && !isAtHome && !FindFirst<SinglePlayerMenuController>())
        HideAllMaps();
}

void LevelMapViewer::OnFrame() {
    if (!activeMap || risen >= 1)
        return;
    risen = std::min(1.0f, risen + Game::Current()->clock.RealFrameTime() / SecondsToRise);
    const float eased = 1 - (1 - risen) * (1 - risen);
    activeMap->transform.SetLocalPlace({0, std::lerp(-0.1f, 0.0f, eased), 0}, {},
                                       Vector3::One * std::lerp(0.3f, 1.0f, eased));
}

void LevelMapViewer::ShowMap(const std::string& sceneName) {
    HideAllMaps();
    Raise(sceneName);
    if (const Briefing* briefing = FindIn(briefings, &Briefing::sceneName, sceneName))
        assistant->Explain(briefing->clip);
}

void LevelMapViewer::Raise(const std::string& sceneName) {
    Ref<SceneObject>& miniature = miniatures[sceneName];
    if (!miniature)
        miniature = MakeMiniature(sceneName);
    activeMap = miniature;
    activeMap->SetActive(true);
    risen = 0;
}

void LevelMapViewer::HideAllMaps() {
    if (const Ref<SceneObject> shown = std::exchange(activeMap, nullptr))
        shown->SetActive(false);
    assistant->EndBriefing();
}

Ref<SceneObject> LevelMapViewer::MakeMiniature(const std::string& sceneName) {
    const Ref<SceneObject> miniature = CreateEmpty(sceneName, {.parent = object});
    const std::vector<std::unique_ptr<SceneObject>> level = Game::Current()->scenes.Check(sceneName);
    const auto ground =
        std::ranges::find_if(level, [](const auto& each) { return each->Name() == "Ground"; });
    if (ground == level.end() || !(*ground)->Get<TerrainGenerator>())
        return miniature;

    const Ref<SceneObject> land = CreateEmpty("Land", {.parent = miniature});
    const TerrainGenerator& terrain = CopyGround(**ground, land);
    const LandCut cut(terrain);
    const auto [half, longest] = std::minmax({cut.Half().x, cut.Half().y});
    const float scale = std::min(length / longest, width / half) / 2;
    // With its long side to the player.
    const Quaternion turn = Quaternion::Euler(0, cut.Half().y > cut.Half().x ? 90 : 0, 0);
    const Vector3 low = (*ground)->transform.Position();
    const Vector3 middle = low + Vector3{float(terrain.xSize), 0, float(terrain.zSize)} * (terrain.size / 2);
    land->transform.SetLocalPlace(turn * middle * -scale, turn, Vector3::One * scale);

    const Vector3 up = (object.transform.LocalRotation() * turn).Inverse() * Vector3::Up;
    const Briefing* briefing = FindIn(briefings, &Briefing::sceneName, sceneName);
    BuiltMesh& top = *terrain.object.Get<BuiltMesh>();
    top.Edit() = cut.Top(briefing ? briefing->sawnAt : 0);
    top.SetFloat("tileSize", RockSize);
    BuiltMesh& sides = *CreateEmpty("Sides", {.parent = terrain.object})->Add<BuiltMesh>();
    sides.Edit() = cut.Sides(middle - low - up * (aboveTable / scale), up);
    sides.material = top.material;
    sides.SetFloat("tileSize", RockSize);
    const ModelsOnLand models(cut, middle, &terrain.object, water);
    for (const std::unique_ptr<SceneObject>& group : level)
        if (!IsLeftOutOfMiniatures(*group))
            models.Copy(*group);
    return miniature;
}
