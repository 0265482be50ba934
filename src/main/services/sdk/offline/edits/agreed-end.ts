import { dateOnly } from '@shared/days/civil-day';
import { isPastRow, isSameRow, lastKeptMoment } from '@shared/days/past-rows';

interface Plan {
  readonly id: string;
  readonly end_date?: string | null | undefined;
}

/**
 * The end that was agreed on before a plan was closed, unless it has passed: phones go by the end date
 * alone, so the closing day has taken its place. `plans` are all of a client, with their past.
 */
export function agreedEnd<Row extends Plan>(
  plans: readonly Row[],
  { id }: Plan,
  isOpen: (plan: Row) => boolean,
  today: string,
): string | null {
  const last = plans
    .filter((row) => isPastRow(row) && isSameRow(row.id, id) && isOpen(row))
    .sort((a, b) => lastKeptMoment(b).localeCompare(lastKeptMoment(a)))[0];
  const end = dateOnly(last?.end_date);
  return end && end >= today ? end : null;
}
