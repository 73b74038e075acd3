#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"
#include "engine/web/WebCall.h"

template <class T>
class Fetched;

/// The way to the game's web service: where it is, and by which key it knows this installation. `Fetched`
/// reads what comes back.
///
///     const WebCall call = WebApi::instance->Send("/Games/Api/progress.php", {{"t", "load"}});
///     co_await call;
class WebApi : public Component {
public:
    static void Describe(ClassOf<WebApi>& it);

    static inline Instance<WebApi> instance;
    /// Only a game that somebody plays turns to a service that nobody has named for the web, so that no test
    /// or picture ever touches one that happens to run there.
    static inline PerGame<bool> isPlayed;

    static constexpr const char* hostPrefKey = "WebHost";
    static constexpr const char* installationPrefKey = "InstallationKey";

    // ---- Set by the template

    /// Until the player names another, or plays on a server of their own choice.
    std::string usualHost;
    /// Goes into the hash of a request; the service has the same.
    std::string signingPrefix;

    // ---- Where it is

    /// "http://127.0.0.1:8055"; empty when there is none. It is the one that the player has named; else that
    /// beside the rooms, if their address was typed; else the usual one.
    std::string Host() const;
    /// Without scheme and port; empty when there is none.
    std::string HostName() const;
    /// Keeps what the player has typed, with "http://" where it names no scheme; nothing brings back the one
    /// that follows from the other choices. Who was reached by TLS is never spoken to without it, until the
    /// address comes by here again.
    void SetHost(const std::string& host);

    /// Whether nobody but this computer is asked there.
    static bool IsHere(const std::string& host);

    // ---- What is asked

    /// What stands for a name in a query; it is encoded here.
    class Value {
    public:
        Value(const char* text) : Value(std::string(text)) {}
        Value(const std::string& text);
        /// The service reads a list as one.
        Value(const std::vector<std::string>& list);

        std::string encoded;
    };
    /// In their order.
    using Query = std::vector<std::pair<std::string, Value>>;

    /// A GET, or with a body or files a POST.
    struct Request {
        std::string path;
        Query query;
        /// It is percent-encoded on its way.
        std::optional<std::string> body;
        /// Sent as a form, instead of a body.
        std::vector<WebFile> files;
        /// As that of a `WebRequest`.
        std::string downloadTo;
        /// A longer answer fails. A map's record or picture is the largest that there is.
        std::size_t longestAnswer = 8 << 20;
        /// For what is asked again and again while the player does something else: thousands may do so, and
        /// the service holds no connection for them.
        bool isBackground = false;
    };

    std::string Address(const std::string& path, const Query& query) const {
        return At(Host(), path, query);
    }
    /// Keep what it returns: the request ends with it.
    [[nodiscard]] WebCall Send(const Request& request) const;
    [[nodiscard]] WebCall Send(const std::string& path, const Query& query,
                               const std::optional<std::string>& body = {}) const;
    /// A result that counts once, however often it is told.
    struct Result {
        std::string path;
        /// Asked for again if the player has got another name.
        std::function<Query()> query;
        /// One of `Refusals`: the player reads of it if the service refuses.
        const char* what = nullptr;
        /// Hears what has come of each try.
        std::function<void(const Fetched<std::string>& word)> heard;
    };
    /// Sends it again and again, for half an hour, until the service has answered; then what it returns is
    /// done. The level may be left meanwhile. What is refused because the name is another player's waits until
    /// this one has a name that counts there.
    RoutineHandle Tell(const Result& result);
    RoutineHandle Tell(const std::string& path, const Query& query);
    /// A picture or file at whatever address the service has named. Its host learns nothing of this player.
    [[nodiscard]] static WebCall FetchOpenly(const std::string& address, const std::string& downloadTo = "");

private:
    void OnCreated() override;

    static std::string At(const std::string& host, const std::string& path, const Query& query);
    /// Until the player names one.
    std::string HostByItself() const;
    /// The usual host has the first key. Every other gets one of its own, so that no stranger's service
    /// learns the key that counts elsewhere.
    std::string KeyFor(const std::string& host) const;
    WebRequest Prepare(const Request& request) const;
    /// Remembers who speaks TLS.
    static WebCall SendTo(const std::string& host, const WebRequest& request);
    Routine TellUntilAnswered(Result result);
};
