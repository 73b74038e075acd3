/*
 * Draws the players of the lobby and the kind of its room. The class keeps no state of its own:
 * whatever changes in the room, among its players or in the language leads to Show, which reads
 * everything from the network again.
 */
#include "game/menu/multiplayer/LobbyRoster.h"

#include "engine/network/Network.h"
#include "engine/panels/Line.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/ShortName.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/PasswordCheck.h"

namespace {

// A fourth player brings the second column, and names are then cut to 11 letters instead of 20.
constexpr std::size_t RowsThatFit = 3;
// More stand in two columns, and in smaller letters.
constexpr float SizeInColumns = 44;
constexpr int LettersInRow = 20, LettersInColumns = 11;

// The order of the tests matters: offline comes before all else, and a room with a password is
// called that even if it is private too. Tags are taken out of the room's name because this text
// is shown with markup, as the lock sign needs it.
std::string KindOfRoom() {
    const KnownRoom& room = network->Room();
    if (!network->Client().IsOnline())
        return LocalizationManager::GetText("Offline");
    if (PasswordCheck::IsProtected())
        return "<icon=lock>" + LocalizationManager::GetText("With password");
    if (*CorePhotonLauncher::isPrivate)
        return LocalizationManager::GetText("Private") + ": " + WithoutTags(room.Name());
    return LocalizationManager::GetText("Public");
}

// A player without a colour, or with an index outside the palette, gets the default tint. With 8
// colours the indices 0 to 7 are valid.
Tint ColourOf(const RoomPlayer& player) {
    const std::vector<Colour>& palette = AppSettings::instance->playerColors;
    const int index = PlayerKeys::ColorIndex.Of(player).value_or(-1);
    return index >= 0 && index < std::ssize(palette) ? Tint(palette[index]) : Tint();
}

}  // namespace

void LobbyRoster::Describe(ClassOf<LobbyRoster>& it) {
    it.Field("kindOfRoom", &LobbyRoster::kindOfRoom);
    it.Field("count", &LobbyRoster::count);
    it.Field("names", &LobbyRoster::names);
}

void LobbyRoster::OnFirstFrame() {
    network->RoomEntered.Add(*this, &LobbyRoster::Show);
    network->RoomLeft.Add(*this, &LobbyRoster::Show);
    network->RoomChanged.Add(*this, &LobbyRoster::Show);
    network->PlayerEntered.Add(*this, &LobbyRoster::Show);
    network->PlayerLeft.Add(*this, &LobbyRoster::Show);
    network->MasterChanged.Add(*this, &LobbyRoster::Show);
    network->PropertiesChanged.Add(*this, &LobbyRoster::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &LobbyRoster::Show);
    Show();
}

void LobbyRoster::Show() {
    const KnownRoom& room = network->Room();
    kindOfRoom->SetText(KindOfRoom());
    // Three players in a room for eight give "3/8". Offline there is nothing to count.
    count->SetText(network->Client().IsOnline()
                       ? std::to_string(room.Players().size()) + "/" + std::to_string(room.Options().maximum)
                       : "");
    const bool isCrowded = room.Players().size() > RowsThatFit;
    names->object.Get<Grid>()->columns = isCrowded ? 2 : 1;
    std::vector<RoomPlayer> players;
    for (const auto& [number, player] : room.Players())
        players.push_back(player);
    names->Fill(players, [isCrowded](SceneObject& line, const RoomPlayer& player) {
        // The sign is the first text and the nick the last, so a line needs at least one text.
        // Inactive ones are looked for too.
        const std::vector<Ref<Text>> texts = line.GetAllBelow<Text>(Inactive::Include);
        texts.front()->SetIcon(player.number == network->Room().Master() ? "star" : "player");
        // The nick is set as plain text, so that tags in it are not taken for markup.
        texts.back()->SetPlainText(ShortName(player.nick, isCrowded ? LettersInColumns : LettersInRow));
        texts.back()->SetSize(isCrowded ? SizeInColumns : 0);
        for (const Ref<Text>& text : texts)
            text->SetColour(ColourOf(player));
    });
}
