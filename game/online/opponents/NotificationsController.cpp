/*
 * Fetches one item of news on the first frame and shows it in a dialog, unless its id is among
 * those already shown. The text appears first, and a picture follows through a routine of its own.
 * Closing through SavePlayerPref stores the id, which is what keeps the item from coming back.
 */
#include "game/online/opponents/NotificationsController.h"

#include "engine/data/Image.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"

void NotificationsController::Describe(ClassOf<NotificationsController>& it) {
    it.Field("notificationsPanel", &NotificationsController::notificationsPanel);
    it.Field("title", &NotificationsController::title);
    it.Field("desc", &NotificationsController::desc);
    it.Field("thisImage", &NotificationsController::thisImage);
    it.Method("SavePlayerPref", &NotificationsController::SavePlayerPref);
}

void NotificationsController::notificationInfo::Describe(ClassOf<notificationInfo>& it) {
    it.Field("Id", &notificationInfo::Id);
    it.Field("Title", &notificationInfo::Title);
    it.Field("Description", &notificationInfo::Description);
    it.Field("ImageUrl", &notificationInfo::ImageUrl);
}

void NotificationsController::OnFirstFrame() {
    // Nothing is requested when no host is set.
    if (*isWanted && !WebApi::instance->Host().empty())
        Start(GetNotification());
}

Routine NotificationsController::GetNotification() {
    const WebCall call = WebApi::instance->Send("/Games/Api/notifications.php", {});
    co_await call;
    const auto info = FetchedRecord<notificationInfo>(call.Reply());
    // An item without an id is dropped as well, since closing it could not be remembered.
    if (!info || info->Id.empty() || Contains(AppSettings::instance->shownNotifications, info->Id))
        co_return;
    // A newcomer has terms and settings to read first.
    co_await Until([] {
        return MainMenuController::instance->currentSection != MainMenuController::Section::FirstStart;
    });
    // Kept beyond this routine, because SavePlayerPref needs the id when the player closes the
    // dialog.
    thisNotification = *info;
    // A service may bring news of its own, which nobody has translated.
    title->SetPlainText(LocalizationManager::GetText(info->Title));
    desc->SetPlainText(LocalizationManager::GetText(info->Description));
    desc->object.SetActive(!info->Description.empty());
    // Stays hidden until LoadImage has a picture to show, so a failed download leaves a dialog
    // with text only.
    thisImage->object.SetActive(false);
    notificationsPanel->Open();
    // Started without being awaited, so the download does not hold up the dialog.
    if (!info->ImageUrl.empty())
        Start(LoadImage(info->ImageUrl));
}

// Takes either kind of address: "/a.png" gets the host put before it, while one without a leading
// slash is used unchanged. The address is passed by value, so the routine owns its copy while it
// is suspended.
Routine NotificationsController::LoadImage(std::string address) {
    constexpr int LongestSide = 2048;
    // A path is one of the service's own.
    const WebCall call =
        WebApi::FetchOpenly(address.starts_with('/') ? WebApi::instance->Host() + address : address);
    co_await call;
    const auto bytes = FetchedText(call.Reply());
    if (!bytes)
        co_return;
    thisImage->SetImage(
        std::make_shared<const Image>(Image::DecodeAtMost(*bytes, "the picture of the news", LongestSide)));
    thisImage->object.SetActive(true);
}

void NotificationsController::SavePlayerPref() {
    AppSettings& settings = *AppSettings::instance;
    // The id joins the list in memory before the list is written, so that the saved copy contains
    // it. Only this step marks an item as shown; one that was merely opened can come again.
    AddOnce(settings.shownNotifications, thisNotification.Id);
    Saved::Write(AppSettings::shownNotificationsPrefKey, settings.shownNotifications);
    notificationsPanel->Close();
}
