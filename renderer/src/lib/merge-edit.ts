import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { mergeRows, valuesOf } from '@shared/sdk/merge-rows';

interface MergedEdit<Fields> {
  readonly updates: Partial<Fields>;
  /** What was wanted here where a colleague had changed the same words, item or figures. */
  readonly lost?: Partial<Fields>;
}

/**
 * What an editor writes to a row of `table`: its changes since `base`, on top of what a colleague may have
 * stored meanwhile. Null when nothing is left to write.
 */
export function mergeEdit<Fields extends object>(
  table: string,
  own: Fields,
  base: Fields | UnknownRecord,
  latest: Fields | UnknownRecord,
): MergedEdit<Fields> | null {
  const { left, lost } = mergeRows(table, asRecord(own), asRecord(base), asRecord(latest));
  if (left.length + lost.length === 0) return null;
  const updates = valuesOf(left, 'merged') as Partial<Fields>;
  return lost.length > 0
    ? { updates, lost: valuesOf(lost, 'wanted') as Partial<Fields> }
    : { updates };
}
