import { earlierDay } from './civil-day';

type Day = string | null;

/** What a row tells about the end of something that can be switched off before its time. */
export interface Ending {
  readonly plannedEnd: Day;
  /** The recorded day of its closing. */
  readonly closedOn: Day;
  readonly isOn: boolean;
  readonly changedOn: Day;
}

/**
 * The last day on which it counts; null while it has no end. What was switched off without a record
 * of the day ended with its last change at the latest.
 */
export function lastDayOf({ plannedEnd, closedOn, isOn, changedOn }: Ending): Day {
  const closing = closedOn ?? (isOn ? null : changedOn);
  return plannedEnd && closing ? earlierDay(plannedEnd, closing) : (plannedEnd ?? closing);
}
