import { TYPED_WORDS } from '@shared/bridge/members/page-storage';
import { asArray, asRecord, isText, parseJson } from '@shared/core/guards';
import { annotationItemName } from '@shared/media/video-annotation';
import { readPageItems, writePageItem } from './page-items';
import { sdkStorage } from './sdk-storage';

const KEPT_SOURCE = 'page_items';

function holdsUnsent(text: string): boolean {
  const { outbox, rejected } = asRecord(parseJson(text));
  return asArray(outbox).length + asArray(rejected).length > 0;
}

/**
 * Puts aside the comments on videos that the server doesn't have yet, and what was being typed in windows
 * that ended with the computer: the next ones offer it.
 */
export function keepUnsentPageItems(owner: string): void {
  const own = annotationItemName(owner, '');
  const unsent = Object.entries(readPageItems()).filter(
    ([name, value]) => name.startsWith(TYPED_WORDS) || (name.startsWith(own) && holdsUnsent(value)),
  );
  const rows = unsent.map(([id, value]) => ({ id, value }));
  sdkStorage.keepRowsFor(owner, KEPT_SOURCE, rows);
}

/** Returns what was put aside for this account to its pages, which send it. */
export function restorePageItems(owner: string): void {
  const kept = sdkStorage.takeKeptOutbox(owner).rows.filter(({ source }) => source === KEPT_SOURCE);
  const present = readPageItems();
  for (const { row } of kept)
    if (isText(row.id) && isText(row.value) && !(row.id in present))
      writePageItem({ name: row.id, value: row.value });
  sdkStorage.releaseKeptRows(kept);
}
