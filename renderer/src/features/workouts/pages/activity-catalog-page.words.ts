/*
 * Holds the page's title, English then German, and adds it to the catalogue's types.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  workouts: { activityCatalog: { title: ['Activities', 'Aktivitäten'] } },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    activityCatalogPage: typeof words;
  }
}
