/*
 * Plays whole games by script to see how a map gets from the editor to the web service and on to
 * other players. Each player of the story runs a game of their own, and the fixture points these
 * games at one shared service. Scripts press and wait as a player would, code run inside a game
 * reads or changes its state, and Ask puts questions straight to the service, so that a test
 * compares what the maker is shown with what others can get. Some tests swap the service for a
 * slow one, a moody one or an address where nothing answers.
 */
#include <atomic>
#include <thread>

#include "engine/objects/Find.h"
#include "engine/panels/Paragraph.h"
#include "engine/panels/Switch.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/sharing/MapChecks.h"
#include "game/editor/sharing/MapSharing.h"
#include "game/editor/sharing/SharingUI.h"
#include "game/editor/sharing/ValidationEditorUI.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/ThingGroup.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/TestMatch.h"
#include "game/menu/multiplayer/MapPicker.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/MapList.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/maps/TestMaps.h"
#include "game/online/service/ServicePaths.h"
#include "game/testing/Overflow.h"
#include "game/world/WorldBuilder.h"
#include "server/web/HttpServer.h"

namespace {

using Place = MapSharing::Place;

/// Ann makes maps; the others have installations of their own.
class Sharing : public testing::Test {
protected:
    // Players who join the story by another way than this must be given the service separately, as
    // the lobby test does for Bob.
    Story::Player& Add(const std::string& name) {
        Story::Player& player = story.Add(name);
        web.UseIn(player.game);
        return player;
    }
    /// A new map with a picture, which tests can't take.
    static void OpenNew() {
        // The record names the picture by thumbnailFileName, so this must equal the name under
        // which the file is stored below. The picture is 64 wide, by which the lobby test
        // recognises it.
        MapRecords::World map = NewMap(GameType::Defense, "Kite Valley", "Desert");
        map.terrain.thumbnailFileName = "photo.png";
        // The files come first, then the note that the map is the player's own, then the editor,
        // which is given nothing but the UID and so needs both.
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)},
                                 {"photo.png", Image(64, 40, {200, 100, 50}).ToPng()}});
        NoteOwnMap(map.UID);
        EditOwnMap(map.UID);
    }
    /// Opens the editor's page of the map.
    const std::string toPage =
        "patience 300 \n until scene is WorldEditor \n until health > 0 \n tap E \n wait 0.5 \n"
        "press Tabs/Places/Map \n wait 0.3 \n";

    // These three read the instances of the game they run in, so tests hand them to Ask, Sees or
    // Do of a player instead of calling them directly.
    static bool IsAt(Place place) { return MapSharing::instance->Where() == place; }
    static int Status() { return MapDraft::instance->Map().status; }
    static std::string Uid() { return MapDraft::instance->Map().UID; }

    /// As another installation asks the service.
    static WebReply Ask(Story::Player& player, const WebApi::Query& query,
                        const std::optional<std::string>& body = {}) {
        WebCall call;
        // The call starts inside the player's game and so goes out as that installation. Two
        // players with the same name can thus be told apart, which the test with the second Ann
        // needs. The reply is read only after Await.
        player.game.Do([&] { call = WebApi::instance->Send(ServicePaths::Maps, query, body); });
        TestMaps::Await(player.game, call);
        return call.Reply();
    }

    // The order of these three matters: members are made from top to bottom, and Add needs both
    // the service and the story when Ann is made. They go in reverse, so the games end before the
    // service does.
    TestMaps web;
    Story story;
    Story::Player& ann = Add("Ann");
};

