/*
 * Lists the workout templates with search, folders and paging, and creates new ones in a form on
 * the page. The search text feeds the query, and the query's result feeds the error, loading,
 * empty and card views. A successful creation closes the form and opens the new template in a tab,
 * just as a click on a card opens an existing one.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { EmptyLibrary } from '@/components/library/empty-library';
import { LibraryCards } from '@/components/library/library-cards';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { Badge, Button, ErrorState, SearchInput, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useCreateRequest } from '@/hooks/use-create-request';
import { useTablePermission } from '@/hooks/use-table-permission';
import { formatShortMonthDate } from '@/lib/format';
import { notePlanEditorSource } from '@/lib/usage/plan-editor-usage';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import { CreateTemplateForm } from '../components/create-template-form';
import {
  useCreateWorkoutTemplate,
  useDeleteWorkoutTemplate,
  useWorkoutTemplates,
  type WorkoutTemplateFormData,
  workoutTemplateFormToPayload,
} from '../hooks/use-workout-templates';
import { workoutTemplateTab } from '../lib/workout-tabs';

export function WorkoutTemplateListPage() {
  const { t } = useTranslation();
  const userId = useAuthStore((state) => state.userId);
  const { canCreate } = useTablePermission('workout_templates');
  const [search, setSearch] = useState('');
  const [isCreating, setCreating] = useState(false);
  const folders = useTemplateFolders('workout');
  // Trimmed here and in the checks below, so a search of blanks alone counts as no search.
  const list = useWorkoutTemplates(search.trim());
  const createTemplate = useCreateWorkoutTemplate().mutateAsync;
  const deleteTemplate = useDeleteWorkoutTemplate().mutateAsync;
  // A create request opens the same form as the button does.
  useCreateRequest('workout-template', () => setCreating(true));

  // If the creation fails, the await throws: the form stays open, no tab opens, and the rejection
  // passes to the form's onSubmit.
  async function create(form: WorkoutTemplateFormData): Promise<void> {
    const { id } = await createTemplate(workoutTemplateFormToPayload(form, userId));
    setCreating(false);
    // Called before openTab, so that the source of the new id is noted by the time an editor for
    // it can mount.
    notePlanEditorSource(id, 'blank');
    // Only the id is taken from the result; the tab's title is the name as entered in the form.
    openTab(workoutTemplateTab({ id, name: form.name }));
  }

  // The empty state needs a finished load, no error and a total of 0, so a failed or running query
  // is not mistaken for an empty library. Its title depends on whether there is a search. The
  // cards and the page navigation are rendered in all of these cases.
  return (
    <PageFrame
      embedded
      title={t('workouts.templateList.title')}
      actions={
        canCreate &&
        !isCreating && (
          <Button onClick={() => setCreating(true)}>
            <UIcon name="plus" size={14} />
            {t('workouts.templateList.newTemplateTitle')}
          </Button>
        )
      }
    >
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('templateFolders.search')}
        className="max-w-80"
      />
      <LibraryFolderBar folders={folders} searchActive={search.trim() !== ''} />
      {isCreating && <CreateTemplateForm onSubmit={create} onCancel={() => setCreating(false)} />}
      {list.error && (
        <ErrorState
          title={t('templateFolders.loadTemplatesError')}
          error={list.error}
          onRetry={list.refetch}
        />
      )}
      {list.isLoading && <LoadingState />}
      {!list.isLoading && !list.error && list.total === 0 && (
        <EmptyLibrary
          folders={folders}
          isNarrowed={search.trim() !== ''}
          icon="clipboard"
          title={t(search.trim() ? 'templateFolders.noMatch' : 'templateFolders.none')}
          description={t('workouts.templateList.emptyHelp')}
        />
      )}
      <LibraryCards
        folders={folders}
        items={list.templates}
        deleteLabel={t('workouts.templateList.deleteTemplate')}
        deleteMessage={(name) => t('workouts.templateList.deleteMessage', { name })}
        facts={({ updatedAt }) => (
          <>
            <Badge className="mr-2">{t('workouts.templateList.templateBadge')}</Badge>
            {formatShortMonthDate(updatedAt)}
          </>
        )}
        onOpen={(template) => openTab(workoutTemplateTab(template))}
        onDelete={deleteTemplate}
      />
      <PageNavigation paging={list.paging} />
    </PageFrame>
  );
}
