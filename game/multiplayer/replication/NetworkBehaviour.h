#pragma once

#include <string>
#include <string_view>

#include "engine/objects/Component.h"
#include "game/multiplayer/replication/NetworkReference.h"

/// A component with a small state that all peers share, kept in one property of the room. It needs no view of
/// its own. Change the state here first, then publish all of it with `SetProperties`.
class NetworkBehaviour : public Component {
public:
    /// The name of its property; see `MakeKey`.
    virtual const std::string& PropKey() const = 0;
    /// Takes what any peer has published, this one too. Expect anything in it.
    virtual void RecvState(const ValueTable& content) = 0;

    void SetProperties(const ValueTable& content) const;
    /// Takes the state that was published last, if there is one.
    void RecvStoredState();

protected:
    /// "ngm$1001$Lid$". The prefix names the kind of component and ends with "$"; no other "$" may be in it
    /// or in the path.
    static std::string MakeKey(std::string_view prefix, const NetworkReference& reference);

    // Derived classes call these from their own hooks.
    void OnCreated() override;
    /// Catches up with the room, now that all else in the scene is there too.
    void OnFirstFrame() override { RecvStoredState(); }
};
