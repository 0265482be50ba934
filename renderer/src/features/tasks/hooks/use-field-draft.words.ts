import type { Words } from '@/i18n/catalogue';

export const words = {
  fieldDraft: {
    refused: ['Not saved. {{reason}}.', 'Nicht gespeichert. {{reason}}.'],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    useFieldDraft: typeof words;
  }
}
