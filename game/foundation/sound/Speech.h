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
        /// Praise and answers: they don't wait, but are heard out.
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
    /// A unit answers an order after so many seconds, if nobody speaks but other units.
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
    bool IsHeard() const;

    Words said;
    /// Seconds of silence that still belong to it.
    float breath = 0;
    /// One of each speaker.
    std::vector<Words> waiting;
};

inline PerGame<Speech> speech;
