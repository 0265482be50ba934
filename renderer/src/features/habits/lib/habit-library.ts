/*
 * Describes habit templates to the shared library code: their table, row mapper, order, words and
 * icon.
 */
import { toHabitTemplateListItem } from './habit-records';

export const HABIT_LIBRARY = {
  kind: 'habit',
  table: 'companyHabitTemplates',
  mapItem: toHabitTemplateListItem,
  order: { orderBy: 'name', orderDir: 'ASC' },
  words: 'habits',
  icon: 'check-circle',
  editorTab: 'habit-template',
} as const;
