import type { Words } from '@/i18n/catalogue';

export const words = {
  attention: {
    factor: {
      checkinCompletion: ['Check-in completion', 'Check-in-Erfüllung'],
      responseLatency: ['Reply latency', 'Antwortlatenz'],
      contractEnding: ['Contract ending', 'Vertragsende'],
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
      value: ['Measured: {{value, number}} {{unit}}', 'Gemessen: {{value, number}} {{unit}}'],
      threshold: [
        'Threshold: {{threshold, number}} {{unit}}',
        'Schwelle: {{threshold, number}} {{unit}}',
      ],
      sessions: [
        'Planned sessions completed: {{detail}}',
        'Geplante Einheiten absolviert: {{detail}}',
      ],
      ends: ['Ends on {{date}}', 'Endet am {{date}}'],
    },
    measured: [
      '{{value, number}}, threshold {{threshold, number}} {{unit}}',
      '{{value, number}}, Schwelle {{threshold, number}} {{unit}}',
    ],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    attentionLabel: typeof words;
  }
}
