import type { PageFilter } from '@shared/mirror/page-query';
import { dateColumnUpperBound } from '../date-filter';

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

/** A row and those that keep its past: they have the end of their ids in common. */
export const whereFormOf = (id: string): PageFilter => ({
  ...whereEquals('id', id.slice(-12)),
  op: 'endsWith',
});

export const whereMissing = (field: string): PageFilter => ({ field, type: 'text', op: 'isNull' });

/** A query with it sees deleted rows, and no others. */
export const whereDeleted: PageFilter = { field: 'deleted_at', type: 'date', op: 'isNotNull' };

/** Both days are included, whether a row stores a bare day or that day's midnight. */
export const whereDays = (field: string, from?: string, to?: string): PageFilter[] => [
  ...(from ? [{ field, type: 'date', op: 'gte', value: from } as const] : []),
  ...(to ? [{ field, type: 'date', op: 'lte', value: dateColumnUpperBound(to) } as const] : []),
];
