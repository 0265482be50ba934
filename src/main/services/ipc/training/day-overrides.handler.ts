/*
 * Saves, deletes and bulk-creates day overrides for pages through dayOverridesService. Input is
 * checked and its day brought into one form before the service sees it, and errors are logged and
 * returned as an answer.
 */
import { DAY_OVERRIDE_FEATURES, DAY_OVERRIDE_MODES } from '@shared/contracts/day-overrides';
import { messageOr } from '@shared/core/failure-text';
import { isDayKey } from '@shared/days/civil-day';
import { z } from 'zod';
import { logger } from '../../../logger';
import { dayOverridesService } from '../../training/day-overrides/day-overrides-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * The label does double duty: it marks the log line and is the fallback message where the error
 * has none of its own.
 */
function failure(error: unknown, label: string) {
  logger.error(`[DayOverrides] ${label}:`, error);
  return { success: false, error: messageOr(error, label) };
}

const feature = z.enum(DAY_OVERRIDE_FEATURES);
const optionalText = z.string().nullish();

/**
 * override_date is cut to its first ten characters before isDayKey checks it, so an instant is
 * reduced to its day, and text that is no day still fails.
 */
const upsert = z.strictObject({
  id: z.guid(),
  feature,
  // A day copied from a pulled row may be an instant at midnight.
  override_date: z
    .string()
    .transform((date) => date.slice(0, 10))
    .refine(isDayKey),
  mode: z.enum(DAY_OVERRIDE_MODES),
  payload: z.unknown().optional(),
  note: optionalText,
  client_contract_id: optionalText,
});

const vacation = z.strictObject({
  features: z.array(feature),
  startDate: z.string(),
  endDate: z.string(),
  note: optionalText,
  clientContractId: optionalText,
});

export class DayOverridesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    upsertDayOverride: {
      label: 'Unable to save day override',
      args: z.tuple([upsert]),
      run: ([input]) => dayOverridesService.upsert(input),
      failure,
    },
    deleteDayOverride: {
      label: 'Unable to delete day override',
      args: z.tuple([z.guid()]),
      run: ([id]) => dayOverridesService.delete(id),
      failure,
    },
    bulkSkipDays: {
      label: 'Unable to skip days',
      args: z.tuple([vacation]),
      run: ([range]) => dayOverridesService.bulkSkip(range),
      // Adds a count of 0 and a list with the one message to the usual failure, so created and
      // errors can be read here too.
      failure: (error, label) => {
        const failed = failure(error, label);
        return { ...failed, created: 0, errors: [failed.error] };
      },
    },
  };
}
