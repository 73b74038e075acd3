#pragma once

#include "engine/objects/SceneObject.h"

class Button;
class Dialog;
class Selector;
class Text;

/// The ways on from the end board. In a room only the master leads on; the others wait, or leave.
/// When all of them want to play again and the master does nothing, the match begins anew by itself.
class EndButtons : public Component {
public:
    static void Describe(ClassOf<EndButtons>& it);

    // Set by the template.
    Ref<SceneObject> nextLevelBtn, backToLobbyBtn, backToEditorBtn, backToShipBtn;
    Ref<Button> playAgainBtn;
    Ref<SceneObject> waitingForMasterAlert;
    /// Tells the master who wants to play again, or how many.
    Ref<Text> whoWantsMore;
    Ref<Dialog> difficultyPopUp;
    Ref<Selector> difficultyChoice;

    /// Those that fit, two seconds later; others when somebody comes or goes.
    void ShowButtons();

    void BtnExit();
    /// Asks for the difficulty, unless players fight each other.
    void BtnPlayAgain();
    /// From 0 for Easy to 3 for Insane.
    void ChangeGameDifficulty(int num);
    void PlayAgain();
    void BackToLobby();
    void BackToEditor();
    void LoadNextMission();

private:
    void Refresh();
    void ShowWhoWantsMore();
    void Reveal();

    void PlayAgainUnasked();

    /// As the dialog has it; it holds only once the match is played again.
    int chosenDifficulty = -1;
    /// All others want to play again.
    bool wasAwaited = false;
};
