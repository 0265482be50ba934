import type { Words } from '@/i18n/catalogue';

export const words = {
  settings: {
    theme: {
      label: ['Theme', 'Design'],
      dark: ['Dark', 'Dunkel'],
      light: ['Light', 'Hell'],
      system: ['System', 'System'],
    },
    languageLabel: ['Language', 'Sprache'],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    profileSettingsPage: typeof words;
  }
}
