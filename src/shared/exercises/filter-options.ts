/*
 * Builds the options that the filter panel offers, by joining a bilingual catalogue with the hit
 * counts and the current selection. The three exported functions differ in their catalogue and
 * share `visibleOptions`, which keeps the catalogue's order and hides values that have no hits and
 * aren't selected. The source section differs in having an entry for everything.
 */
import { languageOf } from '../text/language';
import { EQUIPMENT_CLASSES } from './equipment-classes';
import { EXERCISE_SOURCES } from './filter';
import { MOVEMENT_PATTERNS } from './movement-patterns';
import type { Counts } from './panel-counts';

/** The sections of the filter panel, in order. */
export const EXERCISE_FILTER_DIMENSIONS = [
  { key: 'muscles', en: 'Muscles', de: 'Muskeln' },
  { key: 'gear', en: 'Equipment', de: 'Womit' },
  { key: 'movement', en: 'Movement', de: 'Bewegung' },
  { key: 'source', en: 'Source', de: 'Quelle' },
] as const;

export interface FilterOption<Key extends string = string> {
  readonly key: Key;
  readonly label: string;
  readonly count: number;
}

/** A selected value stays, even without hits: otherwise it could not be switched off here. */
function visibleOptions<Key extends string>(
  catalogue: readonly { readonly key: Key; readonly en: string; readonly de: string }[],
  counts: Counts,
  selected: readonly string[],
  language: string,
): FilterOption<Key>[] {
  // A key missing from the counts has zero hits.
  return catalogue
    .map(({ key, ...labels }) => ({
      key,
      label: labels[languageOf(language)],
      count: counts[key] ?? 0,
    }))
    .filter(({ key, count }) => count > 0 || selected.includes(key));
}

export const visibleGearOptions = (counts: Counts, selected: readonly string[], language: string) =>
  visibleOptions(EQUIPMENT_CLASSES, counts, selected, language);

export const visibleMovementOptions = (
  counts: Counts,
  selected: readonly string[],
  language: string,
) => visibleOptions(MOVEMENT_PATTERNS, counts, selected, language);

/**
 * Passing `all` as selected keeps that entry even at a total of 0. The total is handed in because
 * exercises of no source appear in none of the other counts.
 */
export const visibleSourceOptions = (
  counts: Counts,
  selected: string,
  language: string,
  total: number,
) => visibleOptions(EXERCISE_SOURCES, { ...counts, all: total }, [selected, 'all'], language);
