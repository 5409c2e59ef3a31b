/*
 * Checks the look at files from both sides: whole samples must pass under their own id, while a
 * web page, a server's error and the samples of other kinds must not. A second test gives cut,
 * damaged and oversized pictures to the decoder and the format check. The samples are built in
 * memory, so no files are needed.
 */
#include "engine/textures/GBitmap.h"
#include "engine/textures/PictureFormat.h"
#include "game/backend/storage/FileLook.h"
#include <gtest/gtest.h>

namespace {

const std::string PAGE =
    "<!DOCTYPE html>\n<html><head><title>Welcome to our hotel</title></head>\n<body>Log in</body></html>\n";

/// A whole file of each kind, named as the game asks for it.
std::vector<std::pair<std::string, std::string>> wholeFiles() {
    // A kind added here needs bytes that fail under all the other ids, since the test below tries
    // each sample under each id.
    return {
        {"quarn/tiles.quarn", "id|@stamina|type\n1|2|a\n"},
        {"localization_crowdin/DE/localization.csv?hash=3f", "GUI0022*#*Laden\n"},
        {"localization_crowdin/hash_file.csv?hash=1", "DE/localization.csv,3f\n"},
        {"json/floors/floors_1.json", " {\"floor\":[{\"def_id\":1}]}\n"},
        {"mobile/graphics/npc/box.json", "{\"bones\":[],\"slots\":[]}"},
        {"mobile/graphics/npc/box.atlas",
         "box.png\nsize: 8,8\nformat: x\nfilter: x,y\nrepeat: none\npart\nrotate: false\nxy: 0,0\n"
         "size: 8,8\norig: 8,8\noffset: 0,0\nindex: -1\n"},
        {"mobile/sounds/ogg/steps.ogg", "OggS\2"},
        {"mobile/graphics/all/tile.png", make<GBitmap>(8, 8)->encodePng()},
        {"quarn.zip", "PK\3\4"},
    };
}

} // namespace

TEST(FileLook, KnowsAFileFromAPageAndFromOtherFiles) {
    auto files = wholeFiles();
    for (const auto& [id, bytes] : files) {
        EXPECT_EQ(FileLook::fault(id, bytes), "") << id;
        EXPECT_NE(FileLook::fault(id, PAGE), "") << id;
        EXPECT_NE(FileLook::fault(id, "{\"result\":\"ERROR\"}"), "") << id;
        // Nine samples under nine ids make 81 pairs, and just the nine where both belong together
        // may pass.
        for (const auto& [other, foreign] : files)
            EXPECT_EQ(FileLook::fault(id, foreign).empty(), other == id) << other << " in place of " << id;
    }
    EXPECT_EQ(FileLook::fault("mobile/graphics/particles/dust.xml", PAGE), "") << "nothing is known about these";
}

/// The decoder would read on beyond the end for ever, and take gigabytes for a size that is only claimed.
TEST(FileLook, PicturesAreWholeAndOfASizeThatPhonesHold) {
    std::string picture = make<GBitmap>(40, 30)->encodePng();
    for (size_t length = 0; length < picture.size(); ++length)
        EXPECT_FALSE(GBitmap::decode(picture.substr(0, length))) << length;
    for (size_t i = 0; i < 45; ++i) { // up to the picture's data
        std::string damaged = picture;
        // Flips four bits, so the byte differs from before whatever it was.
        damaged[i] = char(damaged[i] ^ 0x55);
        GBitmap::decode(damaged); // comes back
    }
    std::string huge = picture;
    // Bytes 16 to 23 of a PNG hold its width and height, highest byte first; 0x7530 claims 30000
    // for both. The length 8 is given because the text contains zeros.
    huge.replace(16, 8, std::string("\0\0\x75\x30\0\0\x75\x30", 8));
    EXPECT_EQ(PictureFormat::fault(huge), "its size is out of range");

    // Builds a small JPEG by hand. The frame header's length 0x0b covers 11 bytes: 2 for itself, 1
    // for the precision, 4 for the sides, 1 for the number of components and 3 for the one
    // component.
    auto photo = [](const std::string& sides, const std::string& end) {
        return "\xff\xd8\xff\xe0" + std::string("\0\4ab\xff\xc0\0\x0b\x08", 9) + sides +
               std::string("\1\1\x11\0\xff\xda\0\2data", 12) + end;
    };
    // 16 high and 32 wide passes; the same without its end marker, or 30000 wide, must fail.
    EXPECT_EQ(PictureFormat::fault(photo(std::string("\0\x10\0\x20", 4), "\xff\xd9")), "");
    EXPECT_NE(PictureFormat::fault(photo(std::string("\0\x10\0\x20", 4), "")), "");
    EXPECT_NE(PictureFormat::fault(photo(std::string("\0\x10\x75\x30", 4), "\xff\xd9")), "");
}
