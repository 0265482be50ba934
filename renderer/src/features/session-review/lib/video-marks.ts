import type { VideoAnnotation } from '@shared/media/video-annotation';

const CUE_DEFAULT_MS = 2000;
/** For a comment, which stores no duration, and for any mark that lacks its own. */
const DEFAULT_WINDOW_MS = 3000;

export type DraftState = { readonly timestampMs: number } & (
  | { readonly type: 'comment'; readonly text: string }
  | { readonly type: 'visualCue'; readonly point: { x: number; y: number } | null }
);

export const annotationsAt = (marks: readonly VideoAnnotation[], positionMs: number) =>
  marks.filter(({ type, timestampMs, cueDurationMs, audioDurationMs }) => {
    const stored = { comment: null, visualCue: cueDurationMs, voiceover: audioDurationMs }[type];
    return timestampMs <= positionMs && positionMs < timestampMs + (stored ?? DEFAULT_WINDOW_MS);
  });

export const isDraftReady = (draft: DraftState): boolean =>
  draft.type === 'comment' ? draft.text.trim() !== '' : draft.point !== null;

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
  const whole = Math.round(ms);
  return `${Math.floor(whole / 60_000)}:${((whole % 60_000) / 1000).toFixed(3).padStart(6, '0')}`;
}
