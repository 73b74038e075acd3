/*
 * Decides who takes part in a match and on which side: it gives each newcomer a colour and team,
 * holds players to their team once play is under way, and fills empty places with bots. The facts
 * live in room and player properties, which the methods read afresh, while characters carry copies
 * that remote calls bring up to date. What a returning player had comes from the MatchMemory on
 * the same object. Bots go from a timed routine through the player manager to SetNewBotConfig,
 * which numbers them, writes their record and names the character on the peers.
 */
#include "game/match/MatchRoster.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/time/Routine.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/MatchMemory.h"
#include "game/match/PlayerRecord.h"
#include "game/multiplayer/avatars/VS_PlayerManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/units/TalvecAISystem.h"
#include "game/world/WorldBuilder.h"

namespace {

/// Without teams players are sides of their own, by their colours; those of bots come after them.
constexpr int PlayerSides = 8;
/// Far more than a match has: the count is a property that any player can write.
constexpr int MostBots = 255;
// Players and bots together.
constexpr int MostParticipants = 8, ParticipantsOffline = 4;
// Also the measure for how often the button may be hidden: DisableStarButtonDelayNetworked waits
// four times this, 8 seconds, between two rounds.
constexpr float SecondsWithoutStartButton = 2;

// The heads belong to their avatar, so SetNewBotConfig draws a look first and then a head from
// that look's own list.
struct BotLook {
    const char* avatar;
    std::vector<const char*> heads;
};

const BotLook BotLooks[] = {{"Soldier", {"Head05_Mesh", "Head07_Mesh", "Head08_Mesh"}},
                            {"Android", {"Head01_Mesh", "Head02_Mesh", "Head03_Mesh", "Head04_Mesh"}}};

int Participants() {
    return static_cast<int>(network->Room().Players().size()) + MatchRoster::BotCount();
}

// Tries the colour from the player's old record, then the lowest free one. Others without a colour
// enter the set as -1, which matches none of 0 to 7. With 0, 1 and 3 taken a newcomer gets 2.
int ColourFor(const RoomPlayer& player, const ValueTable& before, const std::vector<ValueTable>& absent) {
    const KnownRoom& room = network->Room();
    std::set<int> taken;
    for (const auto& [number, other] : room.Players())
        if (number != player.number)
            taken.insert(PlayerKeys::ColorIndex.Of(other).value_or(-1));
    // Asked before the leavers' colours are added below, since a returning player's own record may
    // still be among them and would bar them from their own colour.
    if (const auto own = PlayerKeys::ColorIndex.In(before); own && !taken.contains(*own))
        return *own;
    // Where colours are sides, what the leavers have built is still on theirs.
    if (ModeNow().IsFreeForAll())
        for (const ValueTable& record : absent)
            taken.insert(PlayerKeys::ColorIndex.In(record).value_or(-1));
    for (int colour = 0; colour < PlayerSides; ++colour)
        if (!taken.contains(colour))
            return colour;
    // Reached only when all eight colours are taken, so the result may be one that somebody else
    // has.
    return AppSettings::GetPlayerIndexColor(room, player);
}

/// Where everybody fights alone.
int LonelySide(int colour) {
    // The aliens' team number is also a possible colour, and a player with it would count as one
    // of them. That colour's side becomes 8, which lies past the colours 0 to 7 and before the
    // first bot's 9.
    return colour == ZelvorActor::AlienTeam ? PlayerSides : colour;
}

// The side from before leaving comes first, then the one the player's properties still name, then
// the settings' choice. Values other than 0 and 1 are passed over, as they can stem from a mode
// without teams.
int SideFor(const RoomPlayer& player, const ValueTable& before) {
    if (const auto own = PlayerKeys::Team.In(before); own == 0 || own == 1)
        return *own;
    // Friends who play again stay together, unless theirs would be the larger side by two.
    const std::optional<int> last = PlayerKeys::Team.Of(player);
    const auto others = [&](int side) {
        return std::ranges::count_if(network->Room().Players(), [&](const auto& entry) {
            return entry.first != player.number && PlayerKeys::Team.Of(entry.second) == side;
        });
    };
    // The player is not in either count. With two others on each side they stay and make it 3 to
    // 2; with three on theirs and two opposite they would make it 4 to 2, so the settings choose.
    if ((last == 0 || last == 1) && others(*last) <= others(1 - *last))
        return *last;
    return AppSettings::GetPlayerTeamIndex(network->Room(), player);
}

/// The side that has more players and bots. Who has just come counts where they will be.
int LargerSide(const Ref<MatchMemory>& memory) {
    // Side 0 counts up and the other down, so a tie goes to side 0. A bot without a written team
    // counts for side 0 as well.
    int lead = 0;
    for (const auto& [number, player] : network->Room().Players()) {
        const ValueTable before = memory ? memory->RecordOf(player) : ValueTable();
        lead += PlayerKeys::Team.Of(player).value_or(SideFor(player, before)) == 0 ? 1 : -1;
    }
    for (int bot = 1; bot <= MatchRoster::BotCount(); ++bot)
        lead += BotKeys::Team.Of(bot).value_or(0) == 0 ? 1 : -1;
    return lead >= 0 ? 0 : 1;
}

// Inactive characters are searched too, so a bot that is switched off at the moment is still
// found. Null when no bot has the number.
Ref<ZelvorCharacter> FindBot(int botId) {
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>(Inactive::Include))
        if (character->isBot && character->BotID == botId)
            return character;
    return nullptr;
}

