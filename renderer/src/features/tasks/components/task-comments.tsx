/*
 * Lists a task's comments and lets the user write a new one or delete their own. Drafts are kept
 * in one record keyed by task id, so this component has to stay mounted while the task changes. A
 * draft leaves the record in three ways: it is sent, it is discarded through the unsent guard, or
 * its task is gone and the text is offered elsewhere.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { PersonName } from '@/components/person-name';
import { Button, ErrorState, Textarea } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { formatDateTime } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { offerWords } from '@/stores/unsaved-words';
import { useCreateComment, useDeleteComment } from '../hooks/use-task-writes';
import { useTaskComments } from '../hooks/use-tasks';
import { commentFormSchema, MAX_COMMENT_LENGTH } from '../lib/task-forms';

export function TaskComments({ taskId, isGone }: { taskId: string; isGone: boolean }) {
  const { t } = useTranslation();
  // The delete button appears only on comments whose author is this user.
  const userId = useAuthStore((auth) => auth.userId);
  const { comments, error, refetch } = useTaskComments(taskId);
  const create = useCreateComment();
  const remove = useDeleteComment();
  const { run, isBusy } = useAction();
  // By task, so that a click on another card neither loses nor moves a draft.
  const [drafts, setDrafts] = useState<Readonly<Record<string, string>>>({});
  const setDraft = (id: string, text: string) => setDrafts((all) => ({ ...all, [id]: text }));
  // Drafts of other tasks count too, since they would be lost along with this component. Text of
  // spaces alone does not count.
  const unsent = Object.values(drafts).filter((text) => text.trim());
  const content = drafts[taskId] ?? '';

  // The draft is cleared only after the create succeeds, so a failed send leaves the text in the
  // field. The id is fixed at the click, so the right draft is cleared even if another task is
  // shown by then.
  async function send(id: string, text: string) {
    await create(id, text.trim());
    setDraft(id, '');
  }
  // The guard covers all drafts together: their texts are joined with blank lines, and discarding
  // empties the whole record.
  useUnsentGuard({
    isUnsent: unsent.length > 0,
    isSending: isBusy,
    text: unsent.join('\n\n'),
    discard: () => setDrafts({}),
  });

  // When the task is gone, its draft is handed to the store of unsaved words, because the field
  // can no longer be used to send it.
  useEffect(() => {
    if (!isGone || !content.trim()) return;
    offerWords((t) => t('tasks.detail.goneWhileCommenting'), content.trim());
    // Removing the entry makes content empty, so the next run of the effect stops at its first
    // check and the words are not offered again. The other tasks' drafts stay.
    setDrafts(({ [taskId]: _, ...others }) => others);
  }, [isGone, content, taskId]);

  return (
    <>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {comments.map((comment) => (
        <div key={comment.id}>
          <div className="flex h-6 items-center gap-2">
            <span className="truncate font-medium">
              <PersonName userId={comment.authorId} />
            </span>
            <span className="flex-1 whitespace-nowrap text-2xs text-foreground-subtle">
              {formatDateTime(comment.createdAt)}
            </span>
            {comment.authorId === userId && (
              <DeleteButton
                name={comment.content.slice(0, 60)}
                onDelete={() => remove(comment.id)}
              />
            )}
          </div>
          <p className="whitespace-break-spaces break-words">{comment.content}</p>
        </div>
      ))}
      <Textarea
        aria-label={t('tasks.detail.writeComment')}
        placeholder={t('tasks.detail.writeComment')}
        value={content}
        readOnly={isBusy}
        maxLength={MAX_COMMENT_LENGTH}
        onChange={({ target }) => setDraft(taskId, target.value)}
      />
      <Button
        className="self-end"
        loading={isBusy}
        disabled={!commentFormSchema.safeParse({ content }).success}
        onClick={() => run(() => send(taskId, content))}
      >
        {t('tasks.detail.comment')}
      </Button>
    </>
  );
}
