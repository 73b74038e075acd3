/*
 * Turns the nodes, skins and animations of a glTF file into a Rig. Nodes come first and give bones
 * and shape names, skins then correct where the bones were when the mesh was made, and animations
 * come last because they refer to both. The channels of an animation may each have their own key
 * times, so they are sampled at common, even times that Clip can find without a search. Values
 * change into the engine's space on the way. Anything that does not fit throws, and no partly read
 * rig is returned.
 */
#include "engine/models/RigFile.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "engine/maths/Numbers.h"
#include "engine/models/GltfFile.h"

namespace {

/// Keys a second for clips whose own keys lie unevenly.
constexpr float KeyRate = 60;
// In seconds. It bounds the memory a clip can ask for: 600 s at 60 keys a second are 36001 poses
// of all bones.
constexpr float LongestClip = 600;

BonePlace RestOf(const Json& node) {
    if (const auto m = node.find("matrix"); m != node.end()) {
        const Matrix space = GltfFile::MatrixFrom(m->get<std::vector<float>>());
        // A rotation cannot mirror, so a mirrored matrix gets a negative x scale. With right (-1,
        // 0, 0), up (0, 1, 0) and forward (0, 0, 1), the cross product is (0, 0, -1) and its dot
        // with forward is -1. Look does not use right, so the sign would otherwise be lost.
        const float side = Dot(Cross(space.right, space.up), space.forward) < 0 ? -1 : 1;
        return {GltfFile::ToOurs(space.origin),
                GltfFile::ToOurs(Quaternion::Look(space.forward, space.up)),
                {space.right.Length() * side, space.up.Length(), space.forward.Length()}};
    }
    // A node may leave out any of the three; the defaults place it exactly at its parent.
    const Json t = node.value("translation", Json{0, 0, 0});
    const Json r = node.value("rotation", Json{0, 0, 0, 1});
    const Json s = node.value("scale", Json{1, 1, 1});
    return {GltfFile::ToOurs(Vector3{t.at(0), t.at(1), t.at(2)}),
            GltfFile::ToOurs(Quaternion{r.at(0), r.at(1), r.at(2), r.at(3)}),
            {s.at(0), s.at(1), s.at(2)}};
}

/// One moving value of a bone, or the weights of a mesh, as the file has it.
struct Channel {
    std::string path;
    bool jumps = false;
    std::vector<float> times;
    GltfFile::Table values;

    /// Whether the keys divide the time into equal parts.
    bool IsEven(float seconds) const {
        // A single key later than 0 makes the step infinite and the difference below not a number.
        // The negated comparison then reports it as uneven.
        const float step = seconds / static_cast<float>(times.size() - 1);
        // Each key may be off by a hundredth of a step. For times 0, 0.9 and 1 the step is 0.5,
        // and 0.9 is 0.4 away from its even place, far more than 0.005.
        for (std::size_t i = 0; i < times.size(); i++)
            if (!(std::abs(times[i] - step * static_cast<float>(i)) < step * 0.01f))
                return false;
        return true;
    }
    /// The key before a time, and the share of the way to the next.
    std::pair<std::size_t, float> Find(float time) const {
        // Needs sorted times, which ReadChannel makes sure of. As the key found is the first one
        // later than the time, the division below is never by zero, even where two keys share a
        // time. With keys at 0, 0.9 and 1, the time 0.95 gives key 1 and a share of 0.5.
        const auto after = std::ranges::upper_bound(times, time);
        if (after == times.begin())
            return {0, 0.0f};
        const auto key = static_cast<std::size_t>(after - times.begin()) - 1;
        // After the last key, or where values jump, the key simply holds.
        if (after == times.end() || jumps)
            return {key, 0.0f};
        return {key, (time - times[key]) / (times[key + 1] - times[key])};
    }
    Vector3 Vector(float time) const {
        const auto [key, share] = Find(time);
        // A share of 0 may mean the last key, which has no row after it, so the next row is only
        // read when it is needed.
        return share == 0 ? values.Row3(key) : Blend(values.Row3(key), values.Row3(key + 1), share);
    }
    Quaternion Turn(float time) const {
        const auto [key, share] = Find(time);
        const auto row = [&](std::size_t at) {
            const float* v = &values.values[at * 4];
            return Quaternion{v[0], v[1], v[2], v[3]};
        };
        // A key used alone is normalized here, since the file's numbers may be slightly off unit
        // length.
        return GltfFile::ToOurs(share == 0 ? row(key).Normalized() : Blend(row(key), row(key + 1), share));
    }
    /// Rows of as many values as the mesh has shapes.
    float Weight(float time, std::size_t shape, std::size_t shapeCount) const {
        const auto [key, share] = Find(time);
        // The file stores one number per row: all shapes of the first key, then all of the second.
        // The same shape one key later is therefore shapeCount further on.
        const float* v = &values.values[key * shapeCount + shape];
        return share == 0 ? *v : Blend(*v, v[shapeCount], share);
    }
};

class RigReader {
public:
    explicit RigReader(const GltfFile& file) : file(file) {}