TEST_F(Sharing, OffersAMapOnceNothingIsMissingAndOthersPlayJustThat) {
    // A public map that already has the title Ann will pick further down, which forces the game to
    // find her another name.
    ASSERT_EQ(
        web.Save(ann.game, {.UID = "taken", .title = "Taken <b>", .mainGameMode = "Defense", .status = 1}),
        "OK");
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    EXPECT_TRUE(ann.Plays("until shown \"Saved on this device only.\"")) << "the service is this computer";
    const std::string uid = ann.Ask(Uid);
    // The service has the map by now, but with status 0 it must not be on the list that everybody
    // can ask for.
    EXPECT_EQ(Ask(ann, {{"t", "listnew"}, {"maptype", ""}}).body.find(uid), std::string::npos);

    // The returned function holds its own copy of the value, so it can be kept in the table of
    // cases and run later inside the game.
    const auto change = [](const char* part, const auto& value) {
        return [=] { MapDraft::instance->Change(part, value); };
    };
    const std::string host = ann.Ask([] { return WebApi::instance->Host(); });
    // Kept so that the case without waves can put back just what it took away.
    const std::vector<Wave> waves = ann.Ask([] { return MapDraft::instance->Map().stages[0].Waves.waves; });
    // Each fills the land, and all of them are solid.
    const auto addMesas = [] {
        // Every thing gets a UID of its own, mesa0 to mesa29, as all thirty are copies of the same
        // entry of the catalogue.
        for (int number = 0; number < 30; ++number) {
            MapThing mesa = Catalogue::instance->Find("Mesa")->thing;
            mesa.actor.UID = "mesa" + std::to_string(number);
            mesa.actor.Scale = Vector3::One * 2;
            WorldEditor::instance->Place(mesa);
        }
    };
    const auto removeMesas = [] {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.AddressableId == "Mesa")
                thing->Group().Delete();
    };
    // Each case spoils one thing, names the words that must then be on the page, and mends it
    // again, so that the next case starts from a map that passes. The last one leaves the map
    // alone and takes the service away instead.
    const struct {
        std::function<void()> spoil, mend;
        const char* complaint;
    } cases[]{
        {change("title", std::string()), change("title", std::string("Kite Valley")), "No name yet"},
        {change("terrain/thumbnailFileName", std::string()),
         change("terrain/thumbnailFileName", std::string("photo.png")), "No picture yet"},
        {change("stages/0/Waves/waves", std::vector<Wave>()), change("stages/0/Waves/waves", waves),
         "No waves yet"},
        {change("autoDifficulties", false), change("autoDifficulties", true), "Some difficulty has no waves"},
        {addMesas, removeMesas, "This map is too large to be played."},
        {[] { WebApi::instance->SetHost("127.0.0.1:1"); }, [host] { WebApi::instance->SetHost(host); },
         "Name not checked. The game's server does not answer."}};
    // Asks the switch itself, not the draft, since a press could leave it on although nothing was
    // published.
    const auto looksPublished = [] { return FindFirst<SharingUI>()->published->IsOn(); };
    // The name that the game has given a new map may be another's.
    // A guest may have written tags into it.
    ann.game.Do(change("title", std::string("Taken <b>")));
    // The first press opens the checks, which rename the map. The second closes them: while the
    // status is 0, SharingUI::AskForAll opens the panel only if it wasn't open. So two presses
    // publish nothing, and the cases below begin with a closed panel.
    ASSERT_TRUE(ann.Plays("press Published \n until shown \"" + WithoutTags("Yours is now “Taken <b> 2”") +
                          "\" \n until shown \"All ready\" \n press Published \n wait 0.3"));
    EXPECT_EQ(ann.Ask([] { return MapDraft::instance->Map().title; }), "Taken <b> 2");
    ann.game.Do(change("title", std::string("Kite Valley")));
    for (const auto& one : cases) {
        SCOPED_TRACE(one.complaint);
        // The map is spoiled while the panel is closed, so the press that follows opens it on the
        // spoiled state.
        ann.game.Do(one.spoil);
        ASSERT_TRUE(ann.Plays("press Published \n until shown \"" + std::string(one.complaint) +
                              "\" \n until shown \"Almost ready\""));
        // Calls the method itself, since the button is locked now. It has to refuse on its own:
        // the status stays 0, nothing is on its way, and the switch still looks off.
        ann.game.Do([] { ValidationEditorUI::instance->SaveToCloud(); });
        EXPECT_EQ(ann.Ask(Status), 0);
        EXPECT_FALSE(ann.Ask([] { return MapSharing::instance->IsPublishing(); }));
        EXPECT_FALSE(ann.Ask(looksPublished));
        // What is mended meanwhile is seen without asking again.
        ann.game.Do(one.mend);
        // The last press closes the panel again, or the next case's press would close it instead
        // of opening it.
        ASSERT_TRUE(ann.Plays("until shown \"All ready\" \n press Published \n wait 0.3"));
    }

    // Aliens who begin beside the land find no way, which is only told.
    const auto moveAliens = [&](float x) {
        // Moves every enemy spawn along x by the given amount. A changed copy is handed to Change,
        // and calling this with 300 and then with -300 puts them back where they were.
        ann.game.Do([&] {
            for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
                if (MapThing wanted = thing->Thing(); wanted.list == MapThing::List::EnemySpawns) {
                    wanted.actor.Position.x += x;
                    thing->Change(wanted);
                }
        });
    };
    moveAliens(300);
    // The complaint and "All ready" have to appear in the same run: a way that isn't found is a
    // warning and doesn't keep the map from being published.
    ASSERT_TRUE(ann.Plays(
        "press Published \n until shown \"Aliens don’t find the gate\" \n until shown \"All ready\" \n"
        "press Published \n wait 0.3"));
    moveAliens(-300);
    // The panel was opened for status 1, so its button publishes with 1. That is the status
    // awaited next, together with the place, since the draft alone doesn't tell that the service
    // has it.
    ASSERT_TRUE(
        ann.Plays("press Published \n until shown \"Aliens find the gate\" \n until shown \"All ready\" \n"
                  "press Frame/Publish"));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService) && Status() == 1; }, 300));
    EXPECT_TRUE(ann.Ask(looksPublished));
    ann.game.Do([] {
        // Counts down to end with language 0, because the steps after this wait for English words
        // such as "All ready".
        for (int language = 10; language >= 0; --language) {
            LocalizationManager::instance->SetLanguage(language);
            EXPECT_EQ(Misfits(FindFirst<SharingUI>()->object), std::vector<std::string>()) << language;
        }
    });
    // Which leaves her with the version that the others can get. She finds it where she was told.
    ASSERT_TRUE(
        ann.Plays("press Ways/Leave \n until scene is MainMenu \n wait 1 \n press \"Custom game\" \n"
                  "press \"Players' maps\" \n until shown \"Kite Valley\""));

    Story::Player& bob = Add("Bob");
    ASSERT_TRUE(
        bob.Plays("patience 300 \n press \"Custom game\" \n press \"Players' maps\" \n press Newest \n"
                  "until shown \"Kite Valley\" \n press \"Tiles/Kite Valley\" \n press Map/Play \n"
                  "until scene is WorldBuilder \n until health > 0"));
    ASSERT_TRUE(bob.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    const std::string mine = ann.Ask([&] { return MapRecords::World::ToJSON(ReadMap(uid)); });
    // Compares the whole records as text, so a field that gets lost or altered on the way to Bob
    // fails the test, whichever it is.
    EXPECT_EQ(bob.Ask([] { return MapRecords::World::ToJSON(WorldBuilder::instance->currentWorld); }), mine);

    ann.game.Do([&] { EditOwnMap(uid); });
    ASSERT_TRUE(ann.Plays(toPage));
    // Others may copy it while she says so.
    for (const bool isEditable : {true, false}) {
        // Each press turns the switch over: the first asks for status 2, the second for 1. The map
        // is public all the while, and only the right to copy it comes and goes.
        ASSERT_TRUE(ann.Plays("press Who/Editable \n until shown \"All ready\" \n press Frame/Publish"));
        ASSERT_TRUE(
            ann.Sees([&] { return IsAt(Place::OnService) && Status() == (isEditable ? 2 : 1); }, 300));
        // The copies get different ids, "a" and "b", so that the second refusal can't come from
        // the first copy having taken the id. With status 2 the service answers 200, with 1 it
        // answers 409.
        EXPECT_EQ(
            Ask(bob, {{"t", "clone"}, {"u", "Bob"}, {"mapid", uid}, {"newmapid", isEditable ? "a" : "b"}})
                .status,
            isEditable ? 200 : 409);
    }

    // It stays published while nobody hears that it shall not be.
    ann.game.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    // The map is public here, so this press calls Publish(0) at once, without any checks. With no
    // answer from the service the status must return to 1, and the draft must have nothing left to
    // save.
    ASSERT_TRUE(ann.Plays("press Published \n until shown \"The game's server does not answer.\""));
    ASSERT_TRUE(ann.Sees([] { return Status() == 1 && !MapDraft::instance->HasChanges(); }, 300));
    ASSERT_TRUE(ann.Plays("until shown \"The game's server does not answer.\""));
    // The service can be reached again before the next press. As the status went back to 1, that
    // press asks once more to take the map back, and doesn't open the checks.
    ann.game.Do([&] { WebApi::instance->SetHost(host); });

    // Taken back, it is on no list.
    ASSERT_TRUE(ann.Plays("press Published"));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService) && Status() == 0; }, 300));
    EXPECT_EQ(Ask(bob, {{"t", "listnew"}, {"maptype", ""}}).body.find(uid), std::string::npos);
}

