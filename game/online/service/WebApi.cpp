/*
 * Decides where the web service is, builds requests to it and sends them. Host gives the address
 * that the player has named or else the game's own choice; Prepare adds the installation's key and
 * the limits, and SendTo sends and remembers which hosts have answered by TLS. Send makes one
 * attempt, whereas Tell starts a routine that repeats a result until it is accepted, refused for
 * good or given up. A refusal because of the name goes to NameClaim, and the result waits there
 * for a name that counts.
 */
#include "game/online/service/WebApi.h"

#include <sodium.h>

#include "engine/Web.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/text/Guid.h"
#include "engine/text/Hex.h"
#include "engine/text/Percent.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/NameClaim.h"
#include "game/online/service/Nick.h"
#include "game/online/service/Refusals.h"

namespace {

constexpr int SecondsOfPatience = 10;

/// It also lies in a file of its own. Who has lost the preferences has lost the progress, and only this key
/// gets that back from the service.
std::string InstallationKey() {
    constexpr const char* KeyFile = "installation.key";
    Preferences& preferences = Game::Current()->preferences;
    DataFolder& files = Game::Current()->files;
    std::string key = preferences.GetText(WebApi::installationPrefKey);
    const bool isKnown = !key.empty(), hasFile = files.Exists(KeyFile);
    // The preferences come first; the file is read only when they have no key. If its content is
    // no GUID, a new key is made.
    if (!isKnown && hasFile)
        key = files.Read(KeyFile);
    if (!isKnown && !IsGuid(key))
        key = NewGuid();
    try {
        // The service will tie the player's name to it, so it must outlive a crash before it is used.
        if (!hasFile || !isKnown)
            files.Write(KeyFile, key);
    } catch (const std::exception&) {
        // A key from the preferences is still kept there, so a failed write can be borne. A new
        // one would exist nowhere, so the caller gets the error.
        if (!isKnown)
            throw;
    }
    preferences.SetText(WebApi::installationPrefKey, key);
    return key;
}

/// Those that were reached by TLS, though their addresses don't ask for it. They are never spoken to without,
/// or whoever sits on the way could read the key by letting TLS fail.
constexpr const char* EncryptedPrefKey = "EncryptedHosts";

std::vector<std::string> EncryptedHosts() {
    std::vector<std::string> hosts;
    Saved::Read(EncryptedPrefKey, hosts);
    return hosts;
}

/// "example.org" of "https://example.org:8055"; empty when there is no service.
std::string NameIn(const std::string& host) {
    if (host.empty())
        return "";
    const std::size_t start = host.find("://") + 3;
    return LowerCase(host.substr(start, host.find_first_of(":/", start) - start));
}

/// ":8055" of "http://127.0.0.1:8055".
std::string PortIn(const std::string& host) {
    // If the first colon is also the last, it belongs to "://" and there is no port.
    const std::size_t colon = host.rfind(':');
    return colon == host.find(':') ? "" : host.substr(colon);
}

}  // namespace

void WebApi::Describe(ClassOf<WebApi>& it) {
    it.Field("usualHost", &WebApi::usualHost);
    it.Field("signingPrefix", &WebApi::signingPrefix);
}

void WebApi::OnCreated() {
    if (!instance)
        instance = *this;
}

// ---- Where it is

std::string WebApi::Host() const {
    const std::string named = Game::Current()->preferences.GetText(hostPrefKey);
    return named.empty() ? HostByItself() : named;
}

std::string WebApi::HostName() const {
    return NameIn(Host());
}

std::string WebApi::HostByItself() const {
    if (!*isPlayed)
        return "";
    const auto rooms =
        ServerChoice::Chosen() == ServerChoice::SelfHosted ? ServerChoice::Address() : std::nullopt;
    return rooms ? "http://" + rooms->host + PortIn(usualHost) : usualHost;
}

void WebApi::SetHost(const std::string& host) {
    std::string_view bare = Trimmed(host);
    while (bare.ends_with('/'))
        bare.remove_suffix(1);
    const std::string whole = (bare.find("://") == bare.npos ? "http://" : "") + std::string(bare);
    // Naming a host anew forgets that it was once reached by TLS, so it can be spoken to without
    // again.
    std::vector<std::string> encrypted = EncryptedHosts();
    if (std::erase(encrypted, whole) > 0)
        Saved::Write(EncryptedPrefKey, encrypted);
    // Nothing is stored for the host that would be chosen anyway, so Host goes on following the
    // choice of server.
    if (bare.empty() || whole == HostByItself())
        Game::Current()->preferences.Delete(hostPrefKey);
    else
        Game::Current()->preferences.SetText(hostPrefKey, whole);
}

bool WebApi::IsHere(const std::string& host) {
    const std::string name = NameIn(host);
    return name == "localhost" || name.starts_with("127.");
}

// Only the usual host gets the key itself. Any other gets a keyed hash of its name, from which the
// key can't be worked out and which is of no use at another host. Port and scheme don't enter, so
// a change of either keeps the player's identity there.
std::string WebApi::KeyFor(const std::string& host) const {
    const std::string key = InstallationKey();
    if (host == usualHost)
        return key;
    const auto bytes = [](const std::string& text) {
        return reinterpret_cast<const unsigned char*>(text.data());
    };
    const std::string name = NameIn(host);
    std::string sum(crypto_generichash_BYTES, 0);
    crypto_generichash(reinterpret_cast<unsigned char*>(sum.data()), sum.size(), bytes(name), name.size(),
                       bytes(key), key.size());
    return Hex(sum);
}