    // The order is needed: ReadSkin writes into bones that ReadNode has added, and ReadClip uses
    // the finished bones and shape names. The rig is moved out at the end, so a reader serves
    // once.
    Rig Read() {
        for (const GltfFile::Node& node : file.Nodes())
            ReadNode(node);
        for (const Json& skin : file.List("skins"))
            ReadSkin(skin);
        for (const Json& animation : file.List("animations"))
            ReadClip(animation);
        return std::move(rig);
    }

private:
    void ReadNode(const GltfFile::Node& node) {
        const Json& json = file.List("nodes").at(node.number);
        if (json.contains("mesh"))
            for (const std::string& name : ShapesOf(json))
                if (rig.FindShape(name) < 0)
                    rig.shapes.push_back(name);
        // Bones are later found by the numbers that BoneOfNode gives, so they have to be added in
        // that order. Where no skin says otherwise, the node's own place counts as the place the
        // bone was made in.
        if (node.bone >= 0)
            SetMade(rig.bones.emplace_back(json.value("name", ""), node.parentBone, RestOf(json)),
                    GltfFile::ToOurs(node.place));
    }

    // The three values describe the same place and must change together.
    static void SetMade(Bone& bone, const Matrix& made) {
        bone.made = made;
        bone.madeTurn = Quaternion::Look(made.forward, made.up);
        bone.toBone = made.Inverse();
    }

    // A mesh without names has no shapes here; a node without a mesh throws.
    std::vector<std::string> ShapesOf(const Json& node) const {
        const Json& mesh = file.Entry("meshes", node.at("mesh"));
        return mesh.value("extras", Json::object()).value("targetNames", std::vector<std::string>());
    }

    void ReadSkin(const Json& skin) {
        // Without matrices the places that ReadNode set remain.
        if (!skin.contains("inverseBindMatrices"))
            return;
        const Json& joints = skin.at("joints");
        const GltfFile::Table spaces = file.ReadTable(skin["inverseBindMatrices"]);
        if (spaces.rows < joints.size() || spaces.columns != 16)
            throw std::runtime_error("the spaces of its bones are incomplete");
        // The file holds the way from the model into the bone. SetMade wants the bone's place in
        // the model, hence the inverse: the matrix that takes (10, 2, 0) to the origin means a
        // bone made at (10, 2, 0), x mirrored. Joints that are no bones are skipped.
        for (std::size_t i = 0; i < joints.size(); i++)
            if (const int bone = file.BoneOfNode(joints[i]); bone >= 0)
                SetMade(rig.bones[static_cast<std::size_t>(bone)],
                        GltfFile::ToOurs(GltfFile::MatrixFrom(std::span(spaces.values).subspan(i * 16, 16)))
                            .Inverse());
    }

    void ReadClip(const Json& animation) {
        Clip clip;
        clip.name = animation.value("name", "");
        std::vector<std::pair<Json, Channel>> channels;
        for (const Json& json : animation.at("channels")) {
            const Json& target = json.at("target");
            channels.emplace_back(target.at("node"), ReadChannel(animation, json, clip.name));
            // A clip lasts until the latest key of its channels. ReadChannel has refused empty
            // times, so back is valid.
            clip.seconds = std::max(clip.seconds, channels.back().second.times.back());
        }
        // Checked before KeyCount, because the number of keys grows with the length.
        if (!(clip.seconds <= LongestClip))
            throw std::runtime_error("its clip " + clip.name + " is too long");
        clip.keyCount = KeyCount(channels, clip.seconds);

        std::vector<std::vector<BonePlace>> keys(static_cast<std::size_t>(clip.keyCount));
        for (int i = 0; i < clip.keyCount; i++) {
            const float time = clip.keyCount < 2 ? 0
                                                 : clip.seconds * static_cast<float>(i) /
                                                       static_cast<float>(clip.keyCount - 1);
            keys[static_cast<std::size_t>(i)] = PoseAt(channels, time);
            AddShapes(clip, channels, time);
        }
        clip.first = keys.front();
        // Only bones that differ from the first key at some later key are stored again; for the
        // others first is enough.
        for (std::size_t bone = 0; bone < rig.bones.size(); bone++)
            if (std::ranges::any_of(keys, [&](const auto& key) { return key[bone] != clip.first[bone]; }))
                clip.moving.push_back(static_cast<int>(bone));
        // Key by key, and within a key in the order of moving, as Clip::Sample steps through the
        // list by moving.size().
        for (const auto& key : keys)
            for (const int bone : clip.moving)
                clip.places.push_back(key[static_cast<std::size_t>(bone)]);
        rig.clips.push_back(std::move(clip));
    }

