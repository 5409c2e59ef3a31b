"""Names in texts, templates and tables that the compiler can't see: of classes, members, elements, files and texts."""
import re
from collections import defaultdict
from functools import cached_property
from pathlib import Path

from .sources import ROOT, Finding, closing, files

REGISTERED = re.compile(r'\bRegister<\s*([\w:]+)\s*(?:,\s*([\w:]+)\s*)?>\s*\w*\s*([({])\s*"([^"]+)"')
LIKE_A_CLASS = re.compile(r'"([A-Z]\w*(?:Popup(?:Old|New|Abstract)?|Poupup|Screen|Behaviour|Prefab|LoaderCSV|DataManager|Npc|Element))"')
TABLE = re.compile(r'^TABLE\("[\w/]+", (\w+)', re.M)          # its loader is made by this name
SAID = re.compile(r'(\b(warning|error|info|property)\(|\b_name = |\bPopupId = )\s*$')   # only said, or the name given here
TAG = re.compile(r'<(/?)(\w+)((?:\s+[\w.:\-]+="[^"]*")*)\s*(/?)>')
ATTRIBUTE = re.compile(r'([\w.:\-]+)="([^"]*)"')
ELEMENT = re.compile(r'\b(getElement|getChildByName|getGUIElement|setText)\("(\w+)"\s*[,)]')
FLIGHT = re.compile(r"\bgetDecalTargetElement\([^(){;]*\) const \{")
TEXT = re.compile(r'\btrans(?:ToUpperCase)?\("(\w+)"[,)]|"([A-Z]{3,}\d\w*)"')   # "GUI0057" wherever it stands
MEMBER = re.compile(r'(?:->|\.)to\("(\w+)"|\b(?:setProperty|getProperty)\([^,()]*,\s*"(\w+)"')
KEY = re.compile(r'\b(?:key|LocaCode)="(\w+)"')
HANDLER = re.compile(r'\bmouse(?:Up|Down|Click|Over|Out)="(\w+)"')
PART = re.compile(r'<part prototype="([\w/]+)"([^<>]*)/>')     # of a prototype: it stands in NAME_part.xml
PROTOTYPE = re.compile(r'"(assets/[\w/]+\.xml)"')
KIND = re.compile(r'(^|_)(type|action|target|placement|filter|screen|category|platform|orientation)$')   # columns whose words the code knows


def read_markup():
    """What is written by hand, each part in its places too."""
    own = {path: (ROOT / path).read_text() for path in files("desk/shipped/*.xml")}

    def fill(text):
        def part(use):
            text = own.get(f"desk/shipped/assets/{use[1]}_part.xml", "")
            for name, value in ATTRIBUTE.findall(use[2]):
                text = text.replace("{%s}" % name, value)
            return use[0] + fill(text).replace("\n", " ")
        return PART.sub(part, text)
    return {path: fill(text) for path, text in own.items()}


