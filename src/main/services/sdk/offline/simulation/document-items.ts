import { asRecord, isRecord } from '@shared/core/guards';
import type { MirrorRow } from '../../../persistence/sdk-storage';

/**
 * Fields as the histories name them: `name` is a column, `data/lunch` the text of the item `lunch` in
 * the document of the column `data`, and `data/1` that of its second item without an id.
 */
export type FieldPath = string;

interface Item {
  readonly id?: string;
  readonly text?: unknown;
}

const itemsOf = (document: unknown, list: 'named' | 'unnamed'): readonly Item[] => {
  const items = asRecord(document)[list];
  return Array.isArray(items) ? items.filter(isRecord) : [];
};

function placeOf(path: FieldPath) {
  const [column = '', item] = path.split('/');
  const list = Number.isNaN(Number(item)) ? ('named' as const) : ('unnamed' as const);
  const isItem = ({ id }: Item, index: number) =>
    list === 'named' ? id === item : index === Number(item);
  return { column, item, list, isItem };
}

export function valueAt(row: MirrorRow | null | undefined, path: FieldPath): unknown {
  const { column, item, list, isItem } = placeOf(path);
  if (item === undefined) return row?.[column];
  return itemsOf(row?.[column], list).find(isItem)?.text;
}

/** The columns to write for some new values on top of a row. */
export function columnsWith(
  row: MirrorRow,
  values: Readonly<Record<FieldPath, string>>,
): MirrorRow {
  const columns: Record<string, unknown> = {};
  for (const [path, text] of Object.entries(values)) {
    const { column, item, list, isItem } = placeOf(path);
    if (item === undefined) {
      columns[column] = text;
      continue;
    }
    const document = asRecord(columns[column] ?? row[column]);
    const items = itemsOf(document, list);
    const edited = items.some(isItem)
      ? items.map((each, index) => (isItem(each, index) ? { ...each, text } : each))
      : [...items, { ...(list === 'named' && { id: item }), text }];
    columns[column] = { ...document, [list]: edited };
  }
  return columns;
}
