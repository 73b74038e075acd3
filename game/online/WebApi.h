#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/web/WebCall.h"

/// The way to the game's web service: where it is, and by which key it knows this installation.
///
///     const WebCall call = WebApi::instance->Send("/Games/Api/progress.php", {{"t", "load"}});
///     co_await call;
class WebApi : public Component {
public:
    static void Describe(ClassOf<WebApi>& it);

    static inline Instance<WebApi> instance;
    /// Only a game that somebody plays turns to `usualHost`, so that no test or picture ever touches a
    /// service that happens to run there.
    static inline PerGame<bool> isPlayed;

    static constexpr const char* hostPrefKey = "WebHost";
    static constexpr const char* installationPrefKey = "InstallationKey";

    // ---- Set by the template

    /// Until the player names another.
    std::string usualHost;
    /// Goes into the hash of a request; the service has the same.
    std::string signingPrefix;

    /// "http://127.0.0.1:8055"; empty when there is none.
    std::string Host() const;
    /// Keeps what the player has typed, with "http://" where it names no scheme; nothing brings back the
    /// usual one.
    void SetHost(const std::string& host);

    /// Names and values, in their order; they are encoded here.
    using Query = std::vector<std::pair<std::string, std::string>>;
    std::string Address(const std::string& path, const Query& query) const;
    /// A GET, or with a body a POST. Keep what it returns: the request ends with it.
    [[nodiscard]] WebCall Send(const std::string& path, const Query& query,
                               const std::optional<std::string>& body = {}) const;

private:
    void OnCreated() override;
};
