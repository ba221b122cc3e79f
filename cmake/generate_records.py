"""Writes C++ records from schema files: generate_records.py SOURCE_ROOT OUTPUT_ROOT FOLDER NAME...

Each FOLDER/NAME.schema becomes FOLDER/NAME.h and FOLDER/NAME.cpp below the output root, and all of them together
FOLDER/catalogue.cpp. Where there are messages, the records have a header of their own, FOLDER/NAME_records.h: most
sources need no ids, and a new one doesn't compile them again. The format is described in net/messages/README.md.
"""

import dataclasses
import difflib
import pathlib
import re
import sys


class Mistake(Exception):
    """Something wrong in a schema file."""

    def __init__(self, place, text):
        super().__init__(f"{place}: {text}")


# ---- what the files say


@dataclasses.dataclass
class Field:
    place: str
    type: str
    name: str
    remark: str

    @property
    def cpp_name(self):
        return self.name + "_" if self.name in KEYWORDS else self.name


@dataclasses.dataclass(eq=False)
class Record:
    place: str
    file: str
    name: str
    is_row: bool  # may be absent
    own_read: bool  # its read() is written by hand
    comment: list
    fields: list


@dataclasses.dataclass
class Message:
    place: str
    file: str
    kind: str
    id: int
    names: list
    payloads: list


@dataclasses.dataclass
class Table:
    place: str
    pattern: str
    record: str


# The kinds of message rows, with the C++ names of their ids, of their catalogue, and of the type of an id.
MESSAGE_KINDS = {
    "request": ("C2S_MESSAGE_TYPE", "requests", "Request"),
    "reply": ("S2C_MESSAGE_TYPE", "replies", "Reply"),
    "chat_request": ("C2S_ChatMessageType", "chat_requests", "ChatRequest"),
    "chat_reply": ("S2C_ChatMessageType", "chat_replies", "ChatReply"),
}


@dataclasses.dataclass
class Plain:
    """A type that is neither a record nor made of others."""

    cpp: str
    default: str
    size: int  # as bytes; 0 when that depends on the value
    include: str


PLAIN = {
    "bool": Plain("bool", " = false", 1, "<cstdint>"),
    "int32": Plain("int32_t", " = 0", 4, "<cstdint>"),
    "int64": Plain("int64_t", " = 0", 8, "<cstdint>"),
    "float": Plain("float", " = 0", 4, "<cstdint>"),
    "fixed": Plain("engine::Fixed", "", 8, '"engine/math/fixed.h"'),
    "fixed_point": Plain("engine::FixedVec3", "", 24, '"engine/math/fixed_vector.h"'),
    "string": Plain("std::string", "", 0, "<string>"),
    "bytes": Plain("engine::Bytes", "", 0, '"engine/core/bytes.h"'),
    "bigint": Plain("engine::BigInt", "", 0, '"engine/math/big_int.h"'),
}

# Fields cannot have these names in C++: its own words, and what every record has.
KEYWORDS = set(
    "alignas alignof and asm auto bool break case catch char class concept const constexpr continue default delete"
    " do double else enum explicit export extern false float for friend goto if inline int long mutable namespace"
    " new noexcept not nullptr operator or private protected public register requires return short signed sizeof"
    " static struct switch template this throw true try typedef typeid typename union unsigned using virtual void"
    " volatile while xor"
    " Type bit_length read write".split()
)

NAME = re.compile(r"[A-Za-z_]\w*$")
FIELD = re.compile(r"(\w+<[^<>]+>|\w+(?:\[\])*)\s+(.+)$")
MAP = re.compile(r"map<(\w+), *(.+)>$")
SET = re.compile(r"set<(\w+)>$")


