"""Pages speak only of classes and source files that are there."""

import os
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parents[2]
files = []
for folder, inside, names in os.walk(root):
    inside[:] = [name for name in inside if name != "build" and not name.startswith(".")]
    files += [pathlib.Path(folder, name) for name in names]
sources = [file for file in files if file.suffix in (".h", ".cpp", ".schema", ".py")]
known = {name for file in sources for name in re.findall(r"\w+", file.read_text())}
paths = ["/" + str(file.relative_to(root)) for file in files]

problems = []
for page in files:
    if page.suffix != ".md":
        continue
    in_example = False
    for number, line in enumerate(page.read_text().splitlines(), 1):
        in_example ^= line.startswith("```")
        if in_example:
            continue
        for quoted in re.findall(r"`([^`]+)`", line):
            missing = [name for name in re.findall(r"\b[A-Z]\w*[a-z]\w*[A-Z]\w*", quoted) if name not in known]
            stands_for_many = re.search(r"\b[A-Z]{3}", quoted)  # FOLDER/NAME_test.cpp
            if re.fullmatch(r"\w[\w/]*\.(h|cpp|py|schema|layout)", quoted) and not stands_for_many:
                made_from = re.sub(r"(_records)?\.\w+$", ".schema", quoted)  # records
                if not any(path.endswith(("/" + quoted, "/" + made_from)) for path in paths):
                    missing.append(quoted)
            problems += [f"{page.relative_to(root)}:{number}: there is no {name}" for name in missing]
print("\n".join(problems) or f"{sum(file.suffix == '.md' for file in files)} pages")
sys.exit(bool(problems))
