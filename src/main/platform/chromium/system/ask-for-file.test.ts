/*
 * Checks which names get the proposed ending and that a completed name is confirmed before it
 * replaces a file. `ask` is a stub that plays the user's answers.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, vi } from 'vitest';
import { askForFile } from './ask-for-file';

it.each([
  ['/home/report.pdf', 'Plan Aylin', 'Plan Aylin.pdf'],
  ['/home/report.pdf', 'Plan 31.12.2026', 'Plan 31.12.2026.pdf'],
  ['/home/report.pdf', 'Plan A.Vogt', 'Plan A.Vogt.pdf'],
  ['/home/report.pdf', 'Plan.PDF', 'Plan.PDF'],
  ['/home/table.csv', 'table.txt', 'table.txt'],
  ['/home/notes', 'Other notes', 'Other notes'],
  ['/home/report.pdf', null, null],
])('proposes %s, and saves "%s" as %s', async (proposed, chosen, saved) => {
  expect(await askForFile(proposed, async () => chosen)).toBe(saved);
});

it('replaces no file that its user was not asked about', async () => {
  const typed = join(temporaryFolder(), 'Plan');
  writeFileSync(`${typed}.pdf`, 'of last year');
  // The first answer lacks its ending, and completing it hits the existing file; the second answer
  // is complete and free.
  const ask = vi.fn(async () => `${typed} 2.pdf`).mockResolvedValueOnce(typed);
  expect(await askForFile('/home/report.pdf', ask)).toBe(`${typed} 2.pdf`);
  // The second dialog proposes the completed name, not the original one.
  expect(ask).toHaveBeenLastCalledWith(`${typed}.pdf`);
});
