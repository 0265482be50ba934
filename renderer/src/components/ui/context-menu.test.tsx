/*
 * Tests the context menu by keyboard together with a dialog opened from it, mainly for where the
 * focus is after each step. A small page holds the one state that decides whether the menu, the
 * dialog or neither is shown.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { ConfirmDialog } from './confirm-dialog';
import { ContextMenu } from './context-menu';

function Page() {
  const [shown, setShown] = useState<'menu' | 'question' | null>(null);
  const hide = () => setShown(null);
  // Choosing Delete sets the state twice, first to null through `onClose`, then to 'question'; the
  // later call wins.
  const entries = [
    { label: 'Rename', onSelect: hide },
    { label: 'Delete', onSelect: () => setShown('question') },
  ];
  return (
    <>
      <button type="button" onClick={() => setShown('menu')}>
        Plan
      </button>
      {shown === 'menu' && (
        <ContextMenu aria-label="Plan" at={{ x: 0, y: 0 }} groups={[entries]} onClose={hide} />
      )}
      <ConfirmDialog open={shown === 'question'} title="Sure?" onConfirm={hide} onCancel={hide} />
    </>
  );
}

const opener = () => screen.getByRole('button', { name: 'Plan' });

it('works by keyboard and restores the focus', async () => {
  render(<Page />);
  await userEvent.click(opener());
  expect(screen.getByRole('menuitem', { name: 'Rename' })).toHaveFocus();
  // Up from the first entry wraps to the last: index 0 of 2 becomes 2 - 1 = 1.
  await userEvent.keyboard('{ArrowUp}');
  expect(screen.getByRole('menuitem', { name: 'Delete' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('menu')).toBeNull();
  expect(opener()).toHaveFocus();
});

it('lets a dialog that an entry opens take the focus, and restore it when it closes', async () => {
  render(<Page />);
  await userEvent.click(opener());
  await userEvent.keyboard('{End}{Enter}');
  expect(screen.getByRole('alertdialog').contains(document.activeElement)).toBe(true);
  await userEvent.keyboard('{Escape}');
  expect(opener()).toHaveFocus();
});
