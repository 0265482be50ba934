interface Span {
  readonly duration_days?: number | null | undefined;
  readonly gap_days?: number | null | undefined;
}

const MONTH_DAYS = 30;

/** The widths of a chain's contracts and of the pauses before them, in percent of the bar. */
export function ribbonLayout<Entry extends Span>(chain: readonly Entry[]) {
  const total = chain.reduce(
    (sum, each) => sum + (each.duration_days ?? 0) + (each.gap_days ?? 0),
    0,
  );
  const segments = chain.map((entry, index) => {
    const duration = entry.duration_days ?? MONTH_DAYS;
    const gap = entry.gap_days ?? 0;
    const percent = (days: number) => (days / (total > 0 ? total : duration + gap || 1)) * 100;
    return { entry, gap, width: percent(duration), gapWidth: index > 0 ? percent(gap) : 0 };
  });
  return { segments, months: Math.round(total / MONTH_DAYS) };
}
