/*
 * Lists the company's workout templates page by page, and supplies the form schema, payload and
 * mutations to create, change and delete them. Rows pass through one mapper, so the views get
 * plain fields without nulls except for the description. The folder scope has to be ready before
 * the page is queried.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { z } from 'zod';
import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityCreate, useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';
import { type LibraryListOptions, useLibraryPageScope } from '@/hooks/use-library-page-scope';
import { usePagedEntity } from '@/hooks/use-paged-entity';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { whereEquals } from '@/lib/query/filters';

/**
 * A row that was never updated shows its creation time as `updatedAt`.
 */
export const toWorkoutTemplateListItem = (row: TableRow<'workout_templates'>) => ({
  id: row.id,
  name: row.name ?? '',
  description: row.description ?? null,
  createdAt: row.created_at ?? '',
  updatedAt: row.updated_at ?? row.created_at ?? '',
  isTemplate: row.is_template ?? false,
});

export type WorkoutTemplateListItem = ReturnType<typeof toWorkoutTemplateListItem>;

/**
 * Trimming comes before the length check, so a name of spaces is refused as empty.
 */
export const workoutTemplateFormSchema = z.object({
  name: z.string().trim().min(1),
  description: z.string().trim().optional(),
});

export type WorkoutTemplateFormData = z.output<typeof workoutTemplateFormSchema>;

/**
 * A missing user or an empty description leaves its key out of the payload instead of sending a
 * blank value.
 */
export const workoutTemplateFormToPayload = (
  { name, description }: WorkoutTemplateFormData,
  userId?: string,
) => ({
  name,
  is_template: true,
  ...(userId && { created_by: userId }),
  ...(description && { description }),
});

/** One page of the company's templates, within the library's folder. */
export function useWorkoutTemplates(
  search = '',
  { followNavigation = true, folderId, enabled = true }: LibraryListOptions = {},
) {
  const companyId = useCompanyId();
  const scope = useLibraryPageScope('workout', search, followNavigation, folderId);
  const filters = [...scope.filters, whereEquals('company_id', companyId)];
  const { data, paging, isLoading, isFetching, error, refetch } = usePagedEntity(
    'workoutTemplates',
    { filters, orderBy: 'name', orderDir: 'ASC', ...(search && { search }) },
    { enabled: enabled && scope.ready },
  );
  // While the folder scope isn't ready the query is off, so that wait is reported as loading;
  // otherwise the list would look empty.
  return {
    templates: data?.items.map(toWorkoutTemplateListItem) ?? [],
    total: data?.total ?? 0,
    isLoading: isLoading || !scope.ready,
    paging,
    isFetching,
    error,
    refetch,
  };
}

export const useCreateWorkoutTemplate = () =>
  useEntityCreate('workoutTemplates', {
    // Filing isn't awaited, so the creation doesn't wait for it.
    onSuccess: ({ id }) => void fileNewTemplate('workout', id),
  });

export const useUpdateWorkoutTemplate = () => useEntityUpdate('workoutTemplates');

export const useDeleteWorkoutTemplate = () => useEntityDelete('workoutTemplates');
