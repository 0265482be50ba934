/*
 * Lists the user ids behind a company's desktop staff roles; rows without a user are dropped, and
 * repeated users are kept.
 */
import { DESKTOP_STAFF_ROLES } from '@shared/sdk/staff-roles';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

export const staffIdsOf = (reader: MirrorReader, company_id: string): string[] =>
  reader
    .rows('user_company_roles', { where: { company_id, role: { in: DESKTOP_STAFF_ROLES } } })
    .flatMap(({ user_id }) => user_id ?? []);
