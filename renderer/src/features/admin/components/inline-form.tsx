/*
 * Frames a page's inline editor with a heading, its fields and the submit and cancel buttons. It
 * compares the draft with the one it opened with to guard unsent input, and checks each submit
 * before the parent hears of it.
 */
import { type FormEvent, type ReactNode, useRef, useState } from 'react';
import { FormButtons } from '@/components/form-buttons';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { wordsIn } from '@/lib/editors/words-in';
import { focusRefused } from '@/lib/input/focus-refused';

interface InlineFormProps {
  title: string;
  /** What the fields hold, so that closing the tab doesn't lose it. A `useDraftForm` sees to that. */
  draft?: object;
  submitLabel: string;
  canSubmit?: boolean;
  busy: boolean;
  onSubmit: (event: FormEvent<HTMLFormElement>) => void;
  onCancel: () => void;
  children: ReactNode;
}

/** A form that opens above a page's list, and brings itself into view. */
export function InlineForm({
  title,
  draft = {},
  submitLabel,
  canSubmit = true,
  busy,
  onSubmit,
  onCancel,
  children,
}: InlineFormProps) {
  const form = useRef<HTMLFormElement>(null);
  // State keeps the text of the first render, so later drafts are measured against it. Without a
  // draft both sides are '{}' and this guard never reports anything unsent.
  const [initial] = useState(JSON.stringify(draft));
  useUnsentGuard({
    isUnsent: JSON.stringify(draft) !== initial,
    isSending: busy,
    text: wordsIn(draft),
    discard: onCancel,
  });
  useEditorFocus(form);
  const submit = (event: FormEvent<HTMLFormElement>) => {
    // Keeps the browser from submitting the form itself, which would reload the page.
    event.preventDefault();
    // Checked here as well as on the button, so that no submit event gets through while saving.
    if (!canSubmit || busy) return;
    onSubmit(event);
    // Runs after onSubmit, so that refusals it has already marked can be found.
    focusRefused(event.currentTarget);
  };
  return (
    <form
      ref={form}
      aria-label={title}
      onSubmit={submit}
      className="flex max-w-160 flex-col gap-4 pt-3 pb-6"
    >
      <h2 className="font-semibold">{title}</h2>
      {children}
      <FormButtons
        submitLabel={submitLabel}
        isSaving={busy}
        disabled={!canSubmit}
        onCancel={onCancel}
      />
    </form>
  );
}
