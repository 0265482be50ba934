/*
 * Adds a task from a single row with a title and a due date, optionally for a client. The outer
 * component only counts rounds: after each saved task it remounts the inner form under a new key,
 * which clears the draft and the client together. A create request from elsewhere puts the client
 * into the form, but only while nothing has been typed.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { type FormEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PersonName } from '@/components/person-name';
import { Badge, Button, Input, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useCreateRequest } from '@/hooks/use-create-request';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useIsDeletedEpic } from '../hooks/use-epics';
import { useCreateTask } from '../hooks/use-task-writes';
import { formProblems, MAX_TITLE_LENGTH, taskFormSchema } from '../lib/task-forms';
import { toastAndRethrow } from '../lib/toast-and-rethrow';

interface QuickAddProps {
  /** The client on whose page a new task was asked for. The tab remembers them for longer. */
  requestedFor: string;
  epicId: string;
  onAdded: (task: TableRow<'tasks'>) => void;
}

/**
 * The first round doesn't take the focus, so merely opening the page leaves it where it was. Later
 * rounds do, which lets several tasks be typed in a row.
 */
export function QuickAdd(props: QuickAddProps) {
  const [round, setRound] = useState(0);
  return (
    <QuickAddForm
      key={round}
      {...props}
      takesFocus={round > 0}
      onDone={() => setRound(round + 1)}
    />
  );
}

function QuickAddForm({
  requestedFor,
  epicId,
  onAdded,
  takesFocus,
  onDone,
}: QuickAddProps & { takesFocus: boolean; onDone: () => void }) {
  const { t } = useTranslation();
  const create = useCreateTask();
  const isEpicDeleted = useIsDeletedEpic(epicId);
  const titleRef = useRef<HTMLInputElement>(null);
  // Kept outside the draft, so a chosen client alone doesn't make the form dirty, and a further
  // request can still replace it.
  const [clientId, setClientId] = useState('');
  const form = useDraftForm({
    initial: { title: '', due_date: '' },
    validate: (values) => formProblems(taskFormSchema, values),
    // A deleted or empty epic is sent as undefined. The failure handler is the second argument of
    // `then`, so it handles a failed create but not an error thrown by `onAdded`. After a failure
    // `onDone` isn't called, and the round with its typed text remains.
    save: (values) =>
      create(
        { ...values, epic_id: isEpicDeleted ? undefined : epicId || undefined },
        clientId,
      ).then((task) => {
        onAdded(task);
        onDone();
      }, toastAndRethrow),
    discard: onDone,
  });
  function begin(): void {
    setClientId(requestedFor);
    titleRef.current?.focus();
  }
  // What is half typed stays the task of whom it was begun for.
  useCreateRequest('task-manual', begin, { enabled: !form.isDirty });
  function submit(event: FormEvent<HTMLFormElement>): void {
    // Needed before the branch, since an empty form never reaches `form.onSubmit` and the browser
    // would otherwise submit it and reload the page.
    event.preventDefault();
    // Enter pressed twice leaves nothing wrong behind.
    if (form.isDirty) form.onSubmit(event);
    else titleRef.current?.focus();
  }
  return (
    <form onSubmit={submit} className="flex min-w-0 items-start gap-2">
      {clientId && (
        <Badge size="md" className="mt-1">
          <PersonName userId={clientId} />
          <GlyphButton
            type="button"
            icon="close"
            label={t('common.remove')}
            onClick={() => setClientId('')}
          />
        </Badge>
      )}
      <Input
        ref={titleRef}
        autoFocus={takesFocus}
        {...form.field('title')}
        error={form.isDirty ? form.errorOf('title') : undefined}
        maxLength={MAX_TITLE_LENGTH}
        readOnly={form.isSaving}
        aria-label={t('tasks.board.newTitle')}
        placeholder={t('tasks.board.newTitle')}
        className="w-60 min-w-24"
      />
      <Input
        type="date"
        {...form.field('due_date')}
        aria-label={t('tasks.detail.dueDate')}
        className="w-36 shrink-0"
      />
      <Button type="submit" loading={form.isSaving}>
        <UIcon name="plus" size={14} />
        {t('tasks.board.add')}
      </Button>
    </form>
  );
}
