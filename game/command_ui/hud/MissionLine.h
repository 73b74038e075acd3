#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// Says what the players are there for, in the first seconds of a match and to who joins one. In a headset,
/// the first match also tells what the wrist shows. Whose side then mines nothing is told how.
class MissionLine : public Component {
public:
    static void Describe(ClassOf<MissionLine>& it);

    /// Below its object, which stays active.
    Ref<Text> line;

private:
    void OnFrame() override;
    void Show(const std::string& words);
    void Hide();
    void TellOfWrist();
    void AdviseMining();

    bool wasRunning = false;
};
