/*
 * Holds the one draft being written, turns it into a mark through `marks.add`, and clears it only
 * after that has succeeded. A failed save leaves the draft in place for another try. While a draft
 * is ready, the unsent guard is told of it and can discard it.
 */
import { useRef, useState } from 'react';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { trackUsage } from '@/lib/usage/reporting';
import { type DraftState, isDraftReady, markOfDraft } from '../lib/video-marks';
import type { UseVideoAnnotations } from './use-video-annotations';

/** The mark that is being written on a clip. */
export function useMarkDraft(mediaId: string, marks: UseVideoAnnotations) {
  const [draft, setDraft] = useState<DraftState | null>(null);
  const saving = useRef<Promise<void>>(null);

  async function store(): Promise<void> {
    if (!draft || !isDraftReady(draft)) return;
    const isStored = await marks.add(markOfDraft(draft, mediaId));
    trackUsage('video_annotation_saved', {
      type: draft.type === 'comment' ? 'comment' : 'visual_cue',
      outcome: isStored ? 'ok' : 'error',
    });
    if (isStored) setDraft(null);
  }
  /** Pressing Enter twice saves one mark. */
  function save(): Promise<void> {
    // A call during a running save gets the same promise. `finally` empties the ref after a
    // failure too, so a later save isn't blocked.
    saving.current ??= store().finally(() => {
      saving.current = null;
    });
    return saving.current;
  }
  // The client sees what is saved.
  const isUnsent = draft !== null && isDraftReady(draft);
  useUnsentGuard({
    isUnsent,
    isSending: false,
    text: draft?.type === 'comment' ? draft.text : '',
    discard: () => setDraft(null),
  });
  return { draft, setDraft, save, isUnsent };
}