// Makes three saves while the line is busy: an edit, the publishing, and another edit. What was
// checked has to arrive as the public version, and the edit made after it must not slip in
// unchecked.
TEST_F(Sharing, PublishesThroughASlowLineWhatWasChecked) {
    SlowMaps slow;
    slow.UseIn(ann.game);
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    const auto saves = [&](const std::function<void()>& change) {
        ann.game.Do(change);
        // Waits until each save has ended before the next change is made, so that the three stay
        // separate saves and aren't taken together as one.
        ann.game.Do([] { MapDraft::instance->Save({}); });
        ASSERT_TRUE(ann.SeesOnDisk([] { return !MapDraft::instance->IsSaving(); }));
    };
    const auto edit = [] { MapDraft::instance->Change("description", std::string("Wind and sand")); };
    slow.isBusy = true;
    saves(edit);
    saves([] { MapSharing::instance->Publish(1); });
    saves(edit);
    slow.isBusy = false;
    ASSERT_TRUE(ann.Sees([] { return !MapSharing::instance->IsPublishing(); }, 300));
    EXPECT_EQ(ann.Ask(Status), 1);
    EXPECT_TRUE(ann.Ask([] { return IsAt(Place::OnlyHere); })) << "the last change waits for checks";
    // One status for each record that arrived: the new map with 0, the first edit with 0, and the
    // published version with 1. A fourth would mean that the last edit was sent without checks.
    EXPECT_EQ(slow.Statuses(), (std::vector<std::string>{"0", "0", "1"}));
}

