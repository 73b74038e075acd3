/*
 * Plays through the menu that stands in a level before the match, and the score board of the hand
 * menu, as players would use them. Each test builds a Story with one or more players, gives them
 * scripts of key presses and waits, and then looks into their games. Some tests set up the room or
 * the settings directly to reach a case quickly. In the last one a host and a guest share a room,
 * and both have to arrive at the same state.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Press.h"
#include "engine/voice/VoiceChat.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/boards/ContextualUIScoreboard.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"

namespace {

using testing::IsEmpty;

/// Each one's team, players first: "10001".
std::string Sides() {
    // Goes by the order of the rows, so one string compares a whole room, and two games that show
    // the same string agree on all teams.
    std::string sides;
    for (const PlayerRowData& row : PlayerRowData::OfRoom())
        sides += std::to_string(row.teamID);
    return sides;
}

TEST(Boards, TheStartIsPressedFromAboveAndFromBehind) {
    for (const char* way : {"tap F \n wait 1.5", "walk ~2,0,0 0.5 \n walk ~0,0,7 0.5"}) {
        // A new story for each way, as the first one ends with the match under way and no start
        // left to press.
        Story story;
        Story::Player& ann = story.Alone();
        EXPECT_TRUE(ann.Plays(std::string(way) + "\n press Start \n until state is GameInProgress")) << way;
    }
}

TEST(Boards, TheHandMenuCoversNoStartThatIsStillToBePressed) {
    Story story;
    Story::Player& ann = story.Alone();
    const auto isShown = [] { return FindFirst<InGameMenuUIController>()->UICanvas->IsActive(); };
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 1 \n tap E \n wait 0.5"));
    // The first tap opens the hand menu, and the start gives way to it; the second tap brings the
    // start back.
    EXPECT_FALSE(ann.Ask(isShown));
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.5"));
    EXPECT_TRUE(ann.Ask(isShown));
}

TEST(Boards, TheStartNamesTheButtonOfTheArcByWhatItDoesThere) {
    const auto ground = [] { ZelvorPlayerController::instance->jetPackDisabled = true; };
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    EXPECT_TRUE(ann.Plays("until shown \"Jet pack\""));
    // Changed while the menu is already up: its text has to follow the rule and not stay as it was
    // first written.
    ann.game.Do(ground);
    EXPECT_TRUE(ann.Plays("until shown Teleport")) << "It leads onto the gate.";

    // In the wreck nobody flies, and there is nothing to get onto.
    Story::Player& bob = story.Add("Bob", Story::Gear::Headset);
    ASSERT_TRUE(
        bob.Plays("press \"Custom game\" \n press Modes/Roguelite \n press Right/Play \n patience 60 \n "
                  "until scene is Derelict \n until health > 0 \n until shown Weapons"));
    // Neither name may be there. Only when the player chooses to move by teleport, below, does the
    // button have something to do here and get its name back.
    EXPECT_FALSE(bob.Ask([] { return Senses::Reads("Jet pack") || Senses::Reads("Teleport"); }));
    bob.game.Do([] { AppSettings::instance->locomotionType = AppSettings::LocomotionType::Teleport; });
    EXPECT_TRUE(bob.Plays("until shown Teleport"));
}

TEST(Boards, ASignLeadsToAFarStart) {
    Story story;
    Story::Player& ann = story.Alone();
    const auto isLed = [] { return FindFirst<InGameMenuUIController>()->farSign->IsActive(); };
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 1"));
    EXPECT_FALSE(ann.Ask(isLed));
    // Moves the menu and not the player: 40 m is far enough for the sign.
    ann.game.Do([] { FindFirst<InGameMenuUIController>()->transform.SetPosition({0, 0, 40}); });
    EXPECT_TRUE(ann.Sees(isLed, 1));
    ann.game.Do([] { FindFirst<InGameMenuUIController>()->StartGame(); });
    // The menu is still as far away as before; it is the start of the match that takes the sign
    // down.
    EXPECT_TRUE(ann.Sees([&] { return !isLed(); }, 1));
}

TEST(Boards, TheLongestBriefingFitsInEveryLanguage) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 1"));
    for (int language = 0; language <= PretendLanguage::Id; ++language) {
        std::string longest;
        ann.game.Do([&] {
            SpeakLanguage(language);
            std::vector<MatchSettings::LevelsData>& levels = AppSettings::instance->levels;
            const auto words = [](const MatchSettings::LevelsData& level) {
                return LocalizationManager::GetText(level.missionLong).size();
            };
            const std::string key = std::ranges::max_element(levels, {}, words)->missionLong;
            longest = LocalizationManager::GetText(key);
            for (MatchSettings::LevelsData& level : levels) {
                level.campaignLevel = true;
                level.missionLong = key;
            }
        });
        EXPECT_TRUE(ann.Plays("wait 1.1"));
        ann.game.Do([&] {
            // Makes sure that the text is on the menu at all; without it, the check for misfits
            // below would pass and prove nothing.
            EXPECT_TRUE(Senses::Reads(longest)) << longest;
            EXPECT_THAT(Misfits(FindFirst<InGameMenuUIController>()->object), IsEmpty()) << language;
        });
    }
}

TEST(Boards, AGuestSwapsIntoAFullTeamAndAllSeeTheSame) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann", Story::Gear::Headset);
    // Each player has a game with settings of its own, so the mode has to be set in both.
    for (Story::Player* player : {&ann, &bob})
        player->game.Do([] { AppSettings::instance->SetGameConfig("TeamDeathMatch"); });
    ann.game.Do([] {
        // Players are numbered from 1 and teams from 0: the host comes to team 0 and the guest to
        // team 1. With the three bots below, team 0 has four and team 1 has one.
        for (const auto& [number, player] : network->Room().Players())
            PlayerKeys::Team.Write(player, number - 1);
        for (int bot = 1; bot <= 3; ++bot) {
            // Names that strain a row: one is long and holds markup, the others consist of wide
            // signs.
            BotKeys::BotName.Write(
                bot, bot == 1 ? "<br>Maximiliane von Hohenfels" : "長い長い長い長い長い長い名前");
            BotKeys::Team.Write(bot, 0);
        }
        // Far more than there is room for. The string expected below still has five places: two
        // players and three bots.
        RoomKeys::BotCount.Write(1'000'000'000);
    });
    ASSERT_TRUE(bob.Sees([] { return Sides() == "01000"; }));
    // The first side has a voice group of its own too: all hear group 0.
    ann.game.Do([] { AppSettings::instance->teamChat = true; });
    EXPECT_TRUE(ann.Sees([] { return voiceChat->group == 1; }));
    story.peers.Run(1.1f);
    ann.game.Do([] {
        EXPECT_TRUE(Senses::Reads("Add bot"));
        EXPECT_FALSE(FindControl("Bots/Add")->IsUsable()) << "The room is full.";
        EXPECT_TRUE(FindControl("Bots/Remove")->IsUsable());
        EXPECT_THAT(Misfits(FindFirst<InGameMenuUIController>()->object), IsEmpty());
    });
    // Only the host is offered the bots; the guest's menu must not show the button.
    EXPECT_FALSE(bob.Ask([] { return Senses::Reads("Add bot"); }));

    ASSERT_TRUE(bob.Plays("press \"Change team\""));
    // The guest is now beside the host and two bots have gone over, which makes three against two.
    // Both games are asked, since the change has to reach the host as well as the one who pressed.
    for (Story::Player* player : {&ann, &bob})
        EXPECT_TRUE(player->Sees([] { return Sides() == "00011"; }));
    // The rows come from the room; this checks that the guest's character in the level has changed
    // sides too.
    EXPECT_TRUE(bob.Sees([] { return ZelvorCharacter::Local()->teamId == 0; }));

    ann.game.Do([] {
        for (int bot = 4; bot <= 6; ++bot) {
            BotKeys::BotName.Write(bot, "Kestrel");
            BotKeys::Team.Write(bot, 1);
        }
    });
    // The hand menu is opened for the score board, whose rows have to hold the same difficult
    // names.
    ASSERT_TRUE(ann.Plays("tap E \n press \"Score tab\" \n until shown Rivals"));
    ann.game.Do([] {
        EXPECT_THAT(Misfits(FindFirst<ContextualUIScoreboard>()->object), IsEmpty());
        RoomKeys::BotCount.Clear();
    });
    // The hand menu has to be closed again first, because the start is hidden while it is open.
    ASSERT_TRUE(ann.Plays("tap E \n wait 2.5 \n press Start"));
    // The host pressed the start, but the menu has to go in the guest's game as well.
    EXPECT_TRUE(bob.Sees([] { return !FindFirst<InGameMenuUIController>()->UICanvas->IsActive(); }));
}

}  // namespace
