/*
 * Describes the library of nutrition templates: its table, row mapper, order by name, icon and
 * editor tab.
 */
import { toTemplateListItem } from './nutrition-records';

export const NUTRITION_LIBRARY = {
  kind: 'nutrition',
  table: 'nutritionTemplates',
  mapItem: toTemplateListItem,
  order: { orderBy: 'name', orderDir: 'ASC' },
  words: 'nutrition',
  icon: 'carrot',
  editorTab: 'nutrition-template',
} as const;
