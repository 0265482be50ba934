import { z } from 'zod';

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
export const rule = z.string().max(500);

export const planFields = {
  start_date: isoDate.optional(),
  end_date: isoDate.optional(),
  phase_ref: reference.nullable().optional(),
};

export const scheduleFields = {
  rrule_string: rule.optional(),
  scheduled_times: z.array(timeOfDay).max(24).optional(),
  specific_dates: z.array(isoDate).max(366).optional(),
};
