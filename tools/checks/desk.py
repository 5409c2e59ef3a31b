"""The desk's world, as the rule `world` reads it: the tables, texts, quests and mines of desk/cdn, each row with its place."""
import re
from collections import defaultdict, namedtuple

from .sources import ROOT

SHIPPED_TEXTS = "desk/shipped/assets/langs/login_screen_locas.xml"
LANGUAGES = re.findall(r'<language id="(\w+)" ready="true">', (ROOT / SHIPPED_TEXTS).read_text())  # English is the first
Thing = namedtuple("Thing", "kind id amount row")           # "material", 56, 1, and the row that gives or wants it


def number(cell):
    return int(float(cell)) if re.fullmatch(r"\s*-?\d+(\.\d+)?\s*", cell or "") else 0


def numbers(cell):
    return [int(part) for part in (cell or "").split(",") if part.strip().isdigit()]


class Row(dict):
    """The cells of a table's row, the head of a mine or a quest, each by its name."""

    def __init__(self, path, line, cells=()):
        super().__init__(cells)
        self.path, self.line = path, line

    def __getattr__(self, column):
        """row.level: the number in that cell, 0 where there is none."""
        return number(self.get(column))

    def __missing__(self, column):
        return ""

    def list(self, column):
        return numbers(self.get(column))


class Table(dict):
    """Rows by their id. One that isn't there is empty: the rule `references` names who asks for it."""

    def __missing__(self, number):
        return Row("", 0)


class Mine:
    """A location's head, and what its notes and map say (desk/cdn/mines/README.md)."""

    def __init__(self, path):
        self.id = int(path.stem)
        self.head = Row(f"desk/cdn/mines/{path.name}", 1)
        self.map, self.notes, self.floors = "", [], []       # `floors`: the lines of each map
        self.costumes = []                                   # that the hero wears there
        for line, text in enumerate(path.read_text().splitlines(), 1):
            words = text.split()
            if not words or words[0] == "floor":
                self.map += "\n" if words else ""
                if words:
                    self.notes.append([])
                    self.floors.append([])
                if "skin" in words:
                    self.costumes.append(Thing("murro_skin", int(words[words.index("skin") + 1]), 1, Row(self.head.path, line)))
            elif not self.notes:
                self.head[words[0]] = " ".join(words[1:])
            elif len(words) == 1 and not self.notes[-1]:
                self.map += text
                self.floors[-1].append(text)
            else:
                self.notes[-1].append((line, words))
        self.renews = "reset_cd" in self.head
        self.event = self.head.event_id

    def gives(self, people):
        """All that lies in it or is handed over there."""
        for floor, notes in zip(self.map.split("\n")[1:], self.notes):
            for line, words in notes:
                row = Row(self.head.path, line)
                if words[0] == "loot" and words[1] == "chest":
                    yield from (Thing("artifact", piece, 1, row) for piece in numbers(words[6]))
                elif words[0] == "loot":
                    yield Thing(words[1], int(words[2]), int(words[4]) * int(words[5][1:]), row)
                elif words[1:2] in (["buried"], ["walled"]):
                    yield Thing(words[2], int(words[3]), number((words + ["1"])[4]) * floor.count(words[0]), row)
                elif words[1:2] == ["npc"] and people[int(words[2])].pick_token:
                    yield Thing("token", people[int(words[2])].pick_token, 1, row)


class Quest:
    """Its head, what it pays, and the objectives of each step (desk/cdn/quests/README.md)."""

    def __init__(self, head):
        self.id, self.head, self.pays, self.steps = head.id, head, [], []


def read_quests(folder):
    quests = {}
    for path in sorted(folder.glob("*.txt")):
        for line, text in enumerate(path.read_text().splitlines(), 1):
            row, words = Row(f"desk/cdn/quests/{path.name}", line), text.split()
            if not words or text.startswith("//"):
                continue
            if words[0] == "quest":
                row.update(id=words[1], kind=words[2])
                quest = quests[int(words[1])] = Quest(row)
            elif words[0] in ("pays", "gives"):              # for the whole quest, or as a step ends
                row.update(type=words[1], object_id=words[2], amount=words[3], region_id=(words + ["", "0"])[5])
                quest.pays.append(row)
            elif words[0] == "step":
                quest.steps.append([])
            elif quest.steps:
                quest.steps[-1].append((row, words))
            else:
                quest.head[words[0]] = " ".join(words[1:])
    return quests


class World:
    def __init__(self):
        cdn = ROOT / "desk/cdn"
        self.tables, self.doubles, self.cut = defaultdict(Table), [], []
        for path in sorted((cdn / "quarn").glob("*.quarn")):
            lines = path.read_text().splitlines()
            columns = lines[0].split("|")
            for line, text in enumerate(lines[1:], 2):
                row = Row(f"desk/cdn/quarn/{path.name}", line, zip(columns, text.split("|")))
                if 0 < text.count("|") < len(columns) - 1:
                    self.cut.append(row)
                if row.id in self.tables[path.stem]:
                    self.doubles.append(row)
                self.tables[path.stem][row.id] = row
        self.texts, self.said_twice = {language: {} for language in LANGUAGES}, []
        shipped = (ROOT / SHIPPED_TEXTS).read_text()        # what the game says before it has met the server
        for language, texts in self.texts.items():
            block = re.search(rf'<language id="{language}"[^>]*>(.*?)</language>', shipped, re.S).group(1)
            texts.update({key: Row(SHIPPED_TEXTS, 1, {"text": said}) for key, said in re.findall(r'index="(\w+)">(.*?)</item>', block)})
            for path in (cdn / "texts" / language).glob("*.txt"):
                for line, text in enumerate(path.read_text().splitlines(), 1):
                    key, sign, said = text.partition("*#*")
                    if not sign:
                        continue
                    row = Row(f"desk/cdn/texts/{language}/{path.name}", line, {"text": said})
                    if key in texts:
                        self.said_twice.append((row, key))
                    texts[key] = row
        self.quests = read_quests(cdn / "quests")
        self.mines = {mine.id: mine for mine in map(Mine, sorted((cdn / "mines").glob("[0-9]*.txt")))}
        self.loot = {mine.id: list(mine.gives(self.tables["npcs"])) for mine in self.mines.values()}

    def say(self, key, language="EN"):
        return self.texts[language].get(key, {}).get("text", "")

    def name(self, kind, number):
        row = self.tables[{"murro_skin": "murro_skins"}.get(kind, kind + "s")].get(number)
        return row and self.say(row.get("name_loc")) or f"{kind} {number}"

    def price(self, sale, table="sales"):
        """Material and amount."""
        cost = defaultdict(int)
        for row in sale.list("requirements"):
            asked = self.tables[f"{table}_requirements"][row]
            cost[asked.material_id] += asked.amount
        return cost

    def rewards(self):
        """Every row that gives something, in whichever table."""
        for table, rows in self.tables.items():
            for row in rows.values():
                if {"type", "object_id", "amount"} <= row.keys():
                    yield table, row
        for quest in self.quests.values():
            yield from (("quests", row) for row in quest.pays)
