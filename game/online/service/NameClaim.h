#pragma once

#include <set>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/time/Routine.h"

/// Whether the web service counts what is done under the player's name. Where it is somebody else's it counts
/// nothing, so it is asked whenever name or service have changed. The player reads of it once, in the hangar,
/// where `NameField` goes on showing it.
class NameClaim : public Component {
public:
    static void Describe(ClassOf<NameClaim>&) {}

    static inline Instance<NameClaim> instance;

    /// The player's name is somebody else's on the service in use.
    bool IsRefused() const;
    bool IsRefused(const std::string& host, const std::string& name) const;
    /// The service has refused something because of it.
    void NoteRefusal(const std::string& host, const std::string& name);
    /// The player knows already that this name is taken on the service in use.
    void NoteRead(const std::string& name);
    /// The player may have proved that the name is theirs.
    void AskAgain() { asked.clear(); }

    /// `IsRefused` may have another answer now.
    Event<> Changed;

private:
    void OnCreated() override;
    void OnFrame() override;

    Routine Ask(std::string host, std::string name);
    Routine TellPlayer();

    /// Each is a host and a name.
    std::string asked;
    std::set<std::string> refused;
    double nextLook = 0;
    RoutineHandle asking, telling;
};