class Schema:
    def __init__(self, root, folder, names):
        self.folder = folder
        self.records = {}
        self.messages = []
        self.tables = []
        self.files = {}  # name -> the comment at its top
        for name in names:
            path = f"{folder}/{name}.schema"
            self.read(name, path, (root / path).read_text(encoding="utf-8"))
        self.check()
        self.check_other_folders(root)

    def read(self, file, path, text):
        comment = []  # the lines above, up to an empty one
        record = None
        self.files[file] = None
        for number, raw in enumerate(text.splitlines(), 1):
            place = f"{path}:{number}"
            if "\t" in raw:
                raise Mistake(place, "there is a tab; indent by four spaces")
            line, _, remark = (part.strip() for part in raw.partition("#"))
            if not line:
                if "#" in raw:
                    comment.append(remark)
                else:
                    self.files[file] = self.files[file] or comment
                    comment = []
                continue
            if raw.startswith(" "):
                if not record:
                    raise Mistake(place, "a field belongs below a record or row")
                self.add_fields(place, record, line, remark)
                continue
            keyword, *words = line.split()
            record = None
            if keyword in ("record", "row"):
                record = self.add_record(place, file, keyword, words, comment)
            elif keyword in MESSAGE_KINDS:
                self.add_message(place, file, keyword, words)
            elif keyword == "table":
                if len(words) != 2:
                    raise Mistake(place, "write: table FILE RECORD")
                self.tables.append(Table(place, *words))
                continue  # the comment above is for the row that follows
            else:
                if re.split(r"\W", keyword)[0] in (*PLAIN, "map", "set"):
                    raise Mistake(place, "indent a field by four spaces")
                known = ["record", "row", "table", *MESSAGE_KINDS]
                raise Mistake(place, f"'{keyword}' is no keyword{closest(keyword, known)}")
            comment = []

    def add_record(self, place, file, keyword, words, comment):
        own_read = words[1:] == ["own_read"]
        if not words or not NAME.match(words[0]) or (words[1:] and not own_read):
            raise Mistake(place, f"write: {keyword} NAME")
        name = words[0]
        if name in self.records:
            raise Mistake(place, f"{name} is also in {self.records[name].place}")
        self.records[name] = Record(place, file, name, keyword == "row", own_read, comment, [])
        return self.records[name]

    def add_fields(self, place, record, line, remark):
        match = FIELD.match(line)
        if not match:
            raise Mistake(place, "write: TYPE NAME, or TYPE NAME, NAME, NAME")
        for name in re.split(r" *, *", match[2]):
            if not NAME.match(name):
                raise Mistake(place, f"'{name}' cannot name a field")
            if any(field.name == name for field in record.fields):
                raise Mistake(place, f"{record.name} has two fields '{name}'")
            record.fields.append(Field(place, match[1], name, remark))

    def add_message(self, place, file, kind, words):
        match = re.match(r"(\d+) (\w+(?: = \w+)*)(?: (\w+(?: or \w+)?))?$", " ".join(words))
        if not match:
            raise Mistake(place, f"write: {kind} ID NAME RECORD (or without a record)")
        payloads = match[3].split(" or ") if match[3] else []
        self.messages.append(Message(place, file, kind, int(match[1]), match[2].split(" = "), payloads))

    def check(self):
        for record in self.records.values():
            for field in record.fields:
                self.check_type(field)
        for record in self.records.values():
            self.check_nesting(record, [])
        for message in self.messages:
            for payload in message.payloads:
                self.check_record(message.place, payload)
                if self.records[payload].is_row:
                    raise Mistake(message.place, f"{payload} is a row; only records travel by themselves")
        ids, names = {}, {}
        for message in self.messages:
            for known, key in [(ids, message.id), *((names, name) for name in message.names)]:
                earlier = known.setdefault((message.kind, key), message)
                if earlier is not message:
                    raise Mistake(message.place, f"{message.kind} {key} is also in {earlier.place}")
            if message.id >= 2**31:
                raise Mistake(message.place, "an id has 31 bits")
        files = {}
        for table in self.tables:
            self.check_record(table.place, table.record)
            earlier = files.setdefault(table.pattern, table)
            if earlier is not table:
                raise Mistake(table.place, f"table {table.pattern} is also in {earlier.place}")

    def check_other_folders(self, root):
        """The records of all folders share a namespace in C++."""
        for path in sorted(root.glob("*/*/*.schema")):
            if path.parent == root / self.folder:
                continue
            for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
                match = re.match(r"(?:record|row) +(\w+)", line)
                if match and match[1] in self.records:
                    place = f"{path.relative_to(root)}:{number}"
                    raise Mistake(self.records[match[1]].place, f"{match[1]} is also in {place}")

    def check_record(self, place, name):
        if name not in self.records:
            raise Mistake(place, f"there is no record {name}{closest(name, self.records)}")

    def check_type(self, field):
        if match := MAP.match(field.type):
            key, item = match[1], match[2]
            if key not in ("int32", "string"):
                raise Mistake(field.place, "the keys of a map are int32 or string")
            if item == "bool":
                raise Mistake(field.place, "a map cannot hold bools")
        elif match := SET.match(field.type):
            item = match[1]
            if item not in ("int32", "string"):
                raise Mistake(field.place, "a set holds int32 or string")
        else:
            item = field.type
            if item.count("[]") > 2 or item.startswith("bool["):
                raise Mistake(field.place, f"there is no type {item}")
        item = item.replace("[]", "")
        if item not in PLAIN and item not in self.records:
            others = closest(item, self.records) or f"; there are {', '.join(PLAIN)}, records, T[], map and set"
            raise Mistake(field.place, f"there is no type {item}{others}")

    def check_nesting(self, record, around):
        """A record inside itself would have no end. As a list or as a row it has."""
        if record.name in around:
            raise Mistake(record.place, f"{record.name} contains itself; make the field a list")
        for field in record.fields:
            inner = self.records.get(field.type)
            if inner and not inner.is_row:
                self.check_nesting(inner, [*around, record.name])

    def record_in(self, field):
        """The record that the field holds, in whatever form."""
        names = re.findall(r"\w+", field.type)
        return self.records.get(names[-1])


