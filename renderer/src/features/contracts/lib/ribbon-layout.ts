import { sum } from '@shared/core/numbers';
import { dayCount } from '@shared/days/civil-day';

interface Span {
  readonly start_date?: string | null | undefined;
  /** Absent for a contract without an end, which has run until today. */
  readonly end_date?: string | null | undefined;
  readonly gap_days?: number | null | undefined;
}

const MONTH_DAYS = 30;

/** The days of a chain's contracts and of the pauses before them. */
export function ribbonLayout<Entry extends Span>(chain: readonly Entry[], today: string) {
  const segments = chain.map((entry) => ({
    entry,
    days: Math.max(0, dayCount(entry.start_date ?? today, entry.end_date ?? today)),
    gap: entry.gap_days ?? 0,
  }));
  const months = Math.round(sum(segments.map(({ days, gap }) => days + gap)) / MONTH_DAYS);
  return { segments, months };
}