// ---- What is asked

WebApi::Value::Value(const std::string& text) : encoded(PercentEncoded(text)) {}

// The plus between the texts is not encoded: "a" and "b" give "a+b".
WebApi::Value::Value(const std::vector<std::string>& list) {
    for (const std::string& text : list)
        encoded += (encoded.empty() ? "" : "+") + PercentEncoded(text);
}

std::string WebApi::At(const std::string& host, const std::string& path, const Query& query) {
    constexpr std::string_view Plain = "http://";
    std::string address = host + path;
    if (host.starts_with(Plain) && Contains(EncryptedHosts(), host))
        address.replace(0, Plain.size(), "https://");
    // The first pair follows "?", the others "&". Values are encoded already; names are taken as
    // they are.
    for (char before = '?'; const auto& [name, value] : query)
        address += std::exchange(before, '&') + name + "=" + value.encoded;
    return address;
}

WebRequest WebApi::Prepare(const Request& request) const {
    return {.address = Address(request.path, request.query),
            // Within this computer nobody listens in.
            .prefersTls = !IsHere(Host()),
            .headers = {{"X-Installation-Key", KeyFor(Host())},
                        // Opponents are sought among games that can meet in a room.
                        {"X-Game-Version",
                         CorePhotonLauncher::instance ? CorePhotonLauncher::instance->Version() : ""}},
            .body = request.body ? std::optional(PercentEncoded(*request.body)) : std::nullopt,
            .files = request.files,
            .downloadTo = request.downloadTo,
            .patience = SecondsOfPatience,
            .longestBody = request.longestAnswer,
            .closesConnection = request.isBackground};
}

WebCall WebApi::Send(const Request& request) const {
    return SendTo(Host(), Prepare(request));
}

WebCall WebApi::SendTo(const std::string& host, const WebRequest& request) {
    // The host is copied into the callback, which runs when the reply has come.
    return Web().Send(request, [host](const WebReply& reply) {
        std::vector<std::string> encrypted = EncryptedHosts();
        if (reply.isEncrypted && host.starts_with("http://") && !Contains(encrypted, host)) {
            encrypted.push_back(host);
            Saved::Write(EncryptedPrefKey, encrypted);
        }
        // Told directly, because Note passes over a service that hasn't answered, and here the
        // player has to learn why nothing is sent.
        if (reply.lacksTls && Contains(encrypted, host))
            Refusals::instance->Tell(FetchedText(reply).Problem().Text());
    });
}

WebCall WebApi::Send(const std::string& path, const Query& query,
                     const std::optional<std::string>& body) const {
    return Send({.path = path, .query = query, .body = body});
}

RoutineHandle WebApi::Tell(const Result& result) {
    return Start(TellUntilAnswered(result));
}

RoutineHandle WebApi::Tell(const std::string& path, const Query& query) {
    return Tell({.path = path, .query = [query] { return query; }});
}

// The result is a copy, as the routine may go on for long after its caller. Unanswered tries are
// repeated after 2, 4, 8 and so on up to 1024 seconds: ten pauses, about 34 minutes in all.
Routine WebApi::TellUntilAnswered(Result result) {
    constexpr float FirstPause = 2, LongestPause = 1024;
    // Fixed for all attempts, so that a result doesn't move to another service when the player
    // changes the host.
    const std::string host = Host();
    WebRequest request = Prepare({.path = result.path, .query = result.query()});
    // The one in the request. The player may take another during a pause.
    std::string name = CoreUser::instance->GetNickName();
    for (float pause = FirstPause;;) {
        const WebCall call = SendTo(host, request);
        co_await call;
        const Fetched<std::string> word = FetchedWord(call.Reply());
        // Called after each attempt, not just the last one.
        if (result.heard)
            result.heard(word);
        if (word)
            co_return;
        const ServiceProblem& problem = word.Problem();
        if (problem.IsAboutName()) {
            NameClaim& claim = *NameClaim::instance;
            claim.NoteRefusal(host, name);
            // There is no limit to this wait. It ends with another name or when the service grants
            // the present one.
            co_await Until([&claim, host] {
                return HasName() && !claim.IsRefused(host, CoreUser::instance->GetNickName());
            });
            // The query is made anew for the name of now. If the name is the same and has been
            // granted meanwhile, the address is equal and is sent again.
            const std::string before = std::exchange(request.address, At(host, result.path, result.query()));
            const std::string old = std::exchange(name, CoreUser::instance->GetNickName());
            // It belongs to the old name.
            if (request.address == before && name != old)
                co_return;
        } else if (problem.MayPass() && pause <= LongestPause) {
            co_await RealSeconds(pause);
            pause *= 2;
        } else {
            // Reached by a final refusal or after the longest pause. Silence comes here too, but
            // Note doesn't tell of it.
            if (result.what)
                Refusals::instance->Note(result.what, problem);
            co_return;
        }
    }
}

// For addresses other than the service's: the request has none of the headers from Prepare, so the
// installation's key is not sent along.
WebCall WebApi::FetchOpenly(const std::string& address, const std::string& downloadTo) {
    return Web().Send({.address = address,
                       .downloadTo = downloadTo,
                       .patience = SecondsOfPatience,
                       .longestBody = Request().longestAnswer});
}
