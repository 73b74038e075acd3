/*
 * Plays short keyframed movements against the game clock. Play copies a move and notes when it
 * began; the other methods work out their answer from the time elapsed since then, so nothing has
 * to be updated each frame.
 */
#include "game/weapons/carrying/HandMoves.h"

#include "engine/Game.h"
#include "engine/maths/Numbers.h"
#include "game/foundation/utilities/FindIn.h"

void HandMoves::Pose::Describe(ClassOf<Pose>& it) {
    it.Field("time", &Pose::time);
    it.Field("shift", &Pose::shift);
    it.Field("turn", &Pose::turn);
}

void HandMoves::Move::Describe(ClassOf<Move>& it) {
    it.Field("name", &Move::name);
    it.Field("seconds", &Move::seconds);
    it.Field("poses", &Move::poses);
    it.Field("strikesFrom", &Move::strikesFrom);
    it.Field("strikesUntil", &Move::strikesUntil);
}

void HandMoves::Describe(ClassOf<HandMoves>& it) {
    it.Field("rest", &HandMoves::rest);
    it.Field("moves", &HandMoves::moves);
}

bool HandMoves::Play(const std::string& name) {
    const Move* move = FindIn(moves, &Move::name, name);
    // An unknown name throws even while another move plays, because it is looked up first.
    if (!move)
        throw std::invalid_argument("There is no move \"" + name + "\". Add it to the template's HandMoves.");
    if (IsPlaying())
        return false;
    playing = *move;
    // The way back to rest is added to the copy, which leaves the entry in moves as it was.
    playing.poses.push_back({move->seconds, rest.shift, rest.turn});
    began = Game::Current()->clock.Now();
    return true;
}

float HandMoves::Elapsed() const {
    return float(Game::Current()->clock.Now() - began);
}

bool HandMoves::IsPlaying() const {
    return Elapsed() < playing.seconds;
}

bool HandMoves::IsStriking() const {
    // The start counts and the end does not, so a move with both left at 0 strikes at no time.
    return Elapsed() >= playing.strikesFrom && Elapsed() < playing.strikesUntil;
}

HandMoves::Pose HandMoves::Now() const {
    const float time = Elapsed();
    Pose last = rest;
    for (const Pose& next : playing.poses) {
        // Finds the first pose still ahead and blends toward it from the one before. With poses at
        // 0.1 and 0.3, a time of 0.2 lies halfway between them. Poses must therefore be listed by
        // rising time.
        if (time < next.time) {
            const float share = InverseBlend(last.time, next.time, time);
            return {time, Blend(last.shift, next.shift, share), Blend(last.turn, next.turn, share)};
        }
        last = next;
    }
    return rest;
}