TEST_F(Sharing, ShowsGuestsOfALobbyThePictureOfTheChosenMap) {
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    const std::string uid = ann.Ask(Uid);
    // Publishes without the panel, since this test is about the picture and not about the checks.
    ann.game.Do([] { MapSharing::instance->Publish(1); });
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService) && Status() == 1; }, 300));
    ASSERT_TRUE(ann.Plays("press Ways/Leave \n until scene is MainMenu \n wait 1 \n" + Story::IntoOwnLobby));
    Story::Player& bob = story.Join("Bob", "Ann", Story::Gear::Mouse, "Lobby");
    // Bob came by Join and not by Add, so his game must be told of the service before Ann's choice
    // makes it fetch the picture.
    web.UseIn(bob.game);
    ann.game.Do([&] { MultiplayerMenu::TellChoice({BuiltLevel, uid, "Kite Valley"}); });
    EXPECT_TRUE(bob.Sees(
        [] {
            // There is no image until it has been fetched, so null just means to go on waiting. A
            // width of 64 tells the picture of OpenNew from another that may be shown before.
            const auto image = FindFirst<MapPicker>()->picture->GetImage();
            return image && image->Width() == 64;
        },
        300));
}

TEST_F(Sharing, TakesMapsOfWhoHasNoNameAndOffersToChooseOne) {
    Story::Player& bob = Add("Bob");
    // With this map the service knows the name Bob, and so can refuse it to Ann later.
    ASSERT_EQ(web.Save(bob.game, {.UID = "bobs", .title = "Bob's", .mainGameMode = "Defense"}), "OK");
    // The name goes before the map is made, so even the first save comes from a player without
    // one. It must still reach the service.
    ann.game.Do([] { CoreUser::instance->SetUserName(""); });
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    // Only the beginning of a script: the name to type is put behind it, which is why it ends with
    // a space.
    const std::string name = "press \"Maker/Name field\" \n wait 0.3 \n type ";
    // The refusal must also leave the name empty, which the next line checks. Otherwise the game
    // would go on under a name that belongs to Bob.
    ASSERT_TRUE(ann.Plays("press Published \n until shown \"Aliens find the gate\" \n" + name +
                          "Bob \n tap Enter \n until shown \"Name already in use\""));
    EXPECT_TRUE(ann.Ask([] { return CoreUser::instance->GetNickName().empty(); }));
    ASSERT_TRUE(ann.Plays(name + "Freya \n tap Enter \n until shown \"All ready\""));
    ASSERT_TRUE(ann.Plays("press Frame/Publish"));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService) && Status() == 1; }, 300));

    // The map stays hers under the next name, too.
    ann.game.Do([] {
        // Name, description and publishing change in one go, so the new version is the first that
        // the service gets from Gerda. It must know her by something other than her name to let
        // her replace Freya's map.
        CoreUser::instance->SetUserName("Gerda");
        MapDraft::instance->Change("description", std::string("Wind and sand"));
        MapSharing::instance->Publish(1);
    });
    ASSERT_TRUE(ann.Sees([] { return !MapSharing::instance->IsPublishing(); }, 300));
    const std::string uid = ann.Ask(Uid), listed = Ask(bob, {{"t", "listnew"}, {"maptype", ""}}).body;
    EXPECT_NE(listed.find(uid), std::string::npos);
    EXPECT_NE(listed.find("Gerda"), std::string::npos);
    EXPECT_NE(listed.find("Wind and sand"), std::string::npos);

    // Others see the next one without a new version.
    ann.game.Do([] { CoreUser::instance->SetUserName("Hilda"); });
    ASSERT_TRUE(ann.Plays("leave \n until scene is MainMenu"));
    std::string newest;
    // The new name is sent without anything on a page telling when it has arrived, so the list is
    // asked up to 100 times, 0.1 seconds apart. The loop ends early once the name is there.
    for (int tries = 0; tries < 100 && newest.find("Hilda") == std::string::npos; ++tries) {
        ASSERT_TRUE(ann.Plays("wait 0.1"));
        newest = Ask(bob, {{"t", "listnew"}, {"maptype", ""}}).body;
    }
    EXPECT_NE(newest.find("Hilda"), std::string::npos);

    // Changes the name, loads the menu anew and gives it two seconds, then returns the public list
    // as Bob gets it. It uses EXPECT_TRUE because ASSERT_TRUE can't stand in a function that
    // returns a value.
    const auto listsAfterReturnAs = [&](const std::string& nick) {
        ann.game.Do([&] {
            CoreUser::instance->SetUserName(nick);
            Game::Current()->scenes.Load(CoreSceneLoader::MenuScene);
        });
        EXPECT_TRUE(ann.Plays("wait 2"));
        return Ask(bob, {{"t", "listnew"}, {"maptype", ""}}).body;
    };
    // An empty name on return must not replace the one that the service has.
    EXPECT_NE(listsAfterReturnAs("").find("Hilda"), std::string::npos) << "The store has yet to tell it";
    // The deletion goes straight to the service, and Ann's game isn't told. When it then passes on
    // the name Ida, this must not put the map back on the list.
    ASSERT_EQ(Ask(ann, {{"t", "delete"}, {"u", "Hilda"}, {"mapid", uid}}).body, "OK");
    EXPECT_EQ(listsAfterReturnAs("Ida").find(uid), std::string::npos) << "Another device has deleted it";
}

