/*
 * Chart texts as pairs of English and German, checked against `Words` without widening their type.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  charts: {
    cohort: ['Cohort', 'Kohorte'],
    noCohortData: ['No cohort data', 'Keine Kohortendaten'],
    notEnoughData: ['Not enough data', 'Zu wenige Daten'],
    needMoreAxes: ['Need 3+ axes', 'Mindestens 3 Achsen nötig'],
  },
} satisfies Words;