def closest(word, known):
    matches = difflib.get_close_matches(word, known, 1)
    return f"; did you mean {matches[0]}?" if matches else ""


# ---- what C++ says


class Writer:
    def __init__(self, schema, output):
        self.schema = schema
        self.folder = output / schema.folder
        self.written = set()

    def write_all(self):
        for file in self.schema.files:
            records = self.in_order([r for r in self.schema.records.values() if r.file == file])
            self.write(self.records_header(file), self.header(file, records))
            if self.schema.messages:
                self.write(f"{file}.h", self.ids_header(file))
            self.write(f"{file}.cpp", self.source(file, records))
        self.write("catalogue.cpp", self.catalogue())
        # What remains of schema files that are gone.
        for path in self.folder.iterdir():
            if path.name not in self.written:
                path.unlink()

    def records_header(self, file):
        return f"{file}_records.h" if self.schema.messages else f"{file}.h"

    def write(self, name, lines):
        """Leaves the file alone when nothing changes, so that nobody compiles it again."""
        self.written.add(name)
        path = self.folder / name
        text = "\n".join(lines) + "\n"
        if not path.exists() or path.read_text(encoding="utf-8") != text:
            self.folder.mkdir(parents=True, exist_ok=True)
            path.write_text(text, encoding="utf-8")

    def in_order(self, records):
        """Records that others hold come first. Where two hold each other, lists can wait, single ones cannot."""
        return self.inner_first(self.inner_first(records, lists_too=True), lists_too=False)

    def inner_first(self, records, lists_too):
        ordered = []
        visited = set()

        def visit(record):
            if record in visited:
                return
            visited.add(record)
            for field in record.fields:
                inner = self.schema.record_in(field)
                if inner in records and not inner.is_row and (lists_too or field.type == inner.name):
                    visit(inner)
            ordered.append(record)

        for record in records:
            visit(record)
        return ordered

    def cpp_type(self, name):
        if match := MAP.match(name):
            inner = self.schema.records.get(match[2])
            if inner and inner.is_row:
                return f"tolvi::RowMap<{self.cpp_type(match[1])}, {match[2]}>"
            return f"tolvi::OrderedMap<{self.cpp_type(match[1])}, {self.cpp_type(match[2])}>"
        if match := SET.match(name):
            return f"tolvi::OrderedSet<{self.cpp_type(match[1])}>"
        if name.endswith("[]"):
            inner = self.schema.records.get(name[:-2])
            return f"tolvi::Rows<{inner.name}>" if inner and inner.is_row else f"std::vector<{self.cpp_type(name[:-2])}>"
        if name in PLAIN:
            return PLAIN[name].cpp
        return f"tolvi::Row<{name}>" if self.schema.records[name].is_row else name

    def header(self, file, records):
        includes = {"<cstdint>"}
        defined, declared = set(), set()
        for record in records:
            for field in record.fields:
                includes |= self.includes(file, field)
                inner = self.schema.record_in(field)
                if inner and inner not in defined and (inner.is_row or inner.file == file):
                    declared.add(inner.name)
            defined.add(record)
        folder = self.schema.folder
        lines = [f"// Made from {folder}/{file}.schema."]
        lines += comment_lines(self.schema.files[file])
        lines += ["#pragma once", "", *sorted(i for i in includes if i[0] == "<")]
        lines = [f"#include {line}" if line.startswith("<") else line for line in lines]
        lines += ["", *(f"#include {i}" for i in sorted(includes) if i[0] == '"'), ""]
        lines += ["namespace tolvi {", "class ByteBuf;", "struct RecordType;", "}  // namespace tolvi", ""]
        lines += ["namespace game {", ""]
        if declared:
            lines += [*(f"struct {name};" for name in sorted(declared)), ""]
        for record in records:
            lines += self.struct(record)
        return lines + ["}  // namespace game"]

    def ids_header(self, file):
        folder = self.schema.folder
        payloads = {payload for message in self.schema.messages if message.file == file for payload in message.payloads}
        declared = sorted(payload for payload in payloads if self.schema.records[payload].file != file)
        lines = [f"// The ids of {folder}/{file}.schema, and its records.", "#pragma once", ""]
        lines += [f'#include "{folder}/{self.records_header(file)}"', '#include "net/messages/message_ids.h"', ""]
        lines += ["namespace game {", ""]
        if declared:
            lines += [*(f"struct {name};" for name in declared), ""]
        return lines + [*self.ids(file), "}  // namespace game"]

    def includes(self, file, field):
        found = {PLAIN[word].include for word in re.findall(r"\w+", field.type) if word in PLAIN}
        inner = self.schema.record_in(field)
        if inner and inner.is_row:
            found.add('"base/serialization/row.h"')
        elif inner and inner.file != file:
            found.add(f'"{self.schema.folder}/{self.records_header(inner.file)}"')
        if "[]" in field.type:
            found.add("<vector>")
        if field.type.startswith("map"):
            found.add('"base/ordered_map.h"')
        if field.type.startswith("set"):
            found.add('"base/ordered_set.h"')
        return found

    def struct(self, record):
        lines = [*comment_lines(record.comment), f"struct {record.name} {{"]
        for field in record.fields:
            default = PLAIN[field.type].default if field.type in PLAIN else ""
            remark = f"  // {field.remark}" if field.remark else ""
            lines.append(f"    {self.cpp_type(field.type)} {field.cpp_name}{default};{remark}")
        if record.fields:
            lines.append("")
        return lines + [
            "    void write(tolvi::ByteBuf& buffer) const;",
            "    int32_t bit_length() const;",
            "    void read(tolvi::ByteBuf& buffer);",
            f"    bool operator==(const {record.name}& other) const;",
            "    static const tolvi::RecordType Type;",
            "};",
            "",
        ]

    def ids(self, file):
        lines = []
        for kind, (namespace, _, id_type) in MESSAGE_KINDS.items():
            messages = [m for m in self.schema.messages if m.file == file and m.kind == kind]
            if messages:
                lines += [f"namespace {namespace} {{"]
                for message in sorted(messages, key=lambda m: m.id):
                    typed = f"{id_type}<{', '.join(message.payloads)}>"
                    lines += [f"inline constexpr {typed} {name}{{{message.id}}};" for name in message.names]
                lines += [f"}}  // namespace {namespace}", ""]
        return lines

    def source(self, file, records):
        folder = self.schema.folder
        inner = {self.schema.record_in(field) for record in records for field in record.fields} - {None}
        includes = {f"{folder}/{self.records_header(record.file)}" for record in inner if record.file != file}
        includes |= {"base/serialization/byte_buf.h", "base/serialization/record_fields.h"}
        lines = [f'#include "{folder}/{self.records_header(file)}"', "", "#include <cstddef>", ""]
        lines += [f'#include "{include}"' for include in sorted(includes)]
        lines += ["", "namespace game {", "", "using tolvi::ByteBuf;", "using tolvi::value_type;", ""]
        for record in records:
            lines += self.functions(record)
        return lines + ["}  // namespace game"]

    def functions(self, record):
        name, fields = record.name, record.fields
        buffer = "ByteBuf& buffer" if fields else "ByteBuf&"
        lines = [f"void {name}::write({buffer}) const {{"]
        lines += [f"    buffer.Write({field.cpp_name});" for field in fields]
        lines += ["}", f"int32_t {name}::bit_length() const {{"]
        fixed = sum(PLAIN[field.type].size for field in fields if field.type in PLAIN)
        sizes = [
            f"ByteBuf::GET_BIT_SIZE({field.cpp_name})"
            for field in fields
            if field.type not in PLAIN or not PLAIN[field.type].size
        ]
        lines += ["    return " + " +\n           ".join([str(fixed)] * bool(fixed or not sizes) + sizes) + ";", "}"]
        if not record.own_read:
            lines += [f"void {name}::read({buffer}) {{"]
            lines += [f"    buffer.Read({field.cpp_name});" for field in fields]
            lines += ["}"]
        lines += [f"bool {name}::operator==(const {name}& other) const {{"]
        lines += ["    return AreEqual(Type, this, &other);", "}"]
        list_name = "{}"
        if fields:
            list_name = f"fields_of_{name}"
            lines += [f"static constexpr tolvi::Field {list_name}[] = {{"]
            for field in fields:
                member = f"{name}, {field.cpp_name}"
                lines += [f'    {{"{field.name}", offsetof({member}), value_type<{self.cpp_type(field.type)}>}},']
            lines += ["};"]
        return lines + [
            f'constinit const tolvi::RecordType {name}::Type = tolvi::MakeRecordType<{name}>("{name}", {list_name});',
            "",
        ]

    def catalogue(self):
        """All messages or tables of the folder, sorted, and all records."""
        schema = self.schema
        kind = "message" if schema.messages else "table"
        lines = [f'#include "{schema.folder}/{kind}_catalogue.h"', ""]
        lines += [f'#include "{schema.folder}/{self.records_header(file)}"' for file in schema.files]
        lines += ["", "namespace game {", "", "namespace {", ""]
        definitions = []
        if schema.messages:
            for kind_name, (_, catalogue, _) in MESSAGE_KINDS.items():
                lines += [f"constexpr MessageType {catalogue}[] = {{"]
                for message in sorted((m for m in schema.messages if m.kind == kind_name), key=lambda m: m.id):
                    payloads = ", ".join(f"&{payload}::Type" for payload in message.payloads)
                    lines += [f'    {{{message.id}, "{message.names[0]}", {{{payloads}}}}},']
                lines += ["};", ""]
                definitions += [f"constinit const MessageCatalogue MessageCatalogue::{catalogue}{{game::{catalogue}}};"]
        if schema.tables:
            lines += ["constexpr TableFile tables[] = {"]
            lines += [f'    {{"{table.pattern}", &{table.record}::Type}},' for table in schema.tables]
            lines += ["};", ""]
            definitions += ["std::span<const TableFile> TableFiles() {", "    return tables;", "}"]
        lines += ["constexpr const tolvi::RecordType* records[] = {"]
        lines += [f"    &{name}::Type," for name in sorted(schema.records)]
        lines += ["};", "", "}  // namespace", "", *definitions]
        function = f"All{kind.title()}Records"
        lines += [f"std::span<const tolvi::RecordType* const> {function}() {{", "    return records;", "}", ""]
        return lines + ["}  // namespace game"]


def comment_lines(comment):
    return [f"// {line}".rstrip() for line in comment or []]


def main(root, output, folder, *names):
    Writer(Schema(pathlib.Path(root), folder, names), pathlib.Path(output)).write_all()


if __name__ == "__main__":
    try:
        main(*sys.argv[1:])
    except Mistake as mistake:
        sys.exit(str(mistake))
