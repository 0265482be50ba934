/*
 * Edits the whole form as JSON text. Each change is parsed: a readable text is sent to editForm as
 * a new schema, an unreadable one is kept with its problem while the form stays as it was. The
 * typed text is remembered beside the schema it produced, so the field can tell its own edit from
 * one made elsewhere. A pending problem is also reported to the parent and to the window's close
 * handling.
 */
import type { FormSchema } from '@shared/surveys/form-schema';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { FIELD_BOX } from '@/components/ui/field';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { cn } from '@/lib/cn';
import { type FormEdit, withIds } from '../../lib/form-edits';
import { type FormJsonProblem, printFormJson, readFormJson } from '../../lib/form-json';

interface JsonEditorProps {
  schema: FormSchema;
  editForm: (edit: FormEdit) => void;
  onProblem: (hasProblem: boolean) => void;
}

/** Every valid text becomes the form at once; an invalid one stays here until fixed or dropped. */
export function JsonEditor({ schema, editForm, onProblem }: JsonEditorProps) {
  const { t } = useTranslation();
  // Undefined until something is typed and again after a discard. type() sets either applied or
  // problem, never both.
  const [typed, setTyped] = useState<{
    text: string;
    applied?: FormSchema;
    problem?: FormJsonProblem;
  }>();
  const problem = typed?.problem;
  // While the schema is the very object made from this text, the text keeps its own spacing and
  // line breaks. Any other schema object means a change from elsewhere, and the form is printed
  // afresh. A text with a problem stays even then.
  const text = typed && (problem || typed.applied === schema) ? typed.text : printFormJson(schema);
  const message = problem && t(`surveys.builder.json.${problem.kind}`, { detail: problem.detail });

  function type(next: string): void {
    const read = readFormJson(next);
    onProblem('problem' in read);
    if ('problem' in read) {
      setTyped({ text: next, problem: read.problem });
    } else {
      // The same object has to go into the state and into the form, because the check for the
      // shown text compares by identity. Two separate copies would have the text reprinted under
      // the cursor.
      const applied = withIds(read.schema);
      setTyped({ text: next, applied });
      editForm(() => applied);
    }
  }

  // Without typed text the field falls back to the printed schema, which is the last valid form.
  function discard(): boolean {
    setTyped(undefined);
    onProblem(false);
    return true;
  }

  // An unreadable text cannot be saved as a form, so the save rejects with the message shown below
  // the field. The text itself is offered as a draft.
  useWindowCloseSave(
    () => problem !== undefined,
    () => Promise.reject(new Error(message)),
    { getDraft: () => text, discard },
  );

  return (
    <div className="flex flex-1 flex-col gap-2">
      <textarea
        aria-label={t('surveys.builder.modes.json')}
        aria-invalid={problem !== undefined}
        spellCheck={false}
        value={text}
        onChange={({ target }) => type(target.value)}
        className={cn(FIELD_BOX, 'min-h-80 flex-1 resize-none py-2 font-mono text-2xs')}
      />
      <div className="flex min-h-7 items-center gap-2">
        {problem && (
          <>
            <UIcon name="alert-circle" size={14} className="text-danger-ink" />
            <p role="alert" className="flex-1">
              {message}
            </p>
            <Button variant="secondary" size="sm" onClick={discard}>
              {t('surveys.builder.json.discard')}
            </Button>
          </>
        )}
      </div>
    </div>
  );
}
