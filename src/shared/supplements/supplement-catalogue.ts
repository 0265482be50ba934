/** Input aids for an item. They only save typing: every field takes free text as well. */
import type { SupplementUnit } from './units';

/**
 * What a form can fill in once a name from the table is chosen. It is built below from the first
 * place of a row, so a row with null there gives no such object.
 */
export interface SupplementDosageDefault {
  /** As it would be typed, with a decimal point. */
  readonly amount: string;
  /**
   * The key from the unit table, not a word in one language: a row says 'capsules', which
   * parseUnitInput also returns for "Kapsel". A key that the unit table lacks fails the type
   * check.
   */
  readonly unit: SupplementUnit;
}

/**
 * The dose keeps its place even when there is none: null has to stand there, since what follows is
 * read as search terms. `[null, 'Kalium']` means no default and one term, while `[['40', 'mcg']]`
 * means a default and no terms.
 */
type Supplement = readonly [
  /** A common maintenance amount for adults: a starting point that the trainer sees before saving. */
  usualDose: readonly [amount: string, unit: SupplementUnit] | null,
  /**
   * German ones, without those that the name already holds. The search folds no umlauts, so both
   * spellings are listed.
   */
  ...searchTerms: string[],
];

/** By how often they come up, which also breaks ties in a search. */
const SUPPLEMENTS: Readonly<Record<string, Supplement>> = {
  'Vitamin D3': [['20', 'mcg'], 'Cholecalciferol'],
  'Vitamin D3 + K2': [null],
  'Vitamin K2': [['75', 'mcg'], 'Menachinon'],
  'Vitamin C': [['200', 'mg'], 'Ascorbinsäure', 'Ascorbinsaeure'],
  'Vitamin B12': [['25', 'mcg'], 'Cobalamin'],
  'Vitamin B6': [['1.6', 'mg'], 'Pyridoxin'],
  'Vitamin B complex': [['1', 'capsules'], 'Vitamin B Komplex', 'B-Komplex'],
  'Vitamin A': [['700', 'mcg'], 'Retinol'],
  'Vitamin E': [['12', 'mg'], 'Tocopherol'],
  'Folate (B9)': [['400', 'mcg'], 'Folsäure', 'Folsaeure', 'Vitamin B9'],
  Biotin: [['40', 'mcg']],
  'Niacin (B3)': [['16', 'mg'], 'Vitamin B3'],
  'Thiamine (B1)': [['1.2', 'mg'], 'Vitamin B1'],
  'Riboflavin (B2)': [['1.4', 'mg'], 'Vitamin B2'],
  'Pantothenic acid (B5)': [['5', 'mg'], 'Pantothensäure', 'Pantothensaeure', 'Vitamin B5'],
  Multivitamin: [['1', 'tablets']],
  Magnesium: [['250', 'mg']],
  'Magnesium glycinate': [['200', 'mg'], 'Magnesiumglycinat', 'Magnesiumbisglycinat'],
  'Magnesium citrate': [['200', 'mg'], 'Magnesiumcitrat'],
  'Magnesium L-threonate': [null],
  Zinc: [['10', 'mg'], 'Zink'],
  Iron: [['14', 'mg'], 'Eisen'],
  Calcium: [['500', 'mg'], 'Kalzium'],
  Potassium: [null, 'Kalium'],
  Selenium: [['55', 'mcg']],
  Copper: [['1', 'mg'], 'Kupfer'],
  Iodine: [['150', 'mcg'], 'Jod'],
  Chromium: [['40', 'mcg']],
  Manganese: [['2', 'mg']],
  'Omega-3 (fish oil)': [['1000', 'mg'], 'Fischöl', 'Fischoel'],
  'Omega-3 (algae)': [['500', 'mg'], 'Algenöl', 'Algenoel'],
  'Krill oil': [['500', 'mg'], 'Krillöl', 'Krilloel'],
  'Cod liver oil': [null, 'Lebertran'],
  'MCT oil': [['1', 'tsp'], 'MCT-Öl', 'MCT-Oel'],
  'Evening primrose oil': [null, 'Nachtkerzenöl', 'Nachtkerzenoel'],
  'Whey protein': [['1', 'scoops'], 'Molkenprotein', 'Eiweißpulver'],
  'Casein protein': [['1', 'scoops'], 'Kasein'],
  'Plant protein': [['1', 'scoops'], 'Pflanzenprotein', 'Erbsenprotein'],
  'Collagen peptides': [['10', 'g'], 'Kollagen', 'Kollagenpeptide'],
  BCAAs: [['5', 'g']],
  EAAs: [['10', 'g']],
  'Creatine monohydrate': [['3', 'g'], 'Kreatin', 'Kreatinmonohydrat', 'Creatinmonohydrat'],
  'L-Glutamine': [['5', 'g']],
  'L-Carnitine': [['1', 'g'], 'Karnitin'],
  'L-Theanine': [['100', 'mg']],
  'L-Tyrosine': [['500', 'mg']],
  Taurine: [['1', 'g']],
  'Beta-alanine': [['3.2', 'g']],
  'Citrulline malate': [['6', 'g'], 'Citrullinmalat'],
  Glycine: [['3', 'g']],
  Caffeine: [['100', 'mg'], 'Koffein'],
  'Pre-workout': [null, 'Booster'],
  Electrolytes: [['1', 'sachets'], 'Elektrolyte'],
  'Beetroot powder': [['5', 'g'], 'Rote Bete'],
  Cordyceps: [null],
  Ashwagandha: [['300', 'mg'], 'Schlafbeere'],
  Rhodiola: [['200', 'mg'], 'Rosenwurz'],
  Ginseng: [null],
  'Turmeric / Curcumin': [null, 'Kurkuma', 'Kurkumin', 'Curcuma'],
  Ginger: [null, 'Ingwer'],
  'Garlic extract': [null, 'Knoblauch'],
  'Milk thistle': [null, 'Mariendistel'],
  'Ginkgo biloba': [null],
  "Lion's mane": [null, 'Igelstachelbart'],
  Reishi: [null],
  Probiotics: [['10', 'billion CFU'], 'Probiotika'],
  Prebiotics: [null, 'Präbiotika', 'Praebiotika'],
  'Digestive enzymes': [null, 'Verdauungsenzyme'],
  'Psyllium husk': [['5', 'g'], 'Flohsamenschalen', 'Ballaststoffe'],
  Inulin: [['5', 'g'], 'Ballaststoffe'],
  'Betaine HCl': [null],
  Melatonin: [['1', 'mg']],
  'Magnesium threonate': [null],
  GABA: [null],
  'Valerian root': [null, 'Baldrian'],
  Glucosamine: [['1500', 'mg'], 'Glukosamin'],
  Chondroitin: [null],
  MSM: [null],
  'Hyaluronic acid': [null, 'Hyaluronsäure', 'Hyaluronsaeure'],
  Boron: [null],
  CoQ10: [['100', 'mg'], 'Coenzym Q10'],
  Ubiquinol: [null],
  'Alpha-lipoic acid': [null, 'Alpha-Liponsäure', 'Alpha-Liponsaeure'],
  'NAC (N-acetyl cysteine)': [null],
  Quercetin: [null],
  Resveratrol: [null],
  Spirulina: [['3', 'g']],
  Chlorella: [null],
  'Green tea extract': [null, 'Grüntee', 'Gruentee'],
  Berberine: [null],
  Inositol: [null],
  'Saw palmetto': [null, 'Sägepalme', 'Saegepalme'],
  Nattokinase: [null],
  Serrapeptase: [null],
  Pycnogenol: [null, 'Kiefernrindenextrakt'],
};

