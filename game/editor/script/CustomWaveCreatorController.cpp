/*
 * Shows one wave of the `WaveKeeper` and turns each control into a change of it. The controls
 * don't alter what is shown by hand: they give the keeper a new wave or list, and its `Changed`
 * calls `Show`, which sets all panels anew. What is only a matter of view, such as the chosen
 * place, the kind of cards and whether copies are offered, is kept here and set before the keeper
 * is called. `OnCreated` must have found the keeper before anything else runs.
 */
#include "game/editor/script/CustomWaveCreatorController.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/objects/Create.h"
#include "engine/panels/Line.h"
#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Selector.h"
#include "engine/text/Strings.h"
#include "game/editor/script/WaveKeeper.h"
#include "game/editor/script/WaveNumber.h"
#include "game/editor/things/EditorOptions.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/waves/CustomWaves.h"

namespace {

/// The record of a stage takes about so many at each difficulty.
constexpr int MostWritten = 60;
// Has to agree with the pages of `waveButtons`, as the page to open is worked out from it: the
// tenth wave has index 9 and is on page 1, the first on page 0.
constexpr int WavesInARow = 9;

/// By their places on the selector, with the key of what each means.
enum SpawnMode { MostlyOneWay, AllWays, InTurn };
// Indexed by `SpawnMode`, so its order must be that of the enum.
struct {
    const char *sign, *tip;
} constexpr SpawnModes[] = {
    {"attack-move", "WaveByOneWay"}, {"converge", "WaveByAllWays"}, {"patrol", "WaveInTurn"}};

// `isEvenSpawn` must be asked first: `ChooseSpawnMode` also writes the override and a ratio of -1
// for `InTurn`, which would otherwise read as `AllWays`.
SpawnMode SpawnModeOf(const Wave& wave) {
    if (wave.isEvenSpawn)
        return InTurn;
    return wave.mainAttackOverride && wave.mainAttackRatio < 0 ? AllWays : MostlyOneWay;
}

// Looks in both lists, whatever `isBoss` says of the kind, since a wave may have it in either.
bool HasEnemy(const Wave& wave, const CustomWaveCreatorController::Enemy& enemy) {
    return Contains(wave.enemyTypes, enemy.kind) || FindIn(wave.bossTypes, &WaveBoss::enemyType, enemy.kind);
}

// The button keeps the key as its name, and only its text is translated.
void FillWithNames(List& buttons, const std::vector<std::string>& names) {
    buttons.Fill(names, [](SceneObject& button, const std::string& name) {
        button.SetName(name);
        button.Get<Text>()->SetText(LocalizationManager::GetText(name));
    });
}

}  // namespace

void CustomWaveCreatorController::Enemy::Describe(ClassOf<Enemy>& it) {
    it.Field("kind", &Enemy::kind);
    it.Field("title", &Enemy::title);
    it.Field("picture", &Enemy::picture);
    it.Field("isBoss", &Enemy::isBoss);
    it.Field("isUnit", &Enemy::isUnit);
}

void CustomWaveCreatorController::Beginning::Describe(ClassOf<Beginning>& it) {
    it.Field("title", &Beginning::title);
    it.Field("waves", &Beginning::waves);
}

void CustomWaveCreatorController::Describe(ClassOf<CustomWaveCreatorController>& it) {
    using Self = CustomWaveCreatorController;
    it.Field("enemies", &Self::enemies);
    it.Field("enemyCard", &Self::enemyCard);
    it.Field("enemyCards", &Self::enemyCards);
    it.Field("columnsOfAliens", &Self::columnsOfAliens);
    it.Field("columnsOfUnits", &Self::columnsOfUnits);
    it.Field("waveName", &Self::waveName);
    it.Field("aliensButton", &Self::aliensButton);
    it.Field("unitsButton", &Self::unitsButton);
    it.Field("waveButtons", &Self::waveButtons);
    it.Field("createButton", &Self::createButton);
    it.Field("deleteButton", &Self::deleteButton);
    it.Field("numbers", &Self::numbers);
    it.Field("spawnMode", &Self::spawnMode);
    it.Field("alwaysRun", &Self::alwaysRun);
    it.Field("templates", &Self::templates);
    it.Field("copyButton", &Self::copyButton);
    it.Field("editWavePanel", &Self::editWavePanel);
    it.Field("copyPanel", &Self::copyPanel);
    it.Field("templateButtons", &Self::templateButtons);
    it.Field("otherButtons", &Self::otherButtons);
    it.Field("replaceTitle", &Self::replaceTitle);
    it.Field("beginTitle", &Self::beginTitle);
    it.Field("othersTitle", &Self::othersTitle);
    it.Field("playedInstead", &Self::playedInstead);
}

