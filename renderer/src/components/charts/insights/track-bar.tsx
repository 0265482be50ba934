import { isFiniteNumber } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { cn } from '@/lib/cn';
import { Drawing } from '../drawing/drawing';
import { INK } from '../drawing/ink';

export interface TrackBarProps {
  /** From 0 to 1; null draws the bare track. */
  fraction: number | null;
  /** A tick on the track, from 0 to 1. */
  marker?: number | null;
  height?: number;
  ariaLabel?: string;
  className?: string;
}

const percent = (fraction: number) => 100 * clamp(fraction, 0, 1);

/** A thin track with a fill, as wide as its container. */
export function TrackBar(props: TrackBarProps) {
  const { fraction, marker, height = 6, ariaLabel = '', className } = props;
  // The drawing is stretched to about three times its width, which would draw round ends to points.
  const rounded = { height, rx: height / 6, ry: height / 2 };
  return (
    <Drawing
      data-mark="track-bar"
      width={100}
      height={height}
      preserveAspectRatio="none"
      label={ariaLabel}
      className={cn('w-full', className)}
    >
      <rect data-mark="track-bar-track" width={100} {...rounded} fill={INK.track} />
      {isFiniteNumber(fraction) && (
        <rect
          data-mark="track-bar-fill"
          width={percent(fraction).toFixed(2)}
          {...rounded}
          fill={INK.accent}
        />
      )}
      {isFiniteNumber(marker) && (
        <rect
          data-mark="track-bar-marker"
          x={(percent(marker) - 0.5).toFixed(2)}
          width={1}
          height={height}
          fill={INK.muted}
        />
      )}
    </Drawing>
  );
}
