/*
 * Gives each game one web client, made at first use and updated in Receive.
 */
#include "engine/Web.h"

#include "engine/PerGame.h"
#include "engine/System.h"

namespace {

class WebSystem : public System {
public:
    WebClient client;

    void Receive() override { client.Update(); }
};

PerGame<WebSystem> web;

}  // namespace

WebClient& Web() { return web->client; }
