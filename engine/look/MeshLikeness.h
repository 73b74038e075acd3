#pragma once

#include <array>
#include <memory>
#include <span>

#include "engine/look/Figure.h"
#include "engine/look/Likeness.h"
#include "engine/look/Posing.h"
#include "engine/look/Purview.h"
#include "engine/scenery/Model.h"

class Batch;

/// A model, shape or built mesh in the drawn world. What goes wrong is logged once, and it stays unseen until
/// it is changed.
class MeshLikeness : public Likeness {
public:
    /// Null for a kind that is unknown here.
    static std::unique_ptr<MeshLikeness> Of(Drawn& drawn, Store& store, std::vector<TransformWatch*>& moved);
    ~MeshLikeness() override;

    void Follow() override;
    /// Takes over what has changed in the component, or in the game's materials and skeletons.
    void Update(bool materialsChanged, bool skeletonsCame);
    /// Hides or shows it for a picture, at the level of detail that this needs, and posed. The moment is
    /// another one whenever the game may have run.
    void Face(const Purview& purview, unsigned moment);
    bool IsIn(const Sight& sight) const;
    /// Of the sight that it has faced last.
    std::size_t TrianglesIn(const Sight& sight) const {
        return figure && IsIn(sight) ? figure->Triangles() : 0;
    }

    // For batches.
    /// Whether it could be drawn together with others.
    bool CanJoin() const;
    const LoadedMesh& ShownMesh() const { return *mesh; }
    const Outfit& Wears() const { return outfit; }
    const Matrix& Place() const { return place; }
    Vector3 Centre() const { return centre; }
    /// The radius of a ball that fills the picture from where this gets to its coarsest level.
    float FinerReach() const;
    /// It leaves as soon as it changes.
    Batch* batch = nullptr;

    Drawn& drawn;

protected:
    MeshLikeness(Drawn& drawn, Store& store, std::vector<TransformWatch*>& moved);

    /// Whether the fields of its own kind differ from the last call.
    virtual bool TakeChange() = 0;
    /// Null when there is nothing to show.
    virtual std::shared_ptr<const LoadedMesh> LoadMesh() = 0;
    virtual bool HasSkeleton() const { return false; }
    virtual std::unique_ptr<Posing> MakePosing(const LoadedMesh&) { return nullptr; }
    virtual Material MaterialOf(const LoadedMesh::Part& part) const { return part.material; }

    Store& store;
    Detail detail;
    Vector3 size = Vector3::One;
    /// A part of it has to wait for a later frame.
    bool isAwaited = false;

private:
    void Refresh(bool hasOtherSkeleton);
    void PutOn(Outfit body, Outfit line);
    void Show(const Purview& purview, float share, unsigned moment);
    void Hide(unsigned moment);
    void Pose(unsigned moment);
    void Measure();
    /// Whether it is land, or wide and flat like it.
    bool IsWalkedUpon(std::span<const Material> materials) const;
    /// Whether it comes before all else that is seen through, if it is so itself.
    bool IsSheet(std::span<const Material> materials) const;
    std::size_t LevelFor(float share) const;
    /// Those that there are not are null.
    std::array<Figure*, 3> Figures() const { return {figure.get(), outline.get(), shade.get()}; }
    void DropFigures();
    void LeaveBatch();
    void Fail(const std::exception& error);

    Vector3 centre;
    float radius = 0;
    std::size_t level = 0;
    unsigned shownAt = 0;
    unsigned posedAt = 0;
    Dress dress;
    Matrix place;
    bool isDrawnNearer = false;
    std::shared_ptr<const LoadedMesh> mesh;
    std::unique_ptr<Posing> posing;
    Outfit outfit, outlineOutfit;
    // They are made when it is first shown, and dropped when it has not been for a while.
    std::unique_ptr<Figure> figure, outline;
    /// Throws the shadow of what the viewer holds while that is drawn nearer than it is.
    std::unique_ptr<Figure> shade;
};
