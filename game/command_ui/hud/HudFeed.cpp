/*
 * Keeps short news as a queue of notices, each with an icon, a translated line and the time when
 * it ends. Post adds one, lets the oldest go if there are more than rows, and schedules
 * HideNotification, which removes what has run out. Both then redraw the rows from the queue by
 * index, so that later notices move up when earlier ones go. News of nests and larvae also goes to
 * the inherited banner.
 */
#include "game/command_ui/hud/HudFeed.h"

#include "engine/Game.h"
#include "engine/network/Network.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/ShortName.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/MatchRewards.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

constexpr const char *FriendColour = "#2FE0C0", *FoeColour = "#FF8F45", *FallenColour = "#FF6259";

const char* ColourOfSide(bool isFriend) {
    return isFriend ? FriendColour : FoeColour;
}

// Tags within the name are removed before the bold and colour tags are put around it. In the other
// order these would be lost too.
std::string NameIn(const std::string& colour, const std::string& name) {
    return "<b><color=" + colour + ">" + WithoutTags(ShortName(name)) + "</color></b>";
}

bool IsJapanese() {
    return AppSettings::instance->Language() == "ja";
}

std::string WhoDid(const std::string& who, const std::string& deedKey) {
    return who + (IsJapanese() ? " が " : " ") + LocalizationManager::GetText(deedKey);
}

// Japanese puts the verb last, so the order is killer, victim, deed, with a text of its own for
// the deed. Elsewhere the deed stands between the names.
std::string WhoKilled(const std::string& killer, const std::string& victim) {
    if (IsJapanese())
        return killer + "は " + victim + " " + LocalizationManager::GetText("You killed");
    return killer + " " + LocalizationManager::GetText("killed") + " " + victim;
}

}  // namespace

void HudFeed::Describe(ClassOf<HudFeed>& it) {
    it.Inherits<HudBanners>();
    it.Field("playerNotifications", &HudFeed::playerNotifications);
}

void HudFeed::ShowPlayerConnected(const std::string& name) {
    // Before the start, lobby and match list everybody on a panel, and the news would lie over its buttons.
    if (!GameControllerBase::IsRunning() && !PlaceRules::Here().isOnTable)
        return;
    Post("friend", NameIn(FriendColour, name) + LocalizationManager::GetText(" joining"));
}

void HudFeed::ShowPlayerDisconnected(const std::string& name) {
    Post("back", NameIn(FriendColour, name) + LocalizationManager::GetText(" left"));
}

void HudFeed::ShowTeamateDied(const std::string& name) {
    Post("warning", WhoDid(NameIn(FallenColour, name), "died"));
}

void HudFeed::ShowTeamateRevived(const std::string& name) {
    Post("health", WhoDid(NameIn(FriendColour, name), "revived"));
}

void HudFeed::ShowPlayerKilled(const std::string& name, bool isTeamMate) {
    Post("attack",
         WhoKilled(NameIn(FriendColour, network->Room().Me().nick), NameIn(ColourOfSide(isTeamMate), name)));
}

// Checks run from the general to the particular: nobody or oneself gives an empty name, and what
// isn't a character gives its translated kind. Only then are the room's players searched.
std::string HudFeed::NameOfKiller(int viewId) {
    const Ref<ZelvorActor> killer = ZelvorActor::Find(viewId);
    if (!killer || killer == ZelvorCharacter::Local())
        return "";
    if (!killer->object.Get<ZelvorCharacter>())
        return LocalizationManager::GetText(killer->actorName);
    for (const auto& [number, player] : network->Room().Players())
        if (PlayerKeys::CViewId.Of(player) == viewId)
            return player.nick;
    // A character whose view belongs to no player in the room, such as a bot, keeps its name
    // untranslated.
    return killer->actorName;
}

// An empty name means that there is nobody else to credit, so the line says only that this player
// died. Otherwise the killer's side picks the colour of the name, which shows a teammate's hit as
// such.
void HudFeed::ShowKiller(int playerId) {
    const std::string killer = NameOfKiller(playerId), me = network->Room().Me().nick;
    const Ref<ZelvorActor> body = ZelvorActor::Find(playerId);
    if (killer.empty())
        ShowTeamateDied(me);
    else
        Post("warning", WhoKilled(NameIn(ColourOfSide(body && body->IsOnLocalTeam()), killer),
                                  NameIn(FriendColour, me)));
}

void HudFeed::ShowNestFounded() {
    Announce("NestFounded", News::Bad, 4);
    Post("alien", LocalizationManager::GetText("NestFounded"), 30);
}

void HudFeed::ShowLarvaLeaves() {
    Announce("LarvaLeaves", News::Bad, 5);
    Post("alien", LocalizationManager::GetText("LarvaLeaves"), 30);
}

void HudFeed::ShowPrize(int minerals) {
    if (!MatchRewards::ArePaidHere())
        return;
    // Who has just pressed a base's button looks at that first.
    constexpr float UntilOneLooksUp = 7;
    Post("minerals", Filled("PrizeAfterMatch", LocalizationManager::GetNumber(minerals)), UntilOneLooksUp);
}

void HudFeed::ShowPictureSaved() {
    Post("save", LocalizationManager::GetText("Picture saved"));
}

void HudFeed::ShowOpponentIsMissing() {
    Post("opponent", LocalizationManager::GetText("WaitingForOpponent"));
}

// The earlier notice is found by its icon alone. Another kind of notice that used "edit" would be
// erased along with it.
void HudFeed::ShowPrecisionModeState(bool state) {
    // It is one or the other.
    std::erase_if(notices, [](const Notice& notice) { return notice.icon == "edit"; });
    Post("edit", LocalizationManager::GetText(state ? "PrecisionTipOn" : "PrecisionTipOff"));
}

void HudFeed::Post(std::string icon, std::string line, float seconds) {
    notices.push_back({std::move(icon), std::move(line), Game::Current()->clock.Now() + seconds});
    // One is added at a time, so removing one is enough. With four rows, a fifth notice pushes out
    // the first, even if that was posted for 30 seconds and has most of them left.
    if (notices.size() > playerNotifications.size())
        notices.pop_front();
    ShowRows();
    Delay(seconds, &HudFeed::HideNotification);
}

// Goes by the end time of each notice and not by which call this is. A row of 30 seconds thus
// outlasts later ones of three, and a call left over from a notice that was pushed out or replaced
// removes nothing before its time.
void HudFeed::HideNotification() {
    std::erase_if(notices,
                  [](const Notice& notice) { return Game::Current()->clock.HasReached(notice.until); });
    ShowRows();
}

// Rows without a notice are only hidden. They keep their old text and icon until a notice takes
// them again.
void HudFeed::ShowRows() const {
    for (std::size_t i = 0; i < playerNotifications.size(); ++i) {
        Text& row = *playerNotifications[i];
        row.object.SetActive(i < notices.size());
        if (i >= notices.size())
            continue;
        row.SetIcon(notices[i].icon);
        row.SetText(notices[i].line);
    }
}
