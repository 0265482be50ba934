import { joinFacts } from '@shared/text/join-facts';
import { formatCalendarDate } from '@/lib/format';

interface Labelled {
  readonly name: string;
  readonly startDate?: string | null | undefined;
}

/** For a choice among a client's plans, where the same template may have been assigned twice. */
export const planLabel = ({ name, startDate }: Labelled, state?: string): string =>
  joinFacts(name, formatCalendarDate(startDate, ''), state);
