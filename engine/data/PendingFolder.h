#pragma once

#include <string>
#include <string_view>

/// The next version of a folder with all its files, written beside it and put in its place in one step by
/// `Finish`. Until then, and after a crash or on a full disk, the old version stays whole. Given up before,
/// it leaves nothing. Every failure throws, naming the file and the reason.
class PendingFolder {
public:
    /// The folder around it must exist.
    explicit PendingFolder(std::string target);
    ~PendingFolder();
    PendingFolder(const PendingFolder&) = delete;
    PendingFolder& operator=(const PendingFolder&) = delete;

    void Write(std::string_view fileName, std::string_view bytes);
    /// Takes over the files of the old version that have not been written.
    void KeepOthers();
    void Finish();

    /// Where the disk can't put it in place in one step, a crash may have left only the old version, under
    /// another name. Brings back all such folders in this one.
    static void BringBackOld(const std::string& around);

private:
    int FinishInTwoSteps();

    std::string target;
    std::string around;
    std::string draft;
};
