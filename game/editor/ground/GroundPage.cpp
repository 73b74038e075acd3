/*
 * Turns presses on the land page into calls to the shared `GroundTool`, `MapDraft`, `GroundDraft`
 * and `EditorOptions`, and shows their state in its widgets. `OnCreated` subscribes once; from
 * then on `Chosen` leads to `ShowTool` and `Changed` to `ShowLand`, while `OnEnabled` brings the
 * page up to date. Resizing and rolling can ask for a second press within six seconds. Each of the
 * two closes the question of the other, so at most one is open.
 */
#include "game/editor/ground/GroundPage.h"

#include <memory>

#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Slider.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Materials.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/ground/OtherLand.h"
#include "game/editor/things/EditorOptions.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

using Kind = GroundJob::Kind;

/// How long an answer is waited for, in seconds.
constexpr float WaitsForAnswer = 6;

/// How it looks on the land, from some metres above.
std::shared_ptr<const Image> PictureOfLayer(const GroundLayer& layer) {
    constexpr int Side = 160;
    Image picture = layer.relief.Read(Side).Scaled(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            Pixel& pixel = picture.At(x, y);
            // Seen so small, the reliefs would all look alike.
            constexpr float Contrast = 2.2f;
            // This may leave the range from 0 to 1: a red of 204 is 0.8 and becomes 1.16, which
            // goes beyond `layer.colour`. Only the clamp in `mix` brings the result back before it
            // becomes a byte.
            const float high = 0.5f + (float(pixel.r) / 255 - 0.5f) * Contrast;
            const auto mix = [&](float deep, float colour) {
                return std::uint8_t(std::clamp(deep + (colour - deep) * high, 0.0f, 1.0f) * 255);
            };
            pixel = {mix(layer.deepColour.r, layer.colour.r), mix(layer.deepColour.g, layer.colour.g),
                     mix(layer.deepColour.b, layer.colour.b)};
        }
    return std::make_shared<const Image>(std::move(picture));
}

void SetTitle(LocalizationUIText& text, const std::string& key) {
    text.key = key;
    text.TranslateText();
}

}  // namespace

void GroundPage::Describe(ClassOf<GroundPage>& it) {
    it.Field("title", &GroundPage::title);
    it.Field("forceLabel", &GroundPage::forceLabel);
    it.Field("tools", &GroundPage::tools);
    it.Field("layers", &GroundPage::layers);
    it.Field("size", &GroundPage::size);
    it.Field("force", &GroundPage::force);
    it.Field("closeHoles", &GroundPage::closeHoles);
    it.Field("landSize", &GroundPage::landSize);
    it.Field("shadows", &GroundPage::shadows);
    it.Field("walkable", &GroundPage::walkable);
    it.Field("random", &GroundPage::random);
    it.Method("ChooseLayer", &GroundPage::ChooseLayer);
    it.Method("MendAll", &GroundPage::MendAll);
    it.Method("Roll", &GroundPage::Roll);
}

void GroundPage::OnCreated() {
    // The number of a button is its place in `GroundJob::All()`, so the list must hold a button
    // for every job, hidden ones too.
    tools->Pressed.Add(*this, [this](int job) { Take(GroundJob::All()[std::size_t(job)].name); });
    size->Changed.Add(*this, &GroundPage::SetSize);
    force->Changed.Add(*this, &GroundPage::SetForce);
    landSize->Changed.Add(*this, &GroundPage::SetLandSize);
    shadows->Changed.Add(*this, &GroundPage::SetShadows);
    walkable->Changed.Add(*this, &GroundPage::ShowWalkable);
    std::vector<std::string> sizes;
    // Titles count from 0 and sizes from 1: index 2 is size 3, here and in all methods below.
    // `Limits` reach from the middle to the rim, hence the doubling.
    for (int number = 1; number <= 5; ++number) {
        const Vector2 limits = MapRecords::WorldTerrain{.size = number}.Limits();
        sizes.push_back(
            Filled("Metres", std::to_string(int(2 * limits.x)) + " × " + std::to_string(int(2 * limits.y))));
    }
    landSize->SetTitles(sizes);
    GroundTool::instance->Chosen.Add(*this, &GroundPage::ShowTool);
    MapDraft::instance->Changed.Add(*this, &GroundPage::ShowLand);
}

