/*
 * Lists, creates, changes and deletes the task templates of the library, and makes tasks from
 * them. Plain edits and deletions go straight to the entity writes, creation also files the new
 * template, and applying one goes through its own IPC call.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEntityWrites } from '@/hooks/use-entity';
import type { LibraryListOptions } from '@/hooks/use-library-page-scope';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { ipc, unwrap } from '@/lib/ipc';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useAuthStore } from '@/stores/auth-store';
import type { TaskTemplateFormData } from '../lib/task-forms';
import { TASK_LIBRARY } from '../lib/template-library';

export const useTaskTemplates = ({ search, ...options }: LibraryListOptions & { search: string }) =>
  useLibraryTemplates(TASK_LIBRARY, search.trim(), options);

export function useCreateTaskTemplate() {
  const { companyId } = useAuthStore();
  const { create } = useEntityWrites('taskTemplates');
  return async (data: TaskTemplateFormData) => {
    // A new template takes its name as its title as well. The fixed keys follow the spread, so the
    // form can't override them.
    const { id } = await create({
      ...data,
      organization_id: companyId,
      title_template: data.name,
      usage_count: 0,
      version: 1,
    });
    // Not awaited: the caller's promise resolves once the template exists, whether or not the
    // filing is done.
    void fileNewTemplate('task', id);
  };
}

export const useUpdateTaskTemplate = () => useEntityWrites('taskTemplates').update;
export const useDeleteTaskTemplate = () => useEntityWrites('taskTemplates').remove;

/** Needs the connection: the server builds the task and counts the use. */
export function useCreateTaskFromTemplate() {
  const cache = useQueryClient();
  return async (templateId: string) => {
    const task = unwrap(await ipc.taskTemplates.apply(templateId));
    // Awaited, so the caller gets the task only after this refresh has finished.
    await refreshReads(cache, [queryKeys.tasks.all(), queryKeys.taskTemplates.all()]);
    return task;
  };
}
