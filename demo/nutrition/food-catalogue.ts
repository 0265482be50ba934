/** An invented food catalogue: staples for every market, and packaged products for two. */
import { createHash } from 'node:crypto';
import type { FoodPortion, FoodProduct } from '@shared/nutrition/food-product';
import { caloriesFromMacros } from '@shared/nutrition/macro-energy';

/**
 * The search sends out the product alone. Alias and market stay beside it, for matching and for
 * filtering by country.
 */
export interface CatalogueFood {
  readonly product: FoodProduct;
  /** Found by the search, never shown. */
  readonly alias: string;
  /** Null for a food of every market. */
  readonly market: string | null;
}

/** German name, English name, protein, carbohydrates, fat and fibre per 100, and a portion. */
const STAPLES = {
  Getreide: `Haferflocken|rolled oats|13.5 58.7 7 10|bowl 50
    Basmatireis, trocken|basmati rice|8.5 77.6 0.9 1.4|portion 70
    Vollkornreis, trocken|brown rice|7.8 74 2.2 3.5|portion 70
    Vollkornnudeln, trocken|wholemeal pasta|13 64 2.5 9|portion 90
    Couscous, trocken|couscous|12 70 1.8 5|portion 70
    Quinoa, trocken|quinoa|14 58.5 6 7|portion 60
    Vollkornbrot|wholemeal bread|7.3 38.7 1.2 8.1|slice 50
    Knäckebrot|crispbread|10 63 1.7 16|slice 12
    Reiswaffeln|rice cakes|8 80 3 3|piece 8`,
  'Fleisch und Fisch': `Hähnchenbrust, roh|chicken breast|23 0 1.6 0|portion 150
    Putenbrust, roh|turkey breast|24 0 1 0|portion 150
    Rinderhack, mager|lean minced beef|21 0 5 0|portion 125
    Kochschinken|ham|20 1 3 0|slice 25
    Lachsfilet|salmon|20 0 13 0|portion 125
    Kabeljau|cod|17.7 0 0.7 0|portion 150
    Thunfisch im eigenen Saft|tuna|25 0 1 0|portion 130
    Garnelen|prawns|18.6 0.7 1.4 0|portion 100`,
  'Milch und Ei': `Hühnerei|egg|12.5 0.7 10 0|piece 53
    Skyr, natur|skyr|11 4 0.2 0|cup 150
    Magerquark|low-fat quark|12 4 0.3 0|cup 250
    Griechischer Joghurt|greek yoghurt|4.5 4 10 0|cup 150
    Hüttenkäse|cottage cheese|12.5 2 4 0|cup 200
    Feta|feta|17 0.5 23 0|portion 50
    Halloumi|halloumi|21 2 25 0|slice 40
    Gouda|gouda|24 0 29 0|slice 30`,
  Hülsenfrüchte: `Rote Linsen, trocken|red lentils|25 50 1.5 12|portion 70
    Kichererbsen, gegart|chickpeas|7 16 2.6 6|portion 130
    Kidneybohnen, gegart|kidney beans|8 14 0.6 7|portion 125
    Tofu, natur|tofu|14 1 8 1|portion 150
    Hummus|hummus|7 11 22 5|spoon 20`,
  Gemüse: `Brokkoli|broccoli|2.8 4 0.4 2.6|portion 200
    Blattspinat|spinach|2.8 0.6 0.3 2.6|portion 100
    Paprika, rot|red pepper|1.3 6.4 0.5 3.6|piece 150
    Tomaten|tomatoes|1 2.6 0.2 1.2|piece 90
    Gurke|cucumber|0.6 1.8 0.2 0.9|portion 150
    Karotten|carrots|0.9 6.8 0.2 3|piece 80
    Zucchini|courgette|2 2.3 0.3 1.1|piece 200
    Zwiebel|onion|1.2 5 0.3 1.4|piece 70
    Kartoffeln|potatoes|2 15.6 0.1 1.2|piece 90
    Süßkartoffel|sweet potato|1.6 24 0.6 3.1|piece 200`,
  Obst: `Apfel|apple|0.3 14.4 0.1 2|piece 150
    Banane|banana|1.2 20 0.2 2|piece 120
    Heidelbeeren|blueberries|0.7 12 0.3 2.4|bowl 125
    Erdbeeren|strawberries|0.8 5.5 0.4 2|bowl 150
    Orange|orange|1 8.3 0.2 2.2|piece 160
    Ananas|pineapple|0.5 12.4 0.2 1.4|slice 80
    Avocado|avocado|2 1.9 14.7 6.7|piece 140
    Datteln|dates|2 66 0.5 9|piece 8`,
  'Nüsse und Fette': `Mandeln|almonds|22 5.7 53 11|portion 25
    Walnüsse|walnuts|16 6 68 5|portion 25
    Mandelmus|almond butter|21 6.5 56 10|spoon 12
    Erdnussbutter|peanut butter|26 12 49 8|spoon 15
    Chiasamen|chia seeds|17 5 31 34|spoon 10
    Butter|butter|0.7 0.6 83 0|spoon 10`,
  Flüssiges: `Olivenöl|olive oil|0 0 91.5 0|spoon 15
    Milch, 1,5 %|milk|3.4 4.9 1.5 0|glass 200
    Haferdrink|oat drink|0.8 6.5 1.5 0.8|glass 200
    Orangensaft|orange juice|0.7 9 0.2 0.2|glass 200
    Kokosmilch|coconut milk|1.6 2.8 18 0|portion 100`,
};

