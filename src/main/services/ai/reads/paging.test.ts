/*
 * Tests the limits of paging and of the reference table. The paging tests share one list and a
 * request builder with a fixed key, so a cursor from one call opens in the next unless a test
 * changes something on purpose.
 */
import { expect, it } from 'vitest';
import { AiReferences } from '../references';
import { type PageRequest, page, type ReadArguments } from './paging';

const request = (args: ReadArguments = {}): PageRequest => ({
  args,
  ctx: { id: 'context', scopeRevision: 'grant' },
  key: 'notes',
  cursorKey: Buffer.alloc(32, 1),
});

// 6,000 bytes each, with the quotes.
const list = Array.from({ length: 20 }, (_, n) => String(n).padEnd(5998));

// Sixteen items make 96,000 bytes, and a seventeenth would make 102,000, above the budget of
// 100,000. The second page holds the remaining four.
it('fills a page up to its byte budget and continues where it ended', async () => {
  const first = await page(list, request());
  const second = await page(list, request({ cursor: first.coverage.next_cursor }));
  expect([first.items, second.items]).toEqual([list.slice(0, 16), list.slice(16)]);
  expect(second.coverage).toMatchObject({ has_more: false, total_count: 20 });
  expect(second.coverage).not.toHaveProperty('next_cursor');
  // The budget counts bytes, not characters: "ä" takes two in UTF-8, so this item has 100,002 with
  // its quotes and fits on no page.
  await expect(page(['ä'.repeat(50_000)], request())).rejects.toMatchObject({
    code: 'unsupported',
  });
});

// The first three cases fail at the signature. The others carry a genuine cursor, but the list, a
// filter or the list's key differs from when it was issued.
it('refuses a cursor that is forged, or belongs to other data or arguments', async () => {
  const { next_cursor: cursor = '' } = (await page(list, request())).coverage;
  const [forged, outdated] = ['Ungültige Fortsetzung.', 'Der Datenstand hat sich geändert.'];
  for (const [rows, asked, message] of [
    [list, request({ cursor: `${cursor.slice(0, -1)}!` }), forged],
    [list, request({ cursor: '' }), forged],
    [list, { ...request({ cursor }), cursorKey: Buffer.alloc(32, 2) }, forged],
    [[...list, 'new'], request({ cursor }), outdated],
    [list, request({ cursor, filters: { status: 'done' } }), outdated],
    [list, { ...request({ cursor }), key: 'tasks' }, outdated],
  ] as const)
    await expect(page(rows, asked)).rejects.toThrow(message);
});

// Ids 0 to 49,999 fill the table. One more row is refused, while a row that is already known needs
// no new place.
it('keeps the reference of an unchanged row when the table is full', () => {
  const refs = new AiReferences();
  const add = (id: number) => refs.add('context', 'notes', 'client_notes', { id });
  const first = add(0);
  for (let id = 1; id < 50_000; id++) add(id);
  expect(() => add(50_000)).toThrow('Schließe unbenutzte Kundenkontexte.');
  expect(add(0)).toBe(first);
  // A client that nobody closed keeps no other from being read.
  refs.add('next', 'notes', 'client_notes', { id: 0 });
  // Adding under another context succeeds although the table was full, and the reference handed
  // out earlier no longer stands for this row.
  expect(add(0)).not.toBe(first);
});
