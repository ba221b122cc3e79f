"""check_starts.py [CLIENT]: ./run comes to play whatever goes wrong on the way, and tells what it is.

On a machine made of fakes: packages are installed, fetched and compiled in no time, or not at all.
"""

import concurrent.futures
import os
import pathlib
import shutil
import signal
import subprocess
import sys
import tempfile
import time

root = pathlib.Path(__file__).resolve().parents[2]
FAKES = {
    "apt-get": """
        echo "apt-get $*" >>$WORLD/calls
        [ ! -e $WORLD/offline ] || { cat $WORLD/offline; exit 100; }
        for word; do package=$word; done
        case " $* " in
            *" install "*) touch $WORLD/installed ;;
            *" download "*) echo half >${package}_1.deb; sleep $(cat $WORLD/slow 2>/dev/null || echo 0)
                echo whole >${package}_1.deb ;;
        esac""",
    "dpkg": "",
    "dpkg-query": """
        [ -e $WORLD/installed ] || exit 1
        for word; do case $word in wesnoth*) ;; [a-z]*) printf '%s:installed ' $word ;; esac; done""",
    "dpkg-deb": """
        grep -q whole $2 || exit 1
        files=$3/usr/share/games/wesnoth/1.16/data/core
        case $2 in *music*) mkdir -p $files/music ;; *) mkdir -p $files/images ;; esac""",
    "npm": """
        [ ! -e $WORLD/offline ] || exit 1
        mkdir package && echo '{"icons": {"a": {"body": "<path d=\\\\"M0\\\\"/>"}}}' >package/icons.json
        tar czf icons.tgz package && rm -r package""",
    "cmake": """
        mkdir -p build/release && cp $WORLD/build.ninja build/release/ && echo [] >build/release/compile_commands.json""",
}
PROGRAMS = {
    "client": 'echo "playing $*"',
    "serve": "echo --host here",
    "pack_art": "mkdir -p $3 && ls $2/data/core >$3/parts",
    "pack_films": "mkdir -p $3",
    "content": "",
}
NINJA = """
rule compile
    command = echo compile $out >>$$WORLD/calls && ! grep -h error: $in && sleep $$(cat $$WORLD/slow) && cp $in $out
build build.ninja: phony
"""


class Machine:
    """With a fresh clone, and nothing else."""

    def __init__(self, world):
        self.world = pathlib.Path(world)
        self.clone = self.world / "clone"
        for part in ("run", "scripts", "app", "ui", "content", "tools/pack_films", "CMakePresets.json"):
            copy = shutil.copytree if (root / part).is_dir() else shutil.copy
            (self.clone / part).parent.mkdir(parents=True, exist_ok=True)
            copy(root / part, self.clone / part)
        for folder, programs in ("bin", FAKES), ("sources", PROGRAMS):
            (self.world / folder).mkdir()
            for name, text in programs.items():
                self.write(f"{folder}/{name}", f"#!/bin/sh\n{text}\n")
                (self.world / folder / name).chmod(0o755)
        self.write("build.ninja", NINJA + "".join(f"build {name}: compile {self.world}/sources/{name}\n"
                                                  for name in PROGRAMS))
        self.write("slow", "0")
        self.write("calls", "")
        self.environment = {**os.environ, "WORLD": world, "HOME": world, "XDG_CACHE_HOME": f"{world}/cache",
                            "XDG_DATA_HOME": f"{world}/data", "PATH": f"{world}/bin:{os.environ['PATH']}"}

    def write(self, name, text):
        (self.world / name).write_text(text)

    def calls(self, what):
        return (self.world / "calls").read_text().count(what)

    def start(self, *words):
        output = tempfile.TemporaryFile("w+")
        start = subprocess.Popen([self.clone / "run", *words], env=self.environment, start_new_session=True,
                                 stdout=output, stderr=output)
        start.output = output
        return start

    @staticmethod
    def end_of(start):
        start.wait(60)
        start.output.seek(0)
        return start.output.read()

    def run(self, *words):
        return self.end_of(self.start(*words))

    def wait_for(self, is_so):
        """For what goes on beside the game."""
        for _ in range(600):
            if is_so():
                return True
            time.sleep(0.05)
        return False

    def has_packed(self, part):
        parts = self.clone / "build/packed/art/parts"
        return parts.exists() and part in parts.read_text()


