/*
 * Checks that a search hit marks its card, that typing a search removes the mark, and that opening
 * the same hit again restores it.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { ActivityCatalogPage } from './activity-catalog-page';

it('leads to the card of a search hit, also when the same one is opened again', async () => {
  const { rerender } = render(<ActivityCatalogPage params={{ activityType: 'yoga' }} />);
  const marked = () => screen.queryByRole('listitem', { current: true })?.textContent;
  expect(marked()).toContain('Yoga');
  await userEvent.type(screen.getByRole('textbox'), 'swim');
  expect(marked()).toBeUndefined();
  // The value is the same but the params object is new, and that is what must count as opening the
  // hit again.
  rerender(<ActivityCatalogPage params={{ activityType: 'yoga' }} />);
  expect(marked()).toContain('Yoga');
});
