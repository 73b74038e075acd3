#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Picture.h"
#include "engine/time/Routine.h"

/// Shows the makers' news in the hangar, each item until the player has closed it once.
class NotificationsController : public Component {
public:
    static void Describe(ClassOf<NotificationsController>& it);

    /// Only for people: to a script, a dialog that comes at its own time is in the way.
    static inline PerGame<bool> isWanted;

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
