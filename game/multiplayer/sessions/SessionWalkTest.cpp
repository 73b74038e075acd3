/*
 * Walks three players, and later a fourth, through a whole session over UDP: hosting with a
 * password, joining, choosing rules in the lobby, playing, leaving and joining late. The steps
 * build on each other, since the room, its rules and its master carry over from one to the next.
 * Waits that the rest depends on are assertions and end the test; the others are expectations. At
 * the end, the log, the room's properties and the files of the first three players are searched
 * for the password.
 */
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/voice/VoiceChat.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/sessions/TestPlayers.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// The count includes the player's own avatar, so three players in a scene mean 3 for each of them.
bool SeesAvatars(TestPlayers::Player& player, std::size_t count) {
    return player.Sees([count] { return FindAll<ZelvorCharacter>().size() == count; });
}

/// By the loudness of what arrives.
bool IsSomebodySpeaking() {
    return std::ranges::any_of(FindAll<ZelvorCharacter>(), [](const Ref<ZelvorCharacter>& other) {
        return !other->IsMine() && other->voiceManager->speakerImage->IsActive();
    });
}

// The non-empty texts of the player panel from the top: first the line about the password, then
// the count such as "3/8", then the names.
std::vector<std::string> Roster(TestPlayers::Player& player) {
    return player.Ask([] {
        std::vector<std::string> lines;
        for (const Ref<Text>& text : FindByPath("/Menu/Left/Places/Players")->GetAllBelow<Text>())
            if (!text->Get().empty())
                lines.push_back(text->Get());
        return lines;
    });
}

}  // namespace

TEST(AnEvening, WithTheRealServiceFromTheMenuThroughTheLobbyIntoTheLevelAndOutAgain) {
    // Declared before the players, so it is destroyed after their games, which write into it
    // through the listeners below.
    std::vector<std::string> logged;
    TestPlayers all(TestPeers::Line::Udp);
    auto &ann = all.Add("Ann"), &bob = all.Add("Bob"), &cyd = all.Add("Cyd");
    for (auto* player : {&ann, &bob, &cyd})
        player->game.Get().log.Written.Listen([&](const LogEntry& entry) { logged.push_back(entry.text); });
    // Bob speaks from a sound file, so `IsSomebodySpeaking` can be true for the others without a
    // real microphone.
    bob.game.Do([] {
        voiceChat->openMicrophone = [] {
            return FileMicrophone(CONTENT_FOLDER "/sounds/voices/forces-under-attack.ogg");
        };
    });

    ann.Host("sesame");
    ASSERT_TRUE(ann.ComesTo("Lobby"));

    // Wrong only in its capital letter, which shows that case counts.
    bob.Join("Ann", "Sesame");
    ASSERT_TRUE(bob.IsTold("Wrong password"));
    ASSERT_TRUE(bob.ComesTo("MainMenu"));
    EXPECT_THAT(ann.Nicks(), ElementsAre("Ann"));
    // The dialog is still open and has to be closed before Bob can work the menu again.
    bob.Press("Wrong password/OK");
    bob.Join("Ann", "sesame");
    ASSERT_TRUE(bob.ComesTo("Lobby"));
    cyd.Join("Ann", "sesame");
    ASSERT_TRUE(cyd.ComesTo("Lobby"));
    for (auto* player : {&ann, &bob, &cyd}) {
        EXPECT_TRUE(SeesAvatars(*player, 3));
        EXPECT_THAT(Roster(*player), ElementsAre(HasSubstr("With password"), "3/8", "Ann", "Bob", "Cyd"));
    }
    EXPECT_TRUE(ann.Sees(IsSomebodySpeaking));

    ann.Press("Modes/Protect");
    ann.Press("Difficulty/Choice");
    EXPECT_TRUE(cyd.Sees([] { return AppSettings::instance->difficulty == AppSettings::Difficulty::Hard; }));
    // Cyd is a guest, so the mode buttons must not let themselves be pressed; `Press` throws then.
    cyd.game.Do([] { EXPECT_ANY_THROW(Press("Modes/Defense")); });
    ann.Press("Right/Play");
    for (auto* player : {&ann, &bob, &cyd}) {
        ASSERT_TRUE(player->ComesTo("DesertProtect"));
        EXPECT_TRUE(SeesAvatars(*player, 3));
        EXPECT_EQ(player->Ask([] { return AppSettings::instance->gameType; }), GameType::Protect);
    }

    cyd.OpenGamePage();
    cyd.Press("Back to the hangar");
    ASSERT_TRUE(cyd.ComesTo("MainMenu"));
    EXPECT_TRUE(SeesAvatars(ann, 2));
    ann.OpenGamePage();
    ann.Press("Back to the hangar");
    ASSERT_TRUE(ann.ComesTo("MainMenu"));
    // With Ann gone, the room passes to Bob. Dee therefore looks for it under his name, though Ann
    // created it.
    EXPECT_TRUE(bob.Sees([] { return network->Room().IsMaster(); }));

    auto& dee = all.Add("Dee");
    dee.Join("Bob", "sesame");
    ASSERT_TRUE(dee.ComesTo("DesertProtect"));
    EXPECT_TRUE(SeesAvatars(dee, 2));
    EXPECT_TRUE(SeesAvatars(bob, 2));
    EXPECT_TRUE(dee.Sees(IsSomebodySpeaking));
    EXPECT_THAT(bob.Nicks(), ElementsAre("Bob", "Dee"));
    // Dee was not there when Ann chose the difficulty, so she can only have it from the room she
    // joined.
    EXPECT_EQ(dee.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Hard);

    // Without its first letter, the word matches both spellings typed above, "sesame" and
    // "Sesame".
    EXPECT_THAT(logged, Each(Not(HasSubstr("esame"))));
    EXPECT_THAT(dee.RoomProperties(), Each(testing::Pair(testing::_, Not(Value("sesame")))));
    for (auto* player : {&ann, &bob, &cyd})
        player->game.Do([] {
            // Writes out the preferences first, so that the search below covers them too.
            Game::Current()->preferences.Save();
            const DataFolder& files = Game::Current()->files;
            for (const auto& file : std::filesystem::recursive_directory_iterator(
                     std::filesystem::path(files.PathOf("any")).parent_path()))
                if (file.is_regular_file())
                    EXPECT_THAT((std::stringstream() << std::ifstream(file.path()).rdbuf()).str(),
                                Not(HasSubstr("esame")));
        });
}
