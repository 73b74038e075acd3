#pragma once

#include <string>

#include "engine/panels/Dialog.h"
#include "engine/panels/Picture.h"
#include "engine/time/Routine.h"

/// Shows the makers' news in the hangar, each item until the player has closed it once.
class NotificationsController : public Component {
public:
    static void Describe(ClassOf<NotificationsController>& it);

    // ---- Set by the template

    Ref<Dialog> notificationsPanel;
    Ref<Text> title, desc;
    Ref<Picture> thisImage;

    struct notificationInfo {
        std::string Id, Title, Description, ImageUrl;

        static void Describe(ClassOf<notificationInfo>& it);
    };

    /// The player has seen it.
    void SavePlayerPref();

private:
    void OnFirstFrame() override;

    Routine GetNotification();
    Routine LoadImage(std::string address);

    notificationInfo thisNotification;
};
