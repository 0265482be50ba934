/*
 * Draws the row of filters above the task board and keeps no filter state beyond the optimistic
 * search text. The values and their setters come from the `filter` prop, so each control reads
 * from it and reports back to it. Search, priority, assignee and epic share one `criteria` object
 * that is replaced as a whole, while the day and the smart list have setters of their own.
 */
import { TASK_DATE_FILTERS } from '@shared/tasks/due-day';
import { startTransition, useOptimistic } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, SearchInput, Select } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import type { BoardFilter } from '../hooks/use-board-filter';
import { priorityOptions } from '../lib/task-look';
import { AssigneeSelect } from './assignee-select';
import { EpicSelect } from './epic-select';

export function BoardFilterBar({ filter }: { filter: BoardFilter }) {
  const { t } = useTranslation();
  // An empty `listId` stands for no smart list. It selects the first option of that select and
  // hides the clear button, which itself calls `applyList('')`.
  const { criteria, setCriteria, day, setDay, smartLists, listId, applyList } = filter;
  // The field shows each letter at once; the cards may take a moment longer.
  const [search, showSearch] = useOptimistic(criteria.search);
  // The other controls spread this instead of `criteria`, which may lag behind the field. If the
  // field reads "ab" while `criteria.search` is still "a", picking a priority from `criteria`
  // would bring back "a" and lose a letter.
  const shown = { ...criteria, search };
  const changeSearch = (text: string) =>
    startTransition(() => {
      // Has to run inside the transition, as React drops an optimistic value once no transition
      // holds it.
      showSearch(text);
      setCriteria({ ...shown, search: text });
    });
  return (
    <div className="flex flex-wrap items-center gap-2 px-6 py-3">
      <SearchInput
        value={search}
        onChange={changeSearch}
        placeholder={t('common.search')}
        className="w-40"
      />
      <FilterChips className="mr-auto ml-0 gap-0">
        {TASK_DATE_FILTERS.map((value) => (
          <FilterChip key={value} pressed={day === value} onClick={() => setDay(value)}>
            {t(`tasks.daily.${value}`)}
          </FilterChip>
        ))}
      </FilterChips>
      <div className="flex flex-wrap gap-2">
        <Select
          aria-label={t('tasks.detail.priority')}
          value={criteria.priority}
          options={priorityOptions(t, t('tasks.board.allPriorities'))}
          onChange={({ target }) => setCriteria({ ...shown, priority: target.value })}
          className="w-36"
        />
        <AssigneeSelect
          value={criteria.assigneeId}
          onChange={(assigneeId) => setCriteria({ ...shown, assigneeId })}
          className="w-44"
        />
        <EpicSelect
          none={t('tasks.board.allEpics')}
          value={criteria.epicId}
          onChange={(epicId) => setCriteria({ ...shown, epicId })}
          className="w-32"
        />
        <Select
          aria-label={t('tasks.board.smartList')}
          value={listId}
          options={[
            { value: '', label: t('tasks.board.smartList') },
            ...smartLists.map(({ id, name }) => ({ value: id, label: name })),
          ]}
          onChange={({ target }) => applyList(target.value)}
          className="w-32"
        />
        {listId && (
          <Button variant="ghost" onClick={() => applyList('')}>
            {t('common.clear')}
          </Button>
        )}
      </div>
    </div>
  );
}
