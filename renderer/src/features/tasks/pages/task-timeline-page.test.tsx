/*
 * Checks that the timeline page's search box matches a task's description as well as its title,
 * with a stubbed bridge serving the rows.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskTimelinePage } from './task-timeline-page';

signedIn();

it('finds a task by its description, as the board does', async () => {
  // Only the description of "a" holds the search word, so a search by title alone would not find
  // it.
  const items = [
    { id: 'a', title: 'Anruf', description: 'Wegen der Übergabe' },
    { id: 'b', title: 'Kreide bestellen' },
  ];
  stubBridge();
  const pageOf = (rows: readonly object[]) => async () => ok({ items: rows, total: rows.length });
  vi.stubGlobal('api', {
    // Every entity but tasks answers with an empty page, so the dependency read succeeds too.
    entity: (name: string) => ({ getPageAdvanced: pageOf(name === 'tasks' ? items : []) }),
  });
  render(<TaskTimelinePage />, withCache());
  await screen.findByText('Kreide bestellen');
  // Lower case on purpose: "übergabe" must still match "Übergabe".
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'übergabe' } });
  expect(screen.getByText('Anruf')).toBeInTheDocument();
  expect(screen.queryByText('Kreide bestellen')).toBeNull();
});
