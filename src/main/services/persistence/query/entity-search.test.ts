/*
 * Guards the free-text search at two points. The first test holds the listed fields against the
 * declared columns, and the second stores exercises, searches them with a compiled page and asks
 * the in-memory matcher about the same rows. Both searches must accept the same rows.
 */
import { tableColumns } from '@shared/sdk/schema/tables';
import { expect, it } from 'vitest';
import { eachTestStore } from '../testing/each-test-store';
import { matchesEntitySearch, SEARCHABLE_FIELDS } from './entity-search';
import { fieldKind } from './field-kind';
import { buildSqlPage } from './page-query';

const held = eachTestStore();

it('searches only texts that the database sees as queries return them', () => {
  // Tables without declared columns are skipped, because fieldKind answers 'open' there for a name
  // such as title and would report a fault.
  const faults = Object.entries(SEARCHABLE_FIELDS)
    .filter(([table]) => tableColumns.has(table))
    .flatMap(([table, fields]) => fields.map((field) => [table, field, fieldKind(table, field)]))
    .filter(([, , kind]) => kind !== 'text');
  expect(faults).toEqual([]);
});

it('finds an exercise by its name or by a muscle, however its muscles are stored', () => {
  const muscles = [{ muscle_id: 'lats', muscle_name: 'Großer Rückenmuskel', role: 'primary' }];
  // The first three forms hold the same muscle: as a list, wrapped in an object and as JSON text.
  // The other three yield no muscle and must not throw.
  const stored = [
    muscles,
    { muscle_engagements: muscles },
    JSON.stringify(muscles),
    '{broken',
    7,
    null,
  ];
  const rows = stored.map((j_muscle_engagements, n) => ({
    id: `00000000-0000-4000-8000-00000000000${n}`,
    name: n === 5 ? 'Rückenstrecker' : 'Klimmzug',
    j_muscle_engagements,
  }));
  held.store.storeRows('exercises', rows);
  const page = buildSqlPage('exercises', { search: 'RÜCKEN' });
  const found = page ? held.store.getPageSql('exercises', page).items : [];
  // Row 5 has no muscles and is found by its name alone.
  const expected = [0, 1, 2, 5].map((n) => rows[n]);
  expect(found.map(({ id }) => id)).toEqual(expected.map((row) => row?.id));
  expect(rows.filter((row) => matchesEntitySearch('exercises', row, 'rücken'))).toEqual(expected);
});
