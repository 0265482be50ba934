import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';

/** The rows of a plan or template, for `useCompletePlanRows`. */
export const childrenOf = (field: string, parentId: Id, orderBy = 'id') =>
  ({ filters: [whereEquals(field, parentId)], orderBy, orderDir: 'ASC' }) as const;
