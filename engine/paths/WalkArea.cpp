#include "engine/paths/WalkArea.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/PendingFile.h"
#include "engine/log/Log.h"
#include "engine/objects/Find.h"
#include "engine/objects/Scene.h"
#include "engine/paths/Paths.h"

void WalkArea::Describe(ClassOf<WalkArea>& it) {
    it.Field("kind", &WalkArea::kind);
    it.Field("center", &WalkArea::center);
    it.Field("size", &WalkArea::size);
    it.Field("layers", &WalkArea::layers);
    it.Field("file", &WalkArea::file);
    it.Field("bakesAtStart", &WalkArea::bakesAtStart);
    it.Method("Bake", &WalkArea::Bake);
}

void WalkArea::Bake() {
    if (!kind.IsSound())
        throw std::runtime_error("agents can't have such a radius, height, step or slope");
    Use(WalkGround::Bake(kind, FindBox(), Collect(), Paths::instance->workers));
}

std::string WalkArea::Save() const {
    if (!ground)
        throw std::runtime_error("there is nothing to save before it was baked");
    return ground->Save();
}

void WalkArea::Load(std::string_view bytes) { Use(WalkGround::Read(bytes)); }

void WalkArea::BakeFile() {
    Bake();
    PendingFile pending(FilePath());
    pending.Write(Save());
    pending.Finish();
}

void WalkArea::OnEnabled() {
    if (ground)
        Paths::instance->Add(ground);
    else if ((file.empty() || !LoadFile()) && bakesAtStart)
        Bake();
}

void WalkArea::OnDisabled() {
    if (ground)
        Paths::instance->Remove(ground);
}

Box WalkArea::FindBox() const {
    const Vector3 middle = transform.Position() + center;
    const Box box{middle - size * 0.5f, middle + size * 0.5f};
    if (!box.low.IsFinite() || !box.high.IsFinite())
        throw std::runtime_error("the box of the area is no number");
    return box;
}

WalkTriangles WalkArea::Collect() const {
    std::uint32_t mask = layers.empty() ? ~0u : 0;
    for (const std::string& name : layers) {
        const int layer = Game::Current()->content.Layer(name);
        if (layer < 0)
            throw std::runtime_error("there is no layer " + name);
        mask |= 1u << layer;
    }

    WalkTriangles all;
    for (const Ref<WalkSource>& source : FindAll<WalkSource>()) {
        const auto& component = dynamic_cast<const Component&>(*source);
        if (!component.IsEnabled() || !(mask >> component.object.layer & 1))
            continue;
        const std::size_t first = all.points.size();
        try {
            WalkTriangles own;
            source->AddTriangles(own);
            if (!std::ranges::all_of(own.points, &Vector3::IsFinite))
                throw std::runtime_error("a point of it is no number");
            for (const std::uint32_t corner : own.corners)
                all.corners.push_back(static_cast<std::uint32_t>(first) + corner);
            all.points.insert(all.points.end(), own.points.begin(), own.points.end());
            all.walkable.insert(all.walkable.end(), own.walkable.begin(), own.walkable.end());
        } catch (const std::exception& error) {
            LogError(component.Path() + ": nobody can walk on this: " + error.what());
        }
    }
    return all;
}

void WalkArea::Use(std::shared_ptr<const WalkGround> next) {
    if (IsOn()) {
        if (ground)
            Paths::instance->Remove(ground);
        Paths::instance->Add(next);
    }
    ground = std::move(next);
}

std::string WalkArea::FilePath() const {
    const auto& scenes = Game::Current()->content.Scenes();
    const auto scene = scenes.find(object.GetScene()->Name());
    if (scene == scenes.end() || file.empty() || std::filesystem::path(file).filename() != file)
        throw std::runtime_error("\"" + file + "\" is no name of a file beside that of the scene");
    return std::filesystem::path(scene->second).replace_filename(file).string();
}

bool WalkArea::LoadFile() {
    try {
        std::ifstream stream(FilePath(), std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(stream), {});
        Load(bytes);
        return true;
    } catch (const std::exception& error) {
        LogError(Path() + ": " + file + " can't be used: " + error.what());
        return false;
    }
}
