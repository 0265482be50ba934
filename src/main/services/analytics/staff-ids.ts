import { DESKTOP_STAFF_ROLES } from '@shared/sdk/staff-roles';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

/** With those who have left: nobody's question becomes unanswered because of that. */
export const staffIdsOf = (reader: MirrorReader, company_id: string): string[] =>
  reader
    .rows('user_company_roles', {
      where: { company_id, role: { in: DESKTOP_STAFF_ROLES } },
      includeDeleted: true,
    })
    .flatMap(({ user_id }) => user_id ?? []);
