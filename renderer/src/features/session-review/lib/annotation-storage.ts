/** What a clip's annotations look like in the page's storage. */
import { asArray, asRecord, isOneOf, parseJson, textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { parseAnnotation, type VideoAnnotation } from '@shared/media/video-annotation';

export const legacyFlagKey = (account: string, mediaId: string) =>
  `video_review_imported_${account}_${mediaId}`;
/** Notes from before the server kept any. Never written: other accounts may own some of them. */
export const annotationStorageKey = (mediaId: string) => `video_annotations_${mediaId}`;

export interface AnnotationChange {
  readonly op: 'put' | 'remove';
  readonly annotation: VideoAnnotation;
}

export interface RejectedAnnotation extends AnnotationChange {
  readonly status: number | null;
  readonly reason: string | null;
}

export function refusalOf({ status }: RejectedAnnotation) {
  if (status === 409) return 'changed';
  return status === 403 ? 'forbidden' : 'other';
}

export interface StoredAnnotations {
  readonly server: readonly VideoAnnotation[];
  /** At most one change per annotation. */
  readonly outbox: readonly AnnotationChange[];
  readonly rejected: readonly RejectedAnnotation[];
}

type Readable = Pick<Storage, 'getItem'>;

export interface AnnotationStorage extends Readable, Pick<Storage, 'setItem'> {
  /** Resolves once the last change of the item is on the disk, or rejects. */
  saved(name: string): Promise<void>;
}

/** Storage that can't be read counts as empty. */
export function readItem(storage: Readable, key: string): string | null {
  try {
    return storage.getItem(key);
  } catch {
    return null;
  }
}

const annotationsOf = (value: unknown) =>
  asArray(value).flatMap((each) => parseAnnotation(each) ?? []);

const changesOf = (value: unknown): RejectedAnnotation[] =>
  asArray(value)
    .map(asRecord)
    .flatMap(({ op, annotation: stored, status, reason }) => {
      const annotation = parseAnnotation(stored);
      return annotation && isOneOf(['put', 'remove'], op)
        ? { op, annotation, status: finiteOrNull(status), reason: textOrNull(reason) }
        : [];
    });

export const parseAnnotationList = (text: string | null): VideoAnnotation[] =>
  annotationsOf(parseJson(text ?? ''));

export function parseStoredAnnotations(text: string | null): StoredAnnotations {
  const { server, outbox, rejected } = asRecord(parseJson(text ?? ''));
  return {
    server: annotationsOf(server),
    outbox: changesOf(outbox),
    rejected: changesOf(rejected),
  };
}

export const legacyNotes = (storage: Readable, account: string, mediaId: string) =>
  readItem(storage, legacyFlagKey(account, mediaId)) === null
    ? parseAnnotationList(readItem(storage, annotationStorageKey(mediaId))).filter(
        (note) => note.mediaId === mediaId && note.createdBy === account,
      )
    : [];
