/*
 * Collects nodes, animations and number tables, then packs them into the bytes of a .glb file.
 * Bone and Table return numbers that later calls and the Json entries refer to, so things must be
 * added before they are named. The description is open to callers, who can add what has no method
 * here or spoil an entry on purpose before calling Bytes, which checks nothing.
 */
#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/classes/Json.h"

/// Makes small binary glTF files for tests. All numbers are as in those files: x points left.
class TestModel {
public:
    Json description{{"scenes", {{{"nodes", Json::array()}}}}};
    std::string data;

    /// Returns its number; -1 stands for no parent.
    int Bone(const std::string& name, int parent, const std::vector<float>& position,
             const std::vector<float>& rotation = {0, 0, 0, 1}) {
        Json& nodes = description["nodes"];
        const int number = static_cast<int>(nodes.size());
        nodes.push_back({{"name", name}, {"translation", position}, {"rotation", rotation}});
        if (parent < 0)
            description["scenes"][0]["nodes"].push_back(number);
        else
            nodes[static_cast<std::size_t>(parent)]["children"].push_back(number);
        return number;
    }

    /// The path is "translation", "rotation", "scale" or "weights"; a new name starts a new clip.
    void Move(const std::string& clip, int node, const std::string& path, const std::vector<float>& times,
              const std::vector<float>& values, const std::string& interpolation = "LINEAR") {
        const char* kind = path == "rotation" ? "VEC4" : path == "weights" ? "SCALAR" : "VEC3";
        const int input = Table("SCALAR", times), output = Table(kind, values);
        Json& clips = description["animations"];
        // Only the last clip is compared, so the channels of one clip must be added one after
        // another. Returning to an earlier name starts a second clip with that name.
        if (clips.empty() || clips.back()["name"] != clip)
            clips.push_back({{"name", clip}, {"samplers", Json::array()}, {"channels", Json::array()}});
        Json& samplers = clips.back()["samplers"];
        samplers.push_back({{"input", input}, {"output", output}, {"interpolation", interpolation}});
        // Each channel has its own sampler, the one just added.
        clips.back()["channels"].push_back(
            {{"sampler", samplers.size() - 1}, {"target", {{"node", node}, {"path", path}}}});
    }

    /// Returns the number of the table.
    template <class T>
    int Table(const std::string& kind, const std::vector<T>& values) {
        // The digit is the number of columns, so VEC3 gives 3. MAT4 needs its own case because it
        // has 16 values and not 4.
        const std::size_t columns = kind == "SCALAR" ? 1
                                    : kind == "MAT4" ? 16
                                                     : static_cast<std::size_t>(kind[3] - '0');
        // Told by size alone: one byte is taken as unsigned, two as unsigned, four as float, so a
        // table of 4-byte integers would be declared wrongly.
        const int type = sizeof(T) == 1 ? 5121 : sizeof(T) == 2 ? 5123 : 5126;
        const std::size_t size = values.size() * sizeof(T);
        description["bufferViews"].push_back({{"byteOffset", data.size()}, {"byteLength", size}});
        description["accessors"].push_back({{"bufferView", description["bufferViews"].size() - 1},
                                            {"componentType", type},
                                            {"count", values.size() / columns},
                                            {"type", kind}});
        data.append(reinterpret_cast<const char*>(values.data()), size);
        // Keeps the next table aligned to 4 bytes: three 2-byte indices take 6 bytes and are
        // filled up to 8, while byteLength stays 6.
        data.resize((data.size() + 3) / 4 * 4);
        return static_cast<int>(description["accessors"].size()) - 1;
    }

    std::string Bytes() const {
        std::string text = description.dump();
        // The text has to end on a multiple of 4 too, and spaces do not change its meaning.
        text.resize((text.size() + 3) / 4 * 4, ' ');
        std::string file = "glTF";
        // The words are the version, the length of the whole file and the length of the text. The
        // 28 bytes are the header of 12 and two chunk heads of 8 each.
        for (const std::size_t number : {std::size_t(2), 28 + text.size() + data.size(), text.size()})
            Append(file, number);
        file += "JSON" + text;
        Append(file, data.size());
        // The length is given because the name ends in a zero byte, which a plain literal would
        // drop.
        return file + std::string("BIN\0", 4) + data;
    }

private:
    static void Append(std::string& to, std::size_t number) {
        const auto word = static_cast<std::uint32_t>(number);
        to.append(reinterpret_cast<const char*>(&word), sizeof(word));
    }
};
