/*
 * Turns the plain profiles into the catalogue that the feature works with, adding German names,
 * search terms and two derived flags. It is built and sorted once, when the module loads, and the
 * functions below read from those lists. Searching and matching are kept apart on purpose of the
 * data: search looks for parts of words in all terms, while matching takes a whole name and looks
 * at `aliases` alone.
 */
import {
  REFERENCE_PROFILES,
  type ReferenceNote,
  type ReferenceProfile,
} from './reference-profiles';
import { GERMAN_NAMES, TERMS_BY_FORMULATION, TERMS_BY_ID } from './reference-terms';

export interface MedicationReference extends ReferenceProfile {
  readonly nameDe: string;
  /**
   * Compared with a name in lower case, so an alias with a capital letter would never match.
   */
  readonly aliases: readonly string[];
  /**
   * Terms for the search alone. They may be as broad as "retard", because they never map an item
   * by themselves.
   */
  readonly searchAliases: readonly string[];
  /** Only for a value that was seen in its primary source. */
  readonly evidence?: 'productInformation' | 'humanStudy';
  /**
   * Either false or absent, so test for `false`: a missing value does not mean that the
   * concentration is unknown.
   */
  readonly concentrationSupported?: false;
}

/** With any of these, dose × F / V is not the concentration of the active substance. */
const NO_CONCENTRATION: readonly ReferenceNote[] = ['salt', 'release', 'effectiveAccumulation'];

/**
 * A name without a German entry stays as it is.
 */
export const germanReferenceName = ({ name }: ReferenceProfile): string =>
  GERMAN_NAMES[name] ?? name;

/**
 * Collects the German name, the terms of this one id and those of each pattern that fits the
 * formulation. The patterns are shared by all profiles, so they must not have the `g` flag, with
 * which `test` remembers its position between calls.
 */
export const referenceDiscoveryTerms = (profile: ReferenceProfile): string[] => [
  germanReferenceName(profile),
  ...(TERMS_BY_ID[profile.id] ?? []),
  ...TERMS_BY_FORMULATION.flatMap(([word, terms]) => (word.test(profile.formulation) ? terms : [])),
];

/**
 * A condition that fails spreads `false` or `undefined`, which adds no property, so the optional
 * fields are absent rather than set to undefined. A primary value is `humanStudy` if its notes
 * include `studySpecific`, else `productInformation`.
 */
export const MEDICATION_REFERENCES = REFERENCE_PROFILES.map(
  (profile): MedicationReference => ({
    ...profile,
    aliases: profile.aliases ?? [],
    nameDe: germanReferenceName(profile),
    searchAliases: referenceDiscoveryTerms(profile),
    ...(profile.checked === 'primary' && {
      evidence: profile.notes?.includes('studySpecific') ? 'humanStudy' : 'productInformation',
    }),
    ...(profile.notes?.some((note) => NO_CONCENTRATION.includes(note)) && {
      concentrationSupported: false,
    }),
  }),
);

/**
 * `toSorted` returns a copy and leaves the catalogue in its own order. The formulation decides
 * between entries of the same name. `compare` can be taken out of the collator because it is
 * already bound to it.
 */
function sortedBy(name: 'name' | 'nameDe', locale: string): readonly MedicationReference[] {
  const { compare } = new Intl.Collator(locale);
  return MEDICATION_REFERENCES.toSorted(
    (a, b) => compare(a[name], b[name]) || compare(a.formulation, b.formulation),
  );
}

export const SORTED_MEDICATION_REFERENCES = sortedBy('name', 'en');
const SORTED_IN_GERMAN = sortedBy('nameDe', 'de');

/**
 * The prefix test also covers regional codes such as `de-AT`.
 */
export const referenceName = ({ name, nameDe }: MedicationReference, language: string): string =>
  language.startsWith('de') ? nameDe : name;

/** The selected one stays in the list, whatever is searched for. */
export function medicationReferenceOptions(
  query: string,
  selectedId: string,
  language = 'en',
): MedicationReference[] {
  // An empty query gives one empty term, which every text contains, so the whole list is offered.
  const terms = query.trim().toLowerCase().split(/\s+/);
  const sorted = language.startsWith('de') ? SORTED_IN_GERMAN : SORTED_MEDICATION_REFERENCES;
  // All terms must occur, in any order and also inside words. The text holds the German name too,
  // by way of `searchAliases`, so both names are found in either language; the language decides
  // just the order.
  return sorted.filter(({ id, name, formulation, aliases, searchAliases }) => {
    const text = [name, formulation, ...aliases, ...searchAliases].join(' ').toLowerCase();
    return id === selectedId || terms.every((term) => text.includes(term));
  });
}

/**
 * Finds the reference for a product name without asking the user. The entire name must equal an
 * alias, so "Caffeine + Taurine" is not mapped to one of its parts.
 */
export function matchMedicationReference(name: string): MedicationReference | null {
  const wanted = name.trim().toLowerCase();
  // Taking a second hit tells an ambiguous alias from a unique one. If two formulations share an
  // alias, the result is null and the choice is left to the user.
  const [match = null, second] = MEDICATION_REFERENCES.filter(({ aliases }) =>
    aliases.includes(wanted),
  );
  return second ? null : match;
}

export const referenceById = (id: string): MedicationReference | null =>
  MEDICATION_REFERENCES.find((reference) => reference.id === id) ?? null;
