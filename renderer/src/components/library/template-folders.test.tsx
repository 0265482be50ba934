/*
 * Tests how the folder tree narrows a library's list, and how copying a template recovers from a
 * refusal. The bridge to the server is stubbed in each test, and the navigation store is set
 * before rendering, because the hooks read their folder from it. The scope tests look at the
 * filters and at `ready`, which tells whether a list may load yet. The later tests render small
 * components around `useTemplateFolders` and check the German texts and the operations sent.
 */
import type { LibraryFolders, LibraryKind } from '@shared/library/template-folders';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { PropsWithChildren } from 'react';
import { expect, it, vi } from 'vitest';
import { useLibraryPageScope } from '@/hooks/use-library-page-scope';
import { TabQueries } from '@/lib/query/tab-queries';
import { navigateTemplateLibrary } from '@/stores/library-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { EmptyLibrary } from './empty-library';
import { useTemplateFolders } from './use-template-folders';

/**
 * Both templates lie in 'inner', which lies in 'outer'. They are placed in the order b, a, while
 * the expected filters are sorted. 'orphan' points to a folder that does not exist.
 */
const TREE: LibraryFolders = {
  folders: [
    { id: 'outer', name: 'Outer', parent_id: '' },
    { id: 'inner', name: 'Inner', parent_id: 'outer' },
  ],
  placements: { b: 'inner', a: 'inner', orphan: 'deleted' },
  revision: 7,
};

signedIn();

// The root is expressed by exclusion: it lists what is not placed in an existing folder, so
// 'orphan' stays visible there. The unknown folder 'deleted' gives the same filters as the root.
// Showing all, or searching, drops the folder filter.
it.each([
  ['inner', false, '', [{ op: 'in', value: ['a', 'b'] }]],
  ['outer', false, '', [{ op: 'in', value: [''] }]],
  ['', false, '', [{ op: 'notIn', value: ['a', 'b'] }]],
  ['deleted', false, '', [{ op: 'notIn', value: ['a', 'b'] }]],
  ['inner', true, '', []],
  ['inner', false, '*', []],
])('scopes a list in folder %j (all: %s, search: %j)', async (folder, all, search, filters) => {
  stubBridge({ templateFoldersGet: async () => ({ success: true, data: TREE }) });
  navigateTemplateLibrary('workout', folder, all);
  const { result } = renderHook(() => useLibraryPageScope('workout', search), withCache());
  // A search ignores folders and is ready on the first render; the other cases have to wait for
  // the tree.
  expect(result.current.ready).toBe(search !== '');
  // Lets the tree arrive before the final check. Otherwise the search case, ready from the start,
  // would pass without showing that the tree leaves its filters alone.
  await act(async () => {});
  await waitFor(() => expect(result.current).toMatchObject({ ready: true, filters }));
});

it('lists all templates while the server keeps the folders waiting', async () => {
  // This promise never settles, so `ready` can only come from the hook giving up its wait. It then
  // falls back to no filters, although the navigation points to 'inner'.
  stubBridge({ templateFoldersGet: () => new Promise(() => {}) });
  navigateTemplateLibrary('workout', 'inner', false);
  const { result } = renderHook(() => useLibraryPageScope('workout'), withCache());
  expect(result.current.ready).toBe(false);
  await waitFor(() => expect(result.current).toEqual({ ready: true, filters: [] }));
});

it('opens a library again without waiting for the server', async () => {
  // Only the first request is answered. Whatever the reopened library shows must therefore come
  // from the cache.
  const templateFoldersGet = vi
    .fn()
    .mockResolvedValueOnce({ success: true, data: TREE })
    .mockReturnValue(new Promise(() => {}));
  stubBridge({ templateFoldersGet });
  navigateTemplateLibrary('workout', 'inner', false);
  const { wrapper: Cache } = withCache();
  const wrapper = ({ children }: PropsWithChildren) => (
    <Cache>
      <TabQueries>{children}</TabQueries>
    </Cache>
  );
  const openTab = (kind: LibraryKind) => renderHook(() => useLibraryPageScope(kind), { wrapper });

  const tab = openTab('workout');
  await waitFor(() => expect(tab.result.current.ready).toBe(true));
  tab.unmount();
  openTab('habit').unmount();
  // There is no `waitFor` here on purpose: the very first render has to be ready, even after
  // another library was opened in between.
  expect(openTab('workout').result.current).toMatchObject({
    ready: true,
    filters: [{ op: 'in', value: ['a', 'b'] }],
  });
});

function EmptyList() {
  const folders = useTemplateFolders('workout');
  return folders.tree && <EmptyLibrary folders={folders} isNarrowed={false} title="Noch keine" />;
}

// The library's own title is right only at the root of a library without placements. In the first
// case templates are placed elsewhere, and in the second the list shows a subfolder, so both get
// the folder's text.
it.each([
  [TREE, '', 'Hier liegen keine Vorlagen'],
  [{ ...TREE, placements: {} }, 'inner', 'Hier liegen keine Vorlagen'],
  [{ ...TREE, placements: {} }, '', 'Noch keine'],
])('calls no library empty for one of its folders (%#)', async (tree, folder, title) => {
  stubBridge({ templateFoldersGet: async () => ({ success: true, data: tree }) });
  navigateTemplateLibrary('workout', folder, false);
  render(<EmptyList />, { wrapper: withCache().wrapper });
  await screen.findByText(title);
});

function Library() {
  const { feedback, templateActions } = useTemplateFolders('workout');
  return (
    <>
      {feedback}
      {templateActions('a', 'Legs')}
    </>
  );
}

// A taken name leaves the revision at 7, as the tree is still current. A changed library makes the
// form fetch the tree again and retry with revision 8.
it.each([
  ['template_name_taken', /gibt es schon/, 7],
  ['library_changed', /wurde geändert/, 8],
])('keeps the copy form after %s and tries again', async (reason, alert, nextRevision) => {
  const templateFoldersGet = vi
    .fn()
    .mockResolvedValueOnce({ success: true, data: TREE })
    .mockResolvedValue({ success: true, data: { ...TREE, revision: 8 } });
  const templateFoldersChange = vi
    .fn()
    .mockResolvedValueOnce({ success: false, status: 409, details: { reason } })
    .mockResolvedValue({ success: true, data: TREE });
  stubBridge({ templateFoldersGet, templateFoldersChange });
  render(<Library />, { wrapper: withCache().wrapper });

  await waitFor(() => expect(screen.getByRole('button')).toBeEnabled());
  await userEvent.click(screen.getByRole('button'));
  await userEvent.click(screen.getByRole('menuitem', { name: 'Vorlage kopieren' }));
  await userEvent.click(screen.getByRole('button', { name: 'Kopieren' }));
  expect(await screen.findByRole('alert')).toHaveTextContent(alert);
  await userEvent.click(screen.getByRole('button', { name: 'Kopieren' }));

  // The operation is the third argument of the call, after the library kind and the user.
  const [first, second] = templateFoldersChange.mock.calls.map(([, , operation]) => operation);
  // The suggested name joins the original one with the German `copySuffix`, and the copy goes into
  // the folder where 'a' is placed.
  const copy = { action: 'copy_template', id: 'a', name: 'Legs (Kopie)', parent_id: 'inner' };
  expect([first, second]).toMatchObject([
    { ...copy, revision: 7 },
    { ...copy, revision: nextRevision },
  ]);
  // A retry counts as a new operation, so it must not reuse the id of the refused one.
  expect(second.operation_id).not.toBe(first.operation_id);
  expect(screen.queryByRole('dialog')).toBeNull();
});
