/*
 * Shows one change that was not accepted, with its reason and two buttons. unsentKind sorts the
 * change into a kind, and this kind selects the reason and the wording of both buttons. Resending
 * goes through resendChange, discarding straight to the bridge, and both then invalidate the list
 * of unsent changes, which is how the row disappears.
 */
import type { UnsentChangeSummary } from '@shared/bridge/members/sync';
import { toExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { pressedOnce } from '@/components/ui/remove-button';
import { useEntityDetail } from '@/hooks/use-entity';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { formatDateTime } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { columnWords } from '@/lib/labels/column-words';
import { memberLabel } from '@/lib/labels/document-words';
import { tableWords } from '@/lib/labels/table-words';
import { queryKeys } from '@/lib/query/keys';
import { BothVersions } from './both-versions';
import { resendChange, unsentKind, unsentReasonKey } from './unsent-change';

/**
 * Null without an id and until the exercise is loaded; the caller then falls back on the label
 * stored with the change.
 */
function useExerciseName(id: string | null): string | null {
  const { i18n } = useTranslation();
  const { data: row } = useEntityDetail('exercises', id);
  return row ? exerciseDisplayName(toExerciseListItem(row), i18n.language) : null;
}

/** Also when another window was quicker and nothing was done: the row then simply leaves. */
const REFRESH_LIST = { invalidate: [queryKeys.sync.unsent()] };

export function UnsentChangeRow({ change }: { change: UnsentChangeSummary }) {
  const { t } = useTranslation();
  const resend = useIpcMutation(() => resendChange(change), REFRESH_LIST);
  const discard = useIpcMutation(() => ipc.sync.discardUnsent(change.id), REFRESH_LIST);

  const kind = unsentKind(change);
  const subject = tableWords.label(t, change.table);
  // Gives "Satz 3" for set 3, and false for a change that belongs to no set.
  const set = change.setNumber !== null && `${memberLabel(t, 'sets')} ${change.setNumber}`;
  const label = joinFacts(useExerciseName(change.exerciseId) ?? change.label, set);
  const { operation } = change;
  // An operation other than these two is described as an update, so the text key below always
  // exists in one of three forms.
  const verb = operation === 'insert' || operation === 'delete' ? operation : 'update';
  // The table's name is listed here only if a label takes the heading; without one it is the
  // heading itself and would appear twice.
  const facts = [
    label && subject,
    change.clientName,
    t(`sync.unsent.operation.${verb}`),
    formatDateTime(change.changedAt),
  ];
  // Functions, so that only the text of the chosen kind is looked up. A new kind needs an entry
  // here and a text under sync.unsent.resend.
  const reason = {
    missingTemplate: () => t('sync.unsent.reasonTemplateMissing'),
    conflict: () => {
      // Different columns can share a label, so duplicates are removed after translation, not
      // before.
      const fields = change.conflictFields.map((column) => columnWords.label(t, column));
      return fields.length > 0
        ? t('sync.unsent.reasonConflict', { fields: [...new Set(fields)].join(', ') })
        : t('sync.unsent.reasonConflictOnly');
    },
    deletion: () => t('sync.unsent.reasonStillThere'),
    unsent: () => t(unsentReasonKey(change)),
  }[kind]();

  return (
    <li className="flex items-center gap-2 py-2">
      <div className="min-w-0 flex-1">
        <p className="line-clamp-3 wrap-anywhere font-medium">{label || subject}</p>
        <p className="text-2xs text-foreground-subtle">{facts.filter(Boolean).join(' · ')}</p>
        <p className="text-foreground-muted">{reason}</p>
        {change.differences.length > 0 && (
          <BothVersions table={change.table} differences={change.differences} />
        )}
      </div>
      <Button
        ref={pressedOnce}
        variant="secondary"
        size="sm"
        loading={resend.isPending}
        disabled={discard.isPending}
        onClick={() => resend.mutate()}
      >
        {t(`sync.unsent.resend.${kind}`)}
      </Button>
      <Button
        ref={pressedOnce}
        variant="ghost"
        size="sm"
        loading={discard.isPending}
        disabled={resend.isPending}
        onClick={() => discard.mutate()}
      >
        {t(kind === 'deletion' ? 'sync.unsent.keep' : 'common.discard')}
      </Button>
    </li>
  );
}
