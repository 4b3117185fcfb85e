#!/usr/bin/env python3
"""Draws the outline of Japan for the game's tables, assets/masterdata/BlockJapanBoundary.tsv, from
source/municipalities.topojson.

It is one polygon, although Japan has hundreds of islands: from its first corner a line leads to each island, and the
same line back.
"""
import collections
import json
import math
import pathlib
import sys

EXACT = .005  # degrees, about 500 m
HERE = pathlib.Path(__file__).parent
sys.setrecursionlimit(10_000)


def read_outlines(folder):
    """The lines between neighbours and along the coast, and the rings of all municipalities, as numbers of lines."""
    with open(folder / 'municipalities.topojson', encoding='utf-8') as file:
        topology = json.load(file)
    (scale_x, scale_y), (shift_x, shift_y) = topology['transform']['scale'], topology['transform']['translate']
    lines = []
    for deltas in topology['arcs']:
        x = y = 0
        lines.append([])
        for dx, dy in deltas:
            x, y = x + dx, y + dy
            lines[-1].append((x * scale_x + shift_x, y * scale_y + shift_y))
    rings = []
    for collection in topology['objects'].values():
        for shape in collection['geometries']:
            for polygon in [shape['arcs']] if shape['type'] == 'Polygon' else shape['arcs']:
                rings += polygon
    return lines, rings


def coasts(lines, rings):
    """Closed lines around all land: they follow what only one municipality has."""
    owners = collections.Counter(max(line, ~line) for ring in rings for line in ring)
    begins = collections.defaultdict(list)
    for ring in rings:
        for line in ring:
            if owners[max(line, ~line)] == 1:
                points = lines[line] if line >= 0 else lines[~line][::-1]
                begins[points[0]].append(points)
    while begins:
        first = at = next(iter(begins))
        coast = []
        while not coast or at != first:
            points = begins[at].pop()
            if not begins[at]:
                del begins[at]
            coast += points[:-1]
            at = points[-1]
        yield coast


def off(point, a, b):
    """How far a point lies from a line, in degrees of latitude."""
    shrink = math.cos(math.radians(point[1]))
    way, to = ((b[0] - a[0]) * shrink, b[1] - a[1]), ((point[0] - a[0]) * shrink, point[1] - a[1])
    along = max(0, min(1, (to[0] * way[0] + to[1] * way[1]) / (way[0]**2 + way[1]**2 or 1)))
    return math.hypot(to[0] - way[0] * along, to[1] - way[1] * along)


def thin(line):
    """Leaves out the points that lie near the line between the others."""
    far = max(range(len(line)), key=lambda i: off(line[i], line[0], line[-1]))
    if off(line[far], line[0], line[-1]) <= EXACT:
        return [line[0], line[-1]]
    return thin(line[:far + 1])[:-1] + thin(line[far:])


def simplify(coast):
    """At least a triangle, so that no island is lost."""
    far = max(range(len(coast)), key=lambda i: math.dist(coast[i], coast[0]))
    there, back = thin(coast[:far + 1]), thin(coast[far:] + coast[:1])
    if len(there) + len(back) == 4:
        there.insert(1, max(coast, key=lambda point: off(point, coast[0], coast[far])))
    return there[:-1] + back[:-1]


def main():
    islands = sorted(map(simplify, coasts(*read_outlines(HERE / 'source'))), key=len, reverse=True)
    outline = islands[0] + [islands[0][0]]
    for island in islands[1:]:
        outline += island + [island[0], outline[0]]
    path = HERE.parent / 'masterdata/BlockJapanBoundary.tsv'
    with open(path, 'w', encoding='utf-8') as file:
        file.write('# The outline of Japan with its islands, made by assets/japan/boundary.py.\nid\tlat\tlng\n')
        for number, (lng, lat) in enumerate(outline[:-1], 1):
            file.write(f'{number}\t{lat:.4f}\t{lng:.4f}\n')
    print(len(islands), 'islands,', len(outline) - 1, 'corners')


if __name__ == '__main__':
    main()