/// The bots' numbers have no gaps.
void Renumber(MatchRoster& roster, int botId, int free) {
    // Moves the record of one bot to another number by renaming its properties: for 12 to 3, what
    // begins with Bot12 begins with Bot3 afterwards. The digit check keeps bot 1 from picking up
    // the properties of bot 12.
    const std::string before = "Bot" + std::to_string(botId), now = "Bot" + std::to_string(free);
    ValueTable record;
    for (const auto& [name, value] : NetUtils::RoomProperties())
        if (name.starts_with(before) && !std::isdigit(static_cast<unsigned char>(name[before.size()])))
            record[now + name.substr(before.size())] = value;
    // The copied record still holds the old number as its value, so this entry has to be replaced
    // after the copying.
    record.insert_or_assign(BotKeys::BotIndex.Name(free), free);
    network->Client().SetRoomProperties(record);
    if (const Ref<ZelvorCharacter> bot = FindBot(botId))
        roster.SetBotZelvorCharacter(bot->actorName, bot->teamId, *bot, free);
}

Ref<SceneObject> FindStartButton() {
    const Ref<InGameMenuUIController> menu = FindFirst<InGameMenuUIController>();
    return menu ? menu->startButton : nullptr;
}

}  // namespace

void MatchRoster::Describe(ClassOf<MatchRoster>& it) {
    it.Event("PlayersListUpdated", &MatchRoster::PlayersListUpdated);
    // Two of these calls are open to anyone. This one limits its own frequency, and
    // RefreshPlayersTeams takes nothing from the caller but reads the properties again.
    it.Remote("DisableStarButtonDelayNetworked", &MatchRoster::DisableStarButtonDelayNetworked, From::Anyone);
    it.Remote("ShowNewBotConnectedNetworked", &MatchRoster::ShowNewBotConnectedNetworked, From::Master);
    it.Remote("RefreshPlayersTeams", &MatchRoster::RefreshPlayersTeams, From::Anyone);
    it.Remote("SetBotZelvorCharacterNetworked", &MatchRoster::SetBotZelvorCharacterNetworked, From::Master);
}

void MatchRoster::OnFirstFrame() {
    SeeWhoIsAlone();
    network->PlayerEntered.Add(*this, [this](const RoomPlayer&) { soloPlay = false; });
    network->PropertiesChanged.Add(*this, [this](int player, const ValueTable& changes) {
        if (!PlayerKeys::Team.IsIn(changes))
            return;
        HoldSide(player);
        RefreshPlayersTeams();
    });
    // Notes the sides of those already here, so that a later change has something to be compared
    // with.
    for (const auto& [number, player] : network->Room().Players())
        HoldSide(number);
    // The next level begins in the same room, but without these bots.
    if (const Ref<CoreSceneLoader> loader = CoreSceneLoader::instance)
        loader->LeavingWithRoom.Add(*this, [] { RoomKeys::BotCount.Clear(); });
    FillWithBots();
}

// Can turn single player on but never off; SetNewPlayerConfig does that when a second player is in
// the room. Bots count as company here.
void MatchRoster::SeeWhoIsAlone() {
    AppSettings& settings = *AppSettings::instance;
    soloPlay = Participants() <= 1;
    settings.isSinglePlayer = settings.isSinglePlayer || (soloPlay && *isOpenMission);
}

// ---- Players

