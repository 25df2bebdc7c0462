// Makes the folder of downloaded bundles the same as what the content network offers. The network's lists say which
// bundles there are, their checksums and what each one needs.
//
// What arrives is trusted only once its checksum is right: a download is written beside the folder, under a name of
// its own since two games may share the folder, and moved in whole. Every failure is an exception that says why, a
// filesystem_error where the disk is at fault; the folder is then as good as before, and the next run goes on from there.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/time/Task.h"
#include "game/core/assets/AssetBundleService.h"

// A bundle as the content network lists it.
struct ABBuildInfoNode {
    std::string ABName;
    uint32_t CRC = 0;  // of the whole file
    int64_t UncompressedSize = 0;
    RECORD(ABBuildInfoNode, ABName, CRC, UncompressedSize)
};
using BundleList = std::vector<ABBuildInfoNode>;

class BundlePatch {
public:
    // `rootUrl` is where the content network keeps the bundles of this build.
    BundlePatch(std::string rootUrl, std::filesystem::path folder);

    // The version of the content that this list of bundles describes: its checksum.
    static std::string VersionOf(std::string_view bundleInfo);

    // Fetches the list of all bundles. Where the game server's version is such a checksum, it must be this list's.
    Task<BundleList> GetBundleInfo(std::string serverVersion) const;
    // Fetches the dependencies of each bundle.
    Task<BundleDependences> GetDependenceInfo() const;
    // Removes what is damaged or no longer listed and returns the bundles that are missing.
    Task<BundleList> CheckFile(BundleList bundles) const;
    Task<> Download(ABBuildInfoNode bundle) const;

private:
    Task<std::string> Fetch(std::string file) const;
    std::filesystem::path PartFolder() const { return mFolder.string() + ".parts"; }

    std::string mRootUrl;
    std::filesystem::path mFolder;
};
