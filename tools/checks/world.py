"""The desk's world keeps its promises: what is sold can be used, what is asked for can be had, and texts say what tables do."""
import re
from collections import Counter, defaultdict
from math import inf

from .desk import LANGUAGES, World, number, numbers
from .sources import ROOT, Finding
from .worth import gems

MATERIAL_SELLER = 1                                        # `shop_id` of who buys from the player
SLOTS, FREE = 24, 12                                       # of a line below the camp, and of all from the start: desk/server/features/Camp.cpp
MARGIN = 2                                                 # around each map: desk/server/MineFloor.h
FREE_GROUND = set("._ABCDEFGHIJKLMNOPQRSTUVWXYZ")
KEY = re.compile(r"[A-Z]{3,}\d\w*")
WORDS = {
    "EN": "two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen",
    "DE": "zwei drei vier fünf sechs sieben acht neun zehn elf zwölf dreizehn vierzehn fünfzehn",
    "CZ": "dva tři čtyři pět šest sedm osm devět deset jedenáct dvanáct třináct čtrnáct patnáct",
}
WORDS = {language: dict(zip(words.split(), range(2, 16))) for language, words in WORDS.items()}
WORDS["EN"] |= {"twenty": 20, "twenty-five": 25, "thirty": 30, "forty": 40, "fifty": 50}
WORDS["DE"] |= {"zwanzig": 20, "fünfundzwanzig": 25, "dreißig": 30, "vierzig": 40, "fünfzig": 50}
WORDS["CZ"] |= {"dvě": 2, "deseti": 10, "dvacet": 20, "pětadvacet": 25, "třicet": 30, "čtyřicet": 40, "padesát": 50}


def places(world):
    """A building is sold from the level at which the camp has a place of its height, and given where the first places hold it."""
    ropes = sorted(level for level, row in world.tables["levelups"].items() for reward in row.list("reward")
                   if world.tables["levelups_reward"][reward]["type"] == "rope")
    for table, row in world.rewards():
        if row["type"] != "building" or row.hide or row.object_id not in world.tables["buildings"]:
            continue
        height = world.tables["buildings"][row.object_id].rows
        needed = ropes[height - 3] if 2 < height < len(ropes) + 3 else 0
        if row.level < needed:
            when = f"from level {row.level} on" if "level" in row else "to players of any level"
            yield row, f"{world.name('building', row.object_id)} is {height} high, which fits the camp from level {needed} on, and comes {when}"


def reached_regions(world):
    return {1} | {quest.head.region for quest in world.quests.values() if quest.head.region}


def regions(world):
    """Whoever lives in another region gets something for the same, too."""
    reached = reached_regions(world)
    groups = [(quest.head, quest.pays) for quest in world.quests.values()]
    for table, rows in world.tables.items():
        for column, child in families(world, table):
            groups += [(row, [world.tables[child][one] for one in row.list(column)]) for row in rows.values()]
    for parent, rewards in groups:
        paid = {row.region_id for row in rewards if {"amount", "object_id", "region_id"} <= row.keys()} - {0}
        if paid and (missing := reached - paid):
            yield parent, f"it pays something to players of region {min(paid)}, and nothing in its place to those of region {min(missing)}"


def makers(world):
    """What can be had again and again: a thing, and the events that it belongs to (0: none)."""
    found, reached = defaultdict(set), reached_regions(world) | {0}
    for mine in world.mines.values():
        for thing in world.loot[mine.id] if mine.renews else ():
            found[thing.kind, thing.id].add(mine.event)
    for row in world.tables["productions"].values():
        for cargo in row.list("cargo") if row.region_id in reached else ():
            made = world.tables["productions_cargo"][cargo]
            found[made["type"], made.object_id].add(row.event_id)
    for row in world.tables["sales"].values():
        if not row.hide and not row.max_buy_count and row.shop_id != MATERIAL_SELLER:
            found[row["type"], row.object_id].add(row.event_id)
    for row in world.tables["special_weeks"].values():
        if row["type"] == "postcards" and any(mine.renews and mine.head.reward_postcard for mine in world.mines.values()):
            found["material", row.info].add(0)
    for row in world.tables["global_contracts_regions"].values():
        if row.location_id in world.mines:
            found["material", row.change_material_id].add(world.mines[row.location_id].event)
    return found


def buyers(world, material):
    """Sales and productions that take a material, with what they give for it."""
    for table in ("sales", "offers", "productions", "lines", "production_slots"):
        for row in world.tables[table].values():
            if material in world.price(row, table):
                yield table, row


