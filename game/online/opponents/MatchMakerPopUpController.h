#pragma once

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// Asks the player in the midst of something else whether to play against somebody who has been found, and
/// tells how that goes on. It goes by itself, two seconds after its last word.
class MatchMakerPopUpController : public Component {
public:
    static void Describe(ClassOf<MatchMakerPopUpController>& it);

    // ---- Set by the template

    Ref<Text> msgTxt;
    Ref<Button> btnAccept, btnReject;
    /// How much of the time for an answer has passed.
    Ref<Bar> progress;

private:
    void OnCreated() override;
    void OnFrame() override;

    void Show();
    void Accept();
    void Reject();
    void DestroyThis() { object.Destroy(); }
};
