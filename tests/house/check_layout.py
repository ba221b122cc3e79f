"""clang-format decides how sources are laid out."""

import concurrent.futures
import os
import pathlib
import subprocess
import sys

root = pathlib.Path(__file__).resolve().parents[2]
sources = []
for folder, inside, names in os.walk(root):
    inside[:] = [name for name in inside if name != "build" and not name.startswith(".")]
    sources += [os.path.join(folder, name) for name in names if name.endswith((".cpp", ".h"))]


def check(some):
    words = ["clang-format", "--dry-run", "--Werror", "--ferror-limit=1", *some]
    return subprocess.run(words, capture_output=True, text=True).stderr


parts = [sources[at : at + 50] for at in range(0, len(sources), 50)]
with concurrent.futures.ThreadPoolExecutor(os.cpu_count()) as pool:
    problems = "".join(pool.map(check, parts))
print(problems or f"{len(sources)} sources")
sys.exit(bool(problems))
