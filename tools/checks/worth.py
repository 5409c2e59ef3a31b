"""What a gem is worth: how much energy and how many coins one buys at most by whoever knows the best way, without waiting."""
import re
from collections import defaultdict
from pathlib import Path

from .desk import Row

COIN, GEM = ("material", 1), ("material", 2)
ENERGY, MINES = "energy", "desk/cdn/mines/"
MOST = {ENERGY: 40, COIN: 100}                               # a few times what the shop gives for one: 10 and 10
TILES = dict(zip("dcsbmailowkf", (1, 2, 3, 5, 1, 1, 2, 4, 2, 5, 2, 2)))
LEVEL = 30                                                   # of the player: some finds grow with it
ROUND = 28                                                   # days, after which all events come again


def best(ways, wanted):
    """How much of `wanted` the ways bring together for one gem, and those that one takes for it.

    Each way is (row, {thing: amount}), what it costs being negative, and can be gone again and again. A linear program,
    solved by simplex: everything but the gem must come out even. None: it comes of nothing, without end."""
    things = sorted({thing for _, gains in ways for thing in gains} - {wanted}, key=str)
    rows = [[-gains.get(thing, 0) for _, gains in ways] + [float(thing == GEM)] for thing in things]
    goal = [-gains.get(wanted, 0) for _, gains in ways] + [0.0]
    chosen = [None] * len(rows)                              # the way that a row decides on
    free = list(range(len(ways)))                            # the way of a column; a thing that is left over has -1 - its row
    while (column := next((c for c in sorted(range(len(free)), key=lambda c: free[c]) if goal[c] < -1e-9), None)) is not None:
        able = [row for row in range(len(rows)) if rows[row][column] > 1e-9]
        if not able:
            return None, []
        row = min(able, key=lambda r: (rows[r][-1] / rows[r][column], -1 - r if chosen[r] is None else chosen[r]))
        pivot = rows[row][column]
        rows[row] = [cell / pivot for cell in rows[row]]
        rows[row][column] = 1 / pivot
        for other in rows[:row] + rows[row + 1:] + [goal]:
            if factor := other[column]:
                other[column] = 0.0
                for c, cell in enumerate(rows[row]):
                    other[c] -= factor * cell
        chosen[row], free[column] = free[column], -1 - row if chosen[row] is None else chosen[row]
    taken = [(rows[row][-1], ways[way][0]) for row, way in enumerate(chosen) if way is not None and way >= 0]
    return goal[-1], [row for share, row in sorted(taken, key=lambda part: -part[0]) if share > 1e-6]


def day(cell):
    return float(found.group(1)) if (found := re.fullmatch(r"\{day ([\d.]+)\}", cell)) else 0.0


def runs(row, today, start="start", end="end"):
    return day(row[start]) <= today < (day(row[end]) or ROUND)


def add(world, gains, kind, thing, amount):
    """What cannot be turned into anything else isn't counted."""
    usable = world.tables["usables"][thing]
    if kind == "usable" and usable["action"] == "add_stamina":
        gains[ENERGY] += usable.value * amount
    elif kind in ("special_energy_increase", "system") and thing in (0, 2):
        gains[ENERGY] += amount
    elif kind == "material":
        gains[kind, thing] += amount


def cost(world, row, table):
    gains = defaultdict(float)
    for material, amount in world.price(row, table).items():
        gains["material", material] -= amount
    return gains


def dig(world, mine, luck):
    """To renew a mine and dig all of it, on the average of its floors."""
    gains, floors = defaultdict(float, {GEM: -mine.head.reset_gems}), mine.map.split("\n")[1:]
    for floor, notes in zip(floors, mine.notes):
        gains[ENERGY] -= sum(TILES.get(tile, 0) for tile in floor) / len(floors)
        for _, words in notes:
            if words[0] == "loot" and words[1] != "chest":
                least, most, tiles = int(words[3]), int(words[4]), int(words[5][1:])
                grown = 1 + LEVEL * float(words[words.index("grows") + 1]) if "grows" in words else 1
                add(world, gains, words[1], int(words[2]), (least + most) / 2 * tiles * grown * luck / len(floors))
    return mine.head, gains