TEST_F(Sharing, GivesAMapAnotherIdWhenSomebodyHasTakenIts) {
    Story::Player& mallory = Add("Mallory");
    // The service can't be reached while the map is made, so it doesn't know the id yet and
    // Mallory can take it first.
    ann.game.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    ann.game.Do(OpenNew);
    ASSERT_TRUE(
        ann.Plays(toPage + "until shown \"Saved on this device only. The game's server does not answer.\""));
    const std::string old = ann.Ask(Uid);
    ASSERT_EQ(web.Save(mallory.game, {.UID = old, .title = "Mine", .mainGameMode = "Defense"}), "OK");
    web.UseIn(ann.game);
    // It wasn't there yet, so it can be saved again without a change.
    ASSERT_TRUE(ann.Plays("press Head/Tools/Save"));
    // Both conditions are needed: the map has to be on the service, and under another id than the
    // one that is Mallory's now.
    ASSERT_TRUE(ann.Sees([&] { return IsAt(Place::OnService) && Uid() != old; }, 300));
    ann.game.Do([&] {
        // The map has moved and wasn't copied: one own map remains, its picture came along to the
        // new id, and nothing is left under the old one.
        EXPECT_EQ(OwnMaps(), std::vector{Uid()});
        EXPECT_TRUE(ReadMapPicture(Uid(), "photo.png"));
        EXPECT_FALSE(FindMap(old));
    });
}

