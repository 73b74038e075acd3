#include "engine/look/MeshLikeness.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/look/Batch.h"
#include "engine/look/Upload.h"

using filament::math::float3;

namespace {

constexpr unsigned MomentsKept = 300;
/// What is out of sight is posed only so often: a ragdoll may carry it back into the picture.
constexpr unsigned MomentsUnposed = 15;
/// Nobody sees that what is smaller is posed only every other time.
constexpr float SmallShare = 0.07f;
/// Metres by which a new pose may carry it beyond its last one.
constexpr float PoseMargin = 8;
/// As a radius, in metres.
constexpr float SmallestGround = 25;
/// Also as a radius, and the most that it rises on each metre of its length.
constexpr float SmallestFloor = 2.5f, SteepestFloor = 0.6f;
/// Also as a radius: from here on, the middle of what is seen through tells nothing of how far off it is.
constexpr float SmallestSheet = 5;
/// What is that large in a plain picture counts as so much smaller when its level of detail is chosen: most
/// of a mountain is far away, and its triangles are many.
constexpr float GroundDetail = 0.3f;

/// A solid without any cover.
const Material Unseen{.colour = {1, 1, 1, 0}};

}  // namespace

MeshLikeness::MeshLikeness(Drawn& drawn, Store& store, std::vector<TransformWatch*>& moved)
    : Likeness(drawn, moved), drawn(drawn), store(store) {}

MeshLikeness::~MeshLikeness() {
    LeaveBatch();
}

void MeshLikeness::Follow() {
    Matrix now = drawn.transform.World();
    now.right *= size.x;
    now.up *= size.y;
    now.forward *= size.z;
    if (std::exchange(place, now) == now)
        return;
    LeaveBatch();
    Measure();
    for (Figure* one : Figures())
        if (one)
            one->SetPlace(place);
}

void MeshLikeness::Update(bool materialsChanged, bool skeletonsCame) {
    if (!mesh && !store.HasTime())
        return;
    const bool namesMaterials = !dress.material.IsNone() || !dress.paints.empty();
    const bool wasAwaited = std::exchange(isAwaited, false);
    const bool hasOtherSkeleton =
        posing ? !posing->HasSkeleton() : (skeletonsCame || wasAwaited) && mesh && HasSkeleton();
    if (!TakeChange() && !wasAwaited && dress == drawn && !(materialsChanged && namesMaterials) &&
        !hasOtherSkeleton)
        return;
    dress = drawn;
    try {
        Refresh(hasOtherSkeleton);
    } catch (const std::exception& error) {
        Fail(error);
    }
}

void MeshLikeness::Refresh(bool hasOtherSkeleton) {
    std::shared_ptr<const LoadedMesh> wanted = LoadMesh();
    std::vector<Material> materials;
    for (std::size_t i = 0; wanted && i < wanted->parts.size(); i++)
        materials.push_back(dress.Over(MaterialOf(wanted->parts[i]), wanted->parts[i].name));
    isAwaited = isAwaited || !std::ranges::all_of(materials, [this](const Material& material) {
                    return store.HasMapsOf(material);
                });
    if (isAwaited)
        return;
    if (wanted != mesh || hasOtherSkeleton) {
        LeaveBatch();
        DropFigures();
        posing = wanted ? MakePosing(*wanted) : nullptr;
        mesh = std::move(wanted);
        level = 0;
    }
    Follow();
    Measure();
    if (!mesh)
        return;

    // In a plain picture, the bodies of units are spared the reading of the shadow map.
    const bool isWalkedUpon = IsWalkedUpon(materials);
    Outfit body{.receivesShadows = dress.receivesShadows && (!store.isPlain || isWalkedUpon)}, line;
    for (const Material& material : materials)
        body.paints.push_back(store.paints.Of(material));
    if (std::ranges::count(body.paints, body.paints[0]) == std::ssize(body.paints))
        body.paints.resize(1);
    // Nothing lies below flat ground; its shadow would only take precision from all others.
    // In a plain picture, no ground is worth being drawn twice.
    const bool isGround = mesh->box.halfExtent.y == 0 || (store.isPlain && radius > SmallestGround);
    body.castsShadows =
        dress.castsShadows && !isGround && !std::ranges::all_of(body.paints, &LoadedPaint::isSeenThrough);
    if (dress.outline.a > 0) {
        line.paints = {store.paints.Outline(dress.outline, dress.outlineWidth, dress.showsThroughWalls)};
        if (dress.showsThroughWalls)
            line.turn = Outfit::Turn::Silhouette;
    }
    if (line.turn == Outfit::Turn::Silhouette || std::ranges::any_of(body.paints, &LoadedPaint::isOnTop))
        body.turn = Outfit::Turn::Last;
    else if (std::ranges::all_of(body.paints, &LoadedPaint::isLight))
        body.turn = Outfit::Turn::Light;
    else if (IsSheet(materials) && std::ranges::all_of(body.paints, &LoadedPaint::isSeenThrough))
        body.turn = Outfit::Turn::Sheet;
    else if (!isWalkedUpon && std::ranges::none_of(body.paints, &LoadedPaint::isSeenThrough))
        body.turn = Outfit::Turn::Solid;
    PutOn(std::move(body), std::move(line));
}

void MeshLikeness::PutOn(Outfit body, Outfit line) {
    if (body == outfit && line == outlineOutfit)
        return;
    LeaveBatch();
    if (figure && !figure->Wear(body))
        figure = nullptr;
    if (outline && !outline->Wear(line))
        outline = nullptr;
    if (!body.castsShadows)
        shade = nullptr;
    outfit = std::move(body);
    outlineOutfit = std::move(line);
}