/**
 * The keys are the portion words that end each line of STAPLES. A word that is missing here raises
 * no error: the portion simply gets empty labels in both languages.
 */
const PORTION_NAMES: Readonly<Record<string, readonly [en: string, de: string]>> = {
  bowl: ['1 bowl', '1 Schale'],
  cup: ['1 pot', '1 Becher'],
  glass: ['1 glass', '1 Glas'],
  piece: ['1 piece', '1 Stück'],
  portion: ['1 portion', '1 Portion'],
  slice: ['1 slice', '1 Scheibe'],
  spoon: ['1 spoonful', '1 Löffel'],
};

/** Each sells every n-th staple. */
const BRANDS = [
  { brand: 'Hofgut Lerchenau', market: 'DE', source: 'openfoodfacts', every: 2, prefix: '200' },
  { brand: 'Kornblick', market: 'DE', source: 'marktkette', every: 2, prefix: '201' },
  { brand: 'Agros Thymari', market: 'CY', source: 'openfoodfacts', every: 2, prefix: '202' },
];

/**
 * Derives the id from the name, so a food keeps its id across restarts and references to it stay
 * valid; renaming a food changes its id. The pattern shapes the hash like a version 4 UUID: it
 * takes 8 and 4 digits, replaces the 13th with a 4 and the 17th with an 8, and drops whatever
 * follows the 32nd.
 */
const idOf = (name: string) =>
  createHash('sha256')
    .update(name)
    .digest('hex')
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-4$3-8$4-$5');

/** All products of a brand share one picture. */
export const PACKET_PICTURES = BRANDS.map(({ brand }, index) => ({
  id: idOf(brand),
  hue: 100 + 115 * index,
}));

/**
 * Turns one line of STAPLES into a food. 'Haferflocken|rolled oats|13.5 58.7 7 10|bowl 50' gives
 * 13.5 g of protein, 58.7 g of carbohydrates, 7 g of fat and 10 g of fibre, with a default portion
 * of 50 g labelled '1 bowl' and '1 Schale'.
 */
