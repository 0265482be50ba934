/*
 * Holds the state around the items of one record: the open form, the item awaiting confirmation of
 * its delete, and whether a write is running. Saving creates or updates depending on whether the
 * form was opened on an item, and it closes the form only on success. Deleting takes two steps,
 * asking and confirming. Both writes look at the record's read state first.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { useSentence } from '@/hooks/use-sentence';
import { measureSave, type PlanEditorUsage } from '@/lib/usage/plan-editor-usage';
import { type ItemFormData, itemPayload, toItemForm } from '../lib/item-form';
import type { EditorItemView } from '../lib/supplement-records';
import { type EditorRecord, isBlocked } from './use-editor-record';

/** The one open item form and the one delete that waits for its confirmation. */
export function useItemEditing(record: EditorRecord, usage: PlanEditorUsage) {
  const { t } = useTranslation();
  // Undefined means that no form is open, an empty object a form for a new item, and an object
  // with an item the editing of that one.
  const [form, setForm] = useState<{ readonly item?: EditorItemView }>();
  const [doomed, setDoomed] = useState<EditorItemView>();
  const [deleteError, sayDeleteError] = useSentence();
  const [isSaving, setSaving] = useState(false);
  const deletion = useAction(() => {
    sayDeleteError((t) => t('supplements.editor.deleteItemFailed'));
    toast.error(t('supplements.editor.deleteItemFailed'));
  });
  const stored = record.stored?.items ?? [];
  const isStored = ({ id }: EditorItemView) => stored.some((item) => item.id === id);
  const edited = form?.item;

  async function save(values: ItemFormData, initial: ItemFormData): Promise<void> {
    // The same conversion, with the same edited item, serves the typed values, the initial ones
    // and the latest stored row, so that the three can be compared.
    const fieldsOf = (form: ItemFormData) => itemPayload(form, record.mode, edited);
    setSaving(true);
    try {
      if (isBlocked(record)) throw new Error(t('supplements.editor.blocked'));
      await measureSave(usage, async () => {
        const versions = [fieldsOf(values), fieldsOf(initial)] as const;
        if (!edited) return record.createItem(versions[0]);
        // The stored row is turned into a form in the language of the typed values, so all
        // versions are parsed alike.
        return record.updateItem(edited.id, versions, (item) =>
          fieldsOf(toItemForm(item, values.language)),
        );
      });
      setForm(undefined);
    } catch (error) {
      // Tells an item that has vanished from an ordinary failure. The error is thrown on, and the
      // form stays open with its values.
      const isGone = edited && !isStored(edited);
      toast.error(t(`supplements.editor.${isGone ? 'itemGone' : 'saveItemFailed'}`));
      throw error;
    } finally {
      setSaving(false);
    }
  }

  async function remove(item: EditorItemView): Promise<void> {
    // Without a valid read nobody knows whether the item still exists. Confirming then only reads
    // again and leaves the question open.
    if (record.read.error) return void record.read.refetch();
    // An item that is already gone needs no delete; the question simply closes.
    if (isStored(item)) {
      sayDeleteError();
      await record.deleteItem(item.id);
      // Looks at the form as it is after the wait, and closes it only if it shows the deleted
      // item.
      setForm((open) => (open?.item?.id === item.id ? undefined : open));
    }
    setDoomed(undefined);
  }

  return {
    // An item that was deleted elsewhere stays while its form is open, with what was typed.
    items: edited && !isStored(edited) ? [...stored, edited] : stored,
    form,
    setForm,
    save,
    doomed,
    deleteError,
    isPending: isSaving || deletion.isBusy,
    // Undefined withdraws the question. Either way the message of an earlier failure is cleared.
    askToDelete(item: EditorItemView | undefined): void {
      sayDeleteError();
      setDoomed(item);
    },
    // Does nothing while a save is running, so a delete can't overtake it.
    confirmDelete: () => doomed && !isSaving && deletion.run(() => remove(doomed)),
  };
}
