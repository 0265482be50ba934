/** An item's dose in one line. Clients read the same line in their app, so it must not drift. */

import { SUPPLEMENT_UNIT_FORMS } from '@shared/supplements/units';
import { type Language, languageOf } from '@shared/text/language';
import { parseInputNumber } from '@/lib/format';

const FORMS_BY_UNIT = new Map(Object.entries(SUPPLEMENT_UNIT_FORMS));

export const doseLanguage = (code?: string | null): Language => languageOf(code ?? '');

/** The form writes its amounts in its own language, where 1.125 is a fraction in English. */
export function parseAmountInput(text: string, language: Language): number | undefined {
  const amount = parseInputNumber(text, {}, language === 'de' ? '.' : ',') ?? -1;
  return amount >= 0 ? amount : undefined;
}

export const formatAmountInput = (amount: number, language: Language): string =>
  language === 'de' ? String(amount).replace('.', ',') : String(amount);

export const supplementUnitLabel = (unit: string, amount: number, language: Language): string =>
  FORMS_BY_UNIT.get(unit.trim())?.[language][amount === 1 ? 0 : 1] ?? unit.trim();

/** A stored unit as its field shows it. Whatever is no suggestion stays as typed. */
export const unitInputText = (unit: string, language: Language): string =>
  FORMS_BY_UNIT.get(unit)?.[language][1] ?? unit;

interface Dosed {
  readonly amount?: number | null;
  readonly unit?: string | null;
  readonly dosage?: string | null;
}

/** `primary` is the count, `secondary` the active dose. A count is never read out of the dose text. */
export function supplementDoseLine({ amount, unit, dosage }: Dosed, language: Language) {
  const primary =
    typeof amount === 'number'
      ? `${formatAmountInput(amount, language)} ${supplementUnitLabel(unit ?? '', amount, language)}`.trim()
      : null;
  const secondary = dosage?.trim() || null;
  const both = language === 'de' ? `${primary} à ${secondary}` : `${primary} (${secondary} each)`;
  return { line: primary && secondary ? both : (primary ?? secondary), primary, secondary };
}
