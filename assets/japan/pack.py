#!/usr/bin/env python3
"""Packs the facts of Japan for the local server, japan.bin and lakes.bin, from the files in source (README.md tells
where they come from).

server/town/country.cpp and lakes.cpp read the files as they lie; the order of the tables is the same there. It takes
three minutes. Nothing of the lakes goes into japan.bin: they have a licence of their own.
"""
import collections
import csv
import gzip
import heapq
import itertools
import json
import math
import pathlib
import re
import struct
import zlib

WORLD = 500 * 65536  # the side of the world map, in the server's units of the ground
FINE = 16  # of what a point's coordinates count
CELL = 16384  # side of a cell of the index
LONGEST_BEND = 400  # of a smoothed line at each of its corners
INLAND = 60  # how far from the shore a port lies
ISLET = 350  # radius of islands that the outlines leave out
# Words that begin with a u, and names in which they are read in another way.
BEGUN_BY_U = {'内': 'uchi', '浦': 'ura', '上': 'ue', '後': 'ushiro', '裏': 'ura', '牛': 'ushi', '丑': 'ushi', '梅': 'ume',
              '植': 'ue', '打': 'uchi', '臼': 'usu', '薄': 'usu', '氏': 'uji', '畝': 'une', '瓜': 'uri', '歌': 'uta',
              '占': 'ura', '姥': 'uba', '埋': 'ume', '兎': 'usagi'}
NOT_BEGUN_BY_U = '[河川熊新知栃院]内|[尾湯高木]上|上古|上.*越|塩江町.*上|南畝|数牛|野牛|下丑'


def ground(lng, lat):
    return ((lng / 360 + .5) * WORLD, (math.asinh(math.tan(math.radians(lat))) / (2 * math.pi) + .5) * WORLD)


def area_of(ring):
    return sum(a[0] * b[1] - a[1] * b[0] for a, b in zip(ring, ring[1:] + ring[:1])) / 2


def cross(a, b, c):
    return (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])


# ---- What the files tell

def read_readings():
    """By municipality and name: what the files lack, or spell wrong."""
    with open(pathlib.Path(__file__).parent / 'readings.tsv', encoding='utf-8') as file:
        rows = csv.DictReader(file, delimiter='\t', quoting=csv.QUOTE_NONE)
        return {(row['municipality'], row['name']): row['english'] for row in rows}


def spell(name, english):
    """Long vowels as on signs. Where 宮, 空, 通 or 風 stand, the source writes a long u twice: Shinguucho. Where a word
    begins with u after an o, it takes both for one long o, and writes none: Marunochi."""
    if re.search('[宮空風通功婦]|りんくう', name):
        english = re.sub('([gkpzf]|ts)uu(?!ra)', r'\1u', english, flags=re.I)
    name = re.sub(NOT_BEGUN_BY_U, '', name)
    for word, reading in BEGUN_BY_U.items():
        lost = name.count(word, 1) - english.count(reading)
        if lost > 0:
            english = re.sub(f'(?<=o){reading[1:]}', reading, english, count=lost)
    return english


def read_municipalities(folder):
    readings = read_readings()
    with open(folder / 'municipalities.tsv', encoding='utf-8') as file:
        rows = sorted(csv.DictReader(file, delimiter='\t', quoting=csv.QUOTE_NONE), key=lambda row: row['code'])
    for row in rows:
        row['english'] = readings.get((row['code'], row['name'])) or spell(row['name'], row['english'])
    return rows


def read_quarters(folder, index):
    """By municipality: (name, English name, place)."""
    def rows(file):
        return csv.DictReader(file, delimiter='\t', quoting=csv.QUOTE_NONE)

    readings = read_readings()
    quarters = collections.defaultdict(list)
    with gzip.open(folder / 'quarters.tsv.gz', 'rt', encoding='utf-8') as file:
        for row in rows(file):
            place = ground(float(row['lng']), float(row['lat']))
            english = readings.get((row['municipality'], row['name'])) or spell(row['name'], row['english'])
            quarters[index[row['municipality']]].append((row['name'], english, place))
    return quarters


