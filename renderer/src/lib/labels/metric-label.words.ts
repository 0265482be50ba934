/*
 * Supplies English and German metric names that `resolveMetricLabel` asks for once the company's
 * names and the shared catalogue have given none.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Dots in a key become levels here: "workout.rpe" is found as `rpe` under `workout`.
 */
export const words = {
  analytics: {
    /** Only keys that the shared metric catalogue lacks. */
    metricNames: {
      workout: { rpe: ['Training RPE', 'RPE im Training'] },
      engagement: { messages: ['Messages sent', 'Gesendete Nachrichten'] },
      cycle: {
        is_period: ['Period day', 'Periodentag'],
        cycle_day: ['Cycle day', 'Zyklustag'],
        is_fertile_window: ['Fertile window', 'Fruchtbares Fenster'],
      },
      'goal-velocity': ['Goal pace', 'Zieltempo'],
      'communication-frequency': ['Message frequency', 'Nachrichtenhäufigkeit'],
    },
  },
} satisfies Words;