void CustomWaveCreatorController::OnCreated() {
    keeper = object.GetAbove<WaveKeeper>(Inactive::Include);
    keeper->Changed.Add(*this, &CustomWaveCreatorController::Show);
    // Keeps the same wave chosen when one before it goes: with 4 chosen and 2 removed, it becomes
    // 3. If the chosen one itself goes, the index stays and means the next wave, or by
    // `ShownIndex` the last.
    keeper->Removed.Add(*this, [this](int place) { currentIndex -= place < currentIndex; });

    waveButtons->Pressed.Add(*this, &CustomWaveCreatorController::SelectWave);
    createButton->Pressed.Add(*this, &CustomWaveCreatorController::CreateWave);
    deleteButton->Pressed.Add(*this, &CustomWaveCreatorController::DeleteWave);
    aliensButton->Pressed.Add(*this, [this] { SetUpAliesKeltarsUI(false); });
    unitsButton->Pressed.Add(*this, [this] { SetUpAliesKeltarsUI(true); });
    // `number` is captured by value because the handler outlives this loop. The inner function may
    // refer to it, as `Edit` calls it at once.
    for (const Ref<WaveNumber>& number : numbers)
        number->Chosen.Add(*this, [this, number] { Edit([&](Wave& wave) { number->WriteTo(wave); }); });
    spawnMode->Changed.Add(*this, &CustomWaveCreatorController::ChooseSpawnMode);
    alwaysRun->Pressed.Add(
        *this, [this] { Edit([](Wave& wave) { wave.alwaysRunOverride = !wave.alwaysRunOverride; }); });
    copyButton->Pressed.Add(*this, [this] {
        isCopying = !isCopying;
        Show();
    });
    templateButtons->Pressed.Add(*this, [this](int place) { PreloadWaves(templates.at(place).title); });
    // The list is asked for again at the press, so its places must be those that `ShowCopies`
    // filled the buttons by.
    otherButtons->Pressed.Add(*this, [this](int place) { ReplaceWaves(keeper->Others().at(place).waves); });
    MakeCards();
}

void CustomWaveCreatorController::OnFirstFrame() {
    // Titles and names are put together from translated texts in `Show`, so another language needs
    // all of it done again.
    LocalizationManager::OnLanguageChanged->Add(*this, &CustomWaveCreatorController::Show);
    Show();
}

// `Show` only works out `title`; it gets onto the page here.
void CustomWaveCreatorController::OnFrame() {
    // The heading of a page is also translated by itself.
    if (waveName->Get() != title)
        waveName->SetText(title);
}

// Makes one card for each enemy in the same order, as `ShowWave` uses one index for `cards` and
// `enemies`. It may run only once, or the cards would be doubled. The handlers refer to the
// elements of `enemies`, so that list must not change afterwards.
void CustomWaveCreatorController::MakeCards() {
    for (const Enemy& enemy : enemies) {
        SceneObject& card = *Create(*enemyCard, {.parent = enemyCards});
        card.SetName(enemy.kind);
        card.Get<Picture>()->SetPicture(enemy.picture.name);
        card.Get<LocalizedTip>()->Explain(enemy.title);
        card.FindChild("Boss")->SetActive(enemy.isBoss);
        card.Get<Button>()->Pressed.Add(*this, [this, &enemy] { ToggleEnemy(enemy); });
        cards.push_back(card.Get<Button>());
    }
}

// ---- What is shown

int CustomWaveCreatorController::ShownIndex() const {
    // `currentIndex` may be past the end while a new wave is on its way; the last one is shown
    // until then. With 3 waves and an index of 3 this gives 2, and with none it gives -1. The size
    // is made an int first, so that taking 1 from 0 can't wrap around.
    return std::min(currentIndex, int(keeper->Waves().size()) - 1);
}

// Points into the keeper's list, so it shouldn't be kept across a change of the waves.
const Wave* CustomWaveCreatorController::Shown() const {
    return keeper->Waves().empty() ? nullptr : &keeper->Waves()[std::size_t(ShownIndex())];
}