TEST_F(Sharing, LetsNobodyElseChangeDeleteOrListAMap) {
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    const std::string uid = ann.Ask(Uid);
    // Taken before the attempts and compared after each, so a refusal that still changed something
    // would be noticed.
    const std::string record = Ask(ann, {{"t", "load"}, {"mapid", uid}}).body;
    // The second Ann has the maker's name but another installation. The service must not take the
    // name as proof of who is asking.
    Story::Player &stranger = Add("Mallory"), &thief = Add("Ann");
    std::string forged = record;
    // Swaps the four letters of "Kite" for "Hack", so the title within the record agrees with the
    // mapname sent beside it, and the save isn't refused merely because the two differ.
    forged.replace(forged.find("Kite Valley"), 4, "Hack");
    for (const auto& [player, name] : {std::pair(&stranger, "Mallory"), std::pair(&thief, "Ann")}) {
        SCOPED_TRACE(name);
        EXPECT_EQ(Ask(*player,
                      {{"t", "save"},
                       {"u", name},
                       {"mapid", uid},
                       {"mapname", "Hack Valley"},
                       {"maptype", "Defense"},
                       {"status", "0"},
                       {"multidiff", "1"}},
                      forged)
                      .status,
                  409);
        EXPECT_EQ(Ask(*player, {{"t", "delete"}, {"u", name}, {"mapid", uid}, {"hash", ""}}).status, 409);
        // Even the player who is called Ann gets an empty list. After the loop the same question
        // from the maker's installation finds the map, so it is who asks that counts.
        EXPECT_EQ(Ask(*player, {{"t", "listuser"}, {"u", "Ann"}}).body, "[]");
        EXPECT_EQ(Ask(*player, {{"t", "load"}, {"mapid", uid}}).body, record) << "who knows the id plays it";
    }
    EXPECT_NE(Ask(ann, {{"t", "listuser"}, {"u", "Ann"}}).body.find(uid), std::string::npos);
}