// The answer would close what another page says.
void GroundPage::OnDisabled() {
    CancelDelays(&GroundPage::ShowLandSize);
    // With no size asked for, the `ShowLandSize` of the next `OnEnabled` finds no open question
    // and leaves the banner alone.
    askedSize = -1;
}

void GroundPage::OnEnabled() {
    ShowTool();
    ShowLand("");
    shadows->SetOn(EditorOptions::instance->Now().autoBakeLights);
    walkable->SetOn(EditorOptions::instance->Now().showWalkable);
    ForgetRoll();
    ShowLandSize();
}

// ---- The tool

void GroundPage::Take(std::string_view job, int layer) {
    GroundTool::instance->Choose(job, layer);
    const Ref<FPSController> flat = *FPSController::active;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (GroundTool::instance->IsResting() || (flat && flat->IsFromAbove()))
        return;
    // Whether it is held is asked again afterwards, since the selection need not have brought it
    // into the hand, and `prevItem` must not be given another item.
    if (!rig.HoldsMultitool())
        rig.SelectInventoryItem(std::string("Multi"));
    // It stays there when the menu closes.
    if (rig.HoldsMultitool())
        rig.prevItem = rig.MainHand()->heldItem;
}

void GroundPage::ShowTool() {
    GroundTool& tool = *GroundTool::instance;
    const GroundJob& job = tool.GetJob();
    SetTitle(*title, tool.IsResting() ? "Ground" : job.title);
    SetTitle(*forceLabel, job.asksForHeight ? "GroundHeight" : "Force");
    // The distance from the start of the table is the number of the button. It needs `GetJob` to
    // return an entry of that very table, not a copy.
    tools->Choose(int(&job - GroundJob::All().data()));
    int layer = 0;
    // `layer` only counts up while the job paints, as `&&` stops before it otherwise; then no
    // layer is marked.
    for (const Ref<SceneObject>& button : layers->Children())
        button->Get<Button>()->SetSelected(job.kind == Kind::Paint && layer++ == tool.layer);
    size->SetValue(tool.size);
    force->SetValue(tool.Force());
    size->SetUsable(job.IsBrush());
    force->SetUsable(job.IsBrush());
    closeHoles->SetActive(job.kind == Kind::Hole);
}

void GroundPage::ShowJobs() {
    const bool hasGround = MapDraft::instance->Map().environment.biome != "Space";
    tools->Fill(int(GroundJob::All().size()), [hasGround](SceneObject& button, int number) {
        const GroundJob& job = GroundJob::All()[std::size_t(number)];
        button.SetName(job.name);
        // The job that paints is hidden but not left out, or the numbers of all buttons behind it
        // would shift. The buttons of the layers choose it instead.
        button.SetActive(job.kind != Kind::Paint);
        button.Get<Text>()->SetIcon(job.sign);
        button.Get<Button>()->SetUsable(hasGround || !job.NeedsGround());
    });
}

// ---- The land

void GroundPage::ShowLand(const std::string& part) {
    // A hidden page misses nothing, as `OnEnabled` calls this again. A size that was asked for
    // here and has arrived keeps its state: index 2 equals size 3 less 1, so the player can go on
    // growing the land without a new question.
    if (!IsOn())
        return;
    const MapRecords::World& map = MapDraft::instance->Map();
    // What was taken back, or changed by others, ends the question.
    if (askedSize < 0 || (part == "terrain/size" && askedSize != map.terrain.size - 1))
        ShowLandSize();
    const bool hasGround = map.environment.biome != "Space";
    random->SetUsable(hasGround);
    for (const Ref<SceneObject>& button : layers->Children())
        button->Get<Button>()->SetUsable(hasGround);
    ShowJobs();
    // `exchange` stores the new biome and returns the old one, so the costly pictures are only
    // made when it differs. An empty biome can't be told from the initial value, and has them made
    // each time.
    if (std::exchange(shownBiome, map.environment.biome) != map.environment.biome || shownBiome.empty())
        ShowLayers();
}

