/** An item's dose in one line. Clients read the same line in their app, so it must not drift. */

import { parseInputNumber } from '@/lib/format';
import { SUPPLEMENT_UNIT_SUGGESTIONS, type SupplementUnit } from './supplement-catalogue';

export type DoseLanguage = 'de' | 'en';

type Forms = readonly [singular: string, plural: string];
type UnitForms = Readonly<Record<DoseLanguage, Forms>>;

const invariant = (en: string, de = en): UnitForms => ({ en: [en, en], de: [de, de] });

export const SUPPLEMENT_UNIT_FORMS: Readonly<Record<SupplementUnit, UnitForms>> = {
  mg: invariant('mg'),
  mcg: invariant('mcg', 'µg'),
  g: invariant('g'),
  IU: invariant('IU', 'IE'),
  ml: invariant('ml'),
  drops: { en: ['drop', 'drops'], de: ['Tropfen', 'Tropfen'] },
  capsules: { en: ['capsule', 'capsules'], de: ['Kapsel', 'Kapseln'] },
  tablets: { en: ['tablet', 'tablets'], de: ['Tablette', 'Tabletten'] },
  softgels: { en: ['softgel', 'softgels'], de: ['Weichkapsel', 'Weichkapseln'] },
  gummies: { en: ['gummy', 'gummies'], de: ['Fruchtgummi', 'Fruchtgummis'] },
  scoops: { en: ['scoop', 'scoops'], de: ['Messlöffel', 'Messlöffel'] },
  tsp: invariant('tsp', 'TL'),
  tbsp: invariant('tbsp', 'EL'),
  sprays: { en: ['spray', 'sprays'], de: ['Sprühstoß', 'Sprühstöße'] },
  patches: { en: ['patch', 'patches'], de: ['Pflaster', 'Pflaster'] },
  sachets: { en: ['sachet', 'sachets'], de: ['Beutel', 'Beutel'] },
  'billion CFU': invariant('billion CFU', 'Mrd. KBE'),
};

const FORMS_BY_UNIT = new Map(Object.entries(SUPPLEMENT_UNIT_FORMS));

const MEASURES: readonly string[] = ['mg', 'mcg', 'g', 'IU', 'ml', 'billion CFU'];

export const SUPPLEMENT_COUNT_UNITS: ReadonlySet<string> = new Set(
  SUPPLEMENT_UNIT_SUGGESTIONS.filter((unit) => !MEASURES.includes(unit)),
);

export const doseLanguage = (code?: string | null): DoseLanguage =>
  code?.startsWith('de') ? 'de' : 'en';

/** The form writes its amounts in its own language, where 1.125 is a fraction in English. */
export function parseAmountInput(text: string, language: DoseLanguage): number | undefined {
  const amount = parseInputNumber(text, {}, language === 'de' ? '.' : ',') ?? -1;
  return amount >= 0 ? amount : undefined;
}

export const formatAmountInput = (amount: number, language: DoseLanguage): string =>
  language === 'de' ? String(amount).replace('.', ',') : String(amount);

export const supplementUnitLabel = (unit: string, amount: number, language: DoseLanguage): string =>
  FORMS_BY_UNIT.get(unit.trim())?.[language][amount === 1 ? 0 : 1] ?? unit.trim();

/** A stored unit as its field shows it. Whatever is no suggestion stays as typed. */
export const unitInputText = (unit: string, language: DoseLanguage): string =>
  FORMS_BY_UNIT.get(unit)?.[language][1] ?? unit;

/** How else people write them. */
const FULL_WORDS: Partial<Record<SupplementUnit, readonly string[]>> = {
  mg: ['Milligramm', 'milligram', 'milligrams'],
  mcg: ['Mikrogramm', 'microgram', 'micrograms', 'ug'],
  g: ['Gramm', 'gram', 'grams'],
  IU: ['Internationale Einheit', 'Internationale Einheiten', 'international units'],
  ml: ['Milliliter', 'millilitre', 'millilitres', 'milliliters'],
  tsp: ['Teelöffel', 'teaspoon', 'teaspoons'],
  tbsp: ['Esslöffel', 'tablespoon', 'tablespoons'],
};

/** Compatible forms are one: the micro sign and the Greek letter differ. */
const plainWord = (text: string): string =>
  text.normalize('NFKC').toLowerCase().replace(/[.\s]/g, '');

const UNITS_BY_WORD = new Map(
  SUPPLEMENT_UNIT_SUGGESTIONS.flatMap((unit) => {
    const { de, en } = SUPPLEMENT_UNIT_FORMS[unit];
    return [unit, ...de, ...en, ...(FULL_WORDS[unit] ?? [])].map(
      (word) => [plainWord(word), unit] as const,
    );
  }),
);

/** The unit to store for its name in either language: "Kapsel" would not follow the amount. */
export const parseUnitInput = (text: string): string =>
  UNITS_BY_WORD.get(plainWord(text)) ?? text.trim();

interface Dosed {
  readonly amount?: number | null;
  readonly unit?: string | null;
  readonly dosage?: string | null;
}

/** `primary` is the count, `secondary` the active dose. A count is never read out of the dose text. */
export function supplementDoseLine({ amount, unit, dosage }: Dosed, language: DoseLanguage) {
  const primary =
    typeof amount === 'number'
      ? `${formatAmountInput(amount, language)} ${supplementUnitLabel(unit ?? '', amount, language)}`.trim()
      : null;
  const secondary = dosage?.trim() || null;
  const both = language === 'de' ? `${primary} à ${secondary}` : `${primary} (${secondary} each)`;
  return { line: primary && secondary ? both : (primary ?? secondary), primary, secondary };
}
