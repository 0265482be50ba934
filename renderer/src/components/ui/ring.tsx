interface RingProps {
  /** Pixels. */
  size: number;
  /** The ring's measures are parts of a box this wide. */
  box: number;
  radius: number;
  width: number;
  /** What a full lap counts as in dashes. */
  lap: number;
  /** From 0 to 1; null draws the bare track. */
  fraction: number | null;
  trackClass: string;
  /** The colour of the arc, as a text colour. */
  tone: string;
}

/** A full circle that fills clockwise from 12 o'clock and never laps itself. */
export function Ring({ size, box, radius, width, lap, fraction, trackClass, tone }: RingProps) {
  const circle = { cx: box / 2, cy: box / 2, r: radius };
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox={`0 0 ${box} ${box}`}
      className="-rotate-90"
      fill="none"
      stroke="currentColor"
      strokeWidth={width}
      strokeLinecap="round"
    >
      <circle {...circle} className={trackClass} />
      {fraction !== null && (
        <circle {...circle} className={tone} strokeDasharray={`${fraction * lap} ${lap}`} />
      )}
    </svg>
  );
}