// An empty list has nothing to edit, so the copies are shown then even if nobody asked for them.
// That also keeps `ShowWave` from being called without a wave.
void CustomWaveCreatorController::Show() {
    const bool isEmpty = !Shown(), areCopiesShown = isEmpty || isCopying;
    title = LocalizationManager::GetText(isEmpty ? "Waves" : "Wave") +
            (isEmpty ? "" : " " + std::to_string(ShownIndex() + 1));
    for (const Ref<Button>& button : {aliensButton, unitsButton, deleteButton, copyButton})
        button->SetUsable(!isEmpty);
    // With 59 waves one more can be made, with 60 the button is off.
    createButton->SetUsable(std::ssize(keeper->Waves()) < MostWritten);
    copyButton->SetSelected(areCopiesShown);
    editWavePanel->SetActive(!areCopiesShown);
    copyPanel->SetActive(areCopiesShown);
    ShowWaveButtons();
    if (areCopiesShown)
        ShowCopies();
    else
        ShowWave();
}

// Marks the chosen wave and opens its page, but only if another index is shown than last time.
// `lastShown` begins at -1, which is also the index in an empty list, so no page is opened before
// there is a wave.
void CustomWaveCreatorController::ShowWaveButtons() {
    std::vector<bool> haveEnemies;
    for (const Wave& wave : keeper->Waves())
        haveEnemies.push_back(HasEnemies(wave));
    // The flags were gathered before and are captured by value, so the buttons can be filled
    // without looking into the waves again.
    waveButtons->Fill(int(haveEnemies.size()), [haveEnemies](SceneObject& button, int place) {
        button.SetName("Wave " + std::to_string(place + 1));
        button.Get<Text>()->SetText(std::to_string(place + 1));
        // An empty one is left out of the match.
        button.Get<Text>()->SetColour(haveEnemies[std::size_t(place)] ? "text" : "warning");
    });
    // An empty name means that nothing is played instead, and the line is hidden. Otherwise it is
    // the key of a difficulty, translated before it goes into the sentence.
    const std::string instead = keeper->PlayedInstead();
    playedInstead->object.SetActive(!instead.empty());
    playedInstead->SetText(Replaced(LocalizationManager::GetText("WavesPlayedInstead"), "$DIFFICULTY$",
                                    LocalizationManager::GetText(instead)));
    waveButtons->Choose(ShownIndex());
    // Whoever turns the pages isn't called back by what others change.
    if (std::exchange(lastShown, ShownIndex()) != ShownIndex())
        waveButtons->OpenPage(ShownIndex() / WavesInARow);
}

// Needs a wave to be there; `Show` sees to that.
void CustomWaveCreatorController::ShowWave() {
    const Wave& wave = *Shown();
    aliensButton->SetSelected(!showsUnits);
    unitsButton->SetSelected(showsUnits);
    enemyCards->Get<Grid>()->columns = showsUnits ? columnsOfUnits : columnsOfAliens;
    for (std::size_t place = 0; place < cards.size(); ++place) {
        // All cards get their mark, also those of the kind that is hidden now, so none keeps the
        // mark of an earlier wave.
        const bool isThere = HasEnemy(wave, enemies[place]);
        cards[place]->object.SetActive(enemies[place].isUnit == showsUnits);
        cards[place]->SetSelected(isThere);
        cards[place]->object.FindChild("Check")->SetActive(isThere);
    }
    for (const Ref<WaveNumber>& number : numbers)
        number->Show(wave);
    const auto& [sign, tip] = SpawnModes[SpawnModeOf(wave)];
    spawnMode->ShowIndex(SpawnModeOf(wave));
    spawnMode->object.Get<Text>()->SetIcon(sign);
    spawnMode->object.Get<LocalizedTip>()->Explain(tip);
    alwaysRun->SetSelected(wave.alwaysRunOverride);
    const Ref<EditorOptions> options = EditorOptions::instance;
    // Only the editor's options can hide this button. Where there are none, it is seen.
    alwaysRun->object.SetActive(!options || options->Now().advancedMode);
}

// The buttons are in the order of `templates` and of `Others()`, which the handlers of a press
// rely on to find the list that is meant.
void CustomWaveCreatorController::ShowCopies() {
    std::vector<std::string> names;
    for (const Beginning& each : templates)
        names.push_back(each.title);
    FillWithNames(*templateButtons, names);
    names.clear();
    for (const WaveManagerConfig& other : keeper->Others())
        names.push_back(other.Difficulty);
    FillWithNames(*otherButtons, names);
    othersTitle->SetActive(!names.empty());
    // The same buttons replace the waves or begin the list, so just one of these two titles is
    // seen.
    replaceTitle->SetActive(Shown());
    beginTitle->SetActive(!Shown());
}

