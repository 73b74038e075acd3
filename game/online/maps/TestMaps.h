#pragma once

#include <atomic>
#include <chrono>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/TemporaryFolder.h"
#include "engine/testing/TestGame.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"
#include "game/world/TestMap.h"
#include "server/web/HttpServer.h"
#include "server/web/WebService.h"

/// For tests: a web service with the maps of the game, and what an editor sends to it.
class TestMaps {
public:
    static constexpr const char* Sample = "5a3b1e00-0000-4000-8000-000000000001";
    /// One that comes with the game, and so is on the service's list of picks.
    static constexpr const char* Pick = "GAL00005-0000-4000-8000-000000000001";

    void UseIn(TestGame& game, const std::string& name = "127.0.0.1") const {
        game.Do([&] { WebApi::instance->SetHost(name + ":" + std::to_string(service.Port())); });
    }

    /// Of the current game's player, on the land of the first sample. Returns what the service answers.
    std::string Save(TestGame& game, MapRecords::World map) const {
        std::vector<WebCall> calls;
        game.Do([&] {
            map.terrain = ReadMap(Sample).terrain;
            const std::pair<const char*, std::string> pictures[]{
                {"heightmapl", map.terrain.heightMapFileNameL},
                {"heightmapr", map.terrain.heightMapFileNameR},
                {"splatmapl", map.terrain.splatMapFileNameL},
                {"splatmapr", map.terrain.splatMapFileNameR}};
            for (const auto& [part, name] : pictures)
                calls.push_back(WebApi::instance->Send(
                    {.path = ServicePaths::Maps,
                     .query = {{"t", "saveimage"}, {"mapid", map.UID}, {"image", part}},
                     .files = {{"myImage", name, "image/png",
                                *ReadMapFile(Sample, name, MapLimits::PictureBytes)}}}));
        });
        for (const WebCall& call : calls)
            if (const std::string answer = Await(game, call); answer != "OK")
                return answer;
        game.Do([&] {
            calls = {WebApi::instance->Send(ServicePaths::Maps,
                                            {{"t", "save"},
                                             {"u", CoreUser::instance->GetNickName()},
                                             {"mapid", map.UID},
                                             {"mapname", map.title},
                                             {"mapdesc", map.description},
                                             {"maptype", map.mainGameMode},
                                             {"status", std::to_string(map.status)},
                                             {"difficulty", map.mainDifficulty},
                                             {"editorversion", map.editorVersion},
                                             {"multidiff", map.supportsMultipleDifficulties ? "1" : "0"}},
                                            MapRecords::World::ToJSON(map))};
        });
        return Await(game, calls.front());
    }

    static std::string Await(TestGame& game, const WebCall& call) {
        while (!call.IsDone()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game.Step(0);
        }
        return call.Reply().body;
    }

private:
    TemporaryFolder folder;
    WebService service{
        {{.port = 0, .questionsPerMinute = 1'000'000}, folder.Path() + "/web.sqlite", CONTENT_FOLDER}};
};

/// For tests: a web service behind a slow line. It takes all maps, and answers nothing while it `isBusy`.
class SlowMaps : private Endpoint {
public:
    void UseIn(TestGame& game) const {
        game.Do([&] { WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port())); });
    }
    /// The status of each record that has arrived. Ask once all is done.
    const std::vector<std::string>& Statuses() const { return statuses; }

    std::atomic<bool> isBusy = false;

private:
    std::size_t LongestBody(const Question&) const override { return 32 << 20; }
    Answer Reply(const Question& question) override {
        while (isBusy)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (question["t"] == "save")
            statuses.push_back(question["status"]);
        return {Answer::Good, "OK"};
    }

    std::vector<std::string> statuses;
    const HttpServer server{{.port = 0}, {{ServicePaths::Maps, this}}};
};
