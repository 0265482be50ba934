/*
 * Holds the texts for attention factors, their units and their indicators, each as an English and
 * German pair. The functions in `attention-label.ts` look them up by key, so a renamed key or
 * placeholder has to change there too.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * i18next picks `_one` or `_other` from `count`: 1 gives "Tag", 4 gives "Tage". Units without a
 * suffix, such as `percent`, read the same for each number.
 */
export const words = {
  attention: {
    factor: {
      checkinCompletion: ['Check-in completion', 'Check-in-Erfüllung'],
      responseLatency: ['Reply latency', 'Antwortlatenz'],
      contractEnding: ['End of contract', 'Vertragsende'],
      habitGap: ['Habit gap', 'Habit-Lücke'],
      loggingGap: ['Logging gap', 'Erfassungslücke'],
      trainingMiss: ['Missed training', 'Trainingsausfall'],
      weightDrift: ['Weight drift', 'Gewichtsdrift'],
    },
    unit: {
      percent: ['%', '%'],
      minutes: ['min', 'Min.'],
      days_one: ['day', 'Tag'],
      days_other: ['days', 'Tage'],
    },
    indicator: {
      value: ['Measured: {{value}}', 'Gemessen: {{value}}'],
      threshold: ['Threshold: {{threshold}}', 'Schwelle: {{threshold}}'],
      sessions: [
        'Planned sessions completed: {{detail}}',
        'Geplante Einheiten absolviert: {{detail}}',
      ],
      ends: ['Last day: {{date}}', 'Letzter Tag: {{date}}'],
    },
    contractOver_one: ['Over for {{count}} day', 'Seit {{count}} Tag beendet'],
    contractOver_other: ['Over for {{count}} days', 'Seit {{count}} Tagen beendet'],
    measured: ['{{value}}, threshold {{threshold}}', '{{value}}, Schwelle {{threshold}}'],
  },
} satisfies Words;
