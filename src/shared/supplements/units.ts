/** In which units a supplement is taken, and how people write them. */
import { isText } from '../core/guards';
import type { Language } from '../text/language';

type Forms = readonly [singular: string, plural: string];
type UnitForms = Readonly<Record<Language, Forms>>;

const invariant = (en: string, de = en): UnitForms => ({ en: [en, en], de: [de, de] });

export const SUPPLEMENT_UNIT_FORMS = {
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
} satisfies Readonly<Record<string, UnitForms>>;

export type SupplementUnit = keyof typeof SUPPLEMENT_UNIT_FORMS;

/** They only save typing: the field takes any other text as well. */
export const SUPPLEMENT_UNIT_SUGGESTIONS = Object.keys(
  SUPPLEMENT_UNIT_FORMS,
) as readonly SupplementUnit[];

const MEASURES: readonly string[] = ['mg', 'mcg', 'g', 'IU', 'ml', 'billion CFU'];

export const SUPPLEMENT_COUNT_UNITS: ReadonlySet<string> = new Set(
  SUPPLEMENT_UNIT_SUGGESTIONS.filter((unit) => !MEASURES.includes(unit)),
);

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

interface Dose {
  readonly amount?: unknown;
  readonly unit?: unknown;
  readonly dosage?: unknown;
}

/** The strength of one piece reads as a second dose beside an amount that counts no pieces. */
export const isDosedTwice = ({ amount, unit, dosage }: Dose): boolean =>
  Boolean(amount && dosage) &&
  (!isText(unit) || !unit.trim() || MEASURES.includes(parseUnitInput(unit)));
