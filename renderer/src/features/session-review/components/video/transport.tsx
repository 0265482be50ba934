/*
 * Draws the controls of the player: a scrub bar with the marks as dots, and below it a row for
 * stepping, playing, speed, sound and full screen. No state is kept here; apart from full screen,
 * the controls call methods of the player and show its fields as they are on the next render. The
 * scrub bar converts both ways, from a pointer's place to a time and from a time to a place on the
 * bar.
 */
import { clamp } from '@shared/core/numbers';
import type { VideoAnnotation } from '@shared/media/video-annotation';
import type { PointerEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { cn } from '@/lib/cn';
import { formatUpTo } from '@/lib/format';
import type { ReviewPlayer } from '../../hooks/use-review-player';
import { formatTimecode } from '../../lib/video-marks';
import { MARK_LOOK, markText } from './mark-look';

/**
 * The button whose value equals player.speed is shown as pressed, so a speed outside this list
 * would leave them all unpressed.
 */
const SPEEDS = [0.25, 0.5, 1, 2];

/**
 * Splits the range from 0 to 1 into thirds: 0.2 gives one wave, 0.5 two and 0.67 three. Zero is
 * tested first, so even the faintest sound shows a wave.
 */
function speakerIcon(volume: number) {
  if (volume === 0) return 'speaker-off';
  if (volume < 0.34) return 'speaker-wave-1';
  return volume < 0.67 ? 'speaker-wave-2' : 'speaker-wave-3';
}

interface ScrubBarProps {
  player: ReviewPlayer;
  annotations: readonly VideoAnnotation[];
}

/**
 * What is left after taking out onFullscreen is just what ScrubBar needs, and it is passed on
 * whole.
 */
export function Transport({ onFullscreen, ...bar }: ScrubBarProps & { onFullscreen: () => void }) {
  const { t } = useTranslation();
  const { player } = bar;
  // Serves as both the icon name and the translation key, and names what a press will do, not what
  // the player is doing now.
  const action = player.playing ? 'pause' : 'play';
  return (
    <div>
      <ScrubBar {...bar} />
      <div className="mt-1 flex flex-wrap items-center gap-1">
        <GlyphButton
          icon="chevron-left"
          label={t('clients.sessionDetail.review.frameBack')}
          onClick={() => player.stepFrame(-1)}
        />
        <GlyphButton
          variant="primary"
          icon={action}
          label={t(`clients.sessionDetail.review.${action}`)}
          disabled={player.playbackFailed || player.report !== null}
          onClick={() => player.togglePlay()}
        />
        <GlyphButton
          icon="chevron-right"
          label={t('clients.sessionDetail.review.frameForward')}
          onClick={() => player.stepFrame(1)}
        />
        <span className="figures mr-auto ml-2 text-2xs text-foreground-muted">
          {formatTimecode(player.positionMs)} / {formatTimecode(player.durationMs)}
        </span>
        {SPEEDS.map((speed) => (
          <Button
            key={speed}
            type="button"
            size="sm"
            variant={speed === player.speed ? 'secondary' : 'ghost'}
            aria-pressed={speed === player.speed}
            onClick={() => player.setSpeed(speed)}
          >
            {formatUpTo(speed, 2)}×
          </Button>
        ))}
        <GlyphButton
          icon={speakerIcon(player.volume)}
          label={t(`clients.sessionDetail.review.${player.muted ? 'unmute' : 'mute'}`)}
          onClick={() => player.toggleMute()}
        />
        <input
          type="range"
          min={0}
          max={1}
          step={0.01}
          value={player.volume}
          aria-label={t('clients.sessionDetail.review.volume')}
          title={t('clients.sessionDetail.review.volumePercent', {
            percent: Math.round(player.volume * 100),
          })}
          onChange={({ target }) => player.setVolume(target.valueAsNumber)}
          className="w-20 accent-foreground-muted"
        />
        <GlyphButton
          icon="fullscreen"
          label={t('clients.sessionDetail.review.fullscreen')}
          onClick={onFullscreen}
        />
      </div>
    </div>
  );
}

function ScrubBar({ player: { positionMs, durationMs, seek }, annotations }: ScrubBarProps) {
  const { t } = useTranslation();
  // Turns a time into a percentage of the bar: 15000 of 60000 ms gives 25%. Times outside the clip
  // are held at its ends, and a duration of 0 gives 0% instead of a division by zero.
  const along = (ms: number) => `${durationMs > 0 ? clamp(ms / durationMs, 0, 1) * 100 : 0}%`;
  // Handles both the press and the move, so a press jumps to a spot and a drag keeps seeking from
  // there.
  function scrub({ currentTarget, clientX, pointerId, buttons }: PointerEvent): void {
    const { left, width } = currentTarget.getBoundingClientRect();
    // The value of buttons is a bit mask, and 1 means that the main button alone is held. Moving
    // over the bar without a press gives 0 and must not seek. A bar without width would make the
    // division below fail.
    if (buttons !== 1 || width <= 0 || durationMs <= 0) return;
    // Keeps the moves coming to the bar when the pointer slides off it, so a drag goes on outside
    // its narrow height.
    currentTarget.setPointerCapture(pointerId);
    // A press 150 px into a bar 600 px wide seeks to 15000 in a clip of 60000 ms. In a captured
    // drag the fraction can leave the range from 0 to 1, so seek also receives times outside the
    // clip.
    seek(((clientX - left) / width) * durationMs);
  }
  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={t('clients.sessionDetail.review.timeline')}
      aria-valuemin={0}
      aria-valuemax={durationMs}
      aria-valuenow={positionMs}
      onPointerDown={scrub}
      onPointerMove={scrub}
      className="relative mx-1.5 flex h-5 cursor-pointer touch-none items-center rounded-inner"
    >
      <div className="h-1 w-full rounded-full bg-hairline">
        <div className="h-full rounded-full bg-accent" style={{ width: along(positionMs) }} />
      </div>
      {durationMs > 0 &&
        annotations.map((mark) => (
          <span
            key={mark.id}
            title={markText(mark, t)}
            className={cn(
              'absolute size-2 -translate-x-1/2 rounded-full ring-2 ring-surface-1',
              MARK_LOOK[mark.type].dot,
            )}
            style={{ left: along(mark.timestampMs) }}
          />
        ))}
      <span
        className="absolute size-3 -translate-x-1/2 rounded-full bg-foreground"
        style={{ left: along(positionMs) }}
      />
    </div>
  );
}
