/*
 * Keeps byte strings as files named by the hex of their libsodium hash. `Keep` computes the name
 * and writes only what is new; the other methods find a file again by that name through `PathOf`.
 * The object holds nothing but the folder's path, so what is kept is known from the disk alone.
 */
#include "server/web/FilesByHash.h"

#include <sodium.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "engine/data/PendingFile.h"
#include "engine/text/Hex.h"

namespace fs = std::filesystem;

FilesByHash::FilesByHash(std::string folder) : folder(std::move(folder)) {
    fs::create_directories(this->folder);
    fs::permissions(this->folder, fs::perms::owner_all);
}

FilesByHash::Name FilesByHash::Keep(std::string_view bytes) const {
    std::string sum(crypto_generichash_BYTES, 0);
    crypto_generichash(reinterpret_cast<unsigned char*>(sum.data()), sum.size(),
                       reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), nullptr, 0);
    const Name name = Hex(sum);
    // Equal bytes give an equal name, so a file of this name needs no second writing.
    if (Has(name))
        return name;
    PendingFile file(PathOf(name));
    file.Write(bytes);
    file.Finish();
    return name;
}

bool FilesByHash::Has(const Name& name) const {
    return fs::exists(PathOf(name));
}

std::shared_ptr<const OpenFile> FilesByHash::Open(const Name& name) const {
    return std::make_shared<const OpenFile>(PathOf(name));
}

std::string FilesByHash::Read(const Name& name) const {
    std::ifstream file(PathOf(name), std::ios::binary);
    // Setting this mask throws at once if the opening has failed, since failbit is then set
    // already.
    file.exceptions(std::ios::badbit | std::ios::failbit);
    return {std::istreambuf_iterator<char>(file), {}};
}

void FilesByHash::Delete(const Name& name) const {
    fs::remove(PathOf(name));
}

// A file goes only if it is both unwanted and last written over an hour ago; one of 30 minutes
// stays.
void FilesByHash::DeleteAllBut(const std::unordered_set<Name>& wanted) const {
    // Another service may have the same records, and be about to use a new one.
    const auto recent = fs::file_time_type::clock::now() - std::chrono::hours(1);
    // Paths are gathered first, because what an iterator shows of a folder that changes meanwhile
    // is unspecified.
    std::vector<fs::path> unwanted;
    for (const fs::directory_entry& file : fs::directory_iterator(folder))
        if (!wanted.contains(file.path().filename()) && file.last_write_time() < recent)
            unwanted.push_back(file.path());
    for (const fs::path& file : unwanted)
        fs::remove(file);
}

bool FilesByHash::IsDiskFull() const {
    // Names and progress need the rest.
    constexpr std::uintmax_t Reserve = 512 << 20;
    // `Reserve` is 536,870,912 bytes.
    return fs::space(folder).available < Reserve;
}
