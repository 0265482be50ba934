import { studioContentFingerprint } from '@shared/programs/studio-fingerprint';
import type { StudioLocalDraft, StudioTemplateRecord } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';

const fingerprints = new WeakMap<object, string>();

/** Remembered by object: sources never change, and a long one takes more than a frame to walk. */
export function fingerprintOf(content: object): string {
  const fingerprint = fingerprints.get(content) ?? studioContentFingerprint(content);
  fingerprints.set(content, fingerprint);
  return fingerprint;
}

export const isSameContent = (a: object, b: object | null | undefined): boolean =>
  a === b || (b !== null && b !== undefined && fingerprintOf(a) === fingerprintOf(b));

type Released = Pick<StudioTemplateRecord, 'status' | 'revision' | 'published_revision'>;

/** What a program's state is called. Published is only what is given to clients as it stands. */
export const studioStatus = (
  { status, revision, published_revision }: Released,
  isSaved = true,
): StudioTemplateRecord['status'] | 'unpublished' =>
  status === 'published' && !(isSaved && published_revision === revision) ? 'unpublished' : status;

/** The server's version that an edit started from. A new program has revision 0. */
export interface StudioBase {
  readonly revision: number;
  readonly source: StudioSource | null;
}

/** A template as an editor opens it. */
export interface ShelfItem {
  readonly source: StudioSource;
  readonly base: StudioBase;
  readonly record?: StudioTemplateRecord | undefined;
}

export const shelfItemOf = (record: StudioTemplateRecord): ShelfItem => ({
  source: record.source,
  base: record,
  record,
});

export const newShelfItem = (source: StudioSource): ShelfItem => ({
  source,
  base: { revision: 0, source: null },
});

/** A draft outlives its save, so it wins over the server's record only while it holds an edit. */
function withDraft(draft: StudioLocalDraft, listed: StudioTemplateRecord | undefined): ShelfItem {
  const { source, revision, server_source, server_record, is_unsaved } = draft;
  const records = [listed, server_record].flatMap((record) => record ?? []);
  const record = records.sort((a, b) => b.revision - a.revision)[0];
  if (record && (!is_unsaved || isSameContent(source, record.source))) return shelfItemOf(record);
  // Whoever only published or archived it has changed no word.
  const isCurrent = record && isSameContent(record.source, server_source);
  return { source, base: isCurrent ? record : { revision, source: server_source }, record };
}

/** The server's templates and this device's drafts as one list, by name, archived ones last. */
export function studioShelf(
  records: readonly StudioTemplateRecord[],
  drafts: readonly StudioLocalDraft[],
): ShelfItem[] {
  const items = new Map(records.map((record) => [record.id, shelfItemOf(record)]));
  for (const draft of drafts)
    items.set(draft.source.id, withDraft(draft, items.get(draft.source.id)?.record));
  const rank = ({ record }: ShelfItem) => Number(record?.status === 'archived');
  return [...items.values()].sort(
    (a, b) => rank(a) - rank(b) || a.source.name.localeCompare(b.source.name),
  );
}
