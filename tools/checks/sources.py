"""The project's C++ files, as the rules read them: without comments and texts, with what includes what."""
import re
import shutil
import subprocess
from bisect import bisect_right
from collections import namedtuple
from functools import cached_property
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
Finding = namedtuple("Finding", "path line key sentence")   # a list of known ones holds the key

TEXTS_AND_COMMENTS = re.compile(
    r'//[^\n]*|/\*.*?\*/|R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\\n])*"|(?<![0-9a-zA-Z_])\'(?:\\.|[^\'\\\n])+\'', re.S)
INCLUDE = re.compile(r'^\s*#\s*include\s+"([^"]+)"', re.M)
SCOPE = re.compile(r"\b(class|struct|union|namespace)\s+(?:\w+\s+)*?(\w+)[^()=]*$")
CLOSING = {"(": ")", "{": "}", "[": "]", "<": ">"}


def git(*arguments):
    """What git prints; None when it fails or isn't there."""
    if not shutil.which("git"):
        return None
    run = subprocess.run(["git", "-C", str(ROOT), *arguments], capture_output=True, text=True)
    return run.stdout if run.returncode == 0 else None


def files(*patterns):
    listed = (git("ls-files", "-co", "--exclude-standard", "--", *patterns) or "").splitlines()
    return sorted(name for name in set(listed) if (ROOT / name).is_file())


def closing(code, start):
    """The place behind the bracket that closes the one at `start`."""
    opened, close, depth = code[start], CLOSING[code[start]], 0
    for found in re.compile("[" + re.escape(opened + close) + "]").finditer(code, start):
        if found.group() == ">" and code[found.start() - 1] == "-":
            continue
        depth += 1 if found.group() == opened else -1
        if depth == 0:
            return found.end()
    return len(code)


class Source:
    """One file. `code` has blanks for comments and texts, so a place in it is the same place in `text`."""

    def __init__(self, path):
        self.path, self.text = path, (ROOT / path).read_text(errors="replace")
        self.is_test = path.endswith(("_test.cpp", "_bench.cpp"))

    @cached_property
    def code(self):
        def blank(found):
            inside = re.sub(r"[^\n]", " ", found.group())
            return inside if found.group()[0] == "/" else '"' + inside[1:-1] + '"'
        return TEXTS_AND_COMMENTS.sub(blank, self.text)

    @cached_property
    def said(self):
        """The text without comments."""
        return TEXTS_AND_COMMENTS.sub(lambda found: " " if found.group()[0] == "/" else found.group(), self.text)

    @cached_property
    def _lines(self):
        return [found.start() for found in re.finditer("\n", self.text)]

    def line(self, place):
        return bisect_right(self._lines, place - 1) + 1

    @cached_property
    def includes(self):
        """Pairs of a line and what it includes."""
        return [(self.line(found.start(1)), found.group(1)) for found in INCLUDE.finditer(self.text)]

    def find(self, pattern):
        """All matches in the text that don't lie in a comment."""
        return [found for found in pattern.finditer(self.text) if self.code[found.start()] != " "]

    def members(self):
        """A class, the place and the text of each member that is declared without a body."""
        scopes, start = [("", "namespace", 0)], 0
        for sign in re.finditer(r"[{};]", self.code):
            place = sign.start()
            if sign.group() == "{":
                head = self.code[start:place]
                scope = None if re.search(r"\benum\b", head) else SCOPE.search(head)
                scopes.append((scope.group(2), scope.group(1), 0) if scope else ("", "block", start))
                start = place + 1
            elif sign.group() == "}" and len(scopes) > 1:
                _, kind, began = scopes.pop()
                # Braces that hold a member's default belong to it; a function's body ends it.
                is_default = kind == "block" and re.match(r"\s*[;,]", self.code[place + 1:place + 40])
                start = began if is_default else place + 1
            elif sign.group() == ";":
                name, kind, _ = scopes[-1]
                if kind in ("class", "struct", "union"):
                    yield name, start, self.code[start:place]
                start = place + 1


class Project:
    def __init__(self):
        self.sources = {path: Source(path) for path in files("*.h", "*.cpp", "*.inc")}
        self._numbers = {path: number for number, path in enumerate(self.sources)}
        self._seen = {}

    def sees(self, path, header):
        """Does a file include that one, directly or not?"""
        return self._all_included(path) >> self._numbers[header] & 1 == 1

    def _all_included(self, path):
        """A number with a bit for each file."""
        if path not in self._seen:
            self._seen[path] = 1 << self._numbers[path]    # headers may include each other
            for _, included in self.sources[path].includes:
                if included in self._numbers:
                    self._seen[path] |= self._all_included(included)
        return self._seen[path]

    @cached_property
    def floors(self):
        """The folders from the ground up, as CMakeLists.txt names them."""
        return re.findall(r"^\s*room\(([\w/]+)", (ROOT / "CMakeLists.txt").read_text(), re.M)

    def floor(self, path):
        """The number of the floor that a file lies on; None for a hub, or outside of all."""
        return next((number for number, folder in enumerate(self.floors) if path.startswith(folder + "/")), None)
