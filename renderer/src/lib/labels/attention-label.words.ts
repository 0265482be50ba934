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
      value: ['Measured: {{value}} {{unit}}', 'Gemessen: {{value}} {{unit}}'],
      threshold: ['Threshold: {{threshold}} {{unit}}', 'Schwelle: {{threshold}} {{unit}}'],
      sessions: [
        'Planned sessions completed: {{detail}}',
        'Geplante Einheiten absolviert: {{detail}}',
      ],
      ends: ['Ends on {{date}}', 'Endet am {{date}}'],
    },
    measured: [
      '{{value}}, threshold {{threshold}} {{unit}}',
      '{{value}}, Schwelle {{threshold}} {{unit}}',
    ],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    attentionLabel: typeof words;
  }
}
