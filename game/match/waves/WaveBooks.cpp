/*
 * Copies the master's wave state to the other peers in two ways: as streamed state, and as a
 * buffered call whenever the state or a counter has changed. Both carry the list that Books builds
 * and end in ReadState, where an edition number decides whether the list is older than what is
 * already here.
 */
#include "game/match/waves/WaveBooks.h"

#include <algorithm>

#include "engine/network/Network.h"

namespace {

// The order of this table and the next is the order of the values sent: Books writes by them and
// ReadState reads by them, so all peers need the same tables.
constexpr int WaveBooks::*CountersOfBooks[] = {
    &WaveBooks::currentWaveIndex,  &WaveBooks::pendingToKill,    &WaveBooks::enemiesLeftToSpawn,
    &WaveBooks::bossesLeftToSpawn, &WaveBooks::spawnedEnemies,   &WaveBooks::spawnedBosses,
    &WaveBooks::waveKilledEnemies, &WaveBooks::waveKilledBosses, &WaveBooks::pendingSpawners};
constexpr float WaveBooks::*TimersOfBooks[] = {&WaveBooks::waveCountdown, &WaveBooks::gameCountDown,
                                               &WaveBooks::dropShipTimer, &WaveBooks::eagleTimer};
/// Of a counter or a timer; far beyond any match.
constexpr int LargestEntry = 100000;

}  // namespace

void WaveBooks::Describe(ClassOf<WaveBooks>& it) {
    it.Remote("SetBooks", &WaveBooks::SetBooks, From::Master, Kept::Latest);
}

void WaveBooks::OnCreated() {
    // This peer may have had a later state of the last master than the new one has.
    network->MasterChanged.Add(*this, [this] {
        // Otherwise a peer at edition 12 would ignore a new master that is still at 10.
        if (!IsMine())
            edition = 0;
    });
}

void WaveBooks::ResetEnemyCounters() {
    spawnedEnemies = spawnedBosses = waveKilledEnemies = waveKilledBosses = 0;
}

void WaveBooks::ShareBooks() {
    // Timers are left out of the comparison, since they run all the time and would cause a call in
    // nearly every frame.
    if (!IsMine() || !network->Client().IsOnline() || Counters() == sharedCounters)
        return;
    sharedCounters = Counters();
    ++edition;
    Call(To::OthersBuffered, &WaveBooks::SetBooks, Books());
}

ValueList WaveBooks::Counters() const {
    ValueList values{state};
    for (const auto counter : CountersOfBooks)
        values.push_back(this->*counter);
    return values;
}

ValueList WaveBooks::Books() {
    // The edition comes first, then the state, the counters and the timers.
    ValueList books = Counters();
    books.insert(books.begin(), edition);
    for (const auto timer : TimersOfBooks)
        books.push_back(this->*timer);
    return books;
}

void WaveBooks::WriteState(ValueList& values) {
    values = Books();
}

void WaveBooks::SetBooks(const ValueList& books) {
    StateReader values(books, 0);
    ReadState(values);
}

void WaveBooks::ReadState(StateReader& values) {
    const int theirs = values.Read<int>();
    // An equal edition is accepted, because timers move on without raising it.
    if (theirs < edition)
        return;
    state = values.Read<Spawnstate>();
    for (const auto counter : CountersOfBooks)
        this->*counter = std::clamp(values.Read<int>(), 0, LargestEntry);
    for (const auto timer : TimersOfBooks) {
        const float seconds = values.Read<float>();
        // Negative numbers and NaN both fail the comparison and become 0.
        this->*timer = seconds > 0 ? std::min<float>(seconds, LargestEntry) : 0;
    }
    edition = theirs;
}