def growing_back(world):
    """Who has spent what a quest asks for gets it again, or else nothing takes it before."""
    again = makers(world)
    wanted = defaultdict(set)
    objectives = [(quest, row, words) for quest in world.quests.values() for step in quest.steps for row, words in step
                  if words[0] in ("have", "check", "get", "spend") and words[1] in ("material", "token", "usable")]
    for quest, row, words in objectives:
        wanted[words[1], int(words[2])].add(quest.id)
    for quest, row, words in objectives:
        thing = words[1], int(words[2])
        if again[thing] & {0, quest.head.event}:
            continue
        takers = [f"{table} {sale.id}" for table, sale in buyers(world, thing[1]) if sale.req_quest != quest.id] if thing[0] == "material" else []
        takers += [f"quest {other}" for other in wanted[thing] - {quest.id}]
        if takers or words[0] == "get":
            yield row, f"quest {quest.id} asks for {world.name(*thing)}, of which there is only so much" + (f", and {takers[0]} takes it, too" if takers else "")


def not_gone_for_ever(world):
    """What the merchant buys, and a price outside of events asks for, can be found again."""
    again = makers(world)
    sold = {material for row in world.tables["sales"].values() if row.shop_id == MATERIAL_SELLER for material in world.price(row)}
    for material in sold:
        for table, row in buyers(world, material):
            if 0 not in again["material", material] and not row.event_id and row.shop_id != MATERIAL_SELLER:
                yield row, f"asks for {world.name('material', material)}: who has sold all of it never finds more"


def offers(world):
    """A special offer asks less than the shop does for the same."""
    for offer in world.tables["offers"].values():
        cost = world.price(offer, "offers")
        for sale in world.tables["sales"].values():
            if sale.event_id or sale.hide or (sale["type"], sale.object_id) != (offer["type"], offer.object_id):
                continue
            usual = world.price(sale)
            more = [cost[one] * sale.amount - usual[one] * offer.amount for one in set(cost) | set(usual)]
            if cost.keys() <= {one for one in usual if usual[one]} and (max(more) > 0 or min(more) == 0):
                yield offer, f"{world.name(offer['type'], offer.object_id)} costs no less than in the shop (sales {sale.id})"


def food(world):
    """Of two meals for the same money, the dearer one gives at least as much energy."""
    meals = []
    for sale in world.tables["sales"].values():
        usable = world.tables["usables"][sale.object_id]
        if sale["type"] == "usable" and usable["action"] == "add_stamina" and not sale.event_id and not sale.hide:
            meals += [(money, cost, usable.value * sale.amount, sale) for money, cost in world.price(sale).items()]
    for money, cost, energy, sale in meals:
        better = next((meal for meal in meals if meal[0] == money and meal[1] < cost and meal[2] > energy), None)
        if better:
            yield sale, f"{world.name('usable', sale.object_id)} gives {energy} energy for {cost}, and sales {better[3].id} gives {better[2]} for {better[1]}"


def enough_of_it(world):
    """All levels of an achievement together ask for no more than there is."""
    for row in world.tables["achievements"].values():
        total = sum(world.tables["achievements_levels"][level].amount for level in row.list("levels"))
        if row["type"] == "debris" and total > (most := len(world.tables["camps_undrg_lines"]) * SLOTS - FREE):
            yield row, f"its levels ask for {total} places cleared of rubble, and there are {most}"
        if row["type"] == "clear_mine":
            mines = [mine for mine in world.mines.values()
                     if not mine.renews and not mine.event and row.object_id in (0, mine.head.region_id or 1)]
            if total > len(mines):
                yield row, f"its levels ask for {total} mines, and there are {len(mines)}"


def said_numbers(language, text):
    return {WORDS.get(language, {}).get(word) or number(word) for word in re.findall(r"[\w-]+", text.lower())} - {0}


