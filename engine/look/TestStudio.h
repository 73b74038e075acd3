#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>

#include "engine/animation/Classes.h"
#include "engine/content/Content.h"
#include "engine/look/SceneView.h"
#include "engine/look/Screen.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Classes.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Shape.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"
#include "engine/testing/TestGame.h"

/// For tests of pictures: a dark world without haze, in which colours stay what they are, before a camera at
/// the origin. That is 90 degrees wide: a thing 4 m ahead and 2 m to the left is half way to the left edge.
class TestStudio : public testing::Test {
protected:
    static constexpr int Size = 64;
    static constexpr Colour Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

    /// Without a folder it has content of its own, with a plain material named after each look.
    explicit TestStudio(const std::string& content = "") : game(Classes(), content) {}
    virtual void AddLayers() {}

    void SetUp() override {
        if (!screen)
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        game.Write("layers.json", R"({"Default": 0, "UI": 5})");
        for (const char* look : {"Flat", "Veil", "Glow", "Glass", "Ghost", "Bar", "Cutout"})
            game.Write("materials/" + std::string(look) + ".json",
                       R"({"look": ")" + std::string(look) + "\"}");
    }
    void TearDown() override {
        game.Do([&] { view.reset(); });
    }

    /// Runs a test inside the game.
    void Do(const std::function<void()>& test) {
        game.Do([&] {
            if (!view)
                Open();
            test();
        });
    }

    /// One that glows in its colour, so that it needs no light.
    static Ref<Shape> AddShape(Vector3 place, Colour colour, Solid solid = Solid::Box) {
        const Ref<Shape> shape = CreateEmpty("Shape", {.position = place})->Add<Shape>();
        shape->solid = solid;
        shape->colour = colour;
        shape->glow = 1;
        return shape;
    }
    static Ref<Shape> AddWhite(Vector3 place, Solid solid, Vector3 size) {
        const Ref<Shape> shape = AddShape(place, {0.8f, 0.8f, 0.8f}, solid);
        shape->glow = 0;
        shape->size = size;
        return shape;
    }
    static Ref<Sun> AddSun(Vector3 direction, float strength = 5) {
        const Ref<Sun> sun = CreateEmpty("Sun", {.rotation = Quaternion::Look(direction)})->Add<Sun>();
        sun->strength = strength;
        return sun;
    }

    Image Picture() const { return *camera->Picture(Size, Size); }
    static std::string NameOf(Pixel pixel) {
        const int most = std::max({pixel.r, pixel.g, pixel.b}), least = std::min({pixel.r, pixel.g, pixel.b});
        if (most < 30 || least > most * 0.8)
            return most < 30 ? "black" : "white";
        return most == pixel.r ? "red" : most == pixel.g ? "green" : "blue";
    }
    /// The colours half way to the left edge, in the middle, and half way to the right edge.
    static std::string Row(const Image& picture, int y = Size / 2) {
        return NameOf(picture.At(16, y)) + " " + NameOf(picture.At(32, y)) + " " + NameOf(picture.At(48, y));
    }
    std::string Row() const { return Row(Picture()); }
    static long Count(const Image& picture, const std::string& colour) {
        return std::ranges::count(picture.Pixels(), colour, NameOf);
    }

    std::shared_ptr<void> screen = OpenScreen();
    std::unique_ptr<Renderer> renderer;
    TestGame game;
    std::unique_ptr<SceneView> view;
    Ref<Camera> camera;
    Ref<Surroundings> air;

private:
    static ClassList Classes() {
        ClassList classes;
        AddScenery(classes);
        AddAnimationClasses(classes);
        return classes;
    }

    void Open() {
        if (!renderer)
            renderer = std::make_unique<Renderer>();
        view = std::make_unique<SceneView>(*renderer);
        AddLayers();
        camera = CreateEmpty("Camera")->Add<Camera>();
        camera->fieldOfView = 90;
        air = CreateEmpty("Night")->Add<Surroundings>();
        static_cast<Air&>(*air) = {.skyTop = {0, 0, 0},
                                   .skyHorizon = {0, 0, 0},
                                   .ground = {0, 0, 0},
                                   .clouds = 0,
                                   .sunHaze = 0,
                                   .fog = 0,
                                   .bloom = 0,
                                   .occlusion = 0};
    }
};