def read_outlines(folder):
    """All arcs, and the polygons that they make: (code or None, rings of arc numbers)."""
    with open(folder / 'municipalities.topojson', encoding='utf-8') as file:
        topology = json.load(file)
    scale, shift = topology['transform']['scale'], topology['transform']['translate']
    arcs = []
    for deltas in topology['arcs']:
        x = y = 0
        arc = []
        for dx, dy in deltas:
            x, y = x + dx, y + dy
            arc.append(ground(x * scale[0] + shift[0], y * scale[1] + shift[1]))
        arcs.append(arc)
    polygons = []
    for collection in topology['objects'].values():
        for shape in collection['geometries']:
            parts = [shape['arcs']] if shape['type'] == 'Polygon' else shape['arcs']
            polygons += [(shape.get('id'), rings) for rings in parts]
    return arcs, polygons


def read_lakes(folder):
    """Name, English name, and closed lines: the shore, then those of the islands."""
    with open(folder / 'lakes.geojson', encoding='utf-8') as file:
        features = json.load(file)['features']
    return [(lake['properties']['name'], lake['properties']['english'],
             [[ground(lng, lat) for lng, lat in ring] for part in lake['geometry']['coordinates'] for ring in part])
            for lake in features]


def points_of(ring, arcs):
    points = []
    for arc in ring:
        points += arcs[arc][:-1] if arc >= 0 else arcs[~arc][:0:-1]
    return points


def regions_beside(arcs, polygons, index, quarters):
    """The municipality on the left and on the right of each arc; -1 is the sea."""
    places = [(place, municipality) for municipality, own in quarters.items() for _, _, place in own]
    sides = [[-1, -1] for _ in arcs]
    for code, rings in polygons:
        if code is None:  # new land, for which nobody is named yet
            middle = points_of(rings[0], arcs)[0]
            municipality = min(places, key=lambda near: math.dist(near[0], middle))[1]
        else:
            municipality = index[code]
        for number, ring in enumerate(rings):
            turned = (area_of(points_of(ring, arcs)) > 0) != (number == 0)
            for arc in ring:
                sides[arc if arc >= 0 else ~arc][(arc < 0) != turned] = municipality
    return sides


