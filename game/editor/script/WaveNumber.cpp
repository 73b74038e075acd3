/*
 * Shows one number of a wave on a selector and writes the chosen one back. Show comes first, since
 * it fills the list in which WriteTo looks up the selector's index. A choice only raises Chosen;
 * the wave changes when WriteTo is called.
 */
#include "game/editor/script/WaveNumber.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Selector.h"
#include "engine/text/NumberText.h"
#include "game/foundation/language/Filled.h"

void WaveNumber::Describe(ClassOf<WaveNumber>& it) {
    it.Field("kind", &WaveNumber::kind);
    it.Field("offered", &WaveNumber::offered);
}

void WaveNumber::OnCreated() {
    selector = object.Get<Selector>();
    selector->Changed.Add(*this, [this](int) { Chosen.Raise(); });
}

void WaveNumber::Show(const Wave& wave) {
    const float number = ReadFrom(wave);
    numbers = offered;
    // Needs `offered` to be in rising order. If 5, 10 and 15 are offered and the wave has 7, the
    // place is before 10 and the index is 1; 7 is then put in there. The index is taken first, as
    // inserting makes the iterator invalid.
    const auto place = std::ranges::lower_bound(numbers, number);
    const int index = int(place - numbers.begin());
    if (place == numbers.end() || *place != number)
        numbers.insert(place, number);
    std::vector<std::string> titles;
    for (const float each : numbers)
        titles.push_back(TextOf(each));
    selector->SetTitles(titles);
    selector->ShowIndex(index);
    // A count without any kind to spawn cannot be changed.
    selector->SetUsable((kind != Kind::Enemies || !wave.enemyTypes.empty()) &&
                        (kind != Kind::Bosses || !wave.bossTypes.empty()));
}

float WaveNumber::ReadFrom(const Wave& wave) const {
    constexpr float Percent = 100;
    switch (kind) {
        case Kind::Enemies:
            return float(wave.enemiesToSpawn);
        case Kind::Bosses:
            return float(wave.bossesToSpawn);
        case Kind::Seconds:
            return wave.secondsBetweenEnemies;
        case Kind::Health:
            // A fraction times 100 may miss the whole percent slightly; rounded, it matches an
            // offered number.
            return std::round(wave.hpBonus * Percent);
        case Kind::Damage:
            return std::round(wave.damageBonus * Percent);
    }
    return 0;
}

void WaveNumber::WriteTo(Wave& wave) const {
    constexpr float Percent = 100;
    // Throws if nothing has been shown yet, as the list is empty then.
    const float number = numbers.at(std::size_t(selector->Index()));
    switch (kind) {
        case Kind::Enemies:
            wave.enemiesToSpawn = int(number);
            break;
        case Kind::Bosses:
            wave.bossesToSpawn = int(number);
            break;
        case Kind::Seconds:
            wave.secondsBetweenEnemies = number;
            break;
        case Kind::Health:
            wave.hpBonus = number / Percent;
            break;
        case Kind::Damage:
            wave.damageBonus = number / Percent;
            break;
    }
}

std::string WaveNumber::TextOf(float number) const {
    if (kind == Kind::Seconds)
        return Filled("Seconds", Plain(number));
    // A bonus of -0.25 reads as −25 and none as +0.
    if (kind == Kind::Health || kind == Kind::Damage)
        return Filled("Percent", (number < 0 ? "−" : "+") + Plain(std::abs(number)));
    return Plain(number);
}
