/*
 * Keeps the installed file system in a Ref that is deliberately never destroyed, so shutdown
 * doesn't release it; a later init replaces the former one.
 */
#include "client/files/IFileSystem.h"

namespace {
Ref<IFileSystem>& installed() {
    static auto* held = new Ref<IFileSystem>;
    return *held;
}
} // namespace

void FileSystem::init(Ref<IFileSystem> fileSystem) { installed() = fileSystem; }
IFileSystem* FileSystem::instance() { return installed(); }