def add_islets(arcs, sides, quarters):
    """Some islands that have a name are too small for the outlines. Rocks far out stay away."""
    near, far = 600, 12000
    coast = [(a, b) for arc, side in zip(arcs, sides) if -1 in side for a, b in zip(arc, arc[1:])]
    rows = collections.defaultdict(list)
    for a, b in coast:
        for row in range(int(min(a[1], b[1]) // CELL), int(max(a[1], b[1]) // CELL) + 1):
            rows[row].append((a, b))

    def is_land(at):
        return sum((a[1] > at[1]) != (b[1] > at[1]) and
                   at[0] < a[0] + (b[0] - a[0]) * (at[1] - a[1]) / (b[1] - a[1])
                   for a, b in rows[int(at[1] // CELL)]) % 2 == 1

    def from_coast(at):
        least = far + 1
        for row in range(int((at[1] - far) // CELL), int((at[1] + far) // CELL) + 1):
            least = min([least, *(distance(a, b, at) for a, b in rows[row])])
        return least

    count = 0
    taken = []
    for municipality, own in quarters.items():
        for _, _, (x, y) in own:
            if is_land((x, y)) or not near < from_coast((x, y)) < far:
                continue
            if any(math.dist((x, y), other) < 3 * ISLET for other in taken):
                continue
            taken.append((x, y))
            turns = [math.tau * i / 16 for i in range(16)]
            radii = [ISLET * (.85 + .1 * math.cos(2 * t + x) + .05 * math.cos(3 * t + y)) for t in turns]
            ring = [(x + r * math.cos(t), y + r * math.sin(t)) for r, t in zip(radii, turns)]
            arcs.append(ring + ring[:1])
            sides.append([municipality, -1])
            count += 1
    return count


# ---- Lines that look good on every map

def smooth(arc, piece):
    """A curve through the points, in pieces of about this length."""
    closed = arc[0] == arc[-1]
    line = []
    for i in range(len(arc) - 1):
        p1, p2 = arc[i], arc[i + 1]
        p0 = arc[i - 1] if i > 0 else arc[-2] if closed else p1
        p3 = arc[i + 2] if i + 2 < len(arc) else arc[1] if closed else p2
        length = math.dist(p1, p2)
        line.append(p1)
        # Tangents no longer than the way itself: no line overshoots or meets itself. And a long way is straight.
        def tangent(a, b):
            way = math.dist(a, b) or 1
            reach = min(length, math.dist(a, p1) or length, math.dist(b, p2) or length, LONGEST_BEND) * .8
            return ((b[0] - a[0]) / way * reach, (b[1] - a[1]) / way * reach)
        t1, t2 = tangent(p0, p2), tangent(p1, p3)
        steps = min(5, max(1, round(length / piece)))
        for step in range(1, steps):
            t = step / steps
            h1, h2 = 2 * t**3 - 3 * t**2 + 1, t**3 - 2 * t**2 + t
            h3, h4 = 1 - h1, t**3 - t**2
            line.append(tuple(h1 * a + h2 * u + h3 * b + h4 * v for a, u, b, v in zip(p1, t1, p2, t2)))
    line.append(arc[-1])
    return line


def crossings(arcs):
    """Pairs of pieces that cross: (line, number of the piece, other line, number)."""
    side = 1024
    cells = collections.defaultdict(list)
    for line, arc in enumerate(arcs):
        for i, (a, b) in enumerate(zip(arc, arc[1:])):
            for x in range(int(min(a[0], b[0]) // side), int(max(a[0], b[0]) // side) + 1):
                for y in range(int(min(a[1], b[1]) // side), int(max(a[1], b[1]) // side) + 1):
                    cells[x, y].append((a, b, line, i))
    found = set()
    for pieces in cells.values():
        for (a, b, *one), (c, d, *other) in itertools.combinations(pieces, 2):
            if a not in (c, d) and b not in (c, d) and (cross(a, b, c) > 0) != (cross(a, b, d) > 0) and \
                    (cross(c, d, a) > 0) != (cross(c, d, b) > 0):
                found.add((*one, *other))
    return found


def untangle(arcs):
    """Where two lines cross, the points around go, until they don't. Lines only meet at their ends."""
    met = collections.Counter(at for arc in arcs for at in set(arc))
    for n, arc in enumerate(arcs):
        arcs[n] = arc[:1] + [at for at in arc[1:-1] if met[at] == 1] + arc[-1:]
    while found := crossings(arcs):
        gone = {end for line, i, other, j in found for end in ((line, i), (line, i + 1), (other, j), (other, j + 1))}
        for n in {n for n, _ in gone}:
            last = len(arcs[n]) - 1
            arcs[n] = [at for k, at in enumerate(arcs[n]) if k in (0, last) or (n, k) not in gone]


def rank(arcs):
    """How large a triangle each point of a line makes with its neighbours when it is the next to go, as twice the
    logarithm of its side. No point goes while another line would come to lie on the wrong side."""
    side = 1024
    cells = collections.defaultdict(set)
    points = []
    for arc in arcs:
        for at in arc[:-1] if arc[0] == arc[-1] else arc:
            cells[int(at[0] // side), int(at[1] // side)].add(at)

    def is_free(a, b, c):
        low = [int(min(a[i], b[i], c[i]) // side) for i in (0, 1)]
        high = [int(max(a[i], b[i], c[i]) // side) for i in (0, 1)]
        turn = 1 if cross(a, b, c) > 0 else -1
        for x in range(low[0], high[0] + 1):
            for y in range(low[1], high[1] + 1):
                for p in cells.get((x, y), ()):
                    if p != a and p != b and p != c and cross(a, b, p) * turn >= 0 and \
                            cross(b, c, p) * turn >= 0 and cross(c, a, p) * turn >= 0:
                        return False
        return True

    queue = []
    before, after, ranks = [], [], []
    def push(arc, i):
        a, b, c = (arcs[arc][j] for j in (before[arc][i], i, after[arc][i]))
        heapq.heappush(queue, (abs(cross(a, b, c)) / 2, arc, i, before[arc][i], after[arc][i]))
    left = []
    for number, arc in enumerate(arcs):
        before.append([i - 1 for i in range(len(arc))])
        after.append([i + 1 for i in range(len(arc))])
        ranks.append([255] * len(arc))
        left.append(len(arc))
        for i in range(1, len(arc) - 1):
            push(number, i)
    most = 0
    while queue:
        area, arc, i, a, b = heapq.heappop(queue)
        if before[arc][i] != a or after[arc][i] != b or ranks[arc][i] != 255:
            continue
        line = arcs[arc]
        if left[arc] <= (4 if line[0] == line[-1] else 2):
            continue
        if not is_free(line[a], line[i], line[b]):
            if area < 1e12:
                heapq.heappush(queue, (area * 2 + 1, arc, i, a, b))
            continue
        most = max(most, area)
        ranks[arc][i] = min(254, max(0, int(4 * math.log2(math.sqrt(most) + 1))))
        cells[int(line[i][0] // side), int(line[i][1] // side)].discard(line[i])
        after[arc][a], before[arc][b] = b, a
        left[arc] -= 1
        for other in (a, b):
            if 0 < other < len(line) - 1:
                push(arc, other)
    return ranks


def thin(arcs, ranks):
    """Leaves out what makes no difference even in the street."""
    unseen = int(4 * math.log2(40))
    kept = [[i for i, r in enumerate(rank) if r > unseen] for rank in ranks]
    return ([[arc[i] for i in keep] for arc, keep in zip(arcs, kept)],
            [[rank[i] for i in keep] for rank, keep in zip(ranks, kept)])


# ---- Regions

def rings_of(arcs, sides):
    """The rings of all regions: (region, arc numbers), each with its region on the left."""
    def line(arc):
        return arcs[arc] if arc >= 0 else arcs[~arc][::-1]

    def way(arc):  # where it begins
        a, b = line(arc)[:2]
        return math.atan2(b[1] - a[1], b[0] - a[0])

    starts = collections.defaultdict(list)
    for number, (left, right) in enumerate(sides):
        if left == right:
            continue
        for arc, region in ((number, left), (~number, right)):
            if region >= 0:
                starts[region, line(arc)[0]].append(arc)
    rings = []
    for (region, start), out in sorted(starts.items()):
        while out:
            ring = [out.pop()]
            while (end := line(ring[-1])[-1]) != start:
                # Where a region touches itself, its parts stay apart: the next line is the first to the left.
                back, ways = way(~ring[-1]), starts[region, end]
                ring.append(ways.pop(min(range(len(ways)), key=lambda i: (back - way(ways[i])) % (2 * math.pi))))
            rings.append((region, ring))
    return rings


def is_inside(ring, at):
    return sum((a[1] > at[1]) != (b[1] > at[1]) and at[0] < a[0] + (b[0] - a[0]) * (at[1] - a[1]) / (b[1] - a[1])
               for a, b in zip(ring, ring[1:] + ring[:1])) % 2 == 1


def distance(a, b, at):
    """From the line between two points."""
    way, to = (b[0] - a[0], b[1] - a[1]), (at[0] - a[0], at[1] - a[1])
    share = max(0, min(1, (to[0] * way[0] + to[1] * way[1]) / ((way[0]**2 + way[1]**2) or 1)))
    return math.hypot(to[0] - way[0] * share, to[1] - way[1] * share)


def middle_of(ring, holes=()):
    """Where a name lies best: the farthest from the border, as near as a few steps come to it."""
    def depth(at):
        least = min(distance(a, b, at) for line in [ring, *holes] for a, b in zip(line, line[1:] + line[:1]))
        is_in_hole = sum(is_inside(hole, at) for hole in holes) % 2 == 1
        return least if is_inside(ring, at) and not is_in_hole else -least

    low_x, low_y, high_x, high_y = box_of(ring)
    steps = 12
    across, up = (high_x - low_x) / steps, (high_y - low_y) / steps
    best = max(((low_x + (i + .5) * across, low_y + (j + .5) * up) for i in range(steps) for j in range(steps)),
               key=depth)
    for _ in range(5):
        across, up = across / 2, up / 2
        best = max(((best[0] + i * across, best[1] + j * up) for i in (-1, 0, 1) for j in (-1, 0, 1)), key=depth)
    return best


# ---- Ferries

class Shores:
    """Lines around water, with land on their left, and what lies where between them."""
    SIDE = 2048

    def __init__(self, rings, around=None):
        """around: the ring outside of which all is land, too, as at a lake."""
        self.around = around
        self.cells, self.rows = collections.defaultdict(list), collections.defaultdict(list)
        for land, ring in enumerate(rings):
            for a, b in zip(ring, ring[1:] + ring[:1]):
                rows = range(int(min(a[1], b[1]) // self.SIDE), int(max(a[1], b[1]) // self.SIDE) + 1)
                for row in rows:
                    self.rows[row].append((a, b, land))
                    for column in range(int(min(a[0], b[0]) // self.SIDE), int(max(a[0], b[0]) // self.SIDE) + 1):
                        self.cells[column, row].append((a, b, land))

    def land_at(self, at):
        odd = collections.Counter(land for a, b, land in self.rows[int(at[1] // self.SIDE)]
                                  if (a[1] > at[1]) != (b[1] > at[1]) and
                                  at[0] < a[0] + (b[0] - a[0]) * (at[1] - a[1]) / (b[1] - a[1]))
        return next((land for land, count in odd.items() if count % 2 and land != self.around), self.around)

    def port_of(self, at, near=1500):
        """The nearest place on the own shore, a few steps inland; and whose shore it is."""
        land, port, least = self.land_at(at), None, near
        low, high = [[int((x + reach) // self.SIDE) for x in at] for reach in (-near, near)]
        for cell in itertools.product(range(low[0], high[0] + 1), range(low[1], high[1] + 1)):
            for a, b, other in self.cells.get(cell, ()):
                middle = ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2)
                if other == land and math.dist(middle, at) < least:
                    step = INLAND / (math.dist(a, b) or 1)
                    place = (middle[0] - (b[1] - a[1]) * step, middle[1] + (b[0] - a[0]) * step)
                    if self.land_at(place) == land:
                        least, port = math.dist(middle, at), place
        return land, port

    def over_water(self, a, b):
        """What of the way between two ports leads from shore to shore, with the steps to it; none if other land lies
        in between."""
        met = set()
        for row in range(int(min(a[1], b[1]) // self.SIDE), int(max(a[1], b[1]) // self.SIDE) + 1):
            ends = [a[0], b[0]]
            if a[1] != b[1]:
                ends = [a[0] + (b[0] - a[0]) * max(0, min(1, (y * self.SIDE - a[1]) / (b[1] - a[1])))
                        for y in (row, row + 1)]
            for column in range(int(min(ends) // self.SIDE), int(max(ends) // self.SIDE) + 1):
                for c, d, land in self.cells.get((column, row), ()):
                    if (cross(a, b, c) > 0) != (cross(a, b, d) > 0) and (cross(c, d, a) > 0) != (cross(c, d, b) > 0):
                        met.add((cross(c, d, a) / (cross(c, d, a) - cross(c, d, b)), land))
        met = [(0, None), *sorted(met), (1, None)]
        leave = max(i for i, (_, land) in enumerate(met) if land == met[1][1])
        if len(met) < 4 or met[1][1] == met[-2][1] or any(land != met[-2][1] for _, land in met[leave + 1:-1]):
            return None
        step = INLAND / math.dist(a, b)
        before, here, there, behind = (share for share, _ in met[leave - 1:leave + 3])
        return tuple((a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share)
                     for share in (max(here - step, (before + here) / 2), min(there + step, (there + behind) / 2)))


def shortest_way(shores, own, others):
    """Over water between a port of the one and a port of the others, and that port; none where only land is near."""
    tries, detour = 2000, 3000

    def by_cell(ports):
        cells = collections.defaultdict(list)
        for port in ports:
            cells[int(port[0] // CELL), int(port[1] // CELL)].append(port)
        return cells

    # Pairs of cells, by how near their ports may be; and pairs of ports in place of the nearest cells.
    near, far = by_cell(own), by_cell(others)
    queue = [(CELL * math.hypot(*(max(0, abs(i - j) - 1) for i, j in zip(a, b))), False, a, b)
             for a in near for b in far]
    heapq.heapify(queue)
    least, best = math.inf, (None, None)
    while queue and tries and queue[0][0] < least + detour:
        _, is_way, a, b = heapq.heappop(queue)
        if not is_way:
            for pair in itertools.product(near[a], far[b]):
                heapq.heappush(queue, (math.dist(*pair), True, *pair))
            continue
        tries -= 1
        way = shores.over_water(a, b)
        if way and math.dist(*way) < least:
            least, best = math.dist(*way), (way, b)
    return best


def ferries(shores, quarters, unnamed, parents):
    """Joins all inhabited land by the shortest ways between quarters at the water: first what belongs to one
    municipality, then to one prefecture, then all. unnamed: the middles of municipalities without quarters."""
    farthest = 20000  # from the shore
    ports = collections.defaultdict(lambda: collections.defaultdict(set))  # by region and land
    joined = {}  # by land: another one that it is joined with
    found = []

    def group_of(land):
        while land in joined:
            land = joined[land]
        return land

    def add(municipality, land, port):
        for region in (municipality, parents[municipality], parents[parents[municipality]]):
            ports[region][land].add(port)

    def join():
        for region in sorted(ports):
            groups = collections.defaultdict(set)
            for land, own in ports[region].items():
                groups[group_of(land)] |= own
            while len(groups) > 1:
                group = min(groups, key=lambda group: (len(groups[group]), group))
                own = groups.pop(group)
                way, port = shortest_way(shores, own, set().union(*groups.values()))
                if way:
                    found.append(way)
                    other = next(other for other, all in groups.items() if port in all)
                    groups[other] |= own
                    joined[group] = other

    inland = [(municipality, shores.land_at(at), at) for municipality, at in unnamed.items()]
    for municipality, own in quarters.items():
        for _, _, at in own:
            land, port = shores.port_of(at)
            if port:
                add(municipality, land, port)
            else:
                inland.append((municipality, land, at))
    join()
    # Islands where nobody is known to live at the shore come last: so they leave the other ferries as they are.
    left = {land for _, land, _ in inland} - {land for lands in ports.values() for land in lands} - {shores.around}
    for municipality, land, at in inland:
        if land in left:
            _, port = shores.port_of(at, farthest)
            if port:
                add(municipality, land, port)
    join()
    return found


# ---- The file

class File:
    def __init__(self):
        self.tables = []

    def add(self, form, rows):
        pack = struct.Struct('<' + form).pack
        self.tables.append((b''.join(pack(*row) for row in rows), len(rows)))

    def write(self, name, names):
        self.tables.append((bytes(names.text), len(names.text)))
        head = b''
        at = 8 + 8 * len(self.tables)
        body = b''
        for data, count in self.tables:
            start = at + len(body)
            head += struct.pack('<II', start, count)
            body += data + b'\0' * (-len(data) % 8)
        path = pathlib.Path(__file__).parent / name
        new = path.with_suffix('.new')
        new.write_bytes(b'JPN1' + struct.pack('<I', zlib.crc32(body)) + head + body)
        new.rename(path)  # a running server still reads the old one
        print(name, path.stat().st_size, 'bytes:', [len(data) for data, _ in self.tables], flush=True)


class Names:
    """Each text once: Japanese, a zero, English, a zero."""
    def __init__(self):
        self.text = bytearray()
        self.known = {}

    def add(self, japanese, english):
        if (japanese, english) not in self.known:
            self.known[japanese, english] = len(self.text)
            self.text += f'{japanese}\0{english}\0'.replace(' ', '\u00a0').encode()
        return self.known[japanese, english]


def fixed(value):
    return round(value * FINE)


def box_of(points):
    return (min(p[0] for p in points), min(p[1] for p in points),
            max(p[0] for p in points), max(p[1] for p in points))


def add_lines(arcs, ranks, file):
    file.add('ii', [(fixed(x), fixed(y)) for arc in arcs for x, y in arc])
    file.add('B', [(r,) for rank in ranks for r in rank])


def index_cells(arcs, sides, file):
    """For each cell, the municipality in its middle and the pieces of lines in it, first the coast's, with a mark."""
    low = min(p[0] for a in arcs for p in a) // CELL, min(p[1] for a in arcs for p in a) // CELL
    high = max(p[0] for a in arcs for p in a) // CELL, max(p[1] for a in arcs for p in a) // CELL
    wide, tall = int(high[0] - low[0]) + 1, int(high[1] - low[1]) + 1
    pieces = [[] for _ in range(wide * tall)]
    sweeps = [[] for _ in range(tall)]
    number = 0
    for arc, side in zip(arcs, sides):
        for a, b in zip(arc, arc[1:]):
            for row in range(int(min(a[1], b[1]) // CELL - low[1]), int(max(a[1], b[1]) // CELL - low[1]) + 1):
                middle = (row + low[1] + .5) * CELL
                if (a[1] > middle) != (b[1] > middle):
                    x = a[0] + (b[0] - a[0]) * (middle - a[1]) / (b[1] - a[1])
                    sweeps[row].append((x, side[0] if a[1] > b[1] else side[1]))  # what lies to the east
                for column in range(int(min(a[0], b[0]) // CELL - low[0]), int(max(a[0], b[0]) // CELL - low[0]) + 1):
                    pieces[row * wide + column].append(number | (-1 in side) << 31)
            number += 1
        number += 1
    cells, all_pieces = [], []
    for row in range(tall):
        sweep = sorted(sweeps[row])
        at, here = 0, -1
        for column in range(wide):
            while at < len(sweep) and sweep[at][0] < (column + low[0] + .5) * CELL:
                here = sweep[at][1]
                at += 1
            cells.append((len(all_pieces), here))
            all_pieces += sorted(pieces[row * wide + column], reverse=True)
    cells.append((len(all_pieces), -1))
    file.add('iiii', [(int(low[0]), int(low[1]), wide, tall)])
    file.add('Ii', cells)
    file.add('I', [(piece,) for piece in all_pieces])


def add_ferries(ways, file):
    print(len(ways), 'ferries', flush=True)
    file.add('iiii', [(*map(fixed, a), *map(fixed, b)) for a, b in ways])


def shared_area(one, other):
    """Of two areas, in strips."""
    strip = 200

    def spans(rings, y):
        ends = sorted(a[0] + (b[0] - a[0]) * (y - a[1]) / (b[1] - a[1])
                      for ring in rings for a, b in zip(ring, ring[1:] + ring[:1]) if (a[1] > y) != (b[1] > y))
        return list(zip(ends[::2], ends[1::2]))

    low, high = (pick(box[side] for box in map(box_of, (sum(one, []), sum(other, []))))
                 for pick, side in ((max, 1), (min, 3)))
    return strip * sum(max(0, min(b, d) - max(a, c))
                       for i in range(int((high - low) / strip))
                       for (a, b), (c, d) in itertools.product(*(spans(rings, low + (i + .5) * strip)
                                                                 for rings in (one, other))))


def pack_lakes(lakes, municipalities, largest_part, quarters, unnamed, parents):
    """The shores, and what the lakes change of the regions around them."""
    arcs = []
    for _, _, rings in lakes:
        for number, ring in enumerate(rings):
            arc = [(fixed(x) / FINE, fixed(y) / FINE) for x, y in smooth(ring, 160)]
            arcs.append(arc if (area_of(arc) > 0) == (number == 0) else arc[::-1])  # with the water on the left
    untangle(arcs)
    arcs, ranks = thin(arcs, rank(arcs))
    file, names = File(), Names()
    add_lines(arcs, ranks, file)

    lake_rows, ring_rows, shores, ways, first = [], [], [], [], 0
    for name, english, rings in lakes:
        own = [arc[:-1] for arc in arcs[len(ring_rows):len(ring_rows) + len(rings)]]
        lake_rows.append((names.add(name, english), len(ring_rows), len(rings), *map(fixed, middle_of(own[0], own[1:])),
                          *map(fixed, box_of(own[0]))))
        for ring in own:
            ring_rows.append((first, len(ring), area_of(ring)))
            first += len(ring) + 1
        shores.append(own)
        if len(own) > 1:
            ways += ferries(Shores([ring[::-1] for ring in own], around=0), quarters, unnamed, parents)
    file.add('IIIiiiiii', lake_rows)
    file.add('IIf', ring_rows)

    water, around = collections.Counter(), collections.defaultdict(set)
    for municipality, outline in municipalities.items():
        low_x, low_y, high_x, high_y = box_of(sum(outline, []))
        for number, lake in enumerate(shores):
            box = box_of(lake[0])
            if box[0] > high_x or box[1] > high_y or box[2] < low_x or box[3] < low_y:
                continue
            if area := shared_area(outline, lake):
                for region in (municipality, parents[municipality], parents[parents[municipality]]):
                    water[region] += area
                    around[region].add(number)
    file.add('Ifii', [(region, water[region], *map(fixed, middle_of(
        largest_part(region), [ring for number in sorted(around[region]) for ring in shores[number]])))
                      for region in sorted(water)])
    add_ferries(ways, file)
    file.write('lakes.bin', names)


def main():
    folder = pathlib.Path(__file__).parent / 'source'
    municipalities = read_municipalities(folder)
    index = {row['code']: i for i, row in enumerate(municipalities)}
    quarters = read_quarters(folder, index)
    arcs, polygons = read_outlines(folder)
    sides = regions_beside(arcs, polygons, index, quarters)
    islets = add_islets(arcs, sides, quarters)
    print(len(arcs), 'lines,', islets, 'islets', flush=True)
    arcs = [[(fixed(x) / FINE, fixed(y) / FINE) for x, y in smooth(arc, 160 if -1 in side else 320)]
            for arc, side in zip(arcs, sides)]
    untangle(arcs)
    print(sum(map(len, arcs)), 'points', flush=True)
    arcs, ranks = thin(arcs, rank(arcs))
    print(sum(map(len, arcs)), 'of them seen', flush=True)

    # Regions are counted through: municipalities, prefectures, the country.
    prefectures = {row['code'][:2]: row for row in municipalities}
    count = len(municipalities)
    parents = [count + sorted(prefectures).index(row['code'][:2]) for row in municipalities]
    country = count + len(prefectures)
    parents += [country] * len(prefectures) + [country]
    print(len(parents), 'regions', flush=True)

    file, names = File(), Names()
    add_lines(arcs, ranks, file)
    rows, first = [], 0
    for arc, side in zip(arcs, sides):
        rows.append((first, len(arc), *side, *map(fixed, box_of(arc))))
        first += len(arc)
    file.add('IIiiiiii', rows)
    refs, rings = [], []
    areas, largest, outlines = collections.Counter(), {}, collections.defaultdict(list)
    layer = sides
    for _ in range(3):
        for region, ring in rings_of(arcs, layer):
            points = points_of(ring, arcs)
            area = area_of(points)
            areas[region] += area
            outlines[region].append(points)
            if region not in largest or area > largest[region][0]:
                largest[region] = area, ring
            rings.append((region, len(refs), len(ring), *map(fixed, box_of(points)), area))
            refs += ring
        layer = [[-1 if region < 0 else parents[region] for region in side] for side in layer]
    file.add('iIIiiiif', rings)
    file.add('i', [(ref,) for ref in refs])
    index_cells(arcs, sides, file)

    def largest_part(region):
        """Its outline, as exactly as a name needs it."""
        coarse = [[p for p, r in zip(arc, rank) if r > 4 * math.log2(math.sqrt(areas[region]) / 40)]
                  for arc, rank in zip(arcs, ranks)] if region >= count else arcs
        return points_of(largest[region][1], coarse)

    quarter_rows, rows = [], []
    for region, parent in enumerate(parents):
        first = len(quarter_rows)
        for name, english, (x, y) in quarters[region]:
            # The number of one that shares its name with others: 3丁目, 3.
            base, _, number = english.rpartition(' ')
            if number.isdigit() and int(number) < 256 and name.endswith(number + '丁目'):
                text = names.add(name[:-len(number + '丁目')], base)
            else:
                text, number = names.add(name, english), 0
            quarter_rows.append((fixed(x), fixed(y), text | int(number) << 24))
        if region < count:
            row = municipalities[region]
            code, name = row['code'], names.add(row['name'], row['english'])
        elif region < country:
            code = sorted(prefectures)[region - count]
            name = names.add(prefectures[code]['prefecture'], prefectures[code]['prefectureEnglish'])
        else:
            code, name = 0, names.add('日本', 'Japan')
        middle = middle_of(largest_part(region))
        rows.append((int(code), parent, name, first, len(quarter_rows) - first, areas[region], *map(fixed, middle)))
    file.add('IIIIIfii', rows)
    file.add('iiI', quarter_rows)
    coasts = [ring for ring in outlines[country] if area_of(ring) > 0]
    unnamed = {region: middle_of(largest_part(region)) for region in range(count) if not quarters[region]}
    add_ferries(ferries(Shores(coasts), quarters, unnamed, parents), file)
    file.write('japan.bin', names)
    pack_lakes(read_lakes(folder), {region: outlines[region] for region in range(count)}, largest_part, quarters,
               unnamed, parents)


if __name__ == '__main__':
    main()
