/*
 * Keeps a player's team and status line in step across the peers. The first frame takes the team
 * from the owner's properties in the room, and later changes arrive as remote calls. The methods
 * ending in Base send to all, and the receiving ones check whether the call concerns this copy.
 */
#include "game/spares/flags/ZelvorPlayer.h"

#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Drawn.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/MasterClientController.h"

void ZelvorPlayer::Describe(ClassOf<ZelvorPlayer>& it) {
    it.Field("MaxHealth", &ZelvorPlayer::MaxHealth);
    it.Field("playerTeam", &ZelvorPlayer::playerTeam);
    it.Field("IKModel", &ZelvorPlayer::IKModel);
    it.Field("simpleAvatarParts", &ZelvorPlayer::simpleAvatarParts);
    it.Field("gameStatusText", &ZelvorPlayer::gameStatusText);
    it.Remote("ChangePlayerTeam", &ZelvorPlayer::ChangePlayerTeam, From::Owner);
    it.Remote("SetGameStatusText", &ZelvorPlayer::SetGameStatusText, From::Master);
}

// The letter wins over the number, where 0 is team A and any other is B; with neither, the
// template's team stays. The listener and the health are set first, so they work without a network
// view too.
void ZelvorPlayer::OnFirstFrame() {
    MasterClientController::Announced->Add(*this, &ZelvorPlayer::SetGameSatusTextBase);
    Health = MaxHealth;
    const Ref<NetworkView> view = object.Get<NetworkView>();
    if (!view)
        return;
    const auto& players = network->Room().Players();
    if (const auto owner = players.find(view->Owner()); owner != players.end()) {
        if (const std::optional<std::string> letter = PlayerKeys::TeamLetter.Of(owner->second))
            ChangePlayerTeam(*letter, view->Owner());
        else if (const std::optional<int> number = PlayerKeys::Team.Of(owner->second))
            playerTeam = number == 0 ? Team::A : Team::B;
    }
    if (!IsMine())
        return;
    for (const Ref<Drawn>& part : simpleAvatarParts)
        part->SetEnabled(false);
    if (IKModel)
        IKModel->SetActive(false);
}

void ZelvorPlayer::ChangePlayerTeamBase(const std::string& team, int player) {
    Call(To::All, &ZelvorPlayer::ChangePlayerTeam, team, player);
}

// A number other than the owner's leaves the team as it is.
void ZelvorPlayer::ChangePlayerTeam(const std::string& team, int player) {
    if (player == object.Get<NetworkView>()->Owner())
        playerTeam = team == "A" ? Team::A : Team::B;
}

// Sends one call for each player in the scene. Each call reaches every peer, but only the peer
// that owns that player shows the line. The call is taken from the master alone.
void ZelvorPlayer::TellAll(const std::string& text) {
    for (const Ref<ZelvorPlayer>& player : FindAll<ZelvorPlayer>())
        player->SetGameSatusTextBase(text);
}

void ZelvorPlayer::SetGameSatusTextBase(const std::string& text) {
    Call(To::All, &ZelvorPlayer::SetGameStatusText, text);
}

void ZelvorPlayer::SetGameStatusText(const std::string& text) {
    constexpr float SecondsShown = 3;
    constexpr std::size_t LongestText = 200;
    // Texts of more than 200 bytes are dropped whole, and the line already shown stays.
    if (!IsMine() || !gameStatusText || text.size() > LongestText)
        return;
    gameStatusText->SetPlainText(LocalizationManager::GetText(text));
    gameStatusText->object.SetActive(!text.empty());
    // Without this, an earlier text's delay would clear a newer one: a text sent 2 seconds after
    // another would vanish after 1 second instead of 3.
    CancelDelays(&ZelvorPlayer::ClearStatus);
    // The search is in the text as sent, not in its translation, so it works in every language.
    if (text.find("Paused") == std::string::npos)
        Delay(SecondsShown, &ZelvorPlayer::ClearStatus);
}

void ZelvorPlayer::ClearStatus() {
    SetGameStatusText("");
}
