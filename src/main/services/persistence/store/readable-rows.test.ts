/*
 * Damages one page of a filled table and checks that reading it from both ends recovers the rows
 * around the gap.
 */
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished } from 'vitest';
import { openConnection } from '../mirror/open-connection';
import { damagePage } from '../testing/damage-page';
import { readableRows } from './readable-rows';

it('returns all rows but those of a damaged page', () => {
  const db = openConnection(join(temporaryFolder(), 'rows.db'), 'secret');
  onTestFinished(() => void db.close());
  // Padding each text to 300 characters spreads the 400 rows over many pages, so one damaged page
  // costs fewer than 30.
  db.exec(`CREATE TABLE notes (id INTEGER PRIMARY KEY, text TEXT);
    WITH RECURSIVE numbers(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM numbers WHERE id < 400)
      INSERT INTO notes SELECT id, printf('%0300d', id) FROM numbers`);
  damagePage(db, Number(db.pragma('page_count', { simple: true })) - 10);
  const ids = readableRows(db, 'SELECT id', 'notes').map(([id]) => Number(id));
  expect(ids.length).toBeGreaterThan(370);
  expect([ids[0], ids.at(-1)]).toEqual([1, 400]);
  // The second half is read backwards and then reversed; this fails if the halves overlap or come
  // out of order.
  expect(ids).toEqual([...new Set(ids)].sort((a, b) => a - b));
});