def words_are_checked_first(machine):
    yield "unknown option --fast" in machine.run("--headless", "--fast")
    yield "--until needs a value" in machine.run("--until")
    yield "  --size WIDTHxHEIGHT  " in machine.run("--help")
    yield machine.calls("") == 1


def first_start_has_all(machine):
    output = machine.run("--headless")
    yield " packages, then building: about " in output and "playing " in output
    yield machine.has_packed("images") and (machine.clone / "build/packed/icons.txt").read_text() == "a M0\n"
    yield machine.wait_for((machine.clone / "build/packed/films").exists)
    calls = machine.calls("\n")
    output = machine.run("--headless")
    yield "playing " in output and "uilding" not in output and machine.calls("\n") == calls


def later_starts_fetch_what_failed(machine):
    machine.run("--replay", "all")
    machine.write("offline", "")
    output = machine.run()
    yield "No art yet" in output and "No icons yet" in output and "playing " in output
    (machine.world / "offline").unlink()
    yield "playing " in machine.run() and machine.wait_for(lambda: machine.has_packed("music"))


def missing_packages_are_told(machine):
    for problem, advice in (("E: Temporary failure resolving 'packages'", "Only the first start needs the network"),
                            ("sudo: a password is required", "apt-get install ")):
        machine.write("offline", problem)
        output = machine.run()
        yield problem in output and advice in output and "playing" not in output


def two_starts_share_the_work(machine):
    machine.write("slow", "0.5")
    starts = [machine.start("--headless"), machine.start("--headless")]
    outputs = [machine.end_of(start) for start in starts]
    yield all("playing " in output for output in outputs) and "Waiting for another start" in "".join(outputs)
    yield machine.calls("compile client") == 1 and machine.calls("download wesnoth-1.16-data") == 1


def killed_starts_are_taken_up(machine):
    machine.write("slow", "2")
    for sign in "compile pack_art", "compile client", "download wesnoth-1.16-music":
        start = machine.start()
        yield machine.wait_for(lambda: machine.calls(sign))
        os.killpg(start.pid, signal.SIGKILL)
    machine.write("slow", "0")
    yield "playing " in machine.run() and machine.wait_for(lambda: machine.has_packed("music"))


def mistakes_are_shown_alone(machine):
    machine.write("sources/client", "client.cpp:3:1: error: what's this?\nerror: No space left on device\n"
                  "error: a dump of the stack\n")
    output = machine.run()
    yield "client.cpp:3:1: error: what's this?\n" in output and "The disk is full" in output
    yield "grep" not in output and "dump" not in output and "playing" not in output


problems = []
if len(sys.argv) > 1:
    told = subprocess.run([sys.argv[1], "--help"], capture_output=True, text=True).stdout.splitlines()
    if subprocess.run([root / "run", "--help"], capture_output=True, text=True).stdout.splitlines()[1:] != told[1:]:
        problems.append("./run --help and the client tell different options: see scripts/options")
cases = [value for value in list(globals().values()) if getattr(value, "__code__", None) and value.__code__.co_flags & 32]


def problems_of(case):
    with tempfile.TemporaryDirectory(ignore_cleanup_errors=True) as world:
        return [f"{case.__name__}: the {number}. isn't so"
                for number, is_good in enumerate(case(Machine(world)), 1) if not is_good]


with concurrent.futures.ThreadPoolExecutor(len(cases)) as together:  # they mostly wait
    problems += sum(together.map(problems_of, cases), [])
print("\n".join(problems) or f"{len(cases)} kinds of starts end well")
sys.exit(bool(problems))
