/*
 * Maps stored task templates to list items, with defaults for missing columns and the row kept
 * alongside, and describes their library by table, mapper and order.
 */
import type { TableRow } from '@shared/sdk/table-row';

export const toTaskTemplateListItem = (row: TableRow<'task_templates'>) => ({
  id: row.id,
  name: row.name ?? '',
  description: row.description ?? '',
  category: row.category ?? null,
  usageCount: row.usage_count ?? 0,
  row,
});
export type TaskTemplateListItem = ReturnType<typeof toTaskTemplateListItem>;

export const TASK_LIBRARY = {
  kind: 'task',
  table: 'taskTemplates',
  mapItem: toTaskTemplateListItem,
  order: { orderBy: 'name', orderDir: 'ASC' },
} as const;
