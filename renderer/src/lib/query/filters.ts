import type { PageFilter } from '@shared/mirror/page-query';

/** An unknown id matches no row. */
export const whereEquals = (field: string, value: string | null | undefined): PageFilter => ({
  field,
  type: 'text',
  op: 'eq',
  value: value ?? '',
});

export const whereIn = (field: string, value: readonly string[]): PageFilter => ({
  field,
  type: 'text',
  op: 'in',
  value,
});