void MatchRoster::UpdatePlayerList() {
    // The tag sits on an object at or below the character, and AddOnce keeps a character with
    // several tagged parts from being listed twice.
    players.clear();
    for (const Ref<SceneObject>& head : FindAllByTag("Player"))
        if (const Ref<ZelvorCharacter> character = head->GetAbove<ZelvorCharacter>())
            AddOnce(players, character);
    PlayersListUpdated.Raise();
}

void MatchRoster::UpdatePlayerListDelayed(int seconds) {
    Delay(static_cast<float>(seconds), &MatchRoster::UpdatePlayerList);
}

// Either learns a player's side or enforces it. Only the master enforces, only on others, and only
// when the match has run for more than 2 seconds: a change at 1.5 seconds is accepted and becomes
// the side to hold, one at 3 seconds is written back. Other peers just follow the properties, so
// whoever becomes master next already has the table.
void MatchRoster::HoldSide(int player) {
    // Changes from before the start may still be on their way.
    constexpr float SecondsToArrive = 2;
    const KnownRoom& room = network->Room();
    const RoomPlayer* changed = room.FindPlayer(player);
    if (!changed)
        return;
    const std::optional<int> team = PlayerKeys::Team.Of(*changed);
    const auto held = sides.find(player);
    const bool holds = room.IsMaster() && player != room.Me().number && held != sides.end() &&
                       GameControllerBase::IsRunning() &&
                       GameControllerBase::instance->gameDuration > SecondsToArrive;
    if (!holds) {
        if (team)
            sides[player] = *team;
    } else if (team != held->second) {
        // A cleared side is restored too, since an empty value differs from any number. When the
        // restored side arrives it equals the held one, so nothing more is sent.
        network->Client().SetPlayerProperties(player, {PlayerKeys::Team.Is(held->second)});
    }
}

int MatchRoster::MyTeam() {
    return PlayerKeys::Team.Of(network->Room().Me()).value_or(0);
}

// Puts together a player's starting properties from the side and colour chosen now, their old
// record and fresh defaults, and writes them in one go. The colour must be chosen first, because
// without teams the side follows from it.
void MatchRoster::SetNewPlayerConfig(const RoomPlayer& player) {
    AppSettings& settings = *AppSettings::instance;
    const KnownRoom& room = network->Room();
    if (room.Players().size() > 1)
        settings.isSinglePlayer = false;
    const Ref<MatchMemory> memory = object.Get<MatchMemory>();
    const ValueTable before = memory ? memory->RecordOf(player) : ValueTable();
    const int colourIndex =
        ColourFor(player, before, memory ? memory->RecordsOfAbsent() : std::vector<ValueTable>());
    const Colour colour = settings.PlayerColour(colourIndex);
    const int team = settings.IsPlayingInTeams() ? SideFor(player, before)
                     : ModeNow().IsFreeForAll()  ? LonelySide(colourIndex)
                                                 : 0;
    // The order of filling decides who wins, as insert and merge leave existing keys alone: the
    // side and colour chosen here stand above the old record, and that stands above the fresh
    // values.
    ValueTable record{PlayerKeys::Team.Is(team), PlayerKeys::Color.Is({colour.r, colour.g, colour.b}),
                      PlayerKeys::ColorIndex.Is(colourIndex)};
    // Who has been here before goes on with the same scores. Minerals are the player's own word.
    record.insert(before.begin(), before.end());
    // Must come after the old record went in and before the fresh one is merged, so that only the
    // old amount is dropped.
    record.erase(PlayerKeys::Resources.name);
    record.merge(FreshRecord());
    if (player.number != room.Me().number) {
        // Whatever they have said themselves on their way here.
        sides[player.number] = PlayerKeys::Team.In(record).value_or(team);
        // The side was noted before this write, so HoldSide measures incoming changes against what
        // was given here.
        network->Client().SetPlayerProperties(player.number, record);
        return;
    }
    if (settings.GameMode == AppSettings::GameNetWorkModeTypes::SinglePlayer)
        record.insert(PlayerKeys::ExpPoints.Is(settings.totalExpPoints));
    network->Client().SetMyProperties(record);
}

void MatchRoster::RefreshPlayersTeamsBase() {
    Call(To::All, &MatchRoster::RefreshPlayersTeams);
}

