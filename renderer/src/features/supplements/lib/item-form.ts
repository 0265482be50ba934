import { isOneOf } from '@shared/core/guards';
import {
  SUPPLEMENT_DOSAGE_DEFAULTS,
  SUPPLEMENT_NAME_SUGGESTIONS,
} from '@shared/supplements/supplement-catalogue';
import { parseUnitInput, SUPPLEMENT_COUNT_UNITS } from '@shared/supplements/units';
import { joinFacts } from '@shared/text/join-facts';
import { LANGUAGES, type Language } from '@shared/text/language';
import type { TFunction } from 'i18next';
import { normalizeTimes } from '@/features/habits/lib/habit-form';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { describeRule, type PlanDays } from '@/lib/rrule/rrule-utils';
import { formatAmountInput, parseAmountInput, unitInputText } from './dose-line';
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
  readonly language: Language;
  readonly unit: string;
  readonly dosage: string;
  readonly comment: string;
  readonly category: string;
  readonly rruleString: string;
  readonly scheduledTimes: readonly string[];
  /** What the name alone has filled in, and nobody has touched since. */
  readonly seeded: DoseTexts;
}

type DoseTexts = Partial<Record<DoseField, string>>;

/** How the supplement is usually taken: as a count ("1 scoop") or as a daily dose. */
function usualDose(name: string, language: Language): DoseTexts {
  const key = name.trim();
  const usual = isOneOf(SUPPLEMENT_NAME_SUGGESTIONS, key) && SUPPLEMENT_DOSAGE_DEFAULTS[key];
  if (!usual) return {};
  const amount = formatAmountInput(Number(usual.amount), language);
  return SUPPLEMENT_COUNT_UNITS.has(usual.unit)
    ? { amount, unit: unitInputText(usual.unit, language) }
    : { dosage: `${amount} ${usual.unit}` };
}

/**
 * A stored dose doesn't tell who wrote it: the usual one counts as filled in. Beside an amount it is the
 * strength of a piece, which stays as more of them are taken.
 */
function seededIn({ name, amount, dosage }: EditorItemView): DoseTexts {
  const isUsual = LANGUAGES.some((language) => usualDose(name, language).dosage === dosage);
  return dosage && isUsual && !amount ? { dosage } : {};
}

export const toItemForm = (item: EditorItemView | undefined, language: Language): ItemFormData => ({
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
  seeded: item ? seededIn(item) : {},
});

/**
 * Defaults follow the name and never overwrite what was typed: on the way to "Magnesium glycinate"
 * the name passes "Magnesium", whose dose must not stay behind.
 */
export function withName(form: ItemFormData, name: string): ItemFormData {
  const typed = (field: DoseField) => (field in form.seeded ? '' : form[field]);
  const dose = { amount: typed('amount'), unit: typed('unit'), dosage: typed('dosage') };
  const usual = usualDose(name, form.language);
  const seeded = DOSE_FIELDS.some((field) => usual[field] && dose[field]) ? {} : usual;
  return withoutDoubleDose({ ...form, name, ...dose, ...seeded, seeded });
}

export function withTyped(form: ItemFormData, field: DoseField, text: string): ItemFormData {
  // Whoever counts "2 scoops" has taken over the scoops.
  const seeded = field in form.seeded ? {} : form.seeded;
  return withoutDoubleDose({ ...form, [field]: text, seeded });
}

/** Beside "2 capsules" or "5 g", the usual daily dose would become that of each of them. */
function withoutDoubleDose(form: ItemFormData): ItemFormData {
  const { dosage } = form.seeded;
  const isReplaced = form.dosage !== '' && form.dosage !== dosage;
  if (dosage === undefined || isReplaced) return form;
  const isOnePiece =
    parseAmountInput(form.amount, form.language) === 1 &&
    (!form.unit || SUPPLEMENT_COUNT_UNITS.has(parseUnitInput(form.unit)));
  return { ...form, dosage: !form.amount.trim() || isOnePiece ? dosage : '' };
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
    ...((form.rruleString || stored) && { rrule_string: form.rruleString }),
    ...(mode === 'plan' && {
      scheduled_times: normalizeTimes(form.scheduledTimes),
      category: form.category.trim() || null,
    }),
  };
}

/** Doses come every day whatever days a daily rule names, and on each of the weekdays of a monthly one. */
const UNREAD_BY_PHONES =
  /;(BYSETPOS|WKST)=[^;]*|(?<=DAILY.*);BY[^;]*|(?<=WEEKLY.*);BYM[^;]*|(?<=MONTHLY.*);BYMONTH=[^;]*/gi;

/** The rule as the clients' apps read it. Without one and dates of its own, an item is due every day. */
export const repeatsOf = (rule: string | null, fixedDates = ''): string =>
  rule?.trim().replace(UNREAD_BY_PHONES, '') || (fixedDates ? '' : 'FREQ=DAILY');

export function scheduleSummary(
  t: TFunction,
  rule: string | null,
  fixedDates = '',
  ...days: PlanDays
): string {
  const repeats = repeatsOf(rule, fixedDates);
  return joinFacts(repeats && describeRule(repeats, t, ...days), fixedDates);
}
