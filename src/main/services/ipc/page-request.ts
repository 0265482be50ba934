import { asRecord, isRecord, isWhole } from '@shared/core/guards';
import type { PageFilter, PageParams, PageQuery } from '@shared/mirror/page-query';

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
const count = (value: unknown) => (isWhole(value) ? value : undefined);

/** A page's query, with malformed fields removed. */
export function parsePageParams(raw: unknown): PageParams {
  const { offset, limit, search, orderBy, orderDir } = asRecord(raw);
  return {
    offset: count(offset),
    limit: count(limit),
    search: text(search),
    orderBy: text(orderBy),
    orderDir: orderDir === 'ASC' || orderDir === 'DESC' ? orderDir : undefined,
  };
}

/** The query layer validates the types and operators of each filter. */
const isFilter = (value: unknown): value is PageFilter =>
  isRecord(value) && typeof value.field === 'string' && typeof value.op === 'string';

export function parsePageQuery(raw: unknown): PageQuery {
  const { filters = [], withPast } = asRecord(raw);
  // A dropped filter would show rows that the screen means to hide.
  if (!Array.isArray(filters) || !filters.every(isFilter)) throw new Error('Invalid filters');
  return { ...parsePageParams(raw), filters, withPast: withPast === true };
}