/**
 * Pairs of name and row, in the order of the table, read by both lookups below. JavaScript keeps
 * that order for text keys, but a name made of digits alone would move to the front.
 */
const ENTRIES = Object.entries(SUPPLEMENTS);

/**
 * Rows without a usual dose are suggested, too. The order is that of the table, so moving a row
 * there also moves its suggestion.
 */
export const SUPPLEMENT_NAME_SUGGESTIONS: readonly string[] = Object.keys(SUPPLEMENTS);

/**
 * Keyed by the exact name in the table, not by a search term. 'Vitamin D3' gives `{ amount: '20',
 * unit: 'mcg' }`. 'Ginger' has null for its dose, so the flatMap drops it and a lookup finds
 * undefined, which the declared type does not tell; callers have to expect it.
 */
export const SUPPLEMENT_DOSAGE_DEFAULTS: Readonly<Record<string, SupplementDosageDefault>> =
  Object.fromEntries(
    ENTRIES.flatMap(([name, [dose]]) => (dose ? [[name, { amount: dose[0], unit: dose[1] }]] : [])),
  );

/**
 * The empty place before `...terms` skips the dose. Unlike the defaults above, each name of the
 * table has an entry here: 'Zinc' gives `['Zink']`, and 'Biotin', which has no terms, gives an
 * empty list rather than undefined. A test compares the terms with their name regardless of case
 * and fails for one that the name contains.
 */
export const SUPPLEMENT_SEARCH_ALIASES: Readonly<Record<string, readonly string[]>> =
  Object.fromEntries(ENTRIES.map(([name, [, ...terms]]) => [name, terms]));
