/*
 * Stacks the video, the annotation layer and a notice for whatever keeps the clip from playing.
 * The parent supplies the player and the marks active at the playhead, which the layer splits by
 * type into rings, voice-over players and lines of text. A press on the layer toggles playback or,
 * while a cue is being drafted, sets its point through onDraftChange. The layer is mounted only
 * once the aspect ratio is above 0, because its box is computed from it.
 */
import { clamp } from '@shared/core/numbers';
import type { VideoAnnotation } from '@shared/media/video-annotation';
import type { PointerEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Spinner, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { friendlyError, isWithdrawnMedia } from '@/lib/friendly-error';
import type { ReviewPlayer } from '../../hooks/use-review-player';
import type { DraftState } from '../../lib/video-marks';
import { VideoVoiceover } from './video-voiceover';

interface PlayerStageProps {
  player: ReviewPlayer;
  /** The marks whose window holds the playhead. */
  active: readonly VideoAnnotation[];
  draft: DraftState | null;
  onDraftChange: (draft: DraftState) => void;
}

export function PlayerStage(props: PlayerStageProps) {
  const { player } = props;
  return (
    <div className="relative grid h-[70vh] place-items-center overflow-hidden rounded-control bg-[#000] text-[#fff] [container-type:size] in-[:fullscreen]:h-auto in-[:fullscreen]:flex-1">
      <video {...player.videoProps} className="absolute inset-0 size-full object-contain" />
      {player.aspectRatio > 0 && <AnnotationLayer {...props} />}
      <PlayerNotice player={player} />
    </div>
  );
}

/** Laid out exactly over the picture, without its black margins: cues are fractions of it. */
function AnnotationLayer({ player, active, draft, onDraftChange }: PlayerStageProps) {
  const { t } = useTranslation();
  // The stage is the size container, so 100cqw and 100cqh are its width and height. With a ratio
  // of 2 in a stage of 1000 by 400 px, the layer is min(1000, 2 * 400) = 800 px wide and 400 px
  // high, the same box that object-contain gives the picture.
  const { aspectRatio } = player;
  const ofType = (type: VideoAnnotation['type']) => active.filter((mark) => mark.type === type);
  // Stays null for a comment draft, so a press still toggles playback while a comment is being
  // written.
  const cueDraft = draft?.type === 'visualCue' ? draft : null;
  const voices = ofType('voiceover');

  function press({ currentTarget, clientX, clientY, button }: PointerEvent) {
    if (button !== 0) return;
    if (!cueDraft) return player.togglePlay();
    const { left, top, width, height } = currentTarget.getBoundingClientRect();
    // Fractions keep a cue on the same spot at any display size: a press 200 px into a layer 800
    // px wide gives x = 0.25.
    const point = {
      x: clamp((clientX - left) / width, 0, 1),
      y: clamp((clientY - top) / height, 0, 1),
    };
    // Each press moves the cue in time as well as in place, since the playhead may have moved
    // after the draft was started.
    onDraftChange({ ...cueDraft, point, timestampMs: player.positionMs });
  }
  return (
    <div
      data-annotation-layer
      onPointerDown={press}
      className={cn('relative', cueDraft && 'cursor-crosshair')}
      style={{ aspectRatio, width: `min(100cqw, ${aspectRatio} * 100cqh)` }}
    >
      {ofType('visualCue').map(({ id, x, y }) => (
        <CueRing key={id} x={x ?? 0} y={y ?? 0} className="border-accent bg-accent/25" />
      ))}
      {cueDraft?.point && <CueRing {...cueDraft.point} className="border-success bg-success/25" />}
      {voices.map((mark) => (
        <VideoVoiceover
          key={mark.id}
          annotation={mark}
          positionMs={player.positionMs}
          playing={player.playing}
          speed={player.speed}
        />
      ))}
      {voices.length > 0 && player.playing && (
        <Badge variant="success" className="absolute top-2 left-2">
          <UIcon name="microphone" size={12} />
          {t('clients.sessionDetail.review.voiceover')}
        </Badge>
      )}
      <div className="absolute inset-x-2 bottom-2 space-y-1">
        {ofType('comment').map(({ id, text }) => (
          <p key={id} className="rounded-inner bg-[#000c] px-2 py-0.5 wrap-anywhere">
            {text}
          </p>
        ))}
      </div>
    </div>
  );
}

/**
 * The negative translate puts the centre of the ring on the point; without it the top left corner
 * would sit there.
 */
const CueRing = ({ x, y, className }: { x: number; y: number; className: string }) => (
  <span
    data-cue
    className={cn('absolute size-10 -translate-1/2 rounded-full border-2', className)}
    style={{ left: `${x * 100}%`, top: `${y * 100}%` }}
  />
);

/**
 * Shows at most one notice, and the order of the checks decides which. A withdrawn clip also has
 * media.error set, so it must be tested before the general failure, which offers a retry.
 */
function PlayerNotice({ player }: Pick<PlayerStageProps, 'player'>) {
  const { t } = useTranslation();
  const { media, report, playbackFailed } = player;
  // The retry button appears only when a handler is passed, so leaving out onRetry marks a failure
  // as final.
  const notice = (text: string, onRetry?: () => void, hint?: string) => (
    <div
      role="alert"
      className="absolute flex max-w-80 flex-col items-center gap-2 rounded-card bg-floating p-4 text-center text-foreground"
    >
      <UIcon name="film" size={24} className="text-warning-ink" />
      <p>{text}</p>
      {hint && <p className="text-2xs text-foreground-muted">{hint}</p>}
      {onRetry && (
        <Button type="button" variant="secondary" size="sm" onClick={onRetry}>
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
  if (report) {
    const { codecLabel: codec, confirmed } = report;
    // A confirmed report says that the codec cannot be played, an unconfirmed one only that the
    // clip shows no picture. Without a codec label neither text could be filled in, so
    // decodeFailed is used.
    const named = confirmed ? 'codecUnsupported' : 'codecUnknownFailure';
    const text = t(`clients.sessionDetail.review.${codec ? named : 'decodeFailed'}`, { codec });
    return notice(text, player.resetGuard, t('clients.sessionDetail.review.codecHint'));
  }
  // Trying again would not help.
  if (isWithdrawnMedia(media.error)) return notice(friendlyError(media.error));
  if (media.error || playbackFailed)
    return notice(t('clients.sessionDetail.review.playbackFailed'), player.reload);
  // Tested before isLoading, so a clip that is both pending and loading gets the text and not the
  // spinner.
  if (media.isPending) return notice(t('clients.sessionDetail.review.processing'));
  return media.isLoading && <Spinner className="absolute" />;
}
