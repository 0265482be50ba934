import { z } from 'zod';
import { honouredRule } from '../../supplements/honoured-rule';

const MAX_TEXT = 20_000;

export const text = z.string().trim().min(1).max(MAX_TEXT);
export const name = z.string().trim().min(1).max(200);
/** Null clears the column. */
export const longText = z.string().max(MAX_TEXT).nullable();
/** Handed out by an earlier read, such as a `record_ref`. */
export const reference = z.string().min(1).max(100);
export const isoDate = z.iso.date();
export const isoDateTime = z.iso.datetime({ offset: true });
export const timeOfDay = z.string().regex(/^([01]\d|2[0-3]):[0-5]\d$/);

const RULES =
  'Zum Beispiel FREQ=DAILY;INTERVAL=2, gezählt ab dem Beginn, oder FREQ=WEEKLY;BYDAY=MO,TH. Wochentage gelten nicht bei DAILY. Das Ende nennt UNTIL, etwa UNTIL=20310131T235959Z, nicht COUNT.';

const UNREAD = `Das versteht kein Plan. ${RULES}`;

/**
 * What a schedule doesn't read it ignores: the rhythm would be another one than the rule says. Times count from
 * the first day of the plan: ten of them, said weeks later, are over already.
 */
export const rule = z
  .string()
  .max(500)
  .refine((text) => !text.trim() || (honouredRule(text) && !/COUNT/i.test(text)), UNREAD)
  .transform((text) => honouredRule(text)?.text ?? '')
  .describe(`${RULES} Leer entfernt die Regel.`);

/** It can't be emptied: without one, a dose is due every day. */
export const doseRule = rule.refine(Boolean, UNREAD).describe(RULES);

/** Each once, in their order. */
export const distinct = <Value>(all: readonly Value[]): Value[] => [...new Set(all)].sort();

export const times = z.array(timeOfDay).max(24).transform(distinct);

export const planFields = {
  start_date: isoDate.optional(),
  end_date: isoDate.nullish().describe('Der letzte Tag. null: ohne Ende.'),
  phase_ref: reference.nullable().optional().describe('Sagt nichts über Beginn und Ende.'),
};
