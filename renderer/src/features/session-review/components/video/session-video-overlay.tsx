import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Dialog, UIcon } from '@/components/ui';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { SetVideoChatEntry } from '@/features/chat/components/set-video/set-video-chat-entry';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { trackUsage } from '@/lib/usage/reporting';
import { usePlayerKeys } from '../../hooks/use-player-keys';
import { useReviewPlayer } from '../../hooks/use-review-player';
import { useVideoAnnotations } from '../../hooks/use-video-annotations';
import { annotationsAt, type DraftState, isDraftReady, markOfDraft } from '../../lib/video-marks';
import { AnnotationList, AnnotationNotices } from './annotation-list';
import { DraftEditor } from './draft-editor';
import { PlayerStage } from './player-stage';
import { Transport } from './transport';

export interface SessionVideoOverlayProps {
  mediaId: string;
  setVideoReference: SetVideoReference | null;
  onClose: () => void;
}

const TOOLS = [
  { icon: 'chat', empty: { type: 'comment', text: '' } },
  { icon: 'crosshair', empty: { type: 'visualCue', point: null } },
] as const;

/** The review player of one set's video. Remount it for another clip. */
export function SessionVideoOverlay({
  mediaId,
  setVideoReference: reference,
  onClose,
}: SessionVideoOverlayProps) {
  const { t } = useTranslation();
  const player = useReviewPlayer(mediaId);
  const marks = useVideoAnnotations(mediaId);
  const [draft, setDraft] = useState<DraftState | null>(null);
  const frameRef = useRef<HTMLDivElement>(null);
  const toggleFullscreen = () =>
    void (document.fullscreenElement
      ? document.exitFullscreen()
      : frameRef.current?.requestFullscreen());
  usePlayerKeys(player, toggleFullscreen);
  useLayerEscape(draft !== null, () => setDraft(null));

  async function storeDraft(): Promise<boolean> {
    if (!draft || !isDraftReady(draft)) return true;
    const isStored = await marks.add(markOfDraft(draft, mediaId));
    trackUsage('video_annotation_saved', {
      type: draft.type === 'comment' ? 'comment' : 'visual_cue',
      outcome: isStored ? 'ok' : 'error',
    });
    if (isStored) setDraft(null);
    return isStored;
  }
  const saving = useRef<Promise<boolean>>(null);
  /** Pressing Enter twice saves one mark. */
  function saveDraft(): Promise<boolean> {
    saving.current ??= storeDraft().finally(() => {
      saving.current = null;
    });
    return saving.current;
  }
  useWindowCloseSave(
    () => draft !== null && isDraftReady(draft),
    async () => {
      if (!(await saveDraft())) throw new Error(t('clients.sessionDetail.review.saveFailed'));
    },
    {
      getDraft: () => (draft?.type === 'comment' ? draft.text : ''),
      discard() {
        setDraft(null);
        return true;
      },
    },
  );

  const set =
    reference?.set_number &&
    t('clients.sessionDetail.timeline.setInspect', { number: reference.set_number });
  return (
    <Dialog
      open
      size="large"
      title={
        [reference?.exercise_name, set].filter(Boolean).join(' · ') ||
        t('clients.sessionDetail.video')
      }
      dismissable={!draft}
      onClose={async () => {
        // The Escape that leaves full screen must not close the player too.
        if (document.fullscreenElement) toggleFullscreen();
        else if (await saveDraft()) onClose();
      }}
    >
      <div
        ref={frameRef}
        className="flex gap-4 bg-surface-1 max-[1000px]:flex-col [&:fullscreen]:p-4"
      >
        <div className="flex min-w-0 flex-1 flex-col gap-2">
          <PlayerStage
            player={player}
            active={annotationsAt(marks.annotations, player.positionMs)}
            draft={draft}
            onDraftChange={setDraft}
          />
          <Transport
            player={player}
            annotations={marks.annotations}
            onFullscreen={toggleFullscreen}
          />
        </div>
        <div className="flex w-80 shrink-0 flex-col gap-3 max-[1000px]:w-full">
          <div className="flex gap-2">
            {TOOLS.map(({ icon, empty }) => (
              <Button
                key={empty.type}
                type="button"
                variant="secondary"
                size="sm"
                aria-pressed={draft?.type === empty.type}
                disabled={!marks.available || draft !== null}
                onClick={() => {
                  player.pause();
                  setDraft({ ...empty, timestampMs: player.positionMs });
                }}
              >
                <UIcon name={icon} size={14} />
                {t(`clients.sessionDetail.review.add.${empty.type}`)}
              </Button>
            ))}
          </div>
          {draft && (
            <DraftEditor
              draft={draft}
              onChange={setDraft}
              onSave={saveDraft}
              onCancel={() => setDraft(null)}
            />
          )}
          <AnnotationNotices marks={marks} />
          <AnnotationList marks={marks} onSeek={player.seek} />
          {reference && (
            <div className="mt-auto">
              <SetVideoChatEntry
                reference={reference}
                disabled={draft !== null}
                onOpened={onClose}
              />
            </div>
          )}
        </div>
      </div>
    </Dialog>
  );
}
