#include "game/match/MatchRoster.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"

namespace {

/// Without teams players are sides of their own, by their colours; those of bots come after them.
constexpr int PlayerSides = 8;
/// Far more than a match has: the count is a property that any player can write.
constexpr int MostBots = 255;

struct BotLook {
    const char* avatar;
    std::vector<const char*> heads;
};

const BotLook BotLooks[] = {{"Soldier", {"Head05_Mesh", "Head07_Mesh", "Head08_Mesh"}},
                            {"Android", {"Head01_Mesh", "Head02_Mesh", "Head03_Mesh", "Head04_Mesh"}}};

}  // namespace

void MatchRoster::Describe(ClassOf<MatchRoster>& it) {
    it.Field("playerSpawnLocationsA", &MatchRoster::playerSpawnLocationsA);
    it.Field("playerSpawnLocationsB", &MatchRoster::playerSpawnLocationsB);
    it.Remote("RefreshPlayersTeams", &MatchRoster::RefreshPlayersTeams, From::Anyone);
    it.Remote("SetBotZelvorCharacterNetworked", &MatchRoster::SetBotZelvorCharacterNetworked, From::Master);
}

void MatchRoster::SetNewPlayerConfig(const RoomPlayer& player) const {
    const AppSettings& settings = *AppSettings::instance;
    const KnownRoom& room = network->Room();
    const int colourIndex = AppSettings::GetPlayerIndexColor(room, player);
    const Colour colour = settings.PlayerColour(colourIndex);
    const int team = settings.IsPlayingInTeams() ? AppSettings::GetPlayerTeamIndex(room, player)
                     : settings.gameType == GameType::DeathMatch ? colourIndex
                                                                 : 0;
    ValueTable record{PlayerKeys::Team.Is(team), PlayerKeys::Health.Is(100), PlayerKeys::MaxHealth.Is(100),
                      PlayerKeys::Color.Is({colour.r, colour.g, colour.b}),
                      PlayerKeys::ColorIndex.Is(colourIndex)};
    for (const PlayerKey<int>& key :
         {PlayerKeys::Score, PlayerKeys::Deaths, PlayerKeys::Kills, PlayerKeys::PlayerName,
          PlayerKeys::Resources, PlayerKeys::GatheredResources, PlayerKeys::UnitsScore,
          PlayerKeys::StructuresScore, PlayerKeys::UpgradesScore, PlayerKeys::RepairesScore,
          PlayerKeys::RecylcesScore, PlayerKeys::FinalScore})
        record.insert(key.Is(0));
    if (player.number != room.Me().number) {
        network->Client().SetPlayerProperties(player.number, record);
        return;
    }
    if (settings.GameMode == AppSettings::GameNetWorkModeTypes::SinglePlayer)
        record.insert(PlayerKeys::ExpPoints.Is(settings.totalExpPoints));
    network->Client().SetMyProperties(record);
}

void MatchRoster::SetNewBotConfig(int botIndex, const ZelvorCharacter& botCharacter) {
    const KnownRoom& room = network->Room();
    // Never a number that is taken, though a player may have come since the bot was created.
    const int botId = std::max(botIndex - static_cast<int>(room.Players().size()), BotCount() + 1);
    const int team =
        AppSettings::instance->IsPlayingInTeams() ? AppSettings::GetBotTeamIndex(room) : botId + PlayerSides;
    const std::string name = DrawBotName();
    const BotLook& look = BotLooks[dice->Int(0, std::size(BotLooks))];
    network->Client().SetRoomProperties(
        {RoomKeys::BotCount.Is(botId), BotKeys::BotName.Is(botId, name), BotKeys::Kills.Is(botId, 0),
         BotKeys::Deaths.Is(botId, 0), BotKeys::Team.Is(botId, team), BotKeys::Health.Is(botId, 100),
         BotKeys::Score.Is(botId, 0), BotKeys::Avatar.Is(botId, look.avatar),
         BotKeys::AvatarHead.Is(botId, dice->Pick(look.heads)), BotKeys::BotIndex.Is(botId, botId),
         BotKeys::Color.Is(botId, Vector3::One), BotKeys::Resources.Is(botId, 0)});

    Call(To::AllBuffered, &MatchRoster::SetBotZelvorCharacterNetworked, name, team, botCharacter.id, botId);
    if (SoundManager::instance)
        SoundManager::instance->PlayConnectedToRoom();
}

void MatchRoster::RefreshPlayersTeamsBase() {
    Call(To::All, &MatchRoster::RefreshPlayersTeams);
}

int MatchRoster::BotCount() {
    return std::clamp(RoomKeys::BotCount.Read().value_or(0), 0, MostBots);
}

void MatchRoster::RefreshPlayersTeams() {
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>()) {
        const RoomPlayer* owner = network->Room().FindPlayer(character->ownerId);
        const auto team = owner ? PlayerKeys::Team.Of(*owner) : std::nullopt;
        if (!team)
            continue;
        character->teamId = *team;
        if (character->voiceManager)
            character->voiceManager->teamGroup = PlayerVoiceManager::GroupOf(*team);
    }
}

void MatchRoster::SetBotZelvorCharacterNetworked(const std::string& name, int team, int viewId, int botId) {
    const Ref<ZelvorCharacter> character = ZelvorCharacter::Find(viewId);
    if (!character || !character->isBot)
        return;
    character->actorName = CleanName(name);
    character->teamId = team;
    character->BotID = botId;
}

std::string MatchRoster::DrawBotName() {
    std::vector<std::string> names;
    for (const std::string& name : AppSettings::instance->botNames)
        names.push_back("BOT " + name);
    std::vector<std::string> unused = names;
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        std::erase(unused, character->actorName);
    return dice->Pick(unused.empty() ? names : unused);
}
