#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/classes/Ref.h"
#include "engine/sound/Sound.h"

class SoundSource;

/// Who may speak to the player. All that is said goes through here, whoever says it, so that no two lines
/// overlap:
///
///     speech->Say(*robot, line, Speech::Urgency::Warning);
///
/// More urgent words cut others off. All else waits for silence, and stays unsaid if that doesn't come soon.
class Speech : public System {
public:
    /// The most urgent last.
    enum class Urgency {
        /// Praise: it doesn't wait, but is heard out.
        Aside,
        Advice,
        /// What a place or a mission is about.
        Story,
        /// Also what is taught.
        Warning,
        Outcome,
        Countdown
    };
    /// A speaker says one thing at a time: of what it wants to say, the most urgent, or the latest of these.
    /// What it is saying already isn't begun again.
    void Say(SoundSource& speaker, const Sound& line, Urgency urgency);
    /// A unit answers after a short pause, if nobody speaks but others that say the same.
    void Answer(SoundSource& unit, const Sound& line, float pause);
    /// It ends what it says, and forgets what it was about to say.
    void Hush(SoundSource& speaker);

    bool IsSilent() const;
    /// It speaks, or waits for its turn.
    bool IsSpeaking(const Ref<SoundSource>& speaker) const;

private:
    struct Words {
        Ref<SoundSource> speaker;
        Sound line;
        Urgency urgency = Urgency::Aside;
        /// In seconds.
        float patience = 0;
    };
    void Receive() override;
    void Begin(const Words& words);

    Words said;
    /// One of each speaker.
    std::vector<Words> waiting;
};

inline PerGame<Speech> speech;
