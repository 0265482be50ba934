const BAR_COUNT = 40;
const LOWEST = 0.12;

const DECORATIVE = Array.from({ length: BAR_COUNT }, (_, bar) => 0.5 + 0.3 * Math.sin(bar * 1.7));

/** Bar heights up to 1, scaled to the loudest sample so that a quiet voice still has a shape. */
export function waveformBars(samples: readonly number[] | null | undefined): readonly number[] {
  if (!samples?.length) return DECORATIVE;
  const perBar = samples.length / BAR_COUNT;
  const peaks = Array.from({ length: BAR_COUNT }, (_, bar) => {
    const from = Math.floor(bar * perBar);
    return Math.max(...samples.slice(from, Math.max(from + 1, Math.floor((bar + 1) * perBar))));
  });
  const loudest = Math.max(...peaks) || 1;
  return peaks.map((peak) => Math.max(LOWEST, peak / loudest));
}