function staple(category: string, line: string, index: number): CatalogueFood {
  // Every line after the first in a category carries the indentation of the template string.
  // Without the trim it would become part of the name, so that stapleNamed would not find the food
  // and its id would change.
  const [name = '', alias = '', nutrients = '', portion = ''] = line.trim().split('|');
  // The order of the four numbers is fixed by position alone, so a line with its figures swapped
  // would still be accepted.
  const [protein_g = 0, carbs_g = 0, fat_g = 0, fiber_g = 0] = nutrients.split(' ').map(Number);
  const [label_key = '', amount] = portion.split(' ');
  const [en = '', de = ''] = PORTION_NAMES[label_key] ?? [];
  // The category's name alone decides the unit. Renaming this key in STAPLES without changing it
  // here would turn the drinks and oils into foods measured in grams.
  const unit = category === 'Flüssiges' ? 'ml' : 'g';
  const named: FoodPortion = {
    unit,
    amount: Number(amount),
    label_key,
    j_label_i18n: { en, de },
    is_default: true,
    source: 'curated',
  };
  const grams = { protein_g, carbs_g, fat_g, fiber_g };
  // Fibre adds 2 kcal per gram to what caloriesFromMacros returns, so the 10 g in rolled oats add
  // 20. The computed key yields either serving_size_g or serving_size_ml, holding the amount of
  // the portion.
  const product = {
    id: idOf(name),
    name,
    category,
    source: index % 3 === 2 ? 'usda' : 'curated',
    verified: true,
    energy_kcal: Math.round(caloriesFromMacros(grams) + 2 * fiber_g),
    ...grams,
    [`serving_size_${unit}`]: named.amount,
    micronutrients: { label_unit: unit },
    portions: [named],
  };
  return { product, alias, market: null };
}

/**
 * The index starts again at 0 in each category, so it is the third, sixth and ninth line of each
 * that get 'usda' as their source.
 */
const staples = Object.entries(STAPLES).flatMap(([category, lines]) =>
  lines.split('\n').map((line, index) => staple(category, line, index)),
);

/**
 * Derives the branded products from the finished staples. Here the index runs through the whole
 * list instead of restarting with each category, so inserting a staple shifts which brand sells
 * the later ones and changes their barcodes.
 */
const packaged = BRANDS.flatMap(({ brand, market, source, every, prefix }, offset) =>
  staples.flatMap(({ product: { portions, ...food }, alias }, index): CatalogueFood[] => {
    // The offset of the brand staggers the choice. With `every` at 2, the first and third brand
    // sell the staples at even positions and the second those at odd ones.
    if ((index + offset) % every !== 0) return [];
    // The brand goes into the hash, so a packaged food never shares the id of its staple. A
    // barcode is the three-digit prefix and ten padded digits: index 4 gives 4 * 7919 = 31676,
    // hence '2000000031676'. The image address uses the same hash of the brand as PACKET_PICTURES,
    // and the two must stay in step. The staple's portions are left out, and serve only to choose
    // the packaging unit.
    const product = {
      ...food,
      id: idOf(brand + food.name),
      brand,
      source,
      barcode: prefix + String(index * 7919).padStart(10, '0'),
      image_url: `/api/v1/media/${idOf(brand)}`,
      verified: index % 5 === 0,
      packaging_size:
        portions?.[0]?.unit === 'ml' ? { value: 1, unit: 'l' } : { value: 250, unit: 'g' },
      source_attribution:
        source === 'marktkette' ? { name: 'Marktkette Nord', license: 'CC BY 4.0' } : null,
    };
    return [{ product, alias, market }];
  }),
);

/** Staples first: of two equal matches the search prefers the earlier. */
export const FOOD_CATALOGUE: readonly CatalogueFood[] = [...staples, ...packaged];

/**
 * Looks among the staples only, so a packaged product of the same name is never returned. The name
 * must match in full, including additions such as ', roh'.
 */
export function stapleNamed(name: string): FoodProduct {
  const found = staples.find(({ product }) => product.name === name);
  // Throwing here makes a misspelt name in a menu fail at once, instead of producing a meal with a
  // food missing.
  if (!found) throw new Error(`No staple is called "${name}"`);
  return found.product;
}
