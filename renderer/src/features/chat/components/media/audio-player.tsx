/*
 * Plays one voice message with a play button, a waveform to seek in, the times and a speed switch.
 * The audio element holds the truth: the controls only act on it, and its events write the React
 * state that the controls display. A module variable remembers the element that started last, so
 * that starting one player pauses another.
 */
import { useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';
import { formatUpTo } from '@/lib/format/numbers';
import { formatClipDuration } from '../../lib/video-recording';
import { waveformBars } from '../../lib/waveform-bars';

/**
 * Turns the number of waveform samples into seconds when no durationHint is given: 45 samples make
 * 4.5 seconds.
 */
const SAMPLES_PER_SECOND = 10;
/**
 * The steps are 1, 1.5, 2 and then 1 again.
 */
const nextSpeed = (speed: number) => (speed >= 2 ? 1 : speed + 0.5);

/** The one that started last. A conversation's voice messages never play over each other. */
let playing: HTMLAudioElement | undefined;

interface AudioPlayerProps {
  src: string;
  waveform?: readonly number[] | null;
  /** Seconds. A recording made in a browser doesn't state its length until it has been played. */
  durationHint?: number;
  onError?: () => void;
}

export function AudioPlayer({
  src,
  waveform,
  durationHint = (waveform?.length ?? 0) / SAMPLES_PER_SECOND,
  onError,
}: AudioPlayerProps) {
  const { t } = useTranslation();
  const audio = useRef<HTMLAudioElement>(null);
  const [isPlaying, setPlaying] = useState(false);
  const [elapsed, setElapsed] = useState(0);
  // Stays 0 until the element reports a finite duration. An infinite or unknown one is ignored, so
  // the hint remains in use.
  const [measured, setMeasured] = useState(0);
  const [speed, setSpeed] = useState(1);
  // Memoised because playback renders the component again with every time update, while the
  // waveform stays the same.
  const bars = useMemo(() => waveformBars(waveform), [waveform]);
  // A measured 0 means "not known yet" and gives way to the hint. The bars fill by the share
  // played: at 3 of 12 seconds, the first 10 of 40 bars are dark. If both lengths are 0 at the
  // start, the share is NaN, the comparison is false and no bar is dark.
  const total = measured || durationHint;
  const toggleLabel = t(isPlaying ? 'chat.player.pause' : 'chat.player.play');

  function onPlay(element: HTMLAudioElement): void {
    // Pausing the other element fires its own pause event, which updates that player's button. The
    // check keeps an element that resumes from pausing itself.
    if (playing !== element) playing?.pause();
    playing = element;
    setPlaying(true);
  }
  // Resets what is displayed after the end, after an error and when the browser refuses to play.
  // It doesn't touch the element's own position.
  function rewind(): void {
    setPlaying(false);
    setElapsed(0);
  }
  // Changes the element and not the state. The new position or speed comes back through
  // onTimeUpdate or onRateChange, so the display can't run ahead of the element.
  const set = (change: Partial<Pick<HTMLAudioElement, 'currentTime' | 'playbackRate'>>) =>
    audio.current && Object.assign(audio.current, change);

  return (
    <div className="flex h-10 items-center gap-3">
      {/* biome-ignore lint/a11y/useMediaCaption: voice messages have no captions */}
      <audio
        ref={audio}
        src={src}
        preload="metadata"
        onPlay={({ currentTarget }) => onPlay(currentTarget)}
        onPause={() => setPlaying(false)}
        onDurationChange={({ currentTarget: { duration } }) =>
          Number.isFinite(duration) && setMeasured(duration)
        }
        onTimeUpdate={({ currentTarget }) => setElapsed(currentTarget.currentTime)}
        onRateChange={({ currentTarget }) => setSpeed(currentTarget.playbackRate)}
        onEnded={rewind}
        onError={() => {
          // The display is reset first, before the parent hears of the error and possibly replaces
          // the player.
          rewind();
          onError?.();
        }}
      />
      <Button
        type="button"
        variant="secondary"
        size="icon"
        aria-label={toggleLabel}
        title={toggleLabel}
        onClick={() => (isPlaying ? audio.current?.pause() : audio.current?.play().catch(rewind))}
        className="rounded-full"
      >
        <UIcon name={isPlaying ? 'pause' : 'play'} size={14} />
      </Button>
      <div className="relative flex h-6 w-44 min-w-0 items-center justify-between rounded-inner outline-offset-2 has-focus-visible:outline-2">
        {bars.map((height, index) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its position
            key={index}
            style={{ height: `${height * 100}%` }}
            className={cn(
              'w-0.5 rounded-full',
              index / bars.length < elapsed / total ? 'bg-foreground' : 'bg-edge',
            )}
          />
        ))}
        <input
          type="range"
          aria-label={t('chat.player.seek')}
          max={total}
          step="any"
          value={elapsed}
          onChange={({ target }) => set({ currentTime: target.valueAsNumber })}
          className="absolute inset-0 w-full cursor-pointer opacity-0"
        />
      </div>
      <span className="figures whitespace-nowrap text-2xs text-foreground-muted">
        {formatClipDuration(elapsed)} / {formatClipDuration(total)}
      </span>
      <button
        type="button"
        title={t('chat.player.speed')}
        onClick={() => set({ playbackRate: nextSpeed(speed) })}
        className="figures h-5 w-10 shrink-0 rounded-full bg-surface-2 font-medium text-2xs text-foreground-muted hover:text-foreground"
      >
        {formatUpTo(speed, 1)}×
      </button>
    </div>
  );
}
