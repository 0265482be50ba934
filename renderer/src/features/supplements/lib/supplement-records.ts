/*
 * Maps stored rows of templates, plans and their items to the shapes that lists and editors use.
 * Missing columns become null or a default here, so the views needn't tell undefined from null.
 * Plan items build on the mapping of template items, and the view types are derived from the
 * mappers, so a field added to a mapper reaches its type too.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { supplements } from '@shared/sdk/schema/catalogue/supplements';
import type { TableRow } from '@shared/sdk/table-row';
import { doseTimes, isPlanOpen } from '@shared/supplements/schedule';
import { i18n } from '@/i18n';
import { describeFixedDates } from '@/lib/rrule/rrule-utils';

/**
 * Taken from the schema, so the plan form's check and the type below accept the same words as the
 * column.
 */
export const PLAN_STATUSES = supplements.supplement_plans.words.status;
export type PlanStatus = (typeof PLAN_STATUSES)[number];

/**
 * Takes any text, because a stored status isn't narrowed to the known words. Archived and unknown
 * ones look muted.
 */
export function planStatusVariant(status: string) {
  if (status === 'active') return 'accent';
  return status === 'completed' ? 'success' : 'muted';
}

export interface SupplementTemplateListItem {
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
  readonly createdAt: string | null;
  readonly updatedAt: string | null;
  /** Added by the library's lists, once they have counted. */
  readonly itemCount?: number;
}

export const toTemplateListItem = (
  row: TableRow<'supplement_templates'>,
): SupplementTemplateListItem => ({
  id: row.id,
  name: row.name ?? '',
  description: row.description ?? null,
  createdAt: row.created_at ?? null,
  updatedAt: row.updated_at ?? null,
});

/**
 * Accepts the rows of both item tables, which is what lets toPlanItemView extend it. A null amount
 * means no count, and the dose line then shows only the active dose.
 */
export const toTemplateItemView = (
  row: TableRow<'supplement_template_items'> | TableRow<'supplement_plan_items'>,
) => ({
  id: row.id,
  name: row.name ?? '',
  brand: row.brand ?? null,
  dosage: row.dosage ?? null,
  amount: finiteOrNull(row.amount),
  unit: row.unit ?? null,
  comment: row.comment ?? null,
  rruleString: row.rrule_string ?? null,
});

/**
 * An open plan has no closing time, even if its row carries an archived_at. For a closed one
 * without that column, the last update stands in.
 */
const closingOf = (row: TableRow<'supplement_plans'>): string | null =>
  isPlanOpen(row) ? null : (row.archived_at ?? row.updated_at ?? null);

/**
 * The name is the template's, or a fallback translated when the row is mapped. `active` comes from
 * isPlanOpen and not from the status text, so the two can differ. The notes appear twice, also as
 * the description that templates have.
 */
export const toPlanListItem = (row: TableRow<'supplement_plans'>) => ({
  id: row.id,
  name: row.source_template_name ?? i18n.t('supplements.plan.fallbackName'),
  description: row.notes ?? null,
  status: row.status ?? 'active',
  active: isPlanOpen(row),
  sourceTemplateId: row.source_template_id ?? null,
  sourceTemplateName: row.source_template_name ?? null,
  clientContractId: row.client_contract_id ?? null,
  userId: row.user_id ?? null,
  phaseId: row.phase_id ?? null,
  startDate: row.start_date ?? null,
  endDate: row.end_date ?? null,
  closedAt: closingOf(row),
  notes: row.notes ?? null,
  assignedAt: row.assigned_at ?? null,
  /** From when it counts without a first day, as on the clients' phones. */
  createdAt: row.assigned_at ?? row.updated_at ?? null,
  assignedBy: row.assigned_by ?? null,
});

/**
 * Empty times are dropped and the rest sorted as text, which is the order of the day for two-digit
 * hours: "08:00" before "20:00". filter returns a new array, so the sort changes nothing that
 * doseTimes holds.
 */
export const toPlanItemView = (row: TableRow<'supplement_plan_items'>) => ({
  ...toTemplateItemView(row),
  planId: row.plan_id ?? null,
  category: row.category ?? null,
  scheduledTimes: doseTimes(row.scheduled_times).filter(Boolean).sort(),
  /** The dates themselves are set on the phone and never edited here. */
  fixedDates: describeFixedDates(row.specific_dates),
});

export type SupplementTemplateItemView = ReturnType<typeof toTemplateItemView>;
export type SupplementPlanListItem = ReturnType<typeof toPlanListItem>;
export type SupplementPlanItemView = ReturnType<typeof toPlanItemView>;
/**
 * One shape for the editor of both kinds: the template's fields are required, and those only a
 * plan item has, such as times and category, may be missing. toItemForm fills the gaps with empty
 * values.
 */
export type EditorItemView = SupplementTemplateItemView & Partial<SupplementPlanItemView>;

/**
 * The count stays optional here, as in the list, while a plan's detail below requires it.
 */
export interface SupplementTemplateDetail extends SupplementTemplateListItem {
  readonly createdBy: string | null;
  readonly items: readonly SupplementTemplateItemView[];
}

export interface SupplementPlanDetail extends SupplementPlanListItem {
  readonly items: readonly SupplementPlanItemView[];
  readonly itemCount: number;
}
