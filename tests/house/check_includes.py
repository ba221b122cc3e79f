"""Compares every #include of the project with the table of the house in CMakeLists.txt, and with the order of folders
within some libraries."""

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

# The order within a library, from below: what stands in one of these folders doesn't include those behind it, unless it
# brings a family's rows together. The sources that still do are in upward_includes.txt, which may only shrink.
orders = [
    ["battle/loop", "battle/tutorials", "battle/units", "battle/statistics", "battle/players", "battle/combat",
     "battle/modes", "battle/commands", "battle/triggers", "battle/robots", "battle/raid", "battle/modes/rows", "battle",
     "battle/local_server", "battle/recordings"],
    ["app", "ui"],
]
listed = root / "tests/house/upward_includes.txt"


def place_in(order, path):
    holding = [folder for folder in order if path.startswith(folder + "/")]
    return order.index(max(holding, key=len)) if holding else None


table = read_table()
assert table, "no house_library found in CMakeLists.txt"
problems = []
checked = 0
upward = {}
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
            for order in orders:
                places = [place_in(order, file) for file in (path, include[1])]
                if None not in places and places[0] < places[1] and not path.endswith("_feature.cpp"):
                    upward.setdefault(path, {})[order[places[1]]] = number
            target = folder_of(include[1], table)
            if target is None or home is None or target not in table[home]:
                problems.append(f"{path}:{number}: {home} may not include {include[1]}")

known = {path: set(folders) for path, *folders in map(str.split, listed.read_text().splitlines())}
for path in sorted(upward.keys() | known.keys()):
    for folder in sorted(upward.get(path, {}).keys() - known.get(path, set())):
        problems.append(f"{path}:{upward[path][folder]}: {folder} lies above it")
    for folder in sorted(known.get(path, set()) - upward.get(path, {}).keys()):
        problems.append(f"{listed.name}: {path} doesn't include {folder} any more: strike it out")

print("\n".join(problems) or f"{checked} includes follow the table")
sys.exit(1 if problems else 0)
