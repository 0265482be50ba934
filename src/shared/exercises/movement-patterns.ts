/*
 * Holds the known movement patterns with their labels, and checks or labels a stored pattern
 * against them. The list is the single source: the type, the guard and the labels all derive from
 * it, so a new entry reaches all three.
 */
import { languageOf } from '../text/language';
import { titleCaseKey } from '../text/title-case-key';

/** In the order of the filter panel. */
export const MOVEMENT_PATTERNS = [
  { key: 'squat', en: 'Squat', de: 'Kniebeuge' },
  { key: 'hinge', en: 'Hinge', de: 'Hüftbeuge' },
  { key: 'lunge', en: 'Lunge', de: 'Ausfallschritt' },
  { key: 'horizontal_push', en: 'Horizontal push', de: 'Horizontal drücken' },
  { key: 'vertical_push', en: 'Vertical push', de: 'Vertikal drücken' },
  { key: 'horizontal_pull', en: 'Horizontal pull', de: 'Horizontal ziehen' },
  { key: 'vertical_pull', en: 'Vertical pull', de: 'Vertikal ziehen' },
  { key: 'carry', en: 'Carry', de: 'Tragen' },
  { key: 'rotation', en: 'Rotation', de: 'Rotation' },
  { key: 'core', en: 'Core', de: 'Rumpfstabilität' },
  { key: 'isolation', en: 'Isolation', de: 'Isolation' },
  { key: 'jump', en: 'Jump', de: 'Sprung' },
  { key: 'locomotion', en: 'Locomotion', de: 'Fortbewegung' },
] as const;

export type MovementPattern = (typeof MOVEMENT_PATTERNS)[number]['key'];

/**
 * Accepts anything, so a raw column value or null can be passed. Keys are compared exactly,
 * including case.
 */
const find = (key: unknown) => MOVEMENT_PATTERNS.find((entry) => entry.key === key);

export const isMovementPattern = (key: unknown): key is MovementPattern => find(key) !== undefined;

/**
 * A pattern outside the list still gets a label, made from its key.
 */
export const movementPatternLabel = (pattern: string, language: string): string =>
  find(pattern)?.[languageOf(language)] ?? titleCaseKey(pattern);
