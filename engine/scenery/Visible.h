#pragma once

#include "engine/objects/Component.h"

/// What can be seen in a scene or lights it, for as long as it is on.
class Visible : public Component {
public:
    /// Learns at once what comes into the game in which it was made, and what goes.
    class Viewer {
    public:
        Viewer();
        virtual ~Viewer();
        Viewer(const Viewer&) = delete;

        virtual void Appear(Visible& visible) = 0;
        virtual void Vanish(Visible& visible) = 0;
    };

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};