void MeshLikeness::Face(const Purview& purview, unsigned moment) {
    const Sight& sight = purview.sight;
    if (!mesh || (batch && batch->StandsIn()) || !sight.Shows(drawn.object.layer))
        return Hide(moment);
    const float share = sight.ShareOf(radius, Distance(centre, sight.place.origin)) * sight.quality.detail;
    if (!(share >= detail.hiddenBelow && radius > 0))
        return Hide(moment);
    try {
        Show(purview, share, moment);
    } catch (const std::exception& error) {
        Fail(error);
    }
}

void MeshLikeness::Show(const Purview& purview, float share, unsigned moment) {
    bool isNew = false;
    const auto make = [&](std::unique_ptr<Figure>& made, const Outfit& worn) {
        if (made || worn.paints.empty())
            return;
        made = std::make_unique<Figure>(store, mesh, worn, bool(posing));
        made->SetPlace(place);
        isNew = true;
    };
    make(figure, outfit);
    make(outline, outlineOutfit);
    const bool isNearer = purview.sight.DrawsNearer(drawn.object);
    if (isNearer && outfit.castsShadows)
        make(shade, {.paints = {store.paints.Of(Unseen)}, .castsShadows = true});
    const bool isNeeded = purview.Needs(centre, radius + (posing ? PoseMargin : 0), outfit.castsShadows);
    const unsigned pause = !isNeeded ? MomentsUnposed : share < SmallShare ? 2 : 1;
    if (posing && (isNew || moment - posedAt >= pause))
        Pose(isNew ? moment - unsigned(drawn.object.Number() % 2) : moment);  // not all in the same frame

    if (std::exchange(isDrawnNearer, isNearer) || isNearer)
        for (Figure* one : {figure.get(), outline.get()})
            if (one)
                one->SetPlace(isNearer ? purview.sight.Nearer(place) : place);

    // A head that trembles at the border must not make it flicker.
    const float fine = share * (store.isPlain && radius > SmallestGround ? GroundDetail : 1);
    level = std::clamp(level, LevelFor(fine * 1.05f), LevelFor(fine / 1.05f));
    const bool casts = isNeeded && purview.SeesShadowOf(centre, radius);
    for (Figure* one : Figures()) {
        if (!one)
            continue;
        const bool isShade = one == shade.get();
        one->SetForm(level, posing ? posing->points.get() : nullptr);
        one->SetCasting(casts && isShade == isNearer);
        one->SetShown(isNeeded && (isNearer || !isShade));
    }
    shownAt = moment;
}

void MeshLikeness::Hide(unsigned moment) {
    if (moment - shownAt > MomentsKept)
        DropFigures();
    for (Figure* one : Figures())
        if (one)
            one->SetShown(false);
}

void MeshLikeness::Pose(unsigned moment) {
    posedAt = moment;
    posing->Update();
    for (Figure* one : Figures())
        if (one)
            one->SetPose(posing->bones, posing->box);
    Measure();
}

void MeshLikeness::Measure() {
    if (!mesh)
        return;
    const filament::Box& box = posing ? posing->box : mesh->box;
    centre = place.Point(ToCard({box.center.x, box.center.y, box.center.z}));
    radius = Vector3{place.right.Length() * box.halfExtent.x, place.up.Length() * box.halfExtent.y,
                     place.forward.Length() * box.halfExtent.z}
                 .Length();
}

bool MeshLikeness::IsWalkedUpon(std::span<const Material> materials) const {
    if (std::ranges::any_of(materials, [](const Material& material) {
            return material.tileSize > 0 || material.look == Material::Look::Ground;
        }))
        return true;
    const float3 half = mesh->box.halfExtent;
    const float length = std::max(place.right.Length() * half.x, place.forward.Length() * half.z);
    return !posing && radius > SmallestFloor && place.up.Length() * half.y < SteepestFloor * length;
}

bool MeshLikeness::IsSheet(std::span<const Material> materials) const {
    // A ghost hides what is drawn behind it later.
    return !posing && radius > SmallestSheet &&
           std::ranges::count(materials, Material::Look::Ghost, &Material::look) == 0;
}

std::size_t MeshLikeness::LevelFor(float share) const {
    const Vector3 below = detail.coarserBelow;
    const int wanted = (share < below.x) + (share < below.y) + (share < below.z);
    return std::min(std::size_t(wanted), mesh->levels.size() - 1);
}

bool MeshLikeness::IsIn(const Sight& sight) const {
    return mesh && sight.Shows(drawn.object.layer) && Purview(sight).Sees(centre, radius);
}

bool MeshLikeness::CanJoin() const {
    return mesh && mesh->coarsest && !posing && outlineOutfit.paints.empty() &&
           (outfit.turn == Outfit::Turn::Usual || outfit.turn == Outfit::Turn::Solid) && centre.IsFinite() &&
           std::isfinite(FinerReach()) && std::ranges::none_of(outfit.paints, &LoadedPaint::isSeenThrough);
}

float MeshLikeness::FinerReach() const {
    const Vector3 below = detail.coarserBelow;
    const float shares[] = {INFINITY, below.x, below.y, below.z};
    return radius / shares[std::min(mesh->levels.size(), std::size(shares)) - 1];
}

void MeshLikeness::DropFigures() {
    figure = nullptr;
    outline = nullptr;
    shade = nullptr;
}

void MeshLikeness::LeaveBatch() {
    if (batch)
        batch->Remove(*this);
}

void MeshLikeness::Fail(const std::exception& error) {
    LogError(drawn.Path() + " can't be shown. " + error.what());
    LeaveBatch();
    DropFigures();
    outfit = outlineOutfit = {};
    posing = nullptr;
    mesh = nullptr;
}
