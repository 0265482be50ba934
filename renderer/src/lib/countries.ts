export interface CountryOption {
  /** ISO 3166-1 alpha-2. */
  readonly code: string;
  readonly name: string;
}

/** Regions that have a code and a name, but no telephones of their own. */
const NOT_A_COUNTRY = new Set(['EU', 'EZ', 'UN', 'QO', 'XA', 'XB', 'ZZ']);

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

/** By locale: 676 look-ups and a sort are made once. */
const cache = new Map<string, readonly CountryOption[]>();

/** Every country by its name in that language, in English for a language without names. */
export function countryOptions(locale: string): readonly CountryOption[] {
  const known = cache.get(locale);
  if (known) return known;
  const language = isSupported(locale) ? locale : 'en';
  const names = new Intl.DisplayNames([language], { type: 'region', fallback: 'none' });
  const { compare } = new Intl.Collator(language);
  const countries = LETTERS.flatMap((first) => LETTERS.map((second) => first + second))
    .filter((code) => !NOT_A_COUNTRY.has(code) && !isWithdrawn(code))
    .flatMap((code) => {
      const name = names.of(code);
      return name && name !== code ? [{ code, name }] : [];
    })
    .sort((a, b) => compare(a.name, b.name));
  cache.set(locale, countries);
  return countries;
}

function isSupported(locale: string): boolean {
  try {
    return Intl.DisplayNames.supportedLocalesOf([locale]).length > 0;
  } catch {
    return false; // no language tag at all
  }
}

/** A withdrawn code has its successor's name: the country would appear there twice. */
const isWithdrawn = (code: string) => new Intl.Locale(`und-${code}`).region !== code;

/** The name of a code; the code itself when it has none. */
export function countryName(code: string, locale: string): string {
  const wanted = code.trim().toUpperCase();
  return countryOptions(locale).find((country) => country.code === wanted)?.name ?? wanted;
}

export const isCountryCode = (value: string): boolean => /^[a-z]{2}$/i.test(value.trim());
