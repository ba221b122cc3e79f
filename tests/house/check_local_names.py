"""check_local_names.py BUILD_FOLDER: sources that are compiled as one don't overload each other's functions.

The compiler refuses two file-local functions that are the same. Of two that differ in their parameters, or of one that
is called like a function of a header, it would only choose another one for some calls, without a word.
"""

import collections
import functools
import json
import pathlib
import re
import sys

root, build = pathlib.Path(__file__).resolve().parents[2], pathlib.Path(sys.argv[1]).resolve()
MEANT_TO_BE_OVERLOADED = {"PrintTo"}  # the testing library finds it by the type of what it prints
INCLUDE = re.compile(r'^#include ["<]([^">]+)', re.M)
# The layout of our code tells what stands where: only what is in no class begins its line, and the end of a namespace
# says that it is one, unless there is but one thing inside.
RAW_STRING = re.compile(r'R"(\w*)\(.*?\)\1"', re.S)
SHORT_NAMESPACE = re.compile(r"^(namespace .*\{\n(?![^={\n]*\((?:.*\n )*?.*\{$).+\n(?: .*\n|\}.+\n)*\})$", re.M)
OUTSIDE_OF_CLASSES = re.compile(
    r"^(?:namespace (?P<opened>.*)\{|(?P<closed>\}  // namespace)"
    r"|(?P<type>(?:\[\[\w+\]\] )*\w(?:[\w:<>,.&*\[\] ]|\([\w:&*, ]*\)>)*[ &*])(?P<function>\w+)\()",
    re.M,
)


@functools.cache
def look_into(file):
    """What a file includes, and its functions by their whole names: whether they are file-local."""
    text = SHORT_NAMESPACE.sub(r"\1  // namespace", RAW_STRING.sub("", file.read_text()))
    functions, namespaces = {}, [None]  # as it must be in the end, too
    for line in OUTSIDE_OF_CLASSES.finditer(text):
        if line["function"]:
            name = "::".join([*filter(None, namespaces), line["function"]])
            is_local = "" in namespaces or line["type"].startswith("static ")
            functions[name] = is_local or functions.get(name, False)
        elif line["closed"]:
            del namespaces[-1:]
        else:
            namespaces.append(line["opened"].strip())
    if namespaces != [None]:
        sys.exit(f"{file}: its layout hides where namespaces end")
    return INCLUDE.findall(text), functions


@functools.cache
def find(header):
    return next((folder / header for folder in (root, build / "records") if (folder / header).is_file()), None)


def with_headers(sources):
    known, new = set(), set(sources)
    while new:
        known |= new
        new = {find(header) for file in new for header in look_into(file)[0]} - known - {None}
    return known


def clashes(batch):
    sources = [pathlib.Path(source) for source in INCLUDE.findall(batch.read_text())]
    if len(sources) < 2:
        return
    local = {name for source in sources for name, is_local in look_into(source)[1].items() if is_local}
    places = collections.defaultdict(list)
    for file in with_headers([*sources, *batch.parents[1].glob("cmake_pch.hxx")]):
        for name in local & look_into(file)[1].keys():
            places[name].append(str(file.relative_to(root)))
    for name, files in places.items():
        if len(files) > 1 and name.rpartition("::")[2] not in MEANT_TO_BE_OVERLOADED:
            yield f"{name} is in {' and '.join(sorted(files))}"


compiled = {pathlib.Path(command["file"]) for command in json.loads((build / "compile_commands.json").read_text())}
batches = [file for file in compiled if file.parent.name == "Unity"]
problems = sorted({problem for batch in batches for problem in clashes(batch)})
print("\n".join(problems) or f"{len(batches)} batches")
sys.exit(bool(problems))
