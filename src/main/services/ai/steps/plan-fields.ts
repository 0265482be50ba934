import { requireAi } from '@shared/ai/ai-error';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { type StepBuilder, withoutUndefined } from './step-builder';

export interface PlanFields {
  readonly start_date?: string | undefined;
  readonly end_date?: string | undefined;
  readonly phase_ref?: string | null | undefined;
}

/** Where the client lives it may be another day than here. */
export const clientToday = async ({ reads }: StepBuilder): Promise<string> =>
  todayInZone(resolveClientZone(await reads.timeZone()).timezone);

export function validatePlanDates(plan: UnknownRecord): void {
  const [start, end] = [dateOnly(plan.start_date), dateOnly(plan.end_date)];
  requireAi(!start || !end || start <= end, 'invalid_input', 'Das Ende liegt vor dem Beginn.');
}

export async function phaseFields(
  { start_date, end_date, phase_ref }: PlanFields,
  builder: StepBuilder,
): Promise<UnknownRecord> {
  const phase_id =
    phase_ref && (await builder.ownRow('phases', phase_ref, 'Wähle eine Kundenphase.')).id;
  const values = withoutUndefined({ start_date, end_date, phase_id });
  validatePlanDates({ ...builder.target?.row, ...values });
  return values;
}
