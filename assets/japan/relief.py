#!/usr/bin/env python3
"""Draws relief.png, the shades of the mountains on the map from afar, from source/heights.png.

The picture has the game's projection. The sun stands in the north-west; high land is a little darker than plains, all
of which have the same grey. Takes some seconds.
"""
import math
import pathlib
import struct
import zlib

WEST, SOUTH, EAST, NORTH = 122, 24, 149, 46  # as in region_materials.h
SOURCE = 30, 46  # points a degree in heights.png, and its northern edge
PER_DEGREE = 45  # pixels
PLAIN = .62
HERE = pathlib.Path(__file__).parent


def read_png(file):
    """The rows of a grey picture of one byte a pixel."""
    data = file.read_bytes()
    packed, at = b'', 8
    while at < len(data):
        length, kind = struct.unpack('>I4s', data[at:at + 8])
        if kind == b'IHDR':
            width, height, depth, colours, _, _, interlaced = struct.unpack('>IIBBBBB', data[at + 8:at + 21])
            assert (depth, colours, interlaced) == (8, 0, 0), 'not a plain grey picture'
        elif kind == b'IDAT':
            packed += data[at + 8:at + 8 + length]
        at += length + 12
    raw, rows = zlib.decompress(packed), []
    above = [0] * width
    for y in range(height):
        kind, *row = raw[y * (width + 1):(y + 1) * (width + 1)]
        left = corner = 0
        for x, up in enumerate(above):
            if kind == 4:
                guess = left + up - corner
                far = abs(guess - left), abs(guess - up), abs(guess - corner)
                add = (left, up, corner)[far.index(min(far))]
            else:
                add = (0, left, up, (left + up) // 2)[kind]
            left, corner = (row[x] + add) & 255, up
            row[x] = left
        rows.append(row)
        above = row
    return rows


def write_png(file, rows):

    def chunk(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))

    packed, above = b'', bytes(len(rows[0]))
    for row in rows:  # each as its difference from the one above
        packed += b'\2' + bytes((a - b) & 255 for a, b in zip(row, above))
        above = row
    file.write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>IIBBBBB', len(rows[0]), len(rows), 8, 0, 0, 0, 0)) +
                     chunk(b'IDAT', zlib.compress(packed, 9)) + chunk(b'IEND', b''))


def turn(rows):
    return [list(column) for column in zip(*rows)]


def blur(rows, width):
    reach = int(3 * width + 1)
    weights = [math.exp(-.5 * (i / width)**2) for i in range(-reach, reach + 1)]
    weights = [weight / sum(weights) for weight in weights]
    for _ in range(2):
        blurred = []
        for row in rows:
            long = [row[0]] * reach + row + [row[-1]] * reach
            empty = not any(row)
            blurred.append(row if empty else
                           [sum(w * v for w, v in zip(weights, long[x:x + len(weights)])) for x in range(len(row))])
        rows = turn(blurred)
    return rows


def resample(rows, places):
    """The row at each place, on a smooth line through the rows around it."""
    result = []
    for place in places:
        i = min(max(math.floor(place), 1), len(rows) - 3)
        t = place - i
        result.append([
            b + .5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))
            for a, b, c, d in zip(*rows[i - 1:i + 3])
        ])
    return result


def slope(rows, x, y):
    """How steeply the ground rises to the south-east."""
    left, right, up, down = max(x - 1, 0), min(x + 1, len(rows[0]) - 1), max(y - 1, 0), min(y + 1, len(rows) - 1)
    return (rows[y][right] - rows[y][left]) / 2 + (rows[down][x] - rows[up][x]) / 2


def main():
    # Below this, low land has traces of compression.
    heights = [[3 * max(0, height - 6)**.75 for height in row] for row in read_png(HERE / 'source/heights.png')]
    heights = blur(heights, .8)
    per_degree, north = SOURCE

    def up(lat):
        return math.degrees(math.asinh(math.tan(math.radians(lat))))

    width, height = (EAST - WEST) * PER_DEGREE, round((up(NORTH) - up(SOUTH)) * PER_DEGREE)
    lats = [math.degrees(math.atan(math.sinh(math.radians(up(NORTH) - (y + .5) / PER_DEGREE)))) for y in range(height)]
    heights = resample(heights, [(north - lat) * per_degree - .5 for lat in lats])
    heights = turn(resample(turn(heights), [(x + .5) * per_degree / PER_DEGREE - .5 for x in range(width)]))
    fine = blur(heights, 1)
    broad = blur(fine, 5)
    rows = []
    for y in range(height):
        row = bytearray()
        for x in range(width):
            light = math.tanh(.045 * slope(fine, x, y) + .06 * slope(broad, x, y))
            shade = PLAIN + .3 * light - .16 * min(max(broad[y][x] / 180, 0), 1)
            row.append(round(255 * shade))
        rows.append(bytes(row))
    write_png(HERE / 'relief.png', rows)
    print(width, 'x', height, 'pixels')


if __name__ == '__main__':
    main()
