/*
 * Holds the default headline of the full-size error view, English before German.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  error: {
    somethingWentWrong: ['Something went wrong', 'Etwas ist schiefgelaufen'],
  },
} satisfies Words;
