/** The smallest screens over the library and media components, for their tests in real windows. */
import { useState } from 'react';
import { AssignmentDialog } from '@/components/library/assignment-dialog';
import { ClientPicker } from '@/components/library/client-picker';
import { LibraryCard } from '@/components/library/library-card';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { LibraryRow } from '@/components/library/library-row';
import { TemplateLibrarySidebar } from '@/components/library/template-library-sidebar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { CachedVideo } from '@/components/media/cached-video';
import { Button } from '@/components/ui/button';
import type { PageProps } from '@/features/contribution';
import { PAGE_COMPONENTS, SIDEBAR_COMPONENTS } from '@/features/registry';
import { useLibraryPageScope } from '@/hooks/use-library-page-scope';
import { usePagedEntity } from '@/hooks/use-paged-entity';

/**
 * Stands in for the callbacks that these components require but whose effect the screens don't
 * need.
 */
const nothing = () => {};

/**
 * Passes no items of its own and names the table as the source instead. A row without a name gets
 * an empty one, because `LibraryRow` is handed the name directly.
 */
const Sidebar = () => (
  <div className="flex flex-1 flex-col p-2">
    <TemplateLibrarySidebar
      kind="workout"
      source={{ table: 'workoutTemplates', mapItem: (row) => ({ ...row, name: row.name ?? '' }) }}
      items={[]}
      renderItem={({ name }) => <LibraryRow icon="clipboard" name={name} />}
      onNavigate={nothing}
    />
  </div>
);

function ListPage() {
  // The one `folders` object serves the bar, the drag props and the card actions, so all three
  // work on the same folder state.
  const folders = useTemplateFolders('workout');
  const { filters, ready } = useLibraryPageScope('workout');
  // The query stays disabled until the scope is ready, so it doesn't run with unfinished filters.
  // Until data arrives the page shows the folder bar over an empty grid.
  const page = usePagedEntity(
    'workoutTemplates',
    { filters, orderBy: 'name', orderDir: 'ASC' },
    { enabled: ready },
  );
  return (
    <div className="flex flex-col gap-4 p-6">
      <LibraryFolderBar folders={folders} />
      <div className="grid grid-cols-3 gap-3">
        {page.data?.items.map(({ id, name, description }) => (
          <div key={id} {...folders.itemDragProps(id, name ?? '')}>
            <LibraryCard
              title={name ?? ''}
              description={description}
              editLabel="Edit"
              deleteLabel="Delete"
              onOpen={nothing}
              onDelete={nothing}
              libraryActions={folders.templateActions(id, name ?? '')}
            >
              3 days
            </LibraryCard>
          </div>
        ))}
      </div>
    </div>
  );
}

/**
 * Treats every page parameter as a video: the key labels its section and the value is the source.
 * Opening the page with two parameters gives two players beside the open dialog, and any further
 * parameter would become a player as well.
 */
function MediaPage({ params }: PageProps) {
  // Held by the page because the picker sets it and the button in the dialog's footer reads it.
  // While it is null, Assign is disabled.
  const [client, setClient] = useState<string | null>(null);
  return (
    <div className="grid grid-cols-3 items-start gap-6 p-6">
      {Object.entries(params).map(([name, src]) => (
        <section key={name} aria-label={name}>
          <CachedVideo src={String(src)} className="w-full rounded-control" />
        </section>
      ))}
      <AssignmentDialog
        open
        title="Assign a workout plan"
        defaultMode="copy"
        onClose={nothing}
        copyFromClientContent={<ClientPicker value={client} onChange={setClient} />}
        footerActions={<Button disabled={!client}>Assign</Button>}
      />
    </div>
  );
}

// Importing this module changes the shared registries in place, so it has to happen before a
// window looks its screens up. Entries under these keys are replaced; the others stay.
Object.assign(SIDEBAR_COMPONENTS, { workouts: Sidebar });
Object.assign(PAGE_COMPONENTS, {
  'workout-template-list': ListPage,
  'exercise-library': MediaPage,
});
