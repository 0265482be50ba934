/*
 * Holds the labels of categories and roles, English first, then German. The nesting forms the
 * translation key, so `categoryLabel` finds `warm_up` under `workouts.taxonomy.category.warm_up`;
 * renaming a level here breaks that lookup.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  workouts: {
    taxonomy: {
      category: {
        strength: ['Strength', 'Kraft'],
        power: ['Power', 'Schnellkraft'],
        conditioning: ['Conditioning', 'Ausdauer'],
        mobility: ['Mobility', 'Beweglichkeit'],
        stability: ['Stability', 'Stabilität'],
        rehab: ['Rehab', 'Reha'],
        warm_up: ['Warm-up', 'Aufwärmen'],
      },
      role: {
        primary: ['Primary', 'Primär'],
        secondary: ['Secondary', 'Sekundär'],
        stabilizer: ['Stabiliser', 'Stabilisierend'],
      },
    },
  },
} satisfies Words;
