#!/usr/bin/env python3
"""Writes check_in.json: every month has the same rewards but for its hero."""
import calendar
import json
from pathlib import Path

HEROES = 'A012 A015 A016 A019 A021 A009 A010 A011 A014 A020 A005 A006'.split()
HERO, FRAGMENTS = 'hero', 'fragments'
# (what, how many, VIP level from which it is paid twice)
DAYS = [
    ('gold', 10000, 0), ('coin', 50, 1), (FRAGMENTS, 3, 2), ('I4002', 3, 0), ('I4200', 10, 1),
    ('I4201', 1, 0), (HERO, 1, 0), ('gold', 20000, 2), ('I4102', 1, 0), ('coin', 80, 3),
    (FRAGMENTS, 4, 3), ('I4002', 6, 0), ('I4402', 3, 0), ('I4201', 2, 4), ('gold', 30000, 0),
    ('I4200', 20, 2), ('coin', 100, 5), ('I4003', 2, 0), (FRAGMENTS, 5, 6), ('I4103', 1, 0),
    ('I4201', 3, 7), ('gold', 50000, 0), ('I4403', 1, 4), ('coin', 120, 0), (FRAGMENTS, 6, 8),
    ('I4003', 4, 0), ('I4200', 30, 5), ('coin', 200, 9), ('gold', 80000, 0), ('I4004', 1, 6),
    ('I4201', 5, 0),
]


def month(number):
    hero = HEROES[number - 1]
    ids = {HERO: hero, FRAGMENTS: 'I2' + hero[1:]}
    length = calendar.monthrange(2024, number)[1]  # A leap year.
    return [{'reward': {ids.get(what, what): count}, 'vip_double': vip} for what, count, vip in DAYS[:length]]


rows = ',\n'.join(f'    "{number}": {json.dumps(month(number))}' for number in range(1, 13))
(Path(__file__).resolve().parent.parent / 'check_in.json').write_text('{\n' + rows + '\n}\n')
