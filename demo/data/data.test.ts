import { parentLinksFor } from '@shared/sdk/generated/references';
import { isTableName, tableNames } from '@shared/sdk/generated/tables';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { checkColumns } from '../sync/column-check';
import { MutationRefusal } from '../sync/mutation';
import type { Row } from '../tables/stored-table';

let server: DemoServer;
beforeAll(async () => {
  server = await startDemoServer({ size: 'company' });
});
afterAll(() => server.close());

test('every row of the demo would pass as a write of its own', () => {
  const faults = new Set<string>();
  for (const table of tableNames) {
    for (const row of server.database.table(table).rows()) {
      try {
        checkColumns(table, row, true);
      } catch (failure) {
        if (!(failure instanceof MutationRefusal)) throw failure;
        faults.add(failure.message);
      }
      for (const { column, table: parent } of parentLinksFor(table)) {
        const key = row[column] ?? null;
        if (key === null || !isTableName(parent) || server.database.get(parent, key)) continue;
        faults.add(`${table}.${column} leads nowhere`);
      }
    }
  }
  expect([...faults]).toEqual([]);
});

test('the demo holds what its screens need', () => {
  const { database } = server;
  const today = new Date(server.clock.now()).toISOString().slice(0, 10);
  const soon = new Date(server.clock.now() + 30 * 86_400_000).toISOString().slice(0, 10);
  const ends = ({ end_date }: Row) => String(end_date);
  const contracts = database.find('client_contracts');
  const ofStatus = (status: string) => contracts.filter((row) => row.status === status);
  expect(contracts).toHaveLength(60);
  expect(ofStatus('pending').length).toBeGreaterThan(2);
  expect(ofStatus('inactive').every((row) => ends(row) < today)).toBe(true);
  expect(ofStatus('active').every((row) => ends(row) >= today)).toBe(true);
  expect(ofStatus('active').some((row) => ends(row) < soon)).toBe(true);
});

test('two demos tell the same story under ids of their own', async () => {
  const other = await startDemoServer({ size: 'company' });
  await other.close();
  const story = ({ database }: DemoServer) =>
    (['profiles', 'workout_session_sets', 'metric_entries', 'chat_messages'] as const).map(
      (table) =>
        database
          .find(table)
          .map((row) => [row.full_name, row.volume_kg, row.value_number, row.content]),
    );
  expect(story(other)).toEqual(story(server));
  expect(other.companyId).not.toBe(server.companyId);
});
