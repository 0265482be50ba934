/*
 * Drives the PDF export as a user would, with the save dialog answered in advance, and reads the
 * text back from the raw file.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import type { Locator } from 'playwright-core';
import { expect, vi } from 'vitest';
import { press } from './controls';
import type { Workstation } from './workstation';

/** Saves the PDF of a client's analytics panel, and returns its text. */
export async function savedReport({ app, page }: Workstation, panel: Locator): Promise<string> {
  const file = join(temporaryFolder(), 'report.pdf');
  vi.spyOn(app.desktop.dialogs, 'save').mockResolvedValueOnce(file);
  await press(panel, 'Save PDF');
  await page.getByText('File saved').waitFor();
  const pdf = () => readFileSync(file, 'latin1');
  await expect.poll(pdf).toContain('%%EOF');
  // Takes what stands in parentheses before each `Tj`, so `(Total) Tj` gives `Total`. Text in a
  // compressed stream would not match.
  return [...pdf().matchAll(/\((.*)\) Tj/g)].map(([, text]) => text).join(' ');
}
