import { joinFacts } from '@shared/text/join-facts';
import { formatCalendarDate, formatDate } from '@/lib/format';

interface Labelled {
  readonly name: string;
  readonly startDate?: string | null | undefined;
  /** An undated plan runs from then on. */
  readonly createdAt?: string | null | undefined;
}

/** For a choice among a client's plans, several of which may have the same name. */
export const planLabel = ({ name, startDate, createdAt }: Labelled, state?: string): string =>
  joinFacts(name, formatCalendarDate(startDate, '') || formatDate(createdAt, ''), state);
