/*
 * Loads one zip archive through the asset cache, unpacks it in the background and hands each entry
 * to both memory and the cache. Control runs from loadUrl to onComplete, unpack and store, and
 * finish announces the end once the writes have reported back. A damaged archive is fetched again
 * before the load counts as failed. Entries stay in memory until the loader is disposed of.
 */
#include "game/backend/loaders/ZIPLoader.h"
#include "client/log/MurroError.h"
#include "engine/files/BackgroundWork.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/LocalStorageService.h"
#include <memory>
#include <stdexcept>
#include <zip.h>

void ZIPLoader::loadUrl(const std::string& path) {
    _filePath = path;
    _loaded = false;
    _isLoading = true;
    LocalStorageService::assets()->load(path, bind(this, &ZIPLoader::onComplete), bind(this, &ZIPLoader::onFail));
}

std::vector<ZIPLoader::Entry> ZIPLoader::unpack(const std::string& bytes) {
    zip_error_t error;
    zip_error_init(&error);
    // The 0 leaves the buffer with the caller: libzip reads from bytes in place, so bytes must
    // outlive the archive.
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
    std::unique_ptr<zip_t, void (*)(zip_t*)> archive(
        source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr, zip_discard);
    if (!archive) {
        // An opened archive owns its source; after a failed open it is still ours to free.
        if (source) zip_source_free(source);
        throw std::runtime_error("first entry error: " + std::string(zip_error_strerror(&error)));
    }
    std::vector<Entry> entries;
    size_t total = 0;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        zip_stat_t stat;
        if (zip_stat_index(archive.get(), zip_uint64_t(i), 0, &stat)) throw std::runtime_error("next entry error");
        std::string name = stat.name;
        // Names ending in a slash are folders, which hold no data.
        if (name.ends_with("/")) continue;
        total += stat.size;
        // Checked before the buffer is allocated, so an oversized entry never gets its memory. The
        // sum runs over all entries: two of 9 MiB exceed the 16 MiB limit.
        if (total > MOST_BYTES) throw std::runtime_error("getBytes error: the archive is too large");
        std::string content(stat.size, 0);
        std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive.get(), zip_uint64_t(i), 0),
                                                               zip_fclose);
        if (!file || zip_fread(file.get(), content.data(), content.size()) != zip_int64_t(content.size()))
            throw std::runtime_error("getBytes error: " + name);
        entries.push_back({name, std::move(content)});
    }
    if (entries.empty()) throw std::runtime_error("first entry error: the archive is empty");
    return entries;
}

void ZIPLoader::onComplete(const Resource& resource) {
    struct Work {
        std::string bytes, error;
        std::vector<Entry> entries;
    };
    auto work = std::make_shared<Work>();
    work->bytes = resource.getAsBytes();
    BackgroundWork::run(
        [work] {
            // An exception becomes text here, and the callback below takes an empty text for
            // success.
            try {
                work->entries = unpack(work->bytes);
            } catch (const std::exception& error) {
                work->error = error.what();
            }
        },
        bind(this, [this, work] {
            if (work->error.empty()) return store(work->entries);
            MurroError::warning("ZipLoader.processZip", work->error);
            auto complete = bind(this, &ZIPLoader::onComplete);
            if (!LocalStorageService::assets()->refetch(_filePath, complete, bind(this, &ZIPLoader::onFail)))
                onFail({_filePath, work->error});
        }));
}

void ZIPLoader::store(const std::vector<Entry>& entries) {
    LocalStorageService* cache = LocalStorageService::assets();
    // Starts at 1 so that a write which reports at once can't end the load mid-loop. With two
    // usable entries the count reaches 3; two writes and the closing finish() bring it to 0.
    _unwritten = 1;
    for (const Entry& entry : entries) {
        if (cache->resolvePath(entry.name).empty()) {
            MurroError::warning("ZipLoader.processZip", "unusable name: " + entry.name, false);
            continue;
        }
        EmbeddedData::instance()->addData(entry.name, Resource{entry.content, nullptr});
        _inMemory.push_back(entry.name);
        ++_unwritten;
        // The result is ignored: a failed write counts down too, since the entry is already in
        // memory.
        cache->writeBytes(entry.name, entry.content, bind(this, [this](bool) { finish(); }));
    }
    finish();
}

void ZIPLoader::finish() {
    if (--_unwritten > 0) return;
    _loaded = true;
    _isLoading = false;
    onLoaded.dispatch(this);
}

void ZIPLoader::onFail(const LoadError&) {
    _isLoading = false;
    onFailed.dispatch(this);
}

void ZIPLoader::dispose_protected() {
    // From here on the cache answers: it knows when a table has changed.
    for (const std::string& id : std::exchange(_inMemory, {})) EmbeddedData::instance()->forget(id);
    AbstractGameObject::dispose_protected();
}
