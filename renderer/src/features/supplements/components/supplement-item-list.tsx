/*
 * Lists the supplements of the plan or template being edited, with one form at a time for adding
 * or changing an item. `useItemEditing` holds the items, the open form and the item about to be
 * deleted; the rows and buttons here only set that state. The form appears inside the row it
 * belongs to, or below the list for a new item. A deletion runs only after the dialog has been
 * confirmed, and an error replaces the dialog's question.
 */
import { useTranslation } from 'react-i18next';
import { AddRowButton, ConfirmDialog } from '@/components/ui';
import { cn } from '@/lib/cn';
import type { PlanEditorUsage } from '@/lib/usage/plan-editor-usage';
import { type EditorRecord, isBlocked } from '../hooks/use-editor-record';
import { useItemEditing } from '../hooks/use-item-editing';
import { SupplementItemForm } from './supplement-item-form';
import { SupplementItemRow } from './supplement-item-row';

export function SupplementItemList({
  record,
  usage,
}: {
  record: EditorRecord;
  usage: PlanEditorUsage;
}) {
  const { t } = useTranslation();
  const { items, form, setForm, doomed, deleteError, ...editing } = useItemEditing(record, usage);
  // `form` has three states: undefined is closed, an empty object adds an item, and one with
  // `item` edits that item.
  const isAdding = form !== undefined && !form.item;
  // Holds back saving, adding, editing and deleting alike, while a change is pending or the record
  // is blocked.
  const isLocked = editing.isPending || isBlocked(record);
  // The item is looked up by id in the current list rather than taken from `form`, so the open
  // form also sees a newer stored state. When adding, no id matches and the form starts without
  // data. The category suggestions leave out empty ones and repeats: "Sleep", null, "Basics",
  // "Sleep" gives "Basics", "Sleep".
  const openForm = (
    <SupplementItemForm
      initialData={items.find(({ id }) => id === form?.item?.id)}
      mode={record.mode}
      knownCategories={[...new Set(items.flatMap(({ category }) => category || []))].sort()}
      firstDay={record.firstDay}
      lastDay={record.lastDay}
      saveBlocked={isLocked}
      onSubmit={editing.save}
      onCancel={() => setForm(undefined)}
    />
  );
  return (
    <div>
      <h3 className="border-hairline border-b pb-2 font-semibold">
        {t('supplements.supplementCount', { count: items.length })}
      </h3>
      {items.length === 0 && !form && (
        <p className="pt-3 text-foreground-muted">{t('supplements.editor.noItems')}</p>
      )}
      {/* Takes the focus when the row that had it is deleted. */}
      <ul tabIndex={-1} className="outline-none">
        {items.map((item) => (
          <SupplementItemRow
            key={item.id}
            item={item}
            days={[record.firstDay, record.lastDay]}
            // Opening a second form would drop what the first one holds.
            canEdit={!isLocked && !form}
            canDelete={!isLocked}
            onEdit={() => setForm({ item })}
            onDelete={() => editing.askToDelete(item)}
          >
            {form?.item?.id === item.id && openForm}
          </SupplementItemRow>
        ))}
      </ul>
      {isAdding && openForm}
      <AddRowButton
        className={cn('mt-3', isAdding && 'hidden')}
        disabled={isLocked || form !== undefined}
        onClick={() => setForm({})}
      >
        {t('supplements.editor.addItem')}
      </AddRowButton>
      <ConfirmDialog
        open={doomed !== undefined}
        title={t('supplements.editor.deleteItem')}
        message={deleteError ?? t('supplements.editor.deleteItemMessage', { name: doomed?.name })}
        confirmLabel={t('common.delete')}
        loading={editing.isPending}
        onCancel={() => editing.askToDelete(undefined)}
        onConfirm={editing.confirmDelete}
      />
    </div>
  );
}
