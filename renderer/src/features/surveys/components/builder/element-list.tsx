/*
 * Shows the elements of a page as sortable cards, or a notice when there are none. Moves and
 * removals become edits for editForm, and the new order comes back through the elements prop. Ids
 * and the remove callback keep their identity between renders, so that memoised parts can skip
 * drawing.
 */
import type { ElementNode } from '@shared/surveys/form-schema';
import { memo, useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { NoticeState } from '@/components/ui';
import { SortableList } from '@/components/ui/sortable-list';
import { type FormEdit, moveElement, removeElement } from '../../lib/form-edits';
import { ElementCard } from './element-card';

interface ElementListProps {
  elements: readonly ElementNode[];
  selectedId: string | undefined;
  onSelect: (id: string) => void;
  editForm: (edit: FormEdit) => void;
}

export const ElementList = memo(
  ({ elements, selectedId, onSelect, editForm }: ElementListProps) => {
    const { t } = useTranslation();
    // A new list of ids at every keystroke would have all cards drawn again.
    const order = elements.map(({ id }) => id).join('\n');
    // Strings compare by content, so the array stays the same until an id is added, removed or
    // moved. An id must not hold a line break, or it would be split in two.
    const ids = useMemo(() => order.split('\n'), [order]);
    const remove = useCallback((id: string) => editForm(removeElement(id)), [editForm]);

    // Must stay below the hooks, which React needs in the same order on every render. It also
    // keeps the [''] that splitting an empty string gives away from SortableList.
    if (elements.length === 0)
      return (
        <NoticeState
          icon="list-multiple-choice"
          title={t('surveys.builder.emptyPage')}
          description={t('surveys.builder.emptyPageHint')}
        />
      );
    return (
      <SortableList
        ids={ids}
        onMove={(movedId, targetId) => editForm(moveElement(movedId, targetId))}
      >
        <ul aria-label={t('surveys.list.questions')} className="flex flex-col gap-2">
          {elements.map((element) => (
            <ElementCard
              key={element.id}
              element={element}
              selected={element.id === selectedId}
              onSelect={onSelect}
              onRemove={remove}
            />
          ))}
        </ul>
      </SortableList>
    );
  },
);
