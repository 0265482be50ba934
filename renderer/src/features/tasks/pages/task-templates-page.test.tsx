import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskTemplatesPage } from './task-templates-page';

vi.mock('@/hooks/use-library-templates', () => ({
  useLibraryTemplates: () => ({
    templates: [{ id: 'a', name: 'Onboarding', description: '', row: {} }],
  }),
}));
vi.mock('@/hooks/use-table-permission', () => ({
  useTablePermission: () => ({ canCreate: false }),
}));

signedIn();

it('lets a card be dragged, and offers no copy without the right to create', async () => {
  const data = { folders: [], placements: {}, revision: 1 };
  stubBridge({ templateFoldersGet: async () => ({ success: true, data }) });
  render(<TaskTemplatesPage params={{}} />, { wrapper: withCache().wrapper });

  await waitFor(() => expect(screen.getByRole('article')).toHaveAttribute('draggable', 'true'));
  fireEvent.contextMenu(screen.getByRole('article'));
  expect(screen.getByRole('menuitem')).toHaveTextContent('Vorlage verschieben');
});
