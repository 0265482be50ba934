/*
 * Brings together the player, the marks of the clip and the one mark being drafted, and hands them
 * to the components in the dialog. A draft starts in MarkTools, is changed by the stage, the
 * editor or the keyboard, and ends with a save or by being set back to null. Closing goes through
 * three cases in order: leave full screen, ask about unsent work, or really close.
 */
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog, Dialog } from '@/components/ui';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { useMarkDraft } from '../../hooks/use-mark-draft';
import { usePlayerKeys } from '../../hooks/use-player-keys';
import { useReviewPlayer } from '../../hooks/use-review-player';
import { useVideoAnnotations } from '../../hooks/use-video-annotations';
import { annotationsAt, cueMovedBy } from '../../lib/video-marks';
import { AnnotationList, AnnotationNotices } from './annotation-list';
import { DraftEditor } from './draft-editor';
import { MarkTools } from './mark-tools';
import { PlayerStage } from './player-stage';
import { Transport } from './transport';

export interface SessionVideoOverlayProps {
  mediaId: string;
  /**
   * Null leaves the dialog with its general title and without the chat.
   */
  setVideoReference: SetVideoReference | null;
  onClose: () => void;
}

/** The review player of one set's video. Remount it for another clip. */
export function SessionVideoOverlay({
  mediaId,
  setVideoReference: reference,
  onClose,
}: SessionVideoOverlayProps) {
  const { t } = useTranslation();
  const { setVideoChat: Chat } = WORKSPACE_EMBEDS;
  const player = useReviewPlayer(mediaId);
  const marks = useVideoAnnotations(mediaId);
  const { draft, setDraft, save, isUnsent } = useMarkDraft(mediaId, marks);
  // True while the discard question is open. Closing with unsent work raises it; confirming then
  // closes the player, and cancelling returns to it.
  const [isAsking, setAsking] = useState(false);
  // The whole frame goes full screen and not just the video, so the marks, the tools and the
  // transport stay in view.
  const frameRef = useRef<HTMLDivElement>(null);
  // Asks the document instead of keeping a flag, because the browser can also end full screen by
  // itself and a flag would then be out of date.
  const toggleFullscreen = () =>
    void (document.fullscreenElement
      ? document.exitFullscreen()
      : frameRef.current?.requestFullscreen());
  // The returned value tells the key handling whether the key was used to move the cue. When
  // cueMovedBy gives null, the draft stays as it is and the callback returns false.
  usePlayerKeys(player, toggleFullscreen, (key) => {
    const moved = cueMovedBy(key, draft, player.positionMs);
    if (moved) setDraft(moved);
    return moved !== null;
  });
  // Escape gives up the draft, not the player. The layer is inactive while the discard question is
  // open, so that the draft is not dropped behind it.
  useLayerEscape(draft !== null && !isAsking, () => setDraft(null));

  // Without a reference or a set number this is falsy, and the title leaves it out. If the
  // exercise name is missing too, the joined title is empty and the general one takes its place.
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
      onClose={() => {
        // The Escape that leaves full screen must not close the player too.
        if (document.fullscreenElement) toggleFullscreen();
        else if (isUnsent) setAsking(true);
        else onClose();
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
          <MarkTools
            draft={draft}
            disabled={!marks.available}
            onStart={(empty) => {
              // Holds the picture at the moment the mark is about, while the user writes or aims.
              player.pause();
              setDraft({ ...empty, timestampMs: player.positionMs });
            }}
          />
          {draft && (
            <DraftEditor
              draft={draft}
              onChange={setDraft}
              onSave={save}
              onCancel={() => setDraft(null)}
            />
          )}
          <AnnotationNotices marks={marks} />
          <AnnotationList marks={marks} onSeek={player.seek} />
          {reference && Chat && (
            <div className="mt-auto">
              <Chat reference={reference} disabled={draft !== null} onOpened={onClose} />
            </div>
          )}
        </div>
      </div>
      <ConfirmDialog
        open={isAsking}
        title={t('common.discardQuestion')}
        confirmLabel={t('common.discard')}
        onConfirm={onClose}
        onCancel={() => setAsking(false)}
      />
    </Dialog>
  );
}
