/*
 * Turns one entry of a map list into what a tile or page shows: shortened words, a picture or the
 * sign for none, and icons for mode and award. `ShowMapTile` fills the tile's children with the
 * help of the other functions, while those for pages only return text. Nothing is kept here
 * between calls.
 */
#include "game/online/maps/MapTile.h"

#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Shortened.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapWords.h"

namespace {

/// Cut to one line of a tile, however wide its letters are.
void ShowName(Text& text, const std::string& name) {
    // Starts at 16 letters and drops one per try; 5 is the last try, and stays even if it still
    // wraps.
    constexpr int MostLetters = 16, FewestLetters = 4;
    constexpr float Room = 420;
    text.SetPlainText("W");
    // One letter gives the height to compare with; the loop then replaces it.
    const float oneLine = text.Wanted(Room).y;
    int letters = MostLetters;
    do
        text.SetPlainText(Shortened(name, letters));
    while (--letters > FewestLetters && text.Wanted(Room).y > oneLine);
}

}  // namespace

void ShowMapTile(SceneObject& tile, const wsMapInfo& map, MapPictures& pictures) {
    tile.SetName(map.MapName);
    ShowName(*tile.Get<Text>(), WordsOfMap(map.MapId, map.MapName));
    ShowMapPicture(*tile.Get<Picture>(), pictures.Find(map.MapId));
    tile.FindChild("Mode")->Get<Text>()->SetIcon(SignOfMode(map));
    const Ref<SceneObject> award = tile.FindChild("Award");
    award->SetActive(!SignOfAward(map).empty());
    award->Get<Text>()->SetIcon(SignOfAward(map));
}

void ShowMapPicture(Picture& picture, const std::shared_ptr<const Image>& image) {
    picture.object.FindChild("No picture")->SetActive(!image);
    picture.SetEnabled(bool(image));
    // Set without an image too, so a tile that is filled again doesn't keep the last map's
    // picture.
    picture.SetImage(image);
}

std::string TitleOnPage(const wsMapInfo& map) {
    return Shortened(WordsOfMap(map.MapId, map.MapName), 30);
}

std::string DescriptionOnPage(const wsMapInfo& map) {
    return Shortened(WordsOfMap(map.MapId, map.Description), 120);
}

std::string ModeOnPage(const wsMapInfo& map) {
    // The web service doesn't tell which of these maps are escorts.
    const bool isOfMany = map.MapType == NameOf(GameType::Protect);
    // A map that isn't on this device keeps the type that the service told.
    const std::optional<MapRecords::World> here = isOfMany ? FindMap(map.MapId) : std::nullopt;
    return LocalizationManager::GetText(here ? here->gameplayParameters.NameOfMode(map.MapType)
                                             : map.MapType);
}

std::string SignOfMode(const wsMapInfo& map) {
    const ModeTraits* mode = ModeCalled(map.MapType);
    // A type that is no known mode gets the first mode's icon.
    return (mode ? *mode : AllModes().front()).icon;
}

std::string SignOfAward(const wsMapInfo& map) {
    constexpr int FewRatings = 10;
    // The size is checked because "10" also sorts between "1" and "5". With "3", 11 ratings give
    // "award-3" and 10 give nothing.
    const bool isKnown = map.Awards.size() == 1 && map.Awards >= "1" && map.Awards <= "5";
    return isKnown && map.NumRatings > FewRatings ? "award-" + map.Awards : "";
}
