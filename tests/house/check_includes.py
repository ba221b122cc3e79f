"""Compares every #include of the project with the table of the house in CMakeLists.txt."""

import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parents[2]


def read_table():
    """Folder -> the folders it may include."""
    text = re.sub(r"#.*", "", (root / "CMakeLists.txt").read_text())
    folders, uses, without = {}, {}, {}
    for call in re.findall(r"house_library\(([^)]*)\)", text):
        name, folder, *words = call.split()
        folders[name], uses[name], without[name] = folder.strip('"').split(";"), [], []
        target = None
        for word in words:
            if word in ("USES", "WITHOUT", "LINKS"):
                target = {"USES": uses[name], "WITHOUT": without[name], "LINKS": uses[name]}.get(word)
            elif target is not None:
                target.append(word)

    def reach(name):
        found = {name}
        for used in uses[name]:
            if used in folders:
                found |= reach(used)
        return found - set(without[name])

    return {
        folder: {reached for used in reach(name) for reached in folders[used]}
        for name in folders
        for folder in folders[name]
    }


def folder_of(path, table):
    """The deepest folder of the table that holds the path."""
    holding = [folder for folder in table if path.startswith(folder + "/")]
    return max(holding, key=len, default=None)


# Stores raise events, and screens open themselves. Only what has a row (app/stores/store_row.h) ends with its
# player.
refused = {"app/stores/": ("ui/", "base/singleton.h")}

table = read_table()
assert table, "no house_library found in CMakeLists.txt"
problems = []
checked = 0
for folder in sorted({folder.split("/")[0] for folder in table} - {"tests"}):
    for source in sorted((root / folder).rglob("*")):
        if source.suffix not in (".h", ".cpp"):
            continue
        path = source.relative_to(root).as_posix()
        home = folder_of(path, table)
        for number, line in enumerate(source.read_text().splitlines(), 1):
            include = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
            if not include:
                continue
            checked += 1
            for folder_with_rule, others in refused.items():
                if path.startswith(folder_with_rule) and include[1].startswith(others):
                    problems.append(f"{path}:{number}: {folder_with_rule} may not include {include[1]}")
            target = folder_of(include[1], table)
            if target is None or home is None or target not in table[home]:
                problems.append(f"{path}:{number}: {home} may not include {include[1]}")

print("\n".join(problems) or f"{checked} includes follow the table")
sys.exit(1 if problems else 0)
