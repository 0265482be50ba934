import { isFiniteNumber, isOneOf, isRecord, isText, isWhole } from '../core/guards';

const ANNOTATION_TYPES = ['comment', 'voiceover', 'visualCue'] as const;

/** A trainer's feedback at one position of a client's video. */
export interface VideoAnnotation {
  /** The server's revision on which an edit is based; 0 for a new annotation. */
  readonly revision: number;
  readonly canDelete: boolean;
  readonly id: string;
  readonly mediaId: string;
  readonly timestampMs: number;
  readonly type: (typeof ANNOTATION_TYPES)[number];
  readonly text: string | null;
  readonly audioMediaId: string | null;
  readonly audioDurationMs: number | null;
  readonly x: number | null;
  readonly y: number | null;
  readonly cueDurationMs: number | null;
  readonly createdBy: string | null;
  readonly createdAt: string;
}

const ITEM_PREFIX = 'video_review_v2_';

/** The page's storage holds a clip's annotations under this name, with those not sent yet. */
export const annotationItemName = (account: string, mediaId: string) =>
  `${ITEM_PREFIX}${account}_${mediaId}`;

export const isAnnotationItem = (name: string): boolean => name.startsWith(ITEM_PREFIX);

const orNull = <T>(fits: (value: unknown) => value is T, value: unknown): T | null =>
  fits(value) ? value : null;

/** Only the annotation's own fields; null when a required one is missing or unusable. */
export function parseAnnotation(value: unknown): VideoAnnotation | null {
  if (!isRecord(value)) return null;
  const { id, mediaId, timestampMs, type, createdAt } = value;
  if (!isText(id) || !isText(mediaId) || !isText(createdAt)) return null;
  if (!isWhole(timestampMs) || !isOneOf(ANNOTATION_TYPES, type)) return null;
  return {
    revision: orNull(isWhole, value.revision) ?? 0,
    canDelete: value.canDelete === true,
    id,
    mediaId,
    timestampMs: Math.max(0, timestampMs),
    type,
    text: orNull(isText, value.text),
    audioMediaId: orNull(isText, value.audioMediaId),
    audioDurationMs: orNull(isWhole, value.audioDurationMs),
    x: orNull(isFiniteNumber, value.x),
    y: orNull(isFiniteNumber, value.y),
    cueDurationMs: orNull(isWhole, value.cueDurationMs),
    createdBy: orNull(isText, value.createdBy),
    createdAt,
  };
}

/** The form that is sent: the server takes RFC 3339 only. Null when `createdAt` is invalid. */
export function annotationToJson(annotation: VideoAnnotation): VideoAnnotation | null {
  const created = Date.parse(annotation.createdAt);
  if (Number.isNaN(created)) return null;
  return parseAnnotation({ ...annotation, createdAt: new Date(created).toISOString() });
}
