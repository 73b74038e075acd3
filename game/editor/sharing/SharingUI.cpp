#include "game/editor/sharing/SharingUI.h"

#include <utility>

#include "engine/network/Network.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/sharing/MapSharing.h"
#include "game/editor/sharing/ValidationEditorUI.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/online/service/WebApi.h"

namespace {

/// Of a map that is on its way to the service, or there. That of this computer is no second place, and has no
/// other players.
const char* KeyOfPlace(bool isThere, bool isForAll) {
    const bool isHere = WebApi::IsHere(WebApi::instance->Host());
    if (!isThere)
        return isHere ? "Saving" : "MapIsSent";
    if (isForAll)
        return isHere ? "MapIsForAllHere" : "MapIsForAll";
    return isHere ? "MapIsOnlyHere" : "MapIsOnService";
}

}  // namespace

void SharingUI::Describe(ClassOf<SharingUI>& it) {
    it.Field("published", &SharingUI::published);
    it.Field("allowOthersEdit", &SharingUI::allowOthersEdit);
    it.Field("place", &SharingUI::place);
}

void SharingUI::OnCreated() {
    published->Changed.Add(*this, &SharingUI::AskForAll);
    allowOthersEdit->Changed.Add(*this, &SharingUI::AskForCopies);
    MapSharing::instance->Changed.Add(*this, &SharingUI::Show);
    MapDraft::instance->Changed.Add(*this, &SharingUI::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &SharingUI::Show);
}

void SharingUI::OnFirstFrame() {
    ValidationEditorUI::instance->Changed.Add(*this, &SharingUI::Show);
}

void SharingUI::OnFrame() {
    if (const bool has = MapDraft::instance->HasChanges(); std::exchange(hadChanges, has) != has)
        Show();
}

void SharingUI::Show() {
    const Ref<ValidationEditorUI> checks = ValidationEditorUI::instance;
    const MapSharing& sharing = *MapSharing::instance;
    const bool isMaster = network->Room().IsMaster();
    // Only once it is offered to all: the panel beside it may still want something for that.
    published->SetOn(MapDraft::instance->Map().status > 0);
    published->SetUsable(isMaster);
    // While the player is asked, what they want.
    const int status = checks && checks->IsOpen() ? checks->Status() : MapDraft::instance->Map().status;
    allowOthersEdit->SetOn(status > 1);
    allowOthersEdit->SetUsable(isMaster && status > 0);

    using enum MapSharing::Place;
    const auto say = [](const char* key) { return LocalizationManager::GetText(key); };
    const bool isPrivate = MapDraft::instance->Map().status == 0, hasFailed = sharing.Where() == Failed;
    const bool isHere = sharing.Where() == OnlyHere, isThere = sharing.Where() == OnService;
    const bool isOld = hadChanges && (isThere || (isHere && isPrivate));
    // Who shares it with nobody misses nothing without the service.
    const bool isTrouble = hasFailed || (isHere && !isPrivate);
    const bool isForAll = isThere && !isOld && !isPrivate;
    // Guests hear nothing of the service, but see that they can't switch these.
    const bool isForHost = sharing.Where() == Unsaved && !isMaster;
    place->object.SetActive(sharing.Where() != Unsaved || isForHost);
    place->SetPlainText(isOld ? say("MapHasChanges")
                        : isHere || hasFailed
                            ? sharing.Reason()
                            : say(isForHost ? "HostSetsThis" : KeyOfPlace(isThere, isForAll)));
    place->SetIcon(isTrouble ? "warning" : isForHost ? "" : !isOld && (isThere || isHere) ? "check" : "time");
    place->SetColour(isTrouble ? "warning" : isForAll ? "own" : "quiet");
}

void SharingUI::AskForAll() {
    ValidationEditorUI& checks = *ValidationEditorUI::instance;
    const bool wasOpen = checks.IsOpen();
    checks.Close();
    if (MapDraft::instance->Map().status > 0)
        MapSharing::instance->Publish(0);
    else if (!wasOpen)
        checks.Open(1);
}

void SharingUI::AskForCopies() {
    ValidationEditorUI::instance->Open(allowOthersEdit->IsOn() ? 2 : 1);
}
