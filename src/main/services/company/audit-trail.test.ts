import type { AuditQuery } from '@shared/bridge/members/audit-trail';
import { expect, it } from 'vitest';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { readAuditPage } from './audit-trail';

const mirror = eachTestStore();
const id = (n: number) => `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`;
const [OURS, THEIRS, ADA, BEN, STRANGER] = [id(91), id(92), id(93), id(94), id(95)];
const day = (n: number) => `2026-01-0${n}T00:00:00.000Z`;

it.each<[AuditQuery, number[], number]>([
  [{}, [4, 3, 2, 1], 4],
  [{ offset: 1, limit: 2 }, [3, 2], 4],
  [{ since: day(2), before: day(4) }, [3, 2], 2],
  [{ userId: ADA, table: '' }, [3, 1], 2],
  [{ userId: ADA, table: 'profiles' }, [1], 1],
])("lists the company's changes for %j, and offers every filter", (query, listed, total) => {
  const change = (n: number, changed_by: string | null, table_name: string, company_id = OURS) => ({
    id: id(n),
    company_id,
    changed_by,
    table_name,
    changed_at: day(n),
  });
  mirror.store.storeRows('audit_log', [
    change(2, BEN, 'profiles'),
    change(4, null, 'companies'),
    change(1, ADA, 'profiles'),
    change(3, ADA, 'companies'),
    change(5, STRANGER, 'tasks', THEIRS),
  ]);
  expect(readAuditPage(new MirrorReader(mirror.store), OURS, query)).toMatchObject({
    items: listed.map((n) => ({ id: id(n) })),
    total,
    userIds: [ADA, BEN],
    tables: ['companies', 'profiles'],
  });
});