// ---- What is changed

void CustomWaveCreatorController::SelectWave(int number) {
    // The cards of units come up only if the wave has units and no aliens. A mixed or empty wave
    // opens with the aliens.
    currentIndex = number;
    isCopying = false;
    if (const Wave* wave = Shown())
        showsUnits =
            std::ranges::any_of(enemies,
                                [&](const Enemy& enemy) { return enemy.isUnit && HasEnemy(*wave, enemy); }) &&
            std::ranges::none_of(enemies,
                                 [&](const Enemy& enemy) { return !enemy.isUnit && HasEnemy(*wave, enemy); });
    Show();
}

// The new wave's place is set before it is added, so that it is the one shown once the keeper
// reports it. With 3 waves the index becomes 3 and the name "Wave 4". It starts with 5 of the
// first enemy, so `enemies` must not be empty.
void CustomWaveCreatorController::CreateWave() {
    currentIndex = int(keeper->Waves().size());
    isCopying = showsUnits = false;
    keeper->Add({.name = "Wave " + std::to_string(currentIndex + 1),
                 .enemyTypes = {enemies.front().kind},
                 .enemiesToSpawn = 5,
                 .secondsBetweenEnemies = 3});
}

// The index isn't touched here: the handler of `Removed` and the limit in `ShownIndex` put it
// right.
void CustomWaveCreatorController::DeleteWave() {
    if (Shown())
        keeper->Remove(ShownIndex());
}

void CustomWaveCreatorController::SetUpAliesKeltarsUI(bool keltars) {
    showsUnits = keltars;
    isCopying = false;
    Show();
}

// A title that isn't among the templates, or a text that can't be read as waves, leaves the waves
// as they are.
void CustomWaveCreatorController::PreloadWaves(const std::string& difficulty) {
    const Beginning* chosen = FindIn(templates, &Beginning::title, difficulty);
    if (!chosen)
        return;
    const std::string text = Game::Current()->content.ReadText(chosen->waves);
    if (const std::optional<WaveManagerConfig> config = WaveManagerConfig::LoadFromJSON(text))
        ReplaceWaves(config->waves);
}

// The view goes back to the first wave before the keeper is called, as the page is drawn anew from
// these two when it reports the change.
void CustomWaveCreatorController::ReplaceWaves(const std::vector<Wave>& waves) {
    currentIndex = 0;
    isCopying = false;
    keeper->Replace(waves);
}

// Every change of a single wave goes this way: a copy is altered and handed over whole, as the
// keeper's own is only read here. `change` is called before this returns, so it may refer to the
// caller's variables. Without a wave nothing happens.
void CustomWaveCreatorController::Edit(const std::function<void(Wave&)>& change) {
    if (!Shown())
        return;
    Wave wave = *Shown();
    change(wave);
    keeper->Change(ShownIndex(), wave);
}

// Takes the kind out if the wave has it, and otherwise adds it to the list that `isBoss` tells. A
// number of 0 is raised to 1, so that the added kind isn't there with nobody to spawn; a 5 stays
// 5. Taking a kind out leaves the numbers alone.
void CustomWaveCreatorController::ToggleEnemy(const Enemy& enemy) {
    Edit([&](Wave& wave) {
        if (HasEnemy(wave, enemy)) {
            // The game's own waves have some kinds in either list.
            std::erase(wave.enemyTypes, enemy.kind);
            std::erase_if(wave.bossTypes, [&](const WaveBoss& boss) { return boss.enemyType == enemy.kind; });
        } else if (enemy.isBoss) {
            wave.bossTypes.push_back({enemy.kind});
            wave.bossesToSpawn = std::max(wave.bossesToSpawn, 1);
        } else {
            wave.enemyTypes.push_back(enemy.kind);
            wave.enemiesToSpawn = std::max(wave.enemiesToSpawn, 1);
        }
    });
}

// Writes the fields that `SpawnModeOf` reads, all of them each time, so nothing is left of the
// mode before. `AllWays` becomes no even spawn, an override and a ratio of -1; `MostlyOneWay` has
// no override and gets the usual ratio of a new `Wave` back.
void CustomWaveCreatorController::ChooseSpawnMode(int mode) {
    Edit([&](Wave& wave) {
        wave.isEvenSpawn = mode == InTurn;
        wave.mainAttackOverride = mode != MostlyOneWay;
        wave.mainAttackRatio = mode == MostlyOneWay ? Wave().mainAttackRatio : -1;
        wave.mainAttackIndex = -1;
    });
}
