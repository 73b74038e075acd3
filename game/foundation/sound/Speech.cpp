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
    if (IsSilent() || urgency > said.urgency) {
        Begin(words);
        return;
    }
    const bool isBeingSaid = said.speaker == words.speaker && said.line == line;
    if (isBeingSaid || urgency == Urgency::Aside)
        return;
    const auto own = std::ranges::find(waiting, words.speaker, &Words::speaker);
    if (own == waiting.end())
        waiting.push_back(words);
    else if (urgency >= own->urgency)
        *own = words;
}

void Speech::Answer(SoundSource& unit, const Sound& line, float pause) {
    if (line.IsNone() || (!IsSilent() && said.line != line))
        return;
    said = {.speaker = unit, .line = line, .urgency = Urgency::Warning};
    unit.SetClip(line);
    unit.PlayAfter(pause);
}

void Speech::Hush(SoundSource& speaker) {
    const Ref<SoundSource> one = speaker;
    std::erase_if(waiting, [&](const Words& words) { return words.speaker == one; });
    if (said.speaker == one && !IsSilent())
        speaker.SetClip({});
}

bool Speech::IsSilent() const {
    return !said.speaker || said.speaker->Clip() != said.line || !said.speaker->IsClipPlaying();
}

bool Speech::IsSpeaking(const Ref<SoundSource>& speaker) const {
    return (said.speaker == speaker && !IsSilent()) ||
           std::ranges::count(waiting, speaker, &Words::speaker) > 0;
}

void Speech::Receive() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    for (Words& words : waiting)
        words.patience -= seconds;
    if (!waiting.empty() && IsSilent()) {
        const auto next = std::ranges::max_element(waiting, {}, &Words::urgency);
        const Words words = *next;
        waiting.erase(next);
        if (words.speaker)
            Begin(words);
    }
    std::erase_if(waiting, [](const Words& words) { return words.patience <= 0; });
}

void Speech::Begin(const Words& words) {
    if (!IsSilent())
        said.speaker->SetClip({});
    said = words;
    if (words.urgency == Urgency::Aside)
        said.urgency = Urgency::Warning;
    words.speaker->Play(words.line);
}