void GroundPage::ShowLayers() {
    const std::vector<GroundLayer>& shown = materials->Get(LandAround::instance->Ground()).layers;
    std::size_t layer = 0;
    for (const Ref<SceneObject>& button : layers->Children())
        if (layer < shown.size())
            button->Get<Picture>()->SetImage(PictureOfLayer(shown[layer++]));
}

void GroundPage::SetLandSize(int index) {
    const MapRecords::World& map = MapDraft::instance->Map();
    ForgetRoll();
    CancelDelays(&GroundPage::ShowLandSize);
    // Another index than the one asked for is the "no". Once the player is sure, no question is
    // open, and another index is simply the next wish.
    if (IsAskingForSize() && index != askedSize)
        return ShowLandSize();
    const bool isAgain = std::exchange(askedSize, index) == index;
    // Whoever makes it ever larger is asked once, and again before hills lose detail.
    const bool isCoarser = OtherLand(map.terrain.size, index + 1).IsCoarser();
    const bool isHarmless = index >= map.terrain.size && !isCoarser;
    // From size 3, the arrow down gives index 1 and only asks. The selector is put back to index
    // 2, so the same arrow gives 1 again, which is the "yes", and the other gives 3, the "no".
    // Being sure lasts for further growth that isn't coarser, until `ShowLandSize` ends it.
    isSureOfSize = isAgain || (isSureOfSize && isHarmless) || map.environment.biome == "Space";
    // The arrow that says no may point beyond the last size.
    landSize->turns = !isSureOfSize;
    Delay(WaitsForAnswer, &GroundPage::ShowLandSize);
    if (isSureOfSize) {
        ContextualUIController::instance->DeactivateBanner();
        return ChangeLandSize(index + 1);
    }
    // The index stays at the present size while the words name the asked one, so that the next
    // arrow counts from where the land really is.
    landSize->ShowIndex(map.terrain.size - 1);
    landSize->object.Get<Text>()->SetText(landSize->TitleOf(index) + "?");
    ContextualUIController::instance->ShowBanner(
        LocalizationManager::GetText(isCoarser ? "LandIsCoarser" : "LandIsResized"), false);
}

void GroundPage::ChangeLandSize(int to) {
    // An open stroke belongs to the land of the old size, so it ends before the size changes.
    GroundDraft::instance->EndStroke();
    MapDraft::instance->Change("terrain/size", to);
}

void GroundPage::ShowLandSize() {
    // This has to come before the two fields are reset, as the answer is read from them. Without
    // an open question the banner may be somebody else's.
    if (IsAskingForSize())
        ContextualUIController::instance->DeactivateBanner();
    isSureOfSize = landSize->turns = false;
    askedSize = -1;
    landSize->ShowIndex(std::clamp(MapDraft::instance->Map().terrain.size, 1, 5) - 1);
}

void GroundPage::Roll() {
    if (!isSure) {
        isSure = true;
        ShowLandSize();
        SetTitle(*random->object.Get<LocalizationUIText>(), "Are you sure?");
        // `ForgetRoll` leaves its delay running. With presses at 0, 2 and 4 seconds, the delay of
        // the first would end the new question at 6 instead of 10.
        CancelDelays(&GroundPage::ForgetRoll);
        return Delay(WaitsForAnswer, &GroundPage::ForgetRoll);
    }
    GroundDraft::instance->EndStroke();
    // The seed is drawn once, here, and goes along in the dab: `GroundSheet` makes the same hills
    // from it wherever it is applied. A stroke of its own keeps it apart from brush touches.
    GroundDraft::instance->Touch({.kind = GroundDab::Kind::Roll, .number = dice->Int(0, 1 << 30)});
    GroundDraft::instance->EndStroke();
    ForgetRoll();
}

void GroundPage::ForgetRoll() {
    isSure = false;
    SetTitle(*random->object.Get<LocalizationUIText>(), "RandomLand");
}

void GroundPage::SetShadows(bool on) {
    // Nothing is baked here; `GroundShadows` reads the option at its next look.
    EditorOptions::instance->Set(&EditorOptions::Record::autoBakeLights, on);
}

void GroundPage::ShowWalkable(bool on) {
    EditorOptions::instance->Set(&EditorOptions::Record::showWalkable, on);
}
