"""Every event stands in one header: those who define it twice would not hear each other."""

import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parents[2]
definition = re.compile(
    r"^(?:EVENT|EVENT_FAMILY)\((\w+)|^inline constexpr tolvi::Event[^;]*?\s(\w+)(?:\{| =)",
    re.MULTILINE,
)
seen, problems = {}, []
for folder in ("net", "config", "battle", "app", "ui"):
    for header in sorted((root / folder).rglob("*.h")):
        text = header.read_text()
        if "namespace game::EVENT_DEFINE {" not in text and "namespace EVENT_DEFINE {" not in text:
            continue
        for match in definition.finditer(text):
            name = match[1] or match[2]
            if name in seen:
                problems.append(f"{name}: {seen[name]} and {header.relative_to(root)}")
            seen[name] = header.relative_to(root)
print("\n".join(problems) or f"{len(seen)} events")
sys.exit(bool(problems))
