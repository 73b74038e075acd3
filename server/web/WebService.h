#pragma once

#include <string>

#include "server/web/HttpServer.h"
#include "server/web/MapsEndpoint.h"
#include "server/web/MatchLogEndpoint.h"
#include "server/web/ProfileEndpoint.h"
#include "server/web/ProgressEndpoint.h"
#include "server/web/RankingEndpoint.h"
#include "server/web/ScoreEndpoint.h"

struct WebServiceSettings : HttpServer::Settings {
    /// The database.
    std::string file;
    /// As the game has it in its `WebApi`.
    std::string signingPrefix = "k7";
    /// The game's `RequestsGameID`, for the requests that don't name it.
    std::string gameId = "5be1c7d09a3f4e62b8147c0d2f96a3e5";
};

/// What the game keeps on the web: all endpoints, and the database behind them. It answers while it lives.
class WebService {
public:
    explicit WebService(const WebServiceSettings& settings)
        : database(settings.file),
          players(database),
          progress(database, players, settings.signingPrefix, settings.gameId),
          profiles(players),
          scores(database, players, settings.gameId),
          ranking(database, players, settings.gameId),
          matchLogs(database, players, settings.gameId),
          maps(database, players, settings.gameId),
          server(settings, {{ProgressEndpoint::Path, &progress},
                            {ProfileEndpoint::Path, &profiles},
                            {ScoreEndpoint::Path, &scores},
                            {RankingEndpoint::Path, &ranking},
                            {MatchLogEndpoint::Path, &matchLogs},
                            {MapsEndpoint::Path, &maps}}) {}

    int Port() const { return server.Port(); }

private:
    Database database;
    Players players;
    ProgressEndpoint progress;
    ProfileEndpoint profiles;
    ScoreEndpoint scores;
    RankingEndpoint ranking;
    MatchLogEndpoint matchLogs;
    MapsEndpoint maps;
    /// The last to come and the first to go, since its thread uses the others.
    HttpServer server;
};
