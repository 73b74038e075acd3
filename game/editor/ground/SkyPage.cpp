/*
 * Ties the controls of the page to the environment and music of the map's record. A control writes
 * its part through the draft, and the draft's signal leads back to Show, which sets the controls
 * from the record as a whole. Selectors work by index, so their titles are filled in the order of
 * the choices, and the same index finds the value when one is picked.
 */
#include "game/editor/ground/SkyPage.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Slider.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/foundation/language/LocalizationManager.h"

namespace {

template <class T>
void Change(const std::string& part, const T& value) {
    MapDraft::instance->Change(part, value);
}

/// The nearest one, since a map may hold any number.
int IndexOf(const std::vector<SkyPage::Choice>& choices, float value) {
    // The values must be texts of numbers here, since `stof` throws on others. With choices of 0,
    // 0.01 and 0.03, a record that says 0.012 shows the second.
    const auto apart = [&](const SkyPage::Choice& choice) {
        return std::abs(std::stof(choice.value) - value);
    };
    // Of two that are equally near the first wins, and an empty list gives 0.
    return int(std::ranges::min_element(choices, {}, apart) - choices.begin());
}

void FillChoices(Selector& selector, const std::vector<SkyPage::Choice>& choices) {
    std::vector<std::string> titles;
    for (const SkyPage::Choice& choice : choices)
        titles.push_back(LocalizationManager::GetText(choice.title));
    selector.SetTitles(titles);
}

}  // namespace

void SkyPage::Choice::Describe(ClassOf<Choice>& it) {
    it.Field("title", &Choice::title);
    it.Field("value", &Choice::value);
}

void SkyPage::Describe(ClassOf<SkyPage>& it) {
    it.Field("skies", &SkyPage::skies);
    it.Field("horizon", &SkyPage::horizon);
    it.Field("fog", &SkyPage::fog);
    it.Field("shadows", &SkyPage::shadows);
    it.Field("calmMusic", &SkyPage::calmMusic);
    it.Field("combatMusic", &SkyPage::combatMusic);
    it.Field("horizonWidth", &SkyPage::horizonWidth);
    it.Field("horizonHeight", &SkyPage::horizonHeight);
    it.Field("sun", &SkyPage::sun);
    it.Field("ambient", &SkyPage::ambient);
    it.Field("horizons", &SkyPage::horizons);
    it.Field("fogs", &SkyPage::fogs);
    it.Field("shadowKinds", &SkyPage::shadowKinds);
    it.Field("calmTracks", &SkyPage::calmTracks);
    it.Field("combatTracks", &SkyPage::combatTracks);
    it.Method("ResetLight", &SkyPage::ResetLight);
}

void SkyPage::OnCreated() {
    skies->Pressed.Add(*this, &SkyPage::SetSky);
    horizon->Changed.Add(*this, &SkyPage::SetHorizon);
    horizonWidth->Changed.Add(*this, &SkyPage::SetHorizonScale);
    horizonHeight->Changed.Add(*this, &SkyPage::SetHorizonScale);
    fog->Changed.Add(*this, &SkyPage::SetFog);
    shadows->Changed.Add(*this, &SkyPage::SetShadows);
    sun->Changed.Add(*this, &SkyPage::SetSun);
    ambient->Changed.Add(*this, &SkyPage::SetAmbient);
    calmMusic->Changed.Add(*this, &SkyPage::SetCalmMusic);
    combatMusic->Changed.Add(*this, &SkyPage::SetCombatMusic);
    MapDraft::instance->Changed.Add(*this, &SkyPage::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &SkyPage::ShowTitles);
}

void SkyPage::OnEnabled() {
    // The cards stand in the order of `skies`, by which SetSky turns the number of a pressed card
    // into a name.
    skies->Fill(LandAround::instance->skies, [](SceneObject& card, const std::string& name) {
        card.SetName(name);
        card.Get<Picture>()->SetPicture("sky-" + name + ".jpg");
    });
    ShowTitles();
}

void SkyPage::ShowTitles() {
    FillChoices(*horizon, horizons);
    FillChoices(*fog, fogs);
    FillChoices(*shadows, shadowKinds);
    FillChoices(*calmMusic, calmTracks);
    FillChoices(*combatMusic, combatTracks);
    // The part does not matter to Show, which sets everything anew.
    Show("");
}

