/*
 * Lets one line at a time be heard. `Say` and `Answer` either start a line, remembered in `said`,
 * or leave it in `waiting` or unsaid. `Receive` then ages the waiting lines by real time and
 * begins the most urgent once there is silence.
 */
#include "game/foundation/sound/Speech.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/sound/SoundSource.h"

void Speech::Say(SoundSource& speaker, const Sound& line, Urgency urgency) {
    // Older news is no news.
    constexpr float Patience = 5;
    const Words words{speaker, line, urgency, Patience};
    if (line.IsNone())
        return;
    // Such words are so short that all but the most urgent let them end.
    const Urgency present = said.urgency == Urgency::Aside ? Urgency::Warning : said.urgency;
    if (IsHeard() && said.speaker == words.speaker && said.line == line)
        return;
    // A countdown is named apart because it must also cut off another countdown, which isn't less
    // urgent.
    if (IsSilent() || urgency > present || urgency == Urgency::Countdown) {
        Begin(words);
        return;
    }
    if (urgency == Urgency::Aside)
        return;
    // News as urgent as the speaker's waiting ones replace them and get the full 5 seconds again.
    const auto own = std::ranges::find(waiting, words.speaker, &Words::speaker);
    if (own == waiting.end())
        waiting.push_back(words);
    else if (urgency >= own->urgency)
        *own = words;
}

void Speech::Answer(SoundSource& unit, const Sound& line, float pause) {
    // One speaks for all that answer the same.
    if (line.IsNone() || !waiting.empty() || (IsHeard() && said.line == line) ||
        (!IsSilent() && said.urgency != Urgency::Aside))
        return;
    if (IsHeard())
        said.speaker->SetClip({});
    said = {.speaker = unit, .line = line, .urgency = Urgency::Aside};
    unit.SetClip(line);
    unit.PlayAfter(pause);
}

void Speech::Hush(SoundSource& speaker) {
    const Ref<SoundSource> one = speaker;
    std::erase_if(waiting, [&](const Words& words) { return words.speaker == one; });
    if (said.speaker == one && IsHeard())
        speaker.SetClip({});
}

bool Speech::IsSilent() const {
    return breath <= 0 && !IsHeard();
}

bool Speech::IsHeard() const {
    // The clip is compared too, since the source may have been given another one since.
    return said.speaker && said.speaker->Clip() == said.line && said.speaker->IsClipPlaying();
}

bool Speech::IsSpeaking(const Ref<SoundSource>& speaker) const {
    return (said.speaker == speaker && IsHeard()) ||
           std::ranges::count(waiting, speaker, &Words::speaker) > 0;
}

void Speech::Receive() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    for (Words& words : waiting)
        words.patience -= seconds;
    // Between two numbers there is no time for anything else.
    constexpr float BetweenNumbers = 0.6f;
    // The breath is refilled while a number is heard and runs down only after it.
    if (!IsHeard())
        breath -= seconds;
    else if (said.urgency == Urgency::Countdown)
        breath = BetweenNumbers;
    if (!waiting.empty() && IsSilent()) {
        const auto next = std::ranges::max_element(waiting, {}, &Words::urgency);
        // Copied first, because erasing invalidates `next`.
        const Words words = *next;
        waiting.erase(next);
        if (words.speaker)
            Begin(words);
    }
    // Done after the choice, so that words whose patience ends just now still get their chance.
    std::erase_if(waiting, [](const Words& words) { return words.patience <= 0; });
}

void Speech::Begin(const Words& words) {
    if (IsHeard())
        said.speaker->SetClip({});
    said = words;
    breath = 0;
    // What was urgent in the match is no news after it.
    if (words.urgency == Urgency::Outcome)
        waiting.clear();
    words.speaker->Play(words.line);
}