// Copies the side from the owner's properties to the characters on this peer. A character is left
// as it is when its owner is not in the room, has no side yet, or has one that is not meant for
// players. Without teams the voice group is 0 for everybody.
void MatchRoster::RefreshPlayersTeams() {
    const bool hasSides = AppSettings::instance->IsPlayingInTeams();
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>()) {
        const RoomPlayer* owner = network->Room().FindPlayer(character->ownerId);
        const auto team = owner ? PlayerKeys::Team.Of(*owner) : std::nullopt;
        if (!team || !MayCaller::IsForPlayers(*team))
            continue;
        character->teamId = *team;
        if (character->voiceManager)
            character->voiceManager->TeamChanged(hasSides ? PlayerVoiceManager::GroupOf(*team) : 0);
    }
}

void MatchRoster::DisableStartButtonDelay() {
    Call(To::All, &MatchRoster::DisableStarButtonDelayNetworked);
}

// Runs on each peer by its own real clock. After a call taken at second 10, further ones are
// dropped until second 18.
void MatchRoster::DisableStarButtonDelayNetworked() {
    // Who asked for it again and again would keep the match from ever beginning.
    constexpr float SecondsBetween = 4 * SecondsWithoutStartButton;
    const Clock& clock = Game::Current()->clock;
    static PerGame<double> next{0};
    if (!clock.HasReachedReal(*next))
        return;
    // Looked up before the next time is set, so a call that finds no button does not use up the
    // interval.
    const Ref<SceneObject> button = FindStartButton();
    if (!button)
        return;
    *next = clock.RealNow() + SecondsBetween;
    button->SetActive(false);
    Delay(SecondsWithoutStartButton, &MatchRoster::ShowStartButton);
}

// Searches again instead of keeping the button, because the menu may have gone during the delay.
void MatchRoster::ShowStartButton() {
    if (const Ref<SceneObject> button = FindStartButton())
        button->SetActive(true);
}

// ---- Bots

int MatchRoster::BotCount() {
    // A missing count reads as 0, -3 becomes 0 and 4000 becomes 255, which also bounds the loops
    // that run over the bots.
    return std::clamp(RoomKeys::BotCount.Read().value_or(0), 0, MostBots);
}

void MatchRoster::FillWithBots() {
    const AppSettings& settings = *AppSettings::instance;
    if (!settings.IsPlayingInVersusMode() || !settings.fillPvPWithBots || !PlaceRules::Here().allowsBots)
        return;
    // With a world builder the bots wait for its map; otherwise they can start at once.
    if (WorldBuilder::instance)
        WorldBuilder::instance->OnMapCreatedEvent.Add(*this, &MatchRoster::AddBotDelayed);
    else
        AddBotDelayed();
}

void MatchRoster::AddBotDelayed() {
    if (network->Room().IsMaster())
        Start(AddBotWithDelay());
}

// Adds one bot a second and counts afresh each time, so a player who comes meanwhile takes a place
// from the bots. Leaving the room, a scene being loaded or a full match ends the routine for good.
Routine MatchRoster::AddBotWithDelay() {
    while (true) {
        co_await Seconds(1);
        const RoomClient& client = network->Client();
        // Online the room's maximum counts, but no more than 8: a room for 10 is filled to 8.
        // Offline one player gets three bots.
        const int wanted = client.IsOnline() ? network->Room().Options().maximum : ParticipantsOffline;
        if (!client.IsInRoom() || network->IsLoadingScene() ||
            Participants() >= std::min(wanted, MostParticipants))
            co_return;
        AddBot();
    }
}

bool MatchRoster::HasRoomForBot() {
    return Participants() < MostParticipants;
}

// Passes the count of players and bots together, from which SetNewBotConfig takes the players off
// again.
void MatchRoster::AddBot() {
    const Ref<VS_PlayerManager> manager = FindFirst<VS_PlayerManager>();
    if (manager && HasRoomForBot())
        manager->NewBot(Participants());
}

// Removes one bot and closes the gap in the numbers. With teams it takes the newest bot of the
// larger side, or simply the newest when that side has none.
void MatchRoster::DestroyBot() {
    const int newest = BotCount();
    if (!network->Room().IsMaster() || newest == 0)
        return;
    int leaver = newest;
    if (AppSettings::instance->IsPlayingInTeams()) {
        const int side = LargerSide(object.Get<MatchMemory>());
        while (leaver > 0 && BotKeys::Team.Of(leaver) != side)
            --leaver;
        leaver = leaver > 0 ? leaver : newest;
    }
    // The leaving bot must go before the renumbering, or two bots would share a number and the
    // search could find the wrong one.
    if (const Ref<ZelvorCharacter> bot = FindBot(leaver))
        network->Destroy(bot->object);
    if (leaver != newest)
        Renumber(*this, newest, leaver);
    // Lowered last, when the numbers below are filled: if bot 2 of four leaves, bot 4 becomes 2
    // and the count 3. What is still written under 4 is then beyond the count.
    RoomKeys::BotCount.Write(newest - 1);
    soloPlay = Participants() <= 1;
}

