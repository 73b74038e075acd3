/*
 * Draws both eyes of a headset into textures of a shared OpenGL context and reads them back. It
 * checks where a shape appears for a scaled and turned rig, and that the eyes go black when the
 * camera cannot draw.
 */
#include "engine/headset/GlContext.h"
#include "engine/look/TestStudio.h"

#include <GL/gl.h>

namespace {

using Eyes = TestStudio;

TEST_F(Eyes, StandOnTheFloorOfTheRigWhateverTheWindowShows) {
    const GlContext shared;
    shared.Enter();
    std::array<EyePicture, 2> eyes;
    for (EyePicture& eye : eyes) {
        eye = {.width = Size,
               .height = Size,
               .position = {0, 1, 0},
               .left = -1,
               .right = 1,
               .bottom = -1,
               .top = 1};
        glGenTextures(1, &eye.texture);
        glBindTexture(GL_TEXTURE_2D, eye.texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, Size, Size, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    // The renderer uses the textures from another context, so making them has to be complete
    // first.
    glFinish();
    eyes[0].position.x = -0.2f;
    eyes[1].left = -0.5f;  // lopsided, as those of headsets are
    eyes[1].right = 1.5f;
    const auto seenBy = [&](const EyePicture& eye) {
        Image picture(Size, Size);
        glBindTexture(GL_TEXTURE_2D, eye.texture);
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, &picture.At(0, 0));
        return picture;
    };

    renderer = std::make_unique<Renderer>(nullptr, shared.Context());
    Do([&] {
        // A giant, ten times the size, who faces +x.
        const Ref<SceneObject> rig = CreateEmpty("Rig");
        rig->transform.SetLocalPlace({100, 0, 0}, Quaternion::Euler(0, 90, 0), Vector3::One * 10);
        camera->object.SetParent(rig);
        CreateEmpty("Spectator")->Add<Camera>()->output = Camera::Output::Window;
        AddShape({104, 12, 0}, Red);

        view->DrawEyes(eyes);
        // At ten times the size the eyes are 10 m up, and the shape is 2 m higher and 4 m ahead.
        // The first eye stands 2 m to the left, so it sees the shape at 2 / 4 = 0.5, three
        // quarters across. The second sees it straight ahead, at 0 between -0.5 and 1.5, a quarter
        // across.
        EXPECT_EQ(Row(seenBy(eyes[0]), 48), "black black red");
        EXPECT_EQ(Row(seenBy(eyes[1]), 48), "red black black");
        camera->nearest = 0;
        view->DrawEyes(eyes);
        view->DrawEyes(eyes);
        EXPECT_EQ(Count(seenBy(eyes[0]), "black"), Size * Size);
        EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("nearest")));
        camera->nearest = 0.05f;
        // A good picture in between, so that the black below cannot be left over from the failed
        // draws.
        view->DrawEyes(eyes);
        camera->SetEnabled(false);
        view->DrawEyes(eyes);
        EXPECT_EQ(Count(seenBy(eyes[0]), "black"), Size * Size);
        view.reset();
    });
    // The fixture's renderer would outlive the shared context, which ends with this test.
    renderer.reset();
}

}  // namespace
