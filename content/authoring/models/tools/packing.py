"""Makes a model file about a third smaller: directions, colours and texture places become small whole numbers,
and clips lose the channels that only hold a bone where it rests."""

import json
import struct

import numpy as np

TYPES = {5120: np.int8, 5121: np.uint8, 5123: np.uint16, 5125: np.uint32, 5126: np.float32}
COLUMNS = {"SCALAR": 1, "VEC2": 2, "VEC3": 3, "VEC4": 4, "MAT4": 16}
PACKED_AS = {"NORMAL": 5120, "TEXCOORD_0": 5123, "WEIGHTS_0": 5121, "COLOR_0": 5123}
AT_REST = {"translation": (0, 0, 0), "rotation": (0, 0, 0, 1), "scale": (1, 1, 1)}


class Packer:
    def __init__(self, whole):
        length = struct.unpack_from("<I", whole, 12)[0]
        self.text, self.old_data = json.loads(whole[20:20 + length]), whole[28 + length:]
        self.old_tables, self.old_views = self.text["accessors"], self.text["bufferViews"]
        self.tables, self.views, self.data, self.known = [], [], b"", {}

    def bytes_of(self, view):
        start = self.old_views[view].get("byteOffset", 0)
        return self.old_data[start:start + self.old_views[view]["byteLength"]]

    def values_of(self, number):
        table = self.old_tables[number]
        return np.frombuffer(self.bytes_of(table["bufferView"]),
                             TYPES[table["componentType"]]).reshape(-1, COLUMNS[table["type"]])

    def add_view(self, data, **more):
        self.views.append({"buffer": 0, "byteOffset": len(self.data), "byteLength": len(data), **more})
        self.data += data + bytes(-len(data) % 4)
        return len(self.views) - 1

    def keep(self, number, packed_as=None):
        """Returns the table's new number."""
        if number not in self.known:
            table, values, more = dict(self.old_tables[number]), self.values_of(number), {}
            if packed_as and table["componentType"] == 5126:
                values = np.round(values * np.iinfo(TYPES[packed_as]).max).astype(TYPES[packed_as])
                table.update(componentType=packed_as, normalized=True)
                if values.shape[1] == 3:        # rows must begin at multiples of four bytes
                    values = np.pad(values, ((0, 0), (0, 1)))
                    more["byteStride"] = values.itemsize * 4
            self.known[number] = len(self.tables)
            self.tables.append({**table, "bufferView": self.add_view(values.tobytes(), **more)})
        return self.known[number]

    def pack_clip(self, clip):
        channels, samplers = [], []
        for channel in clip["channels"]:
            sampler, path = clip["samplers"][channel["sampler"]], channel["target"]["path"]
            rest = self.text["nodes"][channel["target"]["node"]].get(path, AT_REST[path])
            if not np.allclose(self.values_of(sampler["output"]), rest, atol=1e-4):
                channels.append({**channel, "sampler": len(samplers)})
                samplers.append({**sampler, "input": self.keep(sampler["input"]),
                                 "output": self.keep(sampler["output"])})
        clip.update(channels=channels, samplers=samplers)

    def packed(self):
        for part in (part for mesh in self.text["meshes"] for part in mesh["primitives"]):
            part["attributes"] = {name: self.keep(number, PACKED_AS.get(name)) for name,
                                  number in part["attributes"].items()}
            part["indices"] = self.keep(part["indices"])
        for skin in self.text.get("skins", []):
            skin["inverseBindMatrices"] = self.keep(skin["inverseBindMatrices"])
        for clip in self.text.get("animations", []):
            self.pack_clip(clip)
        for image in self.text.get("images", []):
            image["bufferView"] = self.add_view(self.bytes_of(image["bufferView"]))
        self.text.update(accessors=self.tables, bufferViews=self.views, buffers=[{"byteLength": len(self.data)}],
                         extensionsUsed=["KHR_mesh_quantization"], extensionsRequired=["KHR_mesh_quantization"])
        text = json.dumps(self.text, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        return (struct.pack("<4sIII4s", b"glTF", 2, 28 + len(text) + len(self.data), len(text), b"JSON") + text
                + struct.pack("<I4s", len(self.data), b"BIN\0") + self.data)
