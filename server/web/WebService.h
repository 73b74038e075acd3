#pragma once

#include <string>

#include "server/web/HttpServer.h"
#include "server/web/ProfileEndpoint.h"
#include "server/web/ProgressEndpoint.h"
#include "server/web/PublishedFile.h"
#include "server/web/RankingEndpoint.h"
#include "server/web/ScoreEndpoint.h"
#include "server/web/VisitLogEndpoint.h"
#include "server/web/galaxy/GalaxyEndpoint.h"
#include "server/web/galaxy/MatchEndEndpoint.h"
#include "server/web/maps/MapsEndpoint.h"
#include "server/web/opponents/LadderEndpoint.h"
#include "server/web/opponents/MatchmakingEndpoint.h"
#include "server/web/opponents/PublishedEndpoints.h"
#include "server/web/opponents/UsersEndpoint.h"

struct WebServiceSettings : HttpServer::Settings {
    /// The database. Maps lie in a folder beside it.
    std::string file;
    /// What the makers publish: a folder with `maps/`, `galaxy.json`, `news.json` and `sales.json`, none of
    /// which need be there.
    std::string published;
    std::string PathOfPublished(const std::string& name) const {
        return published.empty() ? "" : published + "/" + name;
    }
    /// As the game has it in its `WebApi`.
    std::string signingPrefix = "k7";
    /// The game's `RequestsGameID`, for the requests that don't name it.
    std::string gameId = "5be1c7d09a3f4e62b8147c0d2f96a3e5";
    /// Of the war for the galaxy, in seconds.
    double galaxyDay = Quota::Day;
    War::Clock galaxyClock = War::SteadyTime();
    /// UDP, of the room service beside this one, where opponents meet; 0 while there is none.
    int roomPort = 0;
};

/// What the game keeps on the web: all endpoints, and the database behind them. It answers while it lives.
class WebService {
public:
    explicit WebService(const WebServiceSettings& settings)
        : database(settings.file),
          players(database),
          galaxyPlan(settings.PathOfPublished("galaxy.json"), &War::Check),
          war(database, galaxyPlan, settings.galaxyDay, settings.galaxyClock),
          mapStore(database, settings.file + "-maps"),
          publishedMaps(database, mapStore, settings.PathOfPublished("maps")),
          progress(database, players, settings.file + "-logs", settings.signingPrefix, settings.gameId),
          profiles(players),
          scores(database, players, settings.gameId),
          ranking(database, players, settings.gameId),
          matchEnds(database, players, settings.gameId, war),
          visitLogs(database, players, settings.gameId),
          maps(database, players, mapStore, publishedMaps, galaxyPlan, settings.gameId),
          galaxy(war),
          battles(war),
          ladderOfPlayers(database),
          matchmaking(meetingPlace, ladderOfPlayers, players, settings.gameId, settings.roomPort),
          users(meetingPlace, players, settings.gameId),
          ladder(ladderOfPlayers, players, settings.gameId),
          ladderResults(ladderOfPlayers, players, settings.gameId),
          newsFile(settings.PathOfPublished("news.json"), &NewsEndpoint::Check),
          news(newsFile, settings.published),
          salesFile(settings.PathOfPublished("sales.json"), &SalesEndpoint::Check),
          sales(salesFile),
          server(settings,
                 {{ProgressEndpoint::Path, &progress},
                  {ProfileEndpoint::Path, &profiles},
                  {ScoreEndpoint::Path, &scores},
                  {RankingEndpoint::Path, &ranking},
                  {MatchEndEndpoint::Path, &matchEnds},
                  {VisitLogEndpoint::Path, &visitLogs},
                  {MapsEndpoint::Path, &maps},
                  {GalaxyEndpoint::Path, &galaxy},
                  {GalaxyEndpoint::MakersPath, &galaxy},
                  {BattlesEndpoint::Path, &battles},
                  {MatchmakingEndpoint::Path, &matchmaking},
                  {UsersEndpoint::Path, &users},
                  {LadderEndpoint::Path, &ladder},
                  {LadderResultEndpoint::Path, &ladderResults},
                  {NewsEndpoint::Path, &news},
                  {SalesEndpoint::Path, &sales}},
                 &database) {}

    int Port() const { return server.Port(); }
    /// For HTTPS; as the server does it.
    void RenewCertificate() { server.RenewCertificate(); }
    /// How many new games were announced since the last call.
    int TakeAnnounced() {
        const std::lock_guard lock(meetingPlace.turn);
        return std::exchange(meetingPlace.announced, 0);
    }

    /// What was held off since the last call, and how often.
    std::map<std::string, int> TakeHeldOff() { return server.TakeHeldOff(); }

private:
    Database database;
    Players players;
    PublishedFile galaxyPlan;
    War war;
    MapStore mapStore;
    PublishedMaps publishedMaps;
    ProgressEndpoint progress;
    ProfileEndpoint profiles;
    ScoreEndpoint scores;
    RankingEndpoint ranking;
    MatchEndEndpoint matchEnds;
    VisitLogEndpoint visitLogs;
    MapsEndpoint maps;
    GalaxyEndpoint galaxy;
    BattlesEndpoint battles;
    MeetingPlace meetingPlace;
    Ladder ladderOfPlayers;
    MatchmakingEndpoint matchmaking;
    UsersEndpoint users;
    LadderEndpoint ladder;
    LadderResultEndpoint ladderResults;
    PublishedFile newsFile;
    NewsEndpoint news;
    PublishedFile salesFile;
    SalesEndpoint sales;
    /// The last to come and the first to go, since its thread uses the others.
    HttpServer server;
};
