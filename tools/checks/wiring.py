"""Functions that somebody shall set, and signals that somebody shall send and hear: what isn't connected is a feature
that silently does nothing."""
import re
from collections import defaultdict, namedtuple

from .sources import Finding, closing

Member = namedtuple("Member", "owner name source place is_signal")
Use = namedtuple("Use", "source start before after")       # a name in the code, and what stands around it

KIND = re.compile(r"\s*(?:(?:public|private|protected)\s*:\s*)*(?:(?:static|inline|mutable)\s+)*"
                  r"(std::function|Callback|(?:event::)?(?:GCallback|Signal)[0-3])\b\s*")
PATH = r"(?:\w+(?:\(\))?\s*(?:\.|->|::)\s*)*"              # "_core->getMenu()->" before a name
GETTER = re.compile(r"(\w+)\s*\([^(){};]*\)\s*(?:const\s*|override\s*|noexcept\s*)*\{\s*return\s+&?" + PATH + r"(\w+)(?:\(\))?\s*;")
INITIALISERS = re.compile(r"\)\s*(?:noexcept\s*)?:\s*(?=[\w:<>]+\s*[({])")
INITIALISER = re.compile(r"\s*([\w:]+)\s*(?:<[^;{}()]*>\s*)?(?=[({])")
NOTHING = re.compile(r"\s*=\s*(\{\s*\}|nullptr|Callback<[^;]*>\(\))\s*[;,)]")
IN_A_LIST = re.compile(r"[^;{}]*\}\)\s*\w+->(\w+)")        # for (list : {&onOne, &onOther}) list->removeAll()
DECLARED = re.compile(r"\s*(const\b|override|noexcept|\{|=\s*0|;)")
TIDIES = r"\s*\.\s*(remove|removeAll|dispose|destroy|clear)\b"
SENDS, HEARS = re.compile(r"\s*\.\s*dispatch\b|" + TIDIES), re.compile(r"\s*\.\s*(add|addOnce)\b|" + TIDIES)


def names(text):
    """The names in `a = 1, b{2}, c`; none in a function's, a reference's or a pointer's declaration."""
    found = []
    while head := re.match(r"\s*(\w+)\b\s*(?!\s*\()", text):
        found.append(head.group(1))
        place = head.end()
        while place < len(text) and text[place] != ",":
            place = closing(text, place) if text[place] in "({[" else place + 1
        text = text[place + 1:]
    return found


def declared(project):
    for source in project.sources.values():
        for owner, start, text in source.members() if not source.is_test and not source.path.startswith("base/") else []:
            if kind := KIND.match(text):
                end = closing(text, kind.end()) if text[kind.end():kind.end() + 1] == "<" else kind.end()
                for name in names(text[end:]):
                    place = start + end + re.search(rf"\b{name}\b", text[end:]).start()
                    yield Member(owner, name, source, place, kind.group(1) not in ("std::function", "Callback"))


def initialised(source):
    """Places of the members that constructors fill: `: _a(a), _b{b} {`."""
    for head in INITIALISERS.finditer(source.code):
        place = head.end()
        while member := INITIALISER.match(source.code, place):
            yield member.start(1)
            comma = re.compile(r"\s*,").match(source.code, closing(source.code, member.end()))
            if not comma:
                break
            place = comma.end()


class Wiring:
    def __init__(self, project):
        self.project = project
        self.members = list(declared(project))
        sources = [source for source in project.sources.values() if not source.is_test]
        self.getters = defaultdict(set)                    # functions that give back what has that name
        for source in sources:
            for found in GETTER.finditer(source.code):
                self.getters[found.group(2)].add(found.group(1))
        wanted = {member.name for member in self.members}
        while more := {getter for name in wanted for getter in self.getters.get(name, ())} - wanted:
            wanted |= more
        self.uses = defaultdict(list)
        self.initialised = {}
        word = re.compile(r"[A-Za-z_]\w+")
        for source in sources:
            self.initialised[source.path] = set(initialised(source))
            for start, end in [found.span() for found in word.finditer(source.code) if found.group() in wanted]:
                self.uses[source.code[start:end]].append(Use(source, start, source.code[max(0, start - 60):start], source.code[end:end + 300]))

    def uses_of(self, member):
        return [use for use in self.uses[member.name]
                if (use.source, use.start) != (member.source, member.place) and self.project.sees(use.source.path, member.source.path)]

    def is_set(self, member):
        def sets(use):
            assigned = re.match(r"\s*=(?!=)", use.after) and not NOTHING.match(use.after)
            return assigned or re.search(r"(?<!&)&\s*" + PATH + "$", use.before) or use.start in self.initialised[use.source.path]
        return any(map(sets, self.uses_of(member)))

    def is_filled_by_position(self, member):
        """Records that are listed, or made as `Record{a, b}`, don't name what they fill."""
        made = re.compile(rf"\b(?:vector|deque)<{member.owner}>|\b{member.owner}\{{\s*[^.}}]")
        return any(made.search(source.code) for source in self.project.sources.values() if not source.is_test)

    def accesses(self, member):
        """What is done with a signal, directly or through functions that give it back: ".add(..", ".dispatch(.."."""
        for use in self.uses_of(member):
            if in_list := IN_A_LIST.match(use.after):
                yield "." + in_list.group(1)
            elif not (re.search(r"\breturn\s+&?" + PATH + "$", use.before) and re.match(r"\s*;", use.after)):
                yield use.after
        seen, todo = set(), set(self.getters.get(member.name, ()))
        while todo:
            getter = todo.pop()
            seen.add(getter)
            todo |= self.getters.get(getter, set()) - seen
            for use in self.uses[getter]:
                called = re.match(r"\s*\(\s*\)", use.after)
                kept = re.search(r"=\s*&?" + PATH + "$", use.before)
                if called and (kept or not DECLARED.match(use.after[called.end():])):
                    yield use.after[called.end():]

    def problem(self, member):
        if member.is_signal:
            accesses = list(self.accesses(member))
            if all(SENDS.match(access) for access in accesses):
                return "nobody hears this signal: connect it, or take it out"
            if all(HEARS.match(access) for access in accesses):
                return "nobody sends this signal, and somebody waits for it"
        elif not self.is_set(member) and not self.is_filled_by_position(member):
            return "nobody sets this function: what asks it gets no answer"
        return None


def check(project):
    wiring = Wiring(project)
    for member in wiring.members:
        if problem := wiring.problem(member):
            yield Finding(member.source.path, member.source.line(member.place), f"{member.owner}::{member.name}", f"{member.name}: {problem}")
