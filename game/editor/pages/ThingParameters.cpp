/*
 * Answers which settings a thing of the map has in a given mode, and turns the text of a supply
 * crate into words and back. `ChoicesOf` lists the details that a kind can have, from fixed names
 * or from the tables in the settings, and `ShowChoice` puts one of them on a row. The `detail` of
 * a choice is what belongs in the crate's text, while its title is only for show.
 */
#include "game/editor/pages/ThingParameters.h"

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

bool HasTemplate(const std::string& name) {
    return Game::Current()->content.Templates().contains(name);
}

}  // namespace

bool HasTeam(const MapThing& thing, const std::string& mode) {
    // These two have a team in every mode; player spawns have one only where the mode is known and
    // played in teams.
    if (thing.actor.Type == "Tower" || thing.actor.Type == "TeleportPad")
        return true;
    const ModeTraits* traits = ModeCalled(mode);
    return thing.list == MapThing::List::PlayerSpawns && traits && traits->sides == ModeTraits::Sides::Teams;
}

bool HasStage(const MapThing& thing, const std::string& mode) {
    using enum MapThing::List;
    if (mode == "Domination")
        return thing.list == Targets || thing.list == EnemySpawns;
    // In these three modes things of all lists but the ones named here have a stage; in the modes
    // that are left, none has.
    return Contains<std::string>({"Protect", "Supremacy", "Survival"}, mode) &&
           thing.list != StandardActors && thing.list != NetworkActors && thing.list != StartPoint;
}

const std::vector<std::string> AlienRestrictions{
    "",           "NoFlying",   "NoTerrestrial", "NoBoss",        "NoBossesAndNoFlying", "OnlyScorpio",
    "OnlyDragon", "OnlyRanged", "OnlyMelee",     "OnlyCorruptor", "OnlyReaver"};

// ---- Supply crates

CrateWords CrateWords::FromText(const std::string& text) {
    CrateWords crate;
    std::vector<std::string> words = Split(text, ',');
    // The last word is taken off first, as the detail may be missing: in "Minerals,True" the
    // "True" would else be read as the detail. A text without it, such as "Minerals", leaves
    // `floats` false.
    if (!words.empty() && (words.back() == "True" || words.back() == "False")) {
        crate.floats = words.back() == "True";
        words.pop_back();
    }
    if (!words.empty() && !words[0].empty())
        crate.kind = words[0];
    if (words.size() > 1)
        crate.detail = words[1];
    return crate;
}

std::string CrateWords::Text() const {
    // An empty detail leaves out its comma as well, as in "Minerals,False", so that `FromText`
    // finds no detail there.
    return kind + (detail.empty() ? "" : "," + detail) + (floats ? ",True" : ",False");
}

// A kind without details, such as "Minerals", gets an empty list.
std::vector<CrateWords::Choice> CrateWords::ChoicesOf(const std::string& kind) {
    const AppSettings& settings = *AppSettings::instance;
    constexpr int Collector = 11;
    std::vector<Choice> choices;
    if (kind == "PowerUp")
        for (const std::string& powerUp : {"Invisibility", "IncreasedDamage"})
            choices.push_back({powerUp, LocalizationManager::GetText(powerUp)});
    if (kind == "Weapon")
        for (const WeaponsConfiguration::WeaponData& weapon : settings.weaponConfig.weapons)
            if (weapon.availableEditor && HasTemplate(weapon.prefab))
                choices.push_back({weapon.id, LocalizationManager::GetText(weapon.longName), weapon.icon});
    // A unit's number is kept as text, since `detail` is a string for all kinds. The three ids
    // named here are not offered even if they have a template.
    if (kind == "Unit")
        for (const StructureData& unit : settings.structuresConfig.structures)
            if (!Contains<int>({Collector, StructureData::BeaconId, StructureData::ExtractorId}, unit.id) &&
                HasTemplate(unit.prefab))
                choices.push_back(
                    {std::to_string(unit.id), LocalizationManager::GetText(unit.name), "", unit.picture});
    return choices;
}

void ShowChoice(SceneObject& row, const CrateWords::Choice& choice) {
    // The row itself is named by the detail; the title goes only into its text.
    row.SetName(choice.detail);
    const Ref<SceneObject> picture = row.FindChild("Picture");
    picture->SetActive(!choice.picture.empty());
    if (!choice.picture.empty())
        picture->Get<Picture>()->SetPicture(choice.picture);
    const Ref<Text> name = row.FindChild("Name")->Get<Text>();
    name->SetText(choice.title);
    name->SetIcon(choice.sign);
}
