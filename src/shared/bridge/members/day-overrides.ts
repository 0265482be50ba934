import type { DayOverrideFeature, DayOverrideMode } from '../../contracts/day-overrides';
import { bareRequest } from '../member';

export type { DayOverrideFeature, DayOverrideMode };

export interface DayOverrideUpsertInput {
  readonly id: string;
  readonly feature: DayOverrideFeature;
  /** `YYYY-MM-DD` */
  readonly override_date: string;
  readonly mode: DayOverrideMode;
  /** What replaces the planned day, for `replace`. */
  readonly payload?: unknown;
  readonly note?: string | null;
  /** Required when staff write for a client. */
  readonly client_contract_id?: string | null;
}

export interface DayOverrideBulkSkipInput {
  readonly features: readonly DayOverrideFeature[];
  readonly startDate: string;
  readonly endDate: string;
  readonly note?: string | null;
  readonly clientContractId?: string | null;
}

/** The service's own record, which has the envelope's `success` and `error` itself. */
export interface DayOverrideResponse {
  readonly success: boolean;
  readonly error?: string;
  /** The write waits in the main process; the mirror already shows it. */
  readonly queued?: boolean;
  /** The server kept a newer edit of that day. */
  readonly superseded?: boolean;
  /** A colleague had just entered another exception of that day, which couldn't be seen here yet. */
  readonly replacedOther?: boolean;
}

export interface DayOverrideBulkSkipResponse extends Omit<DayOverrideResponse, 'superseded'> {
  readonly created: number;
  readonly errors: readonly string[];
}

/** Changes to one planned day. */
export const dayOverrideMembers = {
  upsertDayOverride: bareRequest<[input: DayOverrideUpsertInput], DayOverrideResponse>(
    'day-overrides:upsert',
  ),
  deleteDayOverride: bareRequest<[id: string], DayOverrideResponse>('day-overrides:delete'),
  bulkSkipDays: bareRequest<[input: DayOverrideBulkSkipInput], DayOverrideBulkSkipResponse>(
    'day-overrides:bulkSkip',
  ),
};
