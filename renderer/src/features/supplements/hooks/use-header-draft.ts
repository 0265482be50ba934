/*
 * Keeps what is typed into the header of a template or plan as a draft and saves it when a field
 * is left or after a pause. The returned function yields the props for one field by its name; all
 * fields edit the same draft, so a save carries the whole header. Before writing, the draft is
 * compared with the saved header, validated and checked against the record's current state.
 */
import { useLayoutEffect, useRef } from 'react';
import { toast } from 'sonner';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { i18n } from '@/i18n';
import { measureSave, type PlanEditorUsage } from '@/lib/usage/plan-editor-usage';
import { fieldErrors, supplementTemplateFormSchema } from '../lib/supplement-forms';
import { type EditorHeader, type EditorRecord, isBlocked } from './use-editor-record';

/** Leaving a field saves. This only catches a trainer who walks away in the middle of one. */
const IDLE_SAVE_MS = 10_000;

/**
 * A field the record doesn't have stays undefined, and JSON.stringify then leaves it out of the
 * fingerprint.
 */
const tidy = ({ name, description, notes }: EditorHeader): EditorHeader => ({
  name: name?.trim(),
  description: description?.trim(),
  notes: notes?.trim(),
});

/**
 * Spaces at the ends don't count as an edit: ' Winter ' and 'Winter' have the same fingerprint.
 */
const fingerprint = (header: EditorHeader) => JSON.stringify(tidy(header));

export function useHeaderDraft(record: EditorRecord, usage: PlanEditorUsage) {
  // A save can run long after the render that created it. Through the ref it sees the record of
  // the last committed render, including a read that has failed in the meantime.
  const latest = useRef(record);
  useLayoutEffect(() => {
    latest.current = record;
  });
  // Plans are not validated here; their notes are limited only by the length set on the text
  // field.
  const errorsOf = (header: EditorHeader | undefined) =>
    header && record.mode === 'template' ? fieldErrors(supplementTemplateFormSchema, header) : {};

  // Whatever keeps a draft from being stored rejects, so that closing can't drop it unnoticed.
  async function write(typed: EditorHeader, saved: EditorHeader): Promise<void> {
    // Comes first, so an unchanged draft counts as saved even if the record is blocked or its name
    // invalid.
    if (fingerprint(typed) === fingerprint(saved)) return;
    const [problem] = Object.values(errorsOf(typed));
    // Thrown outside the try block, so no toast appears: the field already shows this error.
    if (problem) throw new Error(problem);
    try {
      if (isBlocked(latest.current)) throw new Error(i18n.t('supplements.editor.blocked'));
      await measureSave(usage, () => latest.current.saveHeader(tidy(typed), tidy(saved)));
    } catch (error) {
      // The key doubles as the toast's id, so repeated failures replace one message instead of
      // piling up.
      const key = record.mode === 'plan' ? 'savePlanFailed' : 'saveTemplateFailed';
      toast.error(i18n.t(`supplements.editor.${key}`), { id: key });
      throw error;
    }
  }

  const { value, draft } = useAutosavedDraft<EditorHeader>(
    record.id,
    { value: record.header, readAt: record.read.readAt },
    () => ({ delayMs: IDLE_SAVE_MS, write, fingerprint }),
  );
  return (name: keyof EditorHeader) => ({
    value: value?.[name] ?? '',
    error: errorsOf(value)[name],
    // Builds on the draft's current header, so editing one field keeps what was typed in the
    // others.
    onChange: ({ target }: { target: { value: string } }) =>
      draft.edit((header) => ({ ...header, [name]: target.value })),
    // A failure shows at the field or as a toast.
    onBlur: () => void draft.flush().catch(() => {}),
  });
}
