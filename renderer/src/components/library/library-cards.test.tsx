import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { LibraryCards } from './library-cards';
import { useTemplateFolders } from './use-template-folders';

signedIn();

function Cards({ onDelete }: { onDelete: (id: string) => Promise<unknown> }) {
  return (
    <LibraryCards
      folders={useTemplateFolders('workout')}
      items={[{ id: 'a', name: 'Legs' }]}
      facts={() => null}
      deleteLabel="Drop"
      deleteMessage={(name) => `${name} will go`}
      onOpen={() => {}}
      onDelete={onDelete}
    />
  );
}

it('asks before it deletes a template, until that has worked', async () => {
  stubBridge({ templateFoldersGet: () => new Promise(() => {}) });
  const onDelete = vi.fn().mockRejectedValueOnce(new Error('Busy')).mockResolvedValue(true);
  render(<Cards onDelete={onDelete} />, withCache());
  await userEvent.click(screen.getByRole('button', { name: 'Drop: Legs' }));
  expect(screen.getByRole('alertdialog')).toHaveTextContent('Legs will go');
  const confirm = screen.getByRole('button', { name: 'Löschen' });
  await userEvent.click(confirm);
  await waitFor(() => expect(confirm).toBeEnabled());
  await userEvent.click(confirm);
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull());
  expect(onDelete.mock.calls).toEqual([['a'], ['a']]);
});
