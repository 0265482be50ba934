import { addDays, dateOnly } from '../days/civil-day';
import { dayKeyInZone, type Zone } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';
import { surveyTerm } from './client-surveys';
import { surveySlots } from './schedule';

type SurveyColumns = Partial<TableRow<'surveys'>>;

const SCHEDULE = ['rrule_string', 'scheduled_times', 'start_date'] as const;
/** How far ahead the coming days of a rule are looked for. */
const HORIZON_DAYS = 3 * 366;

/** A rule that ends after so many times would begin to count again, so it gets its last day. */
const endingOn = (rule: string, day: string) =>
  rule.replace(/COUNT=\d+/i, `UNTIL=${day.replaceAll('-', '')}T235959Z`);

/**
 * An edit of a client's questionnaire, with what it has to store besides so that it changes no day
 * before today. What was due until then becomes single dates, and the rule starts anew: the row has
 * no column for the days on which it was off, or followed another rule.
 */
export function surveyChanges(
  stored: SurveyColumns & { readonly id: string },
  changes: SurveyColumns,
  today: string,
  zone: Zone,
): SurveyColumns {
  const edited = { ...stored, ...changes };
  const yesterday = addDays(today, -1);
  const wasOn = stored.is_active === true;
  const heldUntil = (wasOn ? null : surveyTerm(stored, zone).to) ?? yesterday;
  const isRescheduled = SCHEDULE.some((column) => column in changes);
  const isAsBefore = !isRescheduled && (wasOn || (edited.is_active && heldUntil >= yesterday));
  if (!stored.client_contract_id || !stored.rrule_string || isAsBefore) return changes;

  const from = edited.is_active ? today : addDays(today, 1);
  const ahead = surveySlots(edited, from, addDays(from, HORIZON_DAYS), zone);
  const single = surveySlots({ ...edited, rrule_string: null }, from, '9999-12-31', zone);
  const start = dateOnly(changes.start_date);
  return {
    ...changes,
    specific_dates: [
      ...surveySlots(stored, dayKeyInZone(stored.created_at, zone) ?? from, heldUntil, zone),
      ...single,
    ].map(({ day, time }) => (time ? { date: day, time } : day)),
    start_date: start && start >= from ? start : (ahead[0]?.day ?? from),
    ...(!changes.rrule_string && {
      rrule_string: endingOn(stored.rrule_string, ahead.at(-1)?.day ?? from),
    }),
  };
}
