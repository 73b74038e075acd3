#pragma once

#include <optional>

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/time/Routine.h"
#include "game/online/service/Fetched.h"

/// The page "Opponent": one button that finds somebody to play against, and how that goes.
class PVPUIController : public Component {
public:
    static void Describe(ClassOf<PVPUIController>& it);

    // ---- Set by the template

    /// The two players, and below them how long it may take.
    Ref<SceneObject> duel;
    Ref<Text> playerName, rating, rival, rivalStatus;
    /// Seen once there is an opponent, in place of an empty frame.
    Ref<SceneObject> rivalPortrait;
    Ref<Bar> progressBar;
    /// In place of the players: why there is nobody.
    Ref<Text> notice;
    /// The one thing to do, and the ways out.
    Ref<Button> search, cancel, notify, decline, chooseName;
    /// To be asked during other matches.
    Ref<Switch> notifySelector;
    /// The best players, beside it.
    Ref<SceneObject> ladder;

    // ---- What its controls do

    void SearchGame();
    /// From another page.
    void OpenAndSearch();
    void CancelRequest();
    /// After a search that found nobody: to be asked later, or not.
    void Submit(bool isWaiting);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    /// Until it answers.
    Routine AskService();
    void Show();

    /// While the web service does not answer. Neither a name nor a search is of any use then.
    std::optional<ServiceProblem> silence;
    RoutineHandle asking;
};
