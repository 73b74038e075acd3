/*
 * Builds and sends the requests to the web service, each with a key made once for this
 * installation.
 */
#include "game/online/WebApi.h"

#include "engine/Web.h"
#include "engine/data/Preferences.h"
#include "engine/text/Guid.h"
#include "engine/text/Percent.h"
#include "engine/text/Strings.h"

namespace {

constexpr int SecondsOfPatience = 10;

std::string InstallationKey() {
    Preferences& preferences = Game::Current()->preferences;
    if (const std::string key = preferences.GetText(WebApi::installationPrefKey); !key.empty())
        return key;
    preferences.SetText(WebApi::installationPrefKey, NewGuid());
    try {
        // The service will tie the player's name to it, so it must outlive a crash before it is used.
        preferences.Save();
    } catch (const std::exception&) {
        // Takes the unsaved key out again, or the next request would find it and use it although
        // it was never written.
        preferences.Delete(WebApi::installationPrefKey);
        throw;
    }
    return preferences.GetText(WebApi::installationPrefKey);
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

std::string WebApi::Host() const {
    return Game::Current()->preferences.GetText(hostPrefKey, *isPlayed ? usualHost : "");
}

void WebApi::SetHost(const std::string& host) {
    std::string_view bare = Trimmed(host);
    while (bare.ends_with('/'))
        bare.remove_suffix(1);
    const std::string whole = (bare.find("://") == bare.npos ? "http://" : "") + std::string(bare);
    if (bare.empty() || whole == usualHost)
        Game::Current()->preferences.Delete(hostPrefKey);
    else
        Game::Current()->preferences.SetText(hostPrefKey, whole);
}

std::string WebApi::Address(const std::string& path, const Query& query) const {
    std::string address = Host() + path;
    // The first pair follows '?' and later ones '&', so a=1 and b=2 give "?a=1&b=2". Only values
    // are encoded, so a name must not need it.
    for (char before = '?'; const auto& [name, value] : query)
        address += std::exchange(before, '&') + name + "=" + PercentEncoded(value);
    return address;
}

WebCall WebApi::Send(const std::string& path, const Query& query,
                     const std::optional<std::string>& body) const {
    return Web().Send({.address = Address(path, query),
                       .headers = {{"X-Installation-Key", InstallationKey()}},
                       .body = body ? std::optional(PercentEncoded(*body)) : std::nullopt,
                       .patience = SecondsOfPatience});
}
