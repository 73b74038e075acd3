/*
 * Builds small glTF models in memory, writes them to a temporary folder and checks what
 * ReadModelFile and ReadRigFile make of them. Leg is the common input: tests take it as it is or
 * change its Json description before Bytes packs it, so one altered entry yields one particular
 * odd or broken file. Expected values are in the engine's space, where x has the opposite sign to
 * the numbers written into the model. Two tests read a creature from the content folder instead,
 * and the last one goes through ExpectRig and RigOf inside a running TestGame.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/data/TemporaryFolder.h"
#include "engine/models/ExpectRig.h"
#include "engine/models/ModelFile.h"
#include "engine/models/RigFile.h"
#include "engine/models/TestModel.h"
#include "engine/testing/TestGame.h"

using testing::HasSubstr;

namespace {

/// A foot that stands still, with a leg of two triangles: the lower one follows the foot, the upper one both.
/// A blend shape lifts one corner.
struct Leg : TestModel {
    int foot, knee;

    // The order of the calls matters, since the tests below address nodes and tables by number:
    // foot, knee and leg are nodes 0, 1 and 2. The tables count up in the order they are made,
    // from the matrices (0) through positions (1), normals (2), joints (3), weights (4) and the
    // lifted shape (5) to the indices (6).
    Leg() {
        foot = Bone("foot", -1, {10, 0, 0});
        knee = Bone("knee", foot, {0, 2, 0}, {0, 0, 0.70710678f, 0.70710678f});
        // The node of the mesh stands away from the origin on purpose. A skinned mesh takes its
        // place from its bones alone, so the 5s must not show up in its positions unless the skin
        // is removed.
        const int skin = Bone("leg", -1, {5, 5, 5});
        description["nodes"][2].update({{"mesh", 0}, {"skin", 0}});
        // Each matrix leads from the space of the model into that of a joint, column by column.
        // The second takes the knee's place (10, 2, 0) to 10 * (0, -1, 0) + 2 * (1, 0, 0) + (-2,
        // 10, 0) = (0, 0, 0), which agrees with the nodes above.
        description["skins"] = {
            {{"joints", {foot, knee}},
             {"inverseBindMatrices",
              Table<float>("MAT4", {1, 0,  0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -10, 0,  0, 1,  //
                                    0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, -2,  10, 0, 1})}}};
        description["materials"] = {
            {{"name", "Accent"}, {"pbrMetallicRoughness", {{"baseColorFactor", {1, 0.5, 0, 1}}}}}};
        const std::vector<float> places{10, 0, 0, 11, 0, 0, 10, 2, 0}, normals{0, 0, 1, 0, 0, 1, 0, 0, 1};
        // The third corner names both joints with a weight of 1 each, so a reader has to scale
        // them to a half each.
        const Json attributes{{"POSITION", Table("VEC3", places)},
                              {"NORMAL", Table("VEC3", normals)},
                              {"JOINTS_0", Table<std::uint8_t>("VEC4", {0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0})},
                              {"WEIGHTS_0", Table<float>("VEC4", {1, 0, 0, 0, 1, 0, 0, 0, 1, 1, 0, 0})}};
        const Json lifted{{"POSITION", Table<float>("VEC3", {0, 0, 0, 1, 3, 0, 0, 0, 0})}};
        description["meshes"] = {{{"extras", {{"targetNames", {"lifted"}}}},
                                  {"primitives",
                                   {{{"attributes", attributes},
                                     {"indices", Table<std::uint16_t>("SCALAR", {0, 1, 2})},
                                     {"material", 0},
                                     {"targets", {lifted}}}}}}};
        // The rotation has three keys and the other two channels have two, so the reader must
        // bring them to common keys at 0, 0.5 and 1.
        Move("bend", knee, "rotation", {0, 0.5f, 1},
             {0, 0, 0, 1, 0, 0, 0.70710678f, 0.70710678f, 0, 0, 1, 0});
        Move("bend", knee, "translation", {0, 1}, {0, 2, 0, 4, 2, 0});
        Move("bend", skin, "weights", {0, 1}, {0, 1});
    }
};

class Models : public testing::Test {
protected:
    std::string Write(const std::string& bytes) {
        const std::string file = folder.Path() + "/thing.glb";
        // The stream is a temporary that closes at the end of this statement, so the bytes are on
        // disk before the path is returned. A second call within a test replaces the first file.
        std::ofstream(file, std::ios::binary) << bytes;
        return file;
    }
    // Returns the first complaint of either reader; the rig is only read once the mesh has passed.
    // Only std::runtime_error is caught, so an error of another type, such as one straight from
    // the Json library, fails the test instead of counting as a message.
    std::string ErrorOf(const std::string& bytes) {
        const std::string file = Write(bytes);
        try {
            ReadModelFile(file);
            ReadRigFile(file);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "no error";
    }

    TemporaryFolder folder;
};

TEST_F(Models, MeshesAreReadIntoOurSpace) {
    const Mesh mesh = ReadModelFile(Write(Leg().Bytes()));
    EXPECT_EQ(mesh.positions, (std::vector<Vector3>{{-10, 0, 0}, {-11, 0, 0}, {-10, 2, 0}}));
    EXPECT_EQ(mesh.normals[0], Vector3::Forward);
    // Mirroring x also flips the way a triangle faces. With the corners left as 0, 1, 2 this would
    // be (-1, 0, 0) x (0, 2, 0) = (0, 0, -2), against the normal, so the reader has to turn their
    // order as well.
    const Vector3 out = Cross(mesh.positions[mesh.corners[1]] - mesh.positions[mesh.corners[0]],
                              mesh.positions[mesh.corners[2]] - mesh.positions[mesh.corners[0]]);
    EXPECT_GT(Dot(out, mesh.normals[0]), 0);
    EXPECT_EQ(mesh.paints.at(std::size_t(mesh.parts.at(0).paint)).name, "Accent");
    EXPECT_EQ(mesh.paints[0].colour, (Colour{1, 0.5f, 0}));

    EXPECT_EQ(mesh.holds.at(0).bones[0], 0);
    EXPECT_EQ(mesh.holds.at(2).bones[0], 1);
    EXPECT_FLOAT_EQ(mesh.holds[2].shares[0], 0.5f) << "shares are made to be 1 together";
    // Two of the three offsets in the file are zero, and only the corner that moves is kept.
    ASSERT_EQ(mesh.shapes.at(0).changes.size(), 1u);
    EXPECT_EQ(mesh.shapes[0].changes[0].position, (Vector3{-1, 3, 0}));
}

TEST_F(Models, AShapeIsTheSameMeshWithoutPictures) {
    const std::string file = std::string(CONTENT_FOLDER) + "/models/brute.glb";
    const Mesh mesh = ReadModelFile(file, 1), shape = ReadModelShape(file);
    EXPECT_FALSE(mesh.textures.empty());
    EXPECT_TRUE(shape.textures.empty());
    EXPECT_EQ(shape.positions, mesh.positions);
    EXPECT_EQ(shape.corners, mesh.corners);
    EXPECT_EQ(shape.paints.at(0).colourTexture, -1);
}

TEST_F(Models, CornersMayBeTransparent) {
    Leg leg;
    const int colours = leg.Table<float>("VEC4", {1, 1, 1, 1, 1, 0.5f, 0, 0.25f, 0, 0, 0, 0});
    leg.description["meshes"][0]["primitives"][0]["attributes"]["COLOR_0"] = colours;
    EXPECT_EQ(ReadModelFile(Write(leg.Bytes())).colours.at(1), (Colour{1, 0.5f, 0, 0.25f}));
}

TEST_F(Models, RigidPartsFollowTheirNodes) {
    Leg leg;
    // Without a skin the mesh hangs on its node, which therefore becomes a third bone, and the
    // corner at 10 + 5 = 15 lands at x = -15.
    leg.description["nodes"][2].erase("skin");
    const std::string file = Write(leg.Bytes());
    const Mesh mesh = ReadModelFile(file);
    const Rig rig = ReadRigFile(file);
    ASSERT_EQ(rig.bones.size(), 3u);
    EXPECT_EQ(rig.bones[mesh.holds.at(1).bones[0]].name, "leg");
    EXPECT_EQ(mesh.positions[0], (Vector3{-15, 5, 5}));
}

TEST_F(Models, BonesAndClipsFitTheMesh) {
    const Rig rig = ReadRigFile(Write(Leg().Bytes()));
    ASSERT_EQ(rig.bones.size(), 2u);
    EXPECT_EQ(rig.FindBone("knee"), 1);
    EXPECT_EQ(rig.bones[1].parent, 0);
    std::vector<Matrix> places;
    for (const Bone& bone : rig.bones) {
        const Matrix local = bone.rest.ToMatrix();
        // A parent comes before its children in the list, so its place is already known here. The
        // place built from the nodes and toBone, which stems from the skin's matrices, must cancel
        // out.
        places.push_back(bone.parent < 0 ? local : places[std::size_t(bone.parent)] * local);
        // Nothing moves while the bones rest.
        const Vector3 point{-10.5f, 1, 2};
        EXPECT_LT(Distance((places.back() * bone.toBone).Point(point), point), 1e-5f) << bone.name;
    }

    const Clip* clip = rig.FindClip("bend");
    ASSERT_TRUE(clip);
    EXPECT_FLOAT_EQ(clip->seconds, 1);
    EXPECT_EQ(clip->moving, std::vector{1});
    std::vector<BonePlace> pose(2);
    std::vector<float> weights(1);
    // A quarter of a second lies halfway between the keys at 0 and 0.5. The knee's x is 0 and 2
    // there in the file, so 1 between them and -1 in our space; the weight goes from 0 to 0.5, so
    // 0.25.
    clip->Sample(0.25f, pose, weights);
    EXPECT_EQ(pose[0], rig.bones[0].rest);
    EXPECT_TRUE(IsNear(pose[1].position, {-1, 2, 0}));
    // Turning left becomes turning right.
    EXPECT_LT(Distance(pose[1].rotation * Vector3::Up, Vector3{std::sqrt(0.5f), std::sqrt(0.5f), 0}), 1e-5f);
    EXPECT_FLOAT_EQ(weights[0], 0.25f);
    clip->Sample(7, pose, weights);
    EXPECT_TRUE(IsNear(pose[1].position, {-4, 2, 0})) << "it ends at its last key";
}

TEST_F(Models, UnevenAndJumpingKeysAreKept) {
    TestModel model;
    const int part = model.Bone("part", -1, {0, 0, 0});
    // Even keys would lie at 0, 0.5 and 1, so this clip is sampled anew at 60 keys a second. The
    // peak at 0.9 falls on key 54 and survives: 0.6 s gives 9 * 0.6 / 0.9 = 6, and 0.95 s is
    // halfway down at 4.5.
    model.Move("slide", part, "translation", {0, 0.9f, 1}, {0, 0, 0, 0, 9, 0, 0, 0, 0});
    // With STEP a value holds until the next key, so 0.75 s still shows the 2 from 0.5 s, where a
    // straight line would give 2.5.
    model.Move("jump", part, "translation", {0, 0.5f, 1}, {0, 1, 0, 0, 2, 0, 0, 3, 0}, "STEP");
    const Rig rig = ReadRigFile(Write(model.Bytes()));
    EXPECT_NEAR(rig.FindClip("slide")->PlaceOf(0, 0.6f).position.y, 6, 1e-4f);
    EXPECT_NEAR(rig.FindClip("slide")->PlaceOf(0, 0.95f).position.y, 4.5f, 1e-4f);
    EXPECT_NEAR(rig.FindClip("jump")->PlaceOf(0, 0.45f).position.y, 1, 1e-4f);
    EXPECT_NEAR(rig.FindClip("jump")->PlaceOf(0, 0.75f).position.y, 2, 1e-4f);
}

TEST_F(Models, OurCreaturesKeepTheirShapeWhileTheyMove) {
    const std::string file = std::string(CONTENT_FOLDER) + "/models/brute.glb";
    const Mesh mesh = ReadModelFile(file);
    const Rig rig = ReadRigFile(file);
    ASSERT_EQ(mesh.holds.size(), mesh.positions.size());
    std::vector<BonePlace> pose(rig.bones.size());
    std::vector<Matrix> places(pose.size());
    for (const Clip& clip : rig.clips)
        for (const float share : {0.0f, 0.3f, 0.7f}) {
            // The empty span asks for no shape weights.
            clip.Sample(clip.seconds * share, pose, {});
            for (std::size_t i = 0; i < pose.size(); i++)
                places[i] = rig.bones[i].parent < 0
                                ? pose[i].ToMatrix()
                                : places[std::size_t(rig.bones[i].parent)] * pose[i].ToMatrix();
            // Skins one corner as a renderer would: each bone carries it from the resting mesh to
            // the bone's present place, and the results are added by their shares.
            const auto moved = [&](std::uint32_t corner) {
                Vector3 place;
                for (std::size_t i = 0; i < 4; i++) {
                    const std::size_t bone = mesh.holds[corner].bones[i];
                    place += (places[bone] * rig.bones[bone].toBone).Point(mesh.positions[corner]) *
                             mesh.holds[corner].shares[i];
                }
                return place;
            };
            // Bones in the wrong places would tear the skin apart.
            for (std::size_t i = 0; i + 1 < mesh.corners.size(); i += 3) {
                const std::uint32_t a = mesh.corners[i], b = mesh.corners[i + 1];
                // Compares the first edge of each triangle with its resting length. It may grow by
                // 0.35 at most, which leaves room for bending joints but not for a misplaced bone.
                ASSERT_LT(Distance(moved(a), moved(b)),
                          Distance(mesh.positions[a], mesh.positions[b]) + 0.35f)
                    << clip.name << " at " << share;
            }
        }
}

TEST_F(Models, OddNodesBreakNothing) {
    Leg stray;
    // This mesh has a shape name but no triangles, and its node hangs in no scene. The rig
    // therefore never learns the name, and a clip that moves it must be skipped rather than looked
    // up.
    stray.description["meshes"].push_back({{"extras", {{"targetNames", {"unknown"}}}}});
    stray.description["nodes"].push_back({{"mesh", 1}});
    stray.Move("Stray", int(stray.description["nodes"].size()) - 1, "weights", {0, 1}, {0, 1});
    const std::string file = folder.Path() + "/stray.glb";
    std::ofstream(file, std::ios::binary) << stray.Bytes();
    EXPECT_TRUE(ReadRigFile(file).clips.back().shapes.empty());

    // Every new bone is the child of the one before, starting at the foot, so the tree is over a
    // thousand levels deep.
    Leg chain;
    for (int link = 0, last = 0; link < 1'000; ++link)
        last = chain.Bone("Link", last, {0, 1, 0});
    EXPECT_THAT(ErrorOf(chain.Bytes()), HasSubstr("too deep"));
}

TEST_F(Models, DamagedFilesSayWhatIsWrong) {
    const struct {
        const char* place;
        Json value;
        const char* complaint;
    } faults[] = {
        {"/nodes/1/children", {0}, "hang in a circle"},
        {"/meshes/0/primitives/0/indices", 1, "corners"},
        {"/bufferViews/6/byteOffset", 0, "a corner that does not exist"},
        {"/accessors/1/count", 4000000000u, "reaches past its data"},
        {"/accessors/2/count", 2, "do not fit"},
        {"/accessors/3/count", 2, "do not fit"},
        {"/accessors/5/count", 2, "does not fit"},
        {"/accessors/6/count", 2, "incomplete"},
        {"/accessors/1/type", "MAT2", "not supported"},
        {"/bufferViews/0/byteLength", 4000, "outside itself"},
        {"/scenes/0/nodes", Json::array(), "no triangles"},
        {"/nodes/0", "a node", "thing.glb"},
        {"/materials/0/normalTexture", {{"index", 7}}, "thing.glb"},
        {"/skins/0/joints", {0}, "thing.glb"},
        {"/accessors/0/count", 1, "spaces of its bones"},
        {"/animations/0/samplers/0/interpolation", "CUBICSPLINE", "smooth curves"},
        {"/animations/0/samplers/0/output", 0, "do not fit each other"},
        {"/animations/0/channels/2/target/node", 0, "thing.glb"},
    };
    // Each round starts from a fresh Leg, so faults do not add up. The place is a Json pointer
    // into its description: moving view 6, the indices, to offset 0 makes the reader take matrix
    // floats for corner numbers.
    for (const auto& [place, value, complaint] : faults) {
        Leg leg;
        leg.description[Json::json_pointer(place)] = value;
        EXPECT_THAT(ErrorOf(leg.Bytes()), HasSubstr(complaint)) << place;
    }

    const std::string whole = Leg().Bytes();
    // Every seventh length is tried, from an empty file on, so cuts fall into the header, the Json
    // text and the data alike.
    for (std::size_t size = 0; size < whole.size(); size += 7)
        EXPECT_THAT(ErrorOf(whole.substr(0, size)), HasSubstr("thing.glb")) << "cut after " << size;
    EXPECT_THROW(ReadRigFile(folder.Path() + "/missing.glb"), std::runtime_error);
}

TEST_F(Models, RigsThatAreExpectedComeAsIfTheyWereNot) {
    TestGame game;
    game.Write("models/leg.glb", Leg().Bytes());
    game.Write("models/cut.glb", Leg().Bytes().substr(0, 200));
    game.Do([] {
        // ExpectRig must stay quiet about a name given twice and about files that are cut or
        // absent. Their errors belong to RigOf, which is where the test looks for them.
        for (const char* name : {"leg", "cut", "missing", "leg"})
            ExpectRig({name});
        const std::shared_ptr<const Rig> rig = RigOf({"leg"});
        EXPECT_EQ(rig->bones.size(), 2u);
        ExpectRig({"leg"});
        EXPECT_EQ(RigOf({"leg"}), rig) << "it is read once";
        for (const char* name : {"cut", "missing"})
            EXPECT_THROW(RigOf({name}), std::runtime_error) << name;
    });
}

}  // namespace
