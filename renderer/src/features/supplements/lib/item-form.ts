import { isOneOf } from '@shared/core/guards';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { normalizeTimes } from '@/features/habits/lib/habit-form';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { describeRule, type PlanDays } from '@/lib/rrule/rrule-utils';
import {
  type DoseLanguage,
  formatAmountInput,
  isMeasure,
  parseAmountInput,
  parseUnitInput,
  SUPPLEMENT_COUNT_UNITS,
  unitInputText,
} from './dose-line';
import { SUPPLEMENT_DOSAGE_DEFAULTS, SUPPLEMENT_NAME_SUGGESTIONS } from './supplement-catalogue';
import { fieldErrors, supplementItemFormSchema } from './supplement-forms';
import type { EditorItemView } from './supplement-records';

export const DOSE_FIELDS = ['amount', 'unit', 'dosage'] as const;
export type DoseField = (typeof DOSE_FIELDS)[number];

/** An item as it is typed. */
export interface ItemFormData {
  readonly name: string;
  readonly brand: string;
  readonly amount: string;
  /** The notation of the amount. */
  readonly language: DoseLanguage;
  readonly unit: string;
  readonly dosage: string;
  readonly comment: string;
  readonly category: string;
  readonly rruleString: string;
  readonly scheduledTimes: readonly string[];
  /** The fields that are still left to the name's default, untouched. */
  readonly seeded: readonly DoseField[];
}

export const toItemForm = (
  item: EditorItemView | undefined,
  language: DoseLanguage,
): ItemFormData => ({
  name: item?.name ?? '',
  brand: item?.brand ?? '',
  amount: typeof item?.amount === 'number' ? formatAmountInput(item.amount, language) : '',
  language,
  unit: unitInputText(item?.unit ?? '', language),
  dosage: item?.dosage ?? '',
  comment: item?.comment ?? '',
  category: item?.category ?? '',
  rruleString: item?.rruleString ?? '',
  scheduledTimes: item?.scheduledTimes ?? [],
  seeded: [],
});

/**
 * Defaults follow the name and never overwrite what was typed: on the way to "Magnesium glycinate"
 * the name passes "Magnesium", whose dose must not stay behind.
 */
export function withName(form: ItemFormData, name: string): ItemFormData {
  const typed = (field: DoseField) => (form.seeded.includes(field) ? '' : form[field]);
  const next = {
    ...form,
    name,
    amount: typed('amount'),
    unit: typed('unit'),
    dosage: typed('dosage'),
    seeded: [],
  };
  const key = name.trim();
  const usual = isOneOf(SUPPLEMENT_NAME_SUGGESTIONS, key) && SUPPLEMENT_DOSAGE_DEFAULTS[key];
  if (!usual) return next;
  const amount = formatAmountInput(Number(usual.amount), form.language);
  if (SUPPLEMENT_COUNT_UNITS.has(usual.unit)) {
    return next.amount || next.unit
      ? next
      : {
          ...next,
          amount,
          unit: unitInputText(usual.unit, form.language),
          seeded: ['amount', 'unit'],
        };
  }
  if (next.dosage) return next;
  // "5 g" is a dose already: beside it, the usual one would contradict it.
  const dosage = next.amount && isMeasure(next.unit) ? '' : `${amount} ${usual.unit}`;
  return { ...next, dosage, seeded: ['dosage'] };
}

export function withTyped(form: ItemFormData, field: DoseField, text: string): ItemFormData {
  const seeded = form.seeded.filter((each) => each !== field);
  const typed = { ...form, [field]: text, seeded };
  return seeded.includes('dosage') ? withName(typed, form.name) : typed;
}

export function itemFormErrors(form: ItemFormData, t: TFunction) {
  const amount = parseAmountInput(form.amount, form.language);
  const isUnreadable = form.amount.trim() !== '' && amount === undefined;
  return {
    ...fieldErrors(supplementItemFormSchema, { ...form, amount }),
    amount: isUnreadable && t('supplements.editor.amountInvalid'),
  };
}

/** A cleared field is sent as null. `stored` is the item that is edited, if any. */
export function itemPayload(form: ItemFormData, mode: PlanEditorMode, stored?: EditorItemView) {
  return {
    name: form.name.trim(),
    brand: form.brand.trim() || null,
    dosage: form.dosage.trim() || null,
    amount: parseAmountInput(form.amount, form.language) ?? null,
    unit: parseUnitInput(form.unit) || null,
    comment: form.comment.trim() || null,
    // The column refuses null: the empty text removes a rule.
    ...((form.rruleString || stored?.rruleString) && { rrule_string: form.rruleString }),
    ...(mode === 'plan' && {
      scheduled_times: normalizeTimes(form.scheduledTimes),
      category: form.category.trim() || null,
    }),
  };
}

/** Without a rule and dates of its own, an item is due every day. */
export const repeatsOf = (rule: string | null, fixedDates = ''): string =>
  rule?.trim() || (fixedDates ? '' : 'FREQ=DAILY');

export function scheduleSummary(
  t: TFunction,
  rule: string | null,
  fixedDates = '',
  ...days: PlanDays
): string {
  const repeats = repeatsOf(rule, fixedDates);
  return joinFacts(repeats && describeRule(repeats, t, ...days), fixedDates);
}
