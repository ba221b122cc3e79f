/*
 * Runs PackArt from the command line and writes its files to the third folder. Skipped art is
 * listed on stderr but still ends with 0; an exception ends with 1, a wrong number of words with
 * 2.
 */
#include <cstdio>
#include <exception>
#include <string>

#include "tools/pack_art/pack_art.h"
#include "tools/pack_content/pack_content.h"

int main(int count, char** words) {
    // The program's own name counts, so 4 means three arguments.
    if (count != 4) {
        std::fputs(
            "pack_art CONTENT PACKAGE FOLDER\n"
            "Makes asset bundles of the art that the CONTENT names, below the folder of its PACKAGE.\n",
            stderr);
        return 2;
    }
    try {
        game::PackedArt art = game::PackArt(words[1], words[2]);
        for (const std::string& line : art.skipped) std::fprintf(stderr, "%s\n", line.c_str());
        game::WriteFiles(art.files, words[3]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack_art: %s\n", error.what());
        return 1;
    }
}