void SkyPage::Show(const std::string&) {
    // Changes of the draft also arrive while the page is hidden. They can be passed over, because
    // OnEnabled shows the record afresh.
    if (!IsOn())
        return;
    const MapRecords::World& map = MapDraft::instance->Map();
    const MapRecords::WorldEnvironment& around = map.environment;
    const std::vector<std::string>& names = LandAround::instance->skies;
    const auto sky = std::ranges::find(names, around.skyBoxName);
    // With -1 no card stands for a sky that the list lacks.
    skies->Choose(sky == names.end() ? -1 : int(sky - names.begin()));
    const auto place = std::ranges::find(horizons, around.LandscapeName, &Choice::value);
    // Any other name shows level land, the first of them.
    horizon->ShowIndex(place == horizons.end() ? 0 : int(place - horizons.begin()));
    const bool hasHorizon = around.biome != "Space";
    // In space there is no horizon to choose. Its two sizes need more than that: a landscape whose
    // name starts with "Mountain".
    horizon->SetUsable(hasHorizon);
    horizonWidth->SetValue(around.LandscapeScale.x);
    horizonHeight->SetValue(around.LandscapeScale.y);
    for (const Ref<Slider>& size : {horizonWidth, horizonHeight})
        size->SetUsable(hasHorizon && around.LandscapeName.starts_with("Mountain"));
    fog->ShowIndex(IndexOf(fogs, around.fogDensity));
    // Two flags make three choices: 0 for `sunShadows`, 1 for `sunNoShadows`, 2 for neither. Where
    // a record has both, the first counts.
    shadows->ShowIndex(around.sunShadows ? 0 : around.sunNoShadows ? 1 : 2);
    // A negative number means that the record sets no strength of its own, as ResetLight leaves
    // it. The slider then stands at 1, and so does the one below.
    sun->SetValue(around.sunLightIntensity < 0 ? 1 : around.sunLightIntensity);
    ambient->SetValue(around.ambientIntensity < 0 ? 1 : around.ambientIntensity);

    // What is heard, also where the record names none, or has another name for it.
    const auto track = [&](const std::vector<Choice>& tracks, const std::string& name) {
        // Names are compared by the track they lead to, so two names for one track find the same
        // choice. Where nothing matches, the first is shown.
        const auto found = std::ranges::find(tracks, TrackOf(name),
                                             [&](const Choice& choice) { return TrackOf(choice.value); });
        return found == tracks.end() ? 0 : int(found - tracks.begin());
    };
    const LandAround& land = *LandAround::instance;
    calmMusic->ShowIndex(track(calmTracks, map.calmMusic.empty() ? land.defaultCalmMusic : map.calmMusic));
    combatMusic->ShowIndex(
        track(combatTracks, map.combatMusic.empty() ? land.defaultCombatMusic : map.combatMusic));
}

std::string SkyPage::TrackOf(const std::string& music) const {
    const std::vector<MapPresentation::Music>& known = LandAround::instance->music;
    const auto found = std::ranges::find(known, music, &MapPresentation::Music::name);
    // A name that is not known gives an empty text, which is no error for the comparison in Show.
    return found == known.end() ? "" : found->track.name;
}

void SkyPage::SetSky(int number) {
    Change("environment/skyBoxName", LandAround::instance->skies.at(std::size_t(number)));
}

void SkyPage::SetHorizon(int index) {
    // Each has a size of its own.
    Change("environment/LandscapeScale", Vector3::One);
    // The name comes after the scale, so that the new horizon does not stand in the record with
    // the stretch of the old one.
    Change("environment/LandscapeName", horizons.at(std::size_t(index)).value);
}

void SkyPage::SetHorizonScale(float) {
    // Width serves for both x and z, to keep the horizon as deep as it is wide: a width of 2 and a
    // height of 0.5 give {2, 0.5, 2}.
    const float across = horizonWidth->Value();
    Change("environment/LandscapeScale", Vector3{across, horizonHeight->Value(), across});
}

void SkyPage::SetFog(int index) {
    Change("environment/fogDensity", std::stof(fogs.at(std::size_t(index)).value));
}

void SkyPage::SetShadows(int index) {
    // Both flags are written each time, or an old one would remain beside the new. Index 2 clears
    // the two of them.
    Change("environment/sunShadows", index == 0);
    Change("environment/sunNoShadows", index == 1);
}

void SkyPage::SetSun(float value) {
    Change("environment/sunLightIntensity", value);
}

void SkyPage::SetAmbient(float value) {
    Change("environment/ambientIntensity", value);
}

void SkyPage::ResetLight() {
    // Below zero stands for "not set", which Show turns into 1 on the slider while the record
    // keeps the -1.
    SetSun(-1);
    SetAmbient(-1);
}

void SkyPage::SetCalmMusic(int index) {
    Change("calmMusic", calmTracks.at(std::size_t(index)).value);
}

void SkyPage::SetCombatMusic(int index) {
    Change("combatMusic", combatTracks.at(std::size_t(index)).value);
}
