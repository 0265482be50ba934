import { isOneOf } from '@shared/core/guards';
import type { UsageEventProps, UsageOutcome } from '@shared/usage/catalogue';
import { onAccountReset } from '@/stores/account-reset';
import { trackUsage } from './reporting';

type Opened = UsageEventProps<'plan_editor_opened'>;
export type PlanDomain = NonNullable<Opened['domain']>;
export type PlanEditorMode = NonNullable<Opened['mode']>;
export type PlanEditorSource = NonNullable<Opened['source']>;
export type AssignmentMode = NonNullable<UsageEventProps<'plan_assigned'>['mode']>;
export type TargetField = NonNullable<UsageEventProps<'exercise_target_edited'>['field']>;

/** What an open editor reports. Each outcome and each field counts once while it stays open. */
export interface PlanEditorUsage {
  saved(outcome: UsageOutcome): void;
  targetEdited(field?: TargetField): void;
}

/** By record id. The ids stay in this window. */
const sources = new Map<string, PlanEditorSource>();
onAccountReset(() => sources.clear());

/** Call it before opening the editor of a record that was just made. */
export const notePlanEditorSource = (id: string, source: PlanEditorSource): void =>
  void sources.set(id, source);

/** Only the first opening counts as new. */
export function takePlanEditorSource(id: string): PlanEditorSource {
  const source = sources.get(id) ?? 'existing';
  sources.delete(id);
  return source;
}

export function reportPlanAssigned(
  domain: PlanDomain,
  mode: AssignmentMode,
  planId?: string | null,
): void {
  trackUsage('plan_assigned', { domain, mode });
  if (planId) notePlanEditorSource(planId, mode === 'create' ? 'blank' : mode);
}

/** Runs a save and reports how it ended; its result or failure passes through. */
export async function measureSave<Result>(
  usage: Pick<PlanEditorUsage, 'saved'>,
  save: () => Promise<Result>,
): Promise<Result> {
  try {
    const result = await save();
    usage.saved('ok');
    return result;
  } catch (error) {
    usage.saved('error');
    throw error;
  }
}

/** The catalogue's name for a column of the set table; some have none. */
export function targetFieldForMetric(key: string, isCustom: boolean): TargetField | undefined {
  if (isCustom) return 'custom';
  return isOneOf(['reps', 'weight', 'rpe', 'rir', 'tempo'], key) ? key : undefined;
}
