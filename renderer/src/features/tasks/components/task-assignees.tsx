/*
 * Shows the names of the assigned people as a title that unfolds into the staff picker. The picker
 * reports whole lists, which are compared with the stored assignments and split into one toggle
 * per changed person. A toggle deletes or creates rows, and the display follows once the
 * assignments prop changes.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Disclosure } from '@/components/ui/disclosure';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { showErrorToast } from '@/lib/feedback';
import { useAssignTask, useUnassignTask } from '../hooks/use-task-writes';
import { StaffPicker } from './staff-picker';

interface TaskAssigneesProps {
  taskId: string;
  assignments: readonly TableRow<'task_assignments'>[];
}

/** Each person is written alone, so that a click on the next one counts while the first is saved. */
export function TaskAssignees({ taskId, assignments }: TaskAssigneesProps) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const assign = useAssignTask();
  const unassign = useUnassignTask();
  // A ref changes at once, without waiting for a render, so a quick second click on the same
  // person already finds the id here.
  const writing = useRef(new Set<string>());
  const assigned = assignments.flatMap(({ assignee_id }) => assignee_id ?? []);

  async function toggle(personId: string): Promise<void> {
    if (writing.current.has(personId)) return;
    writing.current.add(personId);
    // Should a person have several rows, all of them are deleted, or the person would still appear
    // assigned.
    const rows = assignments.filter(({ assignee_id }) => assignee_id === personId);
    const write =
      rows.length > 0 ? Promise.all(rows.map(({ id }) => unassign(id))) : assign(taskId, personId);
    // The error is caught here so that the next line also runs after a failure and the person can
    // be clicked again.
    await write.catch(showErrorToast);
    writing.current.delete(personId);
  }
  return (
    <Disclosure title={assigned.map(nameOf).join(', ') || t('tasks.detail.nobody')}>
      <StaffPicker
        value={assigned}
        onChange={(ids) => {
          // With assigned ['a'] and ids ['a', 'b'], only 'b' differs and is toggled. The Set keeps
          // an id found in both lists from being visited twice.
          const isChanged = (id: string) => ids.includes(id) !== assigned.includes(id);
          for (const id of new Set([...ids, ...assigned])) if (isChanged(id)) void toggle(id);
        }}
      />
    </Disclosure>
  );
}
