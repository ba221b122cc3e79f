"""Mistakes in schema files are named with their place."""

import pathlib
import sys
import tempfile

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[2] / "cmake"))
from generate_records import Mistake, Schema

types = "; there are bool, int32, int64, float, fixed, fixed_point, string, bytes, bigint, records, T[], map and set"
mistakes = {
    "record A\n    int32 x\n    int64 x\n": "a.schema:3: A has two fields 'x'",
    "record A\nrecord A\n": "a.schema:2: A is also in a.schema:1",
    "record A\nrecord Taken\n": "a.schema:2: Taken is also in config/records/b.schema:2",
    "record Hero\nrecord B\n    Heroe hero\n": "a.schema:3: there is no type Heroe; did you mean Hero?",
    "record A\n    int x\n": f"a.schema:2: there is no type int{types}",
    "record A\n    list<int32> x\n": f"a.schema:2: there is no type list<int32>{types}",
    "record A\nint32[] x\n": "a.schema:2: indent a field by four spaces",
    "record A\n    int32[][][] x\n": "a.schema:2: there is no type int32[][][]",
    "record A\n    map<int64, int32> x\n": "a.schema:2: the keys of a map are int32 or string",
    "record A\n    B b\nrecord B\n    A a\n": "a.schema:1: A contains itself; make the field a list",
    "record A\n    int32\n": "a.schema:2: write: TYPE NAME, or TYPE NAME, NAME, NAME",
    "    int32 x\n": "a.schema:1: a field belongs below a record or row",
    "recrod A\n": "a.schema:1: 'recrod' is no keyword; did you mean record?",
    "reply x A\n": "a.schema:1: write: reply ID NAME RECORD (or without a record)",
    "reply 1 A\nreply 1 B\n": "a.schema:2: reply 1 is also in a.schema:1",
    "reply 1 A\nreply 2 A\n": "a.schema:2: reply A is also in a.schema:1",
    "reply 1 A S2C_A\n": "a.schema:1: there is no record S2C_A",
    "row A\nreply 1 A A\n": "a.schema:2: A is a row; only records travel by themselves",
    "table a.bytes A\n": "a.schema:1: there is no record A",
    "row A\ntable a.bytes A\ntable a.bytes A\n": "a.schema:3: table a.bytes is also in a.schema:2",
}

problems = []
for text, wanted in mistakes.items():
    with tempfile.TemporaryDirectory() as root:
        for path, content in {"net/messages/a.schema": text, "config/records/b.schema": "\nrow Taken\n"}.items():
            (pathlib.Path(root) / path).parent.mkdir(parents=True)
            (pathlib.Path(root) / path).write_text(content)
        try:
            Schema(pathlib.Path(root), "net/messages", ["a"])
            said = "nothing"
        except Mistake as mistake:
            said = str(mistake).replace("net/messages/", "")
        if said != wanted:
            problems.append(f"{text!r}\n  should say: {wanted}\n  says:       {said}")

print("\n".join(problems) or f"{len(mistakes)} mistakes are named")
sys.exit(1 if problems else 0)