def texts(world):
    """Keys have one text in each language, with the same blanks, and the numbers in it are those of the tables."""
    def lacking(row, keys):
        for key in filter(None, keys):
            if missing := [language for language in LANGUAGES if key not in world.texts[language]]:
                yield row, f"there is no text {key} in {' and '.join(missing)}"

    for rows in world.tables.values():
        for row in rows.values():
            keys = [key for column, cell in row.items() if not column.startswith(("mobile_asset", "apple", "google")) for key in cell.split(",")]
            yield from lacking(row, filter(KEY.fullmatch, keys))
    for mine in world.mines.values():
        yield from lacking(mine.head, [mine.head.get("name_loc"), mine.head.get("locked_loc")])
        for language in LANGUAGES:
            lock = world.say(mine.head.get("locked_loc"), language)
            if (level := mine.head.req_level) and re.findall(r"\d+", lock) != [str(level)]:
                yield mine.head, f"it opens at level {level}, and its lock says in {language}: {lock}"
    for quest in world.quests.values():
        for order, step in enumerate(quest.steps, 1) if quest.head["kind"] != "technical" else ():
            key = f"Q{quest.id}S{order}"
            yield from lacking(quest.head, [f"Q{quest.id}", key] + [key + end for _, words in step if words[0] == "talk" for end in "TH"])
            for row, words in step:
                amount = int(words[3]) if words[0] in ("have", "get", "spend") else 1
                for language in LANGUAGES if amount > 1 else ():
                    said = said_numbers(language, world.say(key, language))
                    if said and amount not in said:
                        yield row, f"it asks for {amount}, and {key} says in {language}: {world.say(key, language)}"
    for row, key in world.said_twice:
        yield row, f"there is another text {key}, and only one of them is read"
    for key, english in world.texts["EN"].items():
        for language in LANGUAGES[1:]:
            other = world.texts[language].get(key)
            if other and english["text"].count("XXX") != other["text"].count("XXX"):
                yield other, f"{key} has as many XXX as in English: {english['text'].count('XXX')}"


def shown_and_there(world):
    """What a mine's page promises lies in it, and a treasure's piece where the museum says."""
    replaced = {row.location_id: row.replace_id for row in world.tables["location_replaces"].values()}
    for mine in world.mines.values():
        there = {(thing.kind, thing.id) for thing in world.loot[mine.id]}
        for entry in filter(None, mine.head.get("loot_drop", "").split(";")):
            kind, thing = entry.split(":")[:2]
            if (kind, int(thing)) not in there:
                yield mine.head, f"`loot_drop` shows {world.name(kind, int(thing))}, and none lies there"
    for piece in world.tables["artifacts"].values():
        mine = replaced.get(piece.found_in, piece.found_in)
        if mine and not any((thing.kind, thing.id) == ("artifact", piece.id) for thing in world.loot.get(mine, ())):
            yield piece, f"the museum says that {world.name('artifact', piece.id)} lies in mine {mine}, and it doesn't"


def families(world, table):
    """Columns that name rows of a table of their own: `sales_requirements` belongs to `requirements` in `sales`."""
    columns = next(iter(world.tables[table].values()), ())
    return [(column, f"{table}_{column}") for column in columns if f"{table}_{column}" in world.tables]


def named_things(world):
    """What is given, asked for or led to, wherever that is written: the row, "material" and 56."""
    for table, row in world.rewards():
        yield row, row["type"], row.object_id
    for table, rows in world.tables.items():
        yield from ((row, "material", row.material_id) for row in rows.values() if "material_id" in row)
    for event in world.tables["events"].values():
        for column, kind in ("quests", "quest"), ("end_quests", "quest"), ("locations", "mine"):
            yield from ((event, kind, one) for one in event.list(column))
    for things in [*world.loot.values(), *(mine.costumes for mine in world.mines.values())]:
        yield from ((thing.row, thing.kind, thing.id) for thing in things)
    for quest in world.quests.values():
        for row, words in (objective for step in quest.steps for objective in step):
            if words[0] in ("have", "check", "get", "spend"):
                yield row, words[1], int(words[2])
            elif words[0] in ("clear", "enter", "talk"):
                yield row, "npc" if words[0] == "talk" else "mine", int(words[1])


def references(world):
    """What a row names exists. Each row of a table `a_b` is named in the column `b` of `a`."""
    known = {kind: world.tables[kind + "s"] for kind in ("artifact", "building", "material", "murro_skin", "npc", "token", "usable")}
    known |= {"quest": world.quests, "mine": world.mines, "random_reward": world.tables["random_rewards"],
              "extension": world.tables["extras"], "passive_effect_extension": world.tables["extensions"]}
    for row, kind, thing in named_things(world):
        if thing and thing not in known.get(kind, {thing}):
            yield row, f"there is no {kind} {thing}"
    for table in list(world.tables):
        for column, child in families(world, table):
            named = set()
            for row in world.tables[table].values():
                named.update(row.list(column))
                if missing := set(row.list(column)) - world.tables[child].keys():
                    yield row, f"`{column}` names {min(missing)}, and {child} has no such row"
            for one in world.tables[child].keys() - named:
                yield world.tables[child][one], f"no `{column}` in {table} names the row {one}"