TEST_F(Sharing, FitsItsPageInAllLanguages) {
    ann.game.Do([] { WebApi::instance->SetHost("127.0.0.1:1"); });
    ann.game.Do(OpenNew);
    ASSERT_TRUE(
        ann.Plays(toPage + "until shown \"Saved on this device only. The game's server does not answer.\""));
    // Takes away picture, waves and name, so that the panel has its complaints and the name field
    // to show, which is when it needs the most room.
    ann.game.Do([] {
        MapDraft::instance->Change("terrain/thumbnailFileName", std::string());
        MapDraft::instance->Change("stages/0/Waves/waves", std::vector<Wave>());
        CoreUser::instance->SetUserName("");
    });
    for (int language = 0; language < 11; ++language) {
        SCOPED_TRACE(LocalizationManager::GetLanguageCode(language));
        ann.game.Do([&] {
            LocalizationManager::instance->SetLanguage(language);
            // Opening again starts the checks anew, so their lines are written in the language
            // just set and not in the one before.
            ValidationEditorUI::instance->Open(2);
        });
        ASSERT_TRUE(
            ann.Sees([] { return ValidationEditorUI::instance->object.Get<MapChecks>()->IsDone(); }, 300));
        // Lets some frames pass before measuring, since the panel shows the name field and sets
        // its offset in OnFrame.
        ASSERT_TRUE(ann.Plays("wait 0.1"));
        ann.game.Do([] {
            EXPECT_EQ(Misfits(ValidationEditorUI::instance->frame->object), std::vector<std::string>());
            EXPECT_EQ(Misfits(FindFirst<SharingUI>()->object), std::vector<std::string>());
        });
    }
}

TEST_F(Sharing, GoesOnWhenTheMakerLeaves) {
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    const std::string uid = ann.Ask(Uid);
    ann.game.Do([] { MapDraft::instance->Change("description", std::string("Wind and sand")); });
    // Leaves right after the change, without waiting for the service to have it. The sending must
    // outlast the editor's scene.
    ASSERT_TRUE(ann.Plays("press Ways/Leave \n until scene is MainMenu"));
    // Needs no pause of its own, as each question waits for its reply. The first reply with the
    // new words ends the test, and a hundred without them fail it.
    for (int tries = 0; tries < 100; ++tries)
        if (Ask(ann, {{"t", "load"}, {"mapid", uid}}).body.find("Wind and sand") != std::string::npos)
            return;
    FAIL() << "the service has only what there was before";
}

TEST_F(Sharing, BringsAMapAgainThatTheServiceHasLost) {
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    const std::string uid = ann.Ask(Uid);
    // Begins with a private map, which is to be sent again by itself, and then goes on with the
    // same map as a public one, which is not.
    for (const int status : {0, 1}) {
        SCOPED_TRACE(status);
        ann.game.Do([&] { MapSharing::instance->Publish(status); });
        ASSERT_TRUE(
            ann.Sees([] { return IsAt(Place::OnService) && !MapSharing::instance->IsPublishing(); }, 300));
        ASSERT_TRUE(ann.Plays("press Ways/Leave \n until scene is MainMenu"));
        // Deletes only after the editor has been left, so the loss is first met when the map is
        // opened again.
        ASSERT_EQ(Ask(ann, {{"t", "delete"}, {"u", "Ann"}, {"mapid", uid}, {"hash", ""}}).body, "OK");
        ann.game.Do([&] { EditOwnMap(uid); });
        ASSERT_TRUE(ann.Plays(toPage));
        const auto isThere = [&] { return Ask(ann, {{"t", "load"}, {"mapid", uid}}).status == 200; };
        if (status > 0) {
            // It may have been deleted on purpose, and nothing becomes public unasked.
            ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnlyHere); }, 300));
            EXPECT_FALSE(isThere());
            continue;
        }
        for (int tries = 0; tries < 100 && !isThere(); ++tries)
            ASSERT_TRUE(ann.Plays("wait 0.1"));
        EXPECT_TRUE(isThere());
        // The record alone would not do: the picture has to be sent again, too.
        EXPECT_EQ(Ask(ann, {{"t", "loadimage"}, {"mapid", uid}, {"image", "thumbnail"}}).status, 200);
        ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    }
}

/// Takes all pictures, and has something else to say to the record.
class MoodyService : public Endpoint {
public:
    // 32 << 20 is 33554432 bytes, or 32 MiB, which leaves room for pictures.
    std::size_t LongestBody(const Question&) const override { return 32 << 20; }
    // The order sorts the questions: pictures first, then lists and loads with fixed empty
    // answers, and whatever is left counts as a record. As that can be more than saved maps, tests
    // compare the count with an earlier one and not with a fixed number.
    Answer Reply(const Question& question) override {
        if (question["boardID"] == "Editor")
            visitor = question["username"];
        // Counts first and then returns the answer, since the comma gives the value on its right.
        if (question["t"] == "saveimage")
            return ++pictures, pictureAnswer;
        if (question["t"].starts_with("list"))
            return {Answer::Good, "[]"};
        if (question["t"] == "load")
            return {Answer::Good, "{}"};
        return ++records, recordAnswer;
    }