    Channel ReadChannel(const Json& animation, const Json& json, const std::string& clip) const {
        const Json& sampler = animation.at("samplers").at(json.at("sampler").get<std::size_t>());
        const std::string between = sampler.value("interpolation", "LINEAR");
        if (between == "CUBICSPLINE")
            throw std::runtime_error("its clip " + clip +
                                     " has smooth curves, which are not supported; sample them");
        Channel channel{json.at("target").at("path"), between == "STEP",
                        file.ReadTable(sampler.at("input")).values, file.ReadTable(sampler.at("output"))};
        // A path that is none of the known ones is treated as three columns, and PoseAt then
        // passes over it.
        const std::size_t columns = channel.path == "rotation" ? 4 : channel.path == "weights" ? 1 : 3;
        // The rows of weights can only be checked in full by AddShapes, where the number of shapes
        // is known.
        if (channel.times.empty() || channel.values.columns != columns ||
            channel.values.rows < channel.times.size() || !std::ranges::is_sorted(channel.times))
            throw std::runtime_error("the keys of its clip " + clip + " do not fit each other");
        return channel;
    }

    /// As many as the file has where these lie evenly.
    static int KeyCount(const std::vector<std::pair<Json, Channel>>& channels, float seconds) {
        // Channels with 3, 2 and 2 even keys give 3. A jump, or uneven times in a channel with the
        // most keys, leads to sampling at KeyRate instead.
        std::size_t most = 1;
        bool isEven = true;
        for (const auto& [node, channel] : channels) {
            most = std::max(most, channel.times.size());
            isEven = isEven && !channel.jumps;
        }
        if (seconds <= 0)
            return 1;
        for (const auto& [node, channel] : channels)
            isEven = isEven && (channel.times.size() < most || channel.IsEven(seconds));
        // The extra key closes the last interval: 1 s gives 61 keys, and 0.51 s gives 31 + 1 = 32,
        // which then lie slightly closer than a sixtieth apart.
        return static_cast<int>(isEven ? most : std::ceil(seconds * KeyRate) + 1);
    }

    std::vector<BonePlace> PoseAt(const std::vector<std::pair<Json, Channel>>& channels, float time) const {
        std::vector<BonePlace> pose;
        // Whatever no channel moves stays at rest, so a clip that only turns a bone keeps its
        // position and scale.
        for (const Bone& bone : rig.bones)
            pose.push_back(bone.rest);
        for (const auto& [node, channel] : channels) {
            const int bone = file.BoneOfNode(node);
            if (bone < 0)
                continue;
            BonePlace& place = pose[static_cast<std::size_t>(bone)];
            if (channel.path == "translation")
                place.position = GltfFile::ToOurs(channel.Vector(time));
            else if (channel.path == "rotation")
                place.rotation = channel.Turn(time);
            else if (channel.path == "scale")
                place.scale = channel.Vector(time);
        }
        return pose;
    }

    void AddShapes(Clip& clip, const std::vector<std::pair<Json, Channel>>& channels, float time) const {
        // Where the row of this key begins. It stays fixed during the loop, so several meshes with
        // moving weights fill the same row.
        const std::size_t start = clip.shapes.size();
        for (const auto& [node, channel] : channels) {
            // As with bones, a node that is not in the scene moves nothing.
            if (channel.path != "weights" ||
                !std::ranges::count(file.Nodes(), node.get<std::size_t>(), &GltfFile::Node::number))
                continue;
            // New entries are 0, so shapes that this clip does not move have no weight in it.
            clip.shapes.resize(start + rig.shapes.size());
            const std::vector<std::string> names = ShapesOf(file.Entry("nodes", node));
            if (channel.values.rows < channel.times.size() * names.size())
                throw std::runtime_error("the shapes of its clip " + clip.name + " are incomplete");
            // The mesh's own order of shapes is mapped to the rig's by name. ReadNode has gathered
            // the names of every node listed in Nodes, so the lookup cannot give -1 here.
            for (std::size_t i = 0; i < names.size(); i++)
                clip.shapes[start + static_cast<std::size_t>(rig.FindShape(names[i]))] =
                    channel.Weight(time, i, names.size());
        }
    }

    // Only referred to, so the file must outlive the reader.
    const GltfFile& file;
    Rig rig;
};

}  // namespace

Rig ReadRigFile(const std::filesystem::path& path) {
    Rig rig;
    // The reader lives and ends inside the callback, while the file is there; only the finished
    // rig leaves it.
    GltfFile::Read(path, [&](const GltfFile& file) { rig = RigReader(file).Read(); });
    return rig;
}
