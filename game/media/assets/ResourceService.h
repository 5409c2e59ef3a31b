#pragma once
#include "client/signals/BaseSignal.h"
#include "engine/textures/GTextureShare.h"
#include "game/backend/storage/FFileLoader.h"
#include "game/backend/storage/PackageDescriptor.h"
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

/// The textures of one package, while somebody uses them. The last share to go frees them.
struct PackageTextures {
    std::vector<GTextureShare> textures;
    std::vector<std::string> ids; // of the single textures, or of the atlas
};

/// Loads packages of shipped textures, each once for all who ask, and tells everybody how it went. A package that
/// failed is tried again when it is asked for next.
class ResourceService {
public:
    /// The package's textures, or null when a file of it could not be read. The answer never comes inside the call.
    using OnPackage = Callback<const std::shared_ptr<PackageTextures>&>;
    static void getPackage(const PackageDescriptor* descriptor, const OnPackage& onComplete,
                           bool prefixParentId = false, double scaleFactor = 1);
};
