"""check_local_names.py BUILD_FOLDER: sources that are compiled as one don't overload each other's functions.

The compiler refuses two file-local functions that are the same. Of two that differ in their parameters, or of one that
is called like a function of a header, it would only choose another one for some calls, without a word.
"""

import collections
import concurrent.futures
import pathlib
import re
import subprocess
import sys

LOCAL = "_GLOBAL__N_1"  # how compilers call an unnamed namespace


def name_of(symbol):
    """The names of a function and of what it stands in; nothing for other symbols."""
    names, rest = [], symbol.removeprefix("_Z").removeprefix("N")
    while part := re.match(r"L?(\d+)", rest):
        end = part.end() + int(part[1])
        names.append(rest[part.end() : end])
        rest = rest[end:]
    return tuple(names) if names and re.match(r"[EIB]", rest) else ()


def symbols(batch, *options):
    command = ["nm", "--format=posix", *options, str(batch)]
    for line in subprocess.run(command, capture_output=True, text=True, check=True).stdout.splitlines():
        symbol, _, place = line.partition("\t")
        symbol, kind, *_ = symbol.split()
        if kind in "tTWU":
            yield symbol, place.rpartition(":")[0]


def clashes(batch):
    found = collections.defaultdict(dict)  # its symbols, and which of them are file-local
    for symbol, _ in symbols(batch):
        if name := name_of(symbol):
            found[tuple(part for part in name if part != LOCAL)][symbol] = LOCAL in name
    doubtful = {name: all for name, all in found.items() if len(all) > 1 and any(all.values())}
    if not doubtful:
        return
    places = dict(symbols(batch, "--line-numbers"))
    for name, all in doubtful.items():
        files = {places[symbol] if is_local else "a header" for symbol, is_local in all.items()}
        if len(files) > 1:
            yield f"{'::'.join(name)} is in {' and '.join(sorted(files))}"


batches = sorted(pathlib.Path(sys.argv[1]).glob("CMakeFiles/*.dir/Unity/*.o"))
with concurrent.futures.ThreadPoolExecutor() as workers:
    problems = [problem for found in workers.map(lambda batch: list(clashes(batch)), batches) for problem in found]
print("\n".join(problems) or f"{len(batches)} batches")
sys.exit(bool(problems) or not batches)
