#pragma once

#include <string>

#include "server/web/HttpServer.h"
#include "server/web/ProgressEndpoint.h"

struct WebServiceSettings : HttpServer::Settings {
    /// The database.
    std::string file;
    /// As the game has it in its `WebApi`.
    std::string signingPrefix = "k7";
};

/// What the game keeps on the web: all endpoints, and the database behind them. It answers while it lives.
class WebService {
public:
    explicit WebService(const WebServiceSettings& settings)
        : database(settings.file),
          players(database),
          progress(database, players, settings.signingPrefix),
          server(settings, {{ProgressEndpoint::Path, &progress}}) {}

    int Port() const { return server.Port(); }

private:
    Database database;
    Players players;
    ProgressEndpoint progress;
    /// The last to come and the first to go, since its thread uses the others.
    HttpServer server;
};
