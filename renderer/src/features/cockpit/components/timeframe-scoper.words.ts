/*
 * Holds the English and German labels of the timeframe controls, where the rolling presets' values
 * serve as keys and `day` is filled in by the caller.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  clients: {
    cockpit: {
      timeframe: {
        '7d': ['7 days', '7 Tage'],
        '4w': ['4 weeks', '4 Wochen'],
        '3m': ['3 months', '3 Monate'],
        phase: ['Phase', 'Phase'],
        custom: ['Custom', 'Zeitraum'],
        from: ['from {{day}}', 'ab {{day}}'],
        notStarted: ['Not started yet', 'Noch nicht begonnen'],
        notKnownYet: ['Not known yet', 'Noch nicht bekannt'],
      },
    },
  },
} satisfies Words;
