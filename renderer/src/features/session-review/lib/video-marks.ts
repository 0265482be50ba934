/*
 * Decides which stored marks show at a playback position and builds new marks from drafts. A draft
 * holds either a comment's text or a cue's point, which arrow keys can place; once it is ready, it
 * is turned into a full annotation. Times are in milliseconds, and cue points run from 0 to 1 on
 * both axes.
 */
import { clamp } from '@shared/core/numbers';
import type { VideoAnnotation } from '@shared/media/video-annotation';
import { formatMinutesSeconds } from '@shared/text/clock-text';

const CUE_DEFAULT_MS = 2000;
/** For a comment, which stores no duration, and for any mark that lacks its own. */
const DEFAULT_WINDOW_MS = 3000;

export type DraftState = { readonly timestampMs: number } & (
  | { readonly type: 'comment'; readonly text: string }
  | { readonly type: 'visualCue'; readonly point: { x: number; y: number } | null }
);

export const annotationsAt = (marks: readonly VideoAnnotation[], positionMs: number) =>
  marks.filter(({ type, timestampMs, cueDurationMs, audioDurationMs }) => {
    // The window includes its start but not its end: a cue at 1000 with 2000 stored shows at 2999
    // and no longer at 3000.
    const stored = { comment: null, visualCue: cueDurationMs, voiceover: audioDurationMs }[type];
    return timestampMs <= positionMs && positionMs < timestampMs + (stored ?? DEFAULT_WINDOW_MS);
  });

const CUE_STEP = 0.02;
/**
 * The keys are in lower case, so callers must lower an event's "ArrowLeft" first.
 */
const CUE_MOVES = new Map([
  ['arrowleft', { x: -CUE_STEP, y: 0 }],
  ['arrowright', { x: CUE_STEP, y: 0 }],
  ['arrowup', { x: 0, y: -CUE_STEP }],
  ['arrowdown', { x: 0, y: CUE_STEP }],
]);

/** Places a cue without a mouse, at first in the middle. Null when the key moves none. */
export function cueMovedBy(key: string, draft: DraftState | null, timestampMs: number) {
  const move = CUE_MOVES.get(key);
  if (!move || draft?.type !== 'visualCue') return null;
  const { point } = draft;
  // A point of null stays null here, so the first press places the cue in the middle without
  // moving it.
  const moved = point && {
    x: clamp(point.x + move.x, 0, 1),
    y: clamp(point.y + move.y, 0, 1),
  };
  return { ...draft, timestampMs, point: moved ?? { x: 0.5, y: 0.5 } };
}

export const isDraftReady = (draft: DraftState): boolean =>
  draft.type === 'comment' ? draft.text.trim() !== '' : draft.point !== null;

/**
 * The last spread must stay last, as it overwrites the nulls above it. A null point would leave x
 * and y null, so check isDraftReady first.
 */
export const markOfDraft = (draft: DraftState, mediaId: string): VideoAnnotation => ({
  id: crypto.randomUUID(),
  mediaId,
  type: draft.type,
  timestampMs: draft.timestampMs,
  text: null,
  audioMediaId: null,
  audioDurationMs: null,
  x: null,
  y: null,
  cueDurationMs: null,
  createdBy: null,
  createdAt: new Date().toISOString(),
  revision: 0,
  canDelete: true,
  ...(draft.type === 'comment'
    ? { text: draft.text.trim() }
    : { ...draft.point, cueDurationMs: CUE_DEFAULT_MS }),
});

/** "1:05.250" */
export function formatTimecode(ms: number): string {
  // Rounding comes before the split: 1999.6 becomes 2 seconds and 000, not 1 second and 1000.
  const whole = Math.round(ms);
  const seconds = Math.floor(whole / 1000);
  return `${formatMinutesSeconds(seconds)}.${String(whole % 1000).padStart(3, '0')}`;
}
