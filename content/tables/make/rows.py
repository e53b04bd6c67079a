"""Writes a table the way people edit it: one row a line."""
import json
from pathlib import Path

TABLES = Path(__file__).resolve().parent.parent


def text(value):
    return json.dumps(value, ensure_ascii=False)


def write(name, table):
    """Rows that are lists get one entry a line, all others stay on their own line."""
    rows = []
    for key, row in table.items():
        if isinstance(row, list) and row and isinstance(row[0], dict):
            body = '[\n' + ',\n'.join('        ' + text(entry) for entry in row) + '\n    ]'
        else:
            body = text(row)
        rows.append(f'    {text(key)}: {body}')
    (TABLES / f'{name}.json').write_text('{\n' + ',\n'.join(rows) + '\n}\n', encoding='utf-8')
