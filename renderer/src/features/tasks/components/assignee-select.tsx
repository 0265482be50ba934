/*
 * Offers the team as options for a task's assignee, plus an entry for no particular person. People
 * who have left are added when a loaded task or the current value still refers to them, since the
 * select could otherwise not name them.
 */
import { useTranslation } from 'react-i18next';
import { SearchableSelect, type SearchableSelectProps } from '@/components/ui/searchable-select';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { useStaffRoster } from '../hooks/use-staff-roster';
import { useTasks } from '../hooks/use-tasks';

/** The team, and whoever has left it but still has tasks or is chosen. */
export function AssigneeSelect(select: Omit<SearchableSelectProps, 'options'>) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const owners = useTasks().tasks.flatMap(({ ownerIds }) => ownerIds);
  // With tasks owned by 'anna' and the value 'emre' this gives both ids. Without a value the
  // owners are enough.
  const named = select.value ? [...owners, select.value] : owners;
  const none = t('tasks.board.allAssignees');
  // The caller's props are spread last, so they can replace the label and the placeholder.
  // `options` is left out of the prop type because the list is built here. `useStaffRoster` is a
  // hook although it stands inside the JSX, so it must not be made conditional.
  return (
    <SearchableSelect
      aria-label={t('tasks.detail.assignees')}
      placeholder={none}
      options={[
        { value: '', label: none },
        ...useStaffRoster(named).map(({ id }) => ({ value: id, label: nameOf(id) })),
      ]}
      {...select}
    />
  );
}
