/*
 * Keeps a libzip archive open for reading, either from a path or from bytes in memory. Opening
 * never throws by itself: a failure leaves the handle empty and a text in the error, after which
 * the list of entries is empty and each read is false. Copies of a Zip share one handle, which
 * zip_discard releases with the last of them.
 */
#include "engine/io/zip.h"

#include <zip.h>

Zip::Zip(const std::string& path) {
    int code = 0;
    if (zip_t* opened = zip_open(path.c_str(), ZIP_RDONLY, &code)) {
        archive_ = {opened, zip_discard};
        return;
    }
    zip_error_t why;
    zip_error_init_with_code(&why, code);
    error_ = "Cannot open the archive: " + std::string(zip_error_strerror(&why));
    zip_error_fini(&why);
}

Zip Zip::ofBytes(std::string bytes) {
    Zip made;
    made.held_ = std::make_shared<const std::string>(std::move(bytes));
    zip_error_t why;
    zip_error_init(&why);
    // The 0 leaves the buffer's ownership here, so libzip reads straight from held_, which must
    // live as long as the handle.
    zip_source_t* source = zip_source_buffer_create(made.held_->data(), made.held_->size(), 0, &why);
    zip_t* opened = source ? zip_open_from_source(source, ZIP_RDONLY, &why) : nullptr;
    if (opened)
        made.archive_ = {opened, zip_discard};
    else
        made.error_ = "Cannot open the archive: " + std::string(zip_error_strerror(&why));
    // An opened archive owns its source; after a failed opening it is still ours to free.
    if (!opened && source) zip_source_free(source);
    zip_error_fini(&why);
    return made;
}

std::vector<std::string> Zip::entries() const {
    std::vector<std::string> names;
    const zip_int64_t count = archive_ ? zip_get_num_entries(archive_.get(), 0) : 0;
    for (zip_int64_t i = 0; i < count; ++i)
        if (const char* name = zip_get_name(archive_.get(), static_cast<zip_uint64_t>(i), ZIP_FL_ENC_GUESS))
            names.push_back(name);
    return names;
}

bool Zip::read(std::string_view entry, std::string& bytes) const {
    if (!archive_) return false;
    const std::string name(entry);
    zip_file_t* file = zip_fopen(archive_.get(), name.c_str(), 0);
    if (!file) return false;
    // Read piece by piece: the size that the archive names may be a lie.
    bytes.clear();
    char piece[16384];
    zip_int64_t got = 0;
    while ((got = zip_fread(file, piece, sizeof piece)) > 0 && bytes.size() <= maxEntry)
        bytes.append(piece, static_cast<size_t>(got));
    // Only a clean end gives 0. A negative count is an error, and a positive one means that the
    // limit stopped the loop.
    const bool good = got == 0 && zip_fclose(file) == 0;
    if (got != 0) zip_fclose(file);
    return good;
}
