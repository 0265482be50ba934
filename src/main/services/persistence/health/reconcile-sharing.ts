import { redactSharedHealthRow } from '@shared/health/health-redaction';
import { subjectOf } from '@shared/health/health-scopes';
import type { SdkStorageService } from '../sdk-storage';
import type { MirrorRow } from '../store/rows';
import { lostMedia, redactRows, type TableRedaction } from './redaction';
import { scopeOfKey } from './sharing';
import { sharingCandidates } from './sharing-candidates';

export interface WithheldRows {
  readonly redaction: TableRedaction;
  /** The sharing keys that take something from these rows. */
  readonly keys: ReadonlySet<string>;
  /** By sharing key, the media that go with the rows. */
  readonly media: ReadonlyMap<string, readonly string[]>;
  /** Whether the table may hold more. */
  readonly isFull: boolean;
}

/** What one table still holds although this client doesn't share it, at most `limit` rows. */
export function withheldRows(
  store: SdkStorageService,
  table: string,
  {
    client,
    denied,
    limit,
  }: { readonly client: string; readonly denied: readonly string[]; readonly limit: number },
): WithheldRows {
  const keys = new Set<string>();
  const media = new Map<string, string[]>();
  let found = 0;
  const candidates = sharingCandidates(store, table, new Map([[client, denied]]));
  const redaction = redactRows(table, candidates, (row) => {
    if (found === limit || subjectOf(table, row) !== client) return row;
    let left: MirrorRow | null = row;
    for (const key of denied) {
      const redacted = redactSharedHealthRow(table, left, scopeOfKey(key));
      if (redacted === left) continue;
      keys.add(key);
      const lost = lostMedia(left, redacted);
      if (lost.length > 0) media.set(key, [...(media.get(key) ?? []), ...lost]);
      left = redacted;
      if (!left) break;
    }
    if (left !== row) found += 1;
    return left;
  });
  const { rewritten, dropped } = redaction;
  const isFull = rewritten.length + dropped.length === limit;
  return { redaction, keys, media, isFull };
}
