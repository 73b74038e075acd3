#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class ZelvorActor;

/// What this player is warned of: the lines of the intercom, and the attacks that the map shows. A part of
/// `GameControllerBase`.
class MatchAlerts {
public:
    struct Alert {
        /// How many nests are left, or a text.
        enum class AlertType { Spawner, Base };
        AlertType type = AlertType::Spawner;
        std::string alertText;
    };
    /// The modes add and remove them.
    std::vector<Alert> activeAlerts;

    /// In words, for one nest too.
    static std::string NestsLeft(int count);
    /// Each call goes on to the next alert. Empty when there is none.
    std::string GetCurrentAlertText();
    /// That same one, as it is now.
    std::string PresentAlertText() const;
    /// The name of the icon for that same one; may be empty.
    std::string GetCurrentAlertIcon() const;

    struct AttackAlert {
        Ref<ZelvorActor> actor;
        /// Of the latest attack, in game time.
        float time = 0;
        /// Of the first.
        Vector3 position;
    };
    /// By the actor's id. The map removes those that are stale.
    std::map<int, AttackAlert> activeAttackAlerts;
    void AddAttackAlert(ZelvorActor& actor, float time, Vector3 position);
    /// In the last seconds.
    bool WasAttacked(const ZelvorActor& actor) const;

private:
    /// None before the first one is shown, and once it has been removed.
    const Alert* PresentAlert() const;

    /// Counted from 1.
    std::size_t currentAlert = 0;
};
