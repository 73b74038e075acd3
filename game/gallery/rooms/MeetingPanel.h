#pragma once

#include <vector>

#include "engine/panels/Text.h"
#include "game/gallery/rooms/Meeting.h"

/// Shows how the meeting stands: the connection, and who is there.
class MeetingPanel : public Component {
public:
    static void Describe(ClassOf<MeetingPanel>& it);

    // Set by the scene.
    Ref<Meeting> meeting;
    Ref<Text> status;
    /// One for each player that the room can hold.
    std::vector<Ref<Text>> rows;
    Ref<SceneObject> joinButton;
    Ref<SceneObject> leaveButton;

private:
    void OnFirstFrame() override;

    void Show();
    std::string Status() const;
};
