const PRODUCT_LINES = [
  'Impact',
  'Instinct',
  'Inspiration',
  'Leverage',
  'Plate Loaded',
  'Human Sport',
  'MTS',
  'Pure Kraft',
  'Resolute',
  'Vitality',
  'Discovery',
];

const PRODUCT_LINE = new RegExp(
  `(?<![\\p{L}\\d])(?:${PRODUCT_LINES.join('|').replaceAll(' ', '\\s+')})(?![\\p{L}\\d])`,
  'giu',
);
const MODEL_NUMBER = /^\d+[a-z]?\s+/i;
const PARENTHESISED_CODE = /\s*\([\p{L}\d\-/.\s]+\)/gu;

/** Trimmed, without blanks and without repeats that differ only in case. */
export function uniqueStrings(texts: readonly string[]): string[] {
  const firstSpellings = new Map<string, string>();
  for (const text of texts.map((untrimmed) => untrimmed.trim())) {
    const key = text.toLowerCase();
    if (text !== '' && !firstSpellings.has(key)) firstSpellings.set(key, text);
  }
  return [...firstSpellings.values()];
}

/** The name of a machine's exercise without its maker, model number and product line. */
export function normalizeExerciseBaseName(
  name: string,
  brandNames: readonly string[] = [],
): string {
  const trimmed = name.trim();
  const brandLengths = uniqueStrings(brandNames)
    .filter((brand) => trimmed.toLowerCase().startsWith(`${brand.toLowerCase()} `))
    .map((brand) => brand.length);
  const baseName = trimmed
    .slice(Math.max(0, ...brandLengths))
    .trimStart()
    .replace(MODEL_NUMBER, '')
    .replace(PARENTHESISED_CODE, '')
    .replace(PRODUCT_LINE, '')
    .replace(/\s{2,}/g, ' ')
    .trim();
  return baseName || trimmed;
}

/** The equipment and brands that tell a variant apart, unless its name says them already. */
export function buildExerciseContextLabel(
  rawName: string,
  displayName: string,
  brandNames: readonly string[],
  equipmentNames: readonly string[],
): string | null {
  const said = [rawName, displayName].map((name) => name.trim().toLowerCase());
  const names = uniqueStrings([...equipmentNames, ...brandNames]);
  return names.filter((name) => !said.includes(name.toLowerCase())).join(' • ') || null;
}
