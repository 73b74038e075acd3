#pragma once

#include <string>
#include <vector>

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Switch.h"
#include "engine/time/Routine.h"

/// The page "Players": who is online and what they do, and who of them was asked for a match.
class OnlineUsersPanelController : public Component {
public:
    static void Describe(ClassOf<OnlineUsersPanelController>& it);

    // ---- Set by the template

    /// Its rows are `OnlinePlayerRowController`s.
    Ref<List> list;
    int maxRowsPerPage = 13;
    Ref<SceneObject> loading;
    /// Why there is nobody else.
    Ref<Text> notice;
    /// Its parent also says why.
    Ref<Button> chooseName;
    /// Others may ask this player.
    Ref<Switch> availableSwitch;
    /// Of the player who was pressed last, or who has said yes.
    Ref<Text> chosenName, chosenStatus;
    Ref<SceneObject> chosen;
    /// While the one who has said yes is on the way.
    Ref<Bar> progress;
    Ref<Button> cancel;

    struct OnlineUser {
        std::string u, type;

        static void Describe(ClassOf<OnlineUser>& it);
    };

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    Routine GetAllOnlinePlayers();
    void ShowOnlineUsers();
    void ShowChosen();

    /// By the web service, when it was last asked who is there.
    bool isAnswered = false;
    /// The last one.
    bool hasLostAnswer = false;
    std::vector<OnlineUser> onlineUsers;
    std::string chosenUser;
    float findUsersTimer = 0;
    RoutineHandle asking;
};