def puzzles(world):
    """One that hides a block is solved, and the block is still there: nobody ever digs it, and the mine is never cleared."""
    for row in world.tables["minigames"].values():
        mine = world.mines.get(row.location)
        floor = mine.floors[row.floor - 1] if mine and 0 < row.floor <= len(mine.floors) else []
        line, column = row.row_y - MARGIN, row.column_x - MARGIN
        place = floor[line][column:column + 1] if 0 <= line < len(floor) and column >= 0 else ""
        if place not in FREE_GROUND:
            yield row, f"{row['name']} lies on \"{place or 'nothing'}\" in mine {row.location}, and not on dug ground"


def keys(world):
    """Nobody buys more keys than there are doors that the keys found don't open. Mines that grow back have theirs again."""
    doors, sold = defaultdict(float), defaultdict(float)
    for mine in world.mines.values():
        for floor, notes in zip(mine.floors, mine.notes):
            for _, words in notes:
                if words[1:2] == ["door"]:
                    doors[int(words[2])] += inf if mine.renews else "".join(floor).count(words[0])
    found = Counter()
    for things in world.loot.values():
        found.update({thing.id: thing.amount for thing in things if thing.kind == "token"})
    for row in world.tables["sales"].values():
        if row["type"] == "token" and row.object_id in doors and not row.hide:
            sold[row.object_id] += row.amount * row.max_buy_count or inf
            if sold[row.object_id] > (left := doors[row.object_id] - found[row.object_id]):
                yield row, f"with it, {sold[row.object_id]:g} of token {row.object_id} are sold, and {left:g} doors wait for one"


def once(world):
    """Two who change a row at the same time may leave both."""
    return ((row, f"a row above has the number {row.id}, too") for row in world.doubles)


def whole(world):
    """The game reads nothing where a cell lacks, and nobody sees that the last ones have moved."""
    return ((row, f"row {row.id} has {len(row)} cells, fewer than the table's first line") for row in world.cut)


def own_buildings(world):
    """Whoever moves to another region finds buildings in the shop that only its people know."""
    camps = {row.region_id: row.skin_id for row in world.tables["regions"].values()}
    sold = {row.req_object for row in world.tables["sales"].values()
            if row["type"] == "building" and row["req_type"] == "camp_skin" and not row.hide}
    for quest in world.quests.values():
        if quest.head.region and camps.get(quest.head.region) not in sold:
            yield quest.head, f"it leads to region {quest.head.region}, and no building in sales asks for the camp of that region"


WORDS_OF_THE_CODE = [                                        # where they stand, how they are called there, and who may say them
    ("game/player/unlocks/SpecialWeeksManager.h", "SPECIAL_WEEK_", ["special_weeks.type"]),
    ("game/backend/records/TaskDef.h", "TASK_", ["daily_tasks_tasks.type", "team_chests_tasks.type"]),
    ("game/backend/records/VideoRewardsConstants.h", "PLACEMENT_", ["video_ads.type"]),
    ("game/backend/records/Tutorial.h", "TYPE_", ["tutorials_steps_actions.action_type", "tutorial_events_steps_actions.action_type"]),
    ("game/backend/records/ItemType.h", "MECHANIC_TOKEN_", ["token_mechanics.type"]),
    ("game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h", "", ["draggables.type"]),
]


def met(world):
    """What the code looks for in a column stands in one of its rows, or no player ever meets it."""
    for path, prefix, places in WORDS_OF_THE_CODE:
        said = set()
        for table, column in (place.split(".") for place in places):
            said |= {row[column].rstrip("23") for row in world.tables[table].values()}   # forms of one way: arrow2
        for line, text in enumerate((ROOT / path).read_text().splitlines(), 1):
            for word in re.findall(rf'\*?\b{prefix}[A-Z_0-9]+ = "(\w+)"', text):
                if word.rstrip("23") not in said:
                    yield path, line, word, f'no row has "{word}" in {" or ".join(places)}, so nobody meets it'


RULES = [places, regions, growing_back, not_gone_for_ever, offers, food, enough_of_it, texts, shown_and_there, references,
         own_buildings, puzzles, keys, once, whole, gems]


def check(project):
    world = World()
    for rule in RULES:
        for row, sentence in rule(world):
            yield Finding(row.path, row.line, f"{rule.__name__} {row.path} {row.id}", sentence)
    for path, line, word, sentence in met(world):
        yield Finding(path, line, f"met {word}", sentence)