class Names:
    def __init__(self, project):
        self.project = project
        self.code = [s for s in project.sources.values() if not s.is_test and not s.path.startswith("desk/art/")]
        self.markup = read_markup()
        self.templates = {Path(path).stem: path for path in self.markup if "/prefabs/" in path}
        self._read_classes()

    def _read_classes(self):
        """Registered names, and what members a class and its bases have."""
        self.types, self.bases, self.members = {}, {}, defaultdict(set)
        for source in self.code:
            for found in source.find(REGISTERED):
                name, kind = found.group(4), found.group(1).split("::")[-1]
                told = source.text[found.start(3):closing(source.code, found.start(3))]
                self.bases[name] = (found.group(2) or "").split("::")[-1]
                for known in [name, *re.findall(r'\.alias\("(\w+)"', told)]:
                    self.types[known] = kind
                self.members[kind] |= set(re.findall(r'\.(?:property|method)\("(\w+)"', told))
                for together in re.findall(r'members<([^>]*)>\(\)', told):
                    self.members[kind] |= set(re.findall(r'&[\w:]*::(\w+)', together))
                self.members[kind] |= set(re.findall(r'\b[A-Z]+\((\w+)\)', told))            # by a macro
        self.bases = {self.types[name]: base for name, base in self.bases.items()}
        self.all_members = set().union(*self.members.values())

    def has(self, name, member):
        kind = self.types.get(name)
        while kind:
            if member in self.members[kind]:
                return True
            kind = self.bases.get(kind)
        return False

    @cached_property
    def elements(self):
        """Names of elements: in prototypes, in those that code writes, and given later."""
        found = set()
        for text in self.markup.values():
            found |= set(re.findall(r'\bname(?:\.\w+)?="([^"]*)"', text))
        for source in self.project.sources.values():
            if not source.is_test:
                found |= set(re.findall(r'\bname=\\?"(\w+)', source.text)) | set(re.findall(r'\bsetName\("([^"]+)"\s*\)', source.text))
        return found

    @cached_property
    def texts(self):
        found = set(re.findall(r'index="(\w+)"', self.markup.get("desk/shipped/assets/langs/login_screen_locas.xml", "")))
        for path in files("desk/cdn/texts/EN/*"):
            found |= set(re.findall(r"^(\w+)\*#\*", (ROOT / path).read_text(), re.M))
        return found

    @cached_property
    def text_families(self):
        """"GUI" of "GUI0057"."""
        return {found.group() for key in self.texts if (found := re.match(r"[A-Z]+(?=\d)", key))}

    def own_elements(self, source):
        """The names in the prototypes that a popup is built from: its own, and its base's."""
        stem = source.path.rsplit(".", 1)[0]
        pair = [self.project.sources[path] for path in (stem + ".h", stem + ".cpp") if path in self.project.sources]
        if not any("getViewResourceId" in one.text for one in pair):
            return self.elements
        near = pair + [self.project.sources[path] for one in pair for _, path in one.includes if path in self.project.sources]
        text = "".join(self.markup.get("desk/shipped/" + name, "") for one in near for name in PROTOTYPE.findall(one.text))
        found = set(re.findall(r'\bname="([^"]*)"', text)) | {name for one in pair for name in re.findall(r'setName\("([^"]+)"', one.text)}
        return found or self.elements

    def in_code(self):
        popups = {name for source in self.code for name in re.findall(r'\b(?:_name|PopupId) = "(\w+)"', source.text)}
        catalogue = {name for s in self.project.sources.values() if s.path.endswith("ShippedFiles.inc") for name in PROTOTYPE.findall(s.text)}
        for source in self.code:
            def finding(found, name, sentence, offset=0):
                return Finding(source.path, source.line(offset + found.start()), f"{Path(source.path).name} {name}", sentence)
            for found in source.find(LIKE_A_CLASS):
                name = found.group(1)
                known = name in self.types or name in self.templates or name in popups or name in self.elements
                if not known and not SAID.search(source.text[:found.start()][-40:]):
                    yield finding(found, name, f'there is no class, popup or template "{name}"')
            for found in source.find(TABLE):
                if found.group(1) not in self.types:
                    yield finding(found, found.group(1), f"no class reads this table: {found.group(1)} isn't registered")
            own = None
            for found in source.find(ELEMENT):
                own = own or self.own_elements(source)
                if found.group(2) not in (self.elements if found.group(1) == "getChildByName" else own):
                    yield finding(found, found.group(2), f'no prototype has an element "{found.group(2)}"')
            for body in source.find(FLIGHT):
                start = body.end() - 1
                for found in re.finditer(r'(?<!= )"(\w+)"', source.text[start:closing(source.code, start)]):
                    if found.group(1) not in self.elements:
                        yield finding(found, found.group(1), f'rewards fly to "{found.group(1)}", and no prototype has such an element', start)
            for found in source.find(TEXT) if not source.path.startswith("desk/") else ():
                key = found.group(1) or found.group(2)
                if key not in self.texts and (found.group(1) or re.match("[A-Z]+", key).group() in self.text_families):
                    yield finding(found, key, f'neither desk/cdn/texts/EN nor login_screen_locas.xml has a text "{key}"')
            for found in source.find(MEMBER):
                name = found.group(1) or found.group(2)
                if name not in self.all_members and "createOn" not in source.text[:found.start()][-60:]:
                    yield finding(found, name, f'no class registers a property or method "{name}"')
            for found in source.find(PROTOTYPE) if source.path.startswith("game/") else []:
                if f"desk/shipped/{found.group(1)}" not in self.markup and found.group(1) not in catalogue:
                    yield finding(found, found.group(1), f"there is no file desk/shipped/{found.group(1)}")

    def in_markup(self):
        used = {name for text in self.markup.values() for name, _ in PART.findall(text)}
        for path, text in self.markup.items():
            def finding(place, name, sentence):
                return Finding(path, text.count("\n", 0, place) + 1, f"{Path(path).name} {name}", sentence)
            if path.endswith("_part.xml") and path[len("desk/shipped/assets/"):-len("_part.xml")] not in used:
                yield finding(0, path, "no prototype has this part")
            for found in KEY.finditer(text):
                if found.group(1) not in self.texts:
                    yield finding(found.start(), found.group(1), f'desk/cdn/texts/EN has no text "{found.group(1)}"')
            for found in HANDLER.finditer(text):
                if found.group(1) not in self.all_members:
                    yield finding(found.start(), found.group(1), f'no class registers a handler "{found.group(1)}"')
            if path in self.templates.values():
                yield from self._template(text, finding)

    def _template(self, text, finding):
        """Who is bound to what: an element's `bind` belongs to the behaviour above it."""
        above = []                                         # behaviours, or None for elements without one
        for tag in TAG.finditer(text):
            if tag.group(1):
                above.pop()
                continue
            attributes = dict(ATTRIBUTE.findall(tag.group(3)))
            behaviour = attributes.get("behaviour")
            place = tag.start()
            if behaviour and behaviour not in self.types:
                yield finding(place, behaviour, f'there is no behaviour "{behaviour}"')
            owner = next((b for b in reversed(above) if b), None)
            wanted = [(field, owner) for name, value in attributes.items() if name.startswith("bind") for field in value.split()]
            if tag.group(2) == "button" and "method" in attributes:
                wanted.append((attributes["method"], behaviour or owner))
            for name, value in attributes.items():
                if name[0].isupper():
                    wanted.append((name, behaviour))
                if value.startswith("prefab:") and value[7:] not in self.templates:
                    yield finding(place, value[7:], f'there is no template "{value[7:]}"')
            for field, holder in wanted:
                if "." in field:
                    holder, field = field.split(".")
                field = field.removesuffix("[]")
                if holder in self.types and not self.has(holder, field):
                    yield finding(place, f"{holder}.{field}", f'{holder} registers no "{field}"')
            if not tag.group(4):
                above.append(behaviour)

    def in_tables(self):
        known = {text for s in self.code if not s.path.startswith("desk/") for text in re.findall(r'"([^"\n]+)"', s.text)}
        for path in files("desk/cdn/quarn/*.quarn"):
            rows = [line.split("|") for line in (ROOT / path).read_text().splitlines()]
            for column in [i for i, name in enumerate(rows[0]) if KIND.search(name)]:
                for line, row in enumerate(rows[1:], 2):
                    cell = row[column] if column < len(row) else ""
                    for word in [] if "://" in cell else re.findall(r"[A-Za-z_]\w*", cell):
                        if word not in known:
                            yield Finding(path, line, f"{Path(path).name} {word}", f'the game knows no {rows[0][column]} "{word}"')


def check(project):
    names = Names(project)
    yield from names.in_code()
    yield from names.in_markup()
    yield from names.in_tables()
