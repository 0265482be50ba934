/*
 * Checks that a chosen food counts as an unsaved draft before anything is typed: the draft reads
 * as the food's name, saving it is refused, and discarding it goes back through `onBack`.
 */
import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { FoodQuantityDialog } from './food-quantity-dialog';

it('lets no tab close silently over a food that is chosen but not added', async () => {
  const onBack = vi.fn();
  const food = { id: 'oats', name: 'Oats', source: 'usda' };
  render(<FoodQuantityDialog food={food} isBusy={false} onConfirm={vi.fn()} onBack={onBack} />);
  const [draft] = allEditors().filter((editor) => editor.isDirty());
  expect(draft?.recovery?.getDraft()).toBe('Oats');
  await expect(draft?.save()).rejects.toThrow();
  draft?.recovery?.discard();
  expect(onBack).toHaveBeenCalled();
});
