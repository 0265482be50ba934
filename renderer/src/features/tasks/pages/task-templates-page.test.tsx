/*
 * Renders the template library with a stubbed bridge and mocked hooks, and checks dragging, the
 * context menu and the text of an empty folder. The expected texts are the German ones.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { navigateTemplateLibrary } from '@/stores/library-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TaskTemplatesPage } from './task-templates-page';

/**
 * Hoisted because vitest moves the mocks above the imports, where an ordinary constant would not
 * exist yet. Both tests share this object, and the second one empties it for good.
 */
const library = vi.hoisted(() => ({
  templates: [{ id: 'a', name: 'Onboarding', description: '', row: {} }],
}));
vi.mock('@/hooks/use-library-templates', () => ({ useLibraryTemplates: () => library }));
vi.mock('@/hooks/use-table-permission', () => ({
  useTablePermission: () => ({ canCreate: false }),
}));

signedIn();

it('lets a card be dragged, and offers no copy without the right to create', async () => {
  const data = { folders: [], placements: {}, revision: 1 };
  stubBridge({ templateFoldersGet: async () => ({ success: true, data }) });
  render(<TaskTemplatesPage params={{}} />, { wrapper: withCache().wrapper });

  // The folders arrive asynchronously, so the attribute has to be waited for.
  await waitFor(() => expect(screen.getByRole('article')).toHaveAttribute('draggable', 'true'));
  fireEvent.contextMenu(screen.getByRole('article'));
  // This query throws when it finds several matches, so it also proves that moving is the only
  // entry.
  expect(screen.getByRole('menuitem')).toHaveTextContent('Vorlage verschieben');
});

it('calls an empty folder what the other libraries call it', async () => {
  library.templates = [];
  const folders = [{ id: 'calls', name: 'Calls', parent_id: '' }];
  const data = { folders, placements: {}, revision: 1 };
  stubBridge({ templateFoldersGet: async () => ({ success: true, data }) });
  // The folder must be chosen before rendering, so that the page opens inside it.
  navigateTemplateLibrary('task', 'calls');
  render(<TaskTemplatesPage params={{}} />, { wrapper: withCache().wrapper });
  await screen.findByText('Hier liegen keine Vorlagen');
});
