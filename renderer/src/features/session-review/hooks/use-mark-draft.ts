import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { trackUsage } from '@/lib/usage/reporting';
import { type DraftState, isDraftReady, markOfDraft } from '../lib/video-marks';
import type { UseVideoAnnotations } from './use-video-annotations';

/** The mark that is being written on a clip; `save` resolves to whether nothing is left unsaved. */
export function useMarkDraft(mediaId: string, marks: UseVideoAnnotations) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState<DraftState | null>(null);
  const saving = useRef<Promise<boolean>>(null);

  async function store(): Promise<boolean> {
    if (!draft || !isDraftReady(draft)) return true;
    const isStored = await marks.add(markOfDraft(draft, mediaId));
    trackUsage('video_annotation_saved', {
      type: draft.type === 'comment' ? 'comment' : 'visual_cue',
      outcome: isStored ? 'ok' : 'error',
    });
    if (isStored) setDraft(null);
    return isStored;
  }
  /** Pressing Enter twice saves one mark. */
  function save(): Promise<boolean> {
    saving.current ??= store().finally(() => {
      saving.current = null;
    });
    return saving.current;
  }
  useWindowCloseSave(
    () => draft !== null && isDraftReady(draft),
    async () => {
      if (!(await save())) throw new Error(t('clients.sessionDetail.review.saveFailed'));
    },
    {
      getDraft: () => (draft?.type === 'comment' ? draft.text : ''),
      discard() {
        setDraft(null);
        return true;
      },
    },
  );
  return { draft, setDraft, save };
}