// Takes away at most one bot for each call, so it has to be called for each player who comes.
void MatchRoster::DestroyBotWhenPlayerConnected() {
    if (Participants() > network->Room().Options().maximum)
        DestroyBot();
}

// Turns the index into a bot number. With two players and one bot, index 3 gives max(3 - 2, 1 + 1)
// = 2. Had a third player come meanwhile, the difference would be 0, and the count still leads to
// 2.
void MatchRoster::SetNewBotConfig(int botIndex, const ZelvorCharacter& botCharacter) {
    const KnownRoom& room = network->Room();
    // Never a number that is taken, though a player may have come since the bot was created.
    const int botId = std::max(botIndex - static_cast<int>(room.Players().size()), BotCount() + 1);
    // Without teams bot 1 gets side 9, bot 2 side 10 and so on, so no two bots are on the same
    // side.
    const int team =
        AppSettings::instance->IsPlayingInTeams() ? AppSettings::GetBotTeamIndex(room) : botId + PlayerSides;
    const std::string name = DrawBotName();
    const BotLook& look = BotLooks[dice->Int(0, std::size(BotLooks))];
    // The new count and the bot's record go into one write, so the count is not raised ahead of
    // the record it refers to.
    network->Client().SetRoomProperties(
        {RoomKeys::BotCount.Is(botId), BotKeys::BotName.Is(botId, name), BotKeys::Kills.Is(botId, 0),
         BotKeys::Deaths.Is(botId, 0), BotKeys::Team.Is(botId, team), BotKeys::Health.Is(botId, 100),
         BotKeys::Score.Is(botId, 0), BotKeys::Avatar.Is(botId, look.avatar),
         BotKeys::AvatarHead.Is(botId, dice->Pick(look.heads)), BotKeys::BotIndex.Is(botId, botId),
         BotKeys::Color.Is(botId, Vector3::One), BotKeys::Resources.Is(botId, 0)});

    SetBotZelvorCharacter(name, team, botCharacter, botId);
    Call(To::All, &MatchRoster::ShowNewBotConnectedNetworked, name);
    if (SoundManager::instance && room.Players().size() > 1)
        SoundManager::instance->PlayConnectedToRoom();
}

// The call is buffered so that those who join later get it too. For a renumbered bot it is sent
// again, and the later call overwrites what the earlier one set.
void MatchRoster::SetBotZelvorCharacter(const std::string& name, int team,
                                        const ZelvorCharacter& botCharacter, int botId) {
    Call(To::AllBuffered, &MatchRoster::SetBotZelvorCharacterNetworked, name, team, botCharacter.id, botId);
}

// A view that is gone or belongs to a player's character is ignored, so this cannot rename a
// player.
void MatchRoster::SetBotZelvorCharacterNetworked(const std::string& name, int team, int viewId, int botId) {
    const Ref<ZelvorCharacter> character = ZelvorCharacter::Find(viewId);
    if (!character || !character->isBot)
        return;
    character->actorName = CleanName(name);
    character->teamId = team;
    character->BotID = botId;
    // The body keeps a side of its own, which has to match the character's; it may be inactive at
    // this time.
    if (const auto body = character->object.GetBelow<TalvecAISystem>(Inactive::Include))
        body->teamId = team;
    soloPlay = false;
}

void MatchRoster::ShowNewBotConnectedNetworked(const std::string& name) {
    if (const Ref<PlayerHUDController> hud = FindFirst<PlayerHUDController>())
        hud->ShowPlayerConnected(CleanName(name));
}

// The prefix is added before the comparison because characters carry the full name. When all names
// are in use one is drawn a second time.
std::string MatchRoster::DrawBotName() {
    std::vector<std::string> names;
    for (const std::string& name : AppSettings::instance->botNames)
        names.push_back("BOT " + name);
    std::vector<std::string> unused = names;
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        std::erase(unused, character->actorName);
    return dice->Pick(unused.empty() ? names : unused);
}
