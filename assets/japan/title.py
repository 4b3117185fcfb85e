#!/usr/bin/env python3
"""Draws the country for the game's title from the files in source:

prefectures.tsv  the lines between prefectures and along the coasts
lakes.tsv        the shores of lakes
lights.png       how densely people live, which is what one sees of the country by night
"""
import collections
import csv
import gzip
import json
import math
import pathlib
import struct
import sys
import zlib

from boundary import off

EXACT = .004  # degrees, about 400 m: less than a third of a pixel
SMALLEST = 1.5e-4  # square degrees, about 1.5 km²: what is smaller can't be seen
# The prefecture around each lake that is large enough to be seen.
LAKES = {'Lake Biwa': 25, 'Lake Kasumigaura': 8, 'Lake Inawashiro': 7, 'Lake Shinji': 32, 'Lake Shikotsu': 1,
         'Lake Kussharo': 1, 'Lake Toya': 1}
LIGHTS = (122.5, 24, 149.5, 46)  # west, south, east, north
PER_DEGREE = 32  # pixels
HERE = pathlib.Path(__file__).parent
sys.setrecursionlimit(10_000)


def read_lines(folder):
    """The points of all lines between prefectures, by who lies on the left and on the right; 0 is the sea."""
    with open(folder / 'municipalities.topojson', encoding='utf-8') as file:
        topology = json.load(file)
    (scale_x, scale_y), (shift_x, shift_y) = topology['transform']['scale'], topology['transform']['translate']
    sides = collections.defaultdict(lambda: [0, 0])
    for shape in topology['objects']['municipalities']['geometries']:
        prefecture = int(shape.get('id') or 0) // 1000
        for polygon in [shape['arcs']] if shape['type'] == 'Polygon' else shape['arcs']:
            for line in sum(polygon, []):  # they run clockwise
                sides[max(line, ~line)][line >= 0] = prefecture
    lines = collections.defaultdict(list)
    for number, deltas in enumerate(topology['arcs']):
        if sides[number][0] == sides[number][1]:
            continue
        x = y = 0
        points = []
        for dx, dy in deltas:
            x, y = x + dx, y + dy
            points.append((x * scale_x + shift_x, y * scale_y + shift_y))
        lines[tuple(sides[number])].append(points)
    return lines


def join(lines):
    """Lines that follow each other become one."""
    begins = collections.defaultdict(list)
    for line in lines:
        begins[line[0]].append(line)
    ends = {line[-1] for line in lines}
    for at in sorted(begins, key=lambda point: point in ends):  # open ones from where they begin
        while begins[at]:
            joined = begins[at].pop()
            while begins[joined[-1]] and joined[-1] != joined[0]:
                joined = joined + begins[joined[-1]].pop()[1:]
            yield joined


def area(ring):
    """In square degrees; less than 0 where it runs clockwise."""
    return sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(ring, ring[1:])) / 2


def thin(line):
    """Leaves out the points that lie near the line between the others; none is left of a tiny island."""
    if line[0] == line[-1]:
        if abs(area(line)) < SMALLEST:
            return []
        half = max(range(len(line)), key=lambda i: math.dist(line[i], line[0]))
        return thin(line[:half + 1])[:-1] + thin(line[half:])
    far = max(range(len(line)), key=lambda i: off(line[i], line[0], line[-1]))
    if off(line[far], line[0], line[-1]) <= EXACT:
        return [line[0], line[-1]]
    return thin(line[:far + 1])[:-1] + thin(line[far:])


def read_shores(folder):
    """The same for the shores of lakes."""
    with open(folder / 'lakes.geojson', encoding='utf-8') as file:
        for lake in json.load(file)['features']:
            if prefecture := LAKES.get(lake['properties']['english']):
                shore = [tuple(point) for point in lake['geometry']['coordinates'][0][0]]
                clockwise = area(shore) < 0
                yield (prefecture, 0) if clockwise else (0, prefecture), [shore]


def write_lines(name, head, lines_by_sides, licence=''):
    points = 0
    with open(HERE / name, 'w', encoding='utf-8') as file:
        file.write(f'# {head}, made by title.py: who lies left and right of a line, by official code, and\n'
                   '# its points, in thousandths of a degree: longitude and latitude, each from the point before.\n'
                   f'{licence}left\tright\tpoints\n')
        for (left, right), lines in sorted(lines_by_sides):
            for line in filter(None, map(thin, join(lines))):
                x = y = 0
                steps = []
                for lng, lat in line:
                    steps += [round(lng * 1000) - x, round(lat * 1000) - y]
                    x, y = x + steps[-2], y + steps[-1]
                file.write(f'{left}\t{right}\t{" ".join(map(str, steps))}\n')
                points += len(line)
    print(name, 'has', points, 'points')


def write_lights(folder):
    """Each quarter is a light. The picture has the game's projection."""
    west, south, east, north = LIGHTS

    def up(lat):
        return math.degrees(math.asinh(math.tan(math.radians(lat))))

    width, height = (east - west) * PER_DEGREE, math.ceil((up(north) - up(south)) * PER_DEGREE)
    width = int(width)
    lights = [[0.] * width for _ in range(height)]
    with gzip.open(folder / 'quarters.tsv.gz', 'rt', encoding='utf-8') as file:
        for quarter in csv.DictReader(file, delimiter='\t'):
            if not south < float(quarter['lat']) < north or not west < float(quarter['lng']) < east:
                continue  # a few have no place
            x = (float(quarter['lng']) - west) * PER_DEGREE - .5
            y = (up(north) - up(float(quarter['lat']))) * PER_DEGREE - .5
            for row in (0, 1):
                for column in (0, 1):
                    share = (1 - abs(x - int(x) - column)) * (1 - abs(y - int(y) - row))
                    lights[int(y) + row][int(x) + column] += share
    brightest = 24
    rows = b''.join(b'\0' + bytes(min(255, round(255 * (light / brightest)**.5)) for light in row) for row in lights)

    def chunk(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))

    (HERE / 'lights.png').write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>IIBBBBB', width, height, 8, 0, 0, 0, 0)) +
                                      chunk(b'IDAT', zlib.compress(rows, 9)) + chunk(b'IEND', b''))
    print(width, 'x', height, 'lights; most', max(map(max, lights)))


def main():
    folder = HERE / 'source'
    write_lines('prefectures.tsv', 'The prefectures of Japan', read_lines(folder).items())
    write_lines('lakes.tsv', 'Large lakes of Japan', read_shores(folder),
                '# From GSHHG by Wessel and Smith; GNU LGPL 3 or later.\n')
    write_lights(folder)


if __name__ == '__main__':
    main()
