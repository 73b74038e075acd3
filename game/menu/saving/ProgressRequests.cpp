/*
 * Builds the requests to the progress endpoint, judges their replies, and remembers which copies
 * this installation has sent. A save sends the list of remembered hashes along and then adds its
 * own; once a copy is confirmed or restored, `NoteCopy` shrinks the list to that one. The
 * functions keep no state of their own: name, game id and host are read anew for each request, and
 * the hashes live in the saved settings.
 */
#include "game/menu/saving/ProgressRequests.h"

#include "engine/text/Md5.h"
#include "engine/text/Utf8.h"
#include "game/foundation/log/WithoutSecrets.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

const std::string& GameId() {
    return AppSettings::instance->RequestsGameID;
}
const std::string& Name() {
    return CoreUser::instance->GetNickName();
}
std::string Hash() {
    // Depends on the current name, so it is computed for each request instead of being kept.
    return CoreUtils::GetHash(WebApi::instance->signingPrefix + Name() + GameId());
}

/// The hashes of the copies there that may be this installation's: the last that it has surely saved or
/// restored, and those that it has sent since, as an answer may get lost.
std::string KnownPrefKey(const std::string& host) {
    // One list for each host, so that hashes noted for one service are not sent to another.
    return "KnownBackup " + host;
}

std::vector<std::string> KnownCopies() {
    std::vector<std::string> known;
    Saved::Read(KnownPrefKey(WebApi::instance->Host()), known);
    return known;
}

void NoteSent(const std::string& record) {
    constexpr std::size_t Most = 8;
    std::vector<std::string> known = KnownCopies();
    AddOnce(known, Md5(record));
    // The first entry stays, because after `NoteCopy` it is the copy known to be there; the oldest
    // of those sent since gives way. With 8 entries, a ninth makes 9, the second is erased, and 8
    // remain.
    if (known.size() > Most)
        known.erase(known.begin() + 1);
    Saved::Write(KnownPrefKey(WebApi::instance->Host()), known);
}

WebCall Post(const std::string& label, const WebApi::Query& query, const std::string& body) {
    ProgressRequests::LogForMakers(label + WebApi::instance->Address(ServicePaths::Progress, query));
    return WebApi::instance->Send(ServicePaths::Progress, query, body);
}

}  // namespace

bool ProgressRequests::HasService() {
    return !WebApi::instance->Host().empty();
}

WebCall ProgressRequests::Load(const std::string& identifier) {
    return WebApi::instance->Send(
        ServicePaths::Progress,
        {{"t", "load"}, {"gameid", GameId()}, {"itchid", identifier}, {"u", Name()}, {"hash", Hash()}});
}

WebCall ProgressRequests::Save(const std::string& identifier, const std::string& record) {
    // The query is built before `NoteSent` runs, so `known` names the earlier copies and not this
    // record.
    const WebCall call = Post("CloudSaveRequest:",
                              {{"t", "save"},
                               {"gameid", GameId()},
                               {"u", Name()},
                               {"oculusid", CoreUser::instance->CurrentUser.Id},
                               {"itchid", identifier.empty() ? Name() : identifier},
                               {"hash", Hash()},
                               {"known", KnownCopies()}},
                              record);
    // Noted without waiting for the reply: if that gets lost, the service may still hold this
    // record, and the next save has to name it as known.
    NoteSent(record);
    return call;
}

void ProgressRequests::NoteCopy(const std::string& host, const std::string& record) {
    // Replaces the whole list, so a confirmed copy ends the uncertainty about all that was sent
    // before it.
    Saved::Write(KnownPrefKey(host), std::vector<std::string>{Md5(record)});
}

WebCall ProgressRequests::SaveLog(const std::string& identifier, const std::string& log) {
    return Post("CloudLogSaveRequest:",
                {{"t", "saveLog"}, {"gameid", GameId()}, {"u", Name()}, {"itchid", identifier}}, log);
}

bool ProgressRequests::IsFound(const WebReply& reply) {
    const auto text = FetchedText(reply);
    // A reply can be fetched well and still say that there is no copy, hence the look into its
    // text.
    return text && text->find("ID not found") == std::string::npos;
}

bool ProgressRequests::IsAccepted(const WebReply& reply) {
    const auto text = FetchedText(reply);
    return text && LowerCase(*text).find("ok") != std::string::npos;
}

void ProgressRequests::LogForMakers(const std::string& text) {
    if (AppSettings::instance->GodMode)
        LogInfo(WithoutSecrets(text));
}
