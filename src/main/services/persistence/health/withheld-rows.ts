import { redactSharedHealthRow } from '@shared/health/health-redaction';
import { subjectOf } from '@shared/health/health-scopes';
import type { MirrorRow } from '../store/rows';
import { lostMedia, redactRows, type TableRedaction } from './redaction';
import { type KeysBySubject, scopeOfKey } from './sharing';

interface WithheldRows {
  readonly redaction: TableRedaction;
  /** The sharing keys that take something from these rows. */
  readonly keys: ReadonlySet<string>;
  /** By sharing key, the media that go with the rows. */
  readonly media: ReadonlyMap<string, readonly string[]>;
}

/** What these rows hold although their clients don't share it. */
export function withheldRows(
  table: string,
  rows: readonly MirrorRow[],
  deniedBySubject: KeysBySubject,
): WithheldRows {
  const keys = new Set<string>();
  const media = new Map<string, string[]>();
  const redaction = redactRows(table, rows, (row) => {
    let left: MirrorRow | null = row;
    for (const key of deniedBySubject.get(subjectOf(table, row)) ?? []) {
      const redacted = redactSharedHealthRow(table, left, scopeOfKey(key));
      if (redacted === left) continue;
      keys.add(key);
      const lost = lostMedia(left, redacted);
      if (lost.length > 0) media.set(key, [...(media.get(key) ?? []), ...lost]);
      left = redacted;
      if (!left) break;
    }
    return left;
  });
  return { redaction, keys, media };
}