def ways_on(world, today, owned):
    """All that can be done on a day as often as one likes."""
    weeks = {row["type"]: row for row in world.tables["special_weeks"].values() if runs(row, today, end="finish")}
    events = {0} | {row.id for row in world.tables["events"].values() if row["start"] != "0" and runs(row, today) or row.id in owned}
    closed = {row.id for row in world.tables["events"].values() if day(row["sleep"]) and today >= day(row["sleep"])}
    luck = weeks["refresh_drop"].coeficient if "refresh_drop" in weeks else 1
    for mine in world.mines.values():
        if mine.renews and mine.head.reset_gems and mine.event in events - closed:
            yield dig(world, mine, luck)
    for row in world.tables["sales"].values():
        isThere = row.shop_id != 1 or "material_seller" in weeks
        if row.event_id in events and isThere and not row.hide and not row.max_buy_count:
            gains = cost(world, row, "sales")
            add(world, gains, row["type"], row.object_id, row.amount)
            yield row, gains
    for row in world.tables["productions"].values():
        if row.event_id in events and not row.hide:
            gains = cost(world, row, "productions")
            gains[GEM] -= row.gems_price                     # in place of the time that it takes
            for cargo in row.list("cargo"):
                made = world.tables["productions_cargo"][cargo]
                add(world, gains, made["type"], made.object_id, made.amount * (weeks["production"].coeficient if "production" in weeks else 1))
            yield row, gains
    for contract in world.tables["global_contracts"].values():
        if contract.event_id in events - closed:
            for region in map(world.tables["global_contracts_regions"].get, contract.list("regions")):
                gains = defaultdict(float, {("material", region.material_id): -1})
                gains["material", region.change_material_id] += region.change_rate
                yield region, gains
    for box in world.tables["mystery_boxs"].values():
        if box.gems_price and ("mystery_box" in weeks and box.id in weeks["mystery_box"].list("info")):
            gains = defaultdict(float, {GEM: -box.gems_price})
            for pool in box.list("pools"):
                items = [world.tables["mystery_boxs_pools_items"][item] for item in world.tables["mystery_boxs_pools"][pool].list("items")]
                for item in items:
                    add(world, gains, item["type"], item.object_id, item.amount * item.chance / sum(one.chance for one in items))
            yield box, gains


def gems(world):
    """Energy ends an evening, and coins are earned: no way around that is worth a gem much more than the shop's."""
    starts = {day(row[column]) for table, columns in (("events", ("start", "end", "sleep")), ("special_weeks", ("start", "finish")))
              for row in world.tables[table].values() for column in columns}
    bought = {row.id for row in world.tables["events"].values() if row.gems_price}
    worst = {}                                               # of each sale or box: a way that leads through it on several days is one fault
    for today in sorted(starts):
        for owned in set(), bought:
            ways = list(ways_on(world, today, owned))
            for wanted, most in MOST.items():
                amount, parts = best(ways, wanted)
                amount = float("inf") if amount is None else amount
                if amount <= most:
                    continue
                sellers = [row for row in parts if not row.path.startswith(MINES)] or [Row("desk/cdn/quarn/sales.quarn", 1)]
                seller = max(sellers, key=lambda row: row.event_id > 0)
                if amount > worst.get((seller.path, seller.id), (0,))[0]:
                    worst[seller.path, seller.id] = amount, seller, today, "energy" if wanted == ENERGY else "coins", parts
    for amount, seller, today, what, parts in worst.values():
        way = ", ".join(f"mine {Path(row.path).stem}" if row.path.startswith(MINES) else f"{Path(row.path).stem} {row.id}" for row in parts)
        yield seller, f"on day {today:g} one gem buys {amount:.0f} {what}, without waiting and without end, by {way}: give it a stock, or a price"