    std::string visitor;
    Answer pictureAnswer{Answer::Good, "OK"}, recordAnswer{Answer::Good, "OK"};
    std::atomic<int> pictures = 0, records = 0;
};

TEST_F(Sharing, CountsAMapAsSharedOnlyAfterGoodRepliesToAllOfIt) {
    MoodyService service;
    // Port 0 lets the system pick a free one, which Port() then tells. The service is declared
    // before the server, so it is still there when the server ends.
    const HttpServer server({.port = 0}, {{ServicePaths::Maps, &service}, {ServicePaths::Visits, &service}});
    // The first two count as good answers but don't say "OK". A network's welcome page looks like
    // that to a game, so the status alone must not pass for success.
    const Answer page{Answer::Good, "<html>Welcome</html>"}, nothing{Answer::Good, ""},
        full{Answer::Failed, "The service has no room left for maps"}, good{Answer::Good, "OK"};
    ann.game.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    ann.game.Do(OpenNew);
    ASSERT_TRUE(ann.Plays(toPage));
    ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnService); }, 300));
    EXPECT_EQ(service.visitor, "Ann");
    const struct {
        Answer picture, record;
        const char* reason;
    } cases[]{{page, good, "can't be read"},
              {good, page, "can't be read"},
              {good, nothing, "can't be read"},
              {full, good, "no room left"},
              {good, full, "no room left"},
              // It says each time that the id is taken.
              {good, {Answer::Taken, "This map is another player's"}, "another player's"}};
    for (const auto& one : cases) {
        service.pictureAnswer = one.picture;
        service.recordAnswer = one.record;
        // Both are noted anew for each case, as counts and versions go on growing through the
        // loop.
        const int records = service.records, version = ann.Ask([] { return ReadMap(Uid()).version; });
        // Publishing is undone, and the next save as a private map fails as well.
        ann.game.Do([] { MapSharing::instance->Publish(1); });
        ASSERT_TRUE(ann.Sees([] { return !MapSharing::instance->IsPublishing(); }, 300));
        ASSERT_TRUE(ann.Sees([] { return IsAt(Place::OnlyHere) && !MapDraft::instance->HasChanges(); }, 300));
        ann.game.Do([&] {
            EXPECT_NE(MapSharing::instance->Reason().find(one.reason), std::string::npos)
                << MapSharing::instance->Reason();
            EXPECT_EQ(OwnMaps().size(), 1u);
            EXPECT_EQ(ReadMap(Uid()).status, 0);
            // Publishing makes one version and undoing it another, so a map at version 5 must be
            // at 7 or more. The map itself, its picture and its status 0 have to survive every
            // refusal.
            EXPECT_GE(ReadMap(Uid()).version, version + 2);
            EXPECT_TRUE(ReadMapPicture(Uid(), "photo.png"));
        });
        if (one.picture.text != "OK")
            EXPECT_EQ(service.records, records) << "no record goes where its pictures are missing";
    }

    // Of one that is published the next version can be refused, too, and tried again.
    service.pictureAnswer = service.recordAnswer = good;
    ann.game.Do([] { MapSharing::instance->Publish(1); });
    ASSERT_TRUE(ann.Sees([] { return !MapSharing::instance->IsPublishing() && Status() == 1; }, 300));
    service.recordAnswer = full;
    ann.game.Do([] { ValidationEditorUI::instance->Open(1); });
    // The refusal must leave the panel open with its reason shown and the checks passed, or the
    // second attempt would find no button to press.
    for (int attempt = 0; attempt < 2; ++attempt) {
        ASSERT_TRUE(ann.Plays("until shown \"All ready\" \n press Frame/Publish"));
        ASSERT_TRUE(ann.Plays("until shown \"no room left\" \n until shown \"All ready\""));
    }
}

}  // namespace
