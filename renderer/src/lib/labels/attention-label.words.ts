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
    unit: { percent: ['%', '%'], minutes: ['min', 'Min.'], days: ['days', 'Tage'] },
    measured: [
      '{{value, number}} {{unit}}, threshold {{threshold, number}} {{unit}}',
      '{{value, number}} {{unit}}, Schwelle {{threshold, number}} {{unit}}',
    ],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    attentionLabel: typeof words;
  }
}
