import { type FormEvent, useCallback, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { changedFields } from '@/lib/changed-fields';
import { hasUnreadableEntry } from '@/lib/editors/unreadable-entry';
import { wordsIn } from '@/lib/editors/words-in';
import { focusRefused } from '@/lib/input/focus-refused';
import type { FieldError } from '@/lib/overtaken-text';
import { refuseToClose } from './use-unsent-guard';
import { useWindowCloseSave } from './use-window-close-save';

export type FormErrors<Values> = { readonly [Name in keyof Values]?: string | false | undefined };

type TextField<Values> = {
  [Name in keyof Values]: Values[Name] extends string ? Name : never;
}[keyof Values];

interface DraftFormOptions<Values> {
  /**
   * What is stored, or proposed. The form follows it until the user changes something, and keeps
   * what it then began with: what others change meanwhile is not this form's to write.
   */
  readonly initial: Values;
  /**
   * Texts that several people write. With `initial` up to date, none replaces what a colleague saved
   * meanwhile before the user has seen it.
   */
  readonly shared?: readonly TextField<Values>[];
  /** What says nothing without one another: an edit of one asks about the shared ones among them. */
  readonly joined?: readonly (keyof Values)[];
  validate(values: Values): FormErrors<Values>;
  /** Rejects when the write failed, after showing why; the form then keeps its input. */
  save(values: Values, initial: Values): Promise<unknown>;
  discard(): void;
  /** For an edit of what exists. Nobody has asked for half of something new: closing asks about that. */
  readonly savesOnClose?: boolean;
}

/**
 * A form's values and messages. When its tab or window closes, its draft is saved, once, if it
 * `savesOnClose`; otherwise closing asks.
 */
export function useDraftForm<Values extends object>(options: DraftFormOptions<Values>) {
  const { t } = useTranslation();
  const { initial: stored, shared = [], joined = [] } = options;
  /** What is stored as far as the user has seen it. */
  const [initial, setInitial] = useState(stored);
  const [values, setValues] = useState(initial);
  const [wasSubmitted, setSubmitted] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const saving = useRef<Promise<unknown>>(null);
  const formRef = useRef<HTMLFormElement>(undefined);
  const problems = options.validate(values);
  const isDirty = JSON.stringify(values) !== JSON.stringify(initial);
  if (!isDirty && !isSaving && JSON.stringify(stored) !== JSON.stringify(initial)) {
    setInitial(stored);
    setValues(stored);
  }
  /** Nobody can decide about a field that the form no longer has, as after a change of its kind. */
  const shown = new Set<keyof Values>();
  const isEdited = (name: keyof Values) => values[name] !== initial[name];
  const isOvertakenAt = (name: TextField<Values>): boolean =>
    shared.includes(name) &&
    (isEdited(name) || (joined.includes(name) && joined.some(isEdited))) &&
    stored[name] !== initial[name] &&
    stored[name] !== values[name];

  async function save(): Promise<void> {
    if (hasUnreadableEntry(formRef.current)) return refuseToClose();
    setSubmitted(true);
    const problem = Object.values(problems).find(Boolean);
    if (problem) throw new Error(String(problem));
    if (!saving.current && shared.some((name) => shown.has(name) && isOvertakenAt(name)))
      return refuseToClose(t('overtaken.undecided'));
    setSaving(true);
    saving.current ??= options
      .save(values, initial)
      // A form that stays open: what was typed meanwhile is an edit of what was saved.
      .then(() => setInitial(values))
      .finally(() => {
        saving.current = null;
        setSaving(false);
      });
    await saving.current;
  }
  // What was submitted already is only waited for.
  const close = () => (options.savesOnClose || saving.current ? save() : refuseToClose());
  useWindowCloseSave(() => isDirty, close, {
    getDraft: () => wordsIn(changedFields(values, initial)),
    discard() {
      cancel();
      return true;
    },
  });
  function cancel(): void {
    setValues(initial);
    setSubmitted(false);
    options.discard();
  }

  const edit = useCallback((apply: (before: Values) => Values): void => {
    // The form that is being typed into: a close may come before its button is ever pressed.
    formRef.current = document.activeElement?.closest('form') ?? formRef.current;
    setValues(apply);
  }, []);
  const change = useCallback(
    (part: Partial<Values>) => edit((before) => ({ ...before, ...part })),
    [edit],
  );
  const errorOf = (name: keyof Values) =>
    wasSubmitted && problems[name] ? String(problems[name]) : undefined;
  function messageAt(name: TextField<Values>): FieldError {
    shown.add(name);
    // While it is saved, the stored text may be this form's own.
    if (errorOf(name) || isSaving || !isOvertakenAt(name)) return errorOf(name);
    const latest = { [name]: stored[name] };
    const see = () => setInitial((before) => ({ ...before, ...latest }));
    return {
      stored: String(stored[name]),
      onKeepOwn: see,
      onTakeStored() {
        see();
        setValues((before) => ({ ...before, ...latest }));
      },
    };
  }
  return {
    errorOf,
    values,
    isDirty,
    isSaving,
    /** For a form that stays open: takes back what was typed, and discards. */
    cancel,
    /** Always the same function. */
    change,
    edit,
    /** Spread onto an `Input`, `Textarea` or `Select`. */
    field: (name: TextField<Values>) => ({
      name: String(name),
      value: String(values[name]),
      error: messageAt(name),
      onChange: ({ target }: { target: { value: string } }) =>
        edit((before) => ({ ...before, [name]: target.value })),
    }),
    onSubmit(event: FormEvent<HTMLFormElement>): void {
      event.preventDefault();
      const form = event.currentTarget;
      formRef.current = form;
      // What went wrong is on screen by now, though perhaps scrolled out of view.
      save().catch(() => focusRefused(form));
    },
  };
}
