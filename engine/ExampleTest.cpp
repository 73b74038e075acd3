/*
 * Shows a whole component at work: a class that tells the engine its fields, event and method, a
 * template that fills them by name, and a test that plays it through. A second test holds the code
 * blocks of the readme against this source.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Event.h"
#include "engine/testing/TestGame.h"
#include "engine/time/Routine.h"

// The example of README.md. What is changed here has to be changed there; the last test sees to it.

/// A campfire: burns wood, warms whoever listens, and goes out.
class Campfire : public Component {
public:
    static void Describe(ClassOf<Campfire>& it);

    int wood = 3;            // set by the template or the scene
    Ref<SceneObject> flames;
    Event<> WentOut;

    void Feed(int more) { wood += more; }

private:
    void OnFirstFrame() override;
    Routine Burn();
};

// These names are what templates and Send use, so renaming one here breaks "wood" or "Feed" there.
void Campfire::Describe(ClassOf<Campfire>& it) {
    it.Field("wood", &Campfire::wood);
    it.Field("flames", &Campfire::flames);
    it.Event("WentOut", &Campfire::WentOut);
    it.Method("Feed", &Campfire::Feed);
}

void Campfire::OnFirstFrame() { Start(Burn()); }

// Wood is read again after each wait, so feeding a burning fire prolongs it. Once out it stays
// out, since Burn is started just once.
Routine Campfire::Burn() {
    while (wood > 0) {
        co_await Seconds(10);
        --wood;
    }
    flames->SetActive(false);
    WentOut.Raise();
}

namespace {

constexpr const char* CampfireTemplate = R"({
    "components": {
        "Campfire": { "wood": 2, "flames": "Flames", "WentOut": [{ "object": "Smoke", "method": "SetActive", "value": true }] }
    },
    "children": [{ "name": "Flames" }, { "name": "Smoke", "active": false }]
})";

TEST(Example, TheCampfireBurnsDown) {
    ClassList classes;
    classes.Add<Campfire>();
    TestGame game(classes);
    game.Write("templates/Campfire.json", CampfireTemplate);
    Ref<SceneObject> fire;
    game.Do([&] {
        fire = Create(*Template("Campfire"), {.position = Vector3{2, 0, 5}});
        // The template's 2 and this 1 make 3 pieces of 10 seconds: still burning after 29 seconds,
        // out after 31.
        fire->Send("Feed", 1);
    });
    game.Run(29);
    EXPECT_TRUE(fire->FindChild("Flames")->IsActive());
    game.Run(2);
    EXPECT_FALSE(fire->FindChild("Flames")->IsActive());
    EXPECT_TRUE(fire->FindChild("Smoke")->IsActive());
}

std::string ReadBeside(const char* name) {
    // Without a slash in the path, rfind gives npos, npos + 1 is 0, and the name stands alone.
    const std::string here = __FILE__;
    std::ifstream file(here.substr(0, here.rfind('/') + 1) + name);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(Example, TheReadmeShowsThisCode) {
    const std::string readme = ReadBeside("README.md"), code = ReadBeside("ExampleTest.cpp");
    int blocks = 0;
    for (std::size_t start = readme.find("```"); start != std::string::npos; start = readme.find("```", start + 3)) {
        // Skips the rest of the opening fence, such as the name of a language.
        start = readme.find('\n', start) + 1;
        const std::size_t end = readme.find("```", start);
        // One character less, as the line break before the closing fence is not part of the code.
        EXPECT_THAT(code, testing::HasSubstr(readme.substr(start, end - start - 1)));
        start = end;
        ++blocks;
    }
    // Also catches a readme that could not be read, which would have no blocks to compare.
    EXPECT_EQ(blocks, 4);
}

}  // namespace
