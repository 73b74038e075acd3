#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/editor/ground/GroundSheet.h"

/// One touch, and to whose stroke it belongs: all that a player does from a press to its release.
struct GroundTouch {
    /// The player's number in the room.
    int player = 0;
    /// The player counts them from 1 on. Nobody can take back what has none.
    int stroke = 0;
    GroundDab dab;

    bool IsOf(int somebody, int number) const { return player == somebody && stroke == number; }

    static void Fields(auto& wire, auto& it) {
        wire(it.player, it.stroke, it.dab.kind, it.dab.place.x, it.dab.place.y, it.dab.radius, it.dab.force,
             it.dab.height, it.dab.number);
    }
};

/// The ground, and how it came to be by the last strokes, so that each of them can be taken back. Then it is
/// as if that had never been made: what others did before and after stays. Done again, it is the newest one.
/// Like the sheet it only counts, so the same touches leave the same ground and the same history to
/// everybody.
class GroundHistory {
public:
    explicit GroundHistory(GroundSheet ground = {}) : sheet(std::move(ground)) {}

    const GroundSheet& Sheet() const { return sheet; }
    /// It must be tame.
    void Apply(const GroundTouch& touch);
    /// It can be taken back: it has come, and is none of long ago.
    bool Has(int player, int stroke) const { return Find(player, stroke) != strokes.end(); }
    /// It was taken back, and can be done again.
    bool HasUndone(int player, int stroke) const;
    /// About how long `Apply` takes for that touch.
    double SecondsFor(const GroundTouch& touch) const;

    // ---- For a newcomer, who begins with the first and adds the others

    /// Before the first stroke that can be taken back.
    const GroundSheet& Oldest() const { return strokes.empty() ? sheet : *strokes.front().before; }
    std::string Touches() const;
    /// What isn't tame is left out. Throws `BadMessage`.
    void AddTouches(std::string_view bytes);

private:
    struct Stroke {
        int player = 0, number = 0;
        /// Of its touches.
        std::size_t first = 0;
        /// Shared by copies of this history, since it is large.
        std::shared_ptr<const GroundSheet> before;
    };

    std::vector<Stroke>::const_iterator Find(int player, int stroke) const;
    void Add(const GroundTouch& touch);
    void TakeBack(int player, int stroke);
    void DoAgain(int player, int stroke);
    void KeepUndone(const std::vector<GroundTouch>& stroke);
    void ForgetFirst();

    GroundSheet sheet;
    /// By when they began. Those of several players lie between each other.
    std::vector<Stroke> strokes;
    /// From the beginning of the first stroke on.
    std::vector<GroundTouch> touches;
    /// To do all of them again, as after the first stroke was taken back.
    int effort = 0;
    /// Of strokes that were taken back, one after the other.
    std::vector<GroundTouch> undone;
};
