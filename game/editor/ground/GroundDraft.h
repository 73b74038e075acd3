#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/rooms/Allowance.h"
#include "engine/time/SideTask.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/ground/ComingTouches.h"

class MapTable;
class TerrainGenerator;

/// The ground of the map that is edited, on the table before its makers: the same for all of them. The master
/// decides in which order touches count, and gives the ground to whoever comes later. It belongs beside the
/// `MapDraft`, whose record names its files and its size.
class GroundDraft : public Component {
public:
    static void Describe(ClassOf<GroundDraft>& it);

    /// None outside of the editor.
    static inline Instance<GroundDraft> instance;

    // ---- Set by the scene
    Ref<MapTable> table;

    /// For all who edit this map. It is seen a moment after the master has taken it. Nothing happens in
    /// space, which has no ground.
    void Touch(const GroundDab& dab);
    /// All touches of this player since the last end are one stroke, which `Deeds` can take back.
    void EndStroke() { isInStroke = false; }
    /// Whoever has touched it; also when it has another size.
    Event<> Changed;
    /// For a guest, not before it has come from the master.
    bool IsOpen() const { return isOpen; }
    const GroundSheet& Sheet() const { return History().Sheet(); }
    /// Gives it to two halves, which are laid out for this map.
    void ShowOn(TerrainGenerator& left, TerrainGenerator& right) const;

    // Between places on the ground of the played world and those of `GroundDab`.
    Vector2 ToSheet(Vector3 place) const;
    Vector3 ToWorld(Vector2 place) const;
    /// What a ray through the room would meet if the ground had no holes, as a place of `GroundDab`.
    std::optional<Vector2> SurfaceAlong(Vector3 from, Vector3 direction) const;
    /// Of the land as it is shown: another size in the record is there a moment later.
    Vector2 Limits() const;
    bool IsChangingSize() const;
    /// Metres of the played world that a half is wide, and that its highest ground is high.
    float Width() const;
    float Highest() const;

    /// Touches that were told are still on their way into it, which can take a second.
    bool IsBehind() const { return coming.Count() > 0; }
    /// Waits for them.
    void CatchUp();
    /// All pictures that have to be written with the record: work for a side task, which gives the files by
    /// their names. It notes names and holes in the record, so call it before that is read. What nobody has
    /// touched is left as it is.
    std::function<std::map<std::string, std::string>()> Files();

private:
    /// A newcomer, and what it gets after so many touches: the pictures of the ground as it was before the
    /// strokes that can still be taken back, and those.
    struct Gift {
        struct Piece {
            int part;
            std::string bytes;
        };

        int player = 0, touches = 0, size = 1;
        std::vector<int> holesLeft, holesRight;
        /// None once it is done.
        std::optional<SideTask<std::vector<std::string>>> packing;
        std::deque<Piece> pieces = {};
    };

    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    static GroundHistory& History() { return editorMemory->ground; }
    static EditorMemory::GroundNews& News() { return editorMemory->groundNews; }
    int SizeNow() const;
    void Open();
    void ReadFiles();
    void FollowRecord(const std::string& part);
    void Show();
    void ShowSides();
    void ShowHeights(TerrainGenerator& left, TerrainGenerator& right) const;
    void ShowWeights(TerrainGenerator& left, TerrainGenerator& right) const;
    void Ask(int stroke, const GroundDab& dab);
    void BringTouches();
    void Note(const GroundTouch& touch);
    void ShowNews();
    static void NoteStroke(int stroke);
    /// It can be taken back, or done again; or what was asked for is still on its way.
    bool IsKnown(int stroke) const;
    void TakeBack(int stroke);
    void DoAgain(int stroke);

    void NoteInRecord();
    void ServeNewcomers();
    static std::deque<Gift::Piece> InPieces(const std::vector<std::string>& parts);

    void AskForTouch(int stroke, GroundDab::Kind kind, Vector2 place, float radius, float force, float height,
                     int number);
    void TakeTouch(int count, int player, int stroke, GroundDab::Kind kind, Vector2 place, float radius,
                   float force, float height, int number);
    void AskForGround();
    Gift GiftFor(int player) const;
    void TakePiece(int part, const std::string& bytes);
    void TakeGround(int touchesSoFar, int size, const std::vector<int>& holesLeft,
                    const std::vector<int>& holesRight);
    void OpenGift();

    bool isOpen = false;
    /// That were told so far, with those that are still coming into the ground.
    int touches = 0;
    ComingTouches coming;
    /// What has changed since it was shown.
    bool hasNewHeights = false, hasNewWeights = false;
    int shownSize = 0;

    // ---- Of this player's strokes
    bool isInStroke = false;
    int newestThatCame = 0;

    // ---- Of a guest whose ground is on its way
    std::vector<std::string> pieces;
    std::optional<SideTask<GroundHistory>> unpacking;

    // ---- Of the master
    bool isRecordOld = false;
    double nextNote = 0;
    /// Who has asked for the ground. Each gets it once, and one after the other.
    std::set<int> guests;
    struct Newcomer {
        int player = 0;
        /// That were told before, and maybe to nobody who wasn't here yet.
        int touches = 0;
    };
    std::deque<Newcomer> waiting;
    std::optional<Gift> gift;
    /// Of touches.
    std::map<int, Allowance> allowances;
};
