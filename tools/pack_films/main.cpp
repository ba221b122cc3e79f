/*
 * Hands the three words of the command line to PackFilms and prints the lines it returns to
 * stderr. The exit code is 0 when it's done, 1 after an exception and 2 after wrong use.
 */
#include <cstdio>
#include <exception>

#include "tools/pack_films/pack_films.h"

int main(int count, char** words) {
    // The program's own name counts, too.
    if (count != 4) {
        std::fputs(
            "pack_films CONTENT PACKAGE FOLDER\n"
            "Makes the films that the CONTENT names, out of the art below the folder of its PACKAGE.\n",
            stderr);
        return 2;
    }
    try {
        for (const std::string& line : game::PackFilms(words[1], words[2], words[3]))
            std::fprintf(stderr, "%s\n", line.c_str());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack_films: %s\n", error.what());
        return 1;
    }
}
