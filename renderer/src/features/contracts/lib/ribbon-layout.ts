import { sum } from '@shared/core/numbers';
import { dayCount, daysBetween } from '@shared/days/civil-day';

interface Span {
  readonly start_date?: string | null | undefined;
  /** Absent for a contract without an end, which has run until today. */
  readonly end_date?: string | null | undefined;
}

const MONTH_DAYS = 30;

/** Counted here, since the server goes by the agreed end of a contract that was closed before that. */
const pauseBetween = (end: Span['end_date'], start: Span['start_date']): number =>
  end && start ? Math.max(0, daysBetween(end, start) - 1) : 0;

/** The days of a chain's contracts and of the pauses before them. */
export function ribbonLayout<Entry extends Span>(chain: readonly Entry[], today: string) {
  const segments = chain.map((entry, index) => ({
    entry,
    days: Math.max(0, dayCount(entry.start_date ?? today, entry.end_date ?? today)),
    gap: pauseBetween(chain[index - 1]?.end_date, entry.start_date),
  }));
  const months = Math.round(sum(segments.map(({ days, gap }) => days + gap)) / MONTH_DAYS);
  return { segments, months };
}
